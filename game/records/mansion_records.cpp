#include "game/records/mansion_records.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"

#include <algorithm>

DESCRIBE(MansionRoomData)
{
    c.Field("L", &MansionRoomData::level);
    c.Field("U", &MansionRoomData::upgradeEndTicks);
    c.Field("C", &MansionRoomData::lastClaimTicks);
    c.Field("P", &MansionRoomData::currencyPerMinute);
}

DESCRIBE(MansionOperationQuestProgress)
{
    c.Field("completeFlagged", &MansionOperationQuestProgress::completeFlagged);
    c.Field("assignedCapos", &MansionOperationQuestProgress::assignedCapos);
    c.Field("assignedWeapons", &MansionOperationQuestProgress::assignedWeapons);
    c.Field("assignedPerks", &MansionOperationQuestProgress::assignedPerks);
    c.Field("assignedPerksById", &MansionOperationQuestProgress::assignedPerksById);
    c.Field("QC", &MansionOperationQuestProgress::questClaimed);
    c.Field("OET_T", &MansionOperationQuestProgress::questEndTime_Ticks);
    c.Field("ORAS", &MansionOperationQuestProgress::questRemainingAdSkips);
}

DESCRIBE(MansionOperationData)
{
    c.Field("mainQuests", &MansionOperationData::mainQuests);
    c.Field("repeatingQuests", &MansionOperationData::repeatingQuests);
    c.Field("repeatingQuestIndex", &MansionOperationData::repeatingQuestIndex);
    c.Field("repeatingRewardIndex", &MansionOperationData::repeatingRewardIndex);
    c.Field("repeatingQuestNumber", &MansionOperationData::repeatingQuestNumber);
    c.Field("repeatingRewardIndex_CapoCard", &MansionOperationData::repeatingRewardIndex_CapoCard);
    c.Field("repeatingRewardIndex_WeaponCard", &MansionOperationData::repeatingRewardIndex_WeaponCard);
    c.Field("repeatingRewardIndex_PerkCard", &MansionOperationData::repeatingRewardIndex_PerkCard);
    c.Field("repeatingRewardIndex_CapoToken", &MansionOperationData::repeatingRewardIndex_CapoToken);
}

bool MansionOperationQuestProgress::questCompleted(DateTime now) const
{
    return questEndTime_Ticks > 0 && now.ticks >= questEndTime_Ticks;
}

bool MansionOperationQuestProgress::questInProgress(DateTime now) const
{
    return questEndTime_Ticks > 0 && (!questCompleted(now) || !completeFlagged);
}

TimeSpan MansionOperationQuestProgress::questRemainingTime(DateTime now) const
{
    return DateTime{questEndTime_Ticks} - now;
}

MansionOperationQuestProgress* MansionOperationData::activeQuest()
{
    // Main quests are claimed in their order.
    if (!AllMainQuestsComplete())
        return &(*mainQuests)[std::ranges::count(*mainQuests, true, &MansionOperationQuestProgress::questClaimed)];
    int count = repeatingQuests ? int(repeatingQuests->size()) : 0;
    if (count == 0)
        return nullptr;
    if (repeatingQuestIndex < 0 || repeatingQuestIndex >= count)
        repeatingQuestIndex = SharedRandom().Int(0, count);
    return &(*repeatingQuests)[repeatingQuestIndex];
}

bool MansionOperationData::isQuestActive(DateTime now) const
{
    auto anyActive = [&](const auto& quests)
    { return quests && std::ranges::any_of(*quests, [&](const auto& quest) { return quest.questInProgress(now); }); };
    return anyActive(mainQuests) || anyActive(repeatingQuests);
}

bool MansionOperationData::AllMainQuestsComplete() const
{
    return !mainQuests || std::ranges::all_of(*mainQuests, &MansionOperationQuestProgress::questClaimed);
}
