#include "game/devtools/balance_bot/balance_bot_settings.h"

#include "engine/core/content.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/device/settings.h"

#include <algorithm>

DESCRIBE(BalanceBotSettings)
{
    using T = BalanceBotSettings;
    c.Field("timeBetweenDataExports", &T::timeBetweenDataExports);
    c.Field("minPowerLevelPercentGeneric", &T::minPowerLevelPercentGeneric);
    c.Field("minPowerLevelPercentBoss", &T::minPowerLevelPercentBoss);
}

DESCRIBE(BalaceBotSettingsData)
{
    using T = BalaceBotSettingsData;
    c.Field("InstantShootoutFreeProbability", &T::InstantShootoutFreeProbability);
    c.Field("InstantShootoutPremiumProbability", &T::InstantShootoutPremiumProbability);
    c.Field("RegularDebtCollectorShootoutProbability", &T::RegularDebtCollectorShootoutProbability);
    c.Field("HealCaposProbability", &T::HealCaposProbability);
    c.Field("OfflineEarningsBoostNoneProbability", &T::OfflineEarningsBoostNoneProbability);
    c.Field("OfflineEarningsBoostFreeProbability", &T::OfflineEarningsBoostFreeProbability);
    c.Field("OfflineEarningsBoostPremiumProbability", &T::OfflineEarningsBoostPremiumProbability);
    c.Field("CashBonusFreeProbability", &T::CashBonusFreeProbability);
    c.Field("CashBonusPremiumProbability", &T::CashBonusPremiumProbability);
    c.Field("BuyBriefcaseFreeProbability", &T::BuyBriefcaseFreeProbability);
    c.Field("BuyBriefcasePremiumProbability", &T::BuyBriefcasePremiumProbability);
    c.Field("BuyCardsProbability", &T::BuyCardsProbability);
    c.Field("BuyTokensProbability", &T::BuyTokensProbability);
    c.Field("BuyGoldWhenEmptyProbability", &T::BuyGoldWhenEmptyProbability);
    c.Field("Trains", &T::Trains);
    c.Field("HasPurchaseBoosts", &T::HasPurchaseBoosts);
    c.Field("GameSessionLength_Seconds", &T::GameSessionLength_Seconds);
    c.Field("GameSessionTimeSkip_Seconds", &T::GameSessionTimeSkip_Seconds);
    c.Field("UseAutoSave", &T::UseAutoSave);
    c.Field("DEBUG_UseExistingSave", &T::DEBUG_UseExistingSave);
    c.Field("ActionInterval", &T::ActionInterval);
    c.Field("DataExportInterval", &T::DataExportInterval);
    c.Field("TimeScale", &T::TimeScale);
}

BalaceBotSettingsData BalaceBotSettingsData::Load(const std::string& profile)
{
    std::vector<std::string> known;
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
    rolledValue = SharedRandom().Float(0, 100);
}
