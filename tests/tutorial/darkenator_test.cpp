/*
 * Checks the overlay that points an arrow at things and can darken the screen around them, by
 * running frames, tapping pixels and casting rays. The fixture builds a small screen and world; a
 * test hands targets to PointAt, changes something, lets the loop run and reads the counters. A
 * tap on a target raises heard, the event that cancels a lesson raises ended, and clicks holds
 * what the buttons themselves received. The darkness and the led camera are static state that
 * outlasts a test, so each test has to leave the overlay put out, which the destructor checks.
 */
#include "tests/ui/panel_fixture.h"

#include "engine/draw/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/screen.h"
#include "engine/ui/toggle.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/records/global_state.h"
#include "game/tutorial/panels/pnl_darkenator.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

// A camera that the player leads.
class LedCamera : public Object, public IServiceStandard, public ICameraInput
{
public:
    static void Describe(Class<LedCamera>& c);
    void InitEssentials() override {}
    void InitFinal() override {}
    void SetCameraInputsActive(bool active) override { isLed = active; }
    // Static, so that tests can read it without the instance that the services create. It also
    // keeps its value between tests, which is why the fixture sets it back to true.
    static inline bool isLed = true;
};

DESCRIBE(LedCamera)
{
    c.Extends<IServiceStandard>();
}

// An arrow alone leaves every tap as it was. With Darkenate added, taps get through only to the
// targets, and the camera is no longer led.
static constexpr EDarkenatorType arrow = EDarkenatorType::Point;
static constexpr EDarkenatorType dark = EDarkenatorType::Point | EDarkenatorType::Darkenate;

// A screen with two buttons and a tab, a statue in the world beside it, and a popup that can cover them.
class DarkenatorTest : public PanelTest
{
protected:
    DarkenatorTest()
    {
        EventManager::Init();
        Screen::SetSize({1280, 720});
        LedCamera::isLed = true;
        // City is where each test begins. Mansion is there to be changed to, since entering
        // another place has to close the overlay.
        places->AddState("City").AddState("Mansion").AddGlobalTransition("Mansion").SetStartState("City");
        places->StartStateMachine();
        GameFSM::SetGameFSM(places.Get());
        AddFromGame("Darkenator");
        // Card stands for something the arrow must not cover. Everywhere is switched off here and
        // is turned on by the test that leaves the arrow no free place.
        Add("HUD", R"({ "PNL_HUD": { "currency": "." }, "HUD_Currency": {}, "children": {
            "Card": { "rect": { "at": "top left", "size": [360, 99], "offset": [24, -176] }, "Image": {}, "NeverCovered": {} },
            "Everywhere": { "active": false, "rect": {}, "NeverCovered": {} } } })");
        Add("Shop", R"({ "UIPanel": {}, "children": {
            "Buy": { "rect": { "at": "left", "size": [200, 80], "offset": [100, 0] }, "Image": {}, "Button": {} },
            "Sell": { "rect": { "at": "bottom", "size": [200, 80], "offset": [0, 60] }, "Image": {}, "Button": {} },
            "Close": { "tag": "Back", "Button": { "click": "UI_ClosePopup_Cancel" } },
            "Tab": { "rect": { "at": "top", "size": [200, 80] }, "Image": {}, "Toggle": {} } } })");
        Add("Cover", R"({ "UIPanel": { "customCanvas": "template:canvases/Popups" }, "Image": {} })");
        panels = &Start({&ClassOf<LedCamera>()});
        panels->Show(UIPanelIds::HUD);
        panels->Show("Shop");

        SceneObject& eye = world.NewObject("Eye");
        eye.tag = "MainCamera";
        eye.SetPosition({0, 0, -10});
        // Orthographic, so a pixel's ray begins at the same x and y as the world point seen there.
        // The test that hides the statue behind the card relies on this.
        eye.Add<Camera>().orthographic = true;
        statue = &world.NewObject("Statue");
        statue->SetPosition({4, 0, 0});

        overlay = &panels->GetPanel<PNL_Darkenator>();
        overlay->OnClick = [this] { ++heard; };
        // Counts how often a lesson was ended, not whether it was, so that a doubled event shows
        // up as 2.
        EventManager::Listen("CancelAllFtueEvent", [this] { ++ended; });
        loop.Run(1);
    }
    ~DarkenatorTest() override
    {
        // The global machine is cleared here because places dies with the fixture. The size is set
        // back because some tests leave another one behind.
        GameFSM::SetGameFSM(nullptr);
        Screen::SetSize({1280, 720});
        EXPECT_FALSE(TutorialState::IsScreenDark);
    }

    SceneObject& Part(const char* name) { return *panels->GetPanel("Shop").GetObject().FindChild(name); }
    // The result refers to an entry of a std::map, which stays where it is when others are added,
    // so a test can keep it and see later taps. The listener keeps the bare pointer to the name,
    // so pass a literal.
    int& CountClicksOn(const char* name)
    {
        Part(name).Need<Control>().clicked.Add([this, name] { ++clicks[name]; });
        return clicks[name];
    }
    void PointAt(std::vector<SceneObject*> things, EDarkenatorType type, EPointerPosition side = EPointerPosition::Top)
    {
        // The targets go first, because EnableMultiple is given only the type and works on those
        // set before. Its result is true when there was something to point at; a lone null target
        // gives false.
        PNL_Darkenator::SetDarkenatorTargets(things, side);
        Task<bool> shown = overlay->EnableMultiple(type);
        EXPECT_TRUE(shown.Result());
        // Time for the arrow to appear before a test looks for it.
        loop.Run(0.3);
    }
    void Tap(glm::vec2 pixel)
    {
        loop.Run(0.6); // else it would be a double click
        Pointer::Tap(pixel);
        loop.Run(0.1);
    }
    void Tap(const char* part) { Tap(Rect::Of(Part(part))->ScreenArea().Middle()); }
    // Of the arrow that is seen, in pixels.
    Area ArrowArea()
    {
        // The arrow is recognised as the active child that has a Picture. When none is active the
        // test fails here, and the empty area only lets it go on.
        for (const Ref<SceneObject>& child : overlay->GetObject().Children())
            if (child->IsActive() && child->FindChild("Picture"))
                return Rect::Of(*child)->ScreenArea();
        ADD_FAILURE() << "no arrow";
        return {};
    }

    const Ref<StateMachine> places = New<StateMachine>("Game");
    DunmarrowUIPanelService* panels;
    PNL_Darkenator* overlay;
    SceneObject* statue;
    int heard = 0;
    int ended = 0;
    std::map<std::string, int> clicks;
};

