/*
 * Keeps the saved city, the city tables and the loaded scene in step. Login brings the save into
 * the range of the tables, LoadCityScene builds the scene from them, and UpdateScene passes it the
 * time since the businesses were last paid. What the player buys, wins or assigns is written into
 * the save first, after which RefreshIncome derives the figures that others read from CityIncome.
 * Travel changes the save in one step and only then loads the next city. IsLoading and journey
 * hold back updates and further trips while the scene and the save may not belong together.
 */
#include "game/city/city_overview_service.h"

#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/backend/remote_config_service.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_stories.h"
#include "game/city/fsm_city_overview.h"
#include "game/city/garage_service.h"
#include "game/city/travel/pnl_city_saga_map.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/framework/start/game_scene.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_away.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

static constexpr double secondsBetweenSaves = 30;

DESCRIBE(CityOverviewService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.City");
}

void CityOverviewService::InitEssentials()
{
    // Before the listeners, since their handlers rely on the tables.
    LoadCities();
    EventManager::Listen<UserLoggedInEvent>({this, &CityOverviewService::OnUserLoggedIn});
    auto onRemoteConfigFetched = [this]
    {
        // Without a city there is nothing to do yet: LoadCityScene makes the same payment when it
        // starts.
        if (cityScene)
            PayForFirstBusiness();
    };
    EventManager::Listen<RemoteConfigFetchedEvent>({this, onRemoteConfigFetched});
    auto onBootBackToLogin = [this]
    {
        // An emptied journey counts as done. If the broken-off trip stayed here, UpdateScene and
        // PurchaseNextCity would go on waiting for it after the next login.
        journey = {};
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::CityOverview_SagaMap);
    };
    EventManager::Listen<BootBackToLoginEvent>({this, onBootBackToLogin});
    EventManager::Listen<NavBackEvent>({this, &CityOverviewService::OnNavBack});
    // UpdateScene would notice within a second, but only while a city is running.
    EventManager::Listen("CapoUpgraded", {this, [this] { RefreshIncome(); }});
}

void CityOverviewService::LoadCities()
{
    cities = CityTables::Load();
    // Other methods take front(), back() and an index from the list without asking, so an empty
    // one is refused here.
    if (cities.empty())
        throw GameException("There are no cities");
    CityIncome::StartingCash = cities.front().StartingCash;
}

void CityOverviewService::OnUserLoggedIn()
{
    LoadCities(); // those of whoever played before may have had other figures
    UserCityData& data = SaveGameService::SaveData().CityData;
    data.CityIndex = std::max(data.CityIndex, 0);
    // A save at index 9 with only eight cities left moves to index 7 and, like any move, starts
    // there with that city's starting cash and with nobody assigned.
    if (data.CityIndex >= int(cities.size())) // there were more of them once
        MoveTo(int(cities.size()) - 1);
    // Only now, because it searches the buildings of the current city and the index had to be
    // valid first.
    FreeWhoeverHasNoHouse();
    // Has to precede RefreshIncome, which fills an empty value with the present income, so that
    // this test would no longer find it missing.
    if (!data.CurrencyPerMinute_Highest) // as in old saves: without the people who worked there
        data.CurrencyPerMinute_Highest = GetCityIncome(data.CityIndex - 1);
    RefreshIncome();
}

// Asking

int CityOverviewService::CityIndex()
{
    return SaveGameService::SaveData().CityData.CityIndex;
}

CityData& CityOverviewService::cityData()
{
    return SaveGameService::SaveData().CityData.CurrentCity();
}

CityOverviewScene* CityOverviewService::CityScene()
{
    return cityScene.Get();
}

const CitySettings& CityOverviewService::NextCityData() const
{
    // With three cities, index 1 gives the last one. Index 2 gives the last one too, which is then
    // the city he is in, so callers needn't check the range.
    return IsOnFinalCity() ? cities.back() : cities[size_t(CityIndex()) + 1];
}

// For callers that know the building exists: an unknown guid throws instead of giving null. The
// reference points into the tables and is good only until LoadCities replaces them at the next
// login.
const BuildingMetadata& CityOverviewService::GetBuildingMetadata(int buildingGUID) const
{
    const auto& buildings = CurrentCitySettings().Buildings;
    if (auto* found = UvUtils::Find(buildings, [&](const BuildingMetadata& b) { return b.Guid == buildingGUID; }))
        return *found;
    throw GameException(Format("Could not find building metadata with guid {0}", buildingGUID));
}

// The loaded city

Task<> CityOverviewService::CleanUpCity()
{
    // On a journey SetCity has already moved the save, so this is the theme of the city he is
    // going to.
    Service::Get<DunmarrowUIPanelService>().ShowLoadingScreen(CurrentCitySettings().LoadingScreenTheme);
    co_await Delay(1);
}

