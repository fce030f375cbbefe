/*
 * Turns the text of a container into a live model, and an automated player's save into one that a
 * person can go on with. Parse decodes the container and notes a failed load or broken JSON in its
 * result; ModelOf throws that note as an exception, or else builds the model and migrates it. Read
 * runs both and hands the container to HashedDict in between, which TakeOverFromBalanceBot relies
 * on when it writes the new save.
 */
#include "game/state/save_text.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "game/framework/helpers/game_exception.h"
#include "game/records/boost.h"
#include "game/state/data_manager.h"
#include "game/state/hashed_dict.h"
#include "game/state/save_data_version_handler.h"

#include <limits>

namespace SaveText
{
Ref<DataProfile> Profile()
{
    DataManager* manager = DataManager::Instance();
    return manager ? manager->GetProfile() : nullptr;
}

static void MigrateOldSaveData(UserCoreData& saveData)
{
    for (const auto& weapon : saveData.weapons)
    {
        std::erase(weapon->name, ' ');
        weapon->name = ToLower(weapon->name);
    }
    SaveDataVersionHandler::LoadSaveData(saveData);
}

Parsed Parse(std::string_view text, std::string_view key)
{
    Parsed parsed;
    parsed.container = HashedDict::Decode(text, LoadResult::Modified | LoadResult::Error);
    if (parsed.container.result != LoadResult::Loaded)
    {
        parsed.error = Format("Local data load resulted in [{0}] state!", parsed.container.result);
        return parsed;
    }
    try
    {
        parsed.model = Json::Parse(parsed.container.values[key].AsText());
        parsed.container.values.Remove(key); // each save brings its own
    }
    catch (const JsonError& error)
    {
        parsed.error = error.what();
    }
    return parsed;
}

UserCoreData ModelOf(const Parsed& parsed, bool isOfThisDevice)
{
    if (!parsed.error.empty())
        throw GameException(parsed.error);
    UserCoreData saveData = UserCoreData::FromSave(parsed.model);
    MigrateOldSaveData(saveData);
    if (isOfThisDevice && !parsed.model.Find("VI"))
        saveData.NoteVisit(UserCoreData::NewVisit(), 1);
    return saveData;
}

UserCoreData Read(std::string_view text, std::string_view key)
{
    // Parse needs HashedDict prepared. Adopt comes before ModelOf, so the container's values are
    // taken over even when ModelOf throws; moving the container out leaves the error and the model
    // in parsed untouched.
    HashedDict::Prepare();
    Parsed parsed = Parse(text, key);
    HashedDict::Adopt(std::move(parsed.container));
    return ModelOf(parsed, true);
}

// In a save, whole numbers beyond 32 bits are ticks.
static void MoveTicks(Json& value, TimeSpan by)
{
    // The limit itself still counts as an ordinary number: 4294967295 stays, 4294967296 is moved.
    // Negative numbers stay, too.
    if (value.IsInteger() && value.AsInt() > std::numeric_limits<std::uint32_t>::max())
        value = value.AsInt() + by.ticks;
    else if (value.IsArray())
        for (Json& element : value.Elements())
            MoveTicks(element, by);
    else if (value.IsObject())
        for (auto& [_, member] : value.All())
            MoveTicks(member, by);
}

// His clock was his own: whatever has happened, or will, keeps its distance from now. Lengths stay as they are.
static UserCoreData AsSavedNow(const UserCoreData& played)
{
    // If he stopped at tick 10000000000 and now is 16000000000, dates move by 6000000000: one at
    // 9000000000 becomes 15000000000 and is still 1000000000 before now.
    const DateTime now{Time::DeviceUtc()};
    Json model = ToJson(played);
    MoveTicks(model, now - DateTime{played.AppCloseTime_Ticks});
    UserCoreData moved = UserCoreData::FromSave(model);
    // Set outright, because MoveTicks would leave a closing time of 0 where it is.
    moved.AppCloseTime_Ticks = now.ticks;
    moved.CityData.CityLeaveTime_Ticks = now.ticks;
    // Long play times exceed 32 bits as well and were moved like dates, so the lengths are copied
    // back from the original, here and for the boosts below.
    moved.TotalPlayTimeTicks = played.TotalPlayTimeTicks;
    moved.LastSavePlayTimeTicks = played.LastSavePlayTimeTicks;
    for (size_t i = 0; i < moved.boosts.size(); ++i)
        if (moved.boosts[i]->time)
            moved.boosts[i]->time->duration = played.boosts[i]->time->duration;
    return moved;
}

void TakeOverFromBalanceBot()
{
    Ref<DataProfile> profile = Profile();
    if (!profile || !profile->ContainsKey(balanceBotKey) || !profile->ReadKeyedString(saveDataKey).empty())
        return;
    try
    {
        // Read has made the bot's container the current one, without the bot's own model. Adding
        // the moved model under coreDataKey therefore gives a complete save, with the container's
        // other values.
        const UserCoreData played = Read(profile->ReadKeyedString(balanceBotKey), balanceBotKey);
        HashedDict::SetString(coreDataKey, AsSavedNow(played).ToSaveText());
        profile->WriteKey(saveDataKey, HashedDict::GetState());
        profile->SaveProfile();
    }
    catch (const Error& error)
    {
        Log::Warning(Format("The automated player's game can't be played: {0}", error.what()));
    }
}
} // namespace SaveText
