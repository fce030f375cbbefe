#pragma once

#include "game/framework/events/cue.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

#include <span>

// What is different from one currency to the next: one row in currency_kind.cpp says all of it.
struct CurrencyKind
{
    CurrencyTypes type;
    const char* name; // the key of a text
    const char* use;  // another: what it is good for
    const char* picture;
    Rarity rarity;       // of its frame among rewards
    FlyoutTargets lands; // where gains fly to on the HUD

    Cue paid = Silence;
    Cue sent = Silence;      // an icon sets off for the HUD
    const char* landed = ""; // the sound when it gets there

    // Also of valuables (Other), which nobody has a balance of. Of Invalid everything is empty.
    static const CurrencyKind& Of(CurrencyTypes type);
    static std::span<const CurrencyKind> All(); // that a player can own, in the order of lists
};
