#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/loop/task.h"
#include "game/backend/saved_game.h"
#include "game/framework/services/service_kinds.h"
#include "game/state/user_core_data.h"

// Where a save has to go at once. Without any it goes to this device, and every 15 seconds to the back end, too.
ENUM(SaveType, None = 0, Local = 1, Server = 2);
FLAGS(SaveType);

// Holds the player's state for the whole program and keeps it on this device and at the back end.
// What the back end has of it is compared in remote_copies.cpp.
class SaveGameService : public Object, public IServiceStandard, public ISavedGame
{
public:
    static void Describe(Class<SaveGameService>& c);

    // The live model. Ask for it at each use and keep nothing of it across a login: a load replaces it.
    static UserCoreData& SaveData();
    static void ReplaceSaveData(UserCoreData loaded);

    // After every change that must not be lost. The model is stamped at once and written at the end of the frame, when
    // nothing in it is half done. Without a network it fires a ConnectionInteruptEvent, and saves only if forced Local.
    static void SaveGame(SaveType forcedTypes = SaveType::None, bool updateCityLeaveTime = true);
    // For what he earns some time after his last touch, such as a victory. Else only what he touches counts as done
    // here, and another device's save could take its place: income comes on each device by itself.
    static void NoteDeed();
    // Waits for the disk alone.
    static void FinishWriting();

    // One that can't be read means a new game, until the copies have been looked through.
    static void LoadGameFromLocalStorage();

    static bool CanSaveToDisk() { return canSaveToDisk; }
    static void SetSaveGameToDiskEnabled(bool enabled) { canSaveToDisk = enabled; }

    // The automated player has a save of his own.
    static void SaveGame_BalanceBot();
    static bool HasSaveGame_BalanceBot();
    static void DeleteSaveGame_BalanceBot();
    static int GetSavedCityNumber_BalanceBot();

    // For developers: deletes everything, here and at the back end, and ends the program.
    static Task<> Debug_ClearAllDataAsync();
    // Everything is being deleted: from now on nothing is saved or taken over.
    inline static bool wipingData = false;

    inline static int number = 0; // of the live model: another one when another save is played

    void InitEssentials() override;
    void InitFinal() override;

    bool IsInFirstCity() const override { return SaveData().CityData.CityIndex == 0; }
    int Number() const override { return number; }
    void SwitchTo(const SignedInPlayer& signedIn) override;
    bool IsSaved() const override;
    Task<std::string> ReceiveCopies(OrderedMap<std::string, std::string> copies) override;
    void KeepInFile() override;
    Task<bool> HasAllOf(std::string copy) override;
    Task<> SaveForOtherDevices() override;

private:
    static void WriteDueSave();
    static Task<> FinishSaving(); // done when all that was asked for is here and at the back end
    static Task<> Write(SaveType where);

    // Saves of this device that couldn't be read when the game wanted them are copies, too, as soon as they can be.
    static void TakeInFoundSaves();

    inline static bool canSaveToDisk = true;
};
