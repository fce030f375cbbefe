/*
 * Lets developers move between cities and change what they own in the current one. A jump goes
 * through BeginIn, which wipes the progress, sets the income that rewards are measured by, pays
 * the chosen rewards of each earlier city and only then changes the city. Buying the next city
 * skips the wipe and only makes sure that the recorded income is high enough. Building actions
 * work on the live scene and do nothing while Scene() is null.
 */
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/city/city_economy.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/narrative/narrative_controller.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/tutorial/ftue_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"

// Where the player is, and what he owns there.
class DebugCityTab : public DebugTab
{
public:
    static void Describe(Class<DebugCityTab>& c);

    void UI_JumpToCity(const DebugValues& values);
    void UI_LoadTestCity(); // this one, as it was when he came
    void UI_PurchaseNextCity();
    void UI_UnlockAllBuildings();
    void UI_SetBuildingLevel(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
    void OnRefresh() override;

private:
    void BeginIn(int city);
};

DESCRIBE(DebugCityTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_JumpToCity", &DebugCityTab::UI_JumpToCity);
    c.Operation("UI_LoadTestCity", &DebugCityTab::UI_LoadTestCity);
    c.Operation("UI_PurchaseNextCity", &DebugCityTab::UI_PurchaseNextCity);
    c.Operation("UI_UnlockAllBuildings", &DebugCityTab::UI_UnlockAllBuildings);
    c.Operation("UI_SetBuildingLevel", &DebugCityTab::UI_SetBuildingLevel);
}

static CityOverviewService& Cities()
{
    return Service::Get<CityOverviewService>();
}

// Null while he is elsewhere, or on his way.
static CityOverviewScene* Scene()
{
    return CitySceneState::SceneActive && !Cities().IsTravelling() ? CityOverviewService::CityScene() : nullptr;
}

// Lists

// The next one first: it is chosen as long as nobody chooses another.
static std::vector<DebugOption> OtherCities()
{
    std::vector<DebugOption> others;
    const int count = int(Cities().AllCitySettings().size()), here = CityOverviewService::CityIndex();
    for (int i = 1; i < count; ++i)
    {
        // Counts on from the current city and wraps round: with five cities and here = 3 the order
        // is 4, 0, 1, 2. Starting at i = 1 leaves out the current city. The option's value is the
        // index from 0, its text counts from 1.
        const int index = (here + i) % count;
        const LocID name = Cities().AllCitySettings()[size_t(index)].NameLocID;
        others.push_back({ToText(index), Format("{0} {1}", index + 1, LocManager::GetTextViaLocHashID(name))});
    }
    return others;
}

static std::vector<DebugOption> OwnBuildings()
{
    std::vector<DebugOption> own;
    if (const CityOverviewScene* scene = Scene())
        for (const Ref<CityBuilding_Block>& building : scene->PurchasableBuildings())
            if (building->IsOwned())
                own.push_back({ToText(building->InstanceGUID()),
                               Format("{0} ({1})", LocManager::GetTextViaLocHashID(building->Metadata().NameLocId),
                                      building->Level())});
    return own;
}

std::vector<DebugOption> DebugCityTab::Options(const std::string& list) const
{
    // Any name other than "Cities" gets the owned buildings, so a new list needs its own case
    // here.
    return list == "Cities" ? OtherCities() : OwnBuildings();
}

void DebugCityTab::OnRefresh()
{
    Rows().FindChild("Elsewhere")->SetActive(!Scene());
}

// To another city

// The measure of whatever is paid in minutes of income: what somebody brings along who has played the city before. All
// its businesses are his then, each at its first milestone.
static double IncomeBroughtTo(int city)
{
    double income = 0;
    // The income comes from the city before: for city 2 it sums the buildings of index 1. City 0
    // has none before it and gives 0.
    if (city > 0)
        for (const BuildingMetadata& building : Cities().AllCitySettings()[size_t(city) - 1].Buildings)
            income += CityEconomy::PayoutPerMinute(building, CityEconomy::NextMilestone(building, 1));
    return income;
}

// What he would bring along is gone, and he begins with what everybody has.
static void ForgetProgress()
{
    UserCoreData& save = SaveGameService::SaveData();
    save.pendingBriefcasesToOpen.clear();
    Service::Get<CurrencyService>().ResetAllCurrency();
    Service::Get<MissionService>().DEBUG_ClaimAllMissions();
    // Clearing must come before granting, or the starting cards would be removed with the rest.
    Service::Get<InventoryService>().DEBUG_ClearInventory();
    Service::Get<InventoryService>().GrantStartingCards();
    Service::Get<FTUEService>().CompleteAllActiveFTUE();
    if (NarrativeController* story = NarrativeController::Instance())
        story->UI_ExitNarrativeScene(); // it is told by people of the old city
    save.CityData.Data.clear();
}

// What was in the cases comes without them.
static void Grant(const MissionPay& reward)
{
    // A fixed briefcase is replaced by its contents, each granted directly. This goes one level
    // deep: the contents are not checked for further cases.
    if (reward.type != MissionReward::FixedBriefcase)
        return reward.Grant();
    for (const MissionPay& content : reward.contents)
        content.Grant();
}

static void GrantMissionRewards(int city)
{
    const std::vector<MissionRef> missions =
        MissionTables::Read(city, Cities().AllCitySettings()[size_t(city)]).missions;
    // The try block sits inside the loop, so a reward that throws is logged, with city and mission
    // counted from 1, and the remaining ones are still granted.
    for (size_t i = 0; i < missions.size(); ++i)
        try
        {
            Grant(missions[i]->Reward);
        }
        catch (const std::exception& error)
        {
            Log::Error(
                Format("Error giving mission reward in city {0}, mission {1}:\n{2}", city + 1, i + 1, error.what()));
        }
}

// Adds up the roses of all the city's shootouts into a single payment. Buildings without a
// shootout add nothing.
static BundleRevealData RosesOfFights(const CitySettings& city)
{
    double roses = 0;
    for (const BuildingMetadata& building : city.Buildings)
        if (building.HasShootout())
            roses += building.ShootoutRoseReward;
    return RewardBundles::Money(CurrencyTypes::Capo, roses);
}

void DebugCityTab::BeginIn(int target)
{
    // Checked before anything is touched, because ForgetProgress can't be taken back.
    if (!IsAtHome())
        return;
    ForgetProgress();
    // Must be set before the rewards below, as those paid in minutes of income depend on it. It is
    // the target's figure, so rewards of all earlier cities are measured by it, not by what each
    // city had at the time.
    SaveGameService::SaveData().CityData.CurrencyPerMinute_Highest = IncomeBroughtTo(target);
    const DebugValues rewards = Row("Rewards").Values();
    const RewardSource source{.name = "Developer"};
    // Runs through the cities before the target: a jump to index 2 pays for 0 and 1, a jump to
    // index 0 pays nothing. The switches choose mission rewards, the city's own reward and the
    // roses of its fights, in that order.
    for (int i = 0; i < target; ++i)
    {
        const CitySettings& city = Cities().AllCitySettings()[size_t(i)];
        if (rewards.IsOn(0))
            GrantMissionRewards(i);
        if (rewards.IsOn(1))
            Service::Get<RewardService>().Pay(city.Reward, source);
        if (rewards.IsOn(2))
            Service::Get<RewardService>().Pay(RosesOfFights(city), source);
    }
    // Stands after the last payment, so that whatever the payments put into the queue is dropped
    // too.
    RewardService::ClearRewardQueue();
    Service::Get<FTUEService>().CompleteFTUEsBefore(target);
    Cities().SetCity(target);
}

void DebugCityTab::UI_JumpToCity(const DebugValues& values)
{
    // The field holds the index that OtherCities put into the option. Without a whole number
    // nothing happens, and the progress stays.
    if (const std::optional<int> target = values.Whole(0))
        BeginIn(*target);
}

void DebugCityTab::UI_LoadTestCity()
{
    // The current city is its own target, so this wipes the progress and pays the chosen rewards
    // of the cities before it, just as a jump would.
    BeginIn(CityOverviewService::CityIndex());
}

void DebugCityTab::UI_PurchaseNextCity()
{
    if (!Scene() || Cities().IsOnFinalCity())
        return;
    std::optional<double>& income = SaveGameService::SaveData().CityData.CurrencyPerMinute_Highest;
    // Only ever raises the recorded income: a higher one that was really earned stays, and a
    // missing one counts as 0. Passing the next index makes IncomeBroughtTo read the current
    // city's buildings, and the check for the final city above keeps that next index meaningful.
    income = std::max(income.value_or(0), IncomeBroughtTo(CityOverviewService::CityIndex() + 1));
    Cities().PurchaseNextCity();
}

// Houses

void DebugCityTab::UI_UnlockAllBuildings()
{
    if (const CityOverviewScene* scene = Scene())
        for (const Ref<CityBuilding_Block>& building : scene->PurchasableBuildings())
            if (!building->IsOwned())
                Cities().PurchaseBuilding(*building);
}

void DebugCityTab::UI_SetBuildingLevel(const DebugValues& values)
{
    static constexpr int highest = 1000; // more than anybody can pay for
    const CityOverviewScene* scene = Scene();
    // A missing number is looked up as 0. The result may be null, which the next check covers
    // together with buildings that aren't owned.
    CityBuilding_Block* building = scene ? scene->GetBuildingByGUID(values.Whole(0).value_or(0)) : nullptr;
    // The level is kept within 1 and highest: 0 becomes 1 and 5000 becomes 1000. Without a number
    // in the second field the building is left as it is.
    if (building && building->IsOwned() && values.Whole(1))
        Cities().UpgradeBuilding(*building, std::clamp(*values.Whole(1), 1, highest));
}
