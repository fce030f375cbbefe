/*
 * Checks what a finger, the mouse or the wheel does to widgets and to the world behind them. Input
 * is queued by calls such as Input::TouchDown or Pointer::Tap and takes effect when the loop
 * steps; buttons call operations of a Desk, whose record the tests take and compare. A large part
 * is about rows of quick taps: what comes to light below a finger must not be bought or opened by
 * a tap that was meant for what lay there before. The rest covers groups, scrolling, layers, slow
 * machines and lost focus.
 */
#include "engine/core/value_types.h"
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "engine/scene/layers.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/world_tap.h"
#include "tests/ui_engine/canvas_fixture.h"

// Writes down which operations its buttons call.
class Desk : public Component
{
public:
    static void Describe(Class<Desk>& c);

    // Adds to the record, so that a missing, doubled or misplaced click shows in the string.
    void UI_Press(std::string name) { calls += name + " "; }
    void UI_Break() { throw Error("the desk broke"); }

    // Empties the record while reading it, so that the next check sees what happened since.
    std::string Take() { return std::exchange(calls, ""); }
    std::string calls;
};

DESCRIBE(Desk)
{
    // Content names operations as text, as in "click": ["UI_Press", "left"], so they must be
    // registered here to be found.
    c.Extends<Component>();
    c.Operation("UI_Press", &Desk::UI_Press);
    c.Operation("UI_Break", &Desk::UI_Break);
}

class PointerTest : public CanvasTest
{
protected:
    PointerTest() { desk = &canvas->GetObject().Add<Desk>(); }

    // Two frames by default: a press and a release that are queued together are seen in separate
    // frames.
    void Steps(int count = 2)
    {
        for (int i = 0; i < count; ++i)
            loop.Step(1.0 / 60);
    }

    // A hand moves all the time, but the game hears of it only between two pictures. Each moment is a 120th of a
    // second.
    void Watch(const std::vector<std::function<void()>>& moments, int momentsAPicture)
    {
        // A long picture is divided into several steps, as a slow machine would do: 12 moments are
        // a tenth of a second and make (12 + 3) / 4 = 3 steps of a thirtieth. With 2 moments it is
        // one step of a sixtieth.
        const int frames = (momentsAPicture + 3) / 4; // of a thirtieth at most
        // Goes on for one picture more than there are moments, so that the last ones are stepped
        // too when they don't fill a picture.
        for (size_t i = 0; i < moments.size() + size_t(momentsAPicture); ++i)
        {
            if (i < moments.size() && moments[i])
                moments[i]();
            if ((i + 1) % size_t(momentsAPicture) == 0)
                for (int frame = frames - 1; frame >= 0; --frame)
                    loop.Step(momentsAPicture / 120.0 / frames, frame);
        }
    }

    std::string Tap(glm::vec2 at)
    {
        Steps(30); // else it would be a double click
        return TapAtOnce(at);
    }
    // Without a pause before it, so this tap still belongs to whatever was tapped shortly before.
    std::string TapAtOnce(glm::vec2 at)
    {
        Pointer::Tap(at);
        Steps();
        return desk->Take();
    }

    Desk* desk;
};

// Front lies above Behind, both in the same place. Once Front is gone, a tap one pixel from the
// last click is dropped, while one that is 80 pixels away reaches Behind at once.
TEST_F(PointerTest, TheSecondPressOfADoubleClickMeetsNobodyElse)
{
    SceneObject& panel = Add(R"({"children": {
        "Behind": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "behind"]}},
        "Front": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "front"]}}}})");
    EXPECT_EQ(TapAtOnce({100, 250}) + TapAtOnce({100, 250}), "front front ") << "he may be quick";
    panel.FindChild("Front")->SetActive(false);
    EXPECT_EQ(TapAtOnce({101, 250}), "");
    EXPECT_EQ(TapAtOnce({20, 250}), "behind ") << "somewhere else";
    panel.FindChild("Behind")->SetActive(false);
    Pointer::Tap({20, 250});
    // One step only, to look while the press is still down. The second half of this tap passes
    // during the pause in Tap below.
    loop.Step(1.0 / 60);
    EXPECT_TRUE(Pointer::IsOverUi(Input::mouse)) << "the world behind doesn't get it either";
    panel.FindChild("Behind")->SetActive(true);
    EXPECT_EQ(Tap({20, 250}), "behind ");
}

// A press at the place of the last click, which may have changed what lies there.
TEST_F(PointerTest, NobodyPaysOrGoesOnByADoubleClick)
{
    // First covers Other. With isSame the second press meets First again, else First is switched
    // off and Other lies there.
    SceneObject& panel = Add(R"({"children": {
        "Other": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "other"]}},
        "First": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "first"]}}}})");
    Button& first = panel.FindChild("First")->Need<Button>();
    Button& other = panel.FindChild("Other")->Need<Button>();
    struct Press
    {
        const char* name;
        bool isSame, costs, takesDoubleClick;
        int frames; // since the click, at 60 a second
        bool counts;
    };
    // The same button is heard again after 0.1 seconds if it takes double clicks; otherwise 0.2 is
    // too soon and 0.4 is enough. Another one has to wait longer: 0.3 is too soon and 0.5 enough,
    // and if it costs, 0.6 is too soon and 0.8 enough.
    for (const Press& press :
         {Press{"a brisk level", true, true, true, 6, true}, Press{"a second page", true, false, false, 12, false},
          Press{"a page that he may have read", true, false, false, 24, true},
          Press{"something else that costs", false, true, true, 36, false},
          Press{"something else that costs, later", false, true, true, 48, true},
          Press{"something else", false, false, true, 18, false},
          Press{"something else, later", false, false, true, 30, true}})
    {
        SCOPED_TRACE(press.name);
        first.GetObject().SetActive(true);
        EXPECT_EQ(Tap({100, 250}), "first ");
        first.GetObject().SetActive(press.isSame);
        first.costs = other.costs = press.costs;
        first.takesDoubleClick = press.takesDoubleClick;
        // Tap has already run two frames after its press was queued, and they count: for 6 frames
        // there are 4 more to go.
        Steps(press.frames - 2);
        EXPECT_EQ(TapAtOnce({100, 250}) != "", press.counts);
        first.costs = false;
        Steps(30);
    }
}

