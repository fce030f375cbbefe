// What missions cost: three cards 5 µs a frame, the tables of three cities 2 ms at the login, and their panel opens in
// 5 ms.
#include "benchmarks/busy_city.h"
#include "game/city/city_overview_service.h"
#include "game/missions/mission_service.h"
#include "game/state/csv_loader.h"

BENCHMARK_DEFINE_F(BusyCity, LookAtThreeMissions)(benchmark::State& state)
{
    auto& missions = Service::Get<MissionService>();
    for (auto _ : state)
        for (int card = 0; card < missions.MaxConcurrentMissionCount(); ++card)
        {
            // Each pool must hold a mission, as it is dereferenced. Progress is looked at only
            // where the requirements aren't met, because || stops at the first true.
            const MissionRef mission = missions.GetActiveMissionForPool(card);
            benchmark::DoNotOptimize(missions.AreRequirementsMet(*mission) || missions.GetProgress(*mission).IsMet());
        }
}
BENCHMARK_REGISTER_F(BusyCity, LookAtThreeMissions)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(BusyCity, ReadMissionTables)(benchmark::State& state)
{
    const std::vector<CitySettings>& cities = Service::Get<CityOverviewService>().AllCitySettings();
    for (auto _ : state)
    {
        // Without this, later rounds could find the tables already loaded and would not measure
        // the reading.
        CSVLoader::ResetLoadedCSVs();
        // One round reads the tables of all cities together, so the time is their sum.
        for (size_t city = 0; city < cities.size(); ++city)
            benchmark::DoNotOptimize(MissionTables::Read(int(city), cities[city]));
    }
}
BENCHMARK_REGISTER_F(BusyCity, ReadMissionTables)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, OpenMissions)(benchmark::State& state)
{
    Panels().Show(UIPanelIds::Missions); // its pictures are loaded once
    for (auto _ : state)
    {
        // Closing is left out of the time. The panel must be closed entirely before the clock runs
        // again, else Show would meet one that is still on its way out.
        state.PauseTiming();
        Panels().Hide(UIPanelIds::Missions);
        StepUntil([] { return Panels().GetPanel(UIPanelIds::Missions).IsPanelClosed(); });
        state.ResumeTiming();
        Panels().Show(UIPanelIds::Missions);
        // The first frame after Show belongs to the measured time.
        Step();
    }
}
BENCHMARK_REGISTER_F(BusyCity, OpenMissions)->Unit(benchmark::kMillisecond);
