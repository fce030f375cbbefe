/*
 * Plays the city view through simulated touches, wheel turns and window sizes, and checks where
 * the camera, the badges over the houses and the selection end up. The first test is plain
 * geometry on CameraBounds; the others share a fixture that waits until the game is in the city.
 * Its helpers turn pixels into ground points and back, so most checks compare what lies under a
 * pixel before and after a gesture. Input acts only as frames run, so gestures are mixed with
 * short runs, and longer runs let throws, zooms and flights end before anything is read.
 */
#include "engine/core/content.h"
#include "engine/core/text.h"
#include "engine/scene/animation_controller.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/hud/pnl_hud.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/program/game_test.h"

TEST(CameraBounds, HoldTheMiddleOfThePicture)
{
    // A point that is its own nearest point counts as inside, borders included: the first case
    // lies exactly on a corner and must come back unchanged.
    struct Case
    {
        const char* name;
        CameraBounds bounds;
        glm::vec3 point;
        glm::vec3 nearest;
    };
    // Middle and half extents along x and z: 10 ± 20 and 0 ± 5 let x run from -10 to 30 and z from
    // -5 to 5, so (-15, 0, 9) goes to (-10, 0, 5).
    const CameraBounds diamond = CameraBounds::Diamond({10, 0}, {20, 5});
    // Here the limits hold along the diagonals: x + z stays within ±20 and x - z within ±40. For
    // (0, 0, 50) the sum 50 becomes 20 and the difference -50 becomes -40, which gives x = -10 and
    // z = 30.
    const CameraBounds square = CameraBounds::Square({0, 0}, {20, 40});
    for (const Case& test :
         {Case{"inside", diamond, {30, 0, -5}, {30, 0, -5}}, Case{"past one side", diamond, {0, 0, 9}, {0, 0, 5}},
          Case{"past a corner", diamond, {-15, 0, 9}, {-10, 0, 5}},
          Case{"along the short diagonal", square, {14, 0, 14}, {10, 0, 10}},
          Case{"along the long one", square, {-14, 0, 14}, {-14, 0, 14}},
          Case{"past the tip", square, {0, 0, 50}, {-10, 0, 30}},
          Case{"around a house", CameraBounds::SquareAround({{50, 9, 50}}, 2), {0, 0, 0}, {48, 0, 48}}})
    {
        EXPECT_EQ(test.bounds.NearestPoint(test.point), test.nearest) << test.name;
        EXPECT_EQ(test.bounds.Contains(test.point), test.point == test.nearest) << test.name;
    }
}

// Moves the view as a player does: with his fingers.
class CityCameraTest : public GameTest
{
protected:
    // The window size comes first, because the pixels written into the tests are meant for 1280 by
    // 720. The half second after the arrival lets the view settle.
    CityCameraTest()
    {
        Screen::SetSize({1280, 720});
        RunUntil([&] { return IsInCity(); });
        Run(0.5);
    }
    // This and the helpers below look their object up at each call, so after GoToCity or Start
    // they give the current scene and not one from before.
    static CityOverviewScene& City() { return *CityOverviewService::CityScene(); }
    static CameraController& View() { return City().CityCamera(); }
    static CityBuilding_Block& House(size_t index) { return *City().PurchasableBuildings().at(index); }
    // The index counts in the order in which the world finds the widgets. The tests rely on that
    // being the order of PurchasableBuildings, so that Widget(i) floats over House(i).
    static UICityOverviewIncomeGenerator& Widget(size_t index)
    {
        return *World::Current().FindAll<UICityOverviewIncomeGenerator>().at(index);
    }

    // The result is used without a check, so the ray through the pixel has to meet the ground.
    // PixelOf likewise needs a point that the camera can project.
    static glm::vec3 GroundAt(glm::vec2 pixel) { return *View().GameCamera().ScreenToRay(pixel).IntersectGround(); }
    static glm::vec2 PixelOf(glm::vec3 point) { return *View().GameCamera().WorldToScreen(point); }
    static glm::vec2 DoorOf(size_t house) { return PixelOf(House(house).GetObject().Position() + glm::vec3(0, 5, 0)); }

