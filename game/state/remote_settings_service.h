#pragma once

#include "engine/core/ordered_map.h"
#include "game/backend/dunmarrow_async_service_base.h"
#include "game/backend/remote_settings_asset.h"
#include "game/backend/resources_api.h"

// Other tables have arrived: whoever keeps what he has read of them reads them anew.
struct RemoteTablesEvent
{
    std::vector<std::string> names; // of their files, in lower case

    bool Name(std::string_view word) const; // whether one of them has it in its name
};

// Which versions of the game players have.
class ProductionBuildVersionSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<ProductionBuildVersionSettings>& c);
    static bool IsBuildVersionProduction(std::string_view version);

    std::vector<std::string> productionBuildVersions;
};

// Puts tables and settings from the resources server in the place of the shipped ones: before any other service reads
// them, and again after each login, when the player's group is known. What is no good is left out, and the log says
// why (game/state/file_judge.h). If a start with such files doesn't reach the city, however it ended, they rest until
// two others have.
class RemoteSettingsService : public DunmarrowAsyncServiceBase, public ILoadingScreenService
{
public:
    static void Describe(Class<RemoteSettingsService>& c);

    Task<> InitEssentials() override;
    std::string EssentialsLoadingMessage() const override { return "Loading Settings..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
    std::string LoadingScreenMessage() const override { return EssentialsLoadingMessage(); }
    float PercentComplete() const override { return 0; }

    // Those that this version of the game takes for a group of players, or for whoever is in none. A group that has its
    // own variant of a file gets that; where only others have one, it gets none.
    static std::vector<FileLocation> ChooseFiles(const std::vector<FileLocation>& listed, const std::string& group);

    // The columns of a table by the names in its first line; each ends at its first empty cell or at a blank line.
    using Columns = OrderedMap<std::string, std::vector<std::string>>;
    static Columns GetCategorisedstationData(const std::vector<std::string>& lines);

private:
    Task<> RefreshServerValues();
    bool Try(const std::vector<FileLocation>& files);
    void PutFailedFilesToRest();
    void OnCityReached();
    void OnUserLoggedIn();

    std::string failedFiles; // of an earlier start
    bool hasReachedCity = false;
    Task<> refresh;
    Task<> ahead; // downloads what is needed later
};
