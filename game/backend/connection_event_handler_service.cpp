#include "game/backend/connection_event_handler_service.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"

DESCRIBE(ConnectionEventHandlerService)
{
    c.Extends<IServiceAsync>();
    c.Namespace("Dunmarrow.Server");
}

Task<> ConnectionEventHandlerService::InitEssentials()
{
    co_await NextFrame();
}
