/*
 * Starts the purchase and error reports from the two services' InitFinal. The purchase side waits
 * for a signed-in user, settles whether the session counts as debug, and writes "start" before
 * "user". The error side writes its own "start" and then lets the log hand it errors.
 */
#include "game/reports/report_services.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/http.h"
#include "engine/device/log_file.h"
#include "engine/outside/reports.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/analytics_init_service.h"
#include "game/backend/analytics_manager.h"
#include "game/backend/server_service.h"
#include "game/framework/services/service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/global_state.h"
#include "game/server/web_servers.h"
#include "game/store/store_manager.h"

#include <unordered_set>

// Purchases

DESCRIBE(PurchaseReportsService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Analytics");
    c.DependsOn<ServerService>();
}

void PurchaseReportsService::InitFinal()
{
    if (BalanceBot::IsBalanceBotRunning)
        return;
    // The handler is added before Begin runs, since Begin first waits for a login and InitFinal
    // doesn't wait for it.
    Service::Get<StoreManager>().OnPurchaseRecorded.Add([](const StorePurchaseEventArgs&)
                                                        { Reports::Write(ReportServices::PurchaseReports, "sync"); });
    Begin().Forget();
}

Task<> PurchaseReportsService::Begin()
{
    co_await WaitUntil(&ServerService::UserLoggedIn);
    const std::string playerId = ServerService::User().UserData.UserMasterId; // he may leave meanwhile
    const bool isDeveloper = ServerService::User().IsDevUser;
    const bool isLive = co_await IsLiveApp();
    // One reason is enough for debug: a developer's account, a version that isn't listed, or the
    // override. A player on a listed version without the override gives false.
    isDebug = isDeveloper || !isLive || AnalyticsManager::Overrides().forceDebugBuild;
    Reports::Write(ReportServices::PurchaseReports, "start", {{"debug", isDebug}});
    Reports::Write(ReportServices::PurchaseReports, "user", {{"playerId", playerId}});
}

Task<bool> PurchaseReportsService::IsLiveApp()
{
    const Task<HttpResponse> answer = Http::Get(ReleaseVersionsList::address).Response();
    const HttpResponse response = co_await answer;
    try
    {
        if (!response.Succeeded())
            throw Error(response.error);
        const Json list = Json::Parse(response.text);
        const Json* versions = list.Find("releaseVersionsArray");
        if (!versions || !versions->IsArray())
            throw Error("It lists no versions");
        // An entry has to equal the whole version, so "1.4" doesn't stand for "1.4.0". An empty
        // list gives false.
        co_return std::ranges::count(versions->Elements(), Json(CurrentBundleVersion::Version)) > 0;
    }
    catch (const Error& error)
    {
        Log::Error(Format("Failing over to Prod! Failed to fetch app release versions text file: {0}", error.what()));
    }
    // Reached after a caught error. A version that couldn't be looked up counts as live, so a
    // failed download alone never makes a player's session debug.
    co_return true;
}

// Errors

DESCRIBE(ErrorReportsSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(enabled);
}

DESCRIBE(ErrorReportsService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Analytics");
}

static std::unordered_set<std::string> reportedErrors; // of this start

static void ReportError(std::string_view text)
{
    // The second member is true just for a new text, so an error logged a hundred times gives one
    // report.
    if (reportedErrors.emplace(text).second)
        Reports::Write(ReportServices::ErrorReports, "error", {{"text", text}});
}

void ErrorReportsService::InitFinal()
{
    // Forgetting and unhooking come before the early return, so a repeated init with reports
    // disabled leaves no earlier hook behind.
    reportedErrors.clear();
    LogFile::TellErrors(nullptr);
    if (BalanceBot::IsBalanceBotRunning || !SettingsAssets::Get<ErrorReportsSettings>()->enabled)
        return;
    const bool isDev = ExternalSDKSettings::IsDevEnabled(SettingsAssets::Get<ExternalSDKSettings>());
    Reports::Write(ReportServices::ErrorReports, "start",
                   {{"environment", isDev ? "dev" : "production"},
                    {"release", Format("dunmarrow{0}@{1}", isDev ? "-dev" : "", CurrentBundleVersion::Version)}});
    // Hooked last, so that "start" is written ahead of the errors.
    LogFile::TellErrors(&ReportError);
}
