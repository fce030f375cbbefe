/*
 * Names the fields by which the operation settings are read, and holds the two calculations on
 * them: what a reward reveals, and what it costs to end a quest early.
 */
#include "game/mansion/mansion_operation.h"

#include "engine/core/value_types.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>
#include <cmath>

DESCRIBE(OperationRequirement)
{
    FIELDS(kind, Rarity, Level, capoStats);
}

DESCRIBE(OperationRewards)
{
    FIELDS(NewRoomLevel, capoCards, weaponCards, perkCards, capoTokens);
}

DESCRIBE(MansionOperationQuest)
{
    FIELDS(PanelIcon, QuestName, QuestDescription, QuestType, QuestDuration, QuestRequirements, QuestReward);
}

DESCRIBE(OperationRepeatingRewards)
{
    FIELDS(capoCards, weaponCards, perkCards, capoTokens);
}

DESCRIBE(MansionOperation)
{
    FIELDS(OperationName, CityLevel, MainQuestData, RepeatingQuestData, RepeatingRewardData);
}

DESCRIBE(OperationQuestSkipCost)
{
    FIELDS(adSkipDuration_Minutes, discountInterval_Minutes, costPerInterval);
}

DESCRIBE(MansionOperationSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(mansionOperations, OperationSkipData);
}

// Works on copies, so marking cards as new leaves the settings as they are.
BundleRevealData OperationRewards::Bundle() const
{
    BundleRevealData bundle;
    bundle.capoCards = capoCards;
    bundle.weaponCards = weaponCards;
    bundle.perkCards = perkCards;
    for (ItemCardReward& cards : bundle.weaponCards)
        cards.isNew = true;
    for (ItemCardReward& cards : bundle.perkCards)
        cards.isNew = true;
    for (const RarityReward& tokens : capoTokens)
        bundle.capoTokens[tokens.rarity] += tokens.quantity;
    return bundle;
}

int OperationQuestSkipCost::GetCostAtTime(double totalMinutes, double minutesRemaining) const
{
    static constexpr double aHair = 1e-6; // more than whole is whole
    const double passed = totalMinutes - minutesRemaining;
    // With the default figures an hour costs 6 in full; with 25 minutes left, 35 have taken off
    // 3.5, and 2.5 is rounded up to 3. A discountInterval_Minutes below 1 makes the full cost run
    // out before the time does, so the result is held at 0. Without aHair a 3 that came out a
    // trace too large would cost 4.
    const double cost = GetFullCost(totalMinutes) - passed * costPerInterval;
    return minutesRemaining > 0 ? std::max(0, int(std::ceil(cost - aHair))) : 0;
}
