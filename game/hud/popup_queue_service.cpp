/*
 * Registers popups with the doorman, each with a test whether it is due and a way to show it:
 * login rewards, news and offers. InitEssentials builds the list of offers; InitFinal then
 * restores the time of the last popup and the offers' turns before it registers anything. Each
 * VisitorEvent makes NoteTime store both on the device, so the pause holds over a restart. When an
 * offer was last shown is kept in the save instead, under its shownAs.
 */
#include "game/hud/popup_queue_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/global_state.h"
#include "game/state/generic_save_data.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/store/login_calendar.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_sources.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <numeric>

DESCRIBE(PopupQueueService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Oru.UI");
}

// Kept on the device
static constexpr std::string_view TimeOfLastPopupSaveKey = "PopupQueueLastTime";
static constexpr std::string_view PreviousQueueOrderSaveKey = "PopupQueueLastOrder";

void PopupQueueService::InitEssentials()
{
    constexpr MiscRewards misc = MiscRewards::BuildingIncomeMultiplier;
    // The stored turns are positions in this list, so moving its entries gives an order kept from
    // earlier in the day another meaning. An offer with a new shownAs counts as never shown.
    offers = {{.popupId = UIPanelIds::Offer_StarterPack,
               .products = "starter_",
               .shownAs = ToText(UIPanelIds::Offer_StarterPack),
               .show = [](IPopupOffer& panel) { panel.ShowStarterPacks(); },
               .comesOnce = true},
              {.popupId = UIPanelIds::Offer_MiscPack,
               .products = "double_income",
               .shownAs = Format("{0}_{1}", UIPanelIds::Offer_MiscPack, misc),
               .show = [](IPopupOffer& panel) { panel.ShowMiscPack(misc); }},
              {.popupId = UIPanelIds::Offer_CityPack,
               .products = "city_pack_",
               .shownAs = ToText(UIPanelIds::Offer_CityPack),
               .show = [](IPopupOffer& panel) { panel.ShowCityPacks(); }}};
}

void PopupQueueService::InitFinal()
{
    // Has to come before the offers are registered: their test reads the time and the turns, and
    // without this the turns would be empty.
    RestoreTimeAndTurns();
    // Leaves out everything below, the news and the offers as well as the presents.
    if (BalanceBot::RefusesPresents())
        return;
    auto isDue = [](const LoginCalendar& calendar)
    { return Openings::IsOpen(Feature::DailyPresents) && calendar.IsRewardNowClaimable(); };
    ExpectPopup(Visitor::LoginRewardsFirstWeek, UIPanelIds::LoginRewardsFirstWeek,
                [=] { return isDue(LoginCalendar::FirstWeek()); });
    ExpectPopup(Visitor::LoginRewards, UIPanelIds::LoginRewards, [=] { return isDue(LoginCalendar::Month()); });
    ExpectPopup(Visitor::News, UIPanelIds::WhatsNew, {this, &PopupQueueService::NewsAreUnread});
    // Doesn't go through ExpectPopup, because which panel to show is only settled when the offer
    // comes. OfferIsDue therefore looks at popupsEnabled itself.
    Doorman::Expect(Visitor::Offer,
                    {.isDue = {this, &PopupQueueService::OfferIsDue}, .show = {this, &PopupQueueService::ShowOffer}});
    EventManager::Listen<VisitorEvent>({this, [this] { NoteTime(); }});
    EventManager::Listen("OnCityChanged", {this, [this] { hasComeToCity = true; }});
}

void PopupQueueService::ExpectPopup(Visitor who, PanelID popup, Callback<bool()> isDue)
{
    // popupsEnabled is read whenever the doorman asks, so TogglePopupsEnabled also works on popups
    // that are registered already.
    Doorman::Expect(who, {.isDue = [this, isDue] { return popupsEnabled && isDue(); },
                          .show = [popup] { Service::Get<DunmarrowUIPanelService>().Show(popup); }});
}

// What must not be missed

bool PopupQueueService::NewsAreUnread() const
{
    const std::vector<std::string>& seen = SaveGameService::SaveData().WhatsNewSeenVersions;
    // Only this very version counts; having seen an older one doesn't help.
    return std::ranges::find(seen, CurrentBundleVersion::Version) == seen.end();
}

// Offers

// Null where there is nothing to go by.
static Json ReadKept(std::string_view key, std::string_view caller)
{
    // Text that can't be parsed is logged and then treated like a missing key, so the start goes
    // on with defaults.
    try
    {
        return LocalSaveData::HasStringKey(key) ? Json::Parse(LocalSaveData::GetString(key, ""), key) : Json();
    }
    catch (const JsonError& error)
    {
        Log::Error(Format("PopupQueueService.{0} Error: {1}", caller, error.what()));
        return {};
    }
}

