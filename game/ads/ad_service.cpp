/*
 * Decides when the game shows rewarded videos, interstitials and the offer wall, and pays for
 * them; AdManager does the showing. A rewarded video lives in request from ShowRewardedVideo
 * through Watch until GiveReward or OnFailure empties it. An interstitial lives in
 * whenInterstitialIsOver, which holds the caller's next step until EndInterstitial runs it. Offer
 * wall earnings are fetched by CheckOfferWall and paid by PayOfferWall. Daily counts, the time of
 * the last reward and the last paid offer wall id are kept in the save.
 */
#include "game/ads/ad_service.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/ads/ad_events.h"
#include "game/ads/ad_user_service.h"
#include "game/ads/commercial_adapter.h"
#include "game/backend/remote_config_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/table_check.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_sources.h"

static const TableEnum placements("PlacementId", EnumTableOf(PlacementId()));

DESCRIBE(AdService)
{
    c.Extends<Component, IServiceAsync>();
    FIELDS(secondsBetweenRewardedAndInterstitials);
    c.DependsOn<AdUserService>();
}

Task<> AdService::InitEssentials()
{
    co_return;
}

Task<> AdService::InitFinal()
{
    Log::Info("Setting up ad services");
    AdManager::Instance()->SetupAdServices({New<CommercialAdapter>()});
    // Nobody is paid for what another player has watched, nor goes on where he would have gone.
    auto onBootBackToLogin = [this]
    {
        request.reset();
        whenInterstitialIsOver = {};
    };
    EventManager::Listen<BootBackToLoginEvent>({this, onBootBackToLogin});
    // Earnings wait until the currency display is there, so each change of panels is a chance to
    // look again.
    EventManager::Listen<DunmarrowUIPanelService::OnPanelsModified>({this, &AdService::CheckOfferWall});
    Active = this;
    co_return;
}

const AdServiceSettings& AdService::Settings()
{
    return *SettingsAssets::Get<AdServiceSettings>();
}

const MultiTierBoostSettings& AdService::CityIncomeBoostSettings()
{
    return *SettingsAssets::Get<MultiTierBoostSettings>();
}

// Limits

UserCoreData& AdService::SaveOfToday()
{
    UserCoreData& save = SaveGameService::SaveData();
    // The counts are cleared when they are next needed, not at midnight. Reading and raising them
    // both go through here, so yesterday's numbers don't count against today.
    if (Service::Get<TimeService>().IsFirstToday("DayOfCommercials"))
        save.RewardedVideoDailyWatchCounts.clear();
    return save;
}

std::optional<int> AdService::TryGetRewardedVideoLimit(PlacementId placement)
{
    // None means no limit: the table, the placement's row or a number in it is absent. A fraction
    // is cut off, so 2.9 becomes 2.
    const std::optional<CSVData> table = CSVLoader::TryGetCSV("Ad_List");
    const std::optional<int> row = table ? table->TryGetRowIndex(ToText(placement)) : std::nullopt;
    const auto limit = row ? table->TryGetNumber("limit", *row) : std::nullopt;
    return limit ? std::optional(int(*limit)) : std::nullopt;
}

int AdService::DailyRewardedVideoWatchCount(PlacementId placement)
{
    const auto& counts = SaveOfToday().RewardedVideoDailyWatchCounts;
    const auto found = counts.find(placement);
    return found == counts.end() ? 0 : found->second;
}

bool AdService::HasRewardedVideoLimitBeenReached(PlacementId placement)
{
    const std::optional<int> limit = TryGetRewardedVideoLimit(placement);
    // With a limit of 3 the third video still plays and the fourth is refused; a limit of 0 closes
    // the placement.
    return limit && DailyRewardedVideoWatchCount(placement) >= *limit;
}

// For the reports

static AdEventDel Tells(const std::string& adName, const std::string& status)
{
    // Copies both texts, because the callback outlives this call. An empty status passes on what
    // the service said, such as its error.
    return [=](AdType type, const std::string& additional) {
        EventManager::FireGuarded(AdEvent{adName, type, status.empty() ? additional : status}, AdManager::Instance());
    };
}

static void TellView(const std::string& adName, AdType type)
{
    EventManager::FireGuarded(AdViewEvent{SaveGameService::SaveData().CityData.CityIndex, adName, type},
                              AdManager::Instance());
}

// Commercials that pay

bool AdService::HasToWatch() const
{
    return adsEnabled_Rewarded && !BalanceBot::IsBalanceBotRunning && !SaveGameService::SaveData().IAP_FreeRewardedAds;
}

bool AdService::IsRewardedVideoReady()
{
    // Asking also begins a load when none is ready, so a refusal now may become a yes later. Who
    // needn't watch is always ready.
    return !HasToWatch() || AdManager::Instance()->IsAdAvailable(AdType::RewardedVideo, "", true);
}

