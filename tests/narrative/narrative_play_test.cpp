/*
 * Plays short stories in the running game and checks what touch and keys do before, during and
 * after them. The fixture waits until the city stands and then records the reason of each exit. A
 * test fires a story with Tell, looks at what a pixel would hit and whether the camera follows a
 * drag, and compares the recorded reasons. The checks build on one another within a test, since
 * the list of exits and the state of the keys carry on from step to step.
 */
#include "tests/program/game_test.h"

#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/tutorial/panels/pnl_darkenator.h"
#include "game/ui/texts/ui_loc_label_base.h"

class NarrativePlayTest : public GameTest
{
protected:
    NarrativePlayTest()
    {
        RunUntil([&] { return IsInCity(); });
        Run(2);
        // Reasons are kept in order, so comparing the whole list also catches an exit that came
        // twice or that nobody asked for.
        EventManager::Listen<NarrativeEvents::NarrativeSceneExited>([this](const auto& exited)
                                                                    { exits.push_back(exited.exitReason); });
    }

    // The half second gives the panel time to open, so callers can look at the result at once. A
    // check of the very first moment has to fire the event itself.
    void Tell(const Ref<NarrativeGraph>& graph, const Ref<Object>& owner = nullptr)
    {
        EventManager::Fire(NarrativeEvents::RequestNarrative{graph, owner}, graph);
        Run(0.5);
    }

    // What a finger would touch there.
    static Ref<SceneObject> Touched(glm::vec2 pixel)
    {
        // Only the first hit counts. Where nothing is hit the result is null, which callers can
        // compare like any other object.
        const std::vector<Pointer::Hit> hits = Pointer::Raycast(pixel);
        return hits.empty() ? nullptr : hits.front().object;
    }

    // Whether the city follows a finger on its way over the screen.
    bool FollowsADrag()
    {
        const SceneObject& rig = CityOverviewService::CityScene()->CityCamera().GetObject();
        // A copy, because the rig moves on during the drag.
        const glm::vec3 before = rig.Position();
        Input::TouchDown(Input::mouse, {1000, 700});
        // The finger goes from 1000 to 1200 in ten steps of 20 pixels, with frames in between, so
        // the camera sees a path and not one jump.
        for (int step = 1; step <= 10; ++step)
        {
            Run(0.01);
            Input::TouchMove(Input::mouse, {1000 + 20 * step, 700});
        }
        Input::TouchUp(Input::mouse);
        Run(0.5);
        // The distance has to exceed 1, so a slight drift of the camera isn't taken for following.
        return glm::distance(before, rig.Position()) > 1;
    }

    std::vector<NarrativeEvents::ExitReason> exits;
};

// He taps on, on the box or anywhere else, and has his city back.
TEST_F(NarrativePlayTest, AStoryGoesOnWithATap)
{
    using enum NarrativeEvents::ExitReason;
    const glm::vec2 high{960, 800};
    // What lies here without a story is the measure for later: something else must cover it while
    // the story is told, and it must be back afterwards.
    const Ref<SceneObject> ofCity = Touched(high);

    const char* lines = R"(["Tutorial_Cafe", "Tutorial_Counter", "Tutorial_Roses"])";
    Tell(NarrativeGraph::Read(Json::Parse(lines), "story"));
    UIPanel& panel = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::Narrative);
    ASSERT_TRUE(panel.IsOpen());
    EXPECT_NE(Touched(high), ofCity);
    EXPECT_FALSE(FollowsADrag());
    // Three lines need three steps, each made in another way: a tap on the box, a tap far from it,
    // and a key. The third one closes the panel.
    Pointer::Tap(panel.GetObject().FindInChildren<NarrativeDialogueBox>()->GetObject());
    Run(0.5);
    Pointer::Tap(high);
    Run(0.5);
    EXPECT_TRUE(panel.IsOpen()) << "there is a third line";
    Input::KeyDown("Return");
    Run(0.5);
    EXPECT_FALSE(panel.IsOpen());
    EXPECT_EQ(Touched(high), ofCity);
    EXPECT_TRUE(FollowsADrag());
    EXPECT_EQ(exits, std::vector{DialogueFinished});

    Tell(NarrativeGraph::OfLine("Tutorial_Cafe"));
    Input::KeyDown("Escape");
    Run(0.5);
    EXPECT_FALSE(panel.IsOpen());
    // The extra parentheses keep the macro from splitting its arguments at the comma inside the
    // braces.
    EXPECT_EQ(exits, (std::vector{DialogueFinished, UserExit}));
}

