#include "game/mansion/mansion_operation.h"

#include "engine/core/value_types.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>

DESCRIBE(OperationRequirement)
{
    c.Field("kind", &OperationRequirement::kind);
    c.Field("Rarity", &OperationRequirement::Rarity);
    c.Field("Level", &OperationRequirement::Level);
    c.Field("capoStats", &OperationRequirement::capoStats);
}

DESCRIBE(OperationRewards)
{
    c.Field("NewRoomLevel", &OperationRewards::NewRoomLevel);
    c.Field("capoCards", &OperationRewards::capoCards);
    c.Field("weaponCards", &OperationRewards::weaponCards);
    c.Field("perkCards", &OperationRewards::perkCards);
    c.Field("capoTokens", &OperationRewards::capoTokens);
}

DESCRIBE(MansionOperationQuest)
{
    using T = MansionOperationQuest;
    c.Field("PanelIcon", &T::PanelIcon);
    c.Field("QuestName", &T::QuestName);
    c.Field("QuestDescription", &T::QuestDescription);
    c.Field("QuestType", &T::QuestType);
    c.Field("QuestDuration", &T::QuestDuration);
    c.Field("QuestRequirements", &T::QuestRequirements);
    c.Field("QuestReward", &T::QuestReward);
}

DESCRIBE(OperationRepeatingRewards)
{
    c.Field("capoCards", &OperationRepeatingRewards::capoCards);
    c.Field("weaponCards", &OperationRepeatingRewards::weaponCards);
    c.Field("perkCards", &OperationRepeatingRewards::perkCards);
    c.Field("capoTokens", &OperationRepeatingRewards::capoTokens);
}

DESCRIBE(MansionOperation)
{
    using T = MansionOperation;
    c.Field("OperationName", &T::OperationName);
    c.Field("CityLevel", &T::CityLevel);
    c.Field("MainQuestData", &T::MainQuestData);
    c.Field("RepeatingQuestData", &T::RepeatingQuestData);
    c.Field("RepeatingRewardData", &T::RepeatingRewardData);
}

DESCRIBE(OperationQuestSkipCost)
{
    using T = OperationQuestSkipCost;
    c.Field("totalDailyAdSkips", &T::totalDailyAdSkips);
    c.Field("adSkipDuration_Minutes", &T::adSkipDuration_Minutes);
    c.Field("discountInterval_Minutes", &T::discountInterval_Minutes);
    c.Field("costPerInterval", &T::costPerInterval);
}

DESCRIBE(MansionOperationSettings)
{
    c.Extends<RemoteSettingsAsset>();
    c.Field("mansionOperations", &MansionOperationSettings::mansionOperations);
    c.Field("OperationSkipData", &MansionOperationSettings::OperationSkipData);
}

std::vector<OperationReward> OperationRewards::All() const
{
    std::vector<OperationReward> all(capoCards.begin(), capoCards.end());
    all.insert(all.end(), weaponCards.begin(), weaponCards.end());
    all.insert(all.end(), perkCards.begin(), perkCards.end());
    all.insert(all.end(), capoTokens.begin(), capoTokens.end());
    return all;
}

double OperationQuestSkipCost::GetCostAtTime(double totalMinutes, double minutesRemaining) const
{
    const double passed = totalMinutes - minutesRemaining;
    return minutesRemaining > 0 ? std::max(0.0, GetFullCost(totalMinutes) - passed * costPerInterval) : 0;
}
