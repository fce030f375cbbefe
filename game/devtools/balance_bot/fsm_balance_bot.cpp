/*
 * Runs the automated player frame by frame, one action at a time. Init takes over the settings and
 * builds the state machine, without which UpdateStateMachine does nothing. Each update first deals
 * with an action that has ended or taken too long, then gives way to a story, then sees whether
 * the visit is over, and only then lets the state for his present place act. In the city that
 * state asks a fixed list of queries; the action under way sits at the front of
 * AsyncActionHistory, and until it is done no query is asked.
 */
#include "game/devtools/balance_bot/fsm_balance_bot.h"

#include "engine/core/log.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/form.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/narrative/narrative_controller.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

static constexpr double longestAction = 120;   // seconds, as panels count them: however fast the game is
static constexpr float firstEvening = 55 * 60; // of a new game

static TimeService& Clock()
{
    return Service::Get<TimeService>();
}

// The run

void FSM_BalanceBot::Init(const BalaceBotSettingsData& settingsData)
{
    if (!BalanceBot::IsBalanceBotRunning)
        return;
    using enum ProbabilityActionType;
    const BalaceBotSettingsData& data = settingsData;
    const Ref<BalanceBotSettings> settings = SettingsAssets::Get<BalanceBotSettings>();
    minPowerLevelPercent_Generic = settings->minPowerLevelPercentGeneric;
    minPowerLevelPercent_Boss = settings->minPowerLevelPercentBoss;
    isPaused = false;
    actionTimer = actionInterval_Seconds = data.ActionInterval;
    Finger::secondsBetweenTaps = data.ActionInterval;

    using Group = ProbabilityActionGroup;
    debtCollectorProbabilityGroup = Group({{InstantShootout_Free, data.InstantShootoutFreeProbability},
                                           {InstantShootout_Premium, data.InstantShootoutPremiumProbability},
                                           {DebtCollector_Regular, data.RegularDebtCollectorShootoutProbability}});
    cashBonusProbabilityGroup =
        Group({{CashBonus_Free, data.CashBonusFreeProbability}, {CashBonus_Premium, data.CashBonusPremiumProbability}});
    offlineEarningsBoostProbabilityGroup =
        Group({{OfflineEarningsBoost_None, data.OfflineEarningsBoostNoneProbability},
               {OfflineEarningsBoost_Free, data.OfflineEarningsBoostFreeProbability},
               {OfflineEarningsBoost_Premium, data.OfflineEarningsBoostPremiumProbability}});
    goldStoreProbabilityGroup = Group({{BuyBriefcase_Free, data.BuyBriefcaseFreeProbability},
                                       {BuyBriefcase_Premium, data.BuyBriefcasePremiumProbability},
                                       {BuyCards, data.BuyCardsProbability},
                                       {BuyTokens, data.BuyTokensProbability}});
    healCaposProbability = ProbabilityActionSingle(data.HealCaposProbability);
    buyGoldWhenEmptyProbability = ProbabilityActionSingle(data.BuyGoldWhenEmptyProbability);

    // His first evening is long, also if he was interrupted in it.
    const double played = TimeSpan{SaveGameService::SaveData().TotalPlayTimeTicks}.TotalSeconds();
    gameSessionLength_Seconds = data.GameSessionLength_Seconds;
    gameSessionTimeSkip_Seconds = data.GameSessionTimeSkip_Seconds;
    // Below zero the visit lasts longer. With visits of 600 seconds a new game starts at 600 -
    // 3300 = -2700, which makes 3300 seconds in all; interrupted after 1000, he starts at -1700
    // and has 2300 left. From 2700 played seconds on it is 0, a usual visit.
    gameSessionTimer = std::min(0.0f, gameSessionLength_Seconds - firstEvening + float(played));
    hasFoughtInThisVisit = hasFoughtForDebtInThisVisit = hasBeenAtHomeInThisVisit = false;
    hasPurchaseBoosts = data.HasPurchaseBoosts;
    peopleToTrain = data.Trains;
    watchesCommercials = data.Takes == PresentsToTake::Commercials;
    Clock().SetDebugTimeMultiplier(data.TimeScale, true);
    Clock().SetTimeScale(TimeService::TIMESCALE_UNPAUSED);
    ConstructFrameworkFSM();
}

