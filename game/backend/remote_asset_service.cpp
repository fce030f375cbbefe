/*
 * Reads what the services ask for before the start goes on. InitEssentials repeats Download until
 * it succeeds and awaits the popup between two tries. Each try begins from nothing: it collects
 * the addresses, adds up their sizes and reads one after another, with a frame after each part, so
 * that the loading screen can show the amounts.
 */
#include "game/backend/remote_asset_service.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/draw/asset_reader.h"
#include "engine/loop/waits.h"
#include "game/framework/services/service.h"

#include <cmath>
#include <numeric>

std::string RemoteAssetService::BytesToString(std::int64_t bytes)
{
    static constexpr const char* suffixes[] = {"bytes", "kb", "mb", "gb"};
    double value = double(bytes);
    int unit = 0;
    // Rounding lets the unit change early: 600 bytes are 0.59 kb, which rounds to 1, so they
    // become "0.6 kb". 1536 bytes become "1.5 kb". Beyond gb there is no unit, so the number just
    // grows.
    while (std::nearbyint(value / 1024) >= 1 && unit < 3)
    {
        value /= 1024;
        ++unit;
    }
    return Format("{0} {1}", ToText(value, "N1"), suffixes[unit]);
}

std::string RemoteAssetService::EssentialsLoadingMessage() const
{
    // Zero means that the sizes aren't known yet, or that there is nothing to read.
    const std::string progress =
        downloadSize == 0 ? "..." : Format(" {0} / {1}", BytesToString(amountDownloaded), BytesToString(downloadSize));
    return "Downloading Content" + progress + "...";
}

Task<> RemoteAssetService::InitEssentials()
{
    while (true)
    {
        const bool isDone = co_await Download();
        if (isDone)
            break;
        co_await ShowDownloadFailedPopup();
    }
    // Without addresses the loop in Download never sets it.
    percentComplete = 1;
}

Task<bool> RemoteAssetService::Download()
{
    downloadSize = amountDownloaded = 0;
    percentComplete = 0;
    try
    {
        std::vector<std::string> addresses;
        for (IPreDownloadRemoteAssets* service : Service::GetAll<IPreDownloadRemoteAssets>())
        {
            const std::vector<std::string> wanted = co_await service->GetPreDownloadAssetAddresses();
            addresses.insert(addresses.end(), wanted.begin(), wanted.end());
        }
        // All sizes are asked for before the first read, so the total doesn't change while the
        // amount grows.
        std::vector<std::int64_t> sizes;
        for (const std::string& address : addresses)
            sizes.push_back(AssetReader::SizeOf(address));
        downloadSize = std::accumulate(sizes.begin(), sizes.end(), std::int64_t(0));
        for (size_t i = 0; i < addresses.size(); ++i)
        {
            AssetReader reader(addresses[i]);
            while (reader.ReadNext())
            {
                // Counts addresses, not bytes: half of the second of four gives (1 + 0.5) / 4 =
                // 0.375.
                percentComplete = (float(i) + reader.PercentComplete()) / float(addresses.size());
                co_await NextFrame();
            }
            // Grows by whole files, so the text moves in larger steps than the percentage.
            amountDownloaded += sizes[i];
        }
        co_return true;
    }
    catch (const Error& error)
    {
        Log::Error(Format("The remote download failed: {0}", error.what()));
    }
    co_return false;
}
