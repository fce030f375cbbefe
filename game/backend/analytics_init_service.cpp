#include "game/backend/analytics_init_service.h"

#include "engine/core/value_types.h"
#include "engine/outside/patience.h"
#include "game/backend/analytics_listener_service.h"
#include "game/backend/connection_event_handler_service.h"

DESCRIBE(AnalyticsInitService)
{
    c.Extends<DunmarrowAsyncServiceBase>();
    c.Namespace("Dunmarrow.Analytics");
    c.DependsOn<AnalyticsListenerService, ConnectionEventHandlerService>();
}

Task<> AnalyticsInitService::InitEssentials()
{
    if (AnalyticsManager::Instance())
        co_await AnswersInTime("AnalyticsManager", [] { return AnalyticsManager::InitialisationComplete; });
    co_await DunmarrowAsyncServiceBase::InitEssentials();
}