    // Goes from where the primary touch is now in equal steps, one for each run of 0.01 seconds,
    // and lands exactly on the pixel with the last. Fewer frames for the same way mean a faster
    // finger, which decides how hard a release throws the view. A finger must be down already.
    void MoveTo(glm::vec2 pixel, int frames)
    {
        const glm::vec2 from = Input::Primary().position;
        for (int i = 1; i <= frames; ++i)
        {
            Input::TouchMove(0, glm::mix(from, pixel, float(i) / float(frames)));
            Run(0.01);
        }
    }
    void Press(glm::vec2 pixel)
    {
        Input::TouchDown(0, pixel);
        Run(0.01);
    }
    void Release()
    {
        Input::TouchUp(0);
        Run(0.01);
    }
    void Tap(glm::vec2 pixel)
    {
        Press(pixel);
        Release();
        // Long enough for whatever the tap started to end, and for the next tap not to count as a
        // double click.
        Run(2);
    }
    void GoToCity(int index)
    {
        Service::Get<CityOverviewService>().SetCity(index);
        // Right after SetCity the old city may still report that it is ready. Waiting first for
        // the new index and the running transition keeps the second wait from ending too early.
        RunUntil([&]
                 { return CityOverviewService::CityIndex() == index && CitySceneState::IsCityTransitionInProgress; });
        RunUntil([&] { return IsInCity(); });
    }
    // Of the HUD, or the edge of the picture; empty: the whole badge over that house is seen.
    static std::string WhatCovers(size_t house)
    {
        const Area badge = Widget(house).GetObject().Need<Rect>().ScreenArea();
        const Area picture({0, 0}, Screen::Size());
        // The badge is an upright rectangle, so two opposite corners inside the picture mean that
        // all of it is inside. The edge is checked before the HUD and is the answer when both
        // would apply.
        if (!picture.Contains(badge.low) || !picture.Contains(badge.high))
            return "the edge";
        const SceneObject& hud = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::HUD).GetObject();
        for (const char* part : {"Place", "Currencies", "Menu", "Navigation", "Missions"})
            if (hud.FindChild(part)->Need<Rect>().ScreenArea().Touches(badge))
                return part;
        return "";
    }
    // In the middle of the city, from near.
    void GoNear()
    {
        // Nine notches are more than the whole zoom range, so the view ends at its nearest size
        // whatever it was before. That makes this a common starting point within a test as well.
        Input::Wheel({1000, 100}, 9);
        Run(2);
        View().LookAtObject(House(3).GetObject());
        Run(0.1);
    }
};

TEST_F(CityCameraTest, TheGroundStaysUnderTheFingerAndFliesOnWhenThrown)
{
    GoNear();
    const glm::vec2 start(700, 130);
    const glm::vec3 grabbed = GroundAt(start);
    Press(start);
    // The last stop is the starting pixel, so the ground has to come back with the finger as well
    // as follow it away.
    for (const glm::vec2 pixel : {glm::vec2(640, 200), glm::vec2(800, 90), start})
    {
        MoveTo(pixel, 10);
        EXPECT_LT(glm::distance(GroundAt(pixel), grabbed), 0.1f);
        // Compared in pixels in the same frame: a badge that followed the camera one frame late
        // would lag behind the roof while the finger moves.
        EXPECT_LT(glm::distance(Widget(0).GetObject().Need<Rect>().LocalToScreen({0, 0}).value(),
                                PixelOf(House(0).GetObject().FindChild("Roof")->Position())),
                  1)
            << "what floats over a house goes with it";
    }
    // The finger rests before it lifts, so that none of the speed of the drag is left to throw the
    // view.
    Run(0.3);
    const glm::vec3 resting = View().GetObject().Position();
    Release();
    Run(1);
    EXPECT_LT(glm::distance(View().GetObject().Position(), resting), 0.5f) << "let go, not thrown";

    // A hundred pixels in 0.06 seconds, and no rest before the release: this one is a throw.
    Press({700, 130});
    MoveTo({600, 130}, 6);
    const glm::vec3 thrown = View().GetObject().Position();
    Release();
    Run(0.02);
    // Covers 0.03 seconds, since Release runs a frame of its own after the position was taken. The
    // whole flight has to be more than five times as long, so a mere jump at the release would not
    // pass.
    const float first = glm::distance(View().GetObject().Position(), thrown);
    Run(2);
    const glm::vec3 last = View().GetObject().Position();
    EXPECT_GT(first, 0.5f);
    EXPECT_GT(glm::distance(last, thrown), 5 * first);
    Run(0.2);
    EXPECT_LT(glm::distance(View().GetObject().Position(), last), 0.1f);
}

TEST_F(CityCameraTest, ACityMayHaveSettingsOfItsOwn)
{
    const std::string cities = *Content::ReadText("tables/City_List.csv");
    const std::string address = "cities/little_harbour,";
    // The middle name leads to settings with a nearest size of 5. "N/A" leaves the table as it is,
    // and a name that can't be found must log an error and fall back to the same 32.
    for (const auto& [name, nearest] :
         {std::pair("N/A", 32), std::pair("CameraSettings_Mansion", 5), std::pair("Nothing", 32)})
    {
        CSVLoader::AssignRemoteCSVs("City_List", ReplaceAll(cities, address + "N/A", address + name));
        // The game starts anew to read the changed table, which is dropped only once the city is
        // there. Dropping it keeps the change out of whatever loads tables later.
        Start();
        RunUntil([&] { return IsInCity(); });
        CSVLoader::DropRemoteCSV("City_List");
        Run(0.5);
        // Thirty notches, so that even the nearest size of 5 is reached and the limit itself is
        // measured.
        Input::Wheel({640, 360}, 30);
        Run(3);
        EXPECT_NEAR(View().GameCamera().size, nearest, 1) << name;
    }
    EXPECT_TRUE(log.Has(Severity::Error, "Nothing")) << "the usual ones take its place";
}

