#pragma once

#include "game/state/user_core_data.h"

// Holds the player's state for the whole program.
class SaveGameService
{
public:
    // The live model. Ask for it at each use and keep nothing of it across a login: a load replaces it.
    static UserCoreData& SaveData();
    static void ReplaceSaveData(UserCoreData loaded) { SaveData() = std::move(loaded); }

    static bool CanSaveToDisk() { return canSaveToDisk; }
    static void SetSaveGameToDiskEnabled(bool enabled) { canSaveToDisk = enabled; }

    // Everything is being deleted: from now on nothing is saved or taken over.
    inline static bool wipingData = false;

private:
    inline static bool canSaveToDisk = true;
};
