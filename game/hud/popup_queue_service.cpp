#include "game/hud/popup_queue_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/framework/events/event_manager.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/generic_save_data.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_sources.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <numeric>

DESCRIBE(PopupQueueService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Oru.UI");
    c.Inject(&panelService);
    c.Inject(&timeService);
    c.InjectOptional(&PopupQueueService::offlineEarnings);
    c.InjectOptional(&PopupQueueService::starterPacks);
    c.InjectOptional(&PopupQueueService::boosts);
}

// Kept on the device
static constexpr std::string_view TimeOfLastPopupSaveKey = "PopupQueueLastTime";
static constexpr std::string_view PreviousQueueOrderSaveKey = "PopupQueueLastOrder";

void PopupQueueService::InitEssentials()
{
    EventManager::Listen<CityAtRestEvent>({this, &PopupQueueService::CheckForQueuedPopup});
    if (BalanceBot::IsBalanceBotRunning)
        return;
    for (PanelID id : {UIPanelIds::LoginRewardsFirstWeek, UIPanelIds::LoginRewards})
        priorityPopupQueue.push_back({id, [this, id] { return LoginRewardIsDue(id); }, {}});
    priorityPopupQueue.push_back({UIPanelIds::WhatsNew, {this, &PopupQueueService::NewsAreUnread}, {}});
    priorityPopupQueue.push_back({UIPanelIds::OfflineEarnings, {this, &PopupQueueService::OfflineEarningsAreDue}, [] {
                                      timeService->PayForAbsence();
                                  }});

    constexpr MiscRewards misc = MiscRewards::BuildingIncomeMultiplier;
    AddOffer(UIPanelIds::Offer_StarterPack, ToText(UIPanelIds::Offer_StarterPack),
             {this, &PopupQueueService::StarterPackIsNew}, [](IPopupOffer& panel) { panel.ShowStarterPacks(); });
    AddOffer(
        UIPanelIds::Offer_MiscPack, Format("{0}_{1}", UIPanelIds::Offer_MiscPack, misc),
        [this] { return boosts && !boosts->IsBoostActive(BoostType::IAP_BuildingIncome); },
        [](IPopupOffer& panel) { panel.ShowMiscPack(misc); });
    AddOffer(
        UIPanelIds::Offer_CityPack, ToText(UIPanelIds::Offer_CityPack),
        [] { return SaveGameService::SaveData().CityPackAvailable(); },
        [](IPopupOffer& panel) { panel.ShowCityPacks(); });
}

void PopupQueueService::AddOffer(PanelID id, std::string shownAs, Callback<bool()> condition,
                                 void (*show)(IPopupOffer&))
{
    auto whenOpened = [=]
    {
        SaveGameService::SaveData().SetPopupLastShownTime(shownAs, timeService->TimeUTC());
        if (auto panel = dynamic_cast<IPopupOffer*>(&panelService->GetPanel(id)))
            show(*panel);
    };
    auto isDue = [this, id, condition = std::move(condition)]
    { return dynamic_cast<IPopupOffer*>(&panelService->GetPanel(id)) && condition(); };
    popupQueue.push_back({id, isDue, whenOpened});
}

// Null where there is nothing to go by.
static Json ReadKept(std::string_view key, std::string_view caller)
{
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

void PopupQueueService::InitFinal()
{
    const DateTime now = timeService->TimeUTC();
    timeOfLastPopup = {ReadKept(TimeOfLastPopupSaveKey, "InitFinal").AsInt()};
    if (timeOfLastPopup > now || timeOfLastPopup < DateTime())
        timeOfLastPopup = {};

    queueOrderIndices.resize(popupQueue.size());
    std::iota(queueOrderIndices.begin(), queueOrderIndices.end(), 0);
    if (timeOfLastPopup.Day() != now.Day())
        return;
    auto kept = FromJson<std::vector<int>>(ReadKept(PreviousQueueOrderSaveKey, "TryFetchPriorQueueOrder"));
    if (std::ranges::is_permutation(kept, queueOrderIndices))
        queueOrderIndices = std::move(kept);
}

void PopupQueueService::CheckForQueuedPopup()
{
    if (BalanceBot::IsBalanceBotRunning || !popupsEnabled || TutorialState::FTUERunning ||
        panelService->PanelIsActive(UIPanelIds::Narrative))
        return;
    auto tryOpen = [this](const PopupInfo& popup) { return TryOpen(popup); };
    if (std::ranges::any_of(priorityPopupQueue, tryOpen))
        return;
    const double waited = (timeService->TimeUTC() - timeOfLastPopup).TotalMinutes(); // less than 0: the clock was ahead
    if (SaveGameService::SaveData().CityData.CityIndex < minCityNumberToShowPopups - 1 ||
        (waited >= 0 && waited < minutesBetweenPopups))
        return;
    auto next = queueOrderIndices.begin(), end = queueOrderIndices.end();
    next = std::find_if(next, end, [&](int offer) { return TryOpen(popupQueue[offer]); });
    if (next != end)
        std::rotate(next, next + 1, end);
}

bool PopupQueueService::TryOpen(const PopupInfo& popup)
{
    if (!popup.condition())
        return false;
    timeOfLastPopup = timeService->TimeUTC();
    LocalSaveData::SetString(TimeOfLastPopupSaveKey, ToJson(timeOfLastPopup.ticks).Dump());
    LocalSaveData::SetString(PreviousQueueOrderSaveKey, ToJson(queueOrderIndices).Dump());
    LocalSaveData::Save();
    panelService->Show(popup.popupId);
    popup.whenOpened();
    return true;
}

// Reasons

bool PopupQueueService::LoginRewardIsDue(PanelID id) const
{
    auto panel = dynamic_cast<const ILoginRewards*>(&panelService->GetPanel(id));
    return SaveGameService::SaveData().CityData.CityIndex > 1 && panel && panel->HasRewardsLeftToAttain() &&
           panel->IsRewardNowClaimable();
}

bool PopupQueueService::NewsAreUnread() const
{
    const std::vector<std::string>& seen = SaveGameService::SaveData().WhatsNewSeenVersions;
    return std::ranges::find(seen, CurrentBundleVersion::Version) == seen.end();
}

bool PopupQueueService::OfflineEarningsAreDue() const
{
    TimeSpan away;
    return offlineEarnings && offlineEarnings->QueryOfflineEarningsTime(away);
}

// It is offered once and never again.
bool PopupQueueService::StarterPackIsNew() const
{
    return starterPacks && starterPacks->StarterPackAvailable() &&
           !SaveGameService::SaveData().PopupLastShownTimes.contains(ToText(UIPanelIds::Offer_StarterPack));
}
