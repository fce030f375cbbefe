#pragma once

#include "game/records/item_kinds.h"

#include <memory>
#include <string>

struct Capo;

struct CapoHireEvent
{
};

// The player sees him for the first time.
struct CapoRevealedEvent
{
    std::shared_ptr<Capo> capo;
};

// The panel of a capo is open.
struct CapoSelectedEvent
{
    std::shared_ptr<Capo> capo;
};

// "OnWeaponEquipped" and "OnPerkEquipped" go with these, with the capo as sender.
struct CapoWeaponEquippedEvent
{
};

struct CapoPerkEquippedEvent
{
};

// An item got better, and so has to whoever carries it.
struct CapoWeaponLeveledUpEvent
{
    std::string WeaponName;
};

struct CapoPerkLeveledUpEvent
{
    PerkId Perk = PerkId::None;
};

// Somebody got a star.
struct RankUpEvent
{
    std::string CardType;
    int CardAmount = 0; // spent
    int TokenAmount = 0;
    std::string CardRarity;
    std::string CardId;
    int NewRank = 0; // the stars that he has now
};

// What capos sound like
struct Au_SelectCapo
{
};

struct Au_HireCapo
{
};

struct Au_SpawnUnhiredCapo
{
};

struct Au_DespawnUnhiredCapo
{
};

struct Au_Crit
{
};

struct Au_Strong
{
};
