/*
 * Does the automated player's errands by tapping on what the screen shows, as a person would. The
 * errands are coroutines built on one another: they close what is in the way with GoBack(), look
 * for a target, tap it through Finger, and use WaitFor() until the expected panel or state has
 * come. People are reached through the inventory once the tabs are open, and before that through
 * the business where they work. A tap may be lost or do something else, so opening a building or a
 * room is tried several times.
 */
#include "game/devtools/balance_bot/errands.h"

#include "engine/draw/camera.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/layers.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/form.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/capo_element.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/cases/case_reveal.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/mansion_art.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/missions/mission_service.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

static DunmarrowUIPanelService& Panels()
{
    return Service::Get<DunmarrowUIPanelService>();
}

// What he has before him

UIPanel* Errands::UppermostPanel()
{
    const Form* form = Form::Uppermost();
    UIPanel* panel = form ? form->GetObject().FindInParents<UIPanel>() : nullptr;
    // No form, or a form outside any panel, counts as nothing open. A panel that Doorman doesn't
    // count as a screen is looked past, to the first open one that is a screen and has a form.
    if (!panel || Doorman::IsScreen(panel->PanelId()))
        return panel;
    for (UIPanel* below : Panels().OpenPanels()) // a developer has his tools open
        if (Doorman::IsScreen(below->PanelId()) && below->GetObject().Find<Form>())
            return below;
    return nullptr;
}

bool Errands::IsAnythingOpen()
{
    // Panels that still move count too, so he doesn't act while one is coming or going.
    return UppermostPanel() || Panels().PanelsAnimating();
}

bool Errands::IsInCity()
{
    return CitySceneState::SceneActive && !CitySceneState::IsCityTransitionInProgress;
}

std::vector<MissionRef> Errands::UnmetMissions()
{
    const auto& service = Service::Get<MissionService>();
    std::vector<MissionRef> missions = service.GetActiveMissions();
    std::erase_if(missions, [&](const MissionRef& mission) { return service.GetProgress(*mission).IsMet(); });
    return missions;
}

MissionRef Errands::UnmetMission(MissionCondition kind)
{
    const std::vector<MissionRef> missions = UnmetMissions();
    // The first of that kind in the service's order, or null if there is none.
    const auto found = std::ranges::find(missions, kind, &Mission::ConditionType);
    return found == missions.end() ? nullptr : *found;
}

Task<> Errands::WaitFor(std::string what, std::function<bool()> hasCome)
{
    // This isn't a coroutine itself: waitsFor is set at the call, before anybody awaits the task.
    waitsFor = std::move(what);
    return WaitUntil(std::move(hasCome));
}

Task<> Errands::WaitFor(PanelID panel)
{
    // The lambda keeps a reference, so the panel must exist until the wait is over.
    const UIPanel& wanted = Panels().GetPanel(panel);
    return WaitFor(ToText(panel), [&wanted] { return wanted.CurrentState() == PanelState::On; });
}

// What costs something he buys only when he has set out for it, and a grey button leads nowhere.
static Ref<SceneObject> FindTagged(const UIPanel& panel, std::string_view tag)
{
    for (const Button* button : panel.GetObject().FindAll<Button>(false))
        if (button->GetObject().tag == tag && button->IsInteractable() && !button->costs && !button->IsGrey())
            return &button->GetObject();
    return nullptr;
}

static Ref<SceneObject> FindAnswer(const UIPanel& panel)
{
    // "Main" goes before "Back". With neither, the first button in the panel serves, whatever its
    // tag.
    Ref<SceneObject> answer = FindTagged(panel, "Main");
    if (!answer)
        answer = FindTagged(panel, "Back");
    if (const auto* only = panel.GetObject().FindInChildren<Button>(false); !answer && only)
        answer = &only->GetObject();
    return answer;
}

