/*
 * Lets a tester choose a film or a fault by button and then sends it the way of a real request,
 * through AdService. The choices are left in statics that the adapter and the programme read when
 * the film starts, so they are set before ShowWhenReady runs. Interstitials and banners are asked
 * of AdManager directly.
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
class ProjectionRoom : public Component
{
public:
    static void Describe(Class<ProjectionRoom>& c);

    // For buttons
    void Show(std::string commercial); // the name of its file
    void ShowFailing(CommercialFault fault);
    void ShowInterstitial();
    void ToggleBanner();
    void ToggleNoCommercials(); // as if he had bought that

protected:
    void OnUpdate() override;

private:
    Task<> ShowWhenReady();

    Ref<Label> film;
};

DESCRIBE(ProjectionRoom)
{
    c.Extends<Component>();
    FIELDS(film);
    c.Operation("Show", &ProjectionRoom::Show);
    c.Operation("ShowFailing", &ProjectionRoom::ShowFailing);
    c.Operation("ShowInterstitial", &ProjectionRoom::ShowInterstitial);
    c.Operation("ToggleBanner", &ProjectionRoom::ToggleBanner);
    c.Operation("ToggleNoCommercials", &ProjectionRoom::ToggleNoCommercials);
}

void ProjectionRoom::OnUpdate()
{
    // The services and the save are asked only once the city scene is active.
    if (!CitySceneState::SceneActive)
        return;
    film->SetText(Format("{0}, fault: {1}, {2}", Service::Get<AdService>().IsRewardedVideoReady() ? "ready" : "loading",
                         ToText(CommercialAdapter::Fault),
                         SaveGameService::SaveData().IAP_FreeRewardedAds ? "no commercials" : "commercials"));
}

void ProjectionRoom::Show(std::string commercial)
{
    // A fault stays until somebody changes it, so one from an earlier button is cleared here.
    CommercialAdapter::Fault = CommercialFault::None;
    // Programme knows films with their folder: "AlibiClocks" becomes "commercials/AlibiClocks".
    // The wish holds for the next pick only, whichever kind of ad makes it.
    Programme::Wanted = "commercials/" + commercial;
    Run(ShowWhenReady());
}

void ProjectionRoom::ShowFailing(CommercialFault fault)
{
    // Holds for later films, too, until Show or another fault is chosen.
    CommercialAdapter::Fault = fault;
    Run(ShowWhenReady());
}

// Within two seconds, or there is none.
Task<> ProjectionRoom::ShowWhenReady()
{
    auto& ads = Service::Get<AdService>();
    // Loading takes the adapter one second, so 20 tries of 0.1 normally suffice. Afterwards it
    // asks in any case: with the fault Missing no film ever gets ready, and that is just what is
    // to be tried.
    for (int tries = 0; tries < 20 && !ads.IsRewardedVideoReady(); ++tries)
        co_await RealDelay(0.1);
    ads.ShowRewardedVideo("ProjectionRoom", PlacementId::NONE,
                          [] { Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Hard, 5); },
                          {.picture = "S_Icn_Currency_Hard", .text = "+5"});
}

void ProjectionRoom::ShowInterstitial()
{
    // Interstitials otherwise pause for 90 seconds by default, and a second tap would have to
    // wait. The zero stays for all later ones until the program ends.
    SettingsAssets::Get<AdsOverrides>()->SetAdBufferPeriod(AdType::Interstitial, 0);
    AdManager::Instance()->ShowAd(AdType::Interstitial);
}

void ProjectionRoom::ToggleBanner()
{
    // Goes by what AdManager says is playing and keeps no flag of its own, which could differ once
    // something else hides the banner.
    AdManager::Instance()->SetBannerState(!AdManager::Instance()->IsAdPlaying(AdType::Banner));
}

void ProjectionRoom::ToggleNoCommercials()
{
    // Flips the flag in the live save itself, the same that the ad buttons read, so they change at
    // their next refresh.
    SaveGameService::SaveData().IAP_FreeRewardedAds ^= true;
}
