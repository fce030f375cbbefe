/*
 * Describes the settings and their records field by field, and answers questions about one weapon
 * type or rarity. The getters that go by type share EntryOf, which searches a list from its start
 * and falls back to an entry with its default values. So a getter has an answer even for a type
 * that nobody has configured.
 */
#include "game/family/things/weapon_settings.h"

#include "engine/core/value_types.h"
#include "game/framework/helpers/collections.h"

DESCRIBE(WeaponSettings::WeaponDamageIncreaseByType)
{
    FIELDS(weaponType, increaseAmount);
}

DESCRIBE(WeaponSettings::WeaponDamageIncreaseByRarity)
{
    FIELDS(weaponRarityType, increaseAmount);
}

DESCRIBE(WeaponSettings::WeaponRangeByType)
{
    FIELDS(weaponType, range);
}

DESCRIBE(WeaponSettings::WeaponShootTime)
{
    FIELDS(weaponType, ShootTime, TimeInCover);
}

DESCRIBE(WeaponSettings::WeaponCameraShakeData)
{
    FIELDS(weaponType, Duration_Normal, Intensity_Normal, Amplitude_Normal, Frequency_Normal, CameraShakeCurve,
           Duration_Crit, Intensity_Crit, Amplitude_Crit, Frequency_Crit);
}

DESCRIBE(WeaponSettings::ProjectileData)
{
    FIELDS(muzzleflare, PF_ShellTemplate, bombTemplate);
}

DESCRIBE(WeaponSettings::WeaponProjectiles)
{
    FIELDS(weaponType, Projectile, ProjectileCrit);
}

DESCRIBE(WeaponSettings)
{
    c.Extends<RemoteSettingsAsset>();
    // Lists and single numbers are described side by side; the records in the lists have their own
    // descriptions above.
    FIELDS(weaponDamageIncreaseByType, weaponDamageIncreaseByRarity, weaponRangeByType, weaponCameraShakeByWeapon,
           weaponShootTimings, projectileTypes, baseUpgradeCost, upgradeCoefficient, rarityMultipliers,
           RivalCapoHealthMultiplier, revivalCost_HardCurrency);
}

// The first entry of this type, or one that is all 0.
template <class Entry>
static Entry EntryOf(const std::vector<Entry>& entries, WeaponType type)
{
    // With two entries of one type the first wins. The result is a copy, so it stays valid when
    // the list changes.
    auto found = UvUtils::Find(entries, [type](const Entry& entry) { return entry.weaponType == type; });
    return found ? *found : Entry();
}

// Takes the type and no level: the answer is the increase for a single level.
float WeaponSettings::GetWeaponIncreaseByLevel(WeaponType type) const
{
    return EntryOf(weaponDamageIncreaseByType, type).increaseAmount;
}

float WeaponSettings::GetWeaponIncreaseByRarity(Rarity rarity) const
{
    // EntryOf can't serve here, as it compares weaponType and these entries go by
    // weaponRarityType.
    auto found = UvUtils::Find(weaponDamageIncreaseByRarity,
                               [rarity](const auto& entry) { return entry.weaponRarityType == rarity; });
    return found ? found->increaseAmount : 0;
}

float WeaponSettings::GetWeaponRange(WeaponType type) const
{
    return EntryOf(weaponRangeByType, type).range;
}

float WeaponSettings::GetWeaponShootTime(WeaponType type) const
{
    // The same entry holds the time in cover, which GetWeaponCoverTime reads.
    return EntryOf(weaponShootTimings, type).ShootTime;
}

float WeaponSettings::GetWeaponCoverTime(WeaponType type) const
{
    return EntryOf(weaponShootTimings, type).TimeInCover;
}

WeaponSettings::WeaponCameraShakeData WeaponSettings::GetWeaponCameraShake(WeaponType type) const
{
    return EntryOf(weaponCameraShakeByWeapon, type);
}

WeaponSettings::WeaponProjectiles WeaponSettings::GetWeaponProjectiles(WeaponType type) const
{
    // Without an entry both projectiles come back with empty template names.
    return EntryOf(projectileTypes, type);
}