TEST_F(DarkenatorTest, TheArrowShowsWhatCanBeTappedAndGivesUpOnTheRest)
{
    // One target, a change that takes it out of reach, and the way back. The value of endsAfter
    // chooses the checks: 0 keeps the arrow, 1000 hides it without ending the lesson, 5 ends it
    // after about five seconds, and 0.1 ends it at once.
    struct Case
    {
        const char* name;
        // A function, because the target is looked up when its case begins and not when the table
        // is built.
        std::function<SceneObject*()> target;
        std::function<void()> change;
        std::function<void()> changeBack;
        double endsAfter; // seconds
        EDarkenatorType type = arrow;
    };
    static constexpr double never = 0, waits = 1000;
    auto leave = [] {};
    auto button = [&] { return &Part("Buy"); };
    auto inWorld = [&] { return statue; };
    auto open = [&] { panels->Show("Cover"); };
    auto close = [&] { panels->Hide("Cover"); };
    auto moveTo = [&](glm::vec2 place) { return [this, place] { statue->SetPosition({place, 0}); }; };
    const Area card = panels->GetPanel(UIPanelIds::HUD).GetObject().FindChild("Card")->Need<Rect>().ScreenArea();
    const glm::vec2 behindCard(Camera::Main()->ScreenToRay(card.Middle()).origin);
    auto moveAway = moveTo({90, 0}), moveBack = moveTo({4, 0});
    // The statue's position is put 0.9 below the middle of the card, so that what is 0.9 above his
    // feet lies behind it.
    auto moveBehindCard = moveTo(behindCard - glm::vec2(0, 0.9f)); // where he stands
    const Case cases[] = {
        {"a button", button, leave, leave, never},
        {"a tab", [&] { return &Part("Tab"); }, leave, leave, never},
        {"a thing in the world", inWorld, leave, leave, never},
        {"one that is hidden", button, [&] { Part("Buy").SetActive(false); }, [&] { Part("Buy").SetActive(true); }, 5},
        {"one behind a popup", button, open, close, 5},
        {"the world behind a popup", inWorld, open, close, 5},
        {"one in a panel that closes", button, [&] { panels->Hide("Shop"); }, [&] { panels->Show("Shop"); }, 5},
        {"one that he has moved beyond the screen", inWorld, moveAway, moveBack, waits},
        {"one beyond the screen, in the dark", inWorld, moveAway, moveBack, 5, dark},
        {"one that he has moved behind a counter", inWorld, moveBehindCard, moveBack, waits},
        {"one that is destroyed", [&] { return &Part("Sell"); }, [&] { Part("Sell").Destroy(); }, leave, 0.1},
    };
    // For a case of 5 the target is gone for 4.2 seconds, back for 0.2, then gone for 4 more.
    // Nothing has ended by then, so the count must start anew when the target returns. Two further
    // seconds make 6 in a row, and the lesson ends. The destroyed button skips that block and has
    // ended within 2.2 seconds. It comes last because nothing brings it back.
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.name);
        ended = 0;
        PointAt({c.target()}, c.type);
        EXPECT_TRUE(overlay->IsAnyPointerVisible());
        c.change();
        loop.Run(0.2);
        EXPECT_EQ(overlay->IsAnyPointerVisible(), c.endsAfter == never);
        if (c.endsAfter >= 5)
        {
            loop.Run(c.endsAfter == waits ? 30 : 4);
            c.changeBack();
            loop.Run(0.2);
            EXPECT_TRUE(overlay->IsAnyPointerVisible()) << "he looked elsewhere for a moment";
            c.change();
            loop.Run(4);
            EXPECT_EQ(ended, 0);
        }
        loop.Run(2);
        const bool shouldEnd = c.endsAfter != never && c.endsAfter != waits;
        // The bool compares as 0 or 1, so an event that came twice fails as well.
        EXPECT_EQ(ended, shouldEnd) << "and only once";
        EXPECT_EQ(overlay->IsOpen(), !shouldEnd);
        c.changeBack();
        // Also after a lesson that has ended, so that every case starts from a closed overlay.
        overlay->Disable();
        loop.Run(0.5);
        EXPECT_FALSE(overlay->IsAnyPointerVisible());
    }
}