Task<> Errands::Answer(PanelID id)
{
    static constexpr double patience = 10; // it may close by itself, or show its button later
    const UIPanel& panel = Panels().GetPanel(id);
    // Unscaled time, so that a fast game doesn't shorten his patience.
    const double start = Time::Unscaled();
    while (panel.IsOpen())
    {
        const Ref<SceneObject> answer = FindAnswer(panel);
        // For 10 seconds he waits until the button can be reached, then taps it all the same. With
        // no button at all the same 10 seconds end in an error, and a panel that closes by itself
        // ends the loop quietly.
        if (answer && (Finger::CanReach(*answer) || Time::Unscaled() - start > patience))
        {
            co_await Finger::Tap(answer);
            co_return;
        }
        if (!answer && Time::Unscaled() - start > patience)
            throw Finger::OutOfReachError(Format("{0} has no button that leads out of it", id));
        co_await NextFrame();
    }
}

// The first look at somebody ends by itself.
static bool IsAtRest()
{
    return !Panels().PanelsAnimating() && !Panels().PanelIsActive(UIPanelIds::Mansion_Dossier);
}

Task<> Errands::GoBack(PanelID to)
{
    // One panel a round. He looks afresh each time, because a tap can uncover or open another.
    while (true)
    {
        co_await WaitFor("panels that move", &IsAtRest);
        const UIPanel* panel = UppermostPanel();
        // It also ends when nothing is open any more, so a return doesn't prove that the wanted
        // panel is there.
        if (!panel || panel->PanelId() == to)
            co_return;
        const Ref<SceneObject> back = FindTagged(*panel, "Back");
        Task<> left = back ? Finger::Tap(back) : Answer(panel->PanelId());
        co_await left;
    }
}

Task<> Errands::WatchAt(PanelID panel, PlacementId commercial)
{
    // A commercial that he can't watch, a missing button and one out of reach are all no error: he
    // just goes on without it.
    const SceneObject* button =
        FSM_BalanceBot::CanWatch(commercial) ? Finger::Find(Finger::ObjectOf(panel), "UI_WatchAd") : nullptr;
    if (button && Finger::CanReach(*button))
        co_await Finger::Tap(panel, "UI_WatchAd");
}

// The place of a house or room where nothing lies over it.
static std::optional<glm::vec2> FindOnScreen(const std::function<bool(const SceneObject&)>& isIt)
{
    static constexpr float step = 20; // pixels
    const Camera& camera = World::Current().Find<CameraController>()->GameCamera();
    // Tries a grid of points and takes the first that fits. A screen of 100 by 60 has 8 of them: x
    // from 20 to 80, y at 20 and 40. Pointer::Raycast() must find nothing there, or the tap would
    // go to the interface instead of the house.
    for (float y = step; y < Screen::Size().y; y += step)
        for (float x = step; x < Screen::Size().x; x += step)
        {
            const auto hit = Raycast(camera.ScreenToRay({x, y}), Layers::Mask("Building"));
            if (hit && isIt(*hit->object) && Pointer::Raycast({x, y}).empty())
                return glm::vec2(x, y);
        }
    return {};
}

// Businesses

static SceneObject& WidgetOf(const CityBuilding_Block& building)
{
    for (UICityOverviewIncomeGenerator* widget : World::Current().FindAll<UICityOverviewIncomeGenerator>())
        if (&widget->Building() == &building)
            return widget->GetObject();
    throw InvalidOperationError("Nothing floats over " + building.GetObject().name);
}

// What floats over it is in the free part of the picture then, however tall it is.
static Task<> LookAt(Ref<CityBuilding_Block> building)
{
    CameraController& camera = CityOverviewService::CityScene()->CityCamera();
    camera.LookAtObject(building->GetObject());
    co_await RealDelay(0.2);
    camera.BringIntoSight({&building->GetObject()});
    // Still means less than 0.1 away from the check before: 5.00 to 5.05 is still, 5.00 to 5.30
    // isn't. As the first check compares with the origin, it normally takes two to end the wait.
    auto isStill = [&camera, last = glm::vec3(0)]() mutable
    {
        const glm::vec3 now = camera.GetObject().Position();
        return glm::distance(std::exchange(last, now), now) < 0.1f;
    };
    co_await Errands::WaitFor("the camera", isStill);
}

