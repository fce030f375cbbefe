/*
 * Turns the numbers of the settings asset into the values that the game asks for: costs, health,
 * damage, chances and pictures. Most of the formulas first fetch the entry for a rarity with
 * GetSettingsForRarity and fall back to 0 or null when there is none, so a gap in the data doesn't
 * stop the game there. The methods are const and keep no state, so they can be called in any
 * order. Verify goes through the rarities and logs gaps and duplicates.
 */
#include "game/family/people/capo_settings.h"

#include "engine/core/log.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/picture_index.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/helpers/time_units.h"
#include "game/ui/texts/loc_struct.h"

DESCRIBE(CapoSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(initialUnhiredCapos, maxUnhiredCapos, capoArrivalCheckIntervalMins, capoArrivalChanceBase,
           capoArrivalChanceIncrement, baseUpgradeCost, upgradeCoefficient, baseUpgradeCards, upgradeCardCoefficient,
           healthIncrease, healthRegenAmount, healthRegenBoost, statInrease, statAllocationToStrongest, statMultipliers,
           startingLoyalty, secondaryPerkUnlockLevel, minHealCostTimeMins, maxHealCostTimeMins, minHealCostAmount,
           maxHealCostAmount, arrestMins, capoRarities, maxLevelsPerStar, bossScale, powerLevelIncreaseByRoom,
           timeUntilRetarget, coverTime, coverCooldownTime);
}

DESCRIBE(CapoSettings::CapoStarUpgradeCost)
{
    FIELDS(Tokens, Cards);
}

DESCRIBE(CapoSettings::CapoRarity)
{
    FIELDS(rarity, firstLevelBaseCost, upgradeCostMultiplier, mansionHireHardCurrencyCost, craftingCost, healthBase,
           healthMultiplier, healthRegenMultiplier, damageBase, damageAddedPerLevel, statBase, statMultiplier,
           startingStars, starUpgradeCosts, incomeBase, incomeMultiplier, showUpRateBase, showUpRateIncrease,
           showUpDurationBase, showUpDurationMultiplier);
}

DESCRIBE(CapoSettings::StatSettings)
{
    FIELDS(Stats);
    // The three pictures are described one by one because they carry pictureName as well, which
    // FIELDS doesn't pass.
    c.Field("StatIcon", &StatSettings::StatIcon, pictureName);
    c.Field("StatOnlyIcon", &StatSettings::StatOnlyIcon, pictureName);
    c.Field("StatFrame", &StatSettings::StatFrame, pictureName);
    FIELDS(color, longNameLocId, shortNameLocId);
}

// An index past either end reads the entry at that end; an empty list reads as 0.
template <class T>
static T AtOrNearest(const std::vector<T>& list, int index)
{
    // The empty list is caught first: its upper bound would be -1, and clamp needs a lower bound
    // that isn't above the upper one.
    return list.empty() ? T() : list[size_t(std::clamp(index, 0, int(list.size()) - 1))];
}

const CapoSettings::CapoRarity* CapoSettings::GetSettingsForRarity(Rarity rarity) const
{
    // The first entry wins when a rarity is listed twice. The pointer leads into capoRarities and
    // holds as long as that list is unchanged.
    return UvUtils::Find(capoRarities, [rarity](const CapoRarity& settings) { return settings.rarity == rarity; });
}

int CapoSettings::GetMaxRankUpgrades(Rarity rarity) const
{
    const CapoRarity* settings = GetSettingsForRarity(rarity);
    // Each entry in the list pays for one further star, so its length is the number of upgrades.
    return settings ? int(settings->starUpgradeCosts.size()) : 0;
}

const CapoSettings::CapoStarUpgradeCost* CapoSettings::GetCapoStarUpgradeShards(int purchasedStars, Rarity rarity) const
{
    // With four costs, 0 stars read the first, 3 the last, and 4 give null. A rarity without
    // settings has a maximum of 0 and fails the same test, so the pointer below isn't null when it
    // is used.
    bool hasNext = purchasedStars >= 0 && purchasedStars < GetMaxRankUpgrades(rarity);
    return hasNext ? &GetSettingsForRarity(rarity)->starUpgradeCosts[size_t(purchasedStars)] : nullptr;
}

int CapoSettings::GetMaxLevel(int rankIndex) const
{
    return AtOrNearest(maxLevelsPerStar, rankIndex);
}

