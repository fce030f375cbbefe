/*
 * Takes the automated player up the ladder of debts, in fights of his own or in instant rounds.
 * The query checks that he is strong enough and has the means for the way drawn, then starts one
 * of two tasks. A fight of his own leads to the shootout state; afterwards
 * Async_DebtCollectorShootoutEOR deals with the results and may begin the next fight from there.
 * The position on the ladder comes from the save data, and the rivals are worked out again only
 * when it changes.
 */
#include "game/debts/instant_fights.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/fight_team.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/shootout/shootout_data.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/ui_panel_ids.h"

// Whoever is next on the ladder

static int NextDebt()
{
    return SaveGameService::SaveData().DebtCollectorIndex;
}

// Exchange stores the present position and hands back the last one, so the rivals are rebuilt just
// when the two differ. The start at -1 makes the first call build them even for debt 0. The ladder
// must be active, which CanChallengeDebtCollector checks before it comes here. The reference is to
// the one shared object, whose content changes with the next debt.
static const Rivals& NextRivals()
{
    static int knownDebt = -1;
    static Rivals rivals;
    if (std::exchange(knownDebt, NextDebt()) != NextDebt())
        rivals = Rivals(ShootoutInfo::ForDebt(IDebtLadder::Active->GetShootout(NextDebt())));
    return rivals;
}

static TeamList TeamForDebt()
{
    return NextRivals().BestTeam();
}

// The first try of a visit asks for the ordinary share only. After the visit's time he begins no further fight.
bool FSM_BalanceBot::CanChallengeDebtCollector()
{
    // These tests must come first, since everything below needs an active ladder.
    if (!IDebtLadder::Active || !Service::Get<MansionService>().IsRoomUnlocked(MansionRoomType::Garden) ||
        gameSessionTimer > gameSessionLength_Seconds)
        return false;
    // With a generic share of 0.5 and an offset of 0.1 from defeats, rivals of power 1000 ask for
    // 500 at the first try of a visit and for 600 after it.
    const float share =
        minPowerLevelPercent_Generic + (hasFoughtForDebtInThisVisit ? powerLevelPercentLossMultiplier_DC : 0);
    const TeamList team = TeamForDebt();
    // An empty team means that nobody can be sent, whatever the share.
    return !team.empty() && NextRivals().PowerAgainst(team) >= NextRivals().power * share;
}

// Fights of his own

static Task<> BeginFight()
{
    // Needs the panel before the fight to be open already; both the way through the garden and the
    // button on the results lead there. The team is picked once, so that the panel and the diary
    // get the same one.
    const TeamList team = TeamForDebt();
    co_await ChooseTeam(UIPanelIds::Mansion_PreShootout_DC, team);
    // Written before the fight starts, while the position still names this debt.
    BalanceBotDiary::BeginDebt(NextDebt(), team, PowerLevelService::GetTeamPowerLevel(team) / NextRivals().power);
    FSM_BalanceBot::hasFoughtForDebtInThisVisit = true;
    co_await Finger::Tap(UIPanelIds::Mansion_PreShootout_DC, "UI_OnStartShootout");
}

static Task<> Async_Mansion_RunDebtCollector()
{
    co_await Errands::OpenRoom(MansionRoomType::Garden, UIPanelIds::Mansion_DebtCollectors);
    co_await Finger::Tap(UIPanelIds::Mansion_DebtCollectors, "UI_StartShootout");
    co_await BeginFight();
    FSM_BalanceBot::debtCollectorProbabilityGroup.RollProbabilityActions();
    // Comes last, when the fight has been started, because the shootout state takes over from
    // here.
    FSM_BalanceBot::ChangeState_Shootout();
}

