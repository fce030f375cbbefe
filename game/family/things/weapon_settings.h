/*
 * Holds the tuning of weapons as lists of small records, most of them keyed by weapon type, next
 * to a few single numbers. The getters search the list that fits and answer by value, so a caller
 * needs to know neither the lists nor their order. Values given here are defaults, which hold for
 * whatever isn't set otherwise.
 */
#pragma once

#include "engine/scene/curve.h"
#include "game/backend/remote_settings_asset.h"
#include "game/family/things/weapon_data.h"
#include "game/records/item_kinds.h"

// How each kind of weapon feels in a fight. A type without an entry has 0.
class WeaponSettings : public RemoteSettingsAsset
{
public:
    // A new field has to be added to the list in weapon_settings.cpp as well, or the description
    // doesn't know it.
    static void Describe(Class<WeaponSettings>& c);

    struct WeaponDamageIncreaseByType
    {
        ::WeaponType weaponType{};
        float increaseAmount = 0; // a bullet, for each level
        static void Describe(Class<WeaponDamageIncreaseByType>& c);
    };
    // The one record that goes by rarity instead of weapon type.
    struct WeaponDamageIncreaseByRarity
    {
        Rarity weaponRarityType{};
        float increaseAmount = 0;
        static void Describe(Class<WeaponDamageIncreaseByRarity>& c);
    };
    struct WeaponRangeByType
    {
        ::WeaponType weaponType{};
        float range = 0;
        static void Describe(Class<WeaponRangeByType>& c);
    };
    struct WeaponShootTime // seconds
    {
        ::WeaponType weaponType{};
        float ShootTime = 0; // until a rival takes cover, give or take a second
        float TimeInCover = 0;
        static void Describe(Class<WeaponShootTime>& c);
    };
    // Normal and critical hits have their own four numbers but share one curve.
    struct WeaponCameraShakeData
    {
        ::WeaponType weaponType{};
        float Duration_Normal = 0;
        float Intensity_Normal = 0;
        float Amplitude_Normal = 0;
        float Frequency_Normal = 0;
        Curve CameraShakeCurve;
        float Duration_Crit = 0;
        float Intensity_Crit = 0;
        float Amplitude_Crit = 0;
        float Frequency_Crit = 0;
        static void Describe(Class<WeaponCameraShakeData>& c);
    };

    // Has no weapon type of its own: WeaponProjectiles holds two of these, for normal and critical
    // shots, under one type.
    struct ProjectileData // what is seen of a shot: templates
    {
        std::string muzzleflare;
        std::string PF_ShellTemplate; // empty: the gun keeps its shells
        std::string bombTemplate;     // the bullet
        static void Describe(Class<ProjectileData>& c);
    };
    struct WeaponProjectiles
    {
        ::WeaponType weaponType{};
        ProjectileData Projectile;
        ProjectileData ProjectileCrit;
        static void Describe(Class<WeaponProjectiles>& c);
    };

    float GetWeaponIncreaseByLevel(WeaponType type) const;
    // 0 when the rarity has no entry, which can't be told from an entry that says 0.
    float GetWeaponIncreaseByRarity(Rarity rarity) const;
    float GetWeaponRange(WeaponType type) const;
    float GetWeaponShootTime(WeaponType type) const;
    float GetWeaponCoverTime(WeaponType type) const;
    // Copies the whole record, curve included; a caller that needs it often does well to keep the
    // result.
    WeaponCameraShakeData GetWeaponCameraShake(WeaponType type) const;
    WeaponProjectiles GetWeaponProjectiles(WeaponType type) const;

    // In these lists the order matters only where a key occurs twice: the getters take the first.
    std::vector<WeaponDamageIncreaseByType> weaponDamageIncreaseByType;
    std::vector<WeaponDamageIncreaseByRarity> weaponDamageIncreaseByRarity;
    std::vector<WeaponRangeByType> weaponRangeByType;
    std::vector<WeaponCameraShakeData> weaponCameraShakeByWeapon;
    std::vector<WeaponShootTime> weaponShootTimings;
    std::vector<WeaponProjectiles> projectileTypes;
    // As a factor, 1 leaves the health as it is.
    float RivalCapoHealthMultiplier = 1;
    int revivalCost_HardCurrency = 10;

    // Read by nobody
    float baseUpgradeCost = 100;
    // Still named in the description, like its two neighbours, so removing one means removing it
    // there too.
    float upgradeCoefficient = 3;
    std::vector<float> rarityMultipliers = {1, 1.5f, 2.5f, 3.5f};
};
