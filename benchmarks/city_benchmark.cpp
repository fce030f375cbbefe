#include "game/capos/capo_service.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>

// The last city with all its businesses at level 300, four capos at each.
static std::unique_ptr<Program> StartInVelvetStreet()
{
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-city-benchmark";
    std::filesystem::remove_all(folder);
    auto program =
        std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder, .log = Severity::Error});
    auto run = [&](int frames)
    {
        for (int i = 0; i < frames; ++i)
            program->Step(1.0 / 60);
    };
    run(600);
    Service::Get<CityOverviewService>().SetCity(2);
    run(300);
    SaveGameService::SetSaveGameToDiskEnabled(false);
    for (const Ref<CityBuilding_Block>& building : CityOverviewService::CityScene()->PurchasableBuildings())
    {
        auto& records = CityOverviewService::cityData().BuildingData;
        records[building->InstanceGUID()] = BuildingData(building->InstanceGUID(), 300, BuildingStates::Owned);
        for (int i = 0; i < 4; ++i)
        {
            auto capo = Service::Get<CapoService>().MakeCapo(Rarity::Common, 20);
            Service::Get<CapoService>().HireCapo(capo);
            capo->AssignPatrolBuilding(building->InstanceGUID());
        }
    }
    run(120);
    return program;
}

// HUD and rewards always ask for it. May take 2 µs.
static void IncomeAMinute(benchmark::State& state)
{
    std::unique_ptr<Program> program = StartInVelvetStreet();
    for (auto _ : state)
        benchmark::DoNotOptimize(Service::Get<CityOverviewService>().CurrencyPerMinute_NonZero());
    SaveGameService::SetSaveGameToDiskEnabled(true);
}
BENCHMARK(IncomeAMinute)->Unit(benchmark::kMicrosecond);

// Twelve businesses with their widgets, against the same city without them. May take 0.05 ms.
static void FrameOfACity(benchmark::State& state)
{
    std::unique_ptr<Program> program = StartInVelvetStreet();
    if (state.range(0) == 0)
    {
        World::Current().FindObject("Widgets")->SetActive(false);
        Service::Get<CityOverviewService>().LeaveCity();
    }
    for (auto _ : state)
        program->Step(1.0 / 60);
    SaveGameService::SetSaveGameToDiskEnabled(true);
}
BENCHMARK(FrameOfACity)->ArgName("businesses")->Arg(0)->Arg(12)->Unit(benchmark::kMicrosecond);
