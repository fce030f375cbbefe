/*
 * Gives rooms, quests and operations their keys for storage, and works out from stored ticks how a
 * quest stands. An operation asks its quests: whether the main ones are all claimed, and whether a
 * repeating one is out, decides which list activeQuest takes from. Callers pass the time in, so
 * nothing here reads a clock.
 */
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
    FIELDS(completeFlagged, assignedCapos, assignedWeapons, assignedPerks, assignedPerksById);
    c.Field("QC", &MansionOperationQuestProgress::questClaimed);
    c.Field("OET_T", &MansionOperationQuestProgress::questEndTime_Ticks);
}

DESCRIBE(MansionOperationData)
{
    FIELDS(mainQuests, repeatingQuests, repeatingQuestIndex, repeatingRewardIndex, repeatingQuestNumber,
           repeatingRewardIndex_CapoCard, repeatingRewardIndex_WeaponCard, repeatingRewardIndex_PerkCard,
           repeatingRewardIndex_CapoToken);
}

bool MansionOperationQuestProgress::questCompleted(DateTime now) const
{
    return questEndTime_Ticks > 0 && now.ticks >= questEndTime_Ticks;
}

bool MansionOperationQuestProgress::questInProgress(DateTime now) const
{
    // With its end at 1000 ticks and now at 1000 the quest is completed, yet it stays in progress
    // until completeFlagged is set.
    return questEndTime_Ticks > 0 && (!questCompleted(now) || !completeFlagged);
}

TimeSpan MansionOperationQuestProgress::questRemainingTime(DateTime now) const
{
    return DateTime{questEndTime_Ticks} - now;
}

// Once IsRepeating says no, the main list exists and has a quest left to claim, so the number of
// claimed ones is a valid index: with two claimed it is 2, the third quest. The pointer leads into
// the vector and is void once that reallocates.
MansionOperationQuestProgress* MansionOperationData::activeQuest()
{
    // Main quests are claimed in their order.
    if (!IsRepeating())
        return &(*mainQuests)[std::ranges::count(*mainQuests, true, &MansionOperationQuestProgress::questClaimed)];
    int count = repeatingQuests ? int(repeatingQuests->size()) : 0;
    if (count == 0)
        return nullptr;
    // An index of -1, or one beyond the list, leads to a new draw. It is stored, so later calls
    // stay with the same quest.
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
    // A missing or an empty list counts as complete.
    return !mainQuests || std::ranges::all_of(*mainQuests, &MansionOperationQuestProgress::questClaimed);
}

bool MansionOperationData::IsRepeating() const
{
    // -1 becomes the largest size_t, so the comparison with size() turns it down.
    const auto chosen = size_t(repeatingQuestIndex);
    const bool isOut =
        repeatingQuests && chosen < repeatingQuests->size() && (*repeatingQuests)[chosen].questEndTime_Ticks > 0;
    return isOut || AllMainQuestsComplete();
}
