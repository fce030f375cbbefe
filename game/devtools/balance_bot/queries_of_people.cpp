#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

using CapoRef = std::shared_ptr<Capo>;

static std::vector<CapoRef> LowestLevelFirst(bool (Capo::*canGrow)() const)
{
    std::vector<CapoRef> capos = CapoService::HiredCapos();
    std::erase_if(capos, [&](const CapoRef& capo) { return !Errands::CanBeMet(*capo) || !((*capo).*canGrow)(); });
    std::ranges::stable_sort(capos, {}, [](const CapoRef& capo) { return capo->Level; });
    return capos;
}

// Levels

static MissionRef LevelMission()
{
    for (const MissionRef& mission : Errands::UnmetMissions())
        if (mission->ConditionType == MissionCondition::Total_X_Level_Y_Capo)
            return mission;
    return nullptr;
}

// Up to what a mission asks for, or else as long as there are roses.
static Task<> Async_UpgradeCapo_Level(CapoRef capo)
{
    const MissionRef mission = LevelMission();
    const int wanted = mission && capo->Level < mission->level ? mission->level : std::numeric_limits<int>::max();
    const PanelID dossier = co_await Errands::OpenCapoDetails(capo);
    while (capo->Level < wanted && capo->CanLevelUp())
        co_await Finger::Tap(dossier, "UI_LevelUpClicked");
    co_await Errands::GoBack();
}

// Whoever is nearest to what a mission asks for, or else the weakest.
bool FSM_BalanceBot::Query_City_CapoUpgrade_Level()
{
    const std::vector<CapoRef> capos = LowestLevelFirst(&Capo::CanLevelUp);
    if (capos.empty())
        return false;
    const MissionRef mission = LevelMission();
    CapoRef chosen = capos.front();
    for (const CapoRef& capo : capos)
        if (mission && capo->Level < mission->level)
            chosen = capo;
    return RunAsyncTask(Async_UpgradeCapo_Level(chosen), "Upgrade Capo Level: " + chosen->Name());
}

// Stars

static Task<> Async_UpgradeCapo_Rank(CapoRef capo)
{
    const PanelID dossier = co_await Errands::OpenCapoDetails(capo);
    while (capo->CanRankUp())
    {
        co_await Finger::Tap(dossier, "UI_UpgradeStarsClicked");
        co_await Finger::Tap(UIPanelIds::CapoRankUp, "UI_Upgrade");
        auto& popup = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::CapoRankUp);
        co_await popup.WaitClosed();
    }
    co_await Errands::GoBack();
}

bool FSM_BalanceBot::Query_City_CapoUpgrade_Rank()
{
    const std::vector<CapoRef> capos = LowestLevelFirst(&Capo::CanRankUp);
    return !capos.empty() &&
           RunAsyncTask(Async_UpgradeCapo_Rank(capos.front()), "Upgrade Capo Rank: " + capos.front()->Name());
}
