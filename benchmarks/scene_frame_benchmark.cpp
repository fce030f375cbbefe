#include "engine/draw/canvas_painter.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "engine/draw/world_painter.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/ui/screen.h"

#include <benchmark/benchmark.h>

// Whole frames of a scene, as players see it: all that moves, and the picture of it.
static void SceneFrame(benchmark::State& state, const std::string& scene)
{
    constexpr glm::ivec2 size{1280, 720};
    FrameLoop loop;
    World world;
    Screen::SetSize(size);
    Window window({.size = size, .headless = true});
    Pictures pictures(PICTURE_FOLDER);
    Renderer renderer(pictures);
    CanvasPainter canvases(pictures);
    WorldPainter painter(renderer, pictures, canvases);
    world.LoadSceneFile(SOURCE_FOLDER "/tests/scenes/" + scene + ".json").Forget();
    auto frame = [&]
    {
        loop.Step(1.0 / 60);
        renderer.BeginFrame(size);
        painter.Draw();
        window.Swap();
    };
    for (int i = 0; i < 60; i++) // until shaders and pictures are there
        frame();
    for (auto _ : state)
        frame();
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["calls"] = renderer.Counts().drawCalls;
}
static void Measure(benchmark::internal::Benchmark* frames)
{
    frames->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
}
BENCHMARK_CAPTURE(SceneFrame, corner, "corner")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, morning, "morning")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, rain, "rain")->Apply(Measure);
BENCHMARK_CAPTURE(SceneFrame, harbour, "harbour")->Apply(Measure);