// From a victory he goes on to the next debt that he can take. After a defeat there is only the way home.
Task<> FSM_BalanceBot::Async_DebtCollectorShootoutEOR()
{
    const Ref<SceneObject> results(&Finger::ObjectOf(UIPanelIds::Shootout_PostCombatResults_DC));
    // Finding the button is not enough: it must also be within reach before he goes on.
    auto isOver = [results]
    {
        const SceneObject* claim = Finger::Find(*results, "OnClaim");
        return claim && Finger::CanReach(*claim);
    };
    co_await Errands::WaitFor("the results", isOver);
    co_await Errands::WatchAt(UIPanelIds::Shootout_PostCombatResults_DC, PlacementId::EOR_REWARD_MULTIPLIER);
    // Looked up only after the commercial had its chance. CanChallengeDebtCollector is asked and
    // not CanRunDebtCollector, so the way drawn for the next round plays no part here.
    const SceneObject* next = Finger::Find(*results, "UI_NextShootout");
    if (next && CanChallengeDebtCollector())
    {
        co_await Finger::Tap(results, "UI_NextShootout");
        co_await BeginFight();
        // He stays in the shootout state, as another fight follows. Only the way home below
        // changes it.
        co_return;
    }
    co_await Finger::Tap(results, "OnClaim");
    co_await Errands::WaitFor(UIPanelIds::Mansion_DebtCollectors);
    co_await Errands::GoBack();
    ChangeState_Mansion();
}

// Rounds for gold or a commercial, which nobody sees

static Task<> Async_Mansion_RunInstantFights(std::string operation)
{
    // Kept for comparison at the end: a position that hasn't moved shows that the round settled no
    // debt.
    const int before = NextDebt();
    co_await Errands::OpenRoom(MansionRoomType::Garden, UIPanelIds::Mansion_DebtCollectors);
    co_await Finger::Tap(UIPanelIds::Mansion_DebtCollectors, "UI_ShowInstantFightPopup");
    co_await Finger::Tap(UIPanelIds::Mansion_DebtCollectors_InstantFight, operation);
    co_await Finger::Tap(UIPanelIds::Mansion_DebtCollectors_InstantFightRewards, "UI_ClaimInstantFightWin");
    co_await Errands::GoBack();
    if (NextDebt() == before)
        FSM_BalanceBot::powerLevelPercentLossMultiplier += FSM_BalanceBot::SHOOTOUT_LOSS_OFFSET;
    FSM_BalanceBot::debtCollectorProbabilityGroup.RollProbabilityActions();
}

// The button for a round comes with the first debt that he has settled himself.
static bool CanWatchForDebts()
{
    return NextDebt() > 0 && FSM_BalanceBot::CanWatch(PlacementId::DEBT_COLLECTOR_INSTANT_FIGHT);
}

bool FSM_BalanceBot::CanRunDebtCollector()
{
    // Each way has its own price, a commercial or gold, but all of them ask for the same strength.
    // A draw that is neither of the two instant ones counts as a fight of his own.
    switch (debtCollectorProbabilityGroup.CurrentProbabilityActionType)
    {
    case ProbabilityActionType::InstantShootout_Free:
        return CanWatchForDebts() && CanChallengeDebtCollector();
    case ProbabilityActionType::InstantShootout_Premium:
        return NextDebt() > 0 && CurrencyService::CanAfford(CurrencyTypes::Hard, InstantFights::HardCurrencyCost()) &&
               CanChallengeDebtCollector();
    default:
        return CanChallengeDebtCollector();
    }
}

bool FSM_BalanceBot::Query_Mansion_DebtCollection()
{
    if (!CanRunDebtCollector())
        return false;
    // A commercial goes before the way drawn, even if that was gold or a fight of his own. A draw
    // for the free round therefore ends here, and the choice below is between gold and his own
    // fight.
    if (CanWatchForDebts())
        return RunAsyncTask(Async_Mansion_RunInstantFights("UI_WatchAd"), "Watch For Debts");
    const bool isInstant =
        debtCollectorProbabilityGroup.CurrentProbabilityActionType == ProbabilityActionType::InstantShootout_Premium;
    return RunAsyncTask(isInstant ? Async_Mansion_RunInstantFights("UI_RunHardCurrencyFights")
                                  : Async_Mansion_RunDebtCollector(),
                        "Run Debt Collector");
}
