#pragma once

#include "game/state/hashed_dict.h"
#include "game/state/user_core_data.h"

class DataProfile;

// Saves as texts: the container that holds a model, and where the device keeps such containers.
namespace SaveText
{
// Keys of the container
inline constexpr std::string_view coreDataKey = "CoreData";
inline constexpr std::string_view balanceBotKey = "SaveData_BalanceBot";

// Keys of the profile
inline constexpr std::string_view saveDataKey = "SaveData";
inline constexpr std::string_view ownerKey = "SaveOwner";               // the player whose save it is
inline constexpr std::string_view deviceEmailKey = "DeviceEmail";       // of the account that the device has by itself
inline constexpr std::string_view keptAsideKey = "KeptAside";           // it lost against another save
inline constexpr std::string_view messagesKey = "Messages";             // that the player hasn't read yet
inline constexpr std::string_view unreadableKey = "UnreadableSaveData"; // what was there when a new game had to begin

// None, with an error in the log, when the settings of the storage can't be read.
Ref<DataProfile> Profile();

// The same in two steps: the first one, which takes long, may run on any thread once HashedDict is prepared.
struct Parsed
{
    HashedDict::Decoded container;
    Json model;
    std::string error;
};
Parsed Parse(std::string_view text, std::string_view key = coreDataKey);
// Old versions didn't note who played when. Whatever was done in a save of theirs that lies on this device counts as
// one visit, which no other save knows.
UserCoreData ModelOf(const Parsed& parsed, bool isOfThisDevice = false);

// A person goes on where the automated player was, if he has no game of his own yet: as if it had been saved just now.
void TakeOverFromBalanceBot();

// The model in a container's text, brought up to date. The container keeps the values of this text. Throws when it
// can't be read: it is damaged, forged, or of a newer version.
UserCoreData Read(std::string_view text, std::string_view key = coreDataKey);
} // namespace SaveText
