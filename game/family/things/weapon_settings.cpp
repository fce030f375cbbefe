#include "game/family/things/weapon_settings.h"

#include "engine/core/value_types.h"
#include "game/framework/helpers/collections.h"

DESCRIBE(WeaponSettings::WeaponDamageIncreaseByType)
{
    c.Field("weaponType", &WeaponDamageIncreaseByType::weaponType);
    c.Field("increaseAmount", &WeaponDamageIncreaseByType::increaseAmount);
}

DESCRIBE(WeaponSettings::WeaponDamageIncreaseByRarity)
{
    c.Field("weaponRarityType", &WeaponDamageIncreaseByRarity::weaponRarityType);
    c.Field("increaseAmount", &WeaponDamageIncreaseByRarity::increaseAmount);
}

DESCRIBE(WeaponSettings::WeaponRangeByType)
{
    c.Field("weaponType", &WeaponRangeByType::weaponType);
    c.Field("range", &WeaponRangeByType::range);
}

DESCRIBE(WeaponSettings::WeaponShootTime)
{
    c.Field("weaponType", &WeaponShootTime::weaponType);
    c.Field("ShootTime", &WeaponShootTime::ShootTime);
    c.Field("TimeInCover", &WeaponShootTime::TimeInCover);
}

DESCRIBE(WeaponSettings::WeaponCameraShakeData)
{
    c.Field("weaponType", &WeaponCameraShakeData::weaponType);
    c.Field("Duration_Normal", &WeaponCameraShakeData::Duration_Normal);
    c.Field("Intensity_Normal", &WeaponCameraShakeData::Intensity_Normal);
    c.Field("Amplitude_Normal", &WeaponCameraShakeData::Amplitude_Normal);
    c.Field("Frequency_Normal", &WeaponCameraShakeData::Frequency_Normal);
    c.Field("CameraShakeCurve", &WeaponCameraShakeData::CameraShakeCurve);
    c.Field("Duration_Crit", &WeaponCameraShakeData::Duration_Crit);
    c.Field("Intensity_Crit", &WeaponCameraShakeData::Intensity_Crit);
    c.Field("Amplitude_Crit", &WeaponCameraShakeData::Amplitude_Crit);
    c.Field("Frequency_Crit", &WeaponCameraShakeData::Frequency_Crit);
}

DESCRIBE(WeaponSettings::ProjectileData)
{
    c.Field("muzzleflare", &ProjectileData::muzzleflare);
    c.Field("PF_ShellTemplate", &ProjectileData::PF_ShellTemplate);
    c.Field("bombTemplate", &ProjectileData::bombTemplate);
}

DESCRIBE(WeaponSettings::WeaponProjectiles)
{
    c.Field("weaponType", &WeaponProjectiles::weaponType);
    c.Field("Projectile", &WeaponProjectiles::Projectile);
    c.Field("ProjectileCrit", &WeaponProjectiles::ProjectileCrit);
}

DESCRIBE(WeaponSettings)
{
    c.Extends<RemoteSettingsAsset>();
    c.Field("weaponDamageIncreaseByType", &WeaponSettings::weaponDamageIncreaseByType);
    c.Field("weaponDamageIncreaseByRarity", &WeaponSettings::weaponDamageIncreaseByRarity);
    c.Field("weaponRangeByType", &WeaponSettings::weaponRangeByType);
    c.Field("weaponCameraShakeByWeapon", &WeaponSettings::weaponCameraShakeByWeapon);
    c.Field("weaponShootTimings", &WeaponSettings::weaponShootTimings);
    c.Field("projectileTypes", &WeaponSettings::projectileTypes);
    c.Field("baseUpgradeCost", &WeaponSettings::baseUpgradeCost);
    c.Field("upgradeCoefficient", &WeaponSettings::upgradeCoefficient);
    c.Field("rarityMultipliers", &WeaponSettings::rarityMultipliers);
    c.Field("RivalCapoHealthMultiplier", &WeaponSettings::RivalCapoHealthMultiplier);
    c.Field("revivalCost_HardCurrency", &WeaponSettings::revivalCost_HardCurrency);
}

// The first entry of this type, or one that is all 0.
template <class Entry>
static Entry EntryOf(const std::vector<Entry>& entries, WeaponType type)
{
    auto found = UvUtils::Find(entries, [type](const Entry& entry) { return entry.weaponType == type; });
    return found ? *found : Entry();
}

float WeaponSettings::GetWeaponIncreaseByLevel(WeaponType type) const
{
    return EntryOf(weaponDamageIncreaseByType, type).increaseAmount;
}

float WeaponSettings::GetWeaponIncreaseByRarity(Rarity rarity) const
{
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
    return EntryOf(projectileTypes, type);
}
