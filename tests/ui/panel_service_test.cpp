/*
 * Drives the panel service as the game would: panels are shown and hidden by id, tag or type, and
 * the tests look at the list of open ones, the HUD flags, the cameras and the events that follow.
 * The fixture adds four screens to the simple panels, and small classes here stand in for a
 * chooser, a screen that closes itself and a scene's camera. Panels derived from DunmarrowUIPanel
 * bring the HUD with them, plain ones don't. Effects that are put off until a frame need a run of
 * the loop before they can be checked.
 */
#include "tests/ui/panel_fixture.h"

#include "engine/draw/camera.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/pnl_hud.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/panels/ui_panel_popup.h"

// Lets whoever asks choose a number.
class NumberPicker : public UIPanel
{
public:
    static void Describe(Class<NumberPicker>& c);
    // Answers at once with the limit, so a test sees the choice without any input.
    void SetOnConfirmedCallback(Callback<void(int)> onConfirmed, int limit) { onConfirmed(limit); }
};

DESCRIBE(NumberPicker)
{
    c.Extends<UIPanel>();
}

// Has nothing to show.
class EmptyScreen : public DunmarrowUIPanel
{
public:
    static void Describe(Class<EmptyScreen>& c);

protected:
    // Hides itself while the service is still busy showing it, which is the awkward moment to be
    // tested.
    void OnShowCalled() override { GetPanelService().Hide(PanelId()); }
};

DESCRIBE(EmptyScreen)
{
    c.Extends<DunmarrowUIPanel>();
}

// The camera of a scene behind the panels.
class SceneCamera : public Object, public IServiceStandard, public ICameraInput
{
public:
    static void Describe(Class<SceneCamera>& c);
    void InitEssentials() override {}
    void InitFinal() override {}
    void SetCameraInputsActive(bool active) override { told.push_back(active); }
    // Static, so a test can read it without looking for the instance. It outlasts a test and has
    // to be cleared before counting.
    static inline std::vector<bool> told;
};

DESCRIBE(SceneCamera)
{
    c.Extends<IServiceStandard>();
}

// Three screens, two of them with a tag; one closes by a button.
class PanelServiceTest : public PanelTest
{
protected:
    PanelServiceTest()
    {
        // ignoreAutoHide keeps the map open when ShowOnly closes the others.
        Add("Map", R"({ "UIPanel": { "panelTags": ["HUD"], "ignoreAutoHide": true } })");
        Add("Store", R"({ "UIPanel": { "panelTags": ["HUD", "DebugMenu"] }, "children": {
                 "Close": { "tag": "Back", "Button": { "click": "UI_ClosePopup_Cancel" } } } })");
        Add("Garage", R"({ "DunmarrowUIPanel": {} })");
        // Garage above names no HUD elements and gets the default, Office asks for two of its own.
        Add("Office", R"({ "DunmarrowUIPanel": { "hudElementsToShow": ["Currency", "Missions"] } })");
    }

    std::string Open() const
    {
        std::string open;
        // Gives the ids in the service's own order with blanks between them, so one comparison
        // covers both which panels are open and their order.
        for (PanelID id : Service::Get<UIPanelService>().ActivePanels())
            open += (open.empty() ? "" : " ") + ToText(id);
        return open;
    }
};

TEST_F(PanelServiceTest, FindsPanelsOrSaysWhatIsMissing)
{
    auto& panels = Start();
    EXPECT_EQ(panels.GetPanel("Map").PanelId(), PanelID("Map"));
    // A search by type finds Garage, though Office is of the same class; both are counted in the
    // next line.
    EXPECT_EQ(panels.GetPanel<DunmarrowUIPanel>().PanelId(), PanelID("Garage"));
    EXPECT_EQ(panels.GetPanels<DunmarrowUIPanel>().size(), 2u);
    EXPECT_FALSE(panels.AnyPanelIsActive<DunmarrowUIPanel>());
    // An id that exists with the wrong type is a bad cast, unlike the lookups below, which throw
    // InvalidOperationError.
    EXPECT_THROW(panels.GetPanel<DunmarrowUIPanel>("Map"), std::bad_cast);

    // Returns the message of the expected kind of error, or "none" if nothing was thrown. Other
    // exceptions pass through and fail the test.
    auto messageOf = [](auto call)
    {
        try
        {
            call();
        }
        catch (const InvalidOperationError& error)
        {
            return std::string(error.what());
        }
        return std::string("none");
    };
    EXPECT_EQ(messageOf([&] { panels.Show("Nowhere"); }), "No panel found with id: Nowhere");
    EXPECT_EQ(messageOf([&] { panels.Hide(PanelID()); }), "No panel found with id: <None>");
    EXPECT_EQ(messageOf([&] { panels.GetPopup("Map"); }), "Panel Map is not of type UIPanel_Popup");
    EXPECT_EQ(messageOf([&] { panels.GetPanel<UIPanel_Popup>(); }),
              "No panel found that has exact type: UIPanel_Popup");
    EXPECT_EQ(messageOf([&] { panels.Show({UIPanelTags::CityOverview_HUD}); }),
              "No panels found with the tag: CityOverview_HUD");
}

