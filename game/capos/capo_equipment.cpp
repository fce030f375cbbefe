/*
 * Keeps what a capo carries as plain identifiers: equipping overwrites the former one without
 * looking anything up and reports success, and an identifier that is empty or just blanks means
 * that he carries nothing of that kind.
 */
#include "game/records/capo.h"

#include "engine/core/text.h"
#include "game/capos/capo_service.h"

// What a capo carries.

bool Capo::TryEquipGift(std::string id)
{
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

void Capo::ValidateWeapon() {}
float Capo::GetFireRateAtLevel(int)
{
    return 0;
}
float Capo::GetAttackSpeedAtLevel(int)
{
    return 0;
}
void CapoService::RefreshCapoWeaponLevel(const std::string&) {}
void CapoService::RefreshCapoPerkLevel(PerkId) {}
