#pragma once

#include "engine/draw/asset_reader.h"
#include "game/backend/dunmarrow_async_service_base.h"

// What the game will soon need. Each is a class without settings, which the service finds by its name.
class IRemoteAssetDownloadRule
{
public:
    virtual ~IRemoteAssetDownloadRule() = default;
    virtual std::string LoadingMessage() const = 0;
    virtual std::vector<std::string> GetRequiredAssetResourceLocations() = 0; // templates and pictures
};

// Reads the art of the next places ahead while the player is in a city, one part a frame, so that he needn't wait for
// their first picture. All art is on the disk. Where nobody looks, nothing is read.
class RemoteAssetDownloadService : public DunmarrowAsyncServiceBase
{
public:
    static void Describe(Class<RemoteAssetDownloadService>& c);

    Task<> InitEssentials() override;
    Task<> InitFinal() override;
    std::string EssentialsLoadingMessage() const override;
    std::string FinalLoadingMessage() const override { return "Final: " + EssentialsLoadingMessage(); }

    const std::string& CurrentDownloadAddress() const { return currentDownloadAddress; } // "None" when it is idle
    float CurrentDownloadProgress() const;

private:
    Task<> CheckRules(std::vector<std::string> rules);
    Task<> Download(std::string address);

    std::vector<std::string> essentialRules; // the start waits for them
    std::vector<std::string> runtimeRules;   // anew in each city
    std::string currentRule;                 // its message
    std::string currentDownloadAddress = "None";
    std::vector<std::unique_ptr<AssetReader>> readers; // of this city, the current one last
    Task<> runtimeCheck;
};
