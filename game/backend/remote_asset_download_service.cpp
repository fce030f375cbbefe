/*
 * Reads art ahead by rules that the settings name: each name becomes an object, which gives a
 * message and addresses, and these are read one after another. The start waits for the essential
 * rules in InitFinal, while each OnCityChanged starts the runtime rules in a task that only the
 * member holds. Both go through CheckRules and share the readers and the current rule and address,
 * from which the loading text is made.
 */
#include "game/backend/remote_asset_download_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/pictures.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/ui/screen.h"
#include "game/framework/events/event_manager.h"

DESCRIBE(RemoteAssetDownloadService)
{
    c.Extends<DunmarrowAsyncServiceBase>();
    c.Namespace("Dunmarrow.RemoteAssets");
    FIELDS(essentialRules, runtimeRules);
}

Task<> RemoteAssetDownloadService::InitEssentials()
{
    EventManager::Listen("OnCityChanged", {this, [this] { runtimeCheck = CheckRules(runtimeRules); }});
    co_await DunmarrowAsyncServiceBase::InitEssentials();
}

Task<> RemoteAssetDownloadService::InitFinal()
{
    co_await DunmarrowAsyncServiceBase::InitFinal();
    co_await CheckRules(essentialRules);
}

// Takes the names by value, since the coroutine may run on long after the call that started it.
Task<> RemoteAssetDownloadService::CheckRules(std::vector<std::string> rules)
{
    readers.clear(); // whoever needs them has them by now
    for (const std::string& name : rules)
    {
        // Asked before each rule, so one that has begun is finished. Leaving the loop still resets
        // message and address below.
        if (!Screen::IsSeen())
            break;
        const ClassInfo* type = ClassRegistry::Find(name);
        const Ref<Object> made = type ? type->Create() : nullptr;
        const Ref<IRemoteAssetDownloadRule> rule = made.As<IRemoteAssetDownloadRule>();
        // An unknown name and a class that is no rule both end here, and the names after it aren't
        // read.
        if (!rule)
            throw KeyNotFoundError(Format("There is no download rule '{0}'", name));
        currentRule = rule->LoadingMessage();
        for (const std::string& address : rule->GetRequiredAssetResourceLocations())
            co_await Download(address);
    }
    currentRule.clear();
    currentDownloadAddress = "None";
}

Task<> RemoteAssetDownloadService::Download(std::string address)
{
    currentDownloadAddress = address;
    // What is no template is taken for a picture. It gets no reader, but still its own frame.
    if (!Templates::Exists(address))
    {
        Pictures::ReadAhead(address);
        co_await NextFrame();
        co_return;
    }
    // Added before the first part is read, because CurrentDownloadProgress asks the last reader.
    // It stays until the next check clears the list.
    readers.push_back(std::make_unique<AssetReader>(address));
    try
    {
        while (readers.back()->ReadNext())
            co_await NextFrame();
    }
    catch (const Error& error)
    {
        // A failure costs only this address: CheckRules goes on with the next.
        Log::Warning(Format("{0} isn't read ahead: {1}", address, error.what()));
    }
}

float RemoteAssetDownloadService::CurrentDownloadProgress() const
{
    return currentDownloadAddress == "None" || readers.empty() ? 0 : readers.back()->PercentComplete();
}

std::string RemoteAssetDownloadService::EssentialsLoadingMessage() const
{
    return Format("{0}{1}%", currentRule.empty() ? "Loading RemoteAssets..." : currentRule,
                  100 * CurrentDownloadProgress());
}
