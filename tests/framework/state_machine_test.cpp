/*
 * Checks state machines from single changes up to nested machines, async states and machines built
 * from parts that follow events. The states made by the fixture write each enter, update and exit
 * into one list, and a test compares that list with the exact order it expects. An action can be
 * hung on a step, which lets a test change or release the machine in the middle of a change. Tests
 * of tasks hold the completion source themselves and so decide when the work ends or fails.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/waits.h"
#include "game/framework/states/async_state.h"
#include "game/framework/states/state_machine_constructor.h"

#include <gtest/gtest.h>

using Steps = std::vector<std::string>;

// A machine whose states write down what happens to them.
class StateMachines : public testing::Test
{
protected:
    // The payload is written down only when it holds a std::string; with no payload or another
    // type the step is just the name.
    Ref<BaseState> Place(std::string name)
    {
        return New<State>(
            name,
            [this, name](StateMachine&, const AnyValue& payload)
            {
                auto text = payload.As<std::string>();
                Do("enter " + name + (text ? " with " + *text : ""));
            },
            [this, name](StateMachine&) { Do("update " + name); }, [this, name](StateMachine&) { Do("exit " + name); });
    }

    Ref<StateMachine> City()
    {
        auto machine = New<StateMachine>("City");
        machine->AddState(Place("Overview")).AddState(Place("Building")).AddState(Place("Fight"));
        machine->SetStartState("Overview").AddTransition("Overview", "Building").AddTransition("Building", "Fight");
        return machine;
    }

    // Happens once, right after the step was written down.
    void When(std::string step, std::function<void()> act) { acts[step] = act; }
    // The act is taken out of the map before it runs. An act on "exit Building" may cause that
    // same step again, and would call itself without end if it were still there.
    void Do(std::string step)
    {
        steps.push_back(step);
        if (auto act = acts.extract(step))
            act.mapped()();
    }
    // Empties the list as it hands it out, so each check sees only what happened since the one
    // before.
    Steps Taken() { return std::exchange(steps, {}); }

    FrameLoop loop;
    Steps steps;
    std::map<std::string, std::function<void()>> acts;
};

// Gives the message of an Error, or "none" when the work succeeds. Exceptions of other types pass
// through and fail the test.
template <class F>
static std::string ErrorOf(F work)
{
    try
    {
        work();
    }
    catch (const Error& error)
    {
        return error.what();
    }
    return "none";
}

TEST_F(StateMachines, AChangeLeavesTheOldStateAndEntersTheNew)
{
    auto city = City();
    city->UpdateStateMachine();
    EXPECT_EQ(city->CurrentStatePath(), "<None>");
    city->onStateEntered.Add([&](BaseState& state) { Do("in " + state.Name()); });
    city->StartStateMachine("a map");
    city->UpdateStateMachine();
    // While the old state is being left, the target can already be read as the next state.
    When("exit Overview", [&] { Do("next " + city->NextState()->Name()); });
    city->ChangeState("Building", "a key");
    EXPECT_EQ(Taken(), (Steps{"enter Overview with a map", "in Overview", "update Overview", "exit Overview",
                              "next Building", "enter Building with a key", "in Building"}));
    EXPECT_TRUE(city->IsInState("Building"));
    EXPECT_FALSE(city->PreviousState()->StateActive());

    city->StopStateMachine();
    EXPECT_EQ(Taken(), Steps{"exit Building"});
    // Stopping leaves the state but keeps it as the current one. With no change under way, the
    // next state equals the current one.
    EXPECT_TRUE(city->IsInState("Building"));
    EXPECT_EQ(city->NextState(), city->CurrentState());
}

TEST_F(StateMachines, AChangeWithinAChangeHappensAtOnce)
{
    auto city = City();
    city->AddTransition("Building", "Overview");
    city->onStateEntered.Add([&](BaseState& state) { Do("in " + state.Name()); });
    city->StartStateMachine();
    city->ChangeState("Building");
    Taken();

    // Leaving the building for a fight still closes it first, which leads through the overview.
    When("exit Building", [&] { city->ChangeState("Overview"); });
    // The way to Fight is settled before Building is left, so the detour does not cancel it,
    // though no way from Overview to Fight is declared. The inner change runs to its end inside
    // the exit; the outer one then enters Fight without an exit step for Overview.
    city->ChangeState("Fight");
    EXPECT_EQ(Taken(),
              (Steps{"exit Building", "exit Building", "enter Overview", "in Overview", "enter Fight", "in Fight"}));
    EXPECT_EQ(city->PreviousState()->Name(), "Overview");

    city->StartStateMachine();
    Taken();
    When("enter Building", [&] { city->ChangeState("Fight"); });
    city->ChangeState("Building");
    // The inner change reports Fight, and when the outer change then makes its own report the
    // current state is Fight as well. So "in Fight" comes twice and "in Building" not at all.
    EXPECT_EQ(Taken(),
              (Steps{"exit Overview", "enter Building", "exit Building", "enter Fight", "in Fight", "in Fight"}));
    EXPECT_TRUE(city->IsInState("Fight"));
}

TEST_F(StateMachines, SurviveWhenTheirOwnerLetsThemGoMeanwhile)
{
    auto city = City();
    city->StartStateMachine();
    // This drops the test's reference in the middle of the change. The machine must hold on to
    // itself until the new state is entered, whether the change came from a request or, as below,
    // from an update.
    When("exit Overview", [&] { city = nullptr; });
    city->ChangeState("Building");
    EXPECT_EQ(Taken(), (Steps{"enter Overview", "exit Overview", "enter Building"}));

    city = City();
    city->AddTransition("Overview", "Fight", {.condition = [] { return true; }});
    city->StartStateMachine();
    When("exit Overview", [&] { city = nullptr; });
    city->UpdateStateMachine();
    EXPECT_EQ(Taken(), (Steps{"enter Overview", "exit Overview", "enter Fight"}));
}

TEST_F(StateMachines, ARequestNeedsADeclaredWay)
{
    auto city = City();
    city->StartStateMachine();
    EXPECT_EQ(ErrorOf([&] { city->ChangeState("Fight"); }), "No transition defined for state 'Overview' to 'Fight'");
    EXPECT_EQ(ErrorOf([&] { city->ChangeState("Overview"); }),
              "No transition defined for state 'Overview' to 'Overview'");
    EXPECT_TRUE(city->CurrentState()->StateActive());

    // Ways for events and plain ways are kept apart: a plain request does not find this one, and a
    // request with true as third argument does not find the plain way to Building.
    city->AddTransition("Overview", "Fight", {.onTransition = [&] { Do("a shot"); }, .onEvent = true});
    EXPECT_NE(ErrorOf([&] { city->ChangeState("Fight"); }), "none");
    EXPECT_NE(ErrorOf([&] { city->ChangeState("Building", {}, true); }), "none");
    Taken();
    city->ChangeState("Fight", {}, true);
    EXPECT_EQ(Taken(), (Steps{"a shot", "exit Overview", "enter Fight"}));

    // Every callback between two states runs; a way from anywhere goes before them and leads into the same state, too.
    city->StartStateMachine();
    // The way for events added above stays silent here, so "a shot" is missing from the steps. The
    // two plain callbacks run in the order they were added, before the old state is left.
    for (const char* step : {"lights off", "door open"})
        city->AddTransition("Overview", "Fight", {.onTransition = [this, step] { Do(step); }});
    Taken();
    city->ChangeState("Fight");
    EXPECT_EQ(Taken(), (Steps{"lights off", "door open", "exit Overview", "enter Fight"}));
    city->AddGlobalTransition("Fight", {.onTransition = [&] { Do("alarm"); }});
    city->ChangeState("Fight");
    EXPECT_EQ(Taken(), (Steps{"alarm", "exit Fight", "enter Fight"}));
}

TEST_F(StateMachines, AnUpdateTakesTheFirstWayWhoseConditionHolds)
{
    auto city = City();
    std::string holds;
    // Each condition notes that it was asked before it answers, so the list shows the order of
    // asking and where it stopped.
    auto when = [&](std::string name)
    { return TransitionOptions{.condition = [&, name] { return steps.push_back(name + "?"), holds == name; }}; };
    city->AddTransition("Overview", "Building", when("door"));
    city->AddTransition("Overview", "Fight", when("shot"));
    city->AddTransition("Overview", "Building", when("key"));
    city->AddGlobalTransition("Overview", when("bell"));
    city->AddGlobalTransition("Fight", when("alarm"));
    TransitionOptions event = when("event");
    event.onEvent = true;
    city->AddTransition("Overview", "Fight", event);
    city->StartStateMachine();
    Taken();

    city->UpdateStateMachine();
    // Global ways are asked first, except the one that leads to the current state, which is why
    // "bell?" is missing. Then ways to the same target are asked together: "key?" comes before
    // "shot?" although it was added later. The way for events and the ways without a condition
    // from City() are not taken by an update.
    EXPECT_EQ(Taken(), (Steps{"alarm?", "door?", "key?", "shot?", "update Overview"}));
    holds = "key";
    city->UpdateStateMachine();
    // The first condition that holds ends the search, so "shot?" is not asked, and the new state
    // gets no update in the same call.
    EXPECT_EQ(Taken(), (Steps{"alarm?", "door?", "key?", "exit Overview", "enter Building"}));
    holds = "bell";
    city->UpdateStateMachine();
    EXPECT_EQ(Taken(), (Steps{"bell?", "exit Building", "enter Overview"}));
}

TEST_F(StateMachines, NestAndBeginAnewWithEachEntry)
{
    auto game = New<StateMachine>("Game");
    // This machine is itself a state of the outer one, with callbacks of its own beside those of
    // its inner states.
    auto city = New<StateMachine>(
        "City", [&](StateMachine& parent, const AnyValue&) { Do(parent.Name() + " shows city"); },
        [&](StateMachine&) { Do("update city"); }, [&](StateMachine&) { Do("city closes"); });
    city->AddState(Place("Load")).AddState(Place("Overview")).AddTransition("Load", "Overview").SetStartState("Load");
    bool menu = false;
    game->SetLogLevel(LogLevel::Verbose);
    game->AddState(city).AddState(Place("Menu")).SetStartState("City");
    game->AddTransition("City", "Menu", {.condition = [&] { return menu; }}).AddTransition("Menu", "City");

    Log::Capture log;
    game->StartStateMachine("a map");
    game->UpdateStateMachine();
    // The payload of the outer start travels on to the start state of the inner machine. The outer
    // callbacks run before the inner ones, on entering as well as on updating.
    EXPECT_EQ(Taken(), (Steps{"Game shows city", "enter Load with a map", "update city", "update Load"}));
    city->ChangeState("Overview");
    EXPECT_EQ(game->CurrentStatePath(), "City.Overview");
    EXPECT_TRUE(log.Has(Severity::Info, "FSM City@ Switch from state 'Load' to 'Overview'"));
    Taken();

    menu = true;
    game->UpdateStateMachine();
    EXPECT_EQ(Taken(), (Steps{"city closes", "exit Overview", "enter Menu"}));
    game->ChangeState("City");
    // The inner machine begins again at Load instead of going on at Overview. It still held
    // Overview as its current state, so starting it writes "exit Overview" once more.
    EXPECT_EQ(Taken(), (Steps{"exit Menu", "Game shows city", "exit Overview", "enter Load"}));
}

TEST_F(StateMachines, MistakesInTheirMakingAreErrors)
{
    auto city = City();
    auto other = New<StateMachine>("Mansion");
    Ref<BaseState> stranger = Place("Hall");
    // Hall now belongs to Mansion, which is why City refuses it below, both as a new state and as
    // the target of a way.
    other->AddState(stranger);
    EXPECT_EQ(ErrorOf([&] { Place("Lost")->Enter({}); }), "State machine has not been set on this state");
    EXPECT_EQ(ErrorOf([&] { city->AddState(Place("Fight")); }),
              "State machine already contains a state with name: Fight");
    EXPECT_EQ(ErrorOf([&] { city->AddState(stranger); }),
              "State Hall has been added to multiple state machines (Mansion and City), this is not allowed");
    EXPECT_EQ(ErrorOf([&] { city->AddTransition("Attic", "Cellar"); }), "State machine does not contain state: Attic");
    EXPECT_EQ(ErrorOf([&] { city->AddTransition("Fight", stranger); }), "State machine does not contain state: Hall");
    EXPECT_EQ(ErrorOf([&] { city->ChangeState("Attic"); }), "No state found with name 'Attic'");
    EXPECT_EQ(ErrorOf([&] { other->StartStateMachine(); }), "No start state set on state machine");
    city->AddGlobalTransition("Fight");
    EXPECT_EQ(ErrorOf([&] { city->AddGlobalTransition("Fight"); }),
              "A global transition has already been defined for state: Fight");
    // A name given to a way is shown in brackets in the message; the empty side before the arrow
    // stands for a way from anywhere.
    EXPECT_EQ(ErrorOf(
                  [&] {
                      city->AddGlobalTransition("Building",
                                                {.onTransitionAsync = [] { return Task<>(); }, .name = "Back door"});
                  }),
              "A global transition can't wait for a task: -> Building (Back door)");
}

TEST_F(StateMachines, ATaskOnTheWayHoldsBackTheChangeAndNothingElse)
{
    auto city = City();
    int tasks = 0;
    CompletionSource<> curtain;
    city->AddTransition(
        "Overview", "Fight",
        {.condition = [] { return true; }, .onTransitionAsync = [&] { return ++tasks, curtain.GetTask(); }});
    // ChangeState cannot wait, so it refuses a way that has a task. An update or ChangeStateAsync
    // has to be used for it.
    EXPECT_NE(ErrorOf([&] { city->StartStateMachine(), city->ChangeState("Fight"); }).find("has an async transition"),
              std::string::npos);
    Taken();
    // The first update finds the condition true and starts the task instead of updating the state.
    // The other two update Overview as usual and do not start a second task, though the condition
    // still holds.
    for (int i = 0; i < 3; ++i)
        city->UpdateStateMachine();
    EXPECT_EQ(Taken(), (Steps{"update Overview", "update Overview"}));
    // The change is completed within this call; no frame has to pass before the steps appear.
    curtain.TrySet();
    EXPECT_EQ(Taken(), (Steps{"exit Overview", "enter Fight"}));
    EXPECT_EQ(tasks, 1);

    // A failure leaves the machine where it is.
    Log::Capture log;
    city->StartStateMachine();
    // The old source is already completed, so the next change needs a fresh one to wait for.
    curtain = {};
    Task<> fight = city->ChangeStateAsync("Fight", "a gun");
    city->UpdateStateMachine();
    curtain.TryFail("the curtain is stuck");
    EXPECT_EQ(fight.Status(), TaskStatus::Failed);
    EXPECT_TRUE(city->IsInState("Overview"));
    EXPECT_TRUE(log.Has(Severity::Error, "the curtain is stuck"));
}

TEST_F(StateMachines, CanBeWaitedForAndSentBack)
{
    auto city = City();
    city->AddTransition("Building", "Overview");
    city->StartStateMachine();
    Log::Capture log;
    // With no earlier state to go back to, the call ends at once and leaves a warning instead of
    // throwing.
    EXPECT_TRUE(city->ReturnToPreviousStateAsync().IsDone());
    EXPECT_TRUE(log.Has(Severity::Warning, "Tried returning to the Previous State"));

    Task<> inBuilding = city->WaitEnterStateAsync("Building");
    city->ChangeState("Building");
    loop.Run(0.1);
    EXPECT_TRUE(inBuilding.IsDone());
    // Waiting for the state the machine is already in is over at once.
    EXPECT_TRUE(city->WaitEnterStateAsync("Building").IsDone());
    // Going back needs a declared way like any other change, hence the one from Building to
    // Overview above.
    city->ReturnToPreviousStateAsync().Forget();
    EXPECT_TRUE(city->IsInState("Overview"));
}

TEST_F(StateMachines, AnAsyncStateMovesOnWhenTheWorkOfItsOwnEntryIsDone)
{
    std::vector<CompletionSource<>> loads;
    auto city = City();
    // Each entry adds a source of its own, so loads[0] belongs to the first entry, loads[1] to the
    // second, and so on.
    auto load = New<AsyncState>("Load", [&] { return loads.emplace_back().GetTask(); });
    city->AddAsyncState(load, "Overview", {.onTransition = [&] { Do("loaded"); }});
    city->AddTransition("Load", "Load").SetStartState("Load").StartStateMachine();

    city->ChangeState("Load");
    // The work of the first entry ends after the state has been entered again. It must not move
    // the machine on, since the second entry is still loading.
    loads[0].TrySet();
    city->UpdateStateMachine();
    EXPECT_TRUE(city->IsInState("Load"));
    loads[1].TrySet();
    EXPECT_EQ(Taken(), Steps{});
    // Finished work only makes the way to Overview open; the change itself waits for the next
    // update.
    city->UpdateStateMachine();
    EXPECT_EQ(Taken(), (Steps{"loaded", "enter Overview"}));

    city->StartStateMachine();
    Log::Capture log;
    // Failed work does not open the way: the machine stays in Load and the error is logged.
    loads[2].TryFail("no such city");
    city->UpdateStateMachine();
    EXPECT_TRUE(city->IsInState("Load"));
    EXPECT_TRUE(log.Has(Severity::Error, "no such city"));
}

TEST_F(StateMachines, AnAsyncStateMayGiveUpItsWorkWhenItIsLeft)
{
    // The count goes up only after a frame has passed, by which time the machine has already left
    // Load.
    struct Worker : Object
    {
        Task<> Load()
        {
            co_await NextFrame();
            ++loaded;
        }
        int loaded = 0;
    };
    auto worker = New<Worker>();
    for (bool stops : {false, true})
    {
        auto city = City();
        city->AddAsyncState(New<AsyncState>("Load", AsyncState::Work(worker.Get(), &Worker::Load), stops), "Overview");
        city->SetStartState("Load").StartStateMachine();
        city->ChangeState("Overview");
        loop.Run(0.1);
    }
    // Of the two rounds only the one with stops set to false lets the work go on after the state
    // is left, so the worker counts 1 and not 2.
    EXPECT_EQ(worker->loaded, 1);
}

TEST_F(StateMachines, AnAsyncStateThatIsLeftInItsFirstStepsStops)
{
    int loaded = 0;
    auto city = City();
    auto load = [&]() -> Task<>
    {
        // This runs while the state is still being entered, before the work has first waited. The
        // state must notice that it was left before it had the task in hand, and stop the work if
        // asked to.
        city->ChangeState("Overview");
        co_await NextFrame();
        ++loaded;
    };
    for (bool stops : {false, true})
    {
        // The work reads this variable as soon as the machine starts, so the new machine has to be
        // stored here first.
        city = City();
        city->AddAsyncState(New<AsyncState>("Load", load, stops), "Overview");
        city->SetStartState("Load").StartStateMachine();
        loop.Run(0.1);
    }
    EXPECT_EQ(loaded, 1);
}

// The event itself becomes the payload of the state it leads to.
struct TicketBought
{
    std::string city;
};

TEST_F(StateMachines, AreBuiltFromPartsInAnyOrderAndFollowEvents)
{
    EventManager::Init();
    StateMachineConstructor parts;
    // Ways may name states that are not there yet. The names are checked in Construct, which fails
    // until Mansion and City have been added.
    parts.SetStartState("Mansion").AddTransition("Mansion", "City").AddTransition("City", "Mansion");
    parts.AddTransitionOnEvent<TicketBought>("Mansion", "City", {.name = "Load City From Mansion"});
    EXPECT_EQ(ErrorOf([&] { parts.Construct("Game"); }), "State machine does not contain state: Mansion");

    auto city = New<State>("City",
                           [&](StateMachine&, const AnyValue& payload)
                           {
                               auto event = payload.As<TicketBought>();
                               Do("enter " + (event ? event->city : "a city"));
                           });
    parts.AddState(Place("Mansion")).AddState(city);
    EXPECT_THROW(parts.AddState(Place("City")), InvalidOperationError);
    auto game = parts.Construct("Game");

    // Events do nothing before the machine is started. Afterwards Vegas leads from Mansion to
    // City, and Boston finds the machine in City, where the way from Mansion does not apply.
    EventManager::Fire(TicketBought{"Brooklyn"}, game);
    game->StartStateMachine();
    EventManager::Fire(TicketBought{"Vegas"}, game);
    EventManager::Fire(TicketBought{"Boston"}, game);
    EXPECT_EQ(Taken(), (Steps{"enter Mansion", "exit Mansion", "enter Vegas"}));
    EXPECT_NE(ErrorOf([&] { parts.Construct("Game"); }), "none") << "the states belong to the first machine";

    game->ChangeState("Mansion");
    // Releasing the machine writes no exit step for Mansion and ends its following of events, so
    // the last ticket changes nothing.
    game = nullptr;
    EventManager::Fire(TicketBought{"Boston"}, "nobody follows");
    EXPECT_EQ(Taken(), Steps{"enter Mansion"});
}
