// The small cards of everything that can be collected, drawn at the start: they may take 150 ms and 14 MB.
#include "engine/scene/templates.h"
#include "game/family/cards/runtime_ui_atlas_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"

#include <benchmark/benchmark.h>
#include <filesystem>

static void Atlases(benchmark::State& state)
{
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-atlas-benchmark";
    // The library may call this function several times to find its number of iterations. An empty
    // folder makes each call start the game in the same way.
    std::filesystem::remove_all(folder);
    Program program({.headless = true, .dataFolder = folder, .screenshot = "none.png", .log = Severity::Error});
    while (!GameFSM::Exists() || GameFSM::FSM().CurrentStatePath() != "CityOverview.Overview")
    {
        // A start that has failed never reaches the overview, and the loop would go on forever.
        if (GameFrameworkBootstrapper::StartFailed())
            return state.SkipWithError("The game doesn't start");
        program.Step(1.0 / 60);
    }
    const Ref<SceneObject> card = Templates::Get("widgets/small_card");
    double bytes = 0;
    for (auto _ : state)
    {
        // Begins anew in each pass, so that the counter tells the size of one set of atlases and
        // not of all passes together.
        bytes = 0;
        for (const auto& kind : RuntimeUIAtlasService::Kinds())
        {
            // The atlas is a temporary: its making and its destruction are both timed, and its
            // size is copied before it goes.
            const glm::vec2 size = RuntimeUIAtlas(*card, kind).Texture()->size;
            // Four bytes a pixel: 1024 x 1024 pixels come to 4 MB.
            bytes += size.x * size.y * 4;
        }
    }
    state.counters["MB"] = bytes / (1 << 20);
}
BENCHMARK(Atlases)->Unit(benchmark::kMillisecond);