TEST_F(CityCameraTest, ItsEdgesGive)
{
    glm::vec3 edge{0};
    // The first pull starts inside the bounds and may end anywhere, so nothing is checked after
    // it. The second records where the view springs back to, and the later two must return to that
    // same place.
    for (int pull = 0; pull < 4; ++pull)
    {
        Press({60, 130});
        MoveTo({1270, 130}, 12);
        Run(0.5);
        const glm::vec3 pulled = View().GetObject().Position();
        Release();
        Run(2);
        // The way back is how far the view had given beyond its bounds. It has to stop at 40
        // units, although the finger goes on for 1210 pixels.
        const float back = glm::distance(View().GetObject().Position(), pulled);
        if (pull == 0)
            continue;
        EXPECT_NEAR(back, 40, 1) << "a finger can't pull it farther";
        if (pull > 1)
        {
            EXPECT_LT(glm::distance(View().GetObject().Position(), edge), 0.5f);
        }
        edge = View().GetObject().Position();
    }

    Press({60, 130});
    MoveTo({1270, 130}, 12);
    Run(0.5);
    const glm::vec3 pulled = View().GetObject().Position();
    // The input is switched off while the view is stretched beyond its edge. It must stay there
    // after the release, and spring back only once input is on again.
    View().SetCameraInputsActive(false);
    Release();
    Run(1);
    EXPECT_LT(glm::distance(View().GetObject().Position(), pulled), 0.5f) << "nothing moves behind a window";
    View().SetCameraInputsActive(true);
    Run(2);
    EXPECT_LT(glm::distance(View().GetObject().Position(), edge), 0.5f);
}

TEST_F(CityCameraTest, WheelAndTwoFingersZoom)
{
    const Camera& eye = View().GameCamera();
    EXPECT_NEAR(eye.size, 75, 0.1f);
    // The wheel turns right over a house, so the check on the selection below can tell a zoom from
    // a tap.
    Input::Wheel(DoorOf(0), 1);
    Run(1.5);
    EXPECT_NEAR(eye.size, 63, 0.5f);
    Input::Wheel(DoorOf(0), -1);
    Run(1.5);
    EXPECT_NEAR(eye.size, 75, 0.1f);
    EXPECT_FALSE(City().SelectedBuilding()) << "that was no tap";

    auto pinch = [&](float from, float to)
    {
        // Step 0 puts both fingers down and the later ones move them. Both change before a frame
        // runs, so no frame sees a pinch with only one finger moved.
        for (int i = 0; i <= 10; ++i)
        {
            const float reach = std::lerp(from, to, float(i) / 10);
            for (int finger = 0; finger < 2; ++finger)
            {
                const glm::vec2 pixel(finger ? 640 + reach : 640 - reach, 100);
                i ? Input::TouchMove(finger, pixel) : Input::TouchDown(finger, pixel);
            }
            Run(0.01);
        }
        for (int finger = 0; finger < 2; ++finger)
            Input::TouchUp(finger);
        Run(1.5);
    };
    // The gap grows from 200 to 1200 pixels, sixfold, while the sizes 75 and 32 differ by a factor
    // of about 2.3. Either pinch therefore runs into its limit.
    pinch(100, 600);
    EXPECT_NEAR(eye.size, 32, 0.1f);
    pinch(600, 100);
    EXPECT_NEAR(eye.size, 75, 0.1f);
}

TEST_F(CityCameraTest, InAnyWindowItShowsAgainWhatItHasShown)
{
    const Camera& eye = View().GameCamera();
    struct Shape
    {
        glm::vec2 size;
        float farthest, afterNotch;
    };
    // A window higher than wide sees farther by its height over its width: 75 * 2400 / 1080 is
    // 166.7. One notch covers about 28 percent of the way to the nearest size 32: 166.7 - 0.28 *
    // 134.7 is about 129, and 75 - 0.28 * 43 about 63.
    for (const Shape& shape : {Shape{{1080, 2400}, 166.7f, 129.1f}, Shape{{2560, 1080}, 75, 63},
                               Shape{{1080, 1920}, 133.3f, 105}, Shape{{1920, 1080}, 75, 63}})
    {
        SCOPED_TRACE(shape.size.x / shape.size.y);
        Screen::SetSize(shape.size);
        Run(0.1);
        EXPECT_EQ(WhatCovers(0), "") << "whoever never drags finds the first business";
        EXPECT_NEAR(eye.size, shape.farthest, 0.1f);
        const glm::vec2 middle = shape.size * 0.5f;
        // The wheel turns at this pixel, so the ground beneath it has to stay in place while the
        // size changes.
        const glm::vec3 before = GroundAt(middle);
        Input::Wheel(middle, 1);
        Run(1.5);
        EXPECT_NEAR(eye.size, shape.afterNotch, 0.5f);
        EXPECT_LT(glm::distance(GroundAt(middle), before), 0.5f);
        City().SelectBuilding(House(0));
        Run(2);
        EXPECT_LT(eye.size, shape.farthest) << "a chosen house isn't seen from farther away";
        City().ClearSelection();
        Run(2);
        EXPECT_NEAR(eye.size, shape.afterNotch, 0.5f);
        // One notch back would be enough; the second shows that the farthest size is a limit.
        Input::Wheel(middle, -2);
        Run(1.5);
        EXPECT_NEAR(eye.size, shape.farthest, 0.1f);
    }
    // In the loop above, each new window had to show the first house again. After a drag that no
    // longer holds, and a new window must leave the view where the player put it.
    Press({960, 400});
    MoveTo({1500, 300}, 10);
    Run(0.2);
    Release();
    Run(1);
    const glm::vec3 dragged = View().GetObject().Position();
    Screen::SetSize({1280, 720});
    Run(1);
    EXPECT_LT(glm::distance(View().GetObject().Position(), dragged), 0.5f) << "he has chosen another view";
}

