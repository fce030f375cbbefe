/*
 * Measures how long the services take to start, and what it costs to get one that runs. A template
 * yields as many service classes as needed, each depending on the one before, so that 120 of them
 * form a single chain. Each round of the start builds a new provider and steps the frame loop
 * until its task is done.
 */
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "game/framework/services/service.h"
#include "game/framework/services/service_kinds.h"

#include <benchmark/benchmark.h>
#include <utility>

// One of many services that do nothing; each waits for the one before it.
template <int N>
class IdleService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<IdleService>& c)
    {
        c.template Extends<IServiceStandard>();
        c.TestDouble();
        // Ends the chain: without this test, number 0 would ask for number -1, and so on without
        // end.
        if constexpr (N > 0)
            c.template DependsOn<IdleService<N - 1>>();
    }
    void InitEssentials() override {}
    void InitFinal() override {}
};

template <int... N>
static std::vector<const ClassInfo*> Types(std::integer_sequence<int, N...>)
{
    // Expands to one entry for each number in the sequence, in rising order, so a service stands
    // after the one it depends on.
    return {&ClassOf<IdleService<N>>()...};
}

// The goal is under 50 ms.
static void StartHundredTwentyServices(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    Ref<GameSettings> settings = New<GameSettings>();
    const std::vector<const ClassInfo*> types = Types(std::make_integer_sequence<int, 120>());
    for (auto _ : state)
    {
        ServiceProvider provider(settings, false);
        provider.SetServiceTypes(types);
        Task<> start = provider.InitServicesAsync();
        while (!start.IsDone())
            loop.Step(1.0 / 60);
        start.Result();
    }
}
BENCHMARK(StartHundredTwentyServices)->Unit(benchmark::kMillisecond);

// After the first time it costs one read.
static void GetService(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    ServiceProvider provider(New<GameSettings>(), false);
    provider.SetServiceTypes({&ClassOf<IdleService<0>>()});
    provider.InitServicesAsync().Result();
    for (auto _ : state)
        benchmark::DoNotOptimize(&Service::Get<IdleService<0>>());
}
BENCHMARK(GetService);
