/*
 * Plays the game's own films behind the interface of an ad network. LoadAd starts a short clock
 * instead of a download, IsAdAvailable watches it, and ShowAd starts Play, which runs the panel as
 * a task and tells its course through OnAdEvent. Banners go their own way, without loading or
 * events.
 */
#include "game/ads/commercial_adapter.h"

#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/ui/image.h"
#include "game/ads/ad_service.h"
#include "game/ads/commercial.h"
#include "game/ads/panels/pnl_commercial.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

static constexpr double secondsToLoad = 1;

static PNL_Commercial& Screen()
{
    return Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Commercial>();
}

void CommercialAdapter::Shutdown()
{
    film = {};
    readyAt.reset();
    if (banner)
        banner->Destroy();
}

bool CommercialAdapter::LoadAd(AdType type, const std::string&)
{
    // Banners need no loading: IsAdAvailable says yes to them at any time.
    if (type != AdType::RewardedVideo && type != AdType::Interstitial)
        return false;
    // Asking again doesn't start the clock anew: wanted at 10 and again at 10.5, the film is ready
    // at 11.
    if (!readyAt)
        readyAt = Time::Unscaled() + secondsToLoad;
    return true;
}

// One film is enough for both kinds. Whoever is on his way to another place sees none.
bool CommercialAdapter::IsAdAvailable(AdType type, const std::string&) const
{
    if (type == AdType::Banner)
        return true;
    return Fault != CommercialFault::Missing && readyAt && Time::Unscaled() >= *readyAt && Screen().IsPanelClosed() &&
           !Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Loading);
}

bool CommercialAdapter::ShowAd(AdType type, const std::string& placement)
{
    if (!IsAdAvailable(type, placement))
        return false;
    if (type == AdType::Banner)
        ShowBanner();
    else
        film = Play(type);
    return true;
}

Task<> CommercialAdapter::Play(AdType type)
{
    // Copied, because the setting can change during the waits below, and one film has to keep one
    // fault to its end.
    const CommercialFault fault = Fault;
    // The film is used up from here on, even if it fails. Only another LoadAd makes one available
    // again.
    readyAt.reset();
    if (fault == CommercialFault::FailsBefore)
    {
        co_await RealDelay(0.3);
        OnAdEvent(AdEventType::AdError, type, "The film has torn");
        co_return;
    }

    const Commercial& commercial = Programme::Next();
    const std::string name = commercial.GetObject().name;
    PNL_Commercial& screen = Screen();
    screen.Play(commercial, Service::Get<AdService>().PresentOfShow(), fault == CommercialFault::NeverEnds);
    OnAdEvent(AdEventType::AdOpened, type, name);
    OnAdEvent(AdEventType::AdStarted, type, name);

    // It ends by itself, or by the player. Whatever else happens, he isn't kept here.
    const double end = Time::Unscaled() + (fault == CommercialFault::FailsAfter ? 3 : PNL_Commercial::length + 1);
    // The panel closes itself after 8 seconds, so the limit of 9 matters only when it is stuck.
    // FailsAfter stops it at 3.
    const auto isOver = [&] { return !screen.IsOpen() || Time::Unscaled() >= end; };
    co_await WaitUntil(isOver);
    // Has to be asked before Close, while an open panel still means that the player hasn't left.
    // If he leaves after 2 seconds, that is an ordinary end and no error.
    const bool hasFailed = fault == CommercialFault::FailsAfter && screen.IsOpen();
    screen.Close();
    // The curtains have to be gone before anybody hears that the film is over, since that may open
    // something else.
    co_await screen.WaitClosed();
    if (hasFailed)
    {
        OnAdEvent(AdEventType::AdError, type, "The film has torn");
        co_return;
    }
    OnAdEvent(AdEventType::AdClosed, type, name);
    OnAdEvent(AdEventType::AdEnded, type, name);
    // Leaving after 5 seconds closes and ends the show but pays nothing. A stuck film that was
    // stopped at 9 counts as watched.
    if (type != AdType::RewardedVideo || !screen.IsWatched())
        co_return;
    if (fault == CommercialFault::PaysLate)
        co_await RealDelay(0.5); // before there is another one
    OnAdEvent(AdEventType::AdReward, type, name);
}

// Banner: a strip that stays until it is hidden.

void CommercialAdapter::ShowBanner()
{
    // The strip is made once and then only shown and hidden, but each showing takes a new
    // commercial out of the same turn as the films.
    if (!banner)
        banner = &Instantiate("ads/banner");
    const Commercial& commercial = Programme::Next();
    banner->FindChild("Strip/Picture")->Need<Image>().SetPicture(commercial.picture);
    banner->FindChild("Strip/Brand")->Need<UILocLabelBase>().Set(commercial.brand);
    banner->SetActive(true);
}

void CommercialAdapter::HideBanner()
{
    if (banner)
        banner->SetActive(false);
}

AsyncResult<AdReward> CommercialAdapter::GetAdRewardAsync(AdType)
{
    return AsyncResult<AdReward>::CreateAlreadyFailed("CommercialAdapter doesn't support ad reward async");
}
