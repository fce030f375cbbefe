#include "engine/core/log.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/services/service.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>

// A game with a family of fifty.
class LargeFamily : public benchmark::Fixture
{
public:
    void SetUp(benchmark::State&) override
    {
        program = std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder});
        while (!Service::TryGet<CapoService>())
            program->Step(1.0 / 60);
        SaveGameService::ReplaceSaveData({});
        for (int i = 0; i < 50; ++i)
        {
            auto capo = Service::Get<CapoService>().MakeCapo(Rarity(i % 4), 1 + i * 7 % 50);
            capo->EquippedWeapon->level = capo->Level;
            CapoService::HiredCapos().push_back(capo);
        }
    }
    void TearDown(benchmark::State&) override
    {
        SaveGameService::ReplaceSaveData({});
        program.reset();
        std::filesystem::remove_all(folder);
    }

private:
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-family-benchmark";
    Log::Capture quiet;
    std::unique_ptr<Program> program;
};

// Lists of capos do so whenever they open. May take 0.2 ms.
BENCHMARK_DEFINE_F(LargeFamily, SortFiftyCaposByPower)(benchmark::State& state)
{
    for (auto _ : state)
    {
        std::vector<std::pair<double, std::shared_ptr<Capo>>> capos;
        for (const auto& capo : CapoService::HiredCapos())
            capos.emplace_back(PowerLevelService::GetCapoPowerLevel(*capo), capo);
        std::ranges::sort(capos, std::greater(), &std::pair<double, std::shared_ptr<Capo>>::first);
        benchmark::DoNotOptimize(capos);
    }
}
BENCHMARK_REGISTER_F(LargeFamily, SortFiftyCaposByPower)->Unit(benchmark::kMicrosecond);

// Badges ask in each frame. May take 0.1 ms.
BENCHMARK_DEFINE_F(LargeFamily, AskWhetherACapoCanBeUpgraded)(benchmark::State& state)
{
    for (auto _ : state)
        for (const auto& capo : CapoService::HiredCapos())
            benchmark::DoNotOptimize(capo->CanLevelUp() || capo->CanRankUp());
}
BENCHMARK_REGISTER_F(LargeFamily, AskWhetherACapoCanBeUpgraded)->Unit(benchmark::kMicrosecond);

// What his health costs in each frame.
BENCHMARK_DEFINE_F(LargeFamily, UpdateFiftyCapos)(benchmark::State& state)
{
    for (auto _ : state)
        for (const auto& capo : CapoService::HiredCapos())
            capo->UpdateStatus();
}
BENCHMARK_REGISTER_F(LargeFamily, UpdateFiftyCapos)->Unit(benchmark::kMicrosecond);