void FSM_BalanceBot::ConstructFrameworkFSM()
{
    static constexpr std::array places = {"BalanceBot/City", "BalanceBot/Shootout", "BalanceBot/Mansion"};
    // Fills the timer up again when he leaves the city or the mansion, so the first action in the
    // next place waits a whole interval.
    auto restAWhile = [](StateMachine&) { actionTimer = actionInterval_Seconds; };
    fsm = New<StateMachine>("BalanceBot");
    fsm->AddState(
        places[0], {},
        [](StateMachine&)
        {
            // CanPerformAction stands first because it does more than ask: it counts the timer
            // down and answers panels. Behind IsInCity, both would stop while the camera moves.
            if (CanPerformAction() && Errands::IsInCity())
                City_Priority_None();
        },
        restAWhile);
    fsm->AddState(places[1], &State_Shootout_OnEnter, &State_Shootout_OnUpdate, &State_Shootout_OnExit);
    fsm->AddState(
        places[2], {},
        [](StateMachine&)
        {
            if (CanPerformAction() && MansionService::SceneActive())
                Mansion_Priority_None();
        },
        restAWhile);
    // Every place leads to the two others, six transitions in all, so ChangeState can go from
    // anywhere to anywhere.
    for (const char* from : places)
        for (const char* to : places)
            if (from != to)
                fsm->AddTransition(from, to);
    fsm->SetStartState(places[0]);
    fsm->StartStateMachine();
}

void FSM_BalanceBot::ChangeState(const char* state)
{
    // Asking for the state he is already in does nothing, so callers may repeat it without leaving
    // and entering that state again.
    if (fsm && !fsm->IsInState(state))
        fsm->ChangeState(state);
}

void FSM_BalanceBot::UpdateStateMachine()
{
    if (!fsm || isPaused || !BalanceBot::IsBalanceBotRunning)
        return;
    // Ahead of the story, so that an action that hangs or fails is still noticed while somebody
    // talks.
    WatchAction();
    // While a story holds him, neither the visit's time nor the timer between actions runs, so
    // long talk doesn't shorten the visit.
    if (ListenToStory())
        return;
    QueryGameSessionTime();
    fsm->UpdateStateMachine();
}

// Wherever he is: he reads each line, and taps on. False: nobody has anything to tell.
bool FSM_BalanceBot::ListenToStory()
{
    const NarrativeController* story = NarrativeController::Instance();
    if (!story || !story->HoldsPlayer())
        return false;
    // Runs on below zero as long as there is nothing to tap; the tap then comes in the first frame
    // in which the button is found.
    readingTimer -= Time::Delta();
    const SceneObject* goOn = Finger::Find(Finger::ObjectOf(UIPanelIds::Narrative), "UI_UserClickedOnScreen");
    if (readingTimer > 0 || !goOn)
        return true;
    Finger::TapAtOnce(*goOn);
    readingTimer = actionInterval_Seconds;
    return true;
}

void FSM_BalanceBot::ToggleState()
{
    isPaused = !isPaused;
    if (isPaused)
        CancelAsyncTask();
}

// A visit ends between two actions, and begins again after the time away.
void FSM_BalanceBot::QueryGameSessionTime()
{
    gameSessionTimer += Time::Delta();
    // The timer runs on while the visit can't end yet: one of 600 seconds whose last action takes
    // until 640 ends at 640. The surplus is dropped, since the next visit starts from 0.
    if (gameSessionTimer < gameSessionLength_Seconds || isRunningAsyncTask() || !Errands::IsInCity() ||
        Errands::IsAnythingOpen())
        return;
    gameSessionTimer = 0;
    // The order counts: the diary closes the visit before the clock jumps over the time away, and
    // the game is saved after the jump.
    BalanceBotDiary::EndVisit();
    hasFoughtInThisVisit = hasFoughtForDebtInThisVisit = hasBeenAtHomeInThisVisit = false;
    Clock().SkipTime(TimeSpan::FromSeconds(gameSessionTimeSkip_Seconds), true);
    SaveGameService::SaveGame_BalanceBot();
}

// Actions

bool FSM_BalanceBot::RunAsyncTask(Task<> task, std::string name)
{
    Log::Info("[BalanceBot] " + name);
    // The oldest entry moves to the front and is overwritten there: A, B, C becomes C, A, B and
    // then the new one, A, B. The action before must be over by now, as WatchAction and
    // CancelAsyncTask look at the front alone.
    std::ranges::rotate(AsyncActionHistory, AsyncActionHistory.end() - 1);
    AsyncActionHistory.front() = {std::move(name), std::move(task), Clock().TimeUTC(), Time::Unscaled()};
    // CanPerformAction doesn't count this down during an action, so the interval is in effect a
    // rest after its end.
    actionTimer = actionInterval_Seconds;
    // Always true, so that a query can return this call directly to say that it has begun
    // something.
    return true;
}

