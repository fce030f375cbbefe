/*
 * Plays taps, drags, pinches and wheel turns into a running world and checks where the camera
 * comes to rest. The hand helpers give a gesture to Input and then run the world for a moment, so
 * that it has been dealt with before the next step. On the way they note in held the ground point
 * under the hand, and the tests project such points back to pixels to see whether they are still
 * where the hand put them. ExpectHandToDecide is the scenario that city and mansion share, and the
 * other tests build their own from the same helpers.
 */
#include "engine/scene/box_collider.h"
#include "engine/ui/pointer.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/mansion/house/mansion_art.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/ui/panels/doorman.h"
#include "tests/mansion/mansion_test.h"

// What the game shows him, in the city and in the mansion, and what his hand makes of it.
class ViewTest : public MansionTest
{
protected:
    // The pixel positions in the tests are counted for 1280 by 720. A new fixture is built for
    // each test, so a size that another test has set doesn't carry over.
    ViewTest() { Screen::SetSize(usual); }

    // Looked up anew at each call and dereferenced unchecked, so a CameraController must be in the
    // current world by then.
    static CameraController& View() { return *World::Current().Find<CameraController>(); }
    static glm::vec3 Middle() { return View().GetObject().Position(); }
    // The result is dereferenced at once: the ray through this pixel has to meet the ground.
    static glm::vec3 GroundAt(glm::vec2 pixel) { return *View().GameCamera().ScreenToRay(pixel).IntersectGround(); }
    static glm::vec2 PixelOf(glm::vec3 point) { return *View().GameCamera().WorldToScreen(point); }
    // Counted in pixels and not in units of the world, so that one limit means the same at every
    // zoom.
    static float PixelsAside(glm::vec3 point, glm::vec2 pixel) { return glm::distance(PixelOf(point), pixel); }

    // Nearest to the middle where a tap meets this room or business; null: nothing at all.
    static glm::vec2 PixelOn(const SceneObject* building)
    {
        // Stands for "none found" as well. The grid below begins at 20, so no candidate equals it,
        // and each one is nearer to the middle: the corner (20, 20) is about 707 pixels away, (0,
        // 0) about 734.
        glm::vec2 nearest(0);
        auto isThere = [&](glm::vec2 pixel)
        {
            const auto hit = Raycast(View().GameCamera().ScreenToRay(pixel), Layers::Mask("Building"));
            const SceneObject* met = hit ? hit->object.Get() : nullptr;
            // The collider that was hit may belong to a part of the building, so climb until the
            // building itself or the root is reached.
            while (met && met != building)
                met = met->Parent();
            // With null for building, the climb past the root ends at null too, after hitting any
            // building at all. Only !hit tells that from a ray that met nothing. Pixels where
            // Pointer finds something are left out in both cases.
            return met == building && (building || !hit) && Pointer::Raycast(pixel).empty();
        };
        // Steps of 20 pixels, so a building that shows less than that may be missed. The distance
        // is compared first, which spares the rays for pixels that couldn't win anyway.
        for (float y = 20; y < usual.y; y += 20)
            for (float x = 20; x < usual.x; x += 20)
                if (glm::distance({x, y}, usual * 0.5f) < glm::distance(nearest, usual * 0.5f) && isThere({x, y}))
                    nearest = {x, y};
        // An ASSERT can't stand in a function that returns a value, so the caller goes on with (0,
        // 0) after this failure.
        EXPECT_NE(nearest, glm::vec2(0)) << "It is nowhere";
        return nearest;
    }

