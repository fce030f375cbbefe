#include "tests/program/game_test.h"

#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_controller.h"
#include "game/ui/texts/ui_loc_label_base.h"

class NarrativePlayTest : public GameTest
{
protected:
    NarrativePlayTest()
    {
        RunUntil([&] { return IsInCity(); });
        Run(2);
        EventManager::Listen<NarrativeEvents::NarrativeSceneExited>([this](const AnyValue&, const auto& exited)
                                                                    { exits.push_back(exited.exitReason); });
    }

    void Tell(const Ref<NarrativeGraph>& graph)
    {
        EventManager::Fire(NarrativeEvents::RequestNarrative{graph}, graph);
        Run(0.5);
    }

    // What a finger would touch there.
    static Ref<SceneObject> Touched(glm::vec2 pixel)
    {
        const std::vector<Pointer::Hit> hits = Pointer::Raycast(pixel);
        return hits.empty() ? nullptr : hits.front().object;
    }

    std::vector<NarrativeEvents::ExitReason> exits;
};

// Whoever is told something taps on, and has his city back.
TEST_F(NarrativePlayTest, ShowsALineUntilATap)
{
    using enum NarrativeEvents::ExitReason;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    const glm::vec2 middle{640, 300};
    const Ref<SceneObject> ofCity = Touched(middle);

    Tell(NarrativeGraph::Read(Json::Parse(R"(["Tutorial_Cafe", "Tutorial_Roses"])", "story"), "story"));
    UIPanel& panel = panels.GetPanel(UIPanelIds::Narrative);
    ASSERT_TRUE(panel.IsOpen());
    EXPECT_NE(Touched(middle), ofCity);
    Pointer::Tap(middle);
    Run(0.5);
    EXPECT_TRUE(panel.IsOpen()) << "there is a second line";
    Pointer::Tap(middle);
    Run(0.5);
    EXPECT_FALSE(panel.IsOpen());
    EXPECT_EQ(Touched(middle), ofCity);
    EXPECT_EQ(exits, std::vector{DialogueFinished});
}
