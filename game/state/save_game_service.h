#pragma once

#include "game/framework/services/service_kinds.h"
#include "game/state/user_core_data.h"

// Holds the player's state for the whole program and keeps it on this device.
class SaveGameService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<SaveGameService>& c);

    // The live model. Ask for it at each use and keep nothing of it across a login: a load replaces it.
    static UserCoreData& SaveData();
    static void ReplaceSaveData(UserCoreData loaded) { SaveData() = std::move(loaded); }

    // After every change that must not be lost. Without a network it does nothing but fire a ConnectionInteruptEvent.
    static void SaveGame();
    // Takes the saved state if it is further than the live one. One that can't be read means a new game.
    static void LoadGameFromLocalStorage();

    static bool CanSaveToDisk() { return canSaveToDisk; }
    static void SetSaveGameToDiskEnabled(bool enabled) { canSaveToDisk = enabled; }

    // Everything is being deleted: from now on nothing is saved or taken over.
    inline static bool wipingData = false;

    void InitEssentials() override { LoadGameFromLocalStorage(); }
    void InitFinal() override {}

private:
    inline static bool canSaveToDisk = true;
};
