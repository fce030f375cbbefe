/*
 * Brings the whole program without a window into a city and holds it there, so that benchmarks can
 * step and draw it. BusyGame starts it on an emptied folder, waits for the overview, fills the
 * save and lets the scene settle; when destroyed it takes back the static flag that it has set.
 * BusyCity wraps it as a fixture, with a new game for each run, and can time how a panel opens.
 * All games use the same folder, so there must be one at a time: a second would delete the files
 * of the first.
 */
#pragma once

#include "engine/core/errors.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/narrative/narrative_service.h"
#include "game/program/program.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <functional>

// The game in one of its cities, with 32 people. Nothing opens by itself and nobody speaks: what is measured is what
// stands there. With a size somebody looks at it.
class BusyGame
{
public:
    explicit BusyGame(std::optional<glm::ivec2> size = {}, int city = 0)
    {
        std::filesystem::remove_all(folder);
        // Set before the program exists, so that it holds from the first step. It is static and
        // would outlive this game, which is why the destructor clears it.
        TutorialState::BypassFTUE = true;
        program = std::make_unique<Program>(ProgramOptions{.headless = true,
                                                           .dataFolder = folder,
                                                           .screenshot = size ? "none.png" : "",
                                                           .size = size,
                                                           .log = Severity::Error});
        StepUntil([] { return IsIn("CityOverview.Overview"); });
        SaveGameService::SaveData().hudEnabled = true;
        // The arrival stories of places 0 to 7 count as seen, so none of them begins to play
        // during a measurement.
        for (int place = 0; place < 8; ++place)
            SaveGameService::SaveData().viewedNarrativeHashList.push_back(NarrativeService::IdOf(place, "arriving"));
        auto& capos = Service::Get<CapoService>();
        // Counts everybody who is hired, so people whom the start has already given are part of
        // the 32.
        while (CapoService::NumHiredCapos() < 32)
            capos.HireCapo(capos.MakeCapo(Rarity::Common));
        // MoveTo ends with its own five seconds of rest, so both ways leave a settled scene.
        if (city > 0)
            MoveTo(city);
        else
            Run(5);
    }
    ~BusyGame()
    {
        // The program ends while the flag is still set and before the other members are destroyed.
        program.reset();
        TutorialState::BypassFTUE = false;
    }

    static bool IsIn(std::string_view state) { return GameFSM::Exists() && GameFSM::FSM().CurrentStatePath() == state; }
    void MoveTo(int city)
    {
        Service::Get<CityOverviewService>().SetCity(city);
        // The old city is in the same state as the new one. Without first waiting until that state
        // is left, the next wait would be over at once, still in the old city.
        StepUntil([] { return !IsIn("CityOverview.Overview"); });
        StepUntil(
            []
            {
                Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::ClaimReward); // the city greets him
                return IsIn("CityOverview.Overview") && !CitySceneState::IsCityTransitionInProgress;
            });
        Run(5); // until the loading screen has gone
    }
    void Step() { program->Step(1.0 / 60); }
    void Run(double seconds)
    {
        // Seconds of the game, not of the clock: 5 makes 300 steps. A fraction of a step is
        // rounded up, so 0.01 makes one.
        for (int i = 0; i < seconds * 60; ++i)
            Step();
    }
    void StepUntil(const std::function<bool()>& condition)
    {
        // Five minutes of the game, or 18,000 steps. After them an exception ends the wait, which
        // could otherwise hang the benchmark. The condition is asked before the first step, so one
        // that already holds costs none.
        static constexpr int mostSteps = 60 * 300;
        for (int i = 0; !condition(); ++i)
        {
            if (i == mostSteps)
                throw InvalidOperationError("What is measured doesn't begin");
            Step();
        }
    }
    void LetVisitorsIn() { nothingOpens.reset(); } // the player is free only where he may be disturbed
    void Draw() { program->Draw(); }
    // With PICTURE=/tmp/seen- in the environment, one can look at what was measured.
    void SavePicture(const std::string& name)
    {
        if (const char* file = getenv("PICTURE"))
            program->SaveScreenshot(file + name + ".png");
    }

private:
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-busy-game";
    // Made with the members, before the constructor's body starts the program, so it is in force
    // from the beginning until LetVisitorsIn drops it.
    std::optional<DoNotDisturb> nothingOpens{std::in_place};
    std::unique_ptr<Program> program;
};

// In the first city.
class BusyCity : public benchmark::Fixture
{
public:
    // The size is read here and not at construction, so a derived fixture can set it in its
    // constructor.
    void SetUp(benchmark::State&) override { game.emplace(size); }
    void TearDown(benchmark::State&) override { game.reset(); }

protected:
    static bool IsIn(std::string_view state) { return BusyGame::IsIn(state); }
    void Step() { game->Step(); }
    void Draw() { game->Draw(); }
    void LetVisitorsIn() { game->LetVisitorsIn(); }
    void StepUntil(const std::function<bool()>& condition) { game->StepUntil(condition); }
    // Times Show alone. Hiding may take several frames, so the clock rests until the panel is
    // really closed; otherwise Show would meet a panel that is still open.
    void MeasureOpening(benchmark::State& state, PanelID panel)
    {
        for (auto _ : state)
        {
            state.PauseTiming();
            Panels().Hide(panel);
            StepUntil([&] { return !Panels().GetPanel(panel).IsOpen(); });
            state.ResumeTiming();
            Panels().Show(panel);
        }
    }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }

    std::optional<glm::ivec2> size; // of a window that somebody looks at

private:
    std::optional<BusyGame> game;
};
