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
    c.Field("initialUnhiredCapos", &CapoSettings::initialUnhiredCapos);
    c.Field("maxUnhiredCapos", &CapoSettings::maxUnhiredCapos);
    c.Field("capoArrivalCheckIntervalMins", &CapoSettings::capoArrivalCheckIntervalMins);
    c.Field("capoArrivalChanceBase", &CapoSettings::capoArrivalChanceBase);
    c.Field("capoArrivalChanceIncrement", &CapoSettings::capoArrivalChanceIncrement);
    c.Field("baseUpgradeCost", &CapoSettings::baseUpgradeCost);
    c.Field("upgradeCoefficient", &CapoSettings::upgradeCoefficient);
    c.Field("baseUpgradeCards", &CapoSettings::baseUpgradeCards);
    c.Field("upgradeCardCoefficient", &CapoSettings::upgradeCardCoefficient);
    c.Field("healthIncrease", &CapoSettings::healthIncrease);
    c.Field("healthRegenAmount", &CapoSettings::healthRegenAmount);
    c.Field("healthRegenBoost", &CapoSettings::healthRegenBoost);
    c.Field("statInrease", &CapoSettings::statInrease);
    c.Field("statAllocationToStrongest", &CapoSettings::statAllocationToStrongest);
    c.Field("statMultipliers", &CapoSettings::statMultipliers);
    c.Field("startingLoyalty", &CapoSettings::startingLoyalty);
    c.Field("secondaryPerkUnlockLevel", &CapoSettings::secondaryPerkUnlockLevel);
    c.Field("minHealCostTimeMins", &CapoSettings::minHealCostTimeMins);
    c.Field("maxHealCostTimeMins", &CapoSettings::maxHealCostTimeMins);
    c.Field("minHealCostAmount", &CapoSettings::minHealCostAmount);
    c.Field("maxHealCostAmount", &CapoSettings::maxHealCostAmount);
    c.Field("arrestMins", &CapoSettings::arrestMins);
    c.Field("capoRarities", &CapoSettings::capoRarities);
    c.Field("maxLevelsPerStar", &CapoSettings::maxLevelsPerStar);
    c.Field("bossScale", &CapoSettings::bossScale);
    c.Field("powerLevelIncreaseByRoom", &CapoSettings::powerLevelIncreaseByRoom);
    c.Field("timeUntilRetarget", &CapoSettings::timeUntilRetarget);
    c.Field("coverTime", &CapoSettings::coverTime);
    c.Field("coverCooldownTime", &CapoSettings::coverCooldownTime);
}

DESCRIBE(CapoSettings::CapoStarUpgradeCost)
{
    c.Field("Tokens", &CapoStarUpgradeCost::Tokens);
    c.Field("Cards", &CapoStarUpgradeCost::Cards);
}

DESCRIBE(CapoSettings::CapoRarity)
{
    c.Field("rarity", &CapoRarity::rarity);
    c.Field("firstLevelBaseCost", &CapoRarity::firstLevelBaseCost);
    c.Field("upgradeCostMultiplier", &CapoRarity::upgradeCostMultiplier);
    c.Field("mansionHireHardCurrencyCost", &CapoRarity::mansionHireHardCurrencyCost);
    c.Field("craftingCost", &CapoRarity::craftingCost);
    c.Field("healthBase", &CapoRarity::healthBase);
    c.Field("healthMultiplier", &CapoRarity::healthMultiplier);
    c.Field("healthRegenMultiplier", &CapoRarity::healthRegenMultiplier);
    c.Field("damageBase", &CapoRarity::damageBase);
    c.Field("damageAddedPerLevel", &CapoRarity::damageAddedPerLevel);
    c.Field("statBase", &CapoRarity::statBase);
    c.Field("statMultiplier", &CapoRarity::statMultiplier);
    c.Field("startingStars", &CapoRarity::startingStars);
    c.Field("starUpgradeCosts", &CapoRarity::starUpgradeCosts);
    c.Field("incomeBase", &CapoRarity::incomeBase);
    c.Field("incomeMultiplier", &CapoRarity::incomeMultiplier);
    c.Field("showUpRateBase", &CapoRarity::showUpRateBase);
    c.Field("showUpRateIncrease", &CapoRarity::showUpRateIncrease);
    c.Field("showUpDurationBase", &CapoRarity::showUpDurationBase);
    c.Field("showUpDurationMultiplier", &CapoRarity::showUpDurationMultiplier);
}

DESCRIBE(CapoSettings::StatSettings)
{
    c.Field("Stats", &StatSettings::Stats);
    c.Field("StatIcon", &StatSettings::StatIcon, pictureName);
    c.Field("StatOnlyIcon", &StatSettings::StatOnlyIcon, pictureName);
    c.Field("StatFrame", &StatSettings::StatFrame, pictureName);
    c.Field("color", &StatSettings::color);
    c.Field("longNameLocId", &StatSettings::longNameLocId);
    c.Field("shortNameLocId", &StatSettings::shortNameLocId);
}