TEST_F(PanelServiceTest, OneAloneAndTheWayBack)
{
    // The base service is enough here.
    auto& panels = Start<UIPanelService>();
    // The true asks the service to remember this step for the way back.
    panels.Show("Map", true);
    panels.Show("Narrative", true);
    panels.ShowOnly("Store", true);
    EXPECT_EQ(Open(), "Map Store"); // the map stays in any case
    panels.NavigateBack();
    EXPECT_EQ(Open(), "Map Narrative");
    // Shown without true, so no remembered state contains it. Going back to Map therefore drops
    // Splash, and going back to Splash finds nothing.
    panels.Show("Splash");
    panels.NavigateBackTo("Map"); // the latest state that has it
    EXPECT_EQ(Open(), "Map Narrative");
    panels.NavigateBackTo("Splash"); // none has it: as far back as it goes
    EXPECT_EQ(Open(), "");
    // The way back is used up by now, and one more step is an error rather than a silent nothing.
    EXPECT_THROW(panels.NavigateBack(), InvalidOperationError);

    panels.Show({UIPanelTags::HUD});
    EXPECT_EQ(Open(), "Map Store");
    panels.HideTaggedExcept(UIPanelTags::HUD, "Map");
    EXPECT_EQ(Open(), "Map");
    // The first set is shown, the second hidden. Store is in both and must end up open.
    panels.TransitionMultiple({"Store"}, {"Map", "Store"});
    EXPECT_EQ(Open(), "Store");
    panels.Hide({UIPanelTags::DebugMenu});
    EXPECT_EQ(Open(), "");
}

TEST_F(PanelServiceTest, EscapeClosesTheUppermostPanelOnly)
{
    Add("Card", R"({ "UIPanel": {}, "children": {
             "Close": { "tag": "Back", "Button": { "click": "UI_ClosePopup_Cancel" } } } })");
    // Lies above the others through its sorting order, but leaves Escape to the panels below it.
    Add("Frame", R"({ "UIPanel": { "ignoreNavBack": true, "useOwnCanvas": true, "sortingOrder": 5 } })");
    auto& panels = Start();
    int heard = 0;
    // Kept in a variable because removing the listener needs the same callback again.
    Callback<void()> count = [&] { ++heard; };
    EventManager::Listen<NavBackEvent>(count);
    auto press = [&]
    {
        // The key goes down and up in separate frames, so each call is a press of its own, 0.1 s
        // long in all.
        Input::KeyDown("Escape");
        loop.Run(0.05);
        Input::KeyUp("Escape");
        loop.Run(0.05);
    };

    for (PanelID id : {PanelID("Frame"), PanelID("Card"), PanelID("Store")}) // the later lies above the earlier
        panels.Show(id);
    press();
    EXPECT_EQ(Open(), "Frame Card");
    panels.Show("Garage"); // has nothing to press, and covers the card
    press();
    EXPECT_TRUE(panels.PanelIsActive("Card"));
    panels.Hide("Garage");
    // Garage brought the HUD along, which wasn't open before, so it is closed as well to leave
    // only Frame and Card.
    panels.Hide("HUD");
    press();
    EXPECT_EQ(Open(), "Frame");
    press();
    EXPECT_EQ(heard, 0) << "that was a double press";
    // The last two presses began 0.1 s apart. After a longer pause the next counts as a new one,
    // and as no open panel takes it, the event is sent.
    loop.Run(0.4);
    press();
    EXPECT_EQ(heard, 1); // now it is up to the scene
    // The callback refers to a local counter and must not stay registered.
    EventManager::RemoveListener<NavBackEvent>(count);
}

TEST_F(PanelServiceTest, ChangesAreToldOnceAFrame)
{
    auto& panels = Start();
    std::vector<size_t> told;
    Callback<void(const DunmarrowUIPanelService::OnPanelsModified&)> note = [&](const auto& event)
    { told.push_back(event.ActivePanels.size()); };
    EventManager::Listen<DunmarrowUIPanelService::OnPanelsModified>(note);
    // Three changes within one frame give one event, with the state at its end: only Store is
    // open, so the size is 1. Showing an open panel changes nothing and sends none.
    panels.Show("Map");
    panels.Show("Store");
    panels.Hide("Map");
    loop.Run(0.1);
    panels.Show("Store"); // is open already
    loop.Run(0.1);
    EXPECT_EQ(told, std::vector<size_t>{1});
    EventManager::RemoveListener<DunmarrowUIPanelService::OnPanelsModified>(note);
}