Task<> CityOverviewService::LoadCityScene()
{
    // Holds off UpdateScene, the way back and a new purchase until the scene is initialised. It is
    // cleared before OnCityChanged is fired, so listeners find a city that is ready.
    IsLoading = true;
    PayForFirstBusiness();
    EventManager::FireGuarded(ChangeSceneEvent{"SCN_City"}, this);
    if (Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::CityOverview_SagaMap)) // it has led him here
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::CityOverview_SagaMap);
    cityScene = &Instantiate(CurrentCitySettings().TemplateAddress).Need<CityOverviewScene>();
    GameScene::OnSceneInit();
    cityScene->Init(CurrentCitySettings(), !cityData().HasSeenCity_Value());

    std::vector<std::string>& seen = SaveGameService::SaveData().WhatsNewSeenVersions;
    if (CityIndex() == 0 && !UvUtils::Contains(seen, CurrentBundleVersion::Version))
        seen.emplace_back(CurrentBundleVersion::Version); // to him all is new
    RefreshIncome();
    CitySceneState::HasLoadedCityAtLeastOnce = true;
    IsLoading = false;
    EventManager::FireGuarded("OnCityChanged", this);
    co_return;
}

void CityOverviewService::UpdateScene()
{
    // While this returns, the paid time stays where it was, and the next update covers the whole
    // gap. After 25 seconds of standing still the scene gets 25, which is more than its longest
    // frame, and reckons them as an absence.
    if (!cityScene || IsLoading || !journey.IsDone())
        return;
    // The save knows up to when the businesses have earned. So the tills fill once for each night and frame.
    std::optional<std::int64_t>& paidUntil = SaveGameService::SaveData().CityData.CityLeaveTime_Ticks;
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    // A save without a time starts at zero seconds, so nothing is earned for the time before it.
    const double seconds = paidUntil ? (now - DateTime{*paidUntil}).TotalSeconds() : 0;
    paidUntil = now.ticks;
    CitySceneState::SceneActive = true;
    // A clock that was set back gives a negative span, which counts as no time at all.
    cityScene->UpdateScene(std::max(0.0, seconds));

    // Unscaled, so the pace of the game's own time changes neither timer. RefreshIncome sets this
    // one back to a second, whoever calls it.
    incomeTimer -= Time::UnscaledDelta();
    if (incomeTimer <= 0)
        RefreshIncome();
    saveTimer -= Time::UnscaledDelta();
    if (saveTimer > 0)
        return;
    saveTimer = secondsBetweenSaves;
    SaveGameService::SaveGame();
}

void CityOverviewService::LeaveCity()
{
    // SceneActive is set by the first update, so a city that is left before then causes no save.
    // It has to be read before it is cleared below.
    if (CitySceneState::SceneActive)
        SaveGameService::SaveGame(); // with the time at which he left
    if (cityScene && cityScene->SelectedBuilding())
        cityScene->SelectedBuilding()->OnUnselected(); // nor is it heard any more
    CitySceneState::SceneActive = false;
    cityScene = nullptr;
}

void CityOverviewService::WinBlock(int buildingGUID)
{
    const BuildingMetadata& row = GetBuildingMetadata(buildingGUID);
    // try_emplace leaves an existing record alone: a block that had reached level 4 keeps it, and
    // one without a record begins at level 1. The state is then set in either case.
    auto [record, isNew] = cityData().BuildingData.try_emplace(buildingGUID, buildingGUID, 1, BuildingStates::Owned);
    record->second.State = BuildingStates::Owned;
    record->second.RivalContestingBlockID.reset();
    EventManager::FireGuarded("OnRivalBuildingDefeated", this);
    EventManager::FireGuarded(BuildingEvent{row.Index, record->second.Level.value_or(1), "WonShootout"}, this);
    RefreshIncome();
}

void CityOverviewService::RefreshIncome()
{
    incomeTimer = 1;
    const double income = GetCityIncome(CityIndex());
    // The second call includes the favour, so the difference is its share alone. With 100 without
    // it, 130 with it and two stacks, the rate is (100 + 30) * 2 = 260 while he is favoured, and
    // 200 otherwise.
    const double favour = GetCityIncome(CityIndex(), true) - income;
    std::optional<double>& highest = SaveGameService::SaveData().CityData.CurrencyPerMinute_Highest;
    // Only the plain income counts towards the record, so boosts don't raise it, and it never
    // falls when people are taken off their work.
    highest = std::max(highest.value_or(0), income);
    CityIncome::CurrencyPerMinute_Unboosted = income;
    CityIncome::CurrencyPerMinute_Favour = favour;
    CityIncome::CurrencyPerMinute = (income + (IsFavoured() ? favour : 0)) * GetPayoutStacks();
    // The best income so far and not the present one, at least 1 even before the first business
    // earns.
    CityIncome::CurrencyPerMinute_NonZero = std::max(*highest, 1.0);
}

