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
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(OfferwallService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<ServerService>();
}

void OfferwallService::InitFinal()
{
    EventManager::Listen<UserLoggedInEvent>([this] { RequestRewards(); });
}

bool OfferwallService::ShouldShowOfferwall()
{
    return SettingsAssets::Get<AdsOverrides>()->IsAdTypeEnabled(AdType::Offerwall);
}

void OfferwallService::CompleteOffer()
{
    Ask(&OfferWall::CompleteOffer).Forget();
}

void OfferwallService::RequestRewards()
{
    if (ShouldShowOfferwall() && ServerService::UserLoggedIn())
        Ask(&OfferWall::CountCoins).Forget();
}

Task<> OfferwallService::Ask(Task<int> (*question)(std::string ticket))
{
    const std::string ticket = ServerService::Server().Ticket();
    try
    {
        const int earned = co_await question(ticket);
        if (ServerService::UserLoggedIn() && ServerService::Server().Ticket() == ticket) // and not somebody else
            AddToTotalCredits(earned);
    }
    catch (const BackEndError& error)
    {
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
    SaveGameService::SaveGame();
    if (Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Store))
        ClaimOfferwallGold();
}
