/*
 * Fires a GameLoadEvent when a service begins its first step and another when it reaches its last,
 * under a name taken from its scene object.
 */
#include "game/backend/dunmarrow_async_service_base.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "game/backend/analytics_init_service.h"
#include "game/backend/analytics_listener_service.h"
#include "game/backend/connection_event_handler_service.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"

DESCRIBE(DunmarrowAsyncServiceBase)
{
    c.Extends<QuilltonBehaviour, IServiceAsync>();
    c.Namespace("Quillton.GameFramework");
    c.DependsOn<AnalyticsInitService, AnalyticsListenerService, ServerService, ConnectionEventHandlerService>();
}

Task<> DunmarrowAsyncServiceBase::InitEssentials()
{
    ReportLoad("STARTED");
    co_return;
}

Task<> DunmarrowAsyncServiceBase::InitFinal()
{
    ReportLoad("COMPLETED");
    co_return;
}

void DunmarrowAsyncServiceBase::ReportLoad(const char* status)
{
    // A service that loads before the analytics are up goes unreported; the dependency on
    // AnalyticsInitService is there to prevent that.
    if (AnalyticsManager::InitialisationComplete)
        EventManager::FireGuarded(GameLoadEvent{ServiceName(), status, float(Time::SinceStart())}, this);
}

std::string DunmarrowAsyncServiceBase::ServiceName() const
{
    const std::string& name = GetObject().name;
    size_t first = name.find('_');
    if (first == std::string::npos)
        return name;
    // Takes what stands between the first underscore and the second, or the end if there is no
    // second. "SVC_CapoService_Main" gives "CapoService", then "Capo", then "capo_service". A name
    // without an underscore has been returned unchanged above.
    std::string part = name.substr(first + 1, name.find('_', first + 1) - first - 1);
    constexpr std::string_view service = "Service";
    for (size_t at = part.find(service); at != std::string::npos; at = part.find(service))
        part.erase(at, service.size());
    return ToLower(part) + "_service";
}
