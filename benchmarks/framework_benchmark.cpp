/*
 * Measures what one event costs with ten listeners, and what one update of a state machine costs
 * while none of its four conditions holds.
 */
#include "game/framework/events/event_manager.h"
#include "game/framework/states/state_machine.h"

#include <benchmark/benchmark.h>

struct CashEvent
{
    double amount = 0;
};

class Till : public Object
{
public:
    void OnCash(const CashEvent& event) { total += event.amount; }
    double total = 0;
};

static void FireAnEventWithTenListeners(benchmark::State& state)
{
    EventManager::Init();
    // Holds the tills for as long as events are fired at them.
    std::vector<Ref<Till>> tills;
    for (int i = 0; i < 10; ++i)
    {
        tills.push_back(New<Till>());
        EventManager::Listen<CashEvent>({tills.back().Get(), &Till::OnCash});
    }
    Object* sender = tills[0].Get();
    for (auto _ : state)
        EventManager::Fire(CashEvent{1}, sender);
    // Uses the sum, so that the compiler can't drop the additions as pointless.
    benchmark::DoNotOptimize(tills[0]->total);
}
BENCHMARK(FireAnEventWithTenListeners);

static void UpdateAMachineWithFourConditions(benchmark::State& state)
{
    auto building = New<StateMachine>("Building");
    building->AddState("Owned", {}, [](StateMachine&) {}).SetStartState("Owned");
    // No condition ever holds, so the machine stays in "Owned" and each round measures the same
    // work.
    for (const char* name : {"Locked", "Purchasable", "Contended", "Rival"})
        building->AddState(name).AddTransition("Owned", name, {.condition = [] { return false; }});
    building->StartStateMachine();
    for (auto _ : state)
        building->UpdateStateMachine();
}
BENCHMARK(UpdateAMachineWithFourConditions);
