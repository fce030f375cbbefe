/*
 * Steers the commercials through two shared settings, the fault of the adapter and the wanted film
 * of the programme, and then asks the ad service for a rewarded video as the game would. Showing a
 * film or a failure differs only in what is set beforehand, as both end in ShowWhenReady. The
 * label reports each frame in the city what the next click will meet.
 */
#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/ads/commercial.h"
#include "game/ads/commercial_adapter.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"

// For developers: shows the commercial that they want to see, and lets it go wrong. What it pays is five gold.
//     ./play --scene tests/scenes/commercials.json
class CommercialBench : public Component
{
public:
    static void Describe(Class<CommercialBench>& c);

    // For buttons
    void Show(std::string commercial); // the name of its file
    // Leaves the wanted film as the last Show set it.
    void ShowFailing(CommercialFault fault);
    void ShowInterstitial();
    void ToggleBanner();
    void ToggleNoCommercials(); // as if he had bought that

protected:
    void OnUpdate() override;

private:
    Task<> ShowWhenReady();

    // Receives the status line of OnUpdate.
    Ref<Label> film;
};

DESCRIBE(CommercialBench)
{
    c.Extends<Component>();
    FIELDS(film);
    c.Operation("Show", &CommercialBench::Show);
    c.Operation("ShowFailing", &CommercialBench::ShowFailing);
    c.Operation("ShowInterstitial", &CommercialBench::ShowInterstitial);
    c.Operation("ToggleBanner", &CommercialBench::ToggleBanner);
    c.Operation("ToggleNoCommercials", &CommercialBench::ToggleNoCommercials);
}

void CommercialBench::OnUpdate()
{
    if (!CitySceneState::SceneActive)
        return;
    film->SetText(Format("{0}, fault: {1}, {2}", Service::Get<AdService>().IsRewardedVideoReady() ? "ready" : "loading",
                         ToText(CommercialAdapter::Fault),
                         SaveGameService::SaveData().IAP_FreeRewardedAds ? "no commercials" : "commercials"));
}

void CommercialBench::Show(std::string commercial)
{
    // The fault is shared and stays set, so one left by ShowFailing has to be cleared or this film
    // would fail too.
    CommercialAdapter::Fault = CommercialFault::None;
    Programme::Wanted = "commercials/" + commercial;
    Run(ShowWhenReady());
}

void CommercialBench::ShowFailing(CommercialFault fault)
{
    CommercialAdapter::Fault = fault;
    Run(ShowWhenReady());
}

// Within two seconds, or there is none.
Task<> CommercialBench::ShowWhenReady()
{
    auto& ads = Service::Get<AdService>();
    // Readiness is tested before each wait, so a loaded film starts at once. Twenty waits of 0.1
    // make the two seconds. After them the request is made all the same, and the service has to
    // deal with a film that is not there.
    for (int tries = 0; tries < 20 && !ads.IsRewardedVideoReady(); ++tries)
        co_await RealDelay(0.1);
    // The payment and the text +5 are written separately and have to be changed together.
    ads.ShowRewardedVideo("CommercialBench", PlacementId::NONE,
                          [] { Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Hard, 5); },
                          {.picture = "S_Icn_Currency_Hard", .text = "+5"});
}

void CommercialBench::ShowInterstitial()
{
    // With no pause asked for between two interstitials, the one below can follow another
    // directly. The period is not set back afterwards.
    SettingsAssets::Get<AdsOverrides>()->SetAdBufferPeriod(AdType::Interstitial, 0);
    AdManager::Instance()->ShowAd(AdType::Interstitial);
}

void CommercialBench::ToggleBanner()
{
    // Asks the manager for the present state instead of keeping a flag, so the toggle stays right
    // when the game itself shows or hides the banner.
    AdManager::Instance()->SetBannerState(!AdManager::Instance()->IsAdPlaying(AdType::Banner));
}

void CommercialBench::ToggleNoCommercials()
{
    // Flips the flag in the save data, where OnUpdate reads it for the label.
    SaveGameService::SaveData().IAP_FreeRewardedAds ^= true;
}
