#pragma once

#include "game/state/user_core_data.h"

// Brings a model that an older version of the app saved up to date.
class SaveDataVersionHandler
{
public:
    // Runs what has changed since, oldest first, and stamps the current version. One of a newer version, or of none, is
    // a GameException, and stays as it is.
    static void LoadSaveData(UserCoreData& saveData);

    static bool IsVersionCompatible(std::string_view savedVersion, std::string_view currentVersion); // it is older

    // The levels of weapons were once counted to a number that depends on their rarity. Set by whoever has the weapons;
    // one that is not known there keeps its level.
    static inline std::function<std::optional<Rarity>(const std::string& weaponName)> rarityOfWeapon;

    // In BoolSaveData: the player is to be paid for what 1.4.0 took from him, once he has read the news.
    static constexpr const char* compensationDue = "Compensation_1_4_0";
};