TEST_F(CityCameraTest, AWindowThatChangesBesideAPanelKeepsTheZoomInItsLimits)
{
    // Nine notches out in a window of 720 by 1280 give 75 * 1280 / 720, about 133. The window
    // turns wide while a house is chosen, so going back to that old size would exceed the new
    // limit of 75. The nearest size, 32, is the same in both windows.
    for (const auto& [steps, level] : {std::pair(-9.0f, 75.0f), std::pair(9.0f, 32.0f)})
    {
        Screen::SetSize({720, 1280});
        Run(0.1);
        Input::Wheel({360, 500}, steps);
        Run(2);
        ASSERT_TRUE(City().SelectBuilding(House(0)));
        Run(1);
        Screen::SetSize({1280, 720});
        Run(1);
        City().ClearSelection();
        Run(2);
        EXPECT_NEAR(View().GameCamera().size, level, 0.1f);
    }
}

TEST_F(CityCameraTest, TheGroundIsSeenUpToTheEdgesOfTheHighestWindow)
{
    for (const glm::vec2 size : {glm::vec2(640, 3840), glm::vec2(3840, 360)}) // as narrow or low as a window gets
    {
        Screen::SetSize(size);
        Run(0.1);
        for (const glm::vec2 corner : {glm::vec2(0, 0), glm::vec2(1, 0), glm::vec2(0, 1), glm::vec2(1, 1)})
        {
            // After the division by w, a depth between -1 and 1 lies between the near and the far
            // plane. Ground beyond either would be cut away and leave a hole in the corner of the
            // picture.
            const glm::vec4 seen = View().GameCamera().ViewProjection() * glm::vec4(GroundAt(corner * size), 1);
            EXPECT_LT(std::abs(seen.z / seen.w), 1) << size.x << " wide, at " << corner.x << " " << corner.y;
        }
    }
}

TEST_F(CityCameraTest, TheGroundStaysUnderAFingerThatHoldsIt)
{
    GoNear();
    const glm::vec2 place(800, 130), other(500, 110);
    // Watches 60 frames and keeps the greatest distance, so a view that jumps away and returns
    // fails as well. The finger has to be the one that holds the ground after the change, since
    // the point is taken under it beforehand.
    auto expectHeld = [&](const char* what, glm::vec2 finger, const std::function<void()>& happen)
    {
        const glm::vec3 grabbed = GroundAt(finger);
        happen();
        float farthest = 0;
        for (int frame = 0; frame < 60; ++frame)
        {
            Step();
            farthest = std::max(farthest, glm::distance(GroundAt(finger), grabbed));
        }
        EXPECT_LT(farthest, 1) << what;
    };
    Press(place);
    expectHeld("a business is to be shown", place, [&] { City().ShowNextOffer(); });
    expectHeld("the wheel is turned", place, [&] { Input::Wheel(place, 1); });
    // No frame runs between the two calls, so the view goes from one finger straight to another
    // 300 pixels away. It must take hold anew there instead of treating the gap as a drag.
    expectHeld("another finger comes as it goes", other,
               [&]
               {
                   Input::TouchUp(0);
                   Input::TouchDown(1, other);
               });
    Input::TouchUp(1);
    Run(1);

    // This tap leaves the last known touch at another pixel than the finger that comes down while
    // input is off. When input returns, the drag has to begin at the new finger and not at the old
    // place.
    Press(place);
    Release();
    View().SetCameraInputsActive(false); // a window opens,
    Press(other);
    expectHeld("a window closes under it", other, [&] { View().SetCameraInputsActive(true); });
    Release();
    Run(1);

    Press(place);
    // The finger at x = 800 still lies inside a window 900 wide, so the ground under it can be
    // compared.
    expectHeld("the window becomes narrow", place, [&] { Screen::SetSize({900, 720}); });
    Release();
}

TEST_F(CityCameraTest, ItMovesAlikeHoweverManyPicturesASecondHas)
{
    struct Views
    {
        float zoomed, gliding, zoomedOut;
        glm::vec3 thrown, landed, returning;
    };
    auto play = [&](int pictures)
    {
        // Turns seconds into a whole number of frames, so both rates play the same script over the
        // same time.
        auto run = [&](double seconds)
        {
            for (int i = 0; i < std::lround(seconds * pictures); ++i)
                program->Step(1.0 / pictures);
        };
        Views views{};
        View().LookAtObject(House(3).GetObject());
        Input::Wheel({20, 20}, 1);
        run(0.6);
        // Read in the middle of the zoom: equal ends alone would not show that the way there takes
        // the same time at both rates.
        views.gliding = View().GameCamera().size;
        run(2);
        views.zoomed = View().GameCamera().size;
        Input::TouchDown(0, {700, 130});
        run(0.1);
        // The finger moves at 480 pixels a second at both rates, but the quarter second is cut to
        // whole frames: 7 of 30 end at x = 588 and 15 of 60 at x = 580. The tolerance of 3 units
        // further down has to leave room for that.
        for (int i = 1; i <= pictures / 4; ++i)
        {
            Input::TouchMove(0, {700 - 480 * i / pictures, 130});
            run(1.0 / pictures);
        }
        Input::TouchUp(0);
        run(0.2);
        views.thrown = View().GetObject().Position();
        run(3);
        views.landed = View().GetObject().Position();
        City().SelectBuilding(House(0));
        run(2);
        City().ClearSelection();
        run(0.2);
        views.returning = View().GetObject().Position();
        run(2);
        // Zooms out to the limit again, because the second play goes on in the same city and must
        // begin at the same size.
        Input::Wheel({20, 20}, -3);
        run(3);
        return views;
    };
    const Views slow = play(30), fast = play(60);
    EXPECT_LT(slow.zoomed, 70);
    EXPECT_NEAR(slow.zoomed, fast.zoomed, 0.1f);
    EXPECT_NEAR(slow.gliding, fast.gliding, 1);
    EXPECT_LT(glm::distance(slow.thrown, fast.thrown), 3);
    EXPECT_LT(glm::distance(slow.landed, fast.landed), 3);
    EXPECT_LT(glm::distance(slow.returning, fast.returning), 3);
}