float CapoSettings::GetCapoArrivalChance(int intervalsSinceCheck) const
{
    // Grows by a fixed step for each interval: a base of 0.1 and an increment of 0.05 give 0.25
    // after three. The sum isn't capped, so it can go above 1.
    return capoArrivalChanceBase + capoArrivalChanceIncrement * float(intervalsSinceCheck);
}

double CapoSettings::GetMaxHealth(int level, Rarity rarity) const
{
    const CapoRarity* settings = GetSettingsForRarity(rarity);
    // The multiplier applies to the growth and not to the base: a base of 100, an increase of 10,
    // level 4 and a multiplier of 1.5 give 100 + 60 = 160.
    return settings ? settings->healthBase + healthIncrease * float(level) * settings->healthMultiplier : 0;
}

double CapoSettings::GetDamage(int level, Rarity rarity) const
{
    const CapoRarity* settings = GetSettingsForRarity(rarity);
    // Level 1 already has one step on top of the base: a base of 20 with 3 for each level gives 23
    // there, and 35 at level 5.
    return settings ? settings->damageBase + settings->damageAddedPerLevel * float(level) : 0;
}

double CapoSettings::GetHealthRegenTime(float lastHealthNormalized, int capoLevel) const
{
    // Rises with the missing share of health and with the level: half health at level 10 and an
    // amount of 2 give 0.5 * 2 * 10 = 10. At full health or above it is 0, so the result can't
    // turn negative there.
    return lastHealthNormalized >= 1 ? 0 : (1 - lastHealthNormalized) * healthRegenAmount * float(capoLevel);
}

double CapoSettings::GetCapoHealCost(const Capo& capo) const
{
    float minutes = UvUtils::TicksToMinutesF(capo.GetTicksUntilHealed());
    float range = maxHealCostTimeMins - minHealCostTimeMins;
    // The share says where the remaining time lies between the two limits, from 0 to 1. With
    // limits of 10 and 110 minutes and costs of 5 and 25, an hour gives 0.5 and so 15. Equal
    // limits would divide by zero, so they count as share 0. Times beyond a limit cost the same as
    // the limit itself.
    float share = range == 0 ? 0 : std::clamp((minutes - minHealCostTimeMins) / range, 0.f, 1.f);
    return minHealCostAmount + share * (maxHealCostAmount - minHealCostAmount);
}

const CapoSettings::StatSettings* CapoSettings::FindStatSettings(Capo::Stats stat) const
{
    return UvUtils::Find(statMultipliers, [stat](const StatSettings& settings) { return settings.Stats == stat; });
}

const CapoSettings::StatSettings& CapoSettings::GetStatSettings(Capo::Stats stat) const
{
    // Returns a reference, so a missing entry can't be told by null and throws instead. The
    // picture lookups log it and return an empty string.
    if (const StatSettings* settings = FindStatSettings(stat))
        return *settings;
    throw GameException(Format("[CapoSettings] No icon found for stat: {0}", stat));
}

std::string CapoSettings::GetStatIcon(Capo::Stats stat) const
{
    // None is a valid stat without an icon, so it is answered before the lookup and leaves no
    // warning in the log.
    return stat == Capo::Stats::None ? "" : GetStatPicture(stat, &StatSettings::StatIcon);
}

std::string CapoSettings::GetStatFrame(Capo::Stats stat) const
{
    return GetStatPicture(stat, &StatSettings::StatFrame);
}

// The pointer to a member chooses the picture, so icon and frame share one lookup and one warning.
std::string CapoSettings::GetStatPicture(Capo::Stats stat, std::string StatSettings::*picture) const
{
    if (const StatSettings* settings = FindStatSettings(stat))
        return settings->*picture;
    Log::Warning(Format("[CapoSettings] No icon found for stat: {0}", stat));
    return "";
}

float CapoSettings::GetPowerLevelIncreaseForRoomCount(int count) const
{
    // One room reads the first entry. A count of 0 reads it too, and a count beyond the list reads
    // the last.
    return AtOrNearest(powerLevelIncreaseByRoom, count - 1);
}

void CapoSettings::Verify() const
{
    for (Rarity rarity : UvUtils::GetEnumValues<Rarity>())
    {
        // Counts instead of searching, because a second entry would go unnoticed:
        // GetSettingsForRarity stops at the first.
        auto count = std::ranges::count(capoRarities, rarity, &CapoRarity::rarity);
        if (count == 0)
            Log::Error(Format("No rarity specific settings for {0} capos found in Capo Settings!", rarity));
        if (count > 1)
            Log::Error(Format("Multiple rarity specific settings for {0} capos found in Capo Settings!", rarity));
    }
}