TEST_F(DarkenatorTest, AnArrowAloneChangesNoTap)
{
    const int& bought = CountClicksOn("Buy");
    const int& sold = CountClicksOn("Sell");
    PointAt({&Part("Buy"), &Part("Tab")}, arrow);
    EXPECT_FALSE(TutorialState::IsScreenDark);
    EXPECT_TRUE(LedCamera::isLed);
    EXPECT_TRUE(Pointer::Raycast({900, 300}).empty()) << "a finger reaches the world";
    // A popup that comes and goes over the arrow must not take the lead from the camera either.
    panels->Show("Cover");
    panels->Hide("Cover");
    EXPECT_TRUE(LedCamera::isLed);

    // Sell is not among the targets: its own click arrives, but the overlay's OnClick stays
    // silent.
    Tap("Sell");
    EXPECT_EQ(sold, 1);
    EXPECT_EQ(heard, 0);
    Tap("Buy");
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(heard, 1);
    Tap("Tab");
    EXPECT_TRUE(Part("Tab").Need<Toggle>().IsOn());
    EXPECT_EQ(heard, 2);
    // With Sell these are three taps beside the targets. In the dark the third one ends the
    // lesson; here none does.
    Tap({900, 300});
    Tap({900, 300});
    EXPECT_EQ(ended, 0);

    // The way back closes the Shop below and not the overlay. In the dark it is the overlay that
    // closes.
    Input::BackRequested()();
    EXPECT_FALSE(panels->PanelIsActive("Shop")) << "keys are for the screen below";
    panels->Show("Shop");

    overlay->Disable();
    Tap("Buy");
    EXPECT_EQ(bought, 2);
    EXPECT_EQ(heard, 2) << "nobody listens any more";
}

