// What the player waits for before a fight: the choice of his team opens in 20 ms, the ladder of debts in 5, and a list
// of 60 cards fills in 10.
// In a fight the strip with the faces may take 0.1 ms a frame: that is what the two kinds of frames differ by.
#include "benchmarks/busy_city.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/cards/item_select.h"
#include "game/shootout/panels/hud_shootout.h"
#include "game/shootout/panels/pnl_pre_shootout.h"

static ShootoutInfo AnyFight()
{
    const CitySettings& city = Service::Get<CityOverviewService>().CurrentCitySettings();
    const auto block = std::ranges::find_if(city.Buildings, &BuildingMetadata::HasShootout);
    ShootoutInfo fight = ShootoutInfo::ForBlock(city, 0, block->Guid);
    fight.PlayerCapos.assign(CapoService::HiredCapos().begin(), CapoService::HiredCapos().begin() + 4);
    return fight;
}

// Before the choice opens
static void SelectRivalBlock()
{
    const auto& blocks = CityOverviewService::CityScene()->PurchasableBuildings();
    const auto block = std::ranges::find_if(blocks, [](const auto& b) { return b->Metadata().HasShootout(); });
    CityOverviewService::CityScene()->SelectBuilding(**block);
}

BENCHMARK_DEFINE_F(BusyCity, OpenTeamChoice)(benchmark::State& state)
{
    SelectRivalBlock();
    MeasureOpening(state, UIPanelIds::CityOverview_PreShootout);
}
BENCHMARK_REGISTER_F(BusyCity, OpenTeamChoice)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, OpenLadderOfDebts)(benchmark::State& state)
{
    SaveGameService::SaveData().HasSeenDebtCollector = true;
    SaveGameService::SaveData().DebtCollectorIndex = 95;
    MeasureOpening(state, UIPanelIds::Mansion_DebtCollectors);
}
BENCHMARK_REGISTER_F(BusyCity, OpenLadderOfDebts)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, ListSixtyCards)(benchmark::State& state)
{
    auto& capos = Service::Get<CapoService>();
    while (CapoService::NumHiredCapos() < 60)
        capos.HireCapo(capos.MakeCapo(Rarity::Common));
    SelectRivalBlock();
    auto* list = Panels().Show(UIPanelIds::CityOverview_PreShootout).GetObject().FindInChildren<ItemSelect>();
    for (auto _ : state)
        list->ShowCapos({.onHiredCapoSelected = [](const auto&) {}});
}
BENCHMARK_REGISTER_F(BusyCity, ListSixtyCards)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, FightFrame)(benchmark::State& state)
{
    GameFSM::FSM().ChangeState("ShootOut", AnyFight());
    StepUntil([] { return IsIn("ShootOut.Gameplay_Main"); });
    auto* strip = Panels().GetPanel(UIPanelIds::HUD).GetObject().FindInChildren<HUD_Shootout>();
    strip->GetObject().SetActive(state.range(0));
    for (auto _ : state)
        Step();
}
BENCHMARK_REGISTER_F(BusyCity, FightFrame)
    ->ArgName("strip")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(300)
    ->Unit(benchmark::kMicrosecond);