// An index past either end reads the entry at that end; an empty list reads as 0.
template <class T>
static T AtOrNearest(const std::vector<T>& list, int index)
{
    return list.empty() ? T() : list[size_t(std::clamp(index, 0, int(list.size()) - 1))];
}

const CapoSettings::CapoRarity* CapoSettings::GetSettingsForRarity(Rarity rarity) const
{
    return UvUtils::Find(capoRarities, [rarity](const CapoRarity& settings) { return settings.rarity == rarity; });
}

int CapoSettings::GetMaxRankUpgrades(Rarity rarity) const
{
    const CapoRarity* settings = GetSettingsForRarity(rarity);
    return settings ? int(settings->starUpgradeCosts.size()) : 0;
}

const CapoSettings::CapoStarUpgradeCost* CapoSettings::GetCapoStarUpgradeShards(int purchasedStars, Rarity rarity) const
{
    bool hasNext = purchasedStars >= 0 && purchasedStars < GetMaxRankUpgrades(rarity);
    return hasNext ? &GetSettingsForRarity(rarity)->starUpgradeCosts[size_t(purchasedStars)] : nullptr;
}

int CapoSettings::GetMaxLevel(int rankIndex) const
{
    return AtOrNearest(maxLevelsPerStar, rankIndex);
}

float CapoSettings::GetCapoArrivalChance(int intervalsSinceCheck) const
{
    return capoArrivalChanceBase + capoArrivalChanceIncrement * float(intervalsSinceCheck);
}

double CapoSettings::GetMaxHealth(int level, Rarity rarity) const
{
    const CapoRarity* settings = GetSettingsForRarity(rarity);
    return settings ? settings->healthBase + healthIncrease * float(level) * settings->healthMultiplier : 0;
}

double CapoSettings::GetDamage(int level, Rarity rarity) const
{
    const CapoRarity* settings = GetSettingsForRarity(rarity);
    return settings ? settings->damageBase + settings->damageAddedPerLevel * float(level) : 0;
}

double CapoSettings::GetHealthRegenTime(float lastHealthNormalized, int capoLevel) const
{
    return lastHealthNormalized >= 1 ? 0 : (1 - lastHealthNormalized) * healthRegenAmount * float(capoLevel);
}

double CapoSettings::GetCapoHealCost(const Capo& capo) const
{
    float minutes = UvUtils::TicksToMinutesF(capo.GetTicksUntilHealed());
    float range = maxHealCostTimeMins - minHealCostTimeMins;
    float share = range == 0 ? 0 : std::clamp((minutes - minHealCostTimeMins) / range, 0.f, 1.f);
    return minHealCostAmount + share * (maxHealCostAmount - minHealCostAmount);
}

const CapoSettings::StatSettings* CapoSettings::FindStatSettings(Capo::Stats stat) const
{
    return UvUtils::Find(statMultipliers, [stat](const StatSettings& settings) { return settings.Stats == stat; });
}

const CapoSettings::StatSettings& CapoSettings::GetStatSettings(Capo::Stats stat) const
{
    if (const StatSettings* settings = FindStatSettings(stat))
        return *settings;
    throw GameException(Format("[CapoSettings] No icon found for stat: {0}", stat));
}

std::string CapoSettings::GetStatIcon(Capo::Stats stat) const
{
    return stat == Capo::Stats::None ? "" : GetStatPicture(stat, &StatSettings::StatIcon);
}

std::string CapoSettings::GetStatFrame(Capo::Stats stat) const
{
    return GetStatPicture(stat, &StatSettings::StatFrame);
}

std::string CapoSettings::GetStatPicture(Capo::Stats stat, std::string StatSettings::*picture) const
{
    if (const StatSettings* settings = FindStatSettings(stat))
        return settings->*picture;
    Log::Warning(Format("[CapoSettings] No icon found for stat: {0}", stat));
    return "";
}

float CapoSettings::GetPowerLevelIncreaseForRoomCount(int count) const
{
    return AtOrNearest(powerLevelIncreaseByRoom, count - 1);
}

void CapoSettings::Verify() const
{
    for (Rarity rarity : UvUtils::GetEnumValues<Rarity>())
    {
        auto count = std::ranges::count(capoRarities, rarity, &CapoRarity::rarity);
        if (count == 0)
            Log::Error(Format("No rarity specific settings for {0} capos found in Capo Settings!", rarity));
        if (count > 1)
            Log::Error(Format("Multiple rarity specific settings for {0} capos found in Capo Settings!", rarity));
    }
}