TEST_F(CityCameraTest, ASwipeLeadsAsFarOnASlowMachine)
{
    std::vector<float> ways;
    // The finger moves 5 pixels a moment and lifts at moment 24, whatever the frame rate. With 20
    // moments to a frame, the first frame gets the touch and twenty moves at once, and the second
    // the last three moves and the release. The throw still has to go about as far as with frames
    // of 2 moments.
    for (const int momentsAPicture : {2, 12, 20}) // each a 120th of a second
    {
        GoNear();
        const glm::vec3 start = View().GetObject().Position();
        Input::TouchDown(0, {700, 130});
        for (int moment = 1; moment < 240; ++moment)
        {
            if (moment < 24)
                Input::TouchMove(0, {700 - moment * 5, 130});
            else if (moment == 24)
                Input::TouchUp(0);
            if (moment % momentsAPicture == 0)
                program->Advance(momentsAPicture / 120.0, 1.0 / 30);
        }
        ways.push_back(glm::distance(View().GetObject().Position(), start));
    }
    // Without this a view that hardly moves could pass the two comparisons, which are relative to
    // this way.
    EXPECT_GT(ways[0], 10);
    EXPECT_NEAR(ways[1], ways[0], ways[0] * 0.1f);
    EXPECT_NEAR(ways[2], ways[0], ways[0] * 0.1f);
}

TEST_F(CityCameraTest, AfterZoomingOutAtTheEdgeItIsAtRest)
{
    GoNear();
    // Near the ground a drag covers less of the city than from afar, so it takes several to be
    // sure of reaching the edge.
    for (int pull = 0; pull < 6; ++pull)
    {
        Press({100, 130});
        MoveTo({1270, 130}, 12);
        Release();
        Run(1);
    }
    // Zooming out at the edge may call for another position. It has to be reached during the wait,
    // and not be left over for the next touch to set off.
    Input::Wheel({640, 100}, -9);
    Run(3);
    const glm::vec3 before = View().GetObject().Position();
    Tap({640, 20});
    EXPECT_LT(glm::distance(View().GetObject().Position(), before), 0.5f);
}

TEST_F(CityCameraTest, AllHousesAreNamedWhileOneFingerIsDown)
{
    Service::Get<CityOverviewService>().PurchaseBuilding(House(0));
    ClaimCases();
    Run(1);
    const glm::vec2 street(950, 320);
    // Joins the active labels in the order of the widgets, so hidden plates give an empty string
    // and a single comparison covers all houses.
    auto plates = [] // as they are read
    {
        std::string seen;
        for (const UICityOverviewIncomeGenerator* sign : World::Current().FindAll<UICityOverviewIncomeGenerator>())
            for (const Label* words : sign->GetObject().FindChild("Info")->FindAll<Label>(false))
                seen += words->GetObject().IsActiveInTree() ? words->Text() + ", " : "";
        return seen;
    };
    std::string all;
    // Whether the string is empty is asked before the name is appended, so only the first house,
    // the one bought above, gets its level.
    for (const Ref<CityBuilding_Block>& house : City().PurchasableBuildings())
        all += LocManager::GetTextViaLocHashID(house->Metadata().NameLocId) + (all.empty() ? ", Level 1, " : ", ");
    auto pressAndExpectNames = [&](const char* when)
    {
        Run(1); // no double click
        Press(street);
        // With the frame in Press, 0.11 seconds have passed at the first check and 0.21 at the
        // second. The names have to appear between the two.
        Run(0.1);
        EXPECT_EQ(plates(), "") << when << ": it may be a tap";
        Run(0.1);
        EXPECT_EQ(plates(), all) << when;
    };
    pressAndExpectNames("at first");
    Release();
    EXPECT_EQ(plates(), "");

    pressAndExpectNames("again");
    Input::Wheel(street, 1);
    Run(0.05);
    Release();
    Run(1);
    EXPECT_EQ(plates(), "") << "he let go while the wheel turned";
    Input::Wheel(street, -1);
    Run(1);

    pressAndExpectNames("after the wheel");
    // Both fingers lift without a frame in between, so there is no moment with one finger left
    // that could end the hold in the usual way.
    Input::TouchDown(1, street + glm::vec2(50, 0));
    Run(0.1);
    Input::TouchUp(0);
    Input::TouchUp(1);
    Run(0.1);
    EXPECT_EQ(plates(), "") << "he lifted both fingers at once";

    Run(1);
    Tap(street);
    EXPECT_EQ(plates(), "") << "he has tapped";
}

