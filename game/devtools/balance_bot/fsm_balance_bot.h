#pragma once

#include "engine/core/date_time.h"
#include "engine/loop/task.h"
#include "game/devtools/balance_bot/balance_bot_settings.h"
#include "game/framework/states/state_machine.h"
#include "game/records/placement_id.h"
#include "game/records/shootout_result.h"

#include <array>
#include <span>

// What he does, or has done.
struct NamedTask
{
    std::string TaskName;
    ::Task<> Task;
    DateTime Time;    // at which it began
    double Began = 0; // in real time since the start
    TaskStatus End = TaskStatus::Succeeded;

    TaskStatus Status() const { return Task.IsDone() ? End : TaskStatus::Pending; }
};

// The automated player's head. He does one thing at a time, and looks for the next one in a fixed order:
//     if (!city.HasCompletedRequiredMissions())
//         return false;
//     return RunAsyncTask(Async_PurchaseNextCity(), "Next City");
// A query answers whether it found something to do; what it begins is a task that uses his finger and nothing else.
// What he looks for stands beside this, by subject: queries_of_cases.cpp and so on.
class FSM_BalanceBot
{
public:
    static void Init(const BalaceBotSettingsData& settingsData); // after the login of his run
    static void UpdateStateMachine();                            // once a frame

    // Where he is
    static void ChangeState_City() { ChangeState("BalanceBot/City"); }
    static void ChangeState_Shootout() { ChangeState("BalanceBot/Shootout"); }
    static void ChangeState_Mansion() { ChangeState("BalanceBot/Mansion"); }

    // What he does
    static bool RunAsyncTask(Task<> task, std::string name); // always true, for the query that began it
    static void CancelAsyncTask();
    static bool isRunningAsyncTask() { return !AsyncActionHistory.front().Task.IsDone(); }
    static inline std::array<NamedTask, 5> AsyncActionHistory; // the latest first

    static void ToggleState(); // he pauses, or goes on
    static inline bool isPaused = false;

    static TimeSpan TimeToVisitsEnd()
    {
        return TimeSpan::FromSeconds(std::max(0, int(gameSessionLength_Seconds - gameSessionTimer)));
    }
    static TimeSpan TimeAway() { return TimeSpan::FromSeconds(int(gameSessionTimeSkip_Seconds)); } // after it

    // What he will choose next
    static inline ProbabilityActionGroup debtCollectorProbabilityGroup;
    static inline ProbabilityActionGroup cashBonusProbabilityGroup;
    static inline ProbabilityActionGroup offlineEarningsBoostProbabilityGroup;
    static inline ProbabilityActionGroup goldStoreProbabilityGroup;
    static inline ProbabilityActionSingle healCaposProbability;
    static inline ProbabilityActionSingle buyGoldWhenEmptyProbability;
    static void OnCityChanged();                  // he decides anew whether he heals and buys
    static bool CanWatch(PlacementId commercial); // he wants to, and there is one left today

    // Fights: each defeat makes him more careful, until he takes a block or a debt. The first try of a visit doesn't
    // count that.
    static constexpr float SHOOTOUT_LOSS_OFFSET = 0.05f;
    static inline float powerLevelPercentLossMultiplier = 0;
    static inline float powerLevelPercentLossMultiplier_DC = 0;
    static inline bool hasFoughtInThisVisit = false;
    static inline bool hasFoughtForDebtInThisVisit = false;
    static int ShootoutsLost() { return int(powerLevelPercentLossMultiplier / SHOOTOUT_LOSS_OFFSET); }
    static void ResetShootoutLossMultiplier() { powerLevelPercentLossMultiplier = 0; }

    // Silver coins buy furniture and cases of things by turns.
    static inline bool buysFurnitureNext = false;
    static bool CanFurnish(); // any room, whoever has the coins

    using Query = bool (*)();

private:
    static void ChangeState(const char* state);
    static void ConstructFrameworkFSM();
    static void QueryGameSessionTime();
    static bool CanPerformAction();
    static bool AnswerWhatComes();
    static bool ListenToStory();
    static void WatchAction();
    static bool TryInOrder(std::span<const Query> queries);

    // What he looks for in the city (queries_of_….cpp)
    static void City_Priority_None();
    static bool Query_City_OfflineEarnings();
    static bool Query_City_NextCity();
    static bool Query_City_MissionClaim();
    static bool Query_City_Briefcase();
    static bool Query_City_EquipmentCase();
    static bool Query_City_Jail();
    static bool Query_City_CapoUpgrade_Level();
    static bool Query_City_CapoUpgrade_Rank();
    static bool Query_City_EquipPerk();
    static bool Query_City_PerkUpgrade_Level();
    static bool Query_City_EquipWeapon();
    static bool Query_City_WeaponUpgrade_Level();
    static bool Query_City_BuildingPurchase();
    static bool Query_City_BuildingUpgrade();
    static bool Query_City_BuildingCapoAssign();
    static bool Query_City_Shootout();
    static bool Query_City_NavigateToMansion();
    static bool Query_City_BuildingIncomeCollection();
    static Task<> Async_NavigateToMansion();

    // And in the mansion
    static void Mansion_Priority_None();
    static bool Query_Mansion_UnlockRoom();
    static bool Query_Mansion_UpgradeRoom();
    static bool Query_Mansion_CollectRoomIncome();
    static bool Query_Mansion_Operation();
    static bool Query_Mansion_DebtCollection();
    static bool Query_Mansion_NavigateToCity();
    static bool CanChallengeDebtCollector(); // he is strong enough for the next debt
    static bool CanRunDebtCollector();       // and can fight for it in the way that he has chosen
    static Task<> Async_DebtCollectorShootoutEOR();

    // Presents (queries_of_presents.cpp), in both places
    static bool Query_City_TimedStore();
    static bool Query_City_GoldForPlayMoney();
    static bool Query_City_HUDOffer();
    static bool Query_City_RewardedTraffic();

    // Fights (queries_of_fights.cpp)
    static void State_Shootout_OnEnter(StateMachine&, const AnyValue&);
    static void State_Shootout_OnUpdate(StateMachine&);
    static void State_Shootout_OnExit(StateMachine&);
    static void OnShootoutResult(const ShootoutResultEvent& fight);

    static inline Ref<StateMachine> fsm;
    static inline bool hasBeenAtHomeInThisVisit = false;
    static inline bool hasPurchaseBoosts = true;
    static inline bool watchesCommercials = false;
    static inline PeopleToTrain peopleToTrain = PeopleToTrain::AsCardsAsk;
    static inline float minPowerLevelPercent_Generic = 0.5f;
    static inline float minPowerLevelPercent_Boss = 0.7f;
    static inline float actionInterval_Seconds = 1;
    static inline float actionTimer = 0;  // until he looks for something to do
    static inline float readingTimer = 0; // of a line
    static inline float gameSessionLength_Seconds = 0;
    static inline float gameSessionTimeSkip_Seconds = 0;
    static inline float gameSessionTimer = 0;
};
