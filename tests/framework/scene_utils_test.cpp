/*
 * Checks helpers that work on live scene objects: identities that stay unique when objects are
 * copied, groups of instances grown or shrunk to a count, and timers that can be paused or
 * cancelled. The tests step the loop before they look for the effect of a destruction or of
 * passing time.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "game/framework/helpers/quillton_guid.h"
#include "game/framework/helpers/scene_utils.h"

#include <gtest/gtest.h>

class SceneUtils : public testing::Test
{
protected:
    FrameLoop loop;
    World world;
};

TEST_F(SceneUtils, CopiesGetAnIdentityOfTheirOwn)
{
    auto& first = world.NewObject("Bakery").Add<QuilltonGUID>();
    int code = first.HashCode();
    EXPECT_NE(code, 0);
    // The component already has a code, so there is nothing to initialise and the result is false.
    EXPECT_FALSE(first.InitGUID());

    // Both copies are made from an object that holds a code, and each has to end up with a new
    // one.
    auto& second = Instantiate(first.GetObject()).Need<QuilltonGUID>();
    auto& third = Instantiate(first.GetObject()).Need<QuilltonGUID>();
    EXPECT_EQ(first.HashCode(), code);
    EXPECT_NE(second.HashCode(), code);
    EXPECT_NE(third.HashCode(), code) << "the first copy must not free the original's code";
    EXPECT_NE(third.HashCode(), second.HashCode());

    EXPECT_TRUE(second.ResetGUID());
    // The first reset dropped the code, so the second finds none. After that InitGUID has work to
    // do and returns true.
    EXPECT_FALSE(second.ResetGUID());
    EXPECT_TRUE(second.InitGUID());
    EXPECT_NE(second.HashCode(), code);
}

TEST_F(SceneUtils, AStoredIdentityComesBackWithItsObject)
{
    auto bakery = Templates::Build(Json::Parse(R"({"QuilltonGUID": {"guidHashCode": 4711}})"), "Bakery");
    // The second visit gets 4711 again only if the first building gave the code up when it was
    // destroyed. The template itself must not lay claim to it either.
    for (int visit = 0; visit < 2; ++visit)
    {
        SceneObject& building = Instantiate(*bakery);
        EXPECT_EQ(building.Need<QuilltonGUID>().HashCode(), 4711);
        building.Destroy();
        loop.Step(0.1);
    }
}

TEST_F(SceneUtils, InstanceGroupsGrowAndShrink)
{
    SceneObject& panel = world.NewObject("Panel");
    std::vector<Ref<QuilltonGUID>> cards;
    {
        Log::Capture log;
        // An empty group has no instance to copy, so it cannot grow; a count of 0 asks for nothing
        // and passes.
        EXPECT_THROW(UvUtils::SetInstanceGroupToCount(cards, 1), GameException);
    }
    UvUtils::SetInstanceGroupToCount(cards, 0);

    SceneObject& card = world.NewObject("Card", &panel);
    card.SetActive(false);
    cards.push_back(&card.Add<QuilltonGUID>());
    std::string order;
    UvUtils::SetInstanceGroupToCount(cards, 3,
                                     [&](QuilltonGUID& each)
                                     {
                                         each.GetObject().name = "Card" + std::to_string(order.size());
                                         order += each.GetObject().IsActive() ? "x" : "-";
                                     });
    // The callback sees the original card too, and finds each one already active although the card
    // was switched off.
    EXPECT_EQ(order, "xxx");
    EXPECT_EQ(panel.Children().size(), 3u);

    UvUtils::SetInstanceGroupToCount(cards, 1);
    // Shrinking switches the surplus off but keeps it in the list for later use.
    EXPECT_EQ(cards.size(), 3u);
    EXPECT_FALSE(cards[1]->GetObject().IsActive());
    // The last argument has the surplus destroyed and dropped from the list. The second card,
    // switched off by the previous call, comes back on.
    UvUtils::SetInstanceGroupToCount(cards, 2, {}, {}, nullptr, true);
    loop.Step(0.1);
    EXPECT_EQ(cards.size(), 2u);
    EXPECT_EQ(panel.Children().size(), 2u);
    EXPECT_TRUE(cards[1]->GetObject().IsActive());
}

TEST_F(SceneUtils, TimersPauseCancelAndCountDown)
{
    struct Run
    {
        bool paused = false, cancelled = false, finished = false;
        std::vector<float> seen;
    };
    // The callbacks keep references to the run, so it has to outlive its timer.
    auto start = [](Run& run, bool countDown)
    {
        UvUtils::PausableTimerLoop(
            1, [&](float done) { run.seen.push_back(done); }, [&] { run.finished = true; }, [&] { return run.paused; },
            [&] { return run.cancelled; }, countDown)
            .Forget();
    };
    // A timer counts the current frame's time as soon as it starts, so this step gives the first
    // values, 0.25 going up and 0.75 counting down.
    loop.Step(0.25);
    Run up, down, stopped;
    start(up, false);
    start(down, true);
    start(stopped, false);
    loop.Step(0.25);
    up.paused = stopped.cancelled = true;
    loop.Step(0.25);
    // The paused timer missed one step, which is why it finishes one step after the other. The
    // cancelled one never calls its finish callback.
    EXPECT_EQ(up.seen, (std::vector{0.25f, 0.5f}));
    EXPECT_EQ(down.seen, (std::vector{0.75f, 0.5f, 0.25f}));
    EXPECT_FALSE(down.finished);
    up.paused = false;
    loop.Step(0.25);
    EXPECT_TRUE(down.finished);
    EXPECT_FALSE(up.finished);
    loop.Step(0.25);
    EXPECT_TRUE(up.finished);
    EXPECT_FALSE(stopped.finished);
}