// Ten taps a second: he means what he began with, be it a button or the city behind it.
TEST_F(PointerTest, ARowOfQuickTapsPaysForNothingThatComesToLightBelowIt)
{
    SceneObject& panel = Add(R"({"children": {
        "Behind": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "behind"]}},
        "Front": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "front"]}}}})");
    Button& behind = panel.FindChild("Behind")->Need<Button>();
    SceneObject& front = *panel.FindChild("Front");
    auto tapOn = [&]
    {
        std::string pressed;
        // Four frames of waiting and two for the tap make six, a tenth of a second.
        for (int tap = 0; tap < 12; ++tap)
        {
            Steps(4);
            pressed += TapAtOnce({100, 250});
        }
        return pressed;
    };
    for (const bool beginsOnWorld : {false, true})
        for (const bool costs : {true, false})
        {
            SCOPED_TRACE(beginsOnWorld ? "world" : "button");
            behind.costs = costs;
            behind.GetObject().SetActive(false);
            front.SetActive(!beginsOnWorld);
            // With both buttons off, the first tap falls on the world behind them, and the row has
            // begun there.
            EXPECT_EQ(Tap({100, 250}), beginsOnWorld ? "" : "front ");
            front.SetActive(false);
            behind.GetObject().SetActive(true);
            // What costs hears none of the twelve taps. What is free hears some of them, but
            // needn't hear the first ones.
            EXPECT_EQ(tapOn() == "", costs) << "pages still turn";
            Steps(43);
            EXPECT_EQ(TapAtOnce({100, 250}), "behind ") << "after a pause he means it";
            behind.SetInteractable(false); // his money is spent,
            // The row goes on while the button is switched off and must not turn into one that
            // began elsewhere: as soon as it can be pressed again, the twelve taps all count.
            EXPECT_EQ(tapOn(), "");
            behind.SetInteractable(true); // and there is more
            EXPECT_EQ(tapOn().size(), 12 * std::string("behind ").size()) << "he buys on as fast as he likes";
        }
}

TEST_F(PointerTest, ARowOfQuickTapsOnAPanelThatClosesNeverReachesTheWorld)
{
    SceneObject& panel = Add(R"({"CanvasGroup": {}, "rect": {"at": "left", "size": [200, 100]}, "children": {
        "Buy": {"Image": {}, "Button": {"costs": true, "click": ["UI_Press", "buy"]}}}})");
    EXPECT_EQ(Tap({100, 250}), "buy ");
    // From here on the panel takes no more clicks. It stays for three taps more and is gone for
    // the other nine, yet each press is still held to be over the interface.
    panel.Need<CanvasGroup>().interactable = false;
    for (int tap = 0; tap < 12; ++tap)
    {
        panel.SetActive(tap < 3);
        Steps(4);
        Pointer::Tap({100, 250});
        loop.Step(1.0 / 60);
        EXPECT_TRUE(Pointer::IsOverUi(Input::mouse)) << tap;
        loop.Step(1.0 / 60);
    }
    // Less than half a second of rest ends the row, and then the same place belongs to the world.
    Steps(24);
    Pointer::Tap({100, 250});
    loop.Step(1.0 / 60);
    EXPECT_FALSE(Pointer::IsOverUi(Input::mouse)) << "after a pause he means it";
}

TEST_F(PointerTest, WhoeverClosesAWindowAndTapsOnMeansTheHouseBehindItBeforeLong)
{
    SceneObject& close =
        Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "close"]}})");
    EXPECT_EQ(Tap({100, 250}), "close ");
    close.SetActive(false);
    // A tap every 18 + 1 + 1 = 20 frames is three a second. The count includes the tap that was
    // heard, so the limits below mean the fourth to the seventh tap, one and a third to two and a
    // third seconds after the start. The bound of 600 ends the loop if the world is never reached.
    int frames = 0;
    for (bool isHeard = false; !isHeard && frames < 600; frames += 20)
    {
        Steps(18);
        Pointer::Tap({100, 250});
        Steps(1);
        isHeard = !Pointer::IsOverUi(Input::mouse);
        Steps(1);
    }
    EXPECT_GT(frames, 60) << "that may still be the click on the window";
    EXPECT_LE(frames, 150);
}

// At any pace: only a pause shows that he means what lies there now.
class RowOfTapsTest : public PointerTest
{
protected:
    RowOfTapsTest()
    {
        // Above covers Buy with a picture and has no button. The tests decide when each of them is
        // there, while the group can hold back both.
        SceneObject& panel = Add(R"({"CanvasGroup": {}, "children": {
            "Buy": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"costs": true, "click": ["UI_Press", "buy"]}},
            "Above": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}}}})");
        group = panel.Find<CanvasGroup>();
        buy = panel.FindChild("Buy");
        above = panel.FindChild("Above");
    }

    // Calls what happens at a time before it taps. Returns when something was bought, or -1.
    double TapOn(double perSecond, double seconds, const std::function<void(double)>& happen, int finger = Input::mouse)
    {
        // In frames: 8 taps a second give 7.5, rounded to 8. A pause must be longer than two
        // frames, since the finger is lifted in the third.
        const int pause = int(std::lround(60 / perSecond));
        for (int frame = 0; frame < seconds * 60; ++frame)
        {
            // Comes before the press of the same frame, so that what changes now is already in
            // place, or gone, when the finger lands.
            happen(frame / 60.0);
            const int tap = frame / pause;
            // The mouse stays on one point, but a finger lands up to some 28 pixels beside it, in
            // a different direction each time. All four places are still on Buy, which reaches
            // from (0, 200) to (200, 300).
            if (frame % pause == 0)
                Input::TouchDown(finger,
                                 glm::vec2(100, 250) + (finger == Input::mouse ? 0.0f : 25.0f) * sides[tap % 4]);
            if (frame % pause == 2)
                Input::TouchUp(finger);
            Steps(1);
            // Returns in the middle of the row, without a pause. So a caller can go on with the
            // same row, or has to step on by itself to end it.
            if (desk->Take() != "")
                return frame / 60.0;
        }
        // A second of rest, so that whatever follows is no part of this row.
        Steps(60);
        return -1;
    }

    static constexpr glm::vec2 sides[] = {{-1, 0}, {1, 0.5f}, {0, -1}, {0.5f, 1}};
    const std::vector<double> paces{1.5, 2, 3, 5, 8};
    CanvasGroup* group;
    SceneObject* buy;
    SceneObject* above;
};

