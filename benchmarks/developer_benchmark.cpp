// What the developers' tools cost those who never see them: 0.1 µs a frame, for the figures that reports want and for a
// look at the keys. A line that nobody reads over a fighter takes a quarter of a nanosecond.
#include "benchmarks/busy_city.h"
#include "engine/device/device_info.h"
#include "game/devtools/overlay/debug_stats_service.h"
#include "game/devtools/overlay/pnl_city_settings.h"
#include "game/records/debug_canvas.h"

BENCHMARK_DEFINE_F(BusyCity, FramesWithoutDeveloper)(benchmark::State& state)
{
    struct Statistics : DebugStatsService
    {
        using DebugStatsService::OnUpdate;
    };
    struct Keys : DeveloperKeys
    {
        using DeveloperKeys::OnUpdate;
    };
    auto& statistics = Service::Get<DebugStatsService>();
    auto& keys = Service::Get<DeveloperKeys>();
    for (auto _ : state)
    {
        for (int frame = 0; frame < 60; ++frame)
        {
            (statistics.*&Statistics::OnUpdate)();
            (keys.*&Keys::OnUpdate)();
        }
        benchmark::DoNotOptimize(MemoryOfProcess()); // once a second
    }
    state.SetItemsProcessed(60 * state.iterations());
}
BENCHMARK_REGISTER_F(BusyCity, FramesWithoutDeveloper)->Unit(benchmark::kMicrosecond);

static void UnreadLine(benchmark::State& state)
{
    double health = 3;
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(health);
        DebugCanvas::DebugOnScreen("Health", health);
    }
}
BENCHMARK(UnreadLine);