// He looks there again where the camera glides back from a fight.
static Task<> BringIntoReach(Ref<CityBuilding_Block> building)
{
    static constexpr double patience = 10; // seconds
    const double start = Time::Unscaled();
    // He looks at least once. After 10 seconds he goes on without an error, and SelectBuilding()
    // deals with a building still out of reach.
    do
        co_await LookAt(building);
    while (!Finger::CanReach(WidgetOf(*building)) && Time::Unscaled() - start < patience);
}

// A tap may only empty the till, or meet a golden car that passes. Where there is something to buy, an arrow leads to
// it. In a fast game the till is full again at once: then he taps the house itself.
Task<> Errands::SelectBuilding(Ref<CityBuilding_Block> building)
{
    co_await BringIntoReach(building);
    for (int tap = 0; !building->IsSelected(); ++tap)
    {
        // An earlier tap may have opened something else, which would now lie over the building.
        co_await GoBack();
        Ref<SceneObject> target(&WidgetOf(*building));
        if (SceneObject* arrow = Finger::Find(*target, "UI_OpenBuilding"); arrow && Finger::CanReach(*arrow))
            target = arrow;
        // Rounds 0 to 4 tap and the next one throws, so there are five taps at most. The first two
        // go to the arrow or the widget, the other three to the house where FindOnScreen() can see
        // it.
        if (tap == 5)
            throw Finger::OutOfReachError(Format("'{0}' doesn't open", building->GetObject().name));
        auto isIt = [&](const SceneObject& object) { return object.Find<CityBuilding>() == building.Get(); };
        const std::optional<glm::vec2> house = tap > 1 ? FindOnScreen(isIt) : std::nullopt;
        Task<> tapped = house ? Finger::Tap(*house) : Finger::Tap(target);
        co_await tapped;
    }
}

// Rooms

Task<> Errands::OpenRoom(MansionRoomType room, PanelID panel)
{
    const SceneObject& art = World::Current().Find<MansionArt>()->Room(room).GetObject();
    World::Current().Find<CameraController>()->LookAtObject(art);
    co_await RealDelay(0.2);
    // The ray may hit any part of a room, so the room is looked for among the parents of what was
    // hit.
    auto isIt = [room](const SceneObject& object)
    {
        const auto* art = object.FindInParents<MansionRoomArt>();
        return art && art->Type() == room;
    };
    // The place is searched anew for each tap, since the picture may have moved in between. After
    // the fifth tap the wait below still follows.
    for (int tap = 0; tap < 5 && !Panels().PanelIsActive(panel); ++tap) // a tap while something moves is lost
    {
        const std::optional<glm::vec2> place = FindOnScreen(isIt);
        if (!place)
            throw Finger::OutOfReachError(Format("Nothing is to be seen of the {0}", room));
        Finger::TapAtOnce(*place);
        co_await RealDelay(1);
    }
    co_await WaitFor(panel);
    co_await RealDelay(1); // it may begin with an introduction
    // Closes whatever lies over the room's panel, so that the caller finds it uppermost.
    co_await GoBack(panel);
}

// People

static Ref<CityBuilding_Block> WorkplaceOf(const Capo& capo)
{
    return capo.AssignedBuildingGUID ? CityOverviewService::CityScene()->GetBuildingByGUID(*capo.AssignedBuildingGUID)
                                     : nullptr;
}

bool Errands::CanBeMet(const Capo& capo)
{
    // With tabs his card is enough. Without them he needs a business in this city, where
    // OpenCapoDetails() goes to find him.
    return capo.Job != Capo::JobType::Hospitalised && (AreTabsOpen() || WorkplaceOf(capo));
}