// Back from a business, and then home.
void CityOverviewService::OnNavBack()
{
    const bool isHere = cityScene && !IsLoading && !CitySceneState::IsCityTransitionInProgress &&
                        !Service::Get<DunmarrowUIPanelService>().PanelsAnimating(); // else he has just closed one
    // Clearing is tried first: if a building was selected, this press only lets go of it, and it
    // takes another one to go home.
    if (!ClearCameraFocus() && isHere && SaveGameService::SaveData().hudEnabled && Openings::IsOpen(Feature::Mansion))
        EventManager::FireGuarded(LoadMansionEvent{}, this);
}

bool CityOverviewService::ClearCameraFocus()
{
    return cityScene && cityScene->ClearSelection();
}

void CityOverviewService::SetCameraInputsActive(bool active)
{
    if (cityScene)
        cityScene->CityCamera().SetCameraInputsActive(active);
}

// On to the next city

void CityOverviewService::PurchaseNextCity()
{
    // The journey is kept from the first press on, so a second one during the trip finds it
    // unfinished and starts nothing.
    if (!IsLoading && !IsOnFinalCity() && journey.IsDone())
        journey = TravelToNextCity();
}

// Until the map calls back he is in the old city, where everything stands still.
Task<> CityOverviewService::TravelToNextCity()
{
    if (cityScene)
        cityScene->TellProgress(CurrentCitySettings(), "COMPLETED");
    EventManager::FireGuarded("OnCityPurchased", this);
    Task<> farewell = ICityStories::TriggerCityNarrativeEvent(CityEvents::Exit);
    co_await farewell;
    Service::Get<DunmarrowUIPanelService>().HideAllExcept({UIPanelIds::Vignette});
    CompletionSource<> arrived;
    // The callback is handed over before the map is shown, so the arrival can't be missed. It
    // holds its own copy of the source, and setting that one ends the wait below.
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_CitySagaMap>().TriggerProgressionTransition(
        [arrived]() mutable { arrived.TrySet(); });
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_SagaMap);
    co_await arrived.GetTask();

    // Still the index of the city he has finished, as SetCity comes later.
    EventManager::FireGuarded(LevelCompleteEvent{CityIndex()}, this);
    EventManager::FireGuarded(Au_OnCityPurchased{}, this);
    // A copy, taken before SetCity: afterwards the current settings are those of the next city,
    // with another reward.
    const BundleRevealData reward = CurrentCitySettings().Reward;
    SetCity(CityIndex() + 1);
    SaveGameService::NoteDeed();
    // After the money of the old city has gone, and in the same save
    Service::Get<RewardService>().Pay(reward, {.name = "NewCity"});
}

void CityOverviewService::SetCity(int index)
{
    // All in one step, and before anything is loaded: whenever the game ends, the save is of one city or of the other.
    RefreshIncome(); // notes the most that he has ever earned
    MoveTo(index);
    RefreshIncome(); // he may be away while the new one loads
    SaveGameService::SaveGame();

    // Elsewhere in the game the event leads into the city. If he is in it already, the state
    // machine has to go through its clean-up to replace the scene.
    if (!GameFSM::FSM().IsInState("CityOverview"))
        return EventManager::FireGuarded(LoadCityEvent{}, this);
    // Set already here, because the old scene is still loaded while the save speaks of the new
    // city. An update in between would mix the two.
    IsLoading = true;
    FSM_CityOverview::FSM().ChangeState("CleanUpCity");
}

// He owns there what he owned, and begins with its starting cash and with nobody at work.
void CityOverviewService::MoveTo(int index)
{
    UserCoreData& save = SaveGameService::SaveData();
    Service::Get<CapoService>().ClearAssignedCapos();
    // The guids belong to buildings of the city he leaves, so a car that kept one would count as
    // taken in the new city.
    for (const std::shared_ptr<CarData>& car : save.collectedCars)
        car->AssignedBuildingGUID.reset();
    // Any index ends inside the tables: with five cities, 7 becomes 4. It is set before the cash,
    // which is read from the city that is then current.
    save.CityData.CityIndex = std::clamp(index, 0, int(cities.size()) - 1);
    LedgerPayout::Forget(); // like the cash and the tills
    // Sets the amount and doesn't add to it, so what was left from the old city is gone.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, GetStartingCash(CurrentCitySettings()));
}

// Whatever figures come from outside, or came once: who has no business here can buy the first one.
void CityOverviewService::PayForFirstBusiness()
{
    const double price = GetUnlockCost(CurrentCitySettings().Buildings.front());
    // Only ever raises: at a price of 50, a purse of 20 becomes 50 and one of 80 stays as it is.
    if (CurrencyService::IsCashForFirstBusiness() && !CurrencyService::CanAfford(CurrencyTypes::Soft, price))
        Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, price);
}