    void Press(int finger, glm::vec2 pixel)
    {
        // Compared with the count before, not with zero, because another finger may be down
        // already.
        const size_t before = Input::Touches().size();
        Input::TouchDown(finger, pixel);
        RunUntil([&] { return Input::Touches().size() > before; });
        held = GroundAt(pixel);
    }
    void Wheel(glm::vec2 pixel, float steps)
    {
        // Taken before the wheel turns, since the zoom changes what lies under the pixel. Press
        // can take it afterwards.
        held = GroundAt(pixel);
        Input::Wheel(pixel, steps);
        Run(0.02);
    }
    void Lift(int finger)
    {
        Input::TouchUp(finger);
        Run(0.03);
    }
    void Tap(glm::vec2 pixel)
    {
        Press(0, pixel);
        Lift(0);
    }
    // Goes the way in ten equal moves, so (150, -60) becomes ten of (15, -6). Then the finger lies
    // still for the rest before it lifts; with a rest of 0 it lifts right after its last move.
    void Drag(glm::vec2 from, glm::vec2 way, double rest = 0.3)
    {
        Press(0, from);
        for (int i = 1; i <= 10; ++i)
        {
            Input::TouchMove(0, from + way * (float(i) / 10));
            Run(0.01);
        }
        Run(rest);
        Lift(0);
    }
    // One finger comes after the other and leaves before it, which moves meanwhile.
    void Pinch(glm::vec2 middle, float from, float to)
    {
        // from and to are the distance of each finger from the middle, not between the two: 100 to
        // 150 spreads them from 200 to 300 pixels apart.
        const glm::vec2 left(-1, 0), right(1, 0);
        Press(1, middle + right * from);
        Press(2, middle + left * from);
        // Each Press has set this to the ground under its own finger. What should stay in place is
        // the ground between them.
        held = GroundAt(middle);
        for (int i = 1; i <= 10; ++i)
        {
            const float reach = std::lerp(from, to, float(i) / 10);
            Input::TouchMove(2, middle + left * reach);
            Input::TouchMove(1, middle + right * reach);
            Run(0.01);
        }
        Run(0.5);
        Lift(1);
        // The finger that is left moves by (2, 2), about 2.8 pixels. The tests that look at held
        // after a pinch allow 4, so this may shift the view a little but must not make it jump.
        Input::TouchMove(2, middle + left * to + glm::vec2(2, 2));
        Run(0.03);
        Lift(2);
    }

    // Opens something and closes it, and does something by hand on the way back.
    void ExpectHandToDecide(const std::string& what, const std::function<void()>& open,
                            const std::function<void()>& close)
    {
        // ends says whether the gesture stops the way back, drags by how many pixels it should
        // have taken the ground along.
        struct Hand
        {
            const char* name;
            std::function<void(glm::vec2)> move;
            bool ends = true;
            glm::vec2 drags{0};
        };
        const glm::vec2 far(150, -60);
        // The first four must leave the way back alone, even the long press that wanders 4 pixels
        // within its second. The others take the camera over, and it has to stay where they left
        // it.
        const std::vector<Hand> hands{
            {"nothing", [](glm::vec2) {}, false},
            {"a tap", [&](glm::vec2 at) { Tap(at); }, false},
            {"a double click", [&](glm::vec2 at) { Tap(at), Tap(at); }, false},
            {"a long press that trembles", [&](glm::vec2 at) { Drag(at, glm::vec2(4, 0), 1); }, false},
            {"the wheel, in", [&](glm::vec2 at) { Wheel(at, 1); }},
            {"the wheel, out", [&](glm::vec2 at) { Wheel(at, -1); }},
            {"two fingers", [&](glm::vec2 at) { Pinch(at, 100, 150); }},
            {"a drag", [&](glm::vec2 at) { Drag(at, far); }, true, far},
        };
        for (const Hand& hand : hands)
        {
            SCOPED_TRACE(what + ", " + hand.name);
            // Gives every gesture the same start: all the way out, then in by two notches, with
            // time to settle after each.
            Input::Wheel(usual * 0.5f, -9);
            Run(2);
            Input::Wheel(usual * 0.5f, 2);
            Run(2);
            // Returns right after close(), while the camera is still under way, so that the caller
            // can step in.
            auto visit = [&]
            {
                open();
                Run(2);
                close();
            };
            // The first visit is left undisturbed and shows where the way back ends by itself. The
            // second is the one that the hand interrupts.
            visit();
            Run(3);
            const glm::vec3 arrival = Middle();
            visit();
            Run(0.15);
            // Without this the gesture might come after the arrival, and the checks below would
            // prove nothing about an interruption.
            EXPECT_GT(PixelsAside(arrival, usual * 0.5f), 10) << "he is still on the way";
            // On neither a building nor anything the pointer finds, so that a tap here doesn't
            // open something new.
            const glm::vec2 at = PixelOn(nullptr);
            hand.move(at);
            Run(3);
            if (!hand.ends)
            {
                EXPECT_LT(PixelsAside(arrival, usual * 0.5f), 2);
                continue;
            }
            // The ground that was under the hand must still be there, or, after the drag, (150,
            // -60) further on.
            EXPECT_LT(PixelsAside(held, at + hand.drags), 4);
            const glm::vec3 middle = Middle();
            // A change of the window's shape must keep the same point in the middle. usual comes
            // last, so the next gesture finds the screen as it was.
            for (const glm::vec2 shape : {glm::vec2(720, 1280), usual})
            {
                Screen::SetSize(shape);
                Run(1);
                EXPECT_LT(PixelsAside(middle, shape * 0.5f), 2) << shape.x;
            }
        }
    }