TEST_F(CityCameraTest, SignsNameTheBossAndTheHouseToWinNext)
{
    GoToCity(2);
    auto names = []
    {
        std::vector<std::string> seen;
        for (const UICityOverviewIncomeGenerator* sign : World::Current().FindAll<UICityOverviewIncomeGenerator>())
            if (const SceneObject& name = *sign->GetObject().FindChild("Rival/Name/Text"); name.IsActiveInTree())
                seen.push_back(name.Need<Label>().Text());
        return seen;
    };
    const size_t last = City().PurchasableBuildings().size() - 1;
    int rivals = 0;
    for (size_t next = 0; next <= last; ++next)
    {
        // The boss owns the last house and is named until that is bought. A rival's house that is
        // next stands before her, since the signs are read in the order of the houses.
        std::vector<std::string> expected{"Lady Roulette"};
        if (next < last && House(next).IsRivalOwned())
        {
            expected.insert(expected.begin(), LocManager::GetTextViaLocHashID(House(next).Metadata().NameLocId));
            ++rivals;
        }
        Run(0.3);
        EXPECT_EQ(names(), expected) << next;
        // Asked before the purchase, which can change the owner.
        const bool isFight = House(next).IsRivalOwned();
        Service::Get<CityOverviewService>().PurchaseBuilding(House(next));
        if (!isFight)
            continue;
        // While the victory is hidden, the sign has to keep the rival's name although the house is
        // bought already; ShowVictory then lets the next pass expect the following one.
        House(next).HideVictory();
        Run(0.3);
        EXPECT_EQ(names(), expected) << next << ": he hasn't seen yet that it is his";
        House(next).ShowVictory();
    }
    // Makes sure that the branch for rivals has run more than once.
    EXPECT_GT(rivals, 1);
    Run(0.3);
    EXPECT_EQ(names(), std::vector<std::string>{});
}

TEST_F(CityCameraTest, AChosenHouseStandsBesideItsPanel)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // Two notches in, so that the size to return to isn't simply the farthest one.
    Input::Wheel({20, 20}, 2);
    Run(2);
    for (const glm::vec2 screen : {glm::vec2(1280, 720), glm::vec2(960, 720), glm::vec2(1680, 720)})
    {
        Screen::SetSize(screen);
        Run(0.1);
        const float size = View().GameCamera().size;
        Tap(DoorOf(0));
        ASSERT_EQ(City().SelectedBuilding(), &House(0)) << screen.x;
        EXPECT_FALSE(View().IsActive());
        const Bounds house = House(0).GetObject().Need<BoxCollider>().WorldBounds();
        EXPECT_LT(PixelOf(house.Center()).x, screen.x * 0.35f);
        const Rect& window =
            panels.GetPanel(UIPanelIds::CityOverview_BuildingSelect).GetObject().FindChild("Window")->Need<Rect>();
        for (int corner = 0; corner < 8; ++corner)
        {
            // The bits of the number choose low or high for x, y and z: 5 is binary 101 and means
            // high x, low y, high z. All eight corners have to lie left of the panel's window.
            const glm::vec2 pixel =
                PixelOf(glm::mix(house.low, house.high, glm::vec3(corner & 1, corner >> 1 & 1, corner >> 2)));
            EXPECT_TRUE(Area({0, 0}, {window.ScreenArea().low.x, screen.y}).Contains(pixel))
                << screen.x << " " << corner;
        }

        Tap({screen.x / 2, 20}); // on whatever is there
        EXPECT_FALSE(City().SelectedBuilding());
        EXPECT_TRUE(View().IsActive());
        EXPECT_NEAR(View().GameCamera().size, size, 0.1f);
        EXPECT_LT(glm::distance(PixelOf(House(0).GetObject().Position()), screen * 0.5f), 20)
            << "the house stays in sight";
    }
}

TEST_F(CityCameraTest, WhatWasBoughtAndWhatCanBeBoughtNextLieBesideCountersAndTabs)
{
    for (const int city : {0, 2})
    {
        if (city > 0)
            GoToCity(city);
        const size_t count = City().PurchasableBuildings().size();
        for (size_t next = 1; next <= count; ++next)
        {
            City().SelectBuilding(House(next - 1));
            Run(0.5);
            Service::Get<CityOverviewService>().PurchaseBuilding(House(next - 1));
            Run(2);
            // After the last purchase next equals the count and would be out of range, so the last
            // house is checked once more.
            const size_t shown = std::min(next, count - 1); // the landmark is the last one
            EXPECT_EQ(WhatCovers(shown), "") << "house " << shown << " of city " << city;
        }
    }
}

TEST_F(CityCameraTest, BesideTheNextBusinessHeSeesHisLastOne)
{
    GoToCity(2);
    for (size_t next = 1; next < City().PurchasableBuildings().size(); ++next)
    {
        Service::Get<CityOverviewService>().PurchaseBuilding(House(next - 1));
        ClaimCases();
        // Without cash the view can't move because the next house has become affordable; what is
        // checked is the way back from the panel alone.
        Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 0);
        ASSERT_TRUE(City().SelectBuilding(House(next)));
        Run(1);
        City().ClearSelection();
        Run(2);
        EXPECT_EQ(WhatCovers(next - 1), "") << next << ", after a look at its price";
        EXPECT_EQ(WhatCovers(next), "") << next << ", after a look at its price";
        // After a restart nothing is chosen and no panel closes, so the opening view itself has to
        // show both houses.
        Start();
        RunUntil([&] { return IsInCity(); });
        Run(2);
        EXPECT_EQ(WhatCovers(next - 1), "") << next << ", after a restart";
        EXPECT_EQ(WhatCovers(next), "") << next << ", after a restart";
    }
}