TEST_F(RowOfTapsTest, WhoeverGoesOnTappingOneThingIsHeardSoon)
{
    struct Row
    {
        const char* name;
        std::function<void(double)> happen;
        double earliest, latest; // seconds; then the next tap is heard
    };
    double begin = 0;
    // Each row says what keeps the button from being tapped at first. The earliest time keeps a
    // double click from buying, the latest one keeps him from tapping in vain for long.
    const Row rows[] = {
        {"an explanation lay above it", [&](double now) { above->SetActive(now < 0.05); }, 0.6, 1},
        {"its panel still opened", [&](double now) { group->interactable = now > 0.22; }, 0.6, 1},
        {"it has come by itself", [&](double) { group->paysFrom = begin + 1; }, 1, 2},
        {"it is in the window of the house that he tapped", [&](double now) { buy->SetActive(now > 0.05); }, 1.5, 2.3},
    };
    for (const Row& row : rows)
        for (const double pace : paces)
            for (const int finger : {Input::mouse, 3})
            {
                SCOPED_TRACE(Format("{0}, {1} a second, finger {2}", row.name, pace, finger));
                above->SetActive(false);
                // Read before the row starts, since the third case counts its second of waiting
                // from here.
                begin = Time::Unscaled();
                const double heard = TapOn(pace, 4, row.happen, finger);
                EXPECT_GE(heard, row.earliest) << "a double click buys nothing";
                // The button may be ready just after a tap, and then the next one is heard. At 1.5
                // a second this adds up to 0.67 seconds to the limit.
                EXPECT_LT(heard, row.latest + 1 / pace);
                Steps(60);
            }
}

// A case opens above its button, and the taps that he goes on with close it.
TEST_F(RowOfTapsTest, WhoeverBuysOnceMoreIsHeardSoonAfterWhatHeGot)
{
    // Added last, so it lies above Buy. Its button calls nothing, and taps on it leave no record
    // at the desk.
    SceneObject& opened = Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {}})");
    above->SetActive(false);
    for (const double pace : paces)
        for (const int finger : {Input::mouse, 3})
        {
            SCOPED_TRACE(Format("{0} a second, finger {1}", pace, finger));
            opened.SetActive(false);
            EXPECT_GE(TapOn(
                          pace, 1, [](double) {}, finger),
                      0);
            // Follows the first purchase without a pause. The case closes after 1.3 seconds, and
            // then at least 0.6 more must pass before a tap buys again.
            const double again = TapOn(
                pace, 6, [&](double now) { opened.SetActive(now < 1.3); }, finger);
            EXPECT_GE(again, 1.9) << "he taps through it";
            EXPECT_LT(again, 3.5 + 1 / pace);
            Steps(60);
        }
}

TEST_F(RowOfTapsTest, ItBuysNothingThatComesToLight)
{
    SceneObject& front = Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {}})");
    struct Place
    {
        const char* name;
        bool beginsOnControl, goesOverPicture, goesOverWorld;
    };
    // Front is there for the first 0.1 seconds if the row begins on a control. A picture or the
    // bare world then follows until 1.2, where it is given, and only then can Buy be reached. In
    // the second case Buy is active from the start but covered, which must not make it count as
    // the thing he was tapping.
    for (const Place& place :
         {Place{"a button", true, false, false}, Place{"a button, then a picture", true, true, false},
          Place{"a picture", false, true, false}, Place{"a button, then the world", true, false, true}})
        for (const double pace : paces)
            for (const int finger : {Input::mouse, 3})
            {
                SCOPED_TRACE(Format("{0}, {1} a second, finger {2}", place.name, pace, finger));
                auto happen = [&](double now)
                {
                    front.SetActive(place.beginsOnControl && now < 0.1);
                    above->SetActive(place.goesOverPicture && now < 1.2);
                    const bool hasLainThere = place.beginsOnControl && place.goesOverPicture;
                    const bool comesLater = place.goesOverPicture || place.goesOverWorld;
                    buy->SetActive(hasLainThere || now >= (comesLater ? 1.2 : 0.1));
                };
                // Five seconds of tapping without a pause buy nothing, at any of the paces and
                // with mouse and finger alike.
                EXPECT_EQ(TapOn(pace, 5, happen, finger), -1);
            }
}

// A business's window closes by itself, and the same one opens for whichever house is tapped.
TEST_F(RowOfTapsTest, ItBuysNothingInAnotherHouseWhenTheWindowCloses)
{
    above->SetActive(false);
    for (const double pace : {2, 3, 5, 8})
        for (const int finger : {Input::mouse, 3})
        {
            SCOPED_TRACE(Format("{0} a second, finger {1}", pace, finger));
            buy->SetActive(true);
            // The row begins with a real purchase. TapOn returns at once after it, so the closing
            // of the window falls into the same row.
            EXPECT_GE(TapOn(
                          pace, 1, [](double) {}, finger),
                      0);
            buy->SetActive(false);
            // Stands for the world: a tap that WorldTap reports opens the window again. TapOn gets
            // a copy of this each time, so the state of one row isn't carried into the next.
            auto openHouse = [&, tap = WorldTap()](double) mutable
            {
                tap.Update();
                if (tap.Tapped())
                    buy->SetActive(true);
            };
            EXPECT_EQ(TapOn(pace, 10, openHouse, finger), -1);
            // At two a second the taps do reach the house and open its window, but even then the
            // button in it is not pressed by the same row.
            EXPECT_EQ(buy->IsActive(), pace == 2) << "only whoever taps slowly comes to the house at all";

            buy->SetActive(false); // after that pause he means the house, and its button
            // TapOn has ended with a second of rest. The first tap of this row opens the house,
            // and its button is heard after 1.5 seconds at the earliest.
            const double chosen = TapOn(pace, 5, openHouse, finger);
            EXPECT_GE(chosen, 1.5);
            EXPECT_LT(chosen, 2.3 + 1 / pace);
            Steps(60);
        }
}

