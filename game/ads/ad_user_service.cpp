/*
 * Forms a prefixed id from the server's user id, and writes the bare one to the attribution report
 * whenever the login event comes. Startup only registers the listener and finishes without waiting
 * for a login.
 */
#include "game/ads/ad_user_service.h"

#include "engine/core/value_types.h"
#include "engine/outside/reports.h"
#include "game/backend/ad_integration_init_service.h"
#include "game/backend/analytics_init_service.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"

DESCRIBE(AdUserService)
{
    c.Extends<IServiceAsync>();
    c.DependsOn<AnalyticsInitService, AdIntegrationInitService>();
}

// The app reports give an installation no id of their own.
std::string AdUserService::UserId()
{
    // Asks for the login first, since the user record is read only after it.
    return ServerService::UserLoggedIn() ? "noappid__" + ServerService::User().UserData.UserMasterId : "";
}

Task<> AdUserService::InitEssentials()
{
    EventManager::Listen<UserLoggedInEvent>(
        [] {
            Reports::Write(ReportServices::Attribution, "user",
                           {{"playerId", ServerService::User().UserData.UserMasterId}});
        });
    co_return;
}