// He needn't tap through all of it, and never meets what comes to light behind the cross.
TEST_F(NarrativePlayTest, ACrossLeavesAStory)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    const SceneObject& cross = *panels.GetPanel(UIPanelIds::Narrative).GetObject().FindChild("Leave");
    const SceneObject& menu = *panels.GetPanel(UIPanelIds::HUD).GetObject().FindChild("Menu");
    // All clicks go to the middle of the HUD's menu button, where the cross lies while a story is
    // open.
    const glm::vec2 place = menu.Need<Rect>().ScreenArea().Middle();
    const Ref<NarrativeGraph> graph =
        NarrativeGraph::Read(Json::Parse(R"(["Tutorial_Cafe", "Tutorial_Roses"])"), "story");
    auto click = [&]
    {
        Input::TouchDown(Input::mouse, place);
        Run(0.05);
        Input::TouchUp(Input::mouse);
        Run(0.1);
    };

    Tell(graph);
    EXPECT_TRUE(Touched(place)->IsDescendantOf(cross)) << "it lies above what takes all taps";
    click();
    EXPECT_EQ(exits, std::vector{NarrativeEvents::ExitReason::UserExit});
    // This press comes 0.15 seconds after the first one, when the cross is gone and the menu lies
    // under the finger. It must open nothing, while the same click a second later does.
    click();
    Run(1);
    EXPECT_FALSE(panels.PanelIsActive(UIPanelIds::Account_Settings)) << "a double click";
    click();
    Run(1);
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::Account_Settings));
    Input::KeyDown("Escape");
    Input::KeyUp("Escape");
    Run(1);

    const Ref<NarrativeGraph> lesson = NarrativeGraph::OfLine("Tutorial_Cafe");
    // Fired without Tell, so that no frame runs between the event and the check.
    EventManager::Fire(NarrativeEvents::RequestNarrative{lesson, nullptr}, lesson);
    EXPECT_FALSE(cross.IsActive()) << "not for a moment";

    // Of the two lines one is left after a single Return: the player is still held, but the cross
    // has gone.
    Tell(graph, New<NarrativeGraph>());
    Run(1);
    Input::KeyDown("Return"); // goes on, and doesn't leave
    Run(0.5);
    EXPECT_TRUE(NarrativeController::Instance()->HoldsPlayer());
    EXPECT_FALSE(cross.IsActive()) << "there is nothing left to miss";
    Input::KeyUp("Return");
    NarrativeController::Instance()->SetDialogueScene(graph, New<NarrativeGraph>(), {});
    Run(0.5);
    EXPECT_FALSE(cross.IsActive()) << "he may not leave this one";
}

// Tell wants an Object as owner. Being an ILessons besides is all that sets this one apart from
// the owners above.
struct Teacher : Object, ILessons
{
};

// While the line of an arrow stands, every finger and key works as without it.
TEST_F(NarrativePlayTest, ALessonsLineKeepsNothing)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& arrow = panels.GetPanel<PNL_Darkenator>(UIPanelIds::Darkenator);
    UIPanel& panel = panels.GetPanel(UIPanelIds::Narrative);
    SceneObject& place = *panels.GetPanel(UIPanelIds::HUD).GetObject().FindChild("Place");
    const Ref<Teacher> teacher = New<Teacher>();
    // The arrow points first at one place and then at its neighbour, and the box has to change
    // sides: its middle lies above 540 just when the arrow is below.
    for (const bool isArrowBelow : {false, true})
    {
        PNL_Darkenator::SetDarkenatorTargets({isArrowBelow ? place.Parent()->FindChild("Navigation") : &place},
                                             EPointerPosition::Top);
        arrow.EnableMultiple(EDarkenatorType::Point).Forget();
        Tell(NarrativeGraph::OfLine("Tutorial_Cafe"), teacher);
        const SceneObject& box = panel.GetObject().FindInChildren<NarrativeDialogueBox>()->GetObject();
        const Area seen = box.Need<Rect>().ScreenArea();
        EXPECT_EQ(seen.Middle().y > 540, isArrowBelow) << "it keeps out of the arrow's way";
        // Each hit is checked and not just the first, since the panel mustn't even lie underneath.
        for (const Pointer::Hit& hit : Pointer::Raycast(seen.Middle()))
            EXPECT_FALSE(hit.object->IsDescendantOf(panel.GetObject()));

        EXPECT_TRUE(FollowsADrag());
        Pointer::Tap(seen.Middle());
        Run(0.5);
        EXPECT_TRUE(panel.IsOpen()) << "only the lesson ends it";
        panels.Show(UIPanelIds::Missions);
        Run(0.5);
        Input::KeyDown("Escape");
        Run(0.5);
        EXPECT_FALSE(panels.PanelIsActive(UIPanelIds::Missions)) << "the key is for what lies below";
        EXPECT_TRUE(panel.IsOpen());

        // The story and the arrow both end here and Escape is let go, so the second round starts
        // afresh and its key press is a new one.
        NarrativeController::Instance()->UI_ExitNarrativeScene();
        arrow.Disable();
        Run(0.5);
        EXPECT_FALSE(panel.IsOpen());
        Input::KeyUp("Escape");
    }
    EXPECT_EQ(log.Errors(), "");
}