// His finger wanders over a large button, and misses it now and then. By then the window is that of another house.
TEST_F(RowOfTapsTest, ItBuysNothingInAnotherHouseHoweverItWanders)
{
    SceneObject& window = Add(R"({"children": {
        "Frame": {"rect": {"at": "left", "size": [420, 200]}, "Image": {}},
        "Buy": {"rect": {"at": "left", "size": [400, 100]}, "Image": {}, "Button": {"costs": true, "click": ["UI_Press", "buy"]}}}})");
    buy->SetActive(false);
    above->SetActive(false);
    // Buy covers x from 0 to 400 and y from 200 to 300, and the frame 50 more above and below. So
    // the fourth and the seventh place hit just the frame, and the others the button.
    constexpr glm::vec2 places[] = {{60, 240}, {330, 270}, {200, 255}, {120, 190}, {150, 240}, {340, 220}, {350, 310}};
    for (const double pace : {2, 3, 5, 8})
    {
        SCOPED_TRACE(Format("{0} a second", pace));
        WorldTap house;
        window.SetActive(true);
        std::string bought;
        for (size_t tap = 0; tap < 40; ++tap)
        {
            const int frames = int(std::lround(60 / pace));
            Input::TouchDown(3, places[tap % std::size(places)]);
            for (int frame = 0; frame < frames; ++frame)
            {
                // Lifted in the fourth frame. Even at 8 taps a second, with 8 frames for each, the
                // finger is up before the next press.
                if (frame == 3)
                    Input::TouchUp(3);
                Steps(1);
                house.Update();
                if (house.Tapped())
                    window.SetActive(true);
            }
            bought += desk->Take();
            // The first three places lie on the button, so three purchases are made before the
            // window closes. The other 37 taps may open it again but must add none.
            if (tap == 2)
                window.SetActive(false); // by itself
        }
        EXPECT_EQ(bought, "buy buy buy ");
        Steps(60);
    }
}

TEST_F(RowOfTapsTest, WithAFingerItReachesAsFarAsAFingertipButNoNeighbour)
{
    SceneObject& neighbours = Add(R"({"children": {
        "One": {"rect": {"at": "left", "size": [90, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "one"]}},
        "Two": {"rect": {"at": "left", "size": [90, 100], "offset": [90, 0]}, "Image": {}, "Button": {"costs": true, "click": ["UI_Press", "two"]}}}})");
    // Tells three results apart: the name of a button, "world" if the press was not over the
    // interface, or nothing if the tap was dropped. A tap takes 7 frames, so several in a row are
    // quick ones.
    auto tap = [&](float x)
    {
        Input::TouchDown(3, {x, 250});
        Steps(1);
        const bool isOnWorld = !Pointer::IsOverUi(3);
        Input::TouchUp(3);
        Steps(6);
        return desk->Take() + (isOnWorld ? "world" : "");
    };
    buy->SetActive(false);
    above->SetActive(false);
    EXPECT_EQ(tap(70), "one ");
    // 40 pixels from the last tap and on something that costs, yet heard: Two was already there
    // beside One when the row began, so the finger has really moved on.
    EXPECT_EQ(tap(110), "two ") << "both are there";
    EXPECT_EQ(tap(70), "one ");
    neighbours.FindChild("One")->SetActive(false);
    // The same distance as before, but now One is missing. He may still mean it, and Two must not
    // profit.
    EXPECT_EQ(tap(110), "") << "the first has gone";
    neighbours.SetActive(false);
    // Still near the last tap, so neither a button nor the world gets it. At 300 it is 150 pixels
    // away, which counts as another place.
    EXPECT_EQ(tap(150), "");
    EXPECT_EQ(tap(300), "world") << "somewhere else";
    Steps(60);
    EXPECT_EQ(tap(150), "world");

    // A button that a window has covered isn't meant by the second tap on its cross.
    Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "behind"]}})");
    // Lies over the left part of the button behind it. At 110 that button was in the open, but a
    // tap there still belongs to the cross just closed.
    SceneObject& cross =
        Add(R"({"rect": {"at": "left", "size": [90, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "cross"]}})");
    Steps(60);
    EXPECT_EQ(tap(70), "cross ");
    cross.SetActive(false);
    EXPECT_EQ(tap(110), "");
    Steps(60);
    EXPECT_EQ(tap(110), "behind ");
}

TEST_F(PointerTest, TheTopmostButtonIsClicked)
{
    // Icon has no button of its own, so a tap on it goes up to that of its parent. Cover has none
    // above it either and simply swallows the tap, while a label doesn't stop it.
    Add(R"({"children": {
        "Left": {"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "left"]},
                 "children": {"Icon": {"rect": {"size": [20, 20]}, "Image": {}}}},
        "Cover": {"rect": {"at": "left", "size": [50, 100]}, "Image": {}},
        "Text": {"rect": {"at": "left", "size": [200, 100]}, "Label": {"text": "Texts let fingers through"}}}})");
    EXPECT_EQ(Tap({100, 250}), "left "); // on its icon
    EXPECT_EQ(Tap({180, 210}), "left ");
    EXPECT_EQ(Tap({20, 250}), ""); // covered
    EXPECT_EQ(Tap({300, 250}), "");

    // What another canvas shows in front of it takes the finger.
    Canvas& front = world.NewObject("front").Add<Canvas>();
    front.order = 1;
    Image& veil = front.GetObject().Add<Image>();
    EXPECT_EQ(Tap({100, 250}), "");
    // Either switch lets fingers through: the one of the whole canvas or the one of the single
    // picture.
    front.takesTaps = false;
    EXPECT_EQ(Tap({100, 250}), "left ");
    front.takesTaps = true;
    veil.takesTaps = false;
    EXPECT_EQ(Tap({100, 250}), "left ");
}

// As most controls are in a window that is higher than wide.
TEST_F(PointerTest, AFingerThatJustMissesASmallControlPressesIt)
{
    SceneObject& panel = Add(R"({"Image": {}, "children": {
        "Hidden": {"rect": {"at": "bottom left", "size": [20, 20], "offset": [700, 90]}, "Image": {}, "Button": {"click": ["UI_Press", "hidden"]}},
        "Cover": {"rect": {"at": "bottom left", "size": [100, 100], "offset": [690, 50]}, "Image": {}},
        "Large": {"rect": {"at": "bottom left", "size": [100, 50], "offset": [124, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "large"]}},
        "One": {"rect": {"at": "bottom left", "size": [20, 20], "offset": [100, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "one"]}},
        "Two": {"rect": {"at": "bottom left", "size": [20, 20], "offset": [100, 130]}, "Image": {}, "Button": {"click": ["UI_Press", "two"]}}}})");
    // One covers 100 to 120 in both directions and Two lies 10 above it. At y = 123 One is 3 away
    // and Two 7, at 127 it is the other way round. 10 pixels beside a small control are forgiven,
    // 20 are not. At (126, 110) One is just 6 away, but the point is inside Large.
    const std::pair<glm::vec2, const char*> taps[] = {{{90, 110}, "one "},  // beside it
                                                      {{90, 90}, "one "},   // below its corner
                                                      {{80, 110}, ""},      // too far
                                                      {{110, 123}, "one "}, // between two: the nearer one
                                                      {{110, 127}, "two "},
                                                      {{126, 110}, "large "}, // what is really hit goes first
                                                      {{174, 95}, ""},        // large enough for any finger
                                                      {{725, 100}, ""}};      // beside one that nobody sees
    for (const auto& [place, pressed] : taps)
        EXPECT_EQ(Tap(place), pressed) << place.x << ", " << place.y;
    panel.FindChild("One")->Need<Button>().SetInteractable(false);
    // What is switched off doesn't gain from a near miss.
    EXPECT_EQ(Tap({90, 110}), "");
}