    // All the way out, and in again by a notch.
    void LookFromAfar()
    {
        Input::Wheel(usual * 0.5f, -9);
        Run(2);
        Input::Wheel(usual * 0.5f, 1);
        Run(2);
    }
    // Of what he can buy next
    static glm::vec2 NextBadge()
    {
        const CityBuilding* next = CityOverviewService::CityScene()->GetNextBuilding();
        // Badges are matched by the address of their building, so only the one for exactly this
        // building counts.
        for (const UICityOverviewIncomeGenerator* badge : World::Current().FindAll<UICityOverviewIncomeGenerator>())
            if (&badge->Building() == next)
                return badge->GetObject().FindChild("Unlockable/Disc")->Need<Rect>().ScreenArea().Middle();
        ADD_FAILURE() << "no badge";
        return {};
    }

    static constexpr glm::vec2 usual{1280, 720};
    glm::vec3 held{0}; // the ground where his hand came down
};

TEST_F(ViewTest, InTheCityTheHandHasTheLastWord)
{
    CityOverviewScene& city = *CityOverviewService::CityScene();
    CityBuilding_Block& corner = *city.PurchasableBuildings().front();
    CityBuilding_Block& middle = *city.PurchasableBuildings()[city.PurchasableBuildings().size() / 2];
    // Buys until middle is the next on offer and stops before buying it, so the loop ends only if
    // GetNextBuilding() gets there.
    while (city.GetNextBuilding() != &middle)
        Service::Get<CityOverviewService>().PurchaseBuilding(*city.GetNextBuilding());
    ClaimCases();
    for (CityBuilding_Block* business : {&corner, &middle})
        ExpectHandToDecide(
            business->GetObject().name, [&] { ASSERT_TRUE(city.SelectBuilding(*business)); },
            [&] { city.ClearSelection(); });
}

TEST_F(ViewTest, TheWheelZoomsAsFarAsItIsTurnedAboutThePointer)
{
    // Away from the middle of the screen, so that a zoom about the middle would show as a shift of
    // the ground under the pointer.
    const glm::vec2 at(700, 300);
    for (const bool isMansion : {false, true})
    {
        SCOPED_TRACE(isMansion ? "the mansion" : "the city");
        if (isMansion)
            Enter();
        Run(1);
        // Taken before any input and used as the outer limit: the notch outwards that follows must
        // change nothing.
        const float farthest = View().GameCamera().size;
        Input::Wheel(at, -1);
        Run(1);
        EXPECT_EQ(View().GameCamera().size, farthest);
        EXPECT_FALSE(View().WasMoved()) << "nothing has changed";

        std::vector<float> sizes;
        // Both rounds turn the wheel by 1.5 in all, once in one piece and once in sixty of 0.025,
        // and have to end at the same size.
        for (const int steps : {1, 60}) // a notch, or a finger on a touchpad
        {
            LookFromAfar();
            const glm::vec3 below = GroundAt(at);
            for (int i = 0; i < steps; ++i)
                Wheel(at, 1.5f / float(steps));
            // Asked before the zoom has had time to settle: the ground has to stay under the
            // pointer all along, not just at the end.
            EXPECT_LT(PixelsAside(below, at), 3) << "on its way";
            Run(2);
            EXPECT_LT(PixelsAside(below, at), 3);
            sizes.push_back(View().GameCamera().size);
        }
        EXPECT_NEAR(sizes[0], sizes[1], farthest * 0.001f);
        // Makes sure that there was a zoom at all; two sizes that never changed would agree as
        // well.
        EXPECT_LT(sizes[0], farthest * 0.8f);
        EXPECT_TRUE(View().WasMoved());
    }
}

