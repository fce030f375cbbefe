/*
 * Keeps the save in step with the running total of coins at the offer wall. CompleteOffer notes
 * coins as owed and asks the wall, and a login asks again. AskWall sends the total that should
 * have been reached, and AddToTotalCredits books the difference between the wall's answer and what
 * was collected before. Because totals are compared, an answer that comes twice adds nothing the
 * second time.
 */
#include "game/store/offerwall_service.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/outside/back_end.h"
#include "engine/outside/offer_wall.h"
#include "engine/scene/settings_assets.h"
#include "game/ads/ads_overrides.h"
#include "game/backend/server_service.h"
#include "game/city/offerwall_gold.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/generic_save_data.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(OfferwallService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<ServerService>();
}

void OfferwallService::InitFinal()
{
    EventManager::Listen<UserLoggedInEvent>({this, [this] { RequestRewards(); }});
}

bool OfferwallService::ShouldShowOfferwall()
{
    return SettingsAssets::Get<AdsOverrides>()->IsAdTypeEnabled(AdType::Offerwall);
}

// Coins that he has watched for, and that the wall hasn't confirmed yet
static constexpr const char* owedKey = "OfferWallOwes";

void OfferwallService::CompleteOffer()
{
    // Stored before the wall is asked, so the claim outlasts a failed request.
    GenericSaveData::SetInt(owedKey, GenericSaveData::GetInt(owedKey, 0) + OfferWall::coinsPerOffer);
    RequestRewards();
}

void OfferwallService::RequestRewards()
{
    if (ShouldShowOfferwall() && ServerService::UserLoggedIn())
        AskWall().Forget();
}

Task<> OfferwallService::AskWall()
{
    const std::string ticket = ServerService::Server().Ticket();
    // With 100 collected and 10 owed, the wall is told 110. If it answers 110, then 10 are booked
    // and nothing is owed any more.
    const int watchedFor = SaveGameService::SaveData().Offerwall_Total_Collected + GenericSaveData::GetInt(owedKey, 0);
    try
    {
        const int earned = co_await OfferWall::CountCoins(ticket, watchedFor);
        if (ServerService::UserLoggedIn() && ServerService::Server().Ticket() == ticket) // and not somebody else
            AddToTotalCredits(earned);
    }
    catch (const BackEndError& error)
    {
        // The owed coins stay as they are, and the next request reports them again.
        Log::Warning(Format("[OfferwallService] The wall doesn't answer: {0}", error.what()));
    }
}

void OfferwallService::AddToTotalCredits(int earnedSoFar)
{
    UserCoreData& save = SaveGameService::SaveData();
    const int credits = earnedSoFar - save.Offerwall_Total_Collected;
    if (credits <= 0)
        return;
    save.Offerwall_Total_Collected += credits;
    save.Offerwall_Rewards_Queue += credits;
    // The wall may confirm more than was owed here, so the rest stops at 0.
    GenericSaveData::SetInt(owedKey, std::max(GenericSaveData::GetInt(owedKey, 0) - credits, 0));
    SaveGameService::SaveGame();
    // With the store open the gold is claimed at once. Otherwise it stays in the queue.
    if (Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Store))
        ClaimOfferwallGold();
}
