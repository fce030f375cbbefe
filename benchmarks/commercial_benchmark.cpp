// A commercial, as somebody sees it who has no graphics card: it opens in 10 ms, and makes 30 pictures a second.
#include "benchmarks/busy_city.h"
#include "game/ads/commercial.h"
#include "game/ads/panels/pnl_commercial.h"

class Cinema : public BusyCity
{
public:
    Cinema() { size = {1280, 720}; }

protected:
    static PNL_Commercial& Screen() { return Panels().GetPanel<PNL_Commercial>(); }
};

BENCHMARK_DEFINE_F(Cinema, OpenCommercial)(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        Screen().Close();
        StepUntil([] { return Screen().IsPanelClosed(); });
        state.ResumeTiming();
        Screen().Play(Programme::Next(), {});
        Step();
    }
}
BENCHMARK_REGISTER_F(Cinema, OpenCommercial)->Unit(benchmark::kMillisecond);

// From the curtain to the gong, and back to the city.
BENCHMARK_DEFINE_F(Cinema, WholeCommercial)(benchmark::State& state)
{
    double pictures = 0;
    for (auto _ : state)
    {
        Screen().Play(Programme::Next(), {});
        do
        {
            Step();
            Draw();
            ++pictures;
        } while (!Screen().IsPanelClosed());
    }
    state.counters["pictures"] = benchmark::Counter(pictures, benchmark::Counter::kIsRate);
}
BENCHMARK_REGISTER_F(Cinema, WholeCommercial)->UseRealTime()->Unit(benchmark::kMillisecond);
