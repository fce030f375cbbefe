#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/object.h"

#include <string>
#include <vector>

template <class T>
class Class;

// What the automated player can choose between.
ENUM(ProbabilityActionType, Invalid = -1, InstantShootout_Free, InstantShootout_Premium, DebtCollector_Regular,
     HealCapos, CashBonus_Free, CashBonus_Premium, OfflineEarningsBoost_None, OfflineEarningsBoost_Free,
     OfflineEarningsBoost_Premium, BuyBriefcase_Free, BuyBriefcase_Premium, BuyCards, BuyTokens, BuyGoldWhenEmpty);

// Whom he gives his roses to.
ENUM(PeopleToTrain, AsCardsAsk, Everybody, BestFour);

// What he accepts of all that is given away: nothing that he hasn't earned; also login rewards, the free case, and what
// gold and play money buy; or also whatever a commercial brings, up to the limits of the day.
ENUM(PresentsToTake, Nothing, Presents, Commercials);

// What all automated players have in common: content/settings/BalanceBotSettings.json
class BalanceBotSettings : public Object
{
public:
    static void Describe(Class<BalanceBotSettings>& c);

    float timeBetweenDataExports = 30; // seconds between two rows of the export
    // The share of the rivals' power that he wants to have before he fights: for any block, and for a city's last one.
    float minPowerLevelPercentGeneric = 0.5f;
    float minPowerLevelPercentBoss = 0.7f;
};

// A player: how often he does what, how long he stays, and how fast. Each is a file in content/settings/BalanceBot.
struct BalaceBotSettingsData
{
    // Weights against the others of their group; percent where the choice is yes or no.
    float InstantShootoutFreeProbability = 0;
    float InstantShootoutPremiumProbability = 0;
    float RegularDebtCollectorShootoutProbability = 0;
    float HealCaposProbability = 0;
    float OfflineEarningsBoostNoneProbability = 0;
    float OfflineEarningsBoostFreeProbability = 0;
    float OfflineEarningsBoostPremiumProbability = 0;
    float CashBonusFreeProbability = 0;
    float CashBonusPremiumProbability = 0;
    float BuyBriefcaseFreeProbability = 0;
    float BuyBriefcasePremiumProbability = 0;
    float BuyCardsProbability = 0;
    float BuyTokensProbability = 0;
    float BuyGoldWhenEmptyProbability = 0;

    PeopleToTrain Trains = PeopleToTrain::AsCardsAsk;
    PresentsToTake Takes = PresentsToTake::Nothing;
    bool HasPurchaseBoosts = true; // what others pay for lies in the mansion for him

    float GameSessionLength_Seconds = 0;
    float GameSessionTimeSkip_Seconds = 0; // how long he is away after each visit
    bool UseAutoSave = false;              // after each business that he buys
    bool DEBUG_UseExistingSave = false;    // he goes on from his save
    float ActionInterval = 1;              // seconds between two taps
    float DataExportInterval = 0;          // above 0: there is an export
    float TimeScale = 1;

    static void Describe(Class<BalaceBotSettingsData>& c);
    static BalaceBotSettingsData Load(const std::string& profile); // an unknown name is an error that lists all others
};

struct ProbabilityAction
{
    ProbabilityActionType ActionType = ProbabilityActionType::Invalid;
    float Probability = 0;
};

// One of several, by their weights. He knows what he will do next, and decides anew once he has done it.
class ProbabilityActionGroup
{
public:
    ProbabilityActionGroup() = default;
    explicit ProbabilityActionGroup(std::vector<ProbabilityAction> actions) : probabilityActions(std::move(actions))
    {
        RollProbabilityActions();
    }

    void RollProbabilityActions(); // without any weight he stays with what he had chosen

    ProbabilityActionType CurrentProbabilityActionType = ProbabilityActionType::Invalid;

private:
    std::vector<ProbabilityAction> probabilityActions;
};

// Yes or no, by chance.
class ProbabilityActionSingle
{
public:
    ProbabilityActionSingle() = default;
    explicit ProbabilityActionSingle(float percent) : Probability(percent) { RollProbability(); }

    void RollProbability();
    bool CanPerformAction() const { return rolledValue <= Probability; }

private:
    float Probability = 0;
    float rolledValue = 100;
};