TEST_F(DarkenatorTest, InTheDarkOnlyWhatIsLitCanBeTapped)
{
    const int& bought = CountClicksOn("Buy");
    const int& sold = CountClicksOn("Sell");
    PointAt({&Part("Buy"), statue}, dark);
    EXPECT_TRUE(TutorialState::IsScreenDark);
    EXPECT_FALSE(LedCamera::isLed);
    EXPECT_TRUE(overlay->IsLit(*statue));
    EXPECT_FALSE(overlay->IsLit(world.NewObject("Somebody else")));

    // The darkness has a gap over the statue, so a ray there hits no UI. The same ray 200 pixels
    // lower hits the darkness.
    const glm::vec2 foot = *Camera::Main()->WorldToScreen(statue->Position());
    EXPECT_TRUE(Pointer::Raycast(foot).empty()) << "whoever asks about a lit thing gets the tap";
    EXPECT_FALSE(Pointer::Raycast(foot + glm::vec2(0, -200)).empty());

    Tap("Buy");
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(heard, 1);
    // Misses are counted: two on Sell are swallowed and forgiven, and the third, on an empty spot,
    // ends the lesson and lifts the darkness.
    Tap("Sell");
    EXPECT_EQ(sold, 0);
    Tap("Sell");
    EXPECT_EQ(ended, 0) << "twice is a mistake";
    Tap({900, 100});
    EXPECT_EQ(ended, 1) << "once more is a wish";
    EXPECT_FALSE(TutorialState::IsScreenDark);
    EXPECT_TRUE(LedCamera::isLed);
    Tap("Sell");
    EXPECT_EQ(sold, 1);
}

TEST_F(DarkenatorTest, NothingStaysDarkOrDeaf)
{
    const int& sold = CountClicksOn("Sell");
    // The ways run one after another in the same fixture, so those after the change of place run
    // in the Mansion.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"put out", [&] { overlay->Disable(); }},
        {"hidden by somebody", [&] { panels->Hide(UIPanelIds::Darkenator); }},
        {"hidden with all panels", [&] { panels->HideAllExcept({"Shop"}); }},
        {"switched off", [&] { overlay->GetObject().SetActive(false); }},
        {"another place", [&] { places->ChangeState("Mansion"); }},
        {"the target is gone", [&] { statue->DestroyNow(); }},
        {"the way back", [&] { Input::BackRequested()(); }},
    };
    for (const auto& [name, leave] : ways)
    {
        SCOPED_TRACE(name);
        // Made anew each time, because one of the ways destroys it.
        statue = &world.NewObject("Statue");
        PointAt({statue}, dark);
        EXPECT_TRUE(TutorialState::IsScreenDark);
        leave();
        loop.Run(0.5);
        EXPECT_FALSE(TutorialState::IsScreenDark);
        EXPECT_FALSE(overlay->IsOpen());
        EXPECT_TRUE(LedCamera::isLed);
        // The count goes on through all the ways, so only its growth by one is checked. It proves
        // that the Shop is still open and hears taps again.
        const int before = sold;
        Tap("Sell");
        EXPECT_EQ(sold, before + 1);
    }
}

TEST_F(DarkenatorTest, ASecondSpotlightOverTheFirstEndsTheLesson)
{
    PointAt({&Part("Tab")}, arrow);
    EXPECT_TRUE(overlay->IsPointerAboveCenterOfScreen());
    overlay->Disable();
    // Tab is at the top and Sell at the bottom. The task is not waited for, so the answer has to
    // fit the new target before a single frame has run.
    PNL_Darkenator::SetDarkenatorTargets({&Part("Sell")}, EPointerPosition::Top);
    overlay->EnableMultiple(arrow).Forget();
    EXPECT_FALSE(overlay->IsPointerAboveCenterOfScreen()) << "at once";
    loop.Run(0.1);
    EXPECT_EQ(ended, 0);
    // The arrow on Sell is still up, so this second call counts as the end of the first lesson.
    PointAt({&Part("Buy")}, dark);
    EXPECT_EQ(ended, 1);

    PNL_Darkenator::SetDarkenatorTargets({nullptr}, EPointerPosition::Top);
    Task<bool> none = overlay->EnableMultiple(dark);
    EXPECT_FALSE(none.Result());
    loop.Run(0.1);
    EXPECT_FALSE(overlay->IsOpen());

    // This needs no targets, and it blocks every button until Disable.
    overlay->EnableFullscreenBlocker();
    const int& sold = CountClicksOn("Sell");
    Tap("Sell");
    EXPECT_EQ(sold, 0);
    overlay->Disable();
    Tap("Sell");
    EXPECT_EQ(sold, 1);
}

