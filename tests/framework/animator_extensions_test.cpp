/*
 * Checks the helpers that ask an animator for its state or wait for it, with a small door built
 * from JSON, and a helper for canvas groups that gets none. The loop moves the time on, so each
 * test sets "Open", runs a stretch and looks at what has changed. The waits must also end when
 * they are cancelled or their animator is gone.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "game/framework/helpers/animator_extensions.h"
#include "game/framework/helpers/scene_utils.h"

#include <gtest/gtest.h>

using namespace AnimatorExtensions;

// A door that opens within a second of blending and then stands open for a second.
class AnimatorExtensionsTest : public testing::Test
{
protected:
    AnimatorExtensionsTest()
    {
        animator.SetController(AnimationController::Build(Json::Parse(R"({
            "parameters": { "Open": false },
            "clips": { "Open": { "keys": { "Object.scale": [[0, 1], [2, 2]] } } },
            "states": { "Closed": { "to": { "Open": { "when": "Open", "blend": 1 } } }, "Open": {} } })"),
                                                          "door"));
        loop.Step(0.1);
    }

    // One letter for each pair of the last two arguments: both true, only to, only from, neither.
    // "x-x-" therefore means that the state counts whenever from is true.
    std::string Answers(const char* state)
    {
        std::string answers;
        for (bool to : {true, false})
            for (bool from : {true, false})
                answers += IsInState(animator, state, 0, to, from) ? "x" : "-";
        return answers;
    }

    FrameLoop loop;
    World world;
    Animator& animator = world.NewObject("door").Add<Animator>();
};

TEST_F(AnimatorExtensionsTest, StatesOnTheWayCountAsAsked)
{
    EXPECT_EQ(Answers("Closed"), "xxxx");
    EXPECT_EQ(Answers("Open"), "----");
    SetBoolWithUpdate(animator, "Open", true);
    EXPECT_EQ(Answers("Closed"), "x-x-") << "while it leaves";
    EXPECT_EQ(Answers("Open"), "xx--") << "while it arrives";
    EXPECT_TRUE(IsExitingOrExitedState(animator, "Closed"));
    // Longer than the blend of one second, so the door is no longer on its way.
    loop.Run(1.1);
    EXPECT_EQ(Answers("Closed"), "----");
    EXPECT_EQ(Answers("Open"), "xxxx");
    animator.GetObject().SetActive(false);
    // A switched off animator is in no state, whatever is asked.
    EXPECT_EQ(Answers("Open"), "----");
}

TEST_F(AnimatorExtensionsTest, WaitsEndWithTheStateOrTheAnimator)
{
    int open = AnimationHash("Open");
    CancelSource cancel;
    Task<> arrived = WaitForStateAsync(&animator, open);
    Task<> played = WaitAnimationCompleteAsync(&animator, open);
    // No state has this name, so only a cancel or the end of the animator can finish these two
    // waits.
    Task<> never = WaitForStateAsync(&animator, AnimationHash("Broken"));
    Task<> cancelled = WaitForStateAsync(&animator, AnimationHash("Broken"), cancel.Token());
    EXPECT_TRUE(WaitAnimationCompleteAsync(&animator).IsDone()) << "a state without a clip is over at once";
    EXPECT_TRUE(WaitAnimationCompleteAsync(nullptr, open).IsDone());

    animator.SetBool("Open", true);
    cancel.Cancel();
    // The blend of one second is over, but the clip of two seconds isn't; after the next 1.2
    // seconds it is.
    loop.Run(1.2);
    EXPECT_TRUE(arrived.IsDone());
    EXPECT_FALSE(played.IsDone());
    // A cancelled wait ends like a fulfilled one, without an error for whoever awaits it.
    EXPECT_EQ(cancelled.Status(), TaskStatus::Succeeded);
    loop.Run(1.2);
    EXPECT_TRUE(played.IsDone());
    EXPECT_FALSE(never.IsDone());
    animator.GetObject().Destroy();
    loop.Run(0.1);
    EXPECT_EQ(never.Status(), TaskStatus::Succeeded);
}

TEST(CanvasGroupExtension, AnUnsetPartIsAnErrorInTheLog)
{
    Log::Capture log;
    CanvasGroupExtension::SetCanvasGroupActive(nullptr, true);
    EXPECT_TRUE(log.Has(Severity::Error, "Trying to set active state of a canvas group that is unassigned!"));
}