void AdService::ShowRewardedVideo(const std::string& adName, PlacementId placement, Callback<void()> giveReward,
                                  AdPresent present)
{
    // The offer counts as well: while it is open, Watch is waiting with an earlier request, which
    // a new one would overwrite.
    const bool isAnotherOn = AdManager::Instance()->IsAdPlaying(AdType::RewardedVideo | AdType::Interstitial) ||
                             Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Offer_NoAds);
    if (isAnotherOn || HasRewardedVideoLimitBeenReached(placement) || !IsRewardedVideoReady())
        return Log::Info(Format("There is no commercial for {0} now", adName));
    // Has to be filled before Watch runs, which takes everything from it and leaves when it is
    // empty.
    request = {adName, placement, std::move(giveReward), std::move(present)};
    Service::Get<DunmarrowUIPanelService>().Run(Watch());
}

// Who is asked at all
static bool MayBeAskedToBuy(const UserCoreData& save)
{
    const auto opened = save.TotalCasesOpened.find(EBriefcaseTypes::Leather);
    const int leatherCases = opened == save.TotalCasesOpened.end() ? 0 : opened->second;
    // The thresholds are exclusive: more than 1 login means from the second on, more than 2
    // leather cases from the third on. Any other setting lets everybody be asked.
    switch (RemoteConfigService::No_Ads_Popup_Behaviour())
    {
    case NoAdsPopupBehaviour::SecondLoginOnwards:
        return save.TotalLogins > 1;
    case NoAdsPopupBehaviour::CityFourOnwards:
        return Openings::HasReached(4);
    case NoAdsPopupBehaviour::SecondLeatherBriefcaseOnwards:
        return leatherCases > 1;
    case NoAdsPopupBehaviour::ThirdLeatherBriefcaseOnwards:
        return leatherCases > 2;
    default:
        return true;
    }
}

// Once a day he can buy his way out before.
bool AdService::IsNoAdsOfferDue() const
{
    const UserCoreData& save = SaveGameService::SaveData();
    const auto last = save.PopupLastShownTimes.find(ToText(UIPanelIds::Offer_NoAds));
    // The offer needs somebody who would have to watch, a pack that can be paid for, and no
    // showing yet today. Active is tested before it is used, as it may be null.
    return HasToWatch() && MayBeAskedToBuy(save) && IStarterPacks::Active &&
           IStarterPacks::Active->CanPayFor("no_commercials") &&
           (last == save.PopupLastShownTimes.end() || !Service::Get<TimeService>().IsToday({last->second}));
}

Task<> AdService::Watch()
{
    if (IsNoAdsOfferDue())
    {
        Task<> answered = Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Offer_NoAds).WaitClosed();
        // Other things happen while this waits: he may go back to the login, which empties
        // request, or the save may change. Both are therefore looked at again below.
        co_await answered;
    }
    if (!request) // he has gone
        co_return;
    if (!HasToWatch())
    {
        // The same way as after a watched video, so a reward without a commercial counts towards
        // the daily limit too.
        GiveReward();
        co_return;
    }
    const std::string& name = request->adName;
    // Closing only marks the request and doesn't drop it, so a reward is paid whether it comes
    // before or after AdClosed. The callbacks hold copies of the name, since request may be empty
    // by the time they run.
    const AdCallbackEvents callbacks = {
        {AdEventType::AdStarted, Tells(name, "STARTED")},
        {AdEventType::AdEnded, Tells(name, "ENDED")},
        {AdEventType::AdClosed,
         [this](AdType, const std::string&)
         {
             if (request) // he is still here
                 request->isOver = true;
         }},
        {AdEventType::AdError,
         [this, tell = Tells(name, "")](AdType type, const std::string& error)
         {
             tell(type, error);
             OnFailure();
         }},
        {AdEventType::AdReward, [this, name, tell = Tells(name, "REWARDED")](AdType type, const std::string&)
         {
             tell(type, "");
             TellView(name, type);
             // Starts the gap that MayShowInterstitial keeps. Rewards given without a commercial
             // don't pass here and start none.
             SaveGameService::SaveData().lastRewardedAdTimeStamp = Service::Get<TimeService>().TimeUTC().ticks;
             GiveReward();
         }}};
    AdManager::Instance()->ShowAd(AdType::RewardedVideo, callbacks, ToText(request->placement));
}

