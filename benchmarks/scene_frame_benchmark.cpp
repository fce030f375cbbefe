#include "benchmarks/seen_world.h"

// Whole frames of a scene, as players see it: all that moves, and the picture of it, in windows of several heights,
// with all pixels of the world and with as many as leave time for 30 pictures a second.
static void SceneFrame(benchmark::State& state, const std::string& scene)
{
    const int height = int(state.range(0));
    SeenWorld seen({height * 16 / 9, height});
    seen.adapts = state.range(1);
    seen.world.LoadSceneFile(SOURCE_FOLDER "/tests/scenes/" + scene + ".json").Forget();
    for (int i = 0; i < 90; i++) // until shaders and pictures are there, and the world has its detail
        seen.Frame();
    for (auto _ : state)
        seen.Frame();
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["calls"] = seen.renderer.Counts().drawCalls;
    state.counters["divisor"] = seen.detail.Divisor();
}
static void Measure(benchmark::internal::Benchmark* frames)
{
    frames->ArgNames({"height", "adapts"})
        ->ArgsProduct({{720, 1080}, {0, 1}})
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime()
        ->MeasureProcessCPUTime();
}
BENCHMARK_CAPTURE(SceneFrame, corner, "corner")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, morning, "morning")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, rain, "rain")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, harbour, "harbour")->Apply(Measure);
