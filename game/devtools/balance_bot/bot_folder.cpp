/*
 * Keeps the automated player apart from a person's saves by means of a marker file. Take() refuses
 * a person's folder before it looks for the mark, then accepts a marked folder and marks a new or
 * empty one. After Leave() the same folder is refused as long as anything else lies in it.
 */
#include "game/devtools/balance_bot/bot_folder.h"

#include "engine/core/text.h"
#include "engine/device/files.h"

#include <filesystem>

namespace fs = std::filesystem;

static std::string MarkIn(const std::string& folder)
{
    return folder + "/automated-player.txt";
}

// Also one that doesn't exist yet, with or without a slash behind it.
static bool IsSameFolder(const fs::path& a, const fs::path& b)
{
    // The added name evens out the slash: "saves" and "saves/" both become "saves/file".
    return fs::weakly_canonical(a / "file") == fs::weakly_canonical(b / "file");
}

bool BotFolder::IsPlayers(const std::string& folder)
{
    return folder.empty() || IsSameFolder(folder, Files::DesktopDataFolder("dunmarrow"));
}

void BotFolder::Take(const std::string& folder)
{
    if (IsPlayers(folder))
        throw NotHisError("The automated player needs a folder of his own: --data FOLDER");
    if (Files::Exists(MarkIn(folder)))
        return;
    if (fs::exists(folder) && (!fs::is_directory(folder) || !fs::is_empty(folder)))
        throw NotHisError(
            Format("The automated player leaves '{0}' alone: it isn't empty, and he hasn't played there", folder));
    Files::Write(MarkIn(folder), "The automated player's folder: what lies here is his.\n");
}

void BotFolder::Leave(const std::string& folder)
{
    if (Files::Exists(MarkIn(folder)))
        Files::Delete(MarkIn(folder));
}