void FSM_BalanceBot::CancelAsyncTask()
{
    NamedTask& action = AsyncActionHistory.front();
    // What has already ended keeps its outcome and isn't marked as cancelled.
    if (action.Task.IsDone())
        return;
    action.Task.Stop();
    action.End = TaskStatus::Cancelled;
}

// One that fails or doesn't end is an error, and he goes on with the next.
void FSM_BalanceBot::WatchAction()
{
    NamedTask& action = AsyncActionHistory.front();
    if (!action.Task.IsDone())
    {
        // Real time, so a faster game gets no shorter limit. Past it the action is stopped, and
        // the code goes on to the release at the end.
        if (Time::Unscaled() - action.Began <= longestAction)
            return;
        CancelAsyncTask();
        Log::Error(Format("'{0}' took the automated player more than two minutes. At last he waited for {1}",
                          action.TaskName, Errands::waitsFor));
    }
    else if (action.Task.Status() == TaskStatus::Failed)
        try
        {
            action.End = TaskStatus::Failed;
            // Asked for only because it throws the task's error again, whose text is then logged.
            // The outcome is noted before that, as nothing after this call would run.
            action.Task.Result();
        }
        catch (const std::exception& error)
        {
            Log::Error(Format("'{0}' failed: {1}", action.TaskName, error.what()));
        }
    // Lets go of the finished task; a failed one left here would be logged again each frame.
    action.Task = {};
}

bool FSM_BalanceBot::CanPerformAction()
{
    if (isRunningAsyncTask())
        return false;
    if (actionTimer > 0)
    {
        // The frame that brings the timer to zero still says no; the next one may act.
        actionTimer -= Time::Delta();
        return false;
    }
    const auto& panels = Service::Get<DunmarrowUIPanelService>();
    if (panels.PanelIsActive(UIPanelIds::Loading) || panels.PanelIsActive(UIPanelIds::Mansion_Dossier) ||
        panels.PanelsAnimating())
        return false;
    // An answer is an action of its own: if one has just begun, no query may start a second in the
    // same frame.
    return !AnswerWhatComes();
}

// Whatever lies before him and isn't his own doing: a case, somebody new, a message. The ledger has its query.
bool FSM_BalanceBot::AnswerWhatComes()
{
    const UIPanel* panel = Errands::UppermostPanel();
    if (!panel || panel->PanelId() == UIPanelIds::OfflineEarnings)
        return false;
    return RunAsyncTask(Errands::Answer(panel->PanelId()), Format("Answer {0}", panel->PanelId()));
}

// The order

bool FSM_BalanceBot::TryInOrder(std::span<const Query> queries)
{
    // Stops at the first query that says true and doesn't ask the rest. A query must therefore say
    // true only when it has begun something, or it would hold up all behind it.
    return std::ranges::any_of(queries, [](Query query) { return query(); });
}

void FSM_BalanceBot::City_Priority_None()
{
    // The order is the priority: collecting income, the last, gets its turn only when the others
    // have declined.
    static constexpr Query inOrder[] = {&Query_City_OfflineEarnings,    &Query_City_NextCity,
                                        &Query_City_MissionClaim,       &Query_City_Briefcase,
                                        &Query_City_EquipmentCase,      &Query_City_TimedStore,
                                        &Query_City_GoldForPlayMoney,   &Query_City_Jail,
                                        &Query_City_CapoUpgrade_Level,  &Query_City_CapoUpgrade_Rank,
                                        &Query_City_EquipPerk,          &Query_City_PerkUpgrade_Level,
                                        &Query_City_EquipWeapon,        &Query_City_WeaponUpgrade_Level,
                                        &Query_City_BuildingPurchase,   &Query_City_BuildingUpgrade,
                                        &Query_City_BuildingCapoAssign, &Query_City_Shootout,
                                        &Query_City_NavigateToMansion,  &Query_City_HUDOffer,
                                        &Query_City_RewardedTraffic,    &Query_City_BuildingIncomeCollection};
    // Without this the whole list would be asked again in the next frame instead of after an
    // interval.
    if (!TryInOrder(inOrder))
        actionTimer = actionInterval_Seconds; // nothing to do but wait
}
