/*
 * Keeps the rows of a tab in step with the game. Each update compares the player's place and
 * number of houses with those of the last refresh, and a difference fills the lists anew before
 * the derived tab writes its states in OnRefresh. Helpers shared by the tabs stand here too.
 */
#include "game/devtools/panel/debug_tab.h"

#include "engine/core/errors.h"
#include "engine/core/value_types.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(DebugTab)
{
    c.Extends<Component>();
}

DebugTab::Place DebugTab::CurrentPlace()
{
    return {IsAtHome(), CitySceneState::SceneActive, CityOverviewService::CityIndex(),
            CityOverviewService::cityData().PurchasedBuildingsCount()};
}

void DebugTab::OnUpdate()
{
    if (CurrentPlace() != shownPlace)
        Refresh();
}

void DebugTab::Refresh()
{
    // Remembered first, so that the next update compares with this moment and does not refresh
    // again without a change.
    shownPlace = CurrentPlace();
    for (DebugRow* row : Rows().FindAll<DebugRow>())
        for (size_t i = 0; i < row->Fields().size(); ++i)
            if (const std::string& list = row->Fields()[i].list; !list.empty())
                row->SetOptions(i, Options(list));
    OnRefresh();
}

std::vector<DebugOption> DebugTab::Options(const std::string& list) const
{
    // Reached when a row names a list but its tab does not override Options, so a mistake in
    // content shows at the first refresh.
    throw ArgumentError(Format("The tab '{0}' has no list '{1}'", GetObject().name, list));
}

void DebugTab::ShowInstead(PanelID panel)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.Hide(UIPanelIds::CityOverview_DebugSettings);
    panels.Show(panel);
}

bool DebugTab::IsAtHome()
{
    return (CitySceneState::SceneActive || MansionSceneState::SceneActive) &&
           !Service::Get<CityOverviewService>().IsTravelling();
}

std::vector<DebugOption> DebugTab::Family()
{
    std::vector<std::shared_ptr<Capo>> capos = CapoService::HiredCapos();
    // Being stable, the sort leaves people of equal rarity in the order of the hired list.
    std::ranges::stable_sort(capos, std::greater(), &Capo::CardRarity);
    std::vector<DebugOption> family;
    for (const std::shared_ptr<Capo>& capo : capos)
        family.push_back({ToText(capo->InstanceGUID.value_or(0)), Format("{0} ({1})", capo->Name(), capo->Level),
                          capo->IconAddress()});
    return family;
}

DebugRow& DebugTab::Row(const std::string& name) const
{
    return Rows().FindChild(name)->Need<DebugRow>();
}
