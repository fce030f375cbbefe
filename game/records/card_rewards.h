#pragma once

#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

#include <string>

template <class T>
class Class;

struct CurrencyQuantity
{
    CurrencyTypes key = CurrencyTypes::Soft;
    double value = 0;

    static void Describe(Class<CurrencyQuantity>& c);
};

struct QuantityReward
{
    int quantity = 0;

    static void Describe(Class<QuantityReward>& c);
};

// Cards of any one capo of a rarity.
struct RarityReward : QuantityReward
{
    Rarity rarity = Rarity::Common;

    static void Describe(Class<RarityReward>& c);
};

// Cards of one item: the named one, or any of the rarity.
struct ItemCardReward : QuantityReward
{
    bool isRandom = false;
    Rarity rarity = Rarity::Common;
    bool isNew = false; // any that he lacks. Never saved

    static void Describe(Class<ItemCardReward>& c);
};

struct CapoCardReward : ItemCardReward
{
    std::string capoId;

    static void Describe(Class<CapoCardReward>& c);
};

struct WeaponCardReward : ItemCardReward
{
    std::string weaponId; // the weapon's name

    static void Describe(Class<WeaponCardReward>& c);
};

struct PerkCardReward : ItemCardReward
{
    PerkId id = PerkId::Perk_Common_Regenerate;

    static void Describe(Class<PerkCardReward>& c);
};

struct GearCardReward : ItemCardReward
{
    std::string id;

    static void Describe(Class<GearCardReward>& c);
};

struct GiftCardReward : ItemCardReward
{
    std::string id;

    static void Describe(Class<GiftCardReward>& c);
};