// On any screen the arrow stands beside its target and points at it, and covers neither it nor a mission's card. Where
// that leaves no place, it rather covers the card.
TEST_F(DarkenatorTest, TheArrowFindsItsPlace)
{
    SceneObject& thing = Part("Buy");
    const SceneObject& hud = panels->GetPanel(UIPanelIds::HUD).GetObject();
    const Rect& card = hud.FindChild("Card")->Need<Rect>();
    using enum EPointerPosition;
    for (const glm::vec2 size : {glm::vec2(1280, 720), glm::vec2(1024, 768), glm::vec2(1680, 720)})
        for (EPointerPosition side : {Left, Right, Top, Bottom})
            for (const glm::vec2 at : {glm::vec2(0, 0), glm::vec2(400, 500), glm::vec2(60, 230), glm::vec2(700, 0),
                                       glm::vec2(1300, 500), glm::vec2(1300, -500)})
            {
                SCOPED_TRACE(Format("{0}x{1}, {2}, {3} {4}", size.x, size.y, side, at.x, at.y));
                Screen::SetSize(size);
                thing.Need<Rect>().SetOffset(at);
                loop.Run(0.1);
                const Area target = thing.Need<Rect>().ScreenArea();
                // An offset such as 1300 can put the target off a narrow screen. Such a place is
                // left out before any arrow is shown, so there is nothing to put away.
                if (!Area{{0, 0}, size}.Contains(target.Middle()))
                    continue;
                PointAt({&thing}, arrow, side);
                const Area seen = ArrowArea();
                EXPECT_GE(seen.low.x, 0);
                EXPECT_GE(seen.low.y, 0);
                EXPECT_LE(seen.high.x, size.x);
                EXPECT_LE(seen.high.y, size.y);
                // The target is shrunk by a pixel on each side, so that an arrow may touch its
                // edge.
                EXPECT_FALSE(seen.Touches({target.low + 1.0f, target.high - 1.0f}));
                EXPECT_FALSE(seen.Touches(card.ScreenArea()));
                const glm::vec2 away = seen.Middle() - target.Middle();
                // Only at this place must the arrow stand on the side asked for; elsewhere it may
                // choose another. A dot product above 0.9 of the length allows about 25 degrees
                // off the axis. The array is indexed by the enum, so its order has to be Left,
                // Right, Top, Bottom.
                if (at == glm::vec2(700, 0))
                {
                    const glm::vec2 wanted[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
                    EXPECT_GT(glm::dot(away, wanted[int(side)]), 0.9f * glm::length(away));
                }
                // Now no place is free of what must not be covered, and only the rule about the
                // target still holds.
                hud.FindChild("Everywhere")->SetActive(true);
                loop.Run(0.1);
                EXPECT_FALSE(ArrowArea().Touches({target.low + 1.0f, target.high - 1.0f}));
                hud.FindChild("Everywhere")->SetActive(false);
                overlay->Disable();
            }
}

TEST_F(DarkenatorTest, TheDarknessFitsAnyScreen)
{
    // Shown once and then resized, so the darkness has to follow the screen while it is open. The
    // corners are taken one pixel inside, where a gap would show first.
    PointAt({&Part("Buy")}, dark);
    for (const glm::vec2 size : {glm::vec2(1024, 768), glm::vec2(1680, 720), glm::vec2(500, 900)})
    {
        Screen::SetSize(size);
        loop.Run(0.1);
        for (const glm::vec2 corner :
             {glm::vec2(1, 1), glm::vec2(size.x - 1, 1), size - 1.0f, glm::vec2(1, size.y - 1)})
            EXPECT_FALSE(Pointer::Raycast(corner).empty()) << size.x << ": " << corner.x << " " << corner.y;
    }
    overlay->Disable();
}
