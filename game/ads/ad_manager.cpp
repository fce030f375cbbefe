/*
 * Stands between the game and its ad services: requests go down to the first service that supports
 * the kind, and events come back up through OnServiceEvent. SetupAdServices has to succeed first,
 * since ServiceToAsk refuses until areAdsReady is set. ShowAd and SetBannerState check, note the
 * callbacks and the kind in activeAds, and then ask the service. OnServiceEvent brings activeAds
 * and the buffer times up to date before it calls anybody; after a closing it may reload, and sets
 * further pauses.
 */
#include "game/ads/ad_manager.h"

#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"

#include <regex>

// Serves to take a mask apart kind by kind, and to tell a single kind from a mask.
static constexpr AdType allTypes[] = {AdType::RewardedVideo, AdType::Interstitial, AdType::Banner, AdType::Offerwall};
static constexpr AdType commercials = AdType::RewardedVideo | AdType::Interstitial;

DESCRIBE(AdManager)
{
    c.Extends<Component>();
    c.Operation("SetBannerStateUI", &AdManager::SetBannerStateUI);
}

static Ref<AdsOverrides> Overrides()
{
    return SettingsAssets::Get<AdsOverrides>();
}

// Services

bool AdManager::SetupAdServices(std::vector<Ref<IAdService>> services)
{
    if (IsSetup())
        throw InvalidOperationError("AdManager is unable to setup Ad Service, service is already active");
    adServices = std::move(services);
    bool haveStarted = true;
    for (const Ref<IAdService>& service : adServices)
        if (!service->Initialise())
        {
            haveStarted = false;
            Log::Error(Format("Unable to initialise the identified ad service [{0}]", service->Name()));
        }
    if (!haveStarted)
    {
        // One failure closes the services that did start as well and empties the list, so IsSetup
        // is false again and setup can be repeated.
        CloseAdServices();
        return false;
    }
    // Listens only once all have started, so what a service reports during Initialise isn't
    // handled here.
    for (const Ref<IAdService>& service : adServices)
        service->OnAdEvent.Add(this, &AdManager::OnServiceEvent);
    for (AdType type : allTypes)
        if ((Overrides()->initialLoadAds & type) == AdType::None)
            continue;
        else if (IAdService* service = GetSupportedAdService(type))
            service->LoadAd(type, "");
        else
            Log::Warning(
                Format("Defined initial load ad type {0} is not supported by any loaded service", ToText(type)));
    return areAdsReady = true;
}

void AdManager::CloseAdServices()
{
    // The member is emptied before the first Shutdown, so a call that comes back here meanwhile
    // finds no services. The loop's own list holds them until it is done.
    for (const Ref<IAdService>& service : std::exchange(adServices, {}))
    {
        service->OnAdEvent.Remove(this, &AdManager::OnServiceEvent);
        service->Shutdown();
    }
    areAdsReady = false;
}

void AdManager::Shutdown()
{
    ComponentSingleton::Shutdown();
    CloseAdServices();
}

IAdService* AdManager::GetSupportedAdService(AdType type) const
{
    // The order given to SetupAdServices decides: if two services support a kind, the later one is
    // never asked for it.
    const auto found =
        std::ranges::find_if(adServices, [&](const auto& service) { return service->IsAdSupported(type); });
    return found == adServices.end() ? nullptr : found->Get();
}

// None when there can't be an advertisement of this kind.
IAdService* AdManager::ServiceToAsk(AdType type)
{
    // Two kinds joined in one mask equal no entry of allTypes, so they count as a mistake. It is
    // reported as an AdError like one from a service, and so reaches callbacks and listeners too.
    const char* mistake = !areAdsReady                              ? "Ad Service hasn't been setup"
                          : std::ranges::count(allTypes, type) == 0 ? "Can't test this functionality with a mask of Ad "
                                                                      "Type values"
                                                                    : nullptr;
    if (mistake)
        OnServiceEvent(AdEventType::AdError, type, mistake);
    return mistake || !Overrides()->IsAdTypeEnabled(type) ? nullptr : GetSupportedAdService(type);
}

// Asking and loading

bool AdManager::IsAdAvailable(AdType type, const std::string& placement, bool loadAd)
{
    IAdService* service = ServiceToAsk(type);
    if (!service || service->IsAdAvailable(type, placement))
        return service;
    // Only begins a load: the answer is still false, and the caller has to ask again later.
    if (loadAd && !service->LoadAd(type, placement))
        Log::Error(Format("AdManager via the service [{0}] was unable to load a [{1}]", service->Name(), ToText(type)));
    return false;
}

bool AdManager::LoadAd(AdType type, const std::string& placement)
{
    IAdService* service = ServiceToAsk(type);
    // False also when an advertisement is already there, as nothing is loaded then.
    return service && !service->IsAdAvailable(type, placement) && service->LoadAd(type, placement);
}

bool AdManager::CanPlayAd(AdType type, const std::string& placement, bool loadAd)
{
    return IsAdAvailable(type, placement, loadAd) && ShouldPlayAd(type, placement);
}

bool AdManager::ShouldPlayAd(AdType type, const std::string& placement) const
{
    const char* reason = nullptr;
    // The buffer period is counted from the last end. With an end at 100 and a period of 30, the
    // kind is refused before 130 and allowed from 130 on.
    if (std::ranges::any_of(onTestAd, [&](const auto& test) { return test && !test(type, placement); }))
        reason = "the external usability test";
    else if (const auto last = previousAdTimestamp.find(type);
             last != previousAdTimestamp.end() &&
             last->second + Overrides()->GetAdTypeBufferPeriod(type) > Time::Unscaled())
        reason = "being in the buffer period";
    if (reason)
        Log::Info(Format("AdManager is not playing a [{0}] ad due to {1}", ToText(type), reason));
    return !reason;
}