TEST_F(ViewTest, HeDragsTheWorldByWhateverBelongsToIt)
{
    Service::Get<CityOverviewService>().PurchaseBuilding(*CityOverviewService::CityScene()->GetNextBuilding());
    ClaimCases();
    Run(2);
    const SceneObject& hud = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::HUD).GetObject();
    auto middleOf = [&](const char* part) { return hud.FindChild(part)->Need<Rect>().ScreenArea().Middle(); };
    // place is a function because it is asked anew in each round, once the view has been reset. A
    // badge or free ground may be at another pixel by then.
    struct Start
    {
        const char* name;
        std::function<glm::vec2()> place;
        bool moves;
    };
    const Start starts[] = {
        {"the ground", [] { return PixelOn(nullptr); }, true},
        {"a badge", [] { return NextBadge(); }, true},
        {"a counter", [&] { return middleOf("Currencies"); }, false},
        {"a tab", [&] { return middleOf("Navigation"); }, false},
        {"the button that collects all",
         [] { return World::Current().FindObject("CollectAll")->Need<Rect>().ScreenArea().Middle(); }, false},
    };
    const glm::vec2 way(-150, 120);
    for (const Start& start : starts)
        for (const int frames : {1, 8})
        {
            SCOPED_TRACE(std::string(start.name) + ", " + std::to_string(frames));
            LookFromAfar();
            const glm::vec2 from = start.place();
            const glm::vec3 ground = GroundAt(from), middle = Middle();
            Input::TouchDown(0, from);
            for (int i = 1; i <= frames; ++i)
            {
                Input::TouchMove(0, from + way * (float(i) / float(frames)));
                Run(0.01);
            }
            Run(0.5);
            // Where the drag counts, the ground from under the finger has followed it. Elsewhere
            // the view has stayed, so the old middle is still in the middle.
            EXPECT_LT(start.moves ? PixelsAside(ground, from + way) : PixelsAside(middle, usual * 0.5f), 1);
            Lift(0);
            Run(1);
            EXPECT_FALSE(Doorman::IsAnythingOpen()) << "that was no tap";
        }
}

TEST_F(ViewTest, BesideTheWheelAndARestingThumbATapCounts)
{
    CityOverviewScene& city = *CityOverviewService::CityScene();
    const glm::vec2 ground(900, 160), far(150, 60);
    // Finger 1 taps with a tremble of 4 pixels, while finger 0 may be lying on the screen. Lifting
    // finger 0 and clearing the selection afterwards gives the next case a fresh start.
    auto expectTap = [&](const char* when)
    {
        const glm::vec2 badge = NextBadge();
        Press(1, badge);
        Input::TouchMove(1, badge + glm::vec2(4, 0));
        Run(0.05);
        Lift(1);
        EXPECT_TRUE(city.SelectedBuilding()) << when;
        Input::TouchUp(0);
        Run(1);
        city.ClearSelection();
        Run(2);
    };
    Run(1);
    Input::Wheel(usual * 0.5f, 1);
    // Only 0.02 seconds, so that the tap comes while the zoom is still going on.
    Run(0.02);
    expectTap("while the wheel turns");
    Press(0, ground);
    expectTap("beside a thumb");
    // expectTap has lifted the thumb, so it has to come down again before it can drag.
    Press(0, ground);
    Input::TouchMove(0, ground + far);
    Run(0.3);
    expectTap("beside a thumb that has dragged");
}

