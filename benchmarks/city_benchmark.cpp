#include "engine/ui/input.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/travel/pnl_city_saga_map.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/narrative/narrative_events.h"
#include "game/narrative/narrative_graph.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <filesystem>

// A city with all its businesses at level 300, four capos at each.
static std::unique_ptr<Program> StartInCity(int city, const std::string& screenshot = "", glm::ivec2 size = {1280, 720})
{
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-city-benchmark";
    std::filesystem::remove_all(folder);
    auto program = std::make_unique<Program>(ProgramOptions{
        .headless = true, .dataFolder = folder, .screenshot = screenshot, .size = size, .log = Severity::Error});
    auto run = [&](int frames)
    {
        for (int i = 0; i < frames; ++i)
            program->Step(1.0 / 60);
    };
    run(600);
    if (city > 0)
        Service::Get<CityOverviewService>().SetCity(city);
    run(900);
    SaveGameService::SetSaveGameToDiskEnabled(false);
    for (const Ref<CityBuilding_Block>& building : CityOverviewService::CityScene()->PurchasableBuildings())
    {
        Service::Get<CityOverviewService>().PurchaseBuilding(*building);
        building->Record()->Level = 300;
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
    std::unique_ptr<Program> program = StartInCity(2);
    for (auto _ : state)
        benchmark::DoNotOptimize(Service::Get<CityOverviewService>().CurrencyPerMinute_NonZero());
    SaveGameService::SetSaveGameToDiskEnabled(true);
}
BENCHMARK(IncomeAMinute)->Unit(benchmark::kMicrosecond);

// Two people talk over the fullest city. Opening may take 10 ms, a picture 33.
static void Converse(benchmark::State& state, bool isOpening)
{
    std::unique_ptr<Program> program = StartInCity(7, "none.png");
    const auto story = NarrativeGraph::Read(Json::Parse(R"([{ "speaker": "Tino", "text": "Story_8_Arriving_2" },
                                                            { "speaker": "Rival", "text": "Story_8_TheEnd_1" }])"),
                                            "two people");
    auto talk = [&] { EventManager::Fire(NarrativeEvents::RequestNarrative{story, story}, story); };
    talk();
    for (int i = 0; i < 60; ++i)
        program->Step(1.0 / 60);
    program->Draw();
    for (auto _ : state)
    {
        if (isOpening)
            talk();
        program->Step(1.0 / 60);
        if (!isOpening)
            program->Draw();
    }
    SaveGameService::SetSaveGameToDiskEnabled(true);
}
BENCHMARK_CAPTURE(Converse, Opens, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Converse, Picture, false)->Unit(benchmark::kMillisecond)->UseRealTime();

// Twelve businesses with their widgets, against the same city without them. May take 0.05 ms; an hour 15 seconds.
static void FrameOfACity(benchmark::State& state)
{
    std::unique_ptr<Program> program = StartInCity(2);
    if (state.range(0) == 0)
    {
        World::Current().FindObject("Widgets")->SetActive(false);
        Service::Get<CityOverviewService>().LeaveCity();
    }
    for (auto _ : state)
        program->Step(1.0 / 60);
    state.counters["hour"] = benchmark::Counter(double(state.iterations()) / (3600 * 60),
                                                benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    SaveGameService::SetSaveGameToDiskEnabled(true);
}
BENCHMARK(FrameOfACity)->ArgName("businesses")->Arg(0)->Arg(12)->Unit(benchmark::kMicrosecond);

// What a player with such a city sees, from as far away as he can get. Shall be 30 pictures a second.
static void PictureOfACity(benchmark::State& state)
{
    std::unique_ptr<Program> program =
        StartInCity(int(state.range(0)), "unnamed.png", {int(state.range(1)), int(state.range(1) * 9 / 16)});
    for (int i = 0; i < 300; ++i)
    {
        if (i < 60)
            Input::Wheel({640, 360}, -1);
        program->Step(1.0 / 60);
    }
    program->Draw();
    for (auto _ : state)
    {
        program->Step(1.0 / 60);
        program->Draw();
    }
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    if (const char* file = getenv("PICTURE"))
        program->SaveScreenshot(file + std::to_string(state.range(0)) + ".png");
    SaveGameService::SetSaveGameToDiskEnabled(true);
}
static void EachCity(benchmark::internal::Benchmark* pictures)
{
    const std::filesystem::directory_iterator files(SOURCE_FOLDER "/content/cities");
    const auto pages =
        std::ranges::count_if(files, [](const auto& file) { return file.path().extension() == ".city"; });
    for (int city = 0; city < pages; ++city)
        for (int width : {1280, 1920})
            pictures->Args({city, width});
}
BENCHMARK(PictureOfACity)
    ->ArgNames({"city", "width"})
    ->Apply(EachCity)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

// A map on the don's desk, while he looks at it and while he leafs to the other one. Shall be 30 pictures a second.
static void PictureOfTheMap(benchmark::State& state)
{
    std::unique_ptr<Program> program = StartInCity(3, "unnamed.png");
    auto& map =
        dynamic_cast<PNL_CitySagaMap&>(Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_SagaMap));
    for (int i = 0; i < 60; ++i)
        program->Step(1.0 / 60);
    program->Draw();
    int frame = 0;
    for (auto _ : state)
    {
        if (state.range(0) && frame++ % 24 == 0) // as long as a sheet slides
            map.VisibleCityMapIndex() > 0 ? map.UI_GoToPreviousCity() : map.UI_GoToNextCity();
        program->Step(1.0 / 60);
        program->Draw();
    }
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    SaveGameService::SetSaveGameToDiskEnabled(true);
}
BENCHMARK(PictureOfTheMap)
    ->ArgName("slides")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();
