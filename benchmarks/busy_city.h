#pragma once

#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/narrative/narrative_service.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <functional>

// In the city, with 32 people.
class BusyCity : public benchmark::Fixture
{
public:
    void SetUp(benchmark::State&) override
    {
        std::filesystem::remove_all(folder);
        program = std::make_unique<Program>(ProgramOptions{.headless = true,
                                                           .dataFolder = folder,
                                                           .screenshot = size ? "none.png" : "",
                                                           .size = size,
                                                           .log = Severity::Error});
        StepUntil([] { return IsIn("CityOverview.Overview"); });
        SaveGameService::SaveData().hudEnabled = true;
        SaveGameService::SaveData().loginRewards_FirstWeekClaimed.resize(7); // nothing opens by itself
        SaveGameService::SaveData().loginRewards_Claimed.resize(28);
        for (int city : {0, 1})
            SaveGameService::SaveData().viewedNarrativeHashList.push_back(NarrativeService::IdOf(city, "arriving"));
        auto& capos = Service::Get<CapoService>();
        while (CapoService::NumHiredCapos() < 32)
            capos.HireCapo(capos.MakeCapo(Rarity::Common));
    }
    void TearDown(benchmark::State&) override { program.reset(); }

protected:
    static bool IsIn(std::string_view state) { return GameFSM::Exists() && GameFSM::FSM().CurrentStatePath() == state; }
    void Step() { program->Step(1.0 / 60); }
    void Draw() { program->Draw(); }
    void StepUntil(const std::function<bool()>& condition)
    {
        while (!condition())
            Step();
    }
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
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-busy-city";
    std::unique_ptr<Program> program;
};