TEST_F(ViewTest, AfterAVictoryTheHandHasTheLastWord)
{
    CityOverviewScene& city = *CityOverviewService::CityScene();
    CityBuilding_Block& won = *city.GetNextBuilding();
    Service::Get<CityOverviewService>().PurchaseBuilding(won);
    ClaimCases();
    Run(1);
    city.ShowBlockWon(won);
    // The building is opened 1.5 seconds after ShowBlockWon and closed half a second later, and
    // the drag follows after another 0.1. None of the three may move the camera once the hand has
    // let go, which the five seconds at the end give them time to do.
    Run(1.5);
    ASSERT_TRUE(city.SelectBuilding(won));
    Run(0.5);
    city.ClearSelection();
    Run(0.1);
    Drag(PixelOn(nullptr), {150, -60});
    const glm::vec3 chosen = Middle();
    Run(5);
    EXPECT_LT(PixelsAside(chosen, usual * 0.5f), 2);
}

TEST_F(ViewTest, ABadgeIsGroundForTwoFingersThatMove)
{
    Run(1);
    const SceneObject& badge = *World::Current().Find<UICityOverviewIncomeGenerator>()->Offer();
    // 50 pixels left of the badge, so that the right finger of the pinch, 50 from the middle,
    // comes down right on it.
    const glm::vec2 middle = badge.Need<Rect>().ScreenArea().Middle() - glm::vec2(50, 0);
    Pinch(middle, 50, 75);
    Run(2);
    EXPECT_LT(PixelsAside(held, middle), 4);
    EXPECT_FALSE(CityOverviewService::CityScene()->SelectedBuilding()) << "none has tapped it";
    // Now each finger moves by only 2 pixels, which is still a tap, and the one on the badge
    // selects the building.
    Pinch(middle, 50, 52);
    EXPECT_TRUE(CityOverviewService::CityScene()->SelectedBuilding()) << "two thumbs tap";
}

TEST_F(ViewTest, InTheMansionTheHandHasTheLastWord)
{
    using enum MansionRoomType;
    for (MansionRoomType room : {Armory, Garage, Library})
        Mansion().UnlockRoom(Room(room));
    Enter();
    Run(0.5);
    for (MansionRoomType room : {Armory, Garage, Library})
        ExpectHandToDecide(
            Room(room).name, [&] { House().SelectRoom(room); }, [&] { House().ClearSelection(); });
}

TEST_F(ViewTest, AllTheWayOutHeSeesTheWholeMansion)
{
    Mansion().UnlockRoom(Room(MansionRoomType::Armory));
    Enter();
    Run(0.5);
    // The view soon after entering is taken for the one that shows everything. Each way out has to
    // lead back to this point.
    const glm::vec3 whole = Middle();
    const glm::vec2 aside(400, 250);
    auto expectWhole = [&](const char* way, const std::function<void()>& goOut)
    {
        Input::Wheel(aside, 3);
        Run(2);
        Drag({700, 300}, {200, 100});
        Run(1);
        // The view must have left first, or coming back would prove nothing.
        EXPECT_GT(glm::distance(Middle(), whole), 1);
        goOut();
        Run(3);
        EXPECT_LT(glm::distance(Middle(), whole), 0.05f) << way;
    };
    expectWhole("by the wheel", [&] { Input::Wheel(aside, -9); });
    // The fingers close from 600 pixels apart to 20, far more than it takes to go all the way out.
    expectWhole("by two fingers", [&] { Pinch(aside, 300, 10); });
    expectWhole("after a room",
                [&]
                {
                    Input::Wheel(aside, -9);
                    // The room opens while the view is still on its way out. After it closes, the
                    // camera must go on to where the wheel was leading, not back to the place it
                    // was passing.
                    Run(0.2);
                    House().SelectRoom(MansionRoomType::Armory);
                    Run(2);
                    House().ClearSelection();
                });
}

