/*
 * Builds the running city out of its table and keeps it going. Init ties the buildings to their
 * rows, hangs signs and income widgets over them, and then sets up the camera, which needs both
 * the widgets and the finished list of purchasable blocks. From then on UpdateScene hands the
 * seconds that have passed to those blocks and lets taps through once the city has settled. The
 * order of purchasableBuildings decides which house is offered next and where the camera looks.
 * The victory and the display of collected income run as coroutines beside this, so they check
 * again what may have changed while they waited.
 */
#include "game/city/city_overview_scene.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/animation_controller.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/pnl_gunsmith.h"
#include "game/city/panels/pnl_politician.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/city/panels/ui_patrol_car.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/hud.h"
#include "game/ui/texts/loc_manager.h"

#include <ranges>

DESCRIBE(CityOverviewScene)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(buildings, cityWidth, cityLength, paperIntensity, introCameraAnimatorController);
}

void CityOverviewScene::Init(const CitySettings& city, bool isNew)
{
    InitCityVisuals(city);
    if (Openings::IsOpen(Feature::Tabs))
        SaveGameService::SaveData().hudEnabled = true; // the first city is all that a beginner needs
    // Must be found before the loop, which hangs what it instantiates under this object.
    widgets = World::Current().FindObject("Widgets");
    for (const Ref<CityBuilding>& building : buildings)
    {
        // Matched by Guid and not by position, so the scene may list its buildings in another
        // order than the table. A building without a row stops the loading here.
        const BuildingMetadata* row =
            UvUtils::Find(city.Buildings, [&](const auto& b) { return b.Guid == building->InstanceGUID(); });
        if (!row)
            throw GameException(Format("{0} is in no table of this city", building->GetObject().name));
        building->Init(*row);
        if (auto* gunSmith = dynamic_cast<CityBuilding_GunSmith*>(building.Get()))
            Instantiate("city/gunsmith_sign", widgets.Get()).Need<UI_GunSmithSign>().Init(*gunSmith);
        auto* block = dynamic_cast<CityBuilding_Block*>(building.Get());
        // Other buildings are initialised too, but they earn nothing here: no car, no income
        // widget and no place among the offers.
        if (!block)
            continue;
        purchasableBuildings.push_back(block);
        Instantiate("city/car_widget", widgets.Get()).Need<UI_PatrolCar>().Init(*block);
        Instantiate("city/income_widget", widgets.Get()).Need<UICityOverviewIncomeGenerator>().Init(*block);
        if (auto* politician = block->GetObject().FindInChildren<CorruptPolitician>())
            Instantiate("city/politician_marker", widgets.Get()).Need<UI_Politician>().Init(*politician);
    }
    // Comes after the loop because it takes front() or back() of purchasableBuildings, so a city
    // needs at least one block.
    InitCamera(city, isNew);
    ListenToLessons();
}

void CityOverviewScene::InitCamera(const CitySettings& city, bool isNew)
{
    cityCamera = World::Current().Find<CameraController>();
    if (!cityCamera)
        throw GameException("The city has no CameraController");
    widgets->Need<Canvas>().camera = cityCamera->WorldSpaceUICamera();
    widgets->Need<Canvas>().takesTaps = false;
    if (city.HasCameraSettings())
        cityCamera->SetCustomCameraSettings(city.CameraSettingsAddress);
    cityCamera->InitialiseCamera_City(*this);
    // With five blocks of which the first three are his, the camera looks at the fourth, and
    // ShowNextOffer then frames the third and the fourth together. Once all five are his there is
    // no next one, and it looks at the fifth.
    CityBuilding_Block* next = isNew ? purchasableBuildings.front().Get() : GetNextBuilding();
    CityBuilding_Block& first = next ? *next : *purchasableBuildings.back();
    cityCamera->LookAtObject(first.GetObject());
    ShowNextOffer(GetLastOwned());
    if (!isNew)
        return;
    TellProgress(city, "STARTED");
    // Into the first city nobody flies: he has come to buy.
    const bool isFirst = CityOverviewService::CityIndex() == 0;
    cityCamera->CameraTransition_CityEnter(isFirst ? nullptr : introCameraAnimatorController);
    EventManager::FireGuarded(Au_CityStart{}, this);
}

void CityOverviewScene::TellProgress(const CitySettings& city, const std::string& status) const
{
    // In English whatever language the player reads, so that a city has one name in the reports.
    const std::string name = LocManager::GetTextViaLocHashID(city.NameLocID, LocLanguages::English);
    EventManager::FireGuarded(LevelProgressionEvent{GetObject().name, name, CityOverviewService::CityIndex(), status},
                              this);
}

void CityOverviewScene::UpdateScene(double seconds)
{
    // What was tapped while the city was loaded isn't meant for it.
    static constexpr int framesToArrive = 10;
    // Counts before it compares: updates 1 to 10 take no taps, the 11th is the first that does.
    // InitCamera has switched them off for the time before the first update.
    widgets->Need<Canvas>().takesTaps = ++framesSeen > framesToArrive;
    if (framesSeen > framesToArrive)
        CheckForSelection();
    static constexpr double longestFrame = 10;
    // A gap above longestFrame is reckoned as an absence and not as play: 10 seconds still go to
    // PassTime, 10.5 go to RunOfflineCalculations.
    for (const Ref<CityBuilding_Block>& building : purchasableBuildings)
        if (seconds > longestFrame)
            building->RunOfflineCalculations(seconds);
        else
            building->PassTime(seconds);
    // The first update counts as a return even if the gap was short, as after a quick change of
    // scene.
    if (seconds > longestFrame || framesSeen == 1) // he was away
        for (UICityOverviewIncomeGenerator* widget : widgets->FindAll<UICityOverviewIncomeGenerator>())
            widget->ForgetPayout();
    WatchNextOffer();
}