TEST_F(PointerTest, GroupsSpeakForWhatIsBelowThem)
{
    SceneObject& panel = Add(R"({"children": {
        "Behind": {"Image": {}, "Button": {"click": ["UI_Press", "behind"]}},
        "Group": {"CanvasGroup": {}, "children": {
            "Inner": {"CanvasGroup": {}, "Image": {}, "Button": {"click": ["UI_Press", "inner"]}}}}}})");
    CanvasGroup& group = panel.FindChild("Group")->Need<CanvasGroup>();
    EXPECT_EQ(Tap({500, 250}), "inner ");
    group.interactable = false;
    // A group that is not interactable still takes the tap, so Behind doesn't get it. That changes
    // once blocksTaps is off as well.
    EXPECT_EQ(Tap({500, 250}), "");
    group.blocksTaps = false;
    EXPECT_EQ(Tap({500, 250}), "behind ");
    // Inner has a group of its own, which now no longer asks the one around it and can be pressed
    // again.
    panel.FindChild("Group/Inner")->Need<CanvasGroup>().ignoresParents = true;
    EXPECT_EQ(Tap({500, 250}), "inner ");
}

TEST_F(PointerTest, ButtonsCallContentAndListeners)
{
    SceneObject& panel = Add(R"({"Image": {}, "Button": {"click": ["UI_Press", "content"]}})");
    Button& button = panel.Need<Button>();
    int heard = 0;
    button.clicked.Add(Callback<void()>([&] { ++heard; }));
    EXPECT_EQ(Tap({500, 250}), "content ");
    button.clicked.Clear();
    button.SetInteractable(false);
    EXPECT_EQ(Tap({500, 250}), "");
    panel.SetActive(false);
    // Called from code, a click works though the button is neither interactable nor active. The
    // listener has been removed, so it was heard just once, at the first tap.
    button.Click();
    EXPECT_EQ(desk->Take(), "content ");
    EXPECT_EQ(heard, 1);
}

TEST_F(PointerTest, WhatIsSwitchedOffRefusesTaps)
{
    SceneObject& panel = Add(R"({"CanvasGroup": {}, "children": {
        "Grey": {"Image": {}, "Button": {"interactable": false}}}})");
    int refusals = 0;
    Pointer::Refused().Add(Callback<void(SceneObject&)>([&](SceneObject&) { ++refusals; }));
    Tap({500, 250});
    EXPECT_EQ(refusals, 1);
    Steps(30);
    Input::TouchDown(3, {500, 250});
    Steps();
    // 150 pixels are a drag and no tap, so there is nothing to refuse.
    Input::TouchMove(3, {500, 400}); // he scrolls
    Steps();
    Input::TouchUp(3);
    Steps(30);
    EXPECT_EQ(refusals, 1);
    // Here the whole panel is switched off, not the one button, and that is not reported as a
    // refusal.
    panel.Need<CanvasGroup>().interactable = false; // on its way out
    Tap({500, 250});
    EXPECT_EQ(refusals, 1);
}

TEST_F(PointerTest, WhatOpensTakesNoOtherFingersClick)
{
    SceneObject& panel = Add(R"({"children": {
        "Left": {"rect": {"at": "left", "size": [400, 400]}, "Image": {}, "Button": {}},
        "Right": {"rect": {"at": "right", "size": [400, 400]}, "Image": {}, "Button": {}}}})");
    int clicks = 0;
    // Left's click cancels the presses of other fingers, as a window that opens would. Finger 102
    // still rests on Right then, and letting go of it must not click.
    panel.FindChild("Left")->Need<Button>().clicked.Add(Callback<void()>([&] { Pointer::CancelPresses(); }));
    panel.FindChild("Right")->Need<Button>().clicked.Add(Callback<void()>([&] { ++clicks; }));
    for (int finger : {101, 102})
        Input::TouchDown(finger, {finger == 101 ? 100 : 900, 250});
    Steps();
    Input::TouchUp(101);
    Steps();
    Input::TouchUp(102);
    Steps(30);
    EXPECT_EQ(clicks, 0);
}

// An X server doesn't tell that a finger has gone which rested on the screen during a click.
TEST_F(PointerTest, AClickLetsRestingFingersGoWhichIsNoTap)
{
    Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "left"]}})");
    SceneObject& panel = Add(R"({"rect": {"at": "right", "size": [200, 100]}, "children": {
        "Behind": {"Image": {}, "Button": {"costs": true, "click": ["UI_Press", "behind"]}},
        "Front": {"Image": {}, "Button": {"click": ["UI_Press", "front"]}}}})");
    // A place where no widget lies.
    constexpr glm::vec2 house(500, 100);
    WorldTap tap;
    std::string tapped;
    auto steps = [&](int count)
    {
        for (int i = 0; i < count; ++i)
        {
            Steps(1);
            tap.Update();
            tapped += tap.Tapped() ? Format("{0} ", tap.Tapped()->finger) : "";
        }
    };
    // The thumb rests on the button at the left first, and then on the bare world.
    for (const glm::vec2 thumb : {glm::vec2(100, 250), glm::vec2(500, 400)})
    {
        Input::TouchDown(3, thumb);
        steps(10);
        Pointer::Tap(house);
        steps(30);
        // Just the click itself arrives, as finger 0. The resting finger is gone without a tap,
        // and its late release below does nothing, neither at the desk nor in the world.
        EXPECT_EQ(std::exchange(tapped, ""), "0 ");
        EXPECT_FALSE(Input::IsTouched());
        Input::TouchUp(3);
        steps(30);
        EXPECT_EQ(tapped + desk->Take(), "");
    }
    // Nor does it end a row of quick taps.
    Input::TouchDown(3, {100, 250});
    EXPECT_EQ(Tap({900, 250}), "front ");
    panel.FindChild("Front")->SetActive(false);
    // The resting finger is reported anew between the two taps, but the second one must still be
    // known as part of the row: Behind costs and has just come to light.
    Input::TouchDown(3, {100, 250});
    Steps(6);
    EXPECT_EQ(TapAtOnce({900, 250}), "");
}

