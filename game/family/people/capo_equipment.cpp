/*
 * Keeps what a capo carries as names and ids, for weapons and perks with a level, and turns them
 * into full data when asked. The weapon getters see to it that ValidateWeapon runs first, so
 * somebody without a weapon holds the default one from then on. As each entry has its own copy of
 * the level, the two Refresh methods carry an upgrade over to whoever holds the thing.
 */
#include "game/records/capo.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_data.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"

// What a capo carries. He knows it by name, and how good it is: the catalogues have the rest.

// Weapons

void Capo::EquipWeapon(const WeaponData* data, int level, bool updatePlayerInventory)
{
    if (!data)
        return Log::Info("Trying to equip null data to weapon");
    // Stored before the events, so that listeners find the new weapon. The flag decides about the
    // events alone.
    EquippedWeapon = EquippedWeaponData{data->Name, level};
    if (!updatePlayerInventory)
        return;
    // Null for a capo that no shared_ptr holds, where shared_from_this would throw.
    std::shared_ptr<Capo> self = weak_from_this().lock();
    EventManager::FireGuarded(CapoWeaponEquippedEvent{}, self);
    EventManager::FireGuarded("OnWeaponEquipped", self);
}

void Capo::ValidateWeapon()
{
    // Without events, since getters call this and reading mustn't look like a change of weapon.
    if (!EquippedWeapon)
        EquipWeapon(WeaponService::Default().get(), 1, false);
}

bool Capo::HasDefaultWeapon() const
{
    // A capo who has none yet counts too, as ValidateWeapon would give him the default one.
    return !EquippedWeapon || WeaponService::Default()->Name.find(EquippedWeapon->name) != std::string::npos;
}

std::shared_ptr<const WeaponData> Capo::GetWeaponData()
{
    ValidateWeapon();
    std::shared_ptr<const WeaponData> weapon = WeaponService::TryGet(EquippedWeapon->name);
    if (!weapon)
        return WeaponService::Default();
    // The level goes into a copy, so that the catalogue's entry stays as it is for others. Level 7
    // becomes index 6.
    auto copy = std::make_shared<WeaponData>(*weapon);
    copy->InstanceLevelIndex = EquippedWeapon->level - 1; // rivals go beyond what players can reach
    return copy;
}

// The level passed is ignored: the one of the weapon counts.
float Capo::GetFireRateAtLevel(int)
{
    ValidateWeapon();
    auto weapon = WeaponService::TryGet(EquippedWeapon->name);
    return weapon ? weapon->FireRateAtLevel(EquippedWeapon->level) : WeaponService::Default()->FireRate();
}

float Capo::GetAttackSpeedAtLevel(int level)
{
    // Has to come first: it calls ValidateWeapon, without which EquippedWeapon could be empty in
    // the next line.
    float fireRate = GetFireRateAtLevel(level);
    auto weapon = WeaponService::TryGet(EquippedWeapon->name);
    return fireRate * (weapon ? weapon : WeaponService::Default())->BurstFireRate;
}

// Perks

void Capo::EquipPerk(const PerkData& data, int level, int perkIndex, bool updatePlayerInventory)
{
    // Replaces what was in the slot. An index without a slot throws.
    EquippedPerks.at(perkIndex) = EquippedPerkData{data.PerkId, level};
    if (!updatePlayerInventory)
        return;
    std::shared_ptr<Capo> self = weak_from_this().lock();
    EventManager::FireGuarded(CapoPerkEquippedEvent{}, self);
    EventManager::FireGuarded("OnPerkEquipped", self);
}

// Gifts and gear

bool Capo::TryEquipGift(std::string id)
{
    // The id isn't checked. A blank one takes the gift off, as HasGiftEquipped trims it.
    EquippedGiftIdentifier = std::move(id);
    return true;
}

bool Capo::TryEquipGear(std::string id)
{
    EquippedGearIdentifier = std::move(id);
    return true;
}

bool Capo::HasGiftEquipped() const
{
    return !Trim(EquippedGiftIdentifier).empty();
}

bool Capo::HasGearEquipped() const
{
    return !Trim(EquippedGearIdentifier).empty();
}

// Somebody who isn't the player's has his things at their best. Gear acts one level above its own.
std::shared_ptr<const GiftData> Capo::TryGetGiftData() const
{
    if (!HasGiftEquipped())
        return nullptr;
    auto owned = FindInstance<GiftData>(EquippedGiftIdentifier);
    return GiftService::TryGetAtLevel(EquippedGiftIdentifier, owned ? owned->levelIndex : 41);
}

std::shared_ptr<const GearData> Capo::TryGetGearData() const
{
    if (!HasGearEquipped())
        return nullptr;
    auto owned = FindInstance<GearData>(EquippedGearIdentifier);
    // Owned gear with index 4 is asked for at 5, and 42 is the same step above the 41 of gifts.
    return GearService::TryGetAtLevel(EquippedGearIdentifier, owned ? owned->levelIndex + 1 : 42);
}

// Whoever carries what the player has improved

void CapoService::RefreshCapoWeaponLevel(const std::string& weaponName)
{
    // Nothing happens for an empty name, a weapon that nobody carries or one that isn't owned.
    // Index 4 becomes level 5.
    CapoRef capo = weaponName.empty() ? nullptr : GetCapoThatOwnsWeapon(weaponName);
    if (auto owned = capo ? FindInstance<WeaponData>(capo->EquippedWeapon->name) : nullptr)
        capo->EquippedWeapon->level = owned->levelIndex + 1;
}

void CapoService::RefreshCapoPerkLevel(PerkId perk)
{
    CapoRef capo = perk == PerkId::None ? nullptr : GetCapoThatOwnsPerk(perk);
    auto owned = capo ? FindInstance<PerkData>(perk) : nullptr;
    if (!owned)
        return;
    // The result is used unchecked, so GetCapoThatOwnsPerk has to give a capo with this perk in a
    // slot. Empty slots are passed over.
    auto slot = UvUtils::Find(capo->EquippedPerks, [perk](const auto& slot) { return slot && slot->perk == perk; });
    (*slot)->level = owned->levelIndex + 1;
}
