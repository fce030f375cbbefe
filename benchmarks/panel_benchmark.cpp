#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

#include <benchmark/benchmark.h>

// The panel service with all panels of the game.
class GamePanels
{
public:
    GamePanels()
    {
        settings->ServiceTemplates = {Templates::Get("services/SVC_DunmarrowUIPanelService")};
        provider.SetServiceTypes({&ClassOf<DunmarrowUIPanelService>()});
        Task<> start = provider.InitServicesAsync();
        loop.Run(0.1);
        start.Result();
        panels = &Service::Get<DunmarrowUIPanelService>();
    }

    Log::Capture log;
    FrameLoop loop;
    World world;
    Ref<GameSettings> settings = New<GameSettings>();
    ServiceProvider provider{settings, false};
    DunmarrowUIPanelService* panels;
};

// As when the program starts: nothing is read yet.
static void LoadAllPanels(benchmark::State& state)
{
    for (auto _ : state)
    {
        Templates::ClearCache();
        SettingsAssets::ClearCache();
        GamePanels game;
        state.counters["panels"] = double(game.panels->GetPanels<UIPanel>().size());
    }
}
BENCHMARK(LoadAllPanels)->Unit(benchmark::kMillisecond);

static void ShowAndHideAPanel(benchmark::State& state)
{
    GamePanels game;
    for (auto _ : state)
    {
        game.panels->Show(UIPanelIds::Missions);
        game.panels->Hide(UIPanelIds::Missions);
    }
}
BENCHMARK(ShowAndHideAPanel)->Unit(benchmark::kMicrosecond);

static void ShowTenPanels(GamePanels& game)
{
    for (PanelID id : {UIPanelIds::Missions, UIPanelIds::Store, UIPanelIds::Inventory, UIPanelIds::Account_Debug,
                       UIPanelIds::Account_Settings, UIPanelIds::CapoSelect, UIPanelIds::MissionInfo,
                       UIPanelIds::Survey, UIPanelIds::CapoInfo, UIPanelIds::CityOverview_SagaMap})
        game.panels->Show(id);
    game.loop.Run(1);
}

static void FrameWithTenOpenPanels(benchmark::State& state)
{
    GamePanels game;
    ShowTenPanels(game);
    for (auto _ : state)
        game.loop.Step(1.0 / 60);
}
BENCHMARK(FrameWithTenOpenPanels)->Unit(benchmark::kMicrosecond);

// With every text laid out anew, as the next picture needs it.
static void SwitchLanguage(benchmark::State& state)
{
    GamePanels game;
    ShowTenPanels(game);
    for (auto _ : state)
    {
        LocManager::SetLanguage(LocLanguageFromNumber(int(LocManager::CurrentLanguage()) + 1));
        game.loop.Step(1.0 / 60);
        for (const UILocLabelTextMesh* text : game.world.FindAll<UILocLabelTextMesh>())
            benchmark::DoNotOptimize(text->GetLabel().Info());
    }
    LocManager::SetLanguage(LocLanguages::English);
}
BENCHMARK(SwitchLanguage)->Unit(benchmark::kMillisecond);
