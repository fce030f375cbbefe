#include "game/backend/server_service.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "game/backend/connection_event_handler_service.h"

DESCRIBE(ServerService)
{
    c.Extends<DunmarrowAsyncServiceBase, ILoadingScreenService>();
    c.Namespace("Dunmarrow.Server");
    c.DependsOn<ConnectionEventHandlerService>();
}

Task<> ServerService::InitEssentials()
{
    userLoggedIn = false; // whoever was here before a restart
    co_await NextFrame();
    ready = true;
    co_await DunmarrowAsyncServiceBase::InitEssentials();
}
