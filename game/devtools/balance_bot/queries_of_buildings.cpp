/*
 * Finds work for the automated player among the businesses of the city: emptying tills, buying,
 * upgrading and sending people to work. A query reads the scene and the services anew and, when
 * there is something to do, hands a task to RunAsyncTask, which then does the tapping. No choice
 * is remembered here between two calls. Upgrading weighs the time to earn a price back against the
 * time to save for the next business. Both upgrading and sending people let an unmet mission shift
 * the choice.
 */
#include "engine/scene/world.h"
#include "game/city/city_economy.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>
#include <limits>

using BuildingRef = Ref<CityBuilding_Block>;
using CapoList = std::vector<std::shared_ptr<Capo>>;
using enum MissionCondition;

static const std::vector<BuildingRef>& Businesses()
{
    return CityOverviewService::CityScene()->PurchasableBuildings();
}

static std::string NameOf(const CityBuilding_Block& building)
{
    return LocManager::GetTextViaLocHashID(building.Metadata().NameLocId);
}

// Income: one button empties all tills

static Task<> Async_CollectIncome()
{
    co_await Finger::Tap(World::Current().FindObject("Widgets"), "UI_CollectBuildingIncome_All");
}

bool FSM_BalanceBot::Query_City_BuildingIncomeCollection()
{
    // One till with something in it is enough, since the tap is the same for one or for all. With
    // all of them empty no task begins, and the search goes on to other queries.
    return std::ranges::any_of(Businesses(), [](const BuildingRef& building) { return building->Payout() > 0; }) &&
           RunAsyncTask(Async_CollectIncome(), "Collect Income");
}

// Buying

static Task<> Async_PurchaseBuilding(BuildingRef building)
{
    co_await Errands::SelectBuilding(building);
    co_await Finger::Tap(UIPanelIds::CityOverview_BuildingSelect, "UI_PurchaseBuildingClicked");
}

bool FSM_BalanceBot::Query_City_BuildingPurchase()
{
    const auto& city = Service::Get<CityOverviewService>();
    // The first one in the scene's order that he can pay for is taken, not the cheapest or the
    // best-paying.
    for (const BuildingRef& building : Businesses())
        if (building->IsInteractable() && !building->IsOwned() && !building->IsRivalOwned() &&
            CurrencyService::CanAfford(CurrencyTypes::Soft, city.GetUnlockCost(building->Metadata())))
            return RunAsyncTask(Async_PurchaseBuilding(building), "Purchase Building: " + NameOf(*building));
    return false;
}

// Upgrading

static MissionRef UpgradeMission()
{
    return Errands::UnmetMission(Upgrade_Building_X_To_Level_Y);
}

// As many levels as the panel sells at once
static CityEconomy::Upgrade AffordableUpgrade(const CityBuilding_Block& building)
{
    // The levels left to the milestone cap the offer. An answer of zero levels means that there is
    // nothing to buy, and ChooseUpgrade skips the building.
    return Service::Get<CityOverviewService>().GetAffordableUpgrade(building.Metadata(), building.Level(),
                                                                    building.LevelsToMilestone());
}

// Seconds until the higher payout has returned the price. A business below its capo level
// requirement is reckoned with 3 seconds more per round, for the till that he must empty himself.
// A price of 600 for a gain of 20 at an interval of 4 seconds takes 600 / 20 * 4 = 120 seconds
// when it runs by itself, otherwise 600 / 20 * 7 = 210.
static double SecondsToEarnBack(const CityBuilding_Block& building, const CityEconomy::Upgrade& upgrade)
{
    static constexpr double secondsToEmptyTill = 3;
    const double gain = Service::Get<CityOverviewService>().GetPayoutPerInterval(building.Metadata(),
                                                                                 building.Level() + upgrade.Levels) -
                        building.PayoutPerInterval();
    return upgrade.Cost / gain *
           (building.PayoutInterval() + (building.IsCapoLevelRequirementMet() ? 0 : secondsToEmptyTill));
}

