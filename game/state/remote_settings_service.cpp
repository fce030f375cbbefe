/*
 * Puts files from the resources server that suit this build and the player's group in the place of
 * the shipped tables and settings. InitEssentials starts a refresh, and each fetched remote config
 * starts another: it chooses files, asks Try whether they may be used, downloads those not yet in
 * force and hands them to Take, then tells readers in one event what has changed. The record of
 * files in force is static and outlives the service object, so InitEssentials undoes it first. A
 * mark in Preferences, written by Try and deleted by OnCityReached, tells the next start whether
 * this one got through.
 */
#include "game/state/remote_settings_service.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/outside/patience.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/remote_config_service.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/start/game_settings.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/state/csv_loader.h"
#include "game/state/file_judge.h"

#include <algorithm>
#include <functional>
#include <set>

DESCRIBE(ProductionBuildVersionSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(productionBuildVersions);
}

bool ProductionBuildVersionSettings::IsBuildVersionProduction(std::string_view version)
{
    const auto settings = SettingsAssets::Get<ProductionBuildVersionSettings>();
    return std::ranges::count(settings->productionBuildVersions, version) > 0;
}

DESCRIBE(RemoteSettingsService)
{
    c.Extends<DunmarrowAsyncServiceBase, ILoadingScreenService>();
    c.Namespace("Dunmarrow.Server");
    c.Precedes<IService>(); // whatever they read is up to date
}

// The search minds case and the names are kept in lower case, so the word must be in lower case
// too: "Perk" isn't found in "perks.csv".
bool RemoteTablesEvent::Name(std::string_view word) const
{
    return std::ranges::any_of(names, [&](const std::string& name) { return name.find(word) != name.npos; });
}

// What is chosen

static constexpr std::string_view variants = "AB Tests";

static bool Has(const FileLocation& file, std::string_view part)
{
    return file.location.find(part) != std::string::npos;
}

static bool IsForThisGame(const FileLocation& file)
{
    return Has(file, "/Production/") && Has(file, CurrentBundleVersion::Version);
}

// The names of those of which groups of players have their own.
static std::set<std::string> NamesOfVariants(const std::vector<FileLocation>& listed)
{
    // Variants for other versions don't count, or a plain file would be withheld because of a
    // variant that this version can't use.
    std::set<std::string> names;
    for (const FileLocation& file : listed)
        if (IsForThisGame(file) && Has(file, variants))
            names.insert(file.FileName());
    return names;
}

// With Perks.csv listed both plain and under "AB Tests/A/", group A gets the variant, group B gets
// neither, and a player in no group gets the plain one.
std::vector<FileLocation> RemoteSettingsService::ChooseFiles(const std::vector<FileLocation>& listed,
                                                             const std::string& group)
{
    const std::set<std::string> withVariants = NamesOfVariants(listed);
    std::vector<FileLocation> chosen;
    std::set<std::string> names; // the first of a name counts
    for (const FileLocation& file : listed)
    {
        // The slash after the group keeps group "A" from matching the folder of a group "A2".
        const bool isForGroup = Has(file, variants) ? !group.empty() && Has(file, Format("{0}/{1}/", variants, group))
                                                    : group.empty() || !withVariants.contains(file.FileName());
        // The name goes into the set last: noted before the other two tests, a file meant for
        // others would block the right one of the same name.
        if (IsForThisGame(file) && isForGroup && names.insert(file.FileName()).second)
            chosen.push_back(file);
    }
    return chosen;
}

// Columns of a table

static std::string CellOf(std::string_view line, size_t column)
{
    const std::vector<std::string_view> cells = Split(line, ',');
    // A row shorter than the header gives an empty text for a cell it lacks, which ends that
    // column in GetCategorisedstationData.
    std::string cell(column < cells.size() ? cells[column] : "");
    std::erase(cell, '\r');
    return cell;
}

// Columns are read down one by one, so they can differ in length, and the index of a value needn't
// tell its row. From the lines "a,b", "1,2", ",3" and "4,5" come a = 1 and b = 2, 3, 5.
RemoteSettingsService::Columns RemoteSettingsService::GetCategorisedstationData(const std::vector<std::string>& lines)
{
    // A line of exactly one space isn't blank: it is read like the others, where an empty one ends
    // the column.
    auto isBlank = [](const std::string& line) { return line != " " && Trim(line).empty(); };
    Columns columns;
    const size_t count = lines.empty() ? 0 : Split(std::string_view(lines.front()), ',').size();
    for (size_t column = 0; column < count; ++column)
    {
        const std::string name = CellOf(lines.front(), column);
        // A nameless first column is kept under the empty name without values, since the loop
        // below doesn't run for it.
        if (name.empty() && column > 0)
            continue;
        std::vector<std::string> values;
        for (size_t i = 1; i < lines.size() && !name.empty() && !isBlank(lines[i]); ++i)
        {
            std::string value = CellOf(lines[i], column);
            if (value.empty())
                break;
            values.push_back(std::move(value));
        }
        columns.try_emplace(name, std::move(values)); // the first of a name stays
    }
    return columns;
}

