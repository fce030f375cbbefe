#include "game/state/remote_settings_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/outside/patience.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/remote_config_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/current_bundle_version.h"
#include "game/records/global_state.h"
#include "game/state/csv_loader.h"
#include "game/state/file_judge.h"

#include <algorithm>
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

bool RemoteTablesEvent::Name(std::string_view word) const
{
    return std::ranges::any_of(names, [&](const std::string& name) { return name.find(word) != name.npos; });
}

// What is chosen

std::vector<FileLocation> RemoteSettingsService::ChooseFiles(const std::vector<FileLocation>& listed,
                                                             const std::string& group)
{
    static constexpr std::string_view variants = "AB Tests";
    auto has = [](const FileLocation& file, std::string_view part)
    { return file.location.find(part) != std::string::npos; };
    auto isForThisGame = [&](const FileLocation& file)
    { return has(file, "/Production/") && has(file, CurrentBundleVersion::Version); };
    auto hasVariant = [&](const FileLocation& base)
    {
        return std::ranges::any_of(
            listed, [&](const FileLocation& file)
            { return isForThisGame(file) && has(file, variants) && file.FileName() == base.FileName(); });
    };
    std::vector<FileLocation> chosen;
    std::set<std::string> names; // the first of a name counts
    for (const FileLocation& file : listed)
    {
        const bool isForGroup = has(file, variants) ? !group.empty() && has(file, Format("{0}/{1}/", variants, group))
                                                    : group.empty() || !hasVariant(file);
        if (isForThisGame(file) && isForGroup && names.insert(file.FileName()).second)
            chosen.push_back(file);
    }
    return chosen;
}

// Columns of a table

static std::string CellOf(std::string_view line, size_t column)
{
    const std::vector<std::string_view> cells = Split(line, ',');
    std::string cell(column < cells.size() ? cells[column] : "");
    std::erase(cell, '\r');
    return cell;
}

RemoteSettingsService::Columns RemoteSettingsService::GetCategorisedstationData(const std::vector<std::string>& lines)
{
    auto isBlank = [](const std::string& line) { return line != " " && Trim(line).empty(); };
    Columns columns;
    const size_t count = lines.empty() ? 0 : Split(std::string_view(lines.front()), ',').size();
    for (size_t column = 0; column < count; ++column)
    {
        const std::string name = CellOf(lines.front(), column);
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

static Ref<RemoteSettingsAsset> FindSettings(const std::string& name)
{
    const ClassInfo* type = ClassRegistry::Find(name);
    const bool isOurs = type && type->Name() == name && type->Is<RemoteSettingsAsset>() && !type->IsAbstract();
    return isOurs ? SettingsAssets::Get(*type).As<RemoteSettingsAsset>() : nullptr;
}

static bool Take(const std::string& fileName, const std::string& text)
{
    const std::string name = fileName.substr(0, fileName.rfind('.'));
    const Ref<RemoteSettingsAsset> settings = fileName.ends_with(".json") ? FindSettings(name) : nullptr;
    const bool isTable = fileName.ends_with(".csv");
    std::vector<std::string> faults = {"the game has nothing of this name"};
    if (isTable)
        faults = FileJudge::JudgeTable(name, text);
    else if (settings)
        faults = FileJudge::JudgeSettings(settings->GetClass(), text);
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

static void ReturnToShipped()
{
    for (const auto& [fileName, file] : std::exchange(filesInForce, {}))
    {
        const std::string name = fileName.substr(0, fileName.rfind('.'));
        if (fileName.ends_with(".csv"))
            CSVLoader::DropRemoteCSV(name);
        else if (const Ref<RemoteSettingsAsset> settings = FindSettings(name))
            settings->ReturnToShipped();
    }
}

// The refresh

static constexpr const char* filesOnTrial = "LIVE_FILES_ON_TRIAL";

Task<> RemoteSettingsService::InitEssentials()
{
    co_await DunmarrowAsyncServiceBase::InitEssentials();
    ReturnToShipped();
    failedFiles = Preferences::GetText(filesOnTrial);
    EventManager::Listen<RemoteConfigFetchedEvent>([this] { refresh = RefreshServerValues(); });
    EventManager::Listen("OnCityChanged",
                         [this](const AnyValue&)
                         {
                             if (Preferences::GetText(filesOnTrial) != failedFiles)
                                 Preferences::DeleteKey(filesOnTrial);
                         });
    refresh = RefreshServerValues();
    const bool isInTime = co_await AnswersInTime("The resources server", refresh);
    if (!isInTime)
        refresh = {};
}

// False when an earlier start came to grief with exactly these.
bool RemoteSettingsService::Try(const std::vector<FileLocation>& files)
{
    const std::string versions =
        Join(files, "\n", [](const FileLocation& file) { return file.location + file.lastModified; });
    const std::string mark = ToText(std::hash<std::string>()(versions));
    if (mark == failedFiles)
    {
        Log::Error(
            "[RemoteSettingsService] The last start with these files didn't reach the city: it goes without them");
        return false;
    }
    if (!CitySceneState::SceneActive) // else he has reached it: a slow server took until now
    {
        Preferences::SetText(filesOnTrial, mark);
        Preferences::Flush();
    }
    return true;
}

Task<> RemoteSettingsService::RefreshServerValues()
{
    const Task<std::optional<std::vector<FileLocation>>> list = ResourcesAPI::GetItemList();
    const std::optional<std::vector<FileLocation>> listed = co_await list;
    if (!listed)
        co_return;
    std::vector<FileLocation> files = ChooseFiles(*listed, RemoteConfigService::SplitTestName());
    auto isInForce = [](const FileLocation& file)
    {
        auto known = filesInForce.find(file.FileName());
        return known != filesInForce.end() && known->second == file;
    };
    if (std::ranges::all_of(files, isInForce) || !Try(files))
        co_return;
    std::erase_if(files, isInForce);
    std::vector<Task<std::optional<std::string>>> downloads;
    for (const FileLocation& file : files)
        downloads.push_back(ResourcesAPI::GetItem(file));
    RemoteTablesEvent event;
    for (size_t i = 0; i < files.size(); ++i)
    {
        Task<std::optional<std::string>>& download = downloads[i];
        const std::optional<std::string> text = co_await download;
        if (!text)
            continue;
        filesInForce[files[i].FileName()] = files[i];
        if (Take(files[i].FileName(), *text))
            event.names.push_back(ToLower(files[i].FileName()));
    }
    if (!event.names.empty())
        EventManager::FireGuarded(event, this);
}