// Whatever happens while it gives.
TEST_F(ViewTest, TheMansionNeverRestsBeyondItsEdge)
{
    Mansion().UnlockRoom(Room(MansionRoomType::Armory));
    Enter();
    Run(0.5);
    auto pull = [&](const std::function<void()>& happens)
    {
        LookFromAfar();
        // Ends at x = 1200, still on the screen. Without a rest, what happens next comes right
        // after the finger has lifted, before the view has had its three seconds to settle.
        Drag({300, 300}, {900, 0}, 0);
        happens();
        Run(3);
        return Middle();
    };
    // Nothing happens in this round, so it shows where the view settles by itself, as the measure
    // for the others.
    const glm::vec3 edge = pull([] {});
    const glm::vec3 afterWindow = pull(
        [&]
        {
            // One pixel more for a moment is enough to count as another size, and then the old one
            // is back.
            Screen::SetSize(usual + glm::vec2(0, 1));
            Run(0.02);
            Screen::SetSize(usual);
        });
    EXPECT_LT(glm::distance(afterWindow, edge), 0.2f) << "the window has changed";

    // Out and in again, with the fingers far to the side meanwhile
    const glm::vec2 from(300, 300), far(1100, 300);
    Input::Wheel(usual * 0.5f, -9);
    Run(2);
    auto moveTo = [&](glm::vec2 middle, float reach)
    {
        for (int finger = 0; finger < 2; ++finger)
            Input::TouchMove(finger, middle + glm::vec2(finger ? reach : -reach, 0));
        Run(0.3);
    };
    Press(0, from - glm::vec2(150, 0));
    Press(1, from + glm::vec2(150, 0));
    // The fingers close from 300 pixels apart to 200, move 800 to the right and open to 300 again.
    // The right one ends at x = 1250, still on the screen.
    moveTo(from, 100);
    moveTo(far, 100);
    moveTo(far, 150);
    Lift(0);
    Lift(1);
    Run(3);
    EXPECT_LT(glm::distance(Middle(), edge), 1) << "two fingers have been there";

    // The wheel leads beyond it, and back inside as soon as he turns it back.
    auto turnBack = [&](const std::function<void()>& happens)
    {
        Input::Wheel(usual * 0.5f, -9);
        Run(2);
        // Zooms in about a point close to the left border, which draws the view to that side. The
        // notch back is then turned at the middle of the screen.
        Wheel({20, 360}, 4);
        Run(2);
        happens();
        Run(3);
        Wheel(usual * 0.5f, -1);
        Run(3);
        return Middle();
    };
    const glm::vec3 inside = turnBack([] {});
    const glm::vec3 afterRoom = turnBack(
        [&]
        {
            House().SelectRoom(MansionRoomType::Armory);
            Run(2);
            House().ClearSelection();
        });
    EXPECT_LT(glm::distance(afterRoom, inside), 0.2f) << "he has been in a room";
    const glm::vec3 inOtherWindow = turnBack(
        [&]
        {
            Screen::SetSize(usual + glm::vec2(0, 1));
            Run(0.02);
            Screen::SetSize(usual);
        });
    EXPECT_LT(glm::distance(inOtherWindow, inside), 0.2f) << "the window has changed";
}

TEST_F(ViewTest, FromRoomsHeComesBackToWhereHeWas)
{
    for (MansionRoomType room : {MansionRoomType::Armory, MansionRoomType::Garage})
        Mansion().UnlockRoom(Room(room));
    Enter();
    Run(0.5);
    // Opens the room by a tap where it is visible now. It then waits for the panels only, not for
    // the camera, so the second room may be tapped while the view is still returning from the
    // first.
    auto visit = [&](MansionRoomType room)
    {
        Tap(PixelOn(&World::Current().Find<MansionArt>()->Room(room).GetObject()));
        EXPECT_TRUE(House().SelectedRoom()) << int(room);
        Run(2);
        House().ClearSelection();
        RunUntil([] { return !Service::Get<DunmarrowUIPanelService>().PanelsAnimating(); });
    };
    const glm::vec2 from(400, 300);
    for (const float way : {60, 800}) // that leads beyond the edge, which gives
    {
        std::vector<glm::vec3> places;
        // The first round visits no room and gives the place to expect. The second makes the same
        // drag, visits two rooms and has to end there too.
        for (const bool visitsRooms : {false, true})
        {
            LookFromAfar();
            Drag(from, {way, 0});
            if (visitsRooms)
            {
                visit(MansionRoomType::Armory);
                visit(MansionRoomType::Garage);
            }
            Run(3);
            places.push_back(Middle());
        }
        EXPECT_LT(glm::distance(places[0], places[1]), 0.05f) << way;
    }
}