TEST_F(PanelServiceTest, WhatWasOpenedOnTheWayIsClosed)
{
    auto& panels = Start();
    panels.Show("Map");
    // The HUD is open afterwards although the test never showed it.
    panels.CloseNonPanelSetPanels(); // nothing was open before
    EXPECT_EQ(Open(), "HUD");
    panels.Show("Loading");
    panels.CloseNonPanelSetPanels();
    panels.Show("Store");
    for (PanelID id : {UIPanelIds::Narrative, UIPanelIds::Darkenator})
        panels.Show(id);
    // Store closes, while Narrative and Darkenator stay, though both were shown after it.
    panels.CloseNonPanelSetPanels();
    EXPECT_EQ(Open(), "HUD Narrative Darkenator");
    panels.Show("Store");
    panels.Hide(UIPanelIds::Darkenator);
    panels.CloseNonPanelSetPanels();
    EXPECT_EQ(Open(), "HUD Narrative") << "what has closed meanwhile stays closed";
}

TEST_F(PanelServiceTest, TheHudFollowsTheOpenPanel)
{
    auto& panels = Start();
    // The flags are static in PNL_HUD, so they can be read without finding the panel.
    auto shown = [] { return int(PNL_HUD::CurrentHeaderFlags); };
    // This is what the HUD shows when no panel asks for something else; it has to come back once
    // the last such panel has closed.
    panels.ShowHUD(HUDElements::CityOverview | HUDElements::Currency);
    panels.Show("Office");
    EXPECT_EQ(shown(), int(HUDElements::Currency | HUDElements::Missions));
    EXPECT_TRUE(panels.IsHUDActive(HUDElements::Missions));
    EXPECT_EQ(panels.GetPanel<PNL_HUD>().CurrencyHud().currencyUI.size(), 3u);
    // Names no elements of its own, so the default, Currency alone, takes over from Office.
    panels.Show("Garage");
    EXPECT_EQ(shown(), int(HUDElements::Currency));
    panels.Hide("Garage");
    panels.Hide("Office");
    EXPECT_EQ(shown(), int(HUDElements::CityOverview | HUDElements::Currency));
    // Hiding a closed panel must not take back the HUD a second time.
    panels.Hide("Garage"); // once more
    EXPECT_EQ(shown(), int(HUDElements::CityOverview | HUDElements::Currency));
    panels.Show("Office");
    // Changes only what lies beneath the open panel: Office keeps its elements, and the empty HUD
    // shows once Office closes.
    panels.HideHUD(); // he is elsewhere by now, and the screen still open
    EXPECT_EQ(shown(), int(HUDElements::Currency | HUDElements::Missions));
    panels.Hide("Office");
    EXPECT_EQ(shown(), 0);
}

TEST_F(PanelServiceTest, HudAndCameraFollowOnceWhenAllAreHidden)
{
    // The camera takes part as a further service, so that the panel service can find it and tell
    // it about its input.
    auto& panels = Start({&ClassOf<SceneCamera>()});
    panels.ShowHUD(HUDElements::CityOverview);
    for (bool keepsHud : {true, false})
    {
        panels.Show("Office");
        panels.Show("Garage");
        // Showing the panels has told the camera things too; only what hiding says is to be
        // counted.
        SceneCamera::told.clear();
        panels.HideAllExcept(keepsHud ? PanelSet{UIPanelIds::HUD} : PanelSet{});
        // Two panels close in one call, but the camera hears just once that its input is on again.
        EXPECT_EQ(SceneCamera::told, std::vector{true});
        EXPECT_EQ(Open(), keepsHud ? "HUD" : "");
        EXPECT_EQ(panels.IsHUDActive(HUDElements::CityOverview), keepsHud);
    }
}

TEST_F(PanelServiceTest, WhatClosesAtOnceIsNotOpen)
{
    Add("Empty", R"({ "EmptyScreen": { "hudElementsToShow": ["IGNORE"] } })");
    // Nothing at all may stay open, neither the screen nor a HUD brought along by it.
    Start().Show("Empty");
    EXPECT_EQ(Open(), "");
}

TEST_F(PanelServiceTest, PanelsChooseForWhoeverAsks)
{
    // The ids are fixed by ShowCapoSelect and ShowVehicleSelect, so the panels must be added under
    // these names.
    Add("CapoSelect", R"({ "NumberPicker": {} })");
    Add("VehicleSelect");
    auto& panels = Start();
    int chosen = 0;
    auto choose = [&](int number) { chosen = number; };
    EXPECT_TRUE(panels.ShowCapoSelect<NumberPicker>(choose, 3));
    EXPECT_EQ(chosen, 3);
    // The panel there is a plain UIPanel: the answer is false and the callback isn't called, but
    // the panel has been opened all the same, as the list shows.
    EXPECT_FALSE(panels.ShowVehicleSelect<NumberPicker>(choose, 4)); // of another class
    EXPECT_EQ(chosen, 3);
    EXPECT_EQ(Open(), "CapoSelect VehicleSelect");
}