void CityOverviewScene::OnLateUpdate()
{
    // The wish is a count, so holders may overlap: with two of them, the widgets return only after
    // the second has gone. Before Init there is no canvas to switch.
    if (widgets)
        widgets->SetActive(!HiddenCityWidgets::AreWished());
}

// Finding

CityBuilding_Block* CityOverviewScene::GetBuildingByGUID(int buildingGUID) const
{
    // Find yields a pointer to the Ref inside the vector, hence the second step to the building
    // itself.
    auto* found = UvUtils::Find(purchasableBuildings, [&](const auto& b) { return b->InstanceGUID() == buildingGUID; });
    return found ? found->Get() : nullptr;
}

CityBuilding_Block* CityOverviewScene::GetNextBuilding() const
{
    auto* found = UvUtils::Find(purchasableBuildings, [](const auto& b) { return !b->IsOwned(); });
    return found ? found->Get() : nullptr;
}

CityBuilding_Block* CityOverviewScene::GetLastOwned() const
{
    // Searched from the end, so gaps don't matter: if blocks 1, 2 and 4 are his this gives the
    // 4th, while GetNextBuilding gives the 3rd.
    const auto backwards = std::views::reverse(purchasableBuildings);
    auto* found = UvUtils::Find(backwards, [](const auto& b) { return b->IsOwned(); });
    return found ? found->Get() : nullptr;
}

void CityOverviewScene::ShowNextOffer(const CityBuilding* owned)
{
    offered = GetNextBuilding();
    std::vector<const SceneObject*> houses;
    // Either may be null: owned before the first purchase, offered when all are his. One house
    // alone is framed by itself, and with none the camera stays where it is.
    for (const CityBuilding* building : {owned, static_cast<const CityBuilding*>(offered.Get())})
        if (building)
            houses.push_back(&building->GetObject());
    if (!houses.empty())
        cityCamera->BringIntoSight(houses);
}

bool CityOverviewScene::IsRivalBlockRemaining() const
{
    return UvUtils::Exists(purchasableBuildings, [](const auto& b) { return b->IsRivalOwned(); });
}

bool CityOverviewScene::IsAnyBuildingOwned() const
{
    return UvUtils::Exists(purchasableBuildings, [](const auto& b) { return b->IsOwned(); });
}

// A victory

void CityOverviewScene::ShowBlockWon(CityBuilding_Block& block)
{
    block.HideVictory();
    Run(ShowVictoryAt(&block));
}

// The picture goes there first. Whoever chooses a house meanwhile keeps it.
Task<> CityOverviewScene::ShowVictoryAt(Ref<CityBuilding_Block> block)
{
    // Lives in the frame of the coroutine, so it is held across all the waits below and let go
    // when the coroutine ends.
    const DoNotDisturb untilTheEnd;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    co_await panels.GetPanel(UIPanelIds::Loading).WaitClosed();
    co_await panels.GetPanel(UIPanelIds::Shootout_PostCombatResults).WaitClosed();
    auto isUntouched = [] { return !Input::IsTouched(); };
    // The camera shouldn't be pulled away under a finger that is still dragging it.
    co_await WaitUntil(isUntouched);
    if (!selectedBuilding)
        cityCamera->SetFocus(block->GetObject(), {.zoom = 45});
    co_await Delay(1);
    block->ShowVictory();
    EventManager::FireGuarded(
        TextNotificationData{.locId = "City_BlockWon", .SubString = block->Metadata().NameLocId, .Duration = 5}, this);
    co_await Delay(2.5);
    co_await WaitUntil(isUntouched);
    // Asked anew, since at least 3.5 seconds have passed: a house chosen meanwhile, or a focus
    // already given up, means that the camera is no longer ours to move.
    if (!selectedBuilding && cityCamera->HasFocus())
    {
        cityCamera->ClearFocus();
        ShowNextOffer(block.Get());
    }
}

// Money

void CityOverviewScene::CollectBuildingIncome_All()
{
    std::vector<Ref<UICityOverviewIncomeGenerator>> tills;
    // The money is taken in this one pass. Only tills that gave something are remembered, so empty
    // ones show nothing, and a tap with all of them empty neither saves nor fires the event.
    for (UICityOverviewIncomeGenerator* widget : widgets->FindAll<UICityOverviewIncomeGenerator>())
        if (widget->Building().CollectIncome(false) > 0)
            tills.emplace_back(widget);
    if (tills.empty())
        return;
    // Saved before the show starts, so quitting during it costs nothing.
    SaveGameService::SaveGame();
    EventManager::FireGuarded("OnIncomeCollected", this);
    Run(ShowCollected(std::move(tills)));
}

Task<> CityOverviewScene::ShowCollected(std::vector<Ref<UICityOverviewIncomeGenerator>> tills)
{
    // The list is the coroutine's own, and its Refs are tested because a widget may go while
    // others take their turn. Ten tills start 0.07 seconds apart, the last 0.63 after the first.
    for (const Ref<UICityOverviewIncomeGenerator>& till : tills)
    {
        if (till)
            till->ShowCollected();
        co_await Delay(0.07);
    }
}

// Opened on its own

// Stands in the scene that all cities have in common: whoever looks at that file gets the whole game.
class CityLoader : public Component
{
public:
    static void Describe(Class<CityLoader>& c);

protected:
    void OnCreate() override;
};

DESCRIBE(CityLoader)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
}

void CityLoader::OnCreate()
{
    // Does nothing when the framework is already up. Otherwise the start runs on by itself, as
    // nobody here waits for its task.
    if (!GameFrameworkBootstrapper::FrameworkInitialised())
        GameFrameworkBootstrapper::StartGame().Forget();
}