// While a business is for sale he saves for it.
static double SecondsToSave()
{
    auto isForSale = [](const BuildingRef& b) { return b->IsInteractable() && !b->IsOwned() && !b->IsRivalOwned(); };
    const auto next = std::ranges::find_if(Businesses(), isForSale);
    // With nothing left to save for, any payback time that is finite will do.
    if (next == Businesses().end())
        return std::numeric_limits<double>::infinity();
    const auto& city = Service::Get<CityOverviewService>();
    // A price of 10000 with 4000 in cash and 1200 coming in per minute gives 6000 / 1200 * 60 =
    // 300 seconds. The floor of 1 keeps a city without income from dividing by zero. The result is
    // negative when he has the money already, which ChooseUpgrade evens out with its own minimum.
    return (city.GetUnlockCost((*next)->Metadata()) - CurrencyService::SoftCurrency()) /
           std::max(1.0, city.CurrencyPerMinute()) * 60;
}

// The one that earns its price back first: before he could buy the next business, or soon. What a mission asks for may
// take longer. While one counts all levels he takes whatever costs next to nothing.
static BuildingRef ChooseUpgrade()
{
    static constexpr double trifle = 0.05; // of his cash
    static constexpr double soon = 30;     // seconds
    static constexpr double patience = 5;  // times as long
    const MissionRef mission = UpgradeMission();
    BuildingRef best;
    // The bar to beat: only what earns its price back in less time than this is bought at all, so
    // an empty answer is normal while he saves.
    double fewest = std::max(soon, SecondsToSave());
    // Zero switches the shortcut in the loop off, as no price lies below it. With the mission and
    // a cash of 1000, the first owned building whose upgrade costs less than 50 is taken without a
    // look at its payback.
    const double cheap = Errands::UnmetMission(Total_Level_Of_Buildings) ? trifle * CurrencyService::SoftCurrency() : 0;
    for (const BuildingRef& building : Businesses())
    {
        if (!building->IsOwned())
            continue;
        const CityEconomy::Upgrade upgrade = AffordableUpgrade(*building);
        if (upgrade.Levels == 0)
            continue;
        if (upgrade.Cost < cheap)
            return building;
        const bool isAskedFor = mission && mission->buildingGuid == building->InstanceGUID();
        // A building that the mission names is judged by a fifth of its time: 200 seconds count as
        // 40, which still has to beat the bar and the other buildings.
        const double seconds = SecondsToEarnBack(*building, upgrade) / (isAskedFor ? patience : 1);
        if (seconds >= fewest)
            continue;
        fewest = seconds;
        best = building;
    }
    return best;
}

// The panel goes on upgrading as long as he holds the button, and closes by itself when that has met a mission.
static Task<> Async_UpgradeBuilding(BuildingRef building)
{
    const MissionRef mission = UpgradeMission();
    co_await Errands::SelectBuilding(building);
    // Asked again and again during the hold, so the choice is made anew with the cash and level of
    // that moment. He lets go when the panel has closed, when the mission is met or replaced, or
    // when another building, or none, has become the better choice. The captures are copies, so
    // the test keeps its own hold on the building and the mission.
    auto isEnough = [building, mission]
    { return !building->IsSelected() || UpgradeMission() != mission || ChooseUpgrade() != building; };
    co_await Finger::Hold(UIPanelIds::CityOverview_BuildingSelect, "SetUpgradeButtonHeldDown", isEnough);
    co_await Errands::GoBack();
}

bool FSM_BalanceBot::Query_City_BuildingUpgrade()
{
    const BuildingRef building = ChooseUpgrade();
    return building && RunAsyncTask(Async_UpgradeBuilding(building), "Upgrade Building: " + NameOf(*building));
}

// People at work

using CapoRef = std::shared_ptr<Capo>;

static double PayoutPerMinute(const CityBuilding_Block& building)
{
    return CityEconomy::PayoutPerMinute(building.Metadata(), building.Level());
}

// Somebody who works elsewhere may come when his business pays less, or doesn't need him.
static bool CanCome(const Capo& capo, const CityBuilding_Block& to)
{
    if (capo.Job == Capo::JobType::None)
        return true;
    const CityBuilding_Block* from =
        capo.Job == Capo::JobType::Patrol && capo.AssignedBuildingGUID
            ? CityOverviewService::CityScene()->GetBuildingByGUID(*capo.AssignedBuildingGUID)
            : nullptr;
    // Either reason is enough. With a requirement of 7 and a total of 10, somebody of level 3 can
    // be spared, as 7 remain; one of level 4 can't, unless the new business pays more. Whoever has
    // a job other than Patrol has no building here and stays where he is.
    return from && from != &to &&
           (PayoutPerMinute(*from) < PayoutPerMinute(to) ||
            from->TotalCapoLevel() - capo.Level >= from->Metadata().AutomationLevelRequirement);
}

