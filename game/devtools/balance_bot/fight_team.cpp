/*
 * Weighs the player's people against the rivals of one fight and puts the chosen ones into the
 * team panel. Rivals keeps the power, places and classes taken from the fight; BestTeam ranks
 * whoever can fight by power level times advantage of class, and ChooseTeam taps cards until the
 * panel matches such a list.
 */
#include "game/devtools/balance_bot/fight_team.h"

#include "game/devtools/balance_bot/errands.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/panels/pnl_pre_shootout.h"
#include "game/shootout/shootout_data.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

Rivals::Rivals(const ShootoutInfo& fight) : power(fight.RivalPowerLevel()), places(fight.places)
{
    for (const auto& rival : fight.RivalCapos.GetAllRivalDatas())
        classes.push_back(rival->UnitClass());
}

// Above 1 is better than they do.
double Rivals::AdvantageOf(Capo::Stats ours) const
{
    const auto& damage = Service::Get<DamageService>();
    double sum = 0;
    // Damage dealt over damage suffered, averaged over the rivals: 1.2 / 0.8 = 1.5 against one and
    // 1 against another make 1.25.
    for (Capo::Stats theirs : classes)
        sum += damage.GetAttributeDamageModifier(ours, theirs) / damage.GetAttributeDamageModifier(theirs, ours);
    return sum / double(classes.size());
}

double Rivals::PowerAgainst(const TeamList& team) const
{
    double sum = 0;
    for (const auto& capo : team)
        sum += PowerLevelService::GetCapoPowerLevel(*capo) * AdvantageOf(capo->UnitClass());
    return sum;
}

TeamList Rivals::BestTeam() const
{
    TeamList team = CapoService::HiredCapos();
    std::erase_if(team, [](const auto& capo) { return !capo->HasWeaponEquipped() || !capo->CanFight(); });
    // Each is rated as a team of one, the strongest first; equals stay in the order in which they
    // were hired out of the service's list.
    std::ranges::stable_sort(team, std::greater(), [&](const auto& capo) { return PowerAgainst({capo}); });
    // Without the minimum, two people for three places would be filled up with a null pointer.
    team.resize(std::min(team.size(), size_t(places)));
    return team;
}

Task<> ChooseTeam(PanelID chooser, TeamList team)
{
    co_await Errands::WaitFor(chooser);
    const auto& panel = Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_PreShootout>(chooser);
    const Ref<SceneObject> roster(panel.GetObject().FindChild("Window/Roster"));
    // Goes over a copy, since each tap may change the panel's own list while this waits. Those who
    // don't belong leave first, which frees their places for the next loop.
    for (const auto& capo : TeamList(panel.AssignedCapos()))
        if (!UvUtils::Contains(team, capo))
            co_await Errands::TapCard(roster, capo);
    for (const auto& capo : team)
        if (!UvUtils::Contains(panel.AssignedCapos(), capo))
            co_await Errands::TapCard(roster, capo);
}
