#pragma once

#include "game/state/user_core_data.h"

struct SaveCopy;

struct FoundSave
{
    UserCoreData* model;
    bool isPutBack = false;   // it was kept aside, and he has given it the name of the game's own file again
    SaveCopy* copy = nullptr; // none: it is the live one
};

struct SaveChoice
{
    FoundSave goesOn;
    std::vector<FoundSave> lost; // what was done there was done in no other one
};

// Which save a player goes on with: one that he has put back, else the one that is further. The live one, if it counts,
// comes first, and goes on when no other is further.
SaveChoice ChooseSave(const std::vector<FoundSave>& saves);

// Nothing that was done in the other one would be lost with it.
bool HasAllOf(const UserCoreData& save, const UserCoreData& other);