TEST_F(CityCameraTest, TheNextBusinessComesIntoSightWhenHeCanHaveIt)
{
    auto setCash = [](double amount) { Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, amount); };
    auto own = [&](size_t count)
    {
        for (size_t house = 0; house < count; ++house)
            if (!House(house).IsOwned())
                Service::Get<CityOverviewService>().PurchaseBuilding(House(house));
        ClaimCases();
        setCash(0);
        Run(2);
    };
    auto lookAway = [&](size_t next)
    {
        GoNear();
        View().LookAtObject(House(next > 3 ? 0 : 5).GetObject());
        Run(0.5);
        // Were the house in sight already, finding it there later would prove nothing.
        EXPECT_NE(WhatCovers(next), "");
    };
    own(1);
    lookAway(1);
    const glm::vec3 before = View().GetObject().Position();
    Press({900, 130});
    setCash(1e6);
    Run(1);
    EXPECT_LT(glm::distance(View().GetObject().Position(), before), 0.5f) << "not against a finger";
    Release();
    Run(1);
    EXPECT_LT(glm::distance(View().GetObject().Position(), before), 0.5f) << "not between two taps";
    Run(3);
    EXPECT_EQ(WhatCovers(1), "");

    for (const bool isDrag : {false, true})
    {
        setCash(0);
        Run(0.1);
        lookAway(1);
        const glm::vec3 away = View().GetObject().Position();
        setCash(1e6);
        // Waits until the view is really on its way, so that the touch interrupts a flight and
        // doesn't merely come before one.
        RunUntil([&] { return glm::distance(View().GetObject().Position(), away) > 1; });
        Press({900, 130});
        // Two pixels still count as a tap, fifty as a drag. Only the drag leaves the view where it
        // was held.
        MoveTo({isDrag ? 950 : 902, 130}, 10);
        Run(0.2);
        const glm::vec3 held = View().GetObject().Position();
        Release();
        Run(3);
        EXPECT_EQ(glm::distance(View().GetObject().Position(), held) < 0.5f, isDrag)
            << "a tap doesn't end the way there, and a drag does";
    }

    for (const bool isDrag : {false, true})
    {
        setCash(0);
        Run(0.1);
        lookAway(1);
        if (isDrag)
        {
            Press({900, 130});
            MoveTo({950, 130}, 10);
            Run(0.2);
            Release();
        }
        else
            Input::Wheel({900, 130}, -0.5f);
        Run(1);
        // The cash comes a second after the player's own drag or zoom, and even four more seconds
        // must not bring the house into sight.
        setCash(1e6);
        Run(4);
        EXPECT_NE(WhatCovers(1), "") << "he has moved the view himself";
    }

    size_t rivals = 0;
    // Finds the first house that a rival holds. Buying all those before it makes it the next one
    // on offer.
    while (!House(rivals).IsRivalOwned())
        ++rivals;
    own(rivals);
    for (const int wins : {0, 1})
    {
        SaveGameService::SaveData().shootoutWinsTotal = wins;
        ASSERT_TRUE(City().SelectBuilding(House(0)));
        Run(1);
        City().ClearSelection();
        Run(2);
        EXPECT_EQ(WhatCovers(rivals) == "", wins == 0) << "he doesn't know yet that it can be his";
    }
}

TEST_F(CityCameraTest, WhoeverClosesAWindowSeesTheNextOfferBesideTheMissions)
{
    SaveGameService::SaveData().shootoutWinsTotal = 1; // nothing is shown to him for the first time
    GoToCity(1);
    for (size_t house : {0, 1})
        Service::Get<CityOverviewService>().PurchaseBuilding(House(house));
    ClaimCases();
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 0);
    auto closeWindowOf = [&](size_t house)
    {
        ASSERT_TRUE(City().SelectBuilding(House(house)));
        Run(1);
        City().ClearSelection();
        Run(2);
    };
    closeWindowOf(1);
    EXPECT_EQ(WhatCovers(2), "");
    EXPECT_EQ(WhatCovers(1), "") << "the house that he comes from stays in sight, too";
    // House 0 and house 2 don't fit into one picture, so the view stays with the house whose
    // window was closed: (640, 360) is the middle of the screen.
    closeWindowOf(0);
    EXPECT_EQ(WhatCovers(2), "the edge");
    EXPECT_LT(glm::distance(PixelOf(House(0).GetObject().Position()), {640, 360}), 1) << "it is too far away";
}

TEST_F(CityCameraTest, APlayerCanDragEveryBadgeIntoSight)
{
    for (const int city : {2, 6})
    {
        GoToCity(city);
        for (const glm::vec2 screen : {glm::vec2(1280, 720), glm::vec2(960, 720), glm::vec2(1680, 720)})
            for (const float zoom : {9, -9})
            {
                Screen::SetSize(screen);
                Input::Wheel({20, 20}, zoom);
                Run(2);
                for (const size_t house : {size_t(0), City().PurchasableBuildings().size() - 1})
                {
                    View().LookAtObject(House(house).GetObject());
                    Run(0.1);
                    const glm::vec2 roof = PixelOf(House(house).GetObject().FindChild("Roof")->Position());
                    const glm::vec2 from(screen.x * 0.6f, screen.y * 0.5f);
                    Press(from);
                    // Drags by 70 percent of the way from the roof to the point at 60 percent of
                    // width and height. At 1280 by 720 that point is (768, 432), so a roof at
                    // (640, 300) gives a drag of about (90, 92) pixels.
                    MoveTo(from + (screen * glm::vec2(0.6f, 0.6f) - roof) * 0.7f, 10);
                    Run(0.3);
                    Release();
                    Run(1.5);
                    EXPECT_EQ(WhatCovers(house), "") << "house " << house << " of city " << city << ", " << screen.x
                                                     << " wide, zoom " << View().GameCamera().size;
                }
            }
    }
}

