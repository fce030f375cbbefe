/*
 * Holds bad news for the player until he can read it. A failure of the disk lives in two flags in
 * memory, while messages about files are kept as JSON text in the profile. ExpectReader hands the
 * Doorman a test for waiting news together with ShowNext, which shows one message per call, the
 * disk's first. A file's message stays in the profile until the popup's callback removes it or the
 * list is rewritten after the file has gone.
 */
#include "game/state/save_messages.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "game/framework/services/service.h"
#include "game/state/data_manager.h"
#include "game/state/save_text.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// The disk

static bool diskFailureIsKnown = false; // to the player, or he is about to hear of it
static bool diskFailureIsUntold = false;

void SaveMessages::TellThatDiskFailed(const std::string& reason)
{
    Log::Warning("The game can't be saved on this device: " + reason);
    // Of several failures in a row only the first becomes news; the others find the flag set and
    // are just logged.
    if (!std::exchange(diskFailureIsKnown, true))
        diskFailureIsUntold = true;
}

void SaveMessages::NoteThatDiskWorks()
{
    // diskFailureIsUntold stays as it is: a failure he hasn't been told of yet is still shown,
    // even if a later save succeeded.
    diskFailureIsKnown = false;
}

// Files

struct FileMessage
{
    std::string title;
    std::string body;
    std::string path;

    static void Describe(Class<FileMessage>& c) { FIELDS(title, body, path); }
};

// Those about files that have gone meanwhile have nothing more to tell.
static std::vector<FileMessage> FileMessages()
{
    const Ref<DataProfile> profile = SaveText::Profile();
    const std::string kept = profile ? profile->ReadKeyedString(SaveText::messagesKey) : "";
    // An empty list is kept as an empty text, which must not reach the parser.
    if (kept.empty())
        return {};
    auto messages = FromJson<std::vector<FileMessage>>(Json::Parse(kept));
    std::erase_if(messages, [](const FileMessage& message) { return !Files::Exists(message.path); });
    return messages;
}

static void KeepFileMessages(const std::vector<FileMessage>& messages)
{
    SaveText::Profile()->WriteKey(SaveText::messagesKey, messages.empty() ? "" : ToJson(messages).Dump());
}

static void ForgetFileMessage(const std::string& path)
{
    // FileMessages leaves out those whose files have gone, so writing the list back clears them
    // from the profile, too.
    std::vector<FileMessage> messages = FileMessages();
    std::erase_if(messages, [&](const FileMessage& message) { return message.path == path; });
    KeepFileMessages(messages);
}

void SaveMessages::TellOfFile(const char* title, const char* body, const std::string& path)
{
    std::vector<FileMessage> messages = FileMessages();
    messages.push_back({title, body, path});
    KeepFileMessages(messages);
}

void SaveMessages::TellOfUnreadSave()
{
    try
    {
        if (const std::string path = DataManager::Instance()->PathSetAside(); !path.empty())
            TellOfFile("Save_Unread_Title", "Save_Unread_Body", path);
    }
    catch (const FileError&)
    {
        // nothing was set aside in a folder that can't be read
    }
}

// The reader

static void ShowNext()
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    if (std::exchange(diskFailureIsUntold, false))
    {
        panels.ShowInfoPopup("Save_Failed_Title", "Save_Failed_Body");
        return;
    }
    // front() needs a message in the list: isDue must have been true, and with no disk failure to
    // tell that means there is one.
    const FileMessage message = FileMessages().front();
    panels.ShowInfoPopup(message.title, {message.body, {message.path}},
                         [path = message.path](const std::string&) { ForgetFileMessage(path); });
}

void SaveMessages::Forget()
{
    diskFailureIsKnown = diskFailureIsUntold = false;
}

void SaveMessages::ExpectReader()
{
    Doorman::Expect(Visitor::Bookkeeper, {.isDue = [] { return diskFailureIsUntold || !FileMessages().empty(); },
                                          .show = &ShowNext,
                                          .comesToMansion = true});
}
