/*
 * Measures how long a headless window takes to draw a frame of the city, of a panel of sixty
 * cards, or of both. Each benchmark hands two switches to one shared loop. The scene is built
 * once, outside the timing; then every pass begins a frame, draws what is asked for and swaps. The
 * city goes first and the panel after it. The renderer's counts are read once the loop has ended.
 */
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "engine/text/text_layout.h"
#include "tests/draw/paper_city.h"

#include <benchmark/benchmark.h>

// Everything a frame of the city asks for: houses, people, cars and lamps in the street, a panel full of cards above
// it.
struct BusyStreet
{
    static constexpr glm::ivec2 size{1280, 720};

    BusyStreet()
    {
        city.LookFromAbove(16 / 9.0f);
        canvas.lens = Lens::Canvas(size);
        layout.Set("Upgrade the casino", {.font = Fonts::Load("text"), .size = 16});
        layout.Arrange({0, 0}, {200, 20});
        frame.borders = glm::vec4(12);
    }

    void DrawCity()
    {
        // The steps add up: after 1000 frames every third mesh stands about 0.1 higher, so the
        // view keeps changing from frame to frame.
        for (std::size_t i = 0; i < city.view.meshes.size(); i += 3)
            city.view.meshes[i].transform[3].y += 0.0001f;
        renderer.Draw(city.view);
    }

    void DrawPanel()
    {
        Painter& painter = canvas.painter;
        painter.Clear();
        painter.DrawSliced(frame, {{140, 60}, {1140, 660}}, {0.075f, 0.094f, 0.149f, 0.94f});
        // Ten cards to a row, six rows: card 23 is in column 3 of row 2, so its corner is (160 +
        // 288, 80 + 188) = (448, 268).
        for (int i = 0; i < 60; i++)
        {
            glm::vec2 corner(160 + i % 10 * 96, 80 + i / 10 * 94);
            // The card before has left its own transform behind, and these corners count from the
            // canvas.
            painter.SetTransform(glm::mat4(1));
            painter.DrawSliced(frame, {corner, corner + glm::vec2(90, 88)}, {0.3f, 0.56f, 0.82f, 1});
            painter.Fill({corner + 8.0f, corner + glm::vec2(82, 60)}, {0.1f, 0.2f, 0.3f, 1});
            // The text was arranged once at the origin, so the same meshes serve every card and
            // only this shift differs.
            glm::mat4 place(1);
            place[3] = {corner, 0, 1};
            painter.SetTransform(place);
            painter.SetClip({{0, 0}, {90, 88}});
            for (const TextMesh& mesh : layout.Info().meshes)
                painter.Draw(mesh, {});
            painter.ClearClip();
        }
        renderer.Draw(canvas);
    }

    // The order matters: the renderer takes the pictures, and the frame is looked up in them, so
    // both come after.
    Window window{{.size = size, .headless = true}};
    Pictures pictures{"."};
    Renderer renderer{pictures};
    PaperCity city;
    CanvasView canvas;
    TextLayout layout;
    Picture frame = *pictures.Find("frame");
};

static void Run(benchmark::State& state, bool hasCity, bool hasPanel)
{
    BusyStreet street;
    for (auto _ : state)
    {
        street.renderer.BeginFrame(BusyStreet::size);
        if (hasCity)
            street.DrawCity();
        if (hasPanel)
            street.DrawPanel();
        street.window.Swap();
    }
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["calls"] = street.renderer.Counts().drawCalls;
    state.counters["triangles"] = street.renderer.Counts().triangles;
}

static void DrawStreet(benchmark::State& state)
{
    Run(state, true, false);
}
BENCHMARK(DrawStreet)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

static void DrawPanel(benchmark::State& state)
{
    Run(state, false, true);
}
BENCHMARK(DrawPanel)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

static void DrawStreetWithPanel(benchmark::State& state)
{
    Run(state, true, true);
}
BENCHMARK(DrawStreetWithPanel)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