TEST_F(PointerTest, AnErrorEndsOnlyThatClick)
{
    Log::Capture log;
    // The operation in the content fails, is logged, and the listener in code is still called.
    SceneObject& panel = Add(R"({"Image": {}, "Button": {"click": "UI_Break"}})");
    int heard = 0;
    panel.Need<Button>().clicked.Add(Callback<void()>([&] { ++heard; }));
    Tap({500, 250});
    EXPECT_TRUE(log.Has(Severity::Error, "the desk broke"));
    EXPECT_EQ(heard, 1);
}

TEST_F(PointerTest, HeldObjectsHearPressAndRelease)
{
    Add(R"({"Image": {}, "PressEvents": {"press": ["UI_Press", "down"], "release": ["UI_Press", "up"]}})");
    Input::TouchDown(3, {500, 250});
    // Held for half a second, and still there is a single "down".
    Steps(30);
    EXPECT_EQ(desk->Take(), "down ");
    EXPECT_TRUE(Pointer::IsOverUi(3));
    Input::TouchUp(3);
    Steps();
    EXPECT_EQ(desk->Take(), "up ");
}

class ScrollTest : public PointerTest
{
protected:
    // Ten buttons of 100 in a view of 400.
    ScrollTest()
    {
        // The view covers y from 50 to 450 in the middle of the screen. The content has no height
        // of its own but grows with its rows, to 1000, so it can move by 600.
        Add(R"({"rect": {"size": [300, 400]}, "Image": {}, "ScrollView": {"content": "Content"}, "children": {
            "Content": {"rect": {"at": "top", "size": ["100%", 0]}, "ColumnLayout": {},
                        "SizeFitter": {"height": "Preferred"}}}})");
        content = canvas->GetObject().FindChild("panel/Content");
        // Built once and copied for each row; the original stays outside of the canvas.
        Ref<SceneObject> button = Templates::Build(
            Json::Parse(R"({"rect": {"size": ["100%", 100]}, "Image": {}, "Button": {"click": "UI_Press"},
                "PressEvents": {"release": ["UI_Press", "up"]}})"),
            "Row");
        for (int i = 0; i < 10; ++i)
            Instantiate(*button, content).name = std::to_string(i);
        view = content->Parent()->Find<ScrollView>();
        canvas->GetRect().UpdateLayout();
    }

    // Without a rest at the end, the content swings on.
    void Drag(glm::vec2 by, int restFrames = 30)
    {
        glm::vec2 at(500, 250);
        Input::TouchDown(0, at);
        Steps(1);
        for (int i = 1; i <= 10; ++i)
        {
            Input::TouchMove(0, at + by * float(i) / 10.0f);
            Steps(1);
        }
        Steps(restFrames);
        Input::TouchUp(0);
        Steps(1);
    }

    // How far the content has gone up from its start. Its pivot is at its top, which at first lies
    // 200 above the middle of the view.
    float Moved() const
    {
        canvas->GetRect().UpdateLayout();
        return content->Local().position.y - 200;
    }

    SceneObject* content;
    ScrollView* view;
};

TEST_F(ScrollTest, AFingerDragsTheContentAndClicksNothing)
{
    Drag({0, 200});
    Steps(60);
    EXPECT_NEAR(Moved(), 200, 2);
    EXPECT_EQ(desk->Take(), "up "); // the button was let go when the view took the finger
    // 1 is the top and 0 the bottom: 200 of the 600 units that it can move leave two thirds.
    EXPECT_NEAR(view->NormalizedPosition().y, 1 - 200.0f / 600, 0.01f);
    Drag({200, 0}); // not its direction
    EXPECT_NEAR(Moved(), 200, 2);
}

TEST_F(ScrollTest, ItSwingsOnAndComesBackFromBeyondItsEnds)
{
    Drag({0, 200}, 0);
    Steps(120);
    // The finger went 200, so the rest is its own swing.
    EXPECT_GT(Moved(), 260);
    Drag({0, -240});
    Drag({0, -240});
    Drag({0, -240}, 0);
    // Seen one frame after letting go, while the content is still pulled beyond its top. Two
    // seconds later it has come back to the start.
    EXPECT_LT(Moved(), -10);
    Steps(120);
    EXPECT_NEAR(Moved(), 0, 0.6f);
}

TEST_F(ScrollTest, ASwipeThrowsItAsFarOnASlowMachine)
{
    // Nine empty moments come first, so that at each of the three rates the finger goes down in
    // the course of a picture and not at its beginning.
    std::vector<std::function<void()>> swipe(9);
    swipe.push_back([] { Input::TouchDown(0, {500, 200}); });
    for (int i = 1; i <= 24; ++i)
        swipe.push_back([i] { Input::TouchMove(0, {500, 200 + i * 5}); });
    swipe.push_back([] { Input::TouchUp(0); });
    // Three seconds altogether, time enough for the content to come to rest after a swipe of 24 *
    // 5 = 120 pixels.
    swipe.resize(120 * 3);
    std::vector<float> ways;
    // 60, 10 and 6 pictures a second. The first one is the measure for the other two.
    for (const int momentsAPicture : {2, 12, 20})
    {
        view->SetNormalizedPosition({0, 1});
        Watch(swipe, momentsAPicture);
        ways.push_back(Moved());
    }
    EXPECT_GT(ways[0], 200);
    EXPECT_NEAR(ways[1], ways[0], ways[0] * 0.15f);
    EXPECT_NEAR(ways[2], ways[0], ways[0] * 0.15f);
}

