/*
 * Brings up reporting while the game loads. InitEssentials first finds out whether developers are
 * playing, because the analytics manager reports its environment according to that. It then starts
 * the manager, subscribes to login and to the end of the game, fires the first loading event and
 * hands over to the base class.
 */
#include "game/backend/analytics_init_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/device_info.h"
#include "engine/loop/time.h"
#include "engine/outside/patience.h"
#include "engine/outside/reports.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "game/backend/ad_integration_init_service.h"
#include "game/backend/analytics_listener_service.h"
#include "game/backend/connection_event_handler_service.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/start/tracking_consent.h"
#include "game/records/game_events.h"

DESCRIBE(ExternalSDKSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(isDev);
}

DESCRIBE(AnalyticsInitService)
{
    c.Extends<DunmarrowAsyncServiceBase>();
    c.Namespace("Dunmarrow.Analytics");
    c.DependsOn<AnalyticsListenerService, ConnectionEventHandlerService, AdIntegrationInitService>();
}

static Task<> FindOutWhetherForDevelopers()
{
    const Task<bool> search = DebugAdID::SearchDebugUser();
    // Whether the answer came in time isn't looked at: the next line goes by what is known by
    // then.
    co_await AnswersInTime("The list of debug devices", search);
    // Either reason is enough. The flag is only raised here and never lowered, so a true from the
    // settings stays.
    if (DebugAdID::IsDebugUser() || ExternalSDKSettings::IsDevEnabled(SettingsAssets::Get<ExternalSDKSettings>()))
        AnalyticsManager::Overrides().forceDebugBuild = true;
}

Task<> AnalyticsInitService::InitEssentials()
{
    co_await FindOutWhetherForDevelopers();
    Log::Info("Initialising analytics");
    // Loading goes on without a manager, but then InitialisationComplete isn't set by this start,
    // and SendSessionEvent drops its events.
    if (AnalyticsManager* manager = AnalyticsManager::Instance())
        co_await manager->InitialiseServices();
    if (AnalyticsManager::Overrides().forceDebugBuild)
        Instantiate("framework/debug_banner", &GetObject());
    Reports::Write(ReportServices::AppReports, "property",
                   {{"device_region", DeviceRegion()}, {"device_language", DeviceLanguage()}});
    // The account id is read when the login is announced, not when this subscription is made.
    EventManager::Listen<UserLoggedInEvent>(
        [] {
            Reports::Write(ReportServices::AppReports, "user",
                           {{"playerId", ServerService::User().UserData.UserMasterId}});
        });
    EventManager::Listen<GameEndingEvent>([] { AnalyticsManager::SendSessionEvent("appSessionClosed"); });
    EventManager::FireGuarded(GameLoadEvent{"splash_screen", "STARTED", float(Time::SinceStart())}, this);
    co_await DunmarrowAsyncServiceBase::InitEssentials();
}
