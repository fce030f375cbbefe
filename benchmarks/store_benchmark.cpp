// How long the player waits for other goods on the shelf "Today only", with all that is written there: 2 ms.
#include "benchmarks/busy_city.h"
#include "engine/ui/label.h"
#include "game/store/panels/ui_timed_store.h"

BENCHMARK_DEFINE_F(BusyCity, ShowNewShelf)(benchmark::State& state)
{
    SaveGameService::SaveData().CityData.CityIndex = 4;
    Panels().Show(UIPanelIds::Store);
    Step();
    auto& shelf = *Panels().GetPanel(UIPanelIds::Store).GetObject().FindAll<UI_TimedStore>().front();
    for (auto _ : state)
    {
        TimedStore::StartNewDay();
        shelf.RefreshTimedStoreItems();
        for (const Label* text : shelf.GetObject().FindAll<Label>())
            benchmark::DoNotOptimize(text->Info().lines.size());
    }
    state.counters["things"] = double(TimedStore::Offers().size());
}
BENCHMARK_REGISTER_F(BusyCity, ShowNewShelf)->Unit(benchmark::kMillisecond);
