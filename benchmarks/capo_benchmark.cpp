/*
 * Measures what a family of fifty costs: sorting it, asking about upgrades, updating it, and
 * opening the panels that show it. LargeFamily starts a real program for each run, waits for the
 * city, and then replaces the save and fills the list of hired people itself. The benchmarks read
 * that list through CapoService, and do their own preparations before the timed loop. The save is
 * emptied again before the program ends, and the folder goes last.
 */
#include "engine/core/log.h"
#include "game/family/panels/pnl_inventory.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/services/service.h"
#include "game/program/program.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>

// A game with a family of fifty.
class LargeFamily : public benchmark::Fixture
{
public:
    void SetUp(benchmark::State&) override
    {
        program = std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder});
        // The save is replaced only after the scene has become active, so that nothing the start
        // has put into it is counted among the fifty.
        while (!CitySceneState::SceneActive)
            program->Step(1.0 / 60);
        SaveGameService::ReplaceSaveData({});
        for (int i = 0; i < 50; ++i)
        {
            // The product is taken before the remainder, and 7 shares no factor with 50, so each
            // level from 1 to 50 comes up once, in mixed order: i = 8 gives 56 % 50 = 6, thus
            // level 7. The rarities take turns, which makes 13 people of each of the first two and
            // 12 of each of the others.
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

protected:
    std::unique_ptr<Program> program;

private:
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-family-benchmark";
    Log::Capture quiet;
};

// Lists of capos do so whenever they open. May take 0.2 ms.
BENCHMARK_DEFINE_F(LargeFamily, SortFiftyCaposByPower)(benchmark::State& state)
{
    for (auto _ : state)
    {
        // The power is worked out once for each capo and kept beside him. Asked for within the
        // comparison, it would be worked out again and again during the sort.
        std::vector<std::pair<double, std::shared_ptr<Capo>>> capos;
        for (const auto& capo : CapoService::HiredCapos())
            capos.emplace_back(PowerLevelService::GetCapoPowerLevel(*capo), capo);
        // Strongest first. Only the number is compared, so capos of equal power may come in any
        // order.
        std::ranges::sort(capos, std::greater(), &std::pair<double, std::shared_ptr<Capo>>::first);
        benchmark::DoNotOptimize(capos);
    }
}
BENCHMARK_REGISTER_F(LargeFamily, SortFiftyCaposByPower)->Unit(benchmark::kMicrosecond);

// Badges ask in each frame. May take 0.1 ms.
BENCHMARK_DEFINE_F(LargeFamily, AskWhetherACapoCanBeUpgraded)(benchmark::State& state)
{
    // The second question is asked only where the first is answered with no, so a capo who can
    // level up costs less than one who can't.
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

// May take 2 ms.
BENCHMARK_DEFINE_F(LargeFamily, OpenADossier)(benchmark::State& state)
{
    // A copy, so the list that is handed to the panel stays the same whatever happens to the
    // family.
    const auto capos = CapoService::HiredCapos();
    size_t next = 0;
    for (auto _ : state)
    {
        // The index grows before it is used: the passes show capos 1, 2 and so on to 49, then 0.
        // Neighbouring passes thus show different people. Hiding is part of the measured time.
        CapoService::ShowDetails(UIPanelIds::Mansion_CapoDetails, capos[++next % capos.size()], capos);
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Mansion_CapoDetails);
    }
}
BENCHMARK_REGISTER_F(LargeFamily, OpenADossier)->Unit(benchmark::kMillisecond);

// Without a dossier, and with an open one, which may add 0.05 ms.
BENCHMARK_DEFINE_F(LargeFamily, FrameWithADossier)(benchmark::State& state)
{
    if (state.range(0))
        CapoService::ShowDetails(UIPanelIds::Mansion_CapoDetails, CapoService::HiredCapos().front());
    // A second of frames goes by untimed, so that the opening of the dossier isn't taken for the
    // cost of a usual frame.
    for (int frame = 0; frame < 60; ++frame)
        program->Step(1.0 / 60);
    for (auto _ : state)
        program->Step(1.0 / 60);
}
BENCHMARK_REGISTER_F(LargeFamily, FrameWithADossier)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// Everybody, and whoever may still come. May take 4 ms.
BENCHMARK_DEFINE_F(LargeFamily, OpenATabWithSixtyCards)(benchmark::State& state)
{
    // Ten more, at levels 1 to 10, make sixty. SetUp replaces the list before each run, so they
    // don't pile up.
    for (int i = 0; i < 10; ++i)
        CapoService::HiredCapos().push_back(Service::Get<CapoService>().MakeCapo(Rarity(i % 4), i + 1));
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.Show(UIPanelIds::Inventory);
    auto& inventory = panels.GetPanel<PNL_Inventory>(UIPanelIds::Inventory);
    for (auto _ : state)
        inventory.SetTab(CardRewardType::Capo, true);
}
BENCHMARK_REGISTER_F(LargeFamily, OpenATabWithSixtyCards)->Unit(benchmark::kMillisecond);
