// What the HUD costs a frame while nothing changes: it writes its labels each time, and counts for its badges.
#include "game/audio_hud/pnl_hud.h"
#include "game/audio_hud/ui_notification.h"
#include "game/capos/capo_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>

// In the city, with 32 people.
static PNL_HUD& OpenHud()
{
    static const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-hud-benchmark";
    static std::unique_ptr<Program> program;
    program.reset();
    std::filesystem::remove_all(folder);
    program = std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder, .log = Severity::Error});
    while (!GameFSM::Exists() || GameFSM::FSM().CurrentStatePath() != "CityOverview.Overview")
        program->Step(1.0 / 60);
    SaveGameService::SaveData().hudEnabled = true;
    auto& capos = Service::Get<CapoService>();
    while (CapoService::NumHiredCapos() < 32)
        capos.HireCapo(capos.MakeCapo(Rarity::Common));
    return Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_HUD>();
}

static void HudLabels(benchmark::State& state)
{
    HUD_Currency& currency = OpenHud().CurrencyHud();
    for (auto _ : state)
        currency.RefreshCityLevel();
}
BENCHMARK(HudLabels)->Unit(benchmark::kMicrosecond);

static void HudBadges(benchmark::State& state)
{
    const std::vector<UINotification*> badges = OpenHud().GetObject().FindAll<UINotification>();
    for (auto _ : state)
        for (UINotification* badge : badges)
            badge->QueryNotifications();
}
BENCHMARK(HudBadges)->Unit(benchmark::kMicrosecond);
