#include "benchmarks/seen_world.h"

// Whole frames of a scene, as players see it: all that moves, and the picture of it.
static void SceneFrame(benchmark::State& state, const std::string& scene)
{
    SeenWorld seen;
    seen.world.LoadSceneFile(SOURCE_FOLDER "/tests/scenes/" + scene + ".json").Forget();
    for (int i = 0; i < 60; i++) // until shaders and pictures are there
        seen.Frame();
    for (auto _ : state)
        seen.Frame();
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["calls"] = seen.renderer.Counts().drawCalls;
}
static void Measure(benchmark::internal::Benchmark* frames)
{
    frames->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
}
BENCHMARK_CAPTURE(SceneFrame, corner, "corner")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, morning, "morning")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, rain, "rain")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, harbour, "harbour")->Apply(Measure);
