/*
 * Holds the loading of services until the network is reachable and the disconnect panel is closed,
 * and listens for two events from then on. A player who signs out starts the same check once more,
 * this time with nobody waiting for it. An interruption shows the same panel with another
 * callback, which fires BootBackToLoginEvent instead of trying again.
 */
#include "game/backend/connection_event_handler_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/http.h"
#include "engine/loop/waits.h"
#include "game/backend/panels/pnl_disconnect.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(ConnectionEventHandlerService)
{
    c.Extends<IServiceAsync>();
    c.Namespace("Dunmarrow.Server");
    c.DependsOn<DunmarrowUIPanelService>();
}

Task<> ConnectionEventHandlerService::InitEssentials()
{
    co_await ValidateConnection();
    // Listening begins only when the first check is through, so neither event can bring up the
    // panel from here while the start still waits.
    EventManager::Listen<UserLoggingOutEvent>({this, [this] { ValidateConnection().Forget(); }});
    EventManager::Listen<ConnectionInteruptEvent>(
        {this, &ConnectionEventHandlerService::OnConnectionInterupt_PostLogin});
}

Task<> ConnectionEventHandlerService::ValidateConnection()
{
    while (!Http::IsNetworkReachable() ||
           Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Account_Disconnect))
    {
        OnConnectionInterupt_PreLogin();
        Log::Warning("No internet connection, showing error popup");
        std::function<bool()> isDismissed = [this] { return retryConnection; };
        co_await WaitUntil(isDismissed);
        co_await Delay(3);
    }
}

void ConnectionEventHandlerService::OnConnectionInterupt_PreLogin()
{
    // Reset before the panel shows: a true left from the round before would end the wait in
    // ValidateConnection at once.
    retryConnection = false;
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Disconnect>().Display([this] { retryConnection = true; });
}

void ConnectionEventHandlerService::OnConnectionInterupt_PostLogin()
{
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Disconnect>().Display(
        [this] { EventManager::FireGuarded(BootBackToLoginEvent{}, this); });
}