// Whoever is free, and for a business that doesn't run by itself also others, if that makes it run.
static CapoList FindHands(const CityBuilding_Block& building)
{
    CapoList capos = CapoService::HiredCapos();
    std::erase_if(capos, [&](const CapoRef& capo)
                  { return capo->UnitClass() != building.Metadata().TargetStats || !CanCome(*capo, building); });
    auto isBusy = [](const CapoRef& capo) { return capo->Job != Capo::JobType::None; };
    // Free people come before busy ones, and within both the higher level comes first, hence the
    // minus. The loop below relies on this order: it turns to busy people only after all free ones
    // had their chance.
    std::ranges::stable_sort(capos, {}, [&](const CapoRef& capo) { return std::pair(isBusy(capo), -capo->Level); });
    const size_t places = size_t(CityBuilding_Block::AssignableCapos) - building.AssignedCapos().size();
    // Levels still lacking for the business to run by itself. With a requirement of 10 and 4 at
    // work it is 6; a free capo of level 3 leaves 3, and a busy one of level 4 then brings it to
    // -1, after which no other busy one is taken.
    int missing = building.Metadata().AutomationLevelRequirement - building.TotalCapoLevel();
    CapoList chosen;
    for (const CapoRef& capo : capos)
        if (chosen.size() < places && (!isBusy(capo) || missing > 0))
        {
            chosen.push_back(capo);
            missing -= capo->Level;
        }
    // Even with the busy ones it would not run, so they stay where they are. The free ones still
    // go, since they leave no other work behind.
    if (missing > 0)
        std::erase_if(chosen, isBusy);
    return chosen;
}

static Task<> Async_AssignCapoToBuilding(BuildingRef building, CapoList capos)
{
    co_await Errands::SelectBuilding(building);
    co_await Finger::Tap(UIPanelIds::CityOverview_BuildingSelect, "UI_ShowCapoSelectClicked");
    co_await Errands::WaitFor(UIPanelIds::CapoSelect);
    for (const CapoRef& capo : capos)
    {
        // The cards are tapped one by one on the same panel, and a single confirmation at the end
        // applies to the whole selection.
        co_await Errands::TapCard(UIPanelIds::CapoSelect, capo);
        if (capo->Job != Capo::JobType::None) // he is asked whether he means it
            co_await Finger::Tap(UIPanelIds::YesNo, "UI_Confirm");
    }
    co_await Finger::Tap(UIPanelIds::CapoSelect, "UI_ConfirmAssignedCapos");
    co_await Errands::GoBack();
}

static bool IsAskedFor(const BuildingRef& building)
{
    return std::ranges::any_of(Errands::UnmetMissions(),
                               [&](const MissionRef& mission)
                               {
                                   return mission->ConditionType == Assign_X_Capos_To_Building_Y &&
                                          mission->buildingGuid == building->InstanceGUID();
                               });
}

// The best-paying business first, unless a mission names one.
bool FSM_BalanceBot::Query_City_BuildingCapoAssign()
{
    // A copy, because the scene's own list must keep its order. In the sort below true is greater
    // than false, so a building named by a mission comes before all others, however little it
    // pays.
    std::vector<BuildingRef> order = Businesses();
    std::erase_if(order, [](const BuildingRef& building) { return !building->IsOwned(); });
    std::ranges::stable_sort(order, std::greater(),
                             [](const BuildingRef& building)
                             { return std::pair(IsAskedFor(building), PayoutPerMinute(*building)); });
    for (const BuildingRef& building : order)
        if (CapoList capos = FindHands(*building); !capos.empty())
            return RunAsyncTask(Async_AssignCapoToBuilding(building, std::move(capos)),
                                "Assign Capo To Building: " + NameOf(*building));
    return false;
}