Task<PanelID> Errands::OpenCapoDetails(std::shared_ptr<Capo> capo)
{
    if (AreTabsOpen())
    {
        co_await OpenInventory(CardRewardType::Capo);
        co_await TapCard(UIPanelIds::Inventory, capo);
        co_await WaitFor(UIPanelIds::Mansion_CapoDetails);
        // The two ways end in different panels, so the caller has to go on with the one that is
        // returned.
        co_return UIPanelIds::Mansion_CapoDetails;
    }
    // Needs a business, which is what CanBeMet() makes sure of while the tabs are closed.
    co_await SelectBuilding(WorkplaceOf(*capo));
    co_await WaitFor(UIPanelIds::CityOverview_BuildingSelect);
    const SceneObject& panel = Finger::ObjectOf(UIPanelIds::CityOverview_BuildingSelect);
    const std::vector<CapoElement*> places = panel.FindAll<CapoElement>(false);
    const auto his = std::ranges::find(places, capo, [](const CapoElement* place) { return place->GetCapo(); });
    if (his == places.end())
        throw InvalidOperationError(Format("{0} isn't at his business", capo->Name()));
    co_await Finger::Tap(&(*his)->GetObject(), "UI_ShowCapoInfo");
    co_await WaitFor(UIPanelIds::Shootout_CapoDetails);
    co_return UIPanelIds::Shootout_CapoDetails;
}

// Tabs

bool Errands::AreTabsOpen()
{
    return SaveGameService::SaveData().hudEnabled;
}

Task<> Errands::TapTab(NavigationTarget target)
{
    const std::vector<UI_NavButton*> tabs = Finger::ObjectOf(UIPanelIds::HUD).FindAll<UI_NavButton>();
    return Finger::Tap(&(*std::ranges::find(tabs, target, &UI_NavButton::Target))->GetObject());
}

Task<> Errands::OpenTab(NavigationTarget target, PanelID screen)
{
    co_await TapTab(target);
    co_await WaitFor(screen);
}

Task<> Errands::OpenInventory(CardRewardType kind)
{
    co_await OpenTab(NavigationTarget::Inventory, UIPanelIds::Inventory);
    if (kind == CardRewardType::Capo)
        co_return;
    // The tabs are named after the kind with an "s" added, except for "Gear".
    const std::string name = kind == CardRewardType::Gear ? "Gear" : Format("{0}s", kind);
    co_await Finger::Tap(Finger::ObjectOf(UIPanelIds::Inventory).FindChild("Window/Content/Tabs/" + name));
}

Task<> Errands::OpenStore(std::string tab)
{
    co_await OpenTab(NavigationTarget::Store, UIPanelIds::Store);
    co_await Finger::Tap(&StorePart("Tabs/" + tab));
}

SceneObject& Errands::StorePart(std::string_view path)
{
    return *Finger::ObjectOf(UIPanelIds::Store).FindChild(Format("Window/Content/{0}", path));
}

// Cards

Task<> Errands::WaitForCase(double patience)
{
    // The wait also ends when patience runs out, without an error, so the caller must ask whether
    // a case is open. The time counts from the call.
    return WaitFor("the case",
                   [end = Time::Unscaled() + patience] { return CaseReveal::IsCaseOpen() || Time::Unscaled() >= end; });
}

Task<> Errands::TapCard(PanelID panel, CardRef details)
{
    return TapCard(&Finger::ObjectOf(panel), std::move(details));
}

Task<> Errands::TapCard(Ref<SceneObject> list, CardRef details)
{
    for (UI_InventoryItem* card : list->FindAll<UI_InventoryItem>(false))
    {
        // A card shows either a capo or other details, and both are compared as ICardDetails. One
        // that shows neither is skipped.
        const ICardDetails* shown =
            card->GetCapo() ? static_cast<const ICardDetails*>(card->GetCapo().get()) : card->GetCardDetails().get();
        if (!shown || !details->Equals(shown))
            continue;
        // The first match is tapped, and the search ends there.
        co_await Finger::Tap(&card->GetObject());
        co_return;
    }
    throw InvalidOperationError(Format("There is no card of {0} in {1}", details->IconAddress(), list->Path()));
}