// What is taken

static std::map<std::string, FileLocation> filesInForce; // by name, those that were refused, too
static std::set<std::string> filesOfGroups;              // the names of those that depend on the player's group
static std::string player;                               // whose files these are

// None unless the class has exactly this name, is concrete and extends RemoteSettingsAsset, so
// settings of other kinds can't be reached from the server.
static Ref<RemoteSettingsAsset> FindSettings(const std::string& name)
{
    const ClassInfo* type = ClassRegistry::Find(name);
    const bool isOurs = type && type->Name() == name && type->Is<RemoteSettingsAsset>() && !type->IsAbstract();
    return isOurs ? SettingsAssets::Get(*type).As<RemoteSettingsAsset>() : nullptr;
}

static void ReturnToShipped(const std::string& fileName)
{
    const std::string name = fileName.substr(0, fileName.rfind('.'));
    if (fileName.ends_with(".csv"))
        CSVLoader::DropRemoteCSV(name);
    else if (const Ref<RemoteSettingsAsset> settings = FindSettings(name))
        settings->ReturnToShipped();
}

// Judges the text first, then goes back to the shipped data even if there are faults. So a refused
// file also ends the older remote one that it was to replace.
static bool Take(const std::string& fileName, const std::string& text)
{
    const std::string name = fileName.substr(0, fileName.rfind('.'));
    const Ref<RemoteSettingsAsset> settings = fileName.ends_with(".json") ? FindSettings(name) : nullptr;
    const bool isTable = fileName.ends_with(".csv");
    std::vector<std::string> faults;
    if (isTable)
        faults = FileJudge::JudgeTable(name, text);
    else if (settings)
        faults = FileJudge::JudgeSettings(settings->GetClass(), text);
    else if (Content::Exists("settings/" + fileName))
        faults = {"it can't be changed from outside"};
    else
        faults = {"the game has nothing of this name"};
    ReturnToShipped(fileName); // nothing of an older one stays
    if (!faults.empty())
    {
        Log::Error(Format("[RemoteSettingsService] {0} isn't taken: {1}", fileName, faults.front()));
        return false;
    }
    if (isTable)
        CSVLoader::AssignRemoteCSVs(name, text);
    else
        settings->ConstructDataFromJSON(text);
    Log::Info(Format("[RemoteSettingsService] {0} takes the place of the shipped one", fileName));
    return true;
}

static void DropFiles(const std::function<bool(const FileLocation&)>& isDropped, RemoteTablesEvent& changes)
{
    // The loop walks a copy, because erasing the current entry of the map itself would invalidate
    // the iterator.
    for (const auto& [fileName, file] : std::map(filesInForce))
        if (isDropped(file))
        {
            ReturnToShipped(fileName);
            filesInForce.erase(fileName);
            changes.names.push_back(ToLower(fileName));
        }
}

// Whoever has read one of them hears of it.
static void Tell(const RemoteTablesEvent& changes, const AnyValue& sender)
{
    if (!changes.names.empty())
        EventManager::FireGuarded(changes, sender);
}

// The trial

static constexpr const char* filesOnTrial = "LIVE_FILES_ON_TRIAL"; // until their first start has reached the city
static constexpr const char* filesAtRest = "LIVE_FILES_AT_REST";
static constexpr const char* startsToRest = "LIVE_FILES_STARTS_TO_REST";

void RemoteSettingsService::PutFailedFilesToRest()
{
    // A mark that is still here was written by an earlier start that didn't get to OnCityReached.
    // It is moved, not copied, or the next start would count the same failure again.
    if (Preferences::HasKey(filesOnTrial))
    {
        Preferences::SetText(filesAtRest, Preferences::GetText(filesOnTrial));
        Preferences::SetInt(startsToRest, 2);
        Preferences::DeleteKey(filesOnTrial);
    }
    failedFiles = Preferences::GetText(filesAtRest);
}

void RemoteSettingsService::OnCityReached()
{
    Preferences::DeleteKey(filesOnTrial);
    // Just the first arrival in a run counts as a start. The flag is set even if nothing rests, as
    // Try reads it too.
    if (std::exchange(hasReachedCity, true) || failedFiles.empty())
        return;
    // The count goes from 2 to 1 at the first start that gets here and to 0 at the second, which
    // deletes the mark. failedFiles keeps its value for that run, so the files can be tried from
    // the next start on.
    const int left = Preferences::GetInt(startsToRest) - 1;
    Preferences::SetInt(startsToRest, left);
    if (left <= 0)
        Preferences::DeleteKey(filesAtRest);
}