TEST_F(ScrollTest, CodeAndWheelMoveIt)
{
    view->SetNormalizedPosition({0, 0});
    Steps(1);
    EXPECT_NEAR(Moved(), 600, 0.1f);
    Input::Wheel({500, 250}, 1);
    Steps(1);
    // One step of the wheel moves it by 120.
    EXPECT_NEAR(Moved(), 480, 0.1f);
    view->ScrollTo(*Rect::Of(*content->FindChild("0")));
    EXPECT_NEAR(Moved(), 0, 0.1f);
    view->ScrollTo(*Rect::Of(*content->FindChild("6")));
    // Row 6 ends 700 below the top, so 300 would just show it in a view of 400; 14 more are kept
    // free below it.
    EXPECT_NEAR(Moved(), 314, 0.1f) << "with its frame";

    content->FindChild("3")->SetActive(false);
    int changes = 0;
    view->scrolled.Add(Callback<void(glm::vec2)>([&](glm::vec2) { ++changes; }));
    Steps(3);
    // The content has lost a row and the position is reported as changed, but once and not again
    // in each of the three frames.
    EXPECT_EQ(changes, 1); // the same place is another part of a shorter list

    view->SetNormalizedPosition({0, 0});
    // One row of 100 is left in a view of 400, less than the view holds.
    for (const Ref<SceneObject>& row : content->Children())
        row->SetActive(row->name == "0");
    view->SetNormalizedPosition({0, 1});
    EXPECT_NEAR(Moved(), 0, 0.1f) << "one that needn't scroll doesn't lie where a longer one did";
}

TEST_F(ScrollTest, WhatItHidesCannotBeTouched)
{
    EXPECT_EQ(Pointer::Raycast({500, 440}).size(), 2u); // a button and the view
    // The view ends at y = 450. Scrolled to the bottom, rows do lie above that edge, but they are
    // clipped for fingers as well.
    EXPECT_EQ(Pointer::Raycast({500, 455}).size(), 0u);
    view->SetNormalizedPosition({0, 0});
    EXPECT_EQ(Pointer::Raycast({500, 455}).size(), 0u);
}

TEST_F(PointerTest, HitsTellTheirLayersFromFrontToBack)
{
    SceneObject& panel = Add(R"({"Image": {}, "layer": "UI", "children": {
        "Front": {"rect": {"size": [100, 100]}, "Image": {}, "layer": "WorldSpaceUI"}}})");
    std::vector<Pointer::Hit> hits = Pointer::Raycast({500, 250});
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(Layers::Name(hits[0].object->Layer()), "WorldSpaceUI");
    EXPECT_EQ(hits[1].object, &panel);
    panel.SetLocalRotation(FromEuler({0, 0, 45}));
    // The point is 45 to the right and 45 above the middle, about 64 away along the diagonal. The
    // side of the turned square is 50 away in that direction, so only the panel is hit.
    EXPECT_EQ(Pointer::Raycast({545, 295}).size(), 1u); // beyond the side of the turned square, once its corner
}

TEST_F(PointerTest, ACanvasWithAnOrderLiesOverTheRestOfItsParent)
{
    Add(R"({"children": {
        "Hole": {"rect": {"at": "left", "size": [100, 100]}, "Clip": {}, "children": {
            "Second": {"Canvas": {"order": 2}, "Image": {}, "rect": {"size": [300, 300]}},
            "First": {"Canvas": {"order": 1}, "Image": {}, "rect": {"size": [300, 300]}},
            "Part": {"Canvas": {}, "Image": {}}}},
        "Rest": {"Image": {}}}})");
    std::string seen;
    for (const Pointer::Hit& hit : Pointer::Raycast({50, 250}))
        seen += hit.object->name + " ";
    // The orders put Second and First before Rest, though they are children of Hole, which comes
    // before it. Part has a canvas without an order and stays where it is in the tree.
    EXPECT_EQ(seen, "Second First Rest Part ");
    // Hole ends at x = 100, but the two that have an order reach to 200 and are hit there,
    // together with Rest. Part is cut off.
    EXPECT_EQ(Pointer::Raycast({190, 250}).size(), 3u); // and isn't cut
}

TEST_F(PointerTest, WhatNoWidgetTakesTurnsTheWorldForOneFrame)
{
    Add(R"({"rect": {"size": [100, 100]}, "Image": {}, "Button": {}})");
    Input::Wheel({500, 250}, 1);
    Input::Wheel({510, 250}, 0.5f);
    Steps(1);
    // The steps of one frame are added up, and the last position counts. The button below the
    // pointer has no use for the wheel and lets it pass.
    EXPECT_EQ(Pointer::WheelOnWorld().steps, 1.5f);
    EXPECT_EQ(Pointer::WheelOnWorld().position, glm::vec2(510, 250));
    // Turning the wheel counts as a touch for a while, longer than the one frame in which its
    // steps can be read.
    EXPECT_TRUE(Input::IsTouched());
    EXPECT_TRUE(Input::Touches().empty()) << "it is no finger";
    Steps(1);
    EXPECT_EQ(Pointer::WheelOnWorld().steps, 0);
    Steps(30);
    EXPECT_FALSE(Input::IsTouched());
}

// A counter on the left, and a sign over the world on the right.
TEST_F(PointerTest, FingersOnSignsMoveTheWorldOnceTheyDrag)
{
    Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}})");
    Canvas& signs = world.NewObject("signs").Add<Canvas>();
    // This is what makes a sign part of the world for fingers; the counter is on the ordinary
    // canvas.
    signs.sortingLayer = "World";
    Instantiate(*Templates::Build(
                    Json::Parse(R"({"rect": {"at": "right", "size": [400, 200]}, "Image": {}, "Button": {}})"), "sign"),
                &signs.GetObject());
    int clicks = 0;
    signs.GetObject().FindInChildren<Button>()->clicked.Add(Callback<void()>([&] { ++clicks; }));
    const glm::vec2 counter(100, 250), ground(500, 100), sign(900, 250);
    struct Hand
    {
        const char* name;
        std::vector<glm::vec2> fingers;
        glm::vec2 way; // of the last one
        size_t resting, moved;
        bool isClick;
    };
    // The limit lies between 9 and 11 pixels. Below it a finger on a sign may still click; beyond
    // it the finger moves the world instead. A finger on a counter never does so alone, even after
    // 50 pixels, but it joins one that is already on the world once it drags. Beside such a
    // finger, one on a sign counts from the start and can click all the same.
    for (const Hand& hand :
         {Hand{"on the ground", {ground}, {1, 0}, 1, 1, false}, Hand{"on a counter", {counter}, {50, 0}, 0, 0, false},
          Hand{"a tap on a sign", {sign}, {9, 0}, 0, 0, true}, Hand{"a drag from a sign", {sign}, {11, 0}, 0, 1, false},
          Hand{"a tap beside a thumb", {ground, sign}, {9, 0}, 2, 2, true},
          Hand{"a pinch", {sign, ground}, {11, 0}, 2, 2, false},
          Hand{"a thumb that rests on a counter", {ground, counter}, {9, 0}, 1, 1, false},
          Hand{"a pinch from a counter", {ground, counter}, {11, 0}, 1, 2, false}})
    {
        SCOPED_TRACE(hand.name);
        Steps(30);
        for (size_t i = 0; i < hand.fingers.size(); ++i)
            Input::TouchDown(int(i), hand.fingers[i]);
        Steps(1);
        EXPECT_EQ(Pointer::FingersOnWorld().size(), hand.resting);
        // Fingers are numbered from 0 in the order of the list, and just the last of them moves.
        Input::TouchMove(int(hand.fingers.size()) - 1, hand.fingers.back() + hand.way);
        Steps(1);
        EXPECT_EQ(Pointer::FingersOnWorld().size(), hand.moved);
        for (size_t i = 0; i < hand.fingers.size(); ++i)
            Input::TouchUp(int(i));
        Steps(1);
        EXPECT_EQ(std::exchange(clicks, 0), hand.isClick);
        EXPECT_TRUE(Pointer::FingersOnWorld().empty());
    }
}

