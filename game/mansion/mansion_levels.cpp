/*
 * Works out the mansion's level from the experience in the save and keeps count of the level
 * rewards. The level itself isn't stored here but follows from the total, while the rewards need
 * just the number of the last one claimed.
 */
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/helpers/math_utils.h"
#include "game/mansion/mansion_service.h"
#include "game/state/save_game_service.h"

int MansionService::CurrentXp()
{
    return SaveGameService::SaveData().mansionXp;
}

// Each level asks for as much as the two before it together.
float MansionService::GetLevelProgressFromXp(double xp) const
{
    double last = mansionSettings->mansionLevelBaseXpCost;
    double next = last;
    int levels = 0;
    // With a base of 100 the bounds are 100, 200, 300, 500. For 250 the loop passes two of them
    // and stops between 200 and 300, which gives 2.5. A base of 0 would never get past xp, hence
    // the test of next.
    for (; xp > next && next > 0; ++levels)
        last = std::exchange(next, last + next);
    return float(levels) + UvUtils::InverseLerp(xp, last, next);
}

void MansionService::AwardXp(int xp)
{
    SaveGameService::SaveData().mansionXp += xp;
    OnXpChanged(xp);
}

bool MansionService::IsRewardReadyForClaim() const
{
    return float(SaveGameService::SaveData().lastClaimedLevelReward) < CurrentProgress() - 2;
}

bool MansionService::IsLevelRewardClaimed(int levelIndex)
{
    return SaveGameService::SaveData().lastClaimedLevelReward >= levelIndex;
}

void MansionService::LevelRewardClaimed(int levelIndex)
{
    int& last = SaveGameService::SaveData().lastClaimedLevelReward;
    // One number stands for all rewards up to it, so a gap would make the skipped ones look
    // claimed.
    if (levelIndex != last + 1)
        throw GameException("Trying to claim mansion level rewards out of order. Naughty!");
    last = levelIndex;
}

int MansionService::GetMansionPerkUnlockLevel(PerkId perk) const
{
    const auto* found =
        UvUtils::Find(mansionSettings->perkUnlocks, [&](const auto& unlock) { return unlock.perk == perk; });
    return found ? found->unlockAtLevel : 0;
}