// A business may have gone from its city since he was here.
void CityOverviewService::FreeWhoeverHasNoHouse()
{
    // Someone without a building isn't gone: an empty guid ends the test before the table is
    // searched.
    auto isGone = [this](std::optional<int> house)
    {
        auto isIt = [&](const BuildingMetadata& building) { return building.Guid == house; };
        return house && !UvUtils::Exists(CurrentCitySettings().Buildings, isIt);
    };
    for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
        if (capo->Job == Capo::JobType::Patrol && isGone(capo->AssignedBuildingGUID))
            capo->ClearJobType();
    for (const std::shared_ptr<CarData>& car : SaveGameService::SaveData().collectedCars)
        if (isGone(car->AssignedBuildingGUID))
            car->AssignedBuildingGUID.reset();
}

// What the player does

bool CityOverviewService::BuyBuilding(CityBuilding_Purchasable& building)
{
    // Paying is the last test, so money is taken only when the purchase follows, and a building
    // that he owns is never paid for again.
    if (building.IsOwned() ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Soft, GetUnlockCost(building.Metadata()), "building"))
        return false;
    PurchaseBuilding(building);
    return true;
}

bool CityOverviewService::BuyUpgrade(CityBuilding_Purchasable& building, int levels)
{
    if (!building.IsOwned())
        return false;
    // Levels and Cost belong together, so he pays for just the levels that he gets: at level 7 an
    // upgrade of 4 leads to 11. With 0 levels nothing is spent.
    const CityEconomy::Upgrade upgrade = GetAffordableUpgrade(building.Metadata(), building.Level(), levels);
    if (upgrade.Levels == 0 ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Soft, upgrade.Cost, "building_upgrade"))
        return false;
    UserCoreData& save = SaveGameService::SaveData();
    // The conditional picks the counter itself, which is then raised: one for the whole game, and
    // below it one for this city.
    ++(save.IsUpgradingSingle ? save.buildingUpgradeSingleTotal : save.buildingUpgradeMaxTotal);
    ++(save.IsUpgradingSingle ? cityData().buildingUpgradeSingleCount : cityData().buildingUpgradeMaxCount);
    UpgradeBuilding(building, building.Level() + upgrade.Levels);
    SaveGameService::NoteDeed(); // he may only hold the button down
    return true;
}

void CityOverviewService::PurchaseBuilding(CityBuilding_Purchasable& building)
{
    const int guid = building.InstanceGUID();
    // Written first, so that the income, the listeners and the next offer already find it owned.
    // Unlike WinBlock this replaces any earlier record and starts at level 1.
    cityData().BuildingData[guid] = BuildingData(guid, 1, BuildingStates::Owned);
    building.ShowPurchase();
    EventManager::FireGuarded(BuildingEvent{building.Metadata().Index, 1, "Purchase"}, this);
    EventManager::FireGuarded("OnBuildingPurchased", &building);
    RefreshIncome();
    if (!cityScene->ClearSelection(false))
        SaveGameService::SaveGame();
    if (BalanceBot::UseAutoSave)
        SaveGameService::SaveGame_BalanceBot();
    cityScene->ShowNextOffer(&building);
}

int CityOverviewService::UpgradeBuilding(CityBuilding_Purchasable& building, int level)
{
    // Takes the level to reach, not the number of levels to add, and neither checks nor charges:
    // BuyUpgrade has done both. The building must have a record.
    building.Record()->Level = level;
    building.ShowUpgrade();
    RefreshIncome();
    return level;
}

void CityOverviewService::AssignCapos(CityBuilding_Purchasable& building, const CapoList& capos)
{
    // An empty list takes everybody off the building, and is reported as such.
    EventManager::FireGuarded(
        BuildingEvent{building.Metadata().Index, building.Level(), capos.empty() ? "UnassignedCapos" : "AssignedCapos"},
        this);
    building.AssignCapos(capos);
    RefreshIncome();
    if (capos.empty())
        EventManager::FireGuarded("Event_UnassignedCapos", this);
    SaveGameService::SaveGame();
}

void CityOverviewService::AssignVehicle(CityBuilding_Purchasable& building, const std::shared_ptr<CarData>& car)
{
    // The old car is released before the new one is set, so a building has one car at most and
    // choosing the same car again still leaves it assigned. A null car just empties the place, and
    // a car from another building moves here, as it holds only one guid.
    if (std::shared_ptr<CarData> old = GarageService::GetCarOf(building.InstanceGUID()))
        old->AssignedBuildingGUID.reset();
    if (car)
        car->AssignedBuildingGUID = building.InstanceGUID();
    // Before the save, so that a new highest income is in it.
    RefreshIncome();
    SaveGameService::SaveGame();
}
