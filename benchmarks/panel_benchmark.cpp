/*
 * Measures what panels cost in a running city: building every panel from its template, showing and
 * hiding one, stepping frames with ten shown, and switching the language with those ten. The first
 * two use the BusyCity fixture as it is. The others derive from it, and show their panels in
 * SetUp, before any timing begins.
 */
#include "benchmarks/busy_city.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

// As when the program starts: nothing is read yet.
BENCHMARK_DEFINE_F(BusyCity, LoadAllPanels)(benchmark::State& state)
{
    const std::vector<UIPanel*> panels = Panels().GetPanels<UIPanel>();
    for (auto _ : state)
    {
        // Inside the timed loop, so that each round reads the templates again; cleared before the
        // loop, only the first round would pay for it.
        Templates::ClearCache();
        for (const UIPanel* panel : panels)
            Instantiate("panels/" + ToText(panel->PanelId()), nullptr, false).DestroyNow();
    }
    state.counters["panels"] = double(panels.size());
}
BENCHMARK_REGISTER_F(BusyCity, LoadAllPanels)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, ShowAndHideAPanel)(benchmark::State& state)
{
    for (auto _ : state)
    {
        Panels().Show(UIPanelIds::Missions);
        Panels().Hide(UIPanelIds::Missions);
    }
}
BENCHMARK_REGISTER_F(BusyCity, ShowAndHideAPanel)->Unit(benchmark::kMicrosecond);

class TenPanels : public BusyCity
{
public:
    void SetUp(benchmark::State& state) override
    {
        BusyCity::SetUp(state);
        for (PanelID id : {UIPanelIds::Missions, UIPanelIds::Store, UIPanelIds::Inventory, UIPanelIds::Account_Debug,
                           UIPanelIds::Account_Settings, UIPanelIds::CapoSelect, UIPanelIds::MissionInfo,
                           UIPanelIds::Survey, UIPanelIds::CapoInfo, UIPanelIds::CityOverview_SagaMap})
            Panels().Show(id);
        // Whatever the panels do in their first 60 frames stays out of the figures.
        for (int i = 0; i < 60; ++i)
            Step();
    }
};

BENCHMARK_DEFINE_F(TenPanels, Frame)(benchmark::State& state)
{
    for (auto _ : state)
        Step();
}
BENCHMARK_REGISTER_F(TenPanels, Frame)->Unit(benchmark::kMicrosecond);

// With every text laid out anew, as the next picture needs it.
BENCHMARK_DEFINE_F(TenPanels, SwitchLanguage)(benchmark::State& state)
{
    for (auto _ : state)
    {
        // Asks for the number after the current one, so that a round doesn't set the language it
        // already has.
        LocManager::SetLanguage(LocLanguageFromNumber(int(LocManager::CurrentLanguage()) + 1));
        Step();
        for (const UILocLabelTextMesh* text : World::Current().FindAll<UILocLabelTextMesh>())
            benchmark::DoNotOptimize(text->GetLabel().Info().lines.size());
    }
    LocManager::SetLanguage(LocLanguages::English);
}
BENCHMARK_REGISTER_F(TenPanels, SwitchLanguage)->Unit(benchmark::kMillisecond);
