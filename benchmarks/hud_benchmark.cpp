// What the HUD costs a frame while nothing changes: it writes its labels each time, which may take 0.05 ms, and counts
// for its badges, which may take 0.1 ms. And how long the player waits for his people: 10 ms.
#include "game/audio_hud/pnl_hud.h"
#include "game/audio_hud/ui_notification.h"
#include "game/capos/capo_service.h"
#include "game/capos/picker/pnl_capo_select.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <functional>

// In the city, with 32 people.
class BusyHud : public benchmark::Fixture
{
public:
    void SetUp(benchmark::State&) override
    {
        std::filesystem::remove_all(folder);
        program =
            std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder, .log = Severity::Error});
        StepUntil([] { return GameFSM::Exists() && GameFSM::FSM().CurrentStatePath() == "CityOverview.Overview"; });
        SaveGameService::SaveData().hudEnabled = true;
        auto& capos = Service::Get<CapoService>();
        while (CapoService::NumHiredCapos() < 32)
            capos.HireCapo(capos.MakeCapo(Rarity::Common));
    }
    void TearDown(benchmark::State&) override { program.reset(); }

protected:
    void StepUntil(const std::function<bool()>& condition)
    {
        while (!condition())
            program->Step(1.0 / 60);
    }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }

private:
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-hud-benchmark";
    std::unique_ptr<Program> program;
};

BENCHMARK_DEFINE_F(BusyHud, Labels)(benchmark::State& state)
{
    HUD_Currency& currency = Panels().GetPanel<PNL_HUD>().CurrencyHud();
    for (auto _ : state)
        currency.RefreshCityLevel();
}
BENCHMARK_REGISTER_F(BusyHud, Labels)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(BusyHud, Badges)(benchmark::State& state)
{
    const std::vector<UINotification*> badges = Panels().GetPanel<PNL_HUD>().GetObject().FindAll<UINotification>();
    for (auto _ : state)
        for (UINotification* badge : badges)
            badge->QueryNotifications();
}
BENCHMARK_REGISTER_F(BusyHud, Badges)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(BusyHud, OpenCapoPicker)(benchmark::State& state)
{
    const Ref<CityBuilding_Purchasable> cafe(&*CityOverviewService::CityScene()->PurchasableBuildings().front());
    auto open = [&]
    {
        Panels().ShowCapoSelect(cafe, CityBuilding_Block::AssignableCapos,
                                PNL_CapoSelect::OnConfirmed([](const auto&) {}));
    };
    open(); // its cards are made once
    for (auto _ : state)
    {
        state.PauseTiming();
        Panels().Hide(UIPanelIds::CapoSelect);
        StepUntil([] { return !Panels().GetPanel(UIPanelIds::CapoSelect).IsOpen(); });
        state.ResumeTiming();
        open();
    }
}
BENCHMARK_REGISTER_F(BusyHud, OpenCapoPicker)->Unit(benchmark::kMillisecond);
