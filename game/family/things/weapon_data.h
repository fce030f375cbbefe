#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "game/family/things/craftable_object.h"
#include "game/records/capo_events.h"

ENUM(WeaponType, Handgun = 1, SMG = 2, Shotgun = 4, Rifle = 8, SniperRifle = 16, AssaultRifle = 32);
FLAGS(WeaponType);

// A gun as "Weapon_List" has it. How strong it is at a level stands in its own table.
// It is read in weapon_service.cpp.
class WeaponData : public CraftableItem<WeaponData>
{
public:
    std::string Name; // in lower case and without blanks, as saves have it
    ::WeaponType WeaponType{};
    std::string TemplateAddress; // of its model
    float BurstFireRate = 0.1f;  // seconds between the bullets of a burst

    int DPSAtLevel(int level) const { return int(LevelNumber("attack", level - 1, 1)); }
    int BulletsPerBurstAtLevel(int level) const { return int(LevelNumber("bulletsperburst", level - 1, 1)); }
    float FireRateAtLevel(int level) const { return float(LevelNumber("burstspersecond", level - 1, 1)); }
    int PowerAtLevel(int level) const { return int(LevelNumber("powerlevel", level - 1, 1)); }
    float DamagePerBulletAtLevel(int level) const
    {
        return float(DPSAtLevel(level)) / FireRateAtLevel(level) / float(BulletsPerBurstAtLevel(level));
    }

    int DPS() const { return DPSAtLevel(Level()); }
    int BulletsPerBurst() const { return BulletsPerBurstAtLevel(Level()); }
    float FireRate() const { return FireRateAtLevel(Level()); }
    float DamagePerBullet() const { return DamagePerBulletAtLevel(Level()); }

    int SortingPriority() const override { return 3; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Weapon; }
    FlyoutTargets FlyoutTarget() const override { return FlyoutTargets::Weapon; }

    static std::string NormalKey(std::string_view name) { return CSVKey(name); }
    bool Read(ItemListReader& row); // false when it names no weapon

    static constexpr ItemKind<WeaponData, WeaponInstance, std::string> kind{
        .type = CardRewardType::Weapon,
        .list = "Weapon_List",
        .key = &WeaponData::Name,
        .instanceKey = &WeaponInstance::name,
        .instances = &UserCoreData::weapons,
        .cards = &UserCoreData::WeaponCards,
        .total = &UserCoreData::weaponsTotal,
        .cityTotal = &CityData::weaponsObtained,
        .cardsAdded = FireCue<Au_AddWeaponCard>,
        .cardsRemoved = FireCue<Au_RemoveWeaponCard>,
        .crafted = FireCue<Au_AddWeaponCard>,
        .upgraded = FireCue<Au_UpgradeWeaponCard>,
        .tellCarrier = FireAbout<CapoWeaponLeveledUpEvent>,
    };
};
