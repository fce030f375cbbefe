/*
 * Checks a state machine steered by the values of an enum, where a value may also map to an empty
 * state. The states append their steps to one string, + for entering, . for updating and - for
 * leaving, so a whole change compares as text. The table runs on a single machine and each row
 * goes on from where the last one ended, so the order of the rows matters.
 */
#include "engine/loop/frame_loop.h"
#include "game/framework/states/simple_state_machine.h"

#include <gtest/gtest.h>

ENUM(Fade, Idle, In, Out, Paused, Lost);

TEST(EnumDirectedStateMachine, ChangesByValue)
{
    FrameLoop loop;
    std::string steps;
    auto fading = [&](std::string name)
    {
        return SimpleState([&, name](SimpleStateMachine&) { steps += "+" + name; },
                           [&, name](SimpleStateMachine&) { steps += "." + name; },
                           [&, name](SimpleStateMachine&) { steps += "-" + name; });
    };
    SimpleState in = fading("in");
    // Construction already enters the first state, hence +out before any update.
    EnumDirectedStateMachine<Fade> machine(
        Fade::Out, {{Fade::Idle, {}}, {Fade::In, in}, {Fade::Out, fading("out")}, {Fade::Paused, in}});
    EXPECT_EQ(steps, "+out");

    // In and Paused share one state, so going from In to Paused changes the value but leaves and
    // enters nothing, and the time runs on. Idle has an empty state: the old one is left and no
    // step follows.
    struct
    {
        Fade value;
        bool toSelf;
        const char* steps;
        Fade now;
        bool timeStartsAgain;
    } cases[] = {
        {Fade::Out, false, ".out", Fade::Out, false},
        {Fade::Out, true, ".out-out+out", Fade::Out, true},
        {Fade::In, false, ".out-out+in", Fade::In, true},
        {Fade::Paused, false, ".in", Fade::Paused, false}, // shares its state
        {Fade::Paused, true, ".in-in+in", Fade::Paused, true},
        {Fade::Lost, false, ".in", Fade::Paused, false},
        {Fade::Idle, false, ".in-in", Fade::Idle, true},
    };
    for (auto& test : cases)
    {
        Log::Capture log;
        steps.clear();
        // Time has to pass first, so that a 0 after the change can only come from a new start.
        loop.Step(0.25);
        machine.Update();
        machine.ChangeState(test.value, test.toSelf);
        EXPECT_EQ(steps, test.steps);
        EXPECT_EQ(machine.CurrentEnumState(), test.now);
        EXPECT_EQ(machine.TimeSpentInCurrentState() == 0, test.timeStartsAgain) << test.steps;
        EXPECT_EQ(log.Has(Severity::Error, "Tried to switch to state [Lost]. But this state is undefined. Remaining in "
                                           "state [Paused]."),
                  test.value == Fade::Lost);
    }
}

TEST(EnumDirectedStateMachine, BeginsWithoutAStateWhenNoneIsGiven)
{
    int entered = 0;
    SimpleState idle([&](SimpleStateMachine&) { ++entered; });
    EnumDirectedStateMachine<Fade> machine({{Fade::Idle, idle}});
    machine.ChangeState(Fade::Idle);
    EXPECT_FALSE(machine.CurrentState()) << "the value was idle all along";
    // An equal value is ignored unless the second argument asks for the state to be entered anew.
    machine.ChangeState(Fade::Idle, true);
    EXPECT_EQ(entered, 1);
}
