#pragma once

#include "game/framework/services/service_kinds.h"

#include <vector>

// A service without whose templates the game can't begin.
class IPreDownloadRemoteAssets
{
public:
    virtual ~IPreDownloadRemoteAssets() = default;
    virtual Task<std::vector<std::string>> GetPreDownloadAssetAddresses() = 0;
};

// Reads the art that services need before the start goes on, and tries again until it has all. A game that wants this
// extends it with a popup for when something fails; Dunmarrow reads ahead while the player plays, and has none.
class RemoteAssetService : public Object, public IServiceAsync, public ILoadingScreenService
{
public:
    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override;
    std::string FinalLoadingMessage() const override { return "Finalising Content Download..."; }
    std::string LoadingScreenMessage() const override { return EssentialsLoadingMessage(); }
    float PercentComplete() const override { return percentComplete; }

    std::int64_t DownloadSize() const { return downloadSize; } // bytes
    std::int64_t AmountDownloaded() const { return amountDownloaded; }
    static std::string BytesToString(std::int64_t bytes); // "1.5 kb"

protected:
    virtual Task<> ShowDownloadFailedPopup() = 0;

private:
    Task<bool> Download();

    std::int64_t downloadSize = 0;
    std::int64_t amountDownloaded = 0;
    float percentComplete = 0;
};
