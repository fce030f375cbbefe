/*
 * Reads an automated player's settings by the name of his profile, and makes the draws by which he
 * chooses what to do. Both kinds of draw take their numbers from SharedRandom(), so the seed and
 * the order of the draws settle his choices.
 */
#include "game/devtools/balance_bot/balance_bot_settings.h"

#include "engine/core/content.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/device/settings.h"

#include <algorithm>

DESCRIBE(BalanceBotSettings)
{
    FIELDS(timeBetweenDataExports, minPowerLevelPercentGeneric, minPowerLevelPercentBoss);
}

DESCRIBE(BalaceBotSettingsData)
{
    FIELDS(InstantShootoutFreeProbability, InstantShootoutPremiumProbability, RegularDebtCollectorShootoutProbability,
           HealCaposProbability, OfflineEarningsBoostNoneProbability, OfflineEarningsBoostFreeProbability,
           OfflineEarningsBoostPremiumProbability, CashBonusFreeProbability, CashBonusPremiumProbability,
           BuyBriefcaseFreeProbability, BuyBriefcasePremiumProbability, BuyCardsProbability, BuyTokensProbability,
           BuyGoldWhenEmptyProbability, Trains, Takes, HasPurchaseBoosts, GameSessionLength_Seconds,
           GameSessionTimeSkip_Seconds, UseAutoSave, DEBUG_UseExistingSave, ActionInterval, DataExportInterval,
           TimeScale);
}

BalaceBotSettingsData BalaceBotSettingsData::Load(const std::string& profile)
{
    std::vector<std::string> known;
    // The name lies between the last slash and the ending. The 6 is that slash and the five
    // characters of ".json": "a/Fast.json" gives 11 - 1 - 6 = 4 characters, "Fast".
    for (const std::string& path : Content::List("settings/BalanceBot", ".json"))
        known.push_back(path.substr(path.rfind('/') + 1, path.size() - path.rfind('/') - 6));
    if (std::ranges::find(known, profile) == known.end())
        throw ArgumentError(
            Format("There is no automated player '{0}'. There are: {1}", profile, Join(known, ", ", std::identity())));
    BalaceBotSettingsData data;
    ReadSettings("BalanceBot/" + profile, ClassOf<BalaceBotSettingsData>(), &data);
    return data;
}

void ProbabilityActionGroup::RollProbabilityActions()
{
    float total = 0;
    for (const ProbabilityAction& action : probabilityActions)
        total += action.Probability;
    // With weights 1 and 3, a draw of 2.5 passes the first action, leaves 1.5, and picks the
    // second. An action of weight 0 is passed over.
    float left = SharedRandom().Float(0, total);
    for (const ProbabilityAction& action : probabilityActions)
    {
        if (left < action.Probability)
        {
            CurrentProbabilityActionType = action.ActionType;
            return;
        }
        left -= action.Probability;
    }
}

void ProbabilityActionSingle::RollProbability()
{
    // The roll is kept, so CanPerformAction() gives the same answer until the next roll.
    rolledValue = SharedRandom().Float(0, 100);
}
