#pragma once

#include "game/ads/ad_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/services/service_kinds.h"
#include "game/state/ad_service_settings.h"
#include "game/ui/panels/interstitials.h"

class MultiTierBoostSettings;
struct UserCoreData;

// Somebody has been rewarded for a commercial, or got the same without one, since he has bought that.
struct RewardedVideoSuccessEvent
{
};

// What a commercial pays, as it tells while it runs.
struct AdPresent
{
    std::string picture = "icon_gift";
    std::string text; // "+36.0K"
};

// Whoever offers something for a commercial asks this service:
//     Service::Get<AdService>().ShowRewardedVideo("FreeCash", PlacementId::CITY_FREE_CASH, [=] { … Pay(cash) … },
//                                                 {.picture = "S_Icn_Cash_Medium", .text = "+36.0K"});
// How many there are a day stands in the table "Ad_List", a row a placement.
class AdService : public Component, public IServiceAsync, public IInterstitials
{
public:
    static void Describe(Class<AdService>& c);

    // Calls back once he has watched it, and never otherwise: at once when he has bought that. What is paid then is
    // saved together with today's count.
    void ShowRewardedVideo(const std::string& adName, PlacementId placement, Callback<void()> giveReward,
                           AdPresent present = {});
    bool IsRewardedVideoReady(); // else one is being loaded now
    AdPresent PresentOfShow() const { return request ? request->present : AdPresent{.picture = ""}; }

    static std::optional<int> TryGetRewardedVideoLimit(PlacementId placement); // none: as many as he likes
    static int DailyRewardedVideoWatchCount(PlacementId placement);
    static bool HasRewardedVideoLimitBeenReached(PlacementId placement);
    // The live save, in which all that is counted by the day of commercials and their bubbles is of today.
    static UserCoreData& SaveOfToday();

    void ShowOfferWall();

    static const AdServiceSettings& Settings();
    static const MultiTierBoostSettings& CityIncomeBoostSettings();

    // For developers, until the program ends. Nobody sees interstitials unless they are switched on here.
    void ToggleRewardedAds() { adsEnabled_Rewarded = !adsEnabled_Rewarded; } // off: what they pay comes at once
    bool AdsEnabled_Rewarded() const { return adsEnabled_Rewarded; }
    bool AdsEnabled_Interstitial() const { return adsEnabled_Interstitial; }
    void ToggleInterstitialAds() { adsEnabled_Interstitial = !adsEnabled_Interstitial; }

    Task<> InitEssentials() override;
    Task<> InitFinal() override;
    std::string EssentialsLoadingMessage() const override { return "Loading Videos..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }

private:
    struct Request
    {
        std::string adName;
        PlacementId placement;
        Callback<void()> giveReward;
        AdPresent present;
        bool isOver = false; // the show: he may still be paid
    };

    bool HasToWatch() const;
    bool IsNoAdsOfferDue() const;
    Task<> Watch();
    void GiveReward();
    void OnFailure();

    void ShowInterstitial(PlacementId placement, Callback<void()> whenOver) override;
    bool MayShowInterstitial() const;
    void EndInterstitial();

    void CheckOfferWall();
    void PayOfferWall(const AdReward& reward);

    float secondsBetweenRewardedAndInterstitials = 30;
    bool adsEnabled_Rewarded = true;
    bool adsEnabled_Interstitial = false;
    std::optional<Request> request; // the last one, until it is paid
    Callback<void()> whenInterstitialIsOver;
    std::optional<AsyncResult<AdReward>> offerWallReward; // that is being asked for
};
