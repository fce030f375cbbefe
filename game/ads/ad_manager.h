#pragma once

#include "engine/core/signal.h"
#include "game/ads/ads_overrides.h"
#include "game/framework/helpers/async_result.h"
#include "game/framework/helpers/component_singleton.h"

#include <map>
#include <optional>

// What becomes of an advertisement.
ENUM(AdEventType, AdError, AdOpened, AdStarted, AdClicked, AdClosed, AdEnded, AdReward);

// The text is whatever the service has to say about it: an error, for instance.
using AdEventDel = Callback<void(AdType type, const std::string& additional)>;
using AdCallbackEvents = std::map<AdEventType, AdEventDel>;

struct AdReward
{
    std::string id; // each is paid once
    double currencyAmount = 0;
    std::string currencyName;
};

// Somebody who has advertisements. Placements tell him where in the game one is shown.
class IAdService : public Object
{
public:
    virtual std::string Name() const = 0;
    virtual bool Initialise() = 0;
    virtual void Shutdown() = 0;
    virtual bool IsAdSupported(AdType type) const = 0;
    virtual bool IsAdAvailable(AdType type, const std::string& placement) const = 0; // loaded, and can be shown now
    virtual bool LoadAd(AdType type, const std::string& placement) = 0;              // false when he doesn't even begin
    virtual bool ShowAd(AdType type, const std::string& placement) = 0;
    virtual void HideBanner() = 0;
    virtual AsyncResult<AdReward> GetAdRewardAsync(AdType type) = 0;

    Signal<AdEventType, AdType, const std::string&> OnAdEvent; // this is how he reports
};

// The one place through which the game loads and shows advertisements. It gives each request to the first service that
// has this kind, and knows which kinds are switched off, pause or play.
class AdManager : public ComponentSingleton<AdManager>
{
public:
    static void Describe(Class<AdManager>& c);

    // False when one of them doesn't start: then all are closed again. Throws when there are some already.
    bool SetupAdServices(std::vector<Ref<IAdService>> services);
    void CloseAdServices();
    bool IsSetup() const { return !adServices.empty(); }
    bool AreAdsReady() const { return areAdsReady; }
    template <class T>
    T* GetAdService() const;

    bool IsAdAvailable(AdType type, const std::string& placement = "", bool loadAd = false);
    bool LoadAd(AdType type, const std::string& placement = "");
    bool CanPlayAd(AdType type, const std::string& placement = "", bool loadAd = false);

    // The callbacks are told what becomes of it, also afterwards: until the next one of its kind begins. While a
    // commercial runs there is no other.
    bool ShowAd(AdType type, AdCallbackEvents callbacks = {}, const std::string& placement = "");
    bool SetBannerState(bool state, AdCallbackEvents callbacks = {}, const std::string& placement = "");
    void SetBannerStateUI(bool state) { SetBannerState(state); } // for buttons

    // What was earned on an offer wall. None when nobody has one.
    std::optional<AsyncResult<AdReward>> GetAdRewardAsync(AdType type);

    bool IsAdPlaying(AdType types) const { return (activeAds & types) != AdType::None; }
    bool AreAdsPlaying() const { return activeAds != AdType::None; }

    // From now on these kinds wait so long, whatever their own pause is; or longer, if they had to already.
    void SetBufferPeriod(AdType types, float seconds, bool checkLongerBuffer);

    Signal<AdType, const std::string&>& OnAdEvent(AdEventType event) { return adEvents[event]; }

    // Who says no here keeps an advertisement from being shown.
    using TestAdUsabilityFunc = Callback<bool(AdType type, const std::string& placement)>;
    void AddUsabilityTest(TestAdUsabilityFunc test) { onTestAd.push_back(std::move(test)); }
    void RemoveUsabilityTest(const TestAdUsabilityFunc& test) { std::erase(onTestAd, test); }

    void Shutdown() override;

private:
    IAdService* GetSupportedAdService(AdType type) const;
    IAdService* ServiceToAsk(AdType type);
    bool ShouldPlayAd(AdType type, const std::string& placement) const;
    void OnServiceEvent(AdEventType event, AdType type, const std::string& additional);
    void LogServiceError(AdType type, const std::string& additional) const;
    void AfterClosing(AdType type, const std::string& placement);

    std::vector<Ref<IAdService>> adServices;
    bool areAdsReady = false;
    AdType activeAds = AdType::None;
    std::map<AdType, AdCallbackEvents> callbacksOfShow;
    std::map<AdEventType, Signal<AdType, const std::string&>> adEvents;
    std::vector<TestAdUsabilityFunc> onTestAd;
    std::map<AdType, double> previousAdTimestamp; // on a clock that nobody can set
};

template <class T>
T* AdManager::GetAdService() const
{
    for (const Ref<IAdService>& service : adServices)
        if (T* match = dynamic_cast<T*>(service.Get()))
            return match;
    return nullptr;
}