TEST_F(PointerTest, QuickFingersAreSeenInEachOfTheirPhases)
{
    std::string seen;
    auto step = [&]
    {
        Steps(1);
        for (const Touch& touch : Input::Touches())
            seen += ToText(touch.phase) + " ";
        seen += "| ";
    };
    // Four events before a single frame. The move is merged into the first press, so that it
    // begins at (20, 10), but the release and the second press each wait for a frame of their own.
    Input::TouchDown(1, {10, 10});
    Input::TouchMove(1, {20, 10});
    Input::TouchUp(1);
    Input::TouchDown(1, {50, 50});
    step();
    EXPECT_TRUE(Input::Primary().pressed);
    EXPECT_EQ(Input::Touches()[0].position, glm::vec2(20, 10));
    step();
    EXPECT_TRUE(Input::Primary().released);
    step();
    step();
    Input::TouchMove(1, {60, 50});
    step();
    EXPECT_EQ(Input::Touches()[0].delta, glm::vec2(10, 0));
    // Takes the finger away without an "Ended", so that nothing can take it for a click.
    Input::ReleaseAll();
    step();
    step();
    EXPECT_EQ(seen, "Began | Ended | Began | Stationary | Moved | | | ");
}

TEST_F(PointerTest, QuickTapsOnASlowMachineAreOverWithThem)
{
    Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "left"]}})");
    std::vector<std::function<void()>> taps;
    for (int tap = 0; tap < 8; ++tap)
    {
        taps.push_back([] { Input::TouchDown(1, {100, 250}); });
        // The finger trembles by up to two pixels while it is down, which must not become a drag.
        for (int i = 1; i < 7; ++i)
            taps.push_back([i] { Input::TouchMove(1, {100, 250 + i % 3}); });
        taps.push_back([] { Input::TouchUp(1); });
        // 8 moments of touching and 7 of rest are 15, so there are eight taps a second.
        taps.resize(taps.size() + 7);
    }
    // At 30 moments a picture two whole taps arrive between two pictures, and still none may be
    // lost or merged with another.
    for (const int momentsAPicture : {2, 12, 30})
    {
        Steps(60);
        Watch(taps, momentsAPicture);
        EXPECT_EQ(desk->Take(), "left left left left left left left left ") << momentsAPicture;
    }
}

// Another window comes forward while a button is held, and takes whatever follows.
TEST_F(PointerTest, AnInterruptedPressIsNoClickAndTheNextOneCounts)
{
    Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "left"]}})");
    Add(R"({"rect": {"at": "right", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "right"]}})");
    // The release may arrive while the window is in the background, or not at all. Neither may
    // leave a finger behind or turn into a click.
    for (bool isReleased : {true, false})
    {
        Input::TouchDown(Input::mouse, {100, 250});
        Steps(5);
        Input::ReleaseAll();
        AppFocus::Set(false);
        if (isReleased)
            Input::TouchUp(Input::mouse);
        // Input that comes while the game is not in front is dropped, and doesn't come back with
        // the focus.
        Input::Wheel({500, 250}, 15);
        Input::KeyDown("Return");
        AppFocus::Set(true);
        Steps(2);
        EXPECT_TRUE(Input::Touches().empty());
        EXPECT_EQ(desk->Take(), "");
        // Tapped without a pause: the interrupted press must not hold up the next one.
        EXPECT_EQ(TapAtOnce({900, 250}), "right ");
    }
}

TEST_F(PointerTest, AClickCountsWhenTheMouseFliesOnAtOnce)
{
    Add(R"({"rect": {"at": "left", "size": [200, 100]}, "Image": {}, "Button": {"click": ["UI_Press", "left"]}})");
    Input::TouchDown(Input::mouse, {100, 250});
    Steps(5);
    Input::TouchUp(Input::mouse);
    // The release and the move come in the same frame. The click belongs to where the mouse was
    // let go, not to where it is by the end of the frame.
    Input::TouchMove(Input::mouse, {900, 250});
    Steps();
    EXPECT_EQ(desk->Take(), "left ");
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(PointerTest, EscapeLeavesAFieldFirstAndThenThePanel)
{
    int asked = 0;
    Input::BackRequested().Add(Callback<void()>([&] { ++asked; }));
    SceneObject& field = Instantiate("widgets/input_field", &canvas->GetObject());
    // The tap makes the field his own choice, so the first Escape just leaves it. The second one,
    // with no field left, is passed on as a wish to go back.
    Pointer::Tap(field);
    Steps();
    EXPECT_TRUE(Pointer::WantsText());
    Input::KeyDown("Escape");
    Steps(1);
    EXPECT_FALSE(Pointer::WantsText());
    EXPECT_EQ(asked, 0);
    Input::KeyDown("Escape");
    Steps(1);
    EXPECT_EQ(asked, 1);

    // One that was selected for him is no step of its own.
    for (const bool writes : {false, true})
    {
        // Selected by code and not by him. As long as nothing was typed, Escape asks to go back at
        // once and the field stays selected. After a letter it is his, and Escape leaves it
        // without asking, so the count stays at 2 in both rounds.
        Pointer::Select(&field);
        Input::Type(writes ? "V" : "");
        Input::KeyDown("Escape");
        Steps(1);
        EXPECT_EQ(asked, 2);
        EXPECT_EQ(Pointer::WantsText(), !writes);
        Pointer::Select(nullptr);
    }
}