TEST_F(CityCameraTest, OnlyATapChoosesAHouse)
{
    Press(DoorOf(0));
    // Six pixels in a single step are already too many for a tap.
    MoveTo(DoorOf(0) + glm::vec2(6, 0), 1);
    Release();
    EXPECT_FALSE(City().SelectedBuilding()) << "that was a drag";

    Service::Get<CityOverviewService>().PurchaseBuilding(House(0));
    ClaimCases();
    Run(4.5);
    ASSERT_GT(House(0).Payout(), 0);
    // The badge lies over the city, so its tap must collect the payout without reaching the house
    // behind it.
    Pointer::Tap(Widget(0).GetObject());
    Run(0.2);
    EXPECT_EQ(House(0).Payout(), 0);
    EXPECT_FALSE(City().SelectedBuilding()) << "the widget took that tap";

    ASSERT_TRUE(City().SelectBuilding(House(0)));
    EXPECT_EQ(City().GetNextAvailableBuildingFromCurrent(1), &House(1));
    // Backwards from the first house the search goes round to the end and passes over those not on
    // offer, until it arrives at house 1 from the other side.
    EXPECT_EQ(City().GetNextAvailableBuildingFromCurrent(-1), &House(1)) << "past those whose turn has not come";
    const SceneObject& panel =
        Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::CityOverview_BuildingSelect).GetObject();
    Run(1);
    Pointer::Tap(*panel.FindChild("Window/Content/Trade/Next"));
    Run(1);
    EXPECT_EQ(City().SelectedBuilding(), &House(1));
    EXPECT_FALSE(House(0).IsSelected());
    EXPECT_EQ(StatePath(), "CityOverview.SelectBuilding");
    EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::CityOverview_BuildingSelect));
    City().ClearSelection();
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(CityCameraTest, ItShakesAndComesToRestWhereItWas)
{
    ASSERT_TRUE(City().SelectBuilding(House(0)));
    Run(2);
    const SceneObject& eye = View().GameCamera().GetObject();
    const glm::vec3 before = eye.Local().position;
    EventManager::Fire(CameraController::Event_RequestCameraShake{0.25f, 1}, &House(0));
    Run(0.1);
    // The second shake starts while the first still displaces the camera. Taking that position as
    // the place of rest would leave the camera shifted afterwards.
    EventManager::Fire(CameraController::Event_RequestCameraShake{0.5f, 1}, &House(0));
    Run(0.1);
    EXPECT_NE(eye.Local().position, before);
    Run(1);
    EXPECT_LT(glm::distance(eye.Local().position, before), 0.01f);
}

TEST_F(CityCameraTest, TheFlightIntoACityEndsWhateverHappens)
{
    auto enterSecondCity = [&]
    {
        // With its saved data gone the city counts as new, and entering it starts the flight.
        SaveGameService::SaveData().CityData.Data.clear();
        Service::Get<CityOverviewService>().SetCity(1);
        RunUntil([&] { return CitySceneState::IsCityTransitionInProgress; });
    };
    auto expectFreedom = [&]
    {
        RunUntil([&] { return IsInCity(); });
        Run(0.1);
        EXPECT_TRUE(View().IsActive());
        EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().IsHUDActive(HUDElements::Currency));
        EXPECT_TRUE(Widget(0).GetObject().IsActiveInTree());
    };
    Screen::SetSize({1680, 720}); // where the badge of the first house needs more room above it
    enterSecondCity();
    // A tap during the flight must neither choose a house nor cut the flight short: more than
    // three seconds later it is still going on.
    Tap({640, 360});
    EXPECT_FALSE(City().SelectedBuilding());
    Run(1);
    EXPECT_TRUE(CitySceneState::IsCityTransitionInProgress);
    expectFreedom();
    EXPECT_NEAR(View().GameCamera().size, 48, 1) << "the flight ends where the player goes on";
    Run(2);
    const glm::vec2 firstDoor = DoorOf(0);
    // The house is visible already, so this request must not move the view at all.
    View().BringIntoSight({&House(0).GetObject()});
    Run(2);
    EXPECT_LT(glm::distance(DoorOf(0), firstDoor), 1) << "the first business was in sight already";
    // Checked here because the part below causes an error on purpose.
    EXPECT_EQ(log.Errors(), "");

    auto& broken = World::Current().NewObject("Broken").Add<CameraController>(); // has nothing to fly with
    // Even without anything to animate, the transition has to begin, end by itself and give input,
    // HUD and badges back; otherwise the player would be locked out of the city.
    broken.CameraTransition_CityEnter(AnimationController::Get("camera_flight"));
    EXPECT_TRUE(CitySceneState::IsCityTransitionInProgress);
    expectFreedom();
    EXPECT_TRUE(log.Has(Severity::Error, "The way into the city ended early"));
}
