/*
 * Shows the state of one rewarded placement and starts its commercial at a tap. Refresh asks
 * everything anew when the button is enabled and on every update, so nothing has to tell it about
 * a limit, a purchase or a loaded film. Of its five contents exactly one is on: used up beats
 * locked, locked beats loading, and a ready button looks different for who has bought free
 * rewards.
 */
#include "game/ads/btn_watch_ad.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(BTN_WatchAd)
{
    c.Extends<Component>();
    FIELDS(adName, placementId, onGiveReward, hidesWhenUsedUp, presentPicture, presentText, adsContent, noAdsContent,
           spinner, lockedContent, usedUpText, dot);
    c.Operation("UI_WatchAd", &BTN_WatchAd::UI_WatchAd);
}

void BTN_WatchAd::Init(std::string newAdName, PlacementId newPlacement, Callback<void()> newReward)
{
    adName = std::move(newAdName);
    placementId = newPlacement;
    giveReward = std::move(newReward);
    Refresh();
}

void BTN_WatchAd::UI_WatchAd()
{
    if (locked)
        return;
    // Without a picture or text on the screen around it, the defaults of AdPresent stand.
    AdPresent present;
    if (presentPicture)
        present.picture = presentPicture->PictureName();
    if (presentText)
        present.text = presentText->Text();
    // The reward comes long after the tap, so the callback holds a Ref to the button and not a
    // bare pointer. A reward given by Init goes before the operation named in content.
    const Callback<void()> named = [self = Ref(this)] { self->onGiveReward.Call(*self); };
    Service::Get<AdService>().ShowRewardedVideo(adName, placementId, giveReward ? giveReward : named, present);
}

void BTN_WatchAd::Refresh()
{
    auto ads = Service::TryGet<AdService>();
    if (!ads) // nobody plays yet
        return;
    const bool isUsedUp = AdService::HasRewardedVideoLimitBeenReached(placementId);
    const bool isAvailable = !isUsedUp && !locked;
    const bool isReady = isAvailable && ads->IsRewardedVideoReady();
    const bool isFree = SaveGameService::SaveData().IAP_FreeRewardedAds;

    adsContent->SetActive(isReady && !isFree);
    noAdsContent->SetActive(isReady && isFree);
    spinner->SetActive(isAvailable && !isReady);
    lockedContent->SetActive(!isUsedUp && locked);
    usedUpText->GetObject().SetActive(isUsedUp);
    const TimeSpan untilNewOnes = Service::Get<TimeService>().TimeUntilMidnight();
    // The time left is taken as a time of day, so that five and a half hours read "05:30:00".
    usedUpText->SetSubstituteStrings({ToText(DateTime{untilNewOnes.ticks}, "HH:mm:ss")});
    const int limit = AdService::TryGetRewardedVideoLimit(placementId).value_or(0);
    // Limit 5 and 2 watched make 3 dots. Without a limit the difference is zero or less, and no
    // dot shows.
    ShowDots(isAvailable ? limit - AdService::DailyRewardedVideoWatchCount(placementId) : 0);
    GetObject().Need<Button>().SetInteractable(isReady);
    if (isUsedUp && hidesWhenUsedUp)
        GetObject().SetActive(false);
}

void BTN_WatchAd::ShowDots(int count)
{
    SceneObject& row = *dot->Parent();
    // The size is cast to int because count may be negative: compared as unsigned, -1 would be
    // huge and this would go on copying. Dots are never removed, only switched off below.
    while (int(row.Children().size()) < count)
        Instantiate(*dot, &row);
    for (int i = 0; const Ref<SceneObject>& one : row.Children())
        one->SetActive(i++ < count);
}
