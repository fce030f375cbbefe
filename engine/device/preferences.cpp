/*
 * Keeps the preferences in memory as one JSON object, read from disk at the first use, with a
 * second, smaller file for the keys given to KeepTwice. Getters and setters go through Values,
 * which does that first read and fills gaps from the second file. Changes only mark a file as
 * changed; Flush then hands its whole text to a background job.
 */
#include "engine/device/preferences.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/safe_path.h"
#include "engine/core/text.h"
#include "engine/device/files.h"
#include "engine/loop/background.h"

#include <atomic>
#include <memory>
#include <optional>
#include <utility>

namespace Preferences
{
struct File
{
    const char* name;
    Json values = Json::NewObject();
    bool changed = false;
    // Shared with the write job, which may finish later and on another thread.
    std::shared_ptr<std::atomic<bool>> hasFailed = std::make_shared<std::atomic<bool>>(false); // to be written

    std::string Path() const { return SafePath(Files::DataFolder(), name); }
    void Read();
    void Set(std::string_view key, const Json& value);
    void Remove(std::string_view key);
    void Write();
};

static File all{"preferences.json"};
static File keptTwice{"Secrets/account.json"};
static bool areRead = false; // they are at their first use

void File::Read()
{
    values = Json::NewObject();
    changed = false;
    try
    {
        std::optional<std::string> text = Files::Read(Path());
        if (!text)
            return;
        try
        {
            values = Json::Parse(*text, Path());
            if (values.IsObject())
                return;
            Log::Error(Format("{0}: expected an object, found {1}", Path(), values.KindName()));
        }
        catch (const JsonError& error)
        {
            Log::Error(error.what());
        }
        // Reached by broken text and by valid JSON that is no object, such as a list. SetAside may
        // throw, so the values are emptied before it.
        values = Json::NewObject();
        Log::Error("The damaged file is kept as " + Files::SetAside(Path()));
    }
    catch (const FileError& error)
    {
        Log::Error(error.what());
    }
}

void File::Set(std::string_view key, const Json& value)
{
    values.Set(key, value);
    changed = true;
}

void File::Remove(std::string_view key)
{
    changed |= values.Find(key) != nullptr;
    values.Remove(key);
}

void File::Write()
{
    // A failed write counts as a change, so the text is written again even if no value is new.
    changed |= hasFailed->exchange(false);
    if (!std::exchange(changed, false))
        return;
    // Path and text are taken now, because the values may change before the job runs.
    auto write = [path = Path(), text = values.DumpPretty(), hasFailed = hasFailed]
    {
        try
        {
            Files::Write(path, text);
        }
        catch (const FileError&)
        {
            *hasFailed = true;
            throw; // into the log
        }
    };
    Background::Add(std::move(write));
}

static const Json& Values()
{
    if (!std::exchange(areRead, true))
    {
        all.Read();
        keptTwice.Read();
        // Only keys that the main file lacks come over. Set marks it as changed, so the next flush
        // puts them back on disk.
        for (const auto& [key, value] : keptTwice.values.All())
            if (!all.values.Find(key))
                all.Set(key, value);
    }
    return all.values;
}

static void Set(std::string_view key, const Json& value)
{
    Values();
    all.Set(key, value);
}

int GetInt(std::string_view key, int otherwise)
{
    const Json& value = Values()[key];
    return value.IsInteger() ? int(value.AsInt(otherwise)) : otherwise;
}

float GetFloat(std::string_view key, float otherwise)
{
    const Json& value = Values()[key];
    return value.IsNumber() && !value.IsInteger() ? float(value.AsDouble()) : otherwise;
}

std::string GetText(std::string_view key, std::string_view otherwise)
{
    const Json& value = Values()[key];
    return value.IsText() ? value.AsText() : std::string(otherwise);
}

void SetInt(std::string_view key, int value)
{
    Set(key, value);
}
void SetFloat(std::string_view key, float value)
{
    Set(key, value);
}
void SetText(std::string_view key, std::string_view value)
{
    Set(key, value);
}

bool HasKey(std::string_view key)
{
    return Values().Find(key);
}

void DeleteKey(std::string_view key)
{
    // The files are read first and both lose the key; otherwise a later read would bring it back.
    Values();
    all.Remove(key);
    keptTwice.Remove(key);
}

void KeepTwice(std::string_view key)
{
    const Json& value = Values()[key];
    if (keptTwice.values[key] == value)
        return;
    keptTwice.Set(key, value);
    Flush();
}

void Flush()
{
    keptTwice.Write();
    all.Write();
    if (!Time::FollowsSystemClock()) // on a test's own clock no frame passes meanwhile
        Background::Finish();
}

bool FinishWriting()
{
    Flush();
    // The failure flags tell the outcome only after the jobs have ended.
    Background::Finish();
    Background::LogErrors();
    return !*all.hasFailed && !*keptTwice.hasFailed;
}

void Reload()
{
    // A job that is still running could otherwise set hasFailed after it was cleared here.
    Background::Finish();
    areRead = all.changed = keptTwice.changed = *all.hasFailed = *keptTwice.hasFailed = false;
}
} // namespace Preferences
