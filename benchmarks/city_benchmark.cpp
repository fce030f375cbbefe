#include "benchmarks/busy_city.h"
#include "engine/scene/world.h"
#include "engine/ui/input.h"
#include "game/city/city_overview_scene.h"
#include "game/city/travel/pnl_city_saga_map.h"
#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_events.h"
#include "game/narrative/narrative_graph.h"

#include <algorithm>
#include <filesystem>

// All businesses of a city are his, at level 300 and with four people at each.
class FullCity : public BusyGame
{
public:
    explicit FullCity(int city, std::optional<glm::ivec2> size = {}) : BusyGame(size, city)
    {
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
        Run(2);
    }
    ~FullCity() { SaveGameService::SetSaveGameToDiskEnabled(true); }
};

// HUD and rewards always ask for it. May take 2 µs.
static void IncomeAMinute(benchmark::State& state)
{
    FullCity city(2);
    for (auto _ : state)
        benchmark::DoNotOptimize(Service::Get<CityOverviewService>().CurrencyPerMinute_NonZero());
}
BENCHMARK(IncomeAMinute)->Unit(benchmark::kMicrosecond);

// Two people talk over the fullest city. Opening may take 10 ms, a picture 33.
static void Converse(benchmark::State& state, bool isOpening)
{
    FullCity city(7, glm::ivec2(1280, 720));
    const auto story = NarrativeGraph::Read(Json::Parse(R"([{ "speaker": "Tino", "text": "Story_8_Arriving_2" },
                                                            { "speaker": "Rival", "text": "Story_8_TheEnd_1" }])"),
                                            "two people");
    auto talk = [&] { EventManager::Fire(NarrativeEvents::RequestNarrative{story, story}, story); };
    talk();
    city.Run(1);
    city.Draw();
    for (auto _ : state)
    {
        if (isOpening)
            talk();
        city.Step();
        if (!isOpening)
            city.Draw();
    }
}
BENCHMARK_CAPTURE(Converse, Opens, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Converse, Picture, false)->Unit(benchmark::kMillisecond)->UseRealTime();

// Twelve businesses with their widgets, against the same city without them. May take 0.05 ms; an hour 15 seconds.
static void FrameOfACity(benchmark::State& state)
{
    FullCity city(2);
    if (state.range(0) == 0)
    {
        World::Current().FindObject("Widgets", true)->SetActive(false);
        Service::Get<CityOverviewService>().LeaveCity();
    }
    for (auto _ : state)
        city.Step();
    state.counters["hour"] = benchmark::Counter(double(state.iterations()) / (3600 * 60),
                                                benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(FrameOfACity)->ArgName("businesses")->Arg(0)->Arg(12)->Unit(benchmark::kMicrosecond);

// What a player with such a city sees, from as far away as he can get. Shall be 30 pictures a second.
static void PictureOfACity(benchmark::State& state)
{
    FullCity city(int(state.range(0)), glm::ivec2(state.range(1), state.range(1) * 9 / 16));
    for (int i = 0; i < 60; ++i)
    {
        Input::Wheel({640, 360}, -1);
        city.Step();
    }
    city.Run(4);
    city.Draw();
    for (auto _ : state)
    {
        city.Step();
        city.Draw();
    }
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    city.SavePicture(std::to_string(state.range(0)));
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
    FullCity city(3, glm::ivec2(1280, 720));
    auto& map =
        dynamic_cast<PNL_CitySagaMap&>(Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_SagaMap));
    city.Run(1);
    city.Draw();
    int frame = 0;
    for (auto _ : state)
    {
        if (state.range(0) && frame++ % 24 == 0) // as long as a sheet slides
            map.VisibleCityMapIndex() > 0 ? map.UI_GoToPreviousCity() : map.UI_GoToNextCity();
        city.Step();
        city.Draw();
    }
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(PictureOfTheMap)
    ->ArgName("slides")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();
