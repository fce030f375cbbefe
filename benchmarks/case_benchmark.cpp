// What cases cost: ten are drawn and granted in 1 ms, without the save. Their panel opens in 20 ms, and shall make 30
// pictures a second without a graphics card.
#include "benchmarks/busy_city.h"
#include "game/family/cases/case_reveal.h"

BENCHMARK_DEFINE_F(BusyCity, DrawTenCases)(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(Service::Get<BriefcaseService>().OpenBriefcase(EBriefcaseTypes::Gold, 10));
}
BENCHMARK_REGISTER_F(BusyCity, DrawTenCases)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(BusyCity, OpenTenCases)(benchmark::State& state)
{
    const CaseReveal::Rewards rewards = Service::Get<BriefcaseService>().OpenBriefcase(EBriefcaseTypes::Gold, 10);
    SaveGameService::SaveData().CapoRevealQueue.clear();
    CaseReveal::ShowBundle(rewards); // its cards are made once
    for (auto _ : state)
    {
        state.PauseTiming();
        Panels().Hide(UIPanelIds::ItemOpening);
        StepUntil([] { return !Panels().GetPanel(UIPanelIds::ItemOpening).IsOpen(); });
        state.ResumeTiming();
        CaseReveal::ShowBundle(rewards);
    }
}
BENCHMARK_REGISTER_F(BusyCity, OpenTenCases)->Unit(benchmark::kMillisecond);

static void PicturesOfTenCases(benchmark::State& state)
{
    BusyGame game(glm::ivec2(1280, 720));
    CaseReveal::Rewards rewards = Service::Get<BriefcaseService>().OpenBriefcase(EBriefcaseTypes::Gold, 10);
    SaveGameService::SaveData().CapoRevealQueue.clear();
    CaseReveal::ShowBundle(std::move(rewards));
    for (auto _ : state)
    {
        game.Step();
        game.Draw();
    }
    state.counters["pictures"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(PicturesOfTenCases)->Iterations(150)->UseRealTime()->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
