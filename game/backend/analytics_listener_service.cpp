/*
 * Decides which game events reach the analytics manager. InitEssentials starts the listening, and
 * LogEvent either drops an event or passes it on, with the player's state added on request.
 * Neither does anything while the balance bot runs.
 */
#include "game/backend/analytics_listener_service.h"

#include "engine/core/value_types.h"
#include "game/backend/connection_event_handler_service.h"
#include "game/backend/server_service.h"
#include "game/records/global_state.h"

DESCRIBE(AnalyticsListenerService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Analytics");
    c.DependsOn<ServerService, ConnectionEventHandlerService>();
}

void AnalyticsListenerService::InitEssentials()
{
    // Asked once, at the start. A bot that begins later is stopped by the check in LogEvent.
    if (!BalanceBot::IsBalanceBotRunning)
        ListenToGame();
}

void AnalyticsListenerService::LogEvent(std::string name, bool attachDefaultParameters, AnalyticsServices services,
                                        Json::Members parameters)
{
    if (!canPushAnalytics || BalanceBot::IsBalanceBotRunning)
        return;
    if (attachDefaultParameters)
    {
        Json all = Json::NewObject();
        // The defaults go in first so that the event's own values replace them: with 3 as the
        // default and 4 from the event, 4 is sent.
        AddDefaultParameters(all.All());
        for (auto& [parameter, value] : parameters)
            all.Set(parameter, std::move(value));
        parameters = std::move(all.All());
    }
    AnalyticsManager::SendAnalyticEvent(std::move(name), std::move(parameters), services);
}
