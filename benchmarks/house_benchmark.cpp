#include "benchmarks/busy_city.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"

// The mansion with 32 people in it, as the player sees it at 1280x720.
class BusyHouse : public BusyCity
{
public:
    BusyHouse() { size = {1280, 720}; }

protected:
    void Enter()
    {
        EventManager::Fire(LoadMansionEvent{}, std::string("benchmark"));
        StepUntil([] { return IsIn("Mansion.Mansion"); });
    }
    void Leave()
    {
        EventManager::Fire(LoadCityEvent{}, std::string("benchmark"));
        StepUntil([] { return IsIn("CityOverview.Overview"); });
    }
};

// The goal is half a second.
BENCHMARK_DEFINE_F(BusyHouse, Opens)(benchmark::State& state)
{
    for (auto _ : state)
    {
        Enter();
        Draw();
        state.PauseTiming();
        Leave();
        state.ResumeTiming();
    }
}
BENCHMARK_REGISTER_F(BusyHouse, Opens)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);

// The goal is 33 ms: 30 pictures a second without a graphics card.
BENCHMARK_DEFINE_F(BusyHouse, Frame)(benchmark::State& state)
{
    Enter();
    for (int i = 0; i < 90; ++i)
    {
        Step();
        Draw();
    }
    for (auto _ : state)
    {
        Step();
        Draw();
    }
}
BENCHMARK_REGISTER_F(BusyHouse, Frame)->UseRealTime()->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, OpenListOfOperations)(benchmark::State& state)
{
    MeasureOpening(state, UIPanelIds::Mansion_OperationsList);
}
BENCHMARK_REGISTER_F(BusyCity, OpenListOfOperations)->Unit(benchmark::kMillisecond);
