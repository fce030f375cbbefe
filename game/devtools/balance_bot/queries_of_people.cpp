/*
 * Raises the levels and ranks of the hired capos. For levels, NextToTrain makes the choice for
 * both the query and its task: the task asks again before every tap and stops as soon as somebody
 * else is due. Ranks follow a simpler rule and go to the lowest level among those who can rank up.
 */
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>
#include <span>

using CapoRef = std::shared_ptr<Capo>;

// Levels

// Whoever could gain one, whatever it costs. The strongest comes first.
static std::vector<CapoRef> PeopleWhoCanGrow()
{
    const CapoSettings& settings = Service::Get<CapoService>().Settings();
    std::vector<CapoRef> people = CapoService::HiredCapos();
    std::erase_if(people, [&](const CapoRef& capo)
                  { return !Errands::CanBeMet(*capo) || capo->Level >= settings.GetMaxLevel(capo->rankIndex); });
    // A stable sort keeps capos of equal attack in their hired order, so the choice doesn't waver
    // between calls.
    std::ranges::stable_sort(people, std::greater(), [](const CapoRef& capo) { return capo->Attack(); });
    return people;
}

// The weakest of his best so many. He saves for whoever is next.
static CapoRef NextToTrain(PeopleToTrain whom, int levelsGiven)
{
    static constexpr size_t team = 4;
    const std::vector<CapoRef> people = PeopleWhoCanGrow();
    // Takes the first so many of the sorted people, or all if there are fewer, and returns the
    // lowest level among them; null if there is nobody. On a tie the stronger wins: with levels 9,
    // 7, 7, 8, 3 and a count of 4 it is the second.
    auto weakestOf = [&](size_t count)
    {
        const auto best = std::span(people).first(std::min(people.size(), count));
        const auto weakest = std::ranges::min_element(best, {}, [](const CapoRef& capo) { return capo->Level; });
        return weakest == best.end() ? nullptr : *weakest;
    };
    if (whom == PeopleToTrain::Everybody)
        return weakestOf(people.size());
    const MissionRef mission =
        whom == PeopleToTrain::AsCardsAsk ? Errands::UnmetMission(MissionCondition::Total_X_Level_Y_Capo) : nullptr;
    // If a card wants five capos at level 10 and the lowest of his best five is at 8, that one is
    // next. Once he is at 10, the card no longer decides.
    if (const CapoRef asked = mission ? weakestOf(size_t(mission->count)) : nullptr;
        asked && asked->Level < mission->level)
        return asked;
    // Without a card each third level is for the weakest of all.
    return weakestOf(whom == PeopleToTrain::BestFour || levelsGiven % 3 != 2 ? team : people.size());
}

// Counts over the whole run, across capos. In the rule for every third level, counts 0 and 1
// choose from the best four and count 2 from everybody, then 3 and 4 from the best four again.
static int levelsGiven = 0;

static Task<> Async_UpgradeCapo_Level(CapoRef capo, PeopleToTrain whom)
{
    const PanelID dossier = co_await Errands::OpenCapoDetails(capo);
    // The choice is made anew after each level, as the last one may have put this capo ahead of
    // another or moved the count on.
    for (; capo == NextToTrain(whom, levelsGiven) && capo->CanLevelUp(); ++levelsGiven)
        co_await Finger::Tap(dossier, "UI_LevelUpClicked");
    co_await Errands::GoBack();
}

bool FSM_BalanceBot::Query_City_CapoUpgrade_Level()
{
    const CapoRef next = NextToTrain(peopleToTrain, levelsGiven);
    // If the chosen capo can't level up, nobody else is tried in his place.
    return next && next->CanLevelUp() &&
           RunAsyncTask(Async_UpgradeCapo_Level(next, peopleToTrain), "Upgrade Capo Level: " + next->Name());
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
        // The popup must be closed before the next round, which taps the dossier again.
        co_await popup.WaitClosed();
    }
    co_await Errands::GoBack();
}

// The weakest first
bool FSM_BalanceBot::Query_City_CapoUpgrade_Rank()
{
    std::vector<CapoRef> capos = CapoService::HiredCapos();
    // Unlike with levels, those who can't rank up now are removed before the choice, so they don't
    // block the others.
    std::erase_if(capos, [](const CapoRef& capo) { return !Errands::CanBeMet(*capo) || !capo->CanRankUp(); });
    const auto weakest = std::ranges::min_element(capos, {}, [](const CapoRef& capo) { return capo->Level; });
    return weakest != capos.end() &&
           RunAsyncTask(Async_UpgradeCapo_Rank(*weakest), "Upgrade Capo Rank: " + (*weakest)->Name());
}
