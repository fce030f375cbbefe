#include "benchmarks/busy_city.h"

#include "engine/loop/background.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"

// What a report with the whole state of the player costs the frame: 20 µs at most. It is written beside the frames.
BENCHMARK_DEFINE_F(BusyCity, Report)(benchmark::State& state)
{
    UserCoreData& save = SaveGameService::SaveData();
    for (CurrencyTypes type :
         {CurrencyTypes::Soft, CurrencyTypes::Hard, CurrencyTypes::Capo, CurrencyTypes::Perk, CurrencyTypes::Weapon})
        save.Currency[type] = save.CurrencyTotal[type] = save.CityData.CurrentCity().CurrencySpent[type] = 1e9 / 7;
    for (auto _ : state)
    {
        EventManager::Fire(BuildingEvent{2, 5, "Purchase"}, std::string("Benchmark"));
        state.PauseTiming();
        Background::Finish();
        state.ResumeTiming();
    }
}
BENCHMARK_REGISTER_F(BusyCity, Report)->Iterations(5000)->Unit(benchmark::kMicrosecond);