// The present, today's count and whatever the till has changed are written at the end of this frame.
void AdService::GiveReward()
{
    // Taken out before anything is paid: a second AdReward finds nothing, and giveReward may
    // already ask for the next video.
    const std::optional<Request> paid = std::exchange(request, {});
    if (!paid)
        return;
    paid->giveReward();
    ++SaveOfToday().RewardedVideoDailyWatchCounts[paid->placement];
    SaveGameService::NoteDeed();
    SaveGameService::SaveGame();
    EventManager::FireGuarded(RewardedVideoSuccessEvent{}, this);
}

void AdService::OnFailure()
{
    // After the closing an error is no news to the player, so he is told only while the video
    // isn't over. Either way the request goes, and a later reward pays nothing.
    if (request && !request->isOver)
        EventManager::FireGuarded(TextNotificationData{"Ad_Failed"}, this);
    request.reset();
}

// Interstitials

bool AdService::MayShowInterstitial() const
{
    const UserCoreData& save = SaveGameService::SaveData();
    const double sinceReward =
        (Service::Get<TimeService>().TimeUTC() - DateTime{save.lastRewardedAdTimeStamp}).TotalSeconds();
    // With a gap of 60 seconds, 59 is too soon and 60 is not. A negative time, when the clock
    // stands before the last reward, holds nothing back.
    const bool isTooSoon = sinceReward >= 0 && sinceReward < secondsBetweenRewardedAndInterstitials;
    // A filled whenInterstitialIsOver means that one is still running; a second would overwrite
    // the step its caller waits for.
    return adsEnabled_Interstitial && RemoteConfigService::Number("ads_interstitials_enabled", 1) != 0 &&
           !BalanceBot::IsBalanceBotRunning && !save.IAP_NoInterstitials && !isTooSoon &&
           Openings::IsOpen(Feature::Interstitials) && !whenInterstitialIsOver;
}

// Whoever waits goes on once, whatever becomes of it.
void AdService::ShowInterstitial(PlacementId placement, Callback<void()> whenOver)
{
    // The caller goes on at once when there is nothing to show, so he needn't ask beforehand.
    if (!MayShowInterstitial())
        return whenOver();
    request.reset(); // it pays nothing
    whenInterstitialIsOver = std::move(whenOver);
    const std::string name = ToText(placement);
    // Reported before the attempt, so a show that is refused leaves STARTED followed by FAILED.
    Tells(name, "STARTED")(AdType::Interstitial, "");
    const AdEventDel closed = [this, name](AdType type, const std::string&)
    {
        Tells(name, "COMPLETED")(type, "");
        TellView(name, type);
        EndInterstitial();
    };
    const AdEventDel failed = [this, name](AdType type, const std::string&)
    {
        Tells(name, "FAILED")(type, "");
        EndInterstitial();
    };
    // ShowAd can refuse without any event, for example in the buffer period. Its false is then the
    // only sign, and without this call the caller would wait forever.
    if (!AdManager::Instance()->ShowAd(AdType::Interstitial,
                                       {{AdEventType::AdClosed, closed}, {AdEventType::AdError, failed}}, name))
        failed(AdType::Interstitial, "");
}

void AdService::EndInterstitial()
{
    // Emptied before the call, because MayShowInterstitial refuses while it is filled and the step
    // may lead to another interstitial.
    std::exchange(whenInterstitialIsOver, {})();
}

// The offer wall: what was earned there waits until the game asks.

void AdService::ShowOfferWall()
{
    AdManager::Instance()->ShowAd(AdType::Offerwall,
                                  {{AdEventType::AdEnded, [this](AdType, const std::string&) { CheckOfferWall(); }}},
                                  ToText(PlacementId::STORE_OFFERWALL));
}

void AdService::CheckOfferWall()
{
    // One question at a time: as long as the last one isn't completed, no new one is asked. The
    // currency display has to be visible, so that the payment is seen.
    if (!AdManager::HasInstance() || !Service::Get<DunmarrowUIPanelService>().IsHUDActive(HUDElements::Currency) ||
        (offerWallReward && !offerWallReward->Completed()))
        return;
    offerWallReward = AdManager::Instance()->GetAdRewardAsync(AdType::Offerwall);
    if (!offerWallReward)
        return;
    offerWallReward->OnSuccessResult([this](const AdReward& reward) { PayOfferWall(reward); });
    offerWallReward->OnError([](const std::string& error) { Log::Error("Get offer wall reward error: " + error); });
}

void AdService::PayOfferWall(const AdReward& reward)
{
    std::string& lastPaid = SaveGameService::SaveData().adOfferWallRewardId;
    // The same reward may be reported again by a later question, so its id is compared with the
    // last one paid. Only that one id is kept.
    if (reward.id == lastPaid)
        return;
    lastPaid = reward.id;
    ITill::Active->PayMoney(CurrencyTypes::Hard, reward.currencyAmount, "Ad", "OfferWall");
}