// False when an earlier start came to grief with exactly these.
bool RemoteSettingsService::Try(const std::vector<FileLocation>& files)
{
    // The mark covers the whole choice, with paths and times of change: if one file is changed,
    // added or removed, the set counts as a new one and needn't rest.
    const std::string versions =
        Join(files, "\n", [](const FileLocation& file) { return file.location + file.lastModified; });
    const std::string mark = ToText(std::hash<std::string>()(versions));
    if (mark == failedFiles)
    {
        Log::Error(
            "[RemoteSettingsService] A start with these files didn't reach the city: they rest until two others have");
        return false;
    }
    // A mark written after the city was reached would stay until the next OnCityChanged, and a
    // player who quits before that would seem to have failed.
    if (!hasReachedCity) // else a slow server took until now
    {
        Preferences::SetText(filesOnTrial, mark);
        Preferences::FinishWriting(); // they may end the program at once
    }
    return true;
}

// The refresh

Task<> RemoteSettingsService::InitEssentials()
{
    co_await DunmarrowAsyncServiceBase::InitEssentials();
    for (const auto& [fileName, file] : std::exchange(filesInForce, {}))
        ReturnToShipped(fileName);
    player.clear();
    // This must come before the refresh: Try compares with failedFiles and writes a new mark,
    // which would be taken here for the failure of an earlier start.
    PutFailedFilesToRest();
    EventManager::Listen<UserLoggedInEvent>({this, &RemoteSettingsService::OnUserLoggedIn});
    EventManager::Listen<RemoteConfigFetchedEvent>({this, [this] { refresh = RefreshServerValues(); }});
    EventManager::Listen("OnCityChanged", {this, [this] { OnCityReached(); }});
    refresh = RefreshServerValues();
    const bool isInTime = co_await AnswersInTime("The resources server", refresh);
    if (!isInTime)
        refresh = {};
    else
        ahead = ResourcesAPI::DownloadItems(*SettingsAssets::Get<ResourcesFilter>(), EReleaseEnvironment::Production);
}

// Which group somebody else is in isn't known yet: until then he has nothing that depends on it.
void RemoteSettingsService::OnUserLoggedIn()
{
    const std::string last = std::exchange(player, ServerService::User().UserData.UserMasterId);
    // The first login since InitEssentials and another login of the same player drop nothing.
    if (last.empty() || last == player)
        return;
    RemoteTablesEvent changes;
    // Files are matched by name, so a plain one goes too if some group has a variant of it. A
    // later refresh that chooses it downloads it again.
    DropFiles([](const FileLocation& file) { return filesOfGroups.contains(file.FileName()); }, changes);
    Tell(changes, this);
}

// None for each that fails.
static Task<std::vector<std::optional<std::string>>> Download(std::vector<FileLocation> files)
{
    // The downloads are all asked for before the first is awaited. The texts keep the order of the
    // files, because RefreshServerValues pairs the two by index.
    std::vector<Task<std::optional<std::string>>> downloads;
    for (const FileLocation& file : files)
        downloads.push_back(ResourcesAPI::GetItem(file));
    std::vector<std::optional<std::string>> texts;
    for (Task<std::optional<std::string>>& download : downloads)
    {
        std::optional<std::string> text = co_await download;
        texts.push_back(std::move(text));
    }
    co_return texts;
}

Task<> RemoteSettingsService::RefreshServerValues()
{
    const Task<std::optional<std::vector<FileLocation>>> list = ResourcesAPI::GetItemList();
    const std::optional<std::vector<FileLocation>> listed = co_await list;
    // Without a list, what is in force stays; going on with an empty one would drop it all.
    if (!listed)
        co_return;
    std::vector<FileLocation> files = ChooseFiles(*listed, RemoteConfigService::SplitTestName());
    filesOfGroups = NamesOfVariants(*listed);
    // Gathered before the list is cut down below, or files that are in force and still chosen
    // would be dropped.
    std::set<std::string> names;
    for (const FileLocation& file : files)
        names.insert(file.FileName());
    auto isInForce = [](const FileLocation& file)
    {
        auto known = filesInForce.find(file.FileName());
        return known != filesInForce.end() && known->second == file;
    };
    // Try is asked only if something is new, so a refresh without changes starts no trial. If it
    // refuses, nothing is downloaded, but files that are no longer chosen are still dropped.
    if (std::ranges::all_of(files, isInForce) || !Try(files))
        files.clear();
    std::erase_if(files, isInForce);
    const Task<std::vector<std::optional<std::string>>> download = Download(files);
    const std::vector<std::optional<std::string>> texts = co_await download;

    // All in one frame: nobody plays with half of them.
    RemoteTablesEvent changes;
    // From here to Tell there must be no co_await, or other code could run between two files.
    DropFiles([&](const FileLocation& file) { return !names.contains(file.FileName()); }, changes);
    for (size_t i = 0; i < files.size(); ++i)
    {
        // An older file of this name stays in force, and since the new one isn't noted, the next
        // refresh that chooses it asks for it again.
        if (!texts[i])
            continue;
        // Noted even if Take refuses it, so that the same file isn't downloaded at each refresh. A
        // refused file still counts as a change if it replaces another, as that one has just given
        // way to the shipped data.
        const bool isNew = filesInForce.insert_or_assign(files[i].FileName(), files[i]).second;
        if (Take(files[i].FileName(), *texts[i]) || !isNew)
            changes.names.push_back(ToLower(files[i].FileName()));
    }
    Tell(changes, this);
}