void AdManager::SetBufferPeriod(AdType types, float seconds, bool checkLongerBuffer)
{
    for (AdType type : allTypes)
    {
        if ((types & type) == AdType::None)
            continue;
        // Stores a made-up last end, so that ShouldPlayAd arrives at the wanted moment by adding
        // the kind's own period. At 100, with 20 seconds asked and a period of 30, it stores 90,
        // and 90 + 30 gives 120.
        const double since = Time::Unscaled() + seconds - Overrides()->GetAdTypeBufferPeriod(type);
        const auto [last, isFirst] = previousAdTimestamp.try_emplace(type, since);
        // With checkLongerBuffer the time only moves forward, so a longer wait that is already
        // running isn't cut short.
        if (!checkLongerBuffer || since > last->second)
            last->second = since;
    }
}

// Showing

bool AdManager::ShowAd(AdType type, AdCallbackEvents callbacks, const std::string& placement)
{
    if (type == AdType::Banner)
        return SetBannerState(true, std::move(callbacks), placement);
    if (IsAdPlaying(commercials)) // whoever watches it is still to be paid
    {
        Log::Warning(Format("AdManager shows another ad, and no [{0}] beside it", ToText(type)));
        return false;
    }
    // The earlier show's callbacks go before the checks, because CanPlayAd can raise an AdError
    // that would otherwise reach them. The new ones aren't stored yet, so a refusal here is told
    // by the return value alone.
    callbacksOfShow.erase(type);
    if (!CanPlayAd(type, placement, true))
    {
        Log::Error(Format("Unable to play ad: {0} - {1}", ToText(type), placement));
        return false;
    }
    // Callbacks and mark are set before the service is asked, so that they are in place if it
    // reports while still inside ShowAd.
    callbacksOfShow[type] = std::move(callbacks);
    activeAds = activeAds | type;
    if (GetSupportedAdService(type)->ShowAd(type, placement))
        return true;
    activeAds = activeAds & ~type;
    Log::Error(Format("AdManager was unable to show a [{0}] ad", ToText(type)));
    return false;
}

bool AdManager::SetBannerState(bool state, AdCallbackEvents callbacks, const std::string& placement)
{
    static constexpr AdType banner = AdType::Banner;
    IAdService* service = GetSupportedAdService(banner);
    if (!service || state == IsAdPlaying(banner))
    {
        if (service)
            Log::Warning(Format("AdManager can't set the banner state to {0} as it is already in that state", state));
        else
            Log::Error(Format("AdManager had no services that support [{0}] ad", ToText(banner)));
        return false;
    }
    // Erased before HideBanner, so what the service reports about the hiding goes to the general
    // listeners and no longer to this banner's callbacks.
    callbacksOfShow.erase(banner);
    activeAds = activeAds & ~banner;
    if (!state)
    {
        service->HideBanner();
        return true;
    }
    if (!CanPlayAd(banner, placement, true))
        return false;
    callbacksOfShow[banner] = std::move(callbacks);
    activeAds = activeAds | banner;
    if (service->ShowAd(banner, placement))
        return true;
    activeAds = activeAds & ~banner;
    Log::Error(Format("AdManager was unable to show a [{0}] ad", ToText(banner)));
    return false;
}

std::optional<AsyncResult<AdReward>> AdManager::GetAdRewardAsync(AdType type)
{
    IAdService* service = GetSupportedAdService(type);
    // Asks whichever service supports the kind, without looking at areAdsReady or at the kinds
    // switched off.
    return service ? std::optional(service->GetAdRewardAsync(type)) : std::nullopt;
}

// What services report

void AdManager::OnServiceEvent(AdEventType event, AdType type, const std::string& additional)
{
    if (event == AdEventType::AdError)
        LogServiceError(type, additional);
    if (event == AdEventType::AdOpened)
        activeAds = activeAds | type;
    if (event == AdEventType::AdError || event == AdEventType::AdClosed)
        activeAds = activeAds & ~type;
    // The pause starts at AdEnded, not at AdClosed.
    if (event == AdEventType::AdEnded)
        previousAdTimestamp[type] = Time::Unscaled();

    const AdCallbackEvents callbacks = callbacksOfShow[type]; // one of them may begin the next show
    if (const auto call = callbacks.find(event); call != callbacks.end())
        RunGuarded("an advertisement's callback", [&] { call->second(type, additional); });
    // Each listener has its own guard, apart from the show's callbacks, which were called before.
    adEvents[event].ForEach([&](const auto& listener)
                            { RunGuarded("a listener to advertisements", [&] { listener(type, additional); }); });
    if (event == AdEventType::AdClosed)
        AfterClosing(type, additional);
}

void AdManager::LogServiceError(AdType type, const std::string& additional) const
{
    const IAdService* service = GetSupportedAdService(type);
    const std::string text = Format("Ad service [{0}] encountered an error while playing a {1} ad. ERROR: {2}",
                                    service ? service->Name() : "none", ToText(type), additional);
    const std::string& harmless = Overrides()->logErrorAsWarningRegex;
    // An empty pattern would match every text and turn all errors into warnings, so it is tested
    // first.
    if (!harmless.empty() && std::regex_search(additional, std::regex(harmless)))
        Log::Warning(text);
    else
        Log::Error(text);
}

void AdManager::AfterClosing(AdType type, const std::string& placement)
{
    if ((Overrides()->reloadOnCloseAds & type) != AdType::None)
        IsAdAvailable(type, placement, true);
    for (const auto& [types, seconds] : Overrides()->GetSympatheticBufferPeriods(type))
        SetBufferPeriod(types, seconds, true);
}
