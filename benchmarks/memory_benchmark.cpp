// How much memory the game takes in the city, with pictures and music: 200 MB at most.
#include "benchmarks/busy_city.h"
#include "engine/sound/sound_device.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <fstream>

// Megabytes of this process, by what lies in them. Here a program draws in place of a graphics card: its own code
// doesn't count, but the textures do, which would else lie in the card.
struct Memory
{
    double game = 0;
    double driver = 0;

    Memory()
    {
        std::ifstream maps("/proc/self/smaps");
        bool isDriver = false;
        for (std::string line; std::getline(maps, line);)
        {
            if (line.find('-') < line.find(' ')) // "7f3a…-7f3b… r-xp … FILE" begins another piece
                isDriver = line.find("libLLVM") != line.npos || line.find("/dri/") != line.npos;
            else if (line.starts_with("Rss:"))
                (isDriver ? driver : game) += std::stod(line.substr(4)) / 1024;
        }
    }
};

static void Tell(benchmark::State& state, double limit)
{
    const Memory memory;
    state.counters["MB"] = memory.game;
    state.counters["driverMB"] = memory.driver;
    if (memory.game > limit)
        state.SetLabel("The game takes too much memory");
}

static void MemoryInTheCity(benchmark::State& state)
{
    constexpr double limit = 200;
    constexpr int frames = 900; // until the pictures of the start are gone
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-memory-benchmark";
    std::filesystem::remove_all(folder);
    setenv("SDL_AUDIODRIVER", "dummy", 1); // plays, and nobody hears it
    for (auto _ : state)
    {
        Program program({.headless = true,
                         .dataFolder = folder,
                         .screenshot = "none.png",
                         .size = glm::ivec2(320, 180),
                         .log = Severity::Error});
        const std::unique_ptr<SoundDevice> sound = SoundDevice::Open();
        int shown = 0;
        while (shown < frames)
        {
            program.Step(1.0 / 30);
            program.Draw();
            shown += GameFSM::Exists() && GameFSM::FSM().CurrentStatePath() == "CityOverview.Overview";
        }
        Tell(state, limit);
    }
}
BENCHMARK(MemoryInTheCity)->Iterations(1)->Unit(benchmark::kSecond);

// What one city showed goes with it: 300 MB at most after all eight, in one sitting.
static void MemoryAfterEightCities(benchmark::State& state)
{
    for (auto _ : state)
    {
        BusyGame game(glm::ivec2(320, 180));
        for (int city = 1; city < 8; ++city)
        {
            game.MoveTo(city);
            for (PanelID panel : {UIPanelIds::Store, UIPanelIds::Inventory, UIPanelIds::CapoSelect})
            {
                Service::Get<DunmarrowUIPanelService>().Show(panel);
                for (int i = 0; i < 60; ++i)
                {
                    game.Step();
                    game.Draw();
                }
                Service::Get<DunmarrowUIPanelService>().Hide(panel);
            }
        }
        Tell(state, 300);
    }
}
BENCHMARK(MemoryAfterEightCities)->Iterations(1)->Unit(benchmark::kSecond);