void PopupQueueService::RestoreTimeAndTurns()
{
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    timeOfLastPopup = {ReadKept(TimeOfLastPopupSaveKey, "InitFinal").AsInt()};
    // A time in the future, as after the clock was set back, is dropped and counts as no popup
    // yet.
    if (timeOfLastPopup > now || timeOfLastPopup < DateTime())
        timeOfLastPopup = {};

    queueOrderIndices.resize(offers.size());
    std::iota(queueOrderIndices.begin(), queueOrderIndices.end(), 0);
    // The turns last for a day. On another day they begin again in the order of the list.
    if (!Service::Get<TimeService>().IsToday(timeOfLastPopup))
        return;
    auto kept = FromJson<std::vector<int>>(ReadKept(PreviousQueueOrderSaveKey, "TryFetchPriorQueueOrder"));
    // Taken only if it holds each present index once. For three offers [1, 2, 0] is good, while
    // [0, 1] from a shorter list or [0, 0, 1] is dropped and the plain order stays.
    if (std::ranges::is_permutation(kept, queueOrderIndices))
        queueOrderIndices = std::move(kept);
}

// The next offer keeps its distance from everything that comes by itself.
void PopupQueueService::NoteTime()
{
    timeOfLastPopup = Service::Get<TimeService>().TimeUTC();
    LocalSaveData::SetString(TimeOfLastPopupSaveKey, ToJson(timeOfLastPopup.ticks).Dump());
    // ShowOffer turns the order in memory only; here it gets stored.
    LocalSaveData::SetString(PreviousQueueOrderSaveKey, ToJson(queueOrderIndices).Dump());
    LocalSaveData::Save();
}

bool PopupQueueService::IsDue(const Offer& offer) const
{
    const auto& shown = SaveGameService::SaveData().PopupLastShownTimes;
    const auto last = shown.find(offer.shownAs);
    // For an offer that comes once, an entry of any age is enough. For the others only one from
    // the same UTC day counts: shown at 23:50, it may come again from midnight on.
    const bool hasCome = last != shown.end() && (offer.comesOnce || DateTime{last->second}.Date() ==
                                                                        Service::Get<TimeService>().TimeUTC().Date());
    // ShowOffer casts the same panel by reference, which would throw for one that is no
    // IPopupOffer, so such a panel is sorted out here.
    return !hasCome && dynamic_cast<IPopupOffer*>(&Service::Get<DunmarrowUIPanelService>().GetPanel(offer.popupId)) &&
           IStarterPacks::Active->CanPayFor(offer.products);
}

std::vector<int>::iterator PopupQueueService::NextOffer()
{
    // Takes the first one due in the order of turns. Those it passes over keep their place.
    return std::ranges::find_if(queueOrderIndices, [this](int index) { return IsDue(offers[size_t(index)]); });
}

// Whoever is busy in the city is left alone.
bool PopupQueueService::OfferIsDue()
{
    const double waited =
        (Service::Get<TimeService>().TimeUTC() - timeOfLastPopup).TotalMinutes(); // less than 0: the clock was ahead
    // The exchange must stay first: asking uses up the arrival, whatever the other tests say. If
    // he comes to the city after 15 of the 20 minutes, he gets no offer, and none after 20 either
    // until he arrives once more. Active is tested before NextOffer, because IsDue uses it.
    return std::exchange(hasComeToCity, false) && popupsEnabled && IStarterPacks::Active &&
           IStarterPacks::Active->IsOpen() && Openings::HasReached(minCityNumberToShowPopups) &&
           (waited < 0 || waited >= minutesBetweenPopups) && NextOffer() != queueOrderIndices.end();
}

void PopupQueueService::ShowOffer()
{
    // Counts on OfferIsDue having just said yes, since there must be an index to read.
    const auto next = NextOffer();
    const Offer& offer = offers[size_t(*next)];
    // Sends the chosen offer to the back: [0, 1, 2] with 1 chosen becomes [0, 2, 1]. The offer is
    // looked up before, because next points to another index afterwards.
    std::rotate(next, next + 1, queueOrderIndices.end());
    SaveGameService::SaveData().SetPopupLastShownTime(offer.shownAs, Service::Get<TimeService>().TimeUTC());
    offer.show(dynamic_cast<IPopupOffer&>(Service::Get<DunmarrowUIPanelService>().Show(offer.popupId)));
}
