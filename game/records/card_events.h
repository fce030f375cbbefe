#pragma once

#include "engine/core/enum_names.h"
#include "game/records/item_kinds.h"

#include <string>

// What cards are of. Reports know it by its name.
ENUM(CardRewardType, Capo, Weapon, Perk, Gear, Gift);

// Cards came in, or went.
struct CardEvent
{
    std::string CardType;
    int CardAmount = 0; // below 0 when they went
    std::string CardRarity;
    std::string CardId;
};

// Cards became the thing itself.
struct CraftEvent
{
    std::string CardType;
    int CardAmount = 0; // spent
    std::string CardRarity;
    std::string CardId;
};

// An item got better, by one level or several.
struct ItemUpgradeEvent
{
    std::string CardType;
    int CardAmount = 0; // spent
    std::string CardId;
    int PreviousLevel = 0; // from 1
    int NewLevel = 0;
};

// Cases were opened.
struct BriefcaseOpenEvent
{
    EBriefcaseTypes BriefcaseType = EBriefcaseTypes::None;
    int TotalBriefcasesOpened = 1;
};

// The player was given something, for the reports.
struct RewardEvent
{
    std::string RewardSource;   // "Shootout"
    std::string RewardRecieved; // "Capo=30,briefcase=1"
};

// What cards and cases sound like
struct Au_AddWeaponCard
{
};
struct Au_RemoveWeaponCard
{
};
struct Au_UpgradeWeaponCard
{
};
struct Au_AddPerkCard
{
};
struct Au_RemovePerkCard
{
};
struct Au_UpgradePerkCard
{
};
struct Au_AddCharacterCard // and tokens
{
};
struct Au_RemoveCharacterCard
{
};
struct Au_AddGearCard
{
};
struct Au_RemoveGearCard
{
};
struct Au_AddGiftCard
{
};
struct Au_RemoveGiftCard
{
};
struct Au_BriefcaseAdd
{
};

// The inventory's screen
struct Au_Inventory_ShowWeaponsTab
{
};
struct Au_Inventory_ShowCapoTab
{
};
struct Au_Inventory_ShowPerksTab
{
};
struct Au_Inventory_ShowGearTab
{
};
struct Au_Inventory_ShowGiftsTab
{
};
struct Au_Inventory_UIClick
{
};