TEST_F(PanelServiceTest, PanelsHaveACameraThatMayFollowTheMainOne)
{
    settings->LockUICameraToMainCameraPos = true;
    auto& panels = Start();
    Camera& own = *panels.UICamera();
    panels.Show("Map");
    Canvas* canvas = panels.GetPanel("Map").GetObject().FindInParents<Canvas>();
    // Shown panels are drawn by the service's own camera, not straight onto the screen.
    EXPECT_EQ(canvas->EffectiveMode(), CanvasMode::Camera);
    EXPECT_TRUE(canvas->camera == &own);

    // The main camera appears only after the service has started, so it must be looked for again
    // later and not just once at the start.
    SceneObject& eye = world.NewObject("Eye"); // of a later scene
    eye.tag = "MainCamera";
    eye.SetPosition({3, 4, 5});
    eye.Add<Camera>().size = 7;
    loop.Run(0.1);
    EXPECT_EQ(own.GetObject().Position(), glm::vec3(3, 4, 5));
    EXPECT_EQ(own.size, 7);
    // No layer may be drawn by both cameras.
    EXPECT_EQ(own.layers & Camera::Main()->layers, 0); // figures on panels don't stand in the world too
    // The setting is read while running: once it is off, the panel camera stays where it last was,
    // though the main one moves.
    settings->LockUICameraToMainCameraPos = false;
    eye.SetPosition({0, 0, 0});
    loop.Run(0.1);
    EXPECT_EQ(own.GetObject().Position(), glm::vec3(3, 4, 5));
}

TEST_F(PanelServiceTest, PanelsMayBeSeenByTheMainCameraOfEachScene)
{
    // Without a camera of its own the service has to give the canvas the main camera of whatever
    // scene is there.
    settings->SpawnUICamera = false;
    auto& panels = Start();
    panels.Show("Map");
    Canvas* canvas = panels.GetPanel("Map").GetObject().FindInParents<Canvas>();
    for (const char* scene : {"City", "Mansion"})
    {
        SceneObject& eye = world.NewObject(scene);
        eye.tag = "MainCamera";
        eye.Add<Camera>();
        loop.Run(0.1);
        EXPECT_TRUE(canvas->camera == Camera::Main()) << scene;
        // Between two scenes there is no camera. The canvas must let go of the destroyed one and
        // draw to the screen until the next arrives.
        eye.DestroyNow();
        loop.Run(0.1);
        EXPECT_EQ(canvas->EffectiveMode(), CanvasMode::Screen);
    }
}

TEST_F(PanelServiceTest, ATapOnAPanelIsNoTapOnTheHouseBehindIt)
{
    // The page covers the whole panel and has an Image, which gives the pointer something to hit
    // in the middle of the screen.
    Add("Ledger", R"({ "UIPanel": {}, "children": { "Page": { "rect": { "at": "fill" }, "Image": {} } } })");
    auto& panels = Start();
    SceneObject& eye = world.NewObject("eye");
    eye.tag = "MainCamera";
    Camera& camera = eye.Add<Camera>();
    SceneObject& house = world.NewObject("house");
    // Straight ahead of the camera, which stands at the origin, so a ray through the middle of the
    // screen meets the collider.
    house.SetPosition({0, 0, 10});
    house.SetLayer(Layers::Number("Building"));
    house.Add<BoxCollider>();

    // The way in which the city finds what the player wants.
    auto tapped = [&](glm::vec2 at) -> std::string
    {
        // Panels come first: the first hit on one of the two UI layers ends the search. Hits on
        // other layers are passed over, and only then is a ray sent at buildings.
        for (const Pointer::Hit& hit : Pointer::Raycast(at))
            if (std::string layer = Layers::Name(hit.object->Layer()); layer == "UI" || layer == "WorldSpaceUI")
                return hit.object->name;
        std::optional<RayHit> pick = Raycast(camera.ScreenToRay(at), Layers::Mask("Building"));
        return pick ? pick->object->name : "";
    };
    const glm::vec2 middle = Screen::Size() / 2.0f;
    // Shows first that the house can be reached at this point; otherwise the check after opening
    // the panel would prove little.
    EXPECT_EQ(tapped(middle), "house");
    panels.Show("Ledger");
    loop.Run(0.1);
    EXPECT_EQ(tapped(middle), "Page");
}
