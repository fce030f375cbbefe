/*
 * Lists on a hidden screen the ids and switches with which the outside services run. Rows asks for
 * the values at the moment of the call and makes one line of text of each, so nothing is kept
 * between calls. Keys pass through IsSet, which lets out whether there is one and not what it is.
 */
#include "engine/core/value_types.h"
#include "game/ads/ad_user_service.h"
#include "game/backend/ad_integration_init_service.h"
#include "game/backend/analytics_manager.h"
#include "game/backend/server_service.h"
#include "game/framework/start/game_settings.h"
#include "game/records/current_bundle_version.h"
#include "game/reports/report_services.h"
#include "game/ui/screens/hidden_screen.h"

// By which ids the services outside know this game, and how they run.
class AnalyticsDebugMenu final : public HiddenScreen
{
public:
    static void Describe(Class<AnalyticsDebugMenu>& c);

protected:
    std::vector<std::string> Rows() const override;
};

DESCRIBE(AnalyticsDebugMenu)
{
    c.Extends<HiddenScreen>();
    c.Namespace("Quillton.Analytics");
}

// The key itself is nobody's business.
static const char* IsSet(std::string_view key)
{
    // A key that is missing and one that is empty look the same: both leave the row blank.
    return EnvironmentSettings::GetVariable(key, "").empty() ? "" : "set";
}

static const char* YesOrNo(bool value)
{
    return value ? "True" : "False";
}

std::vector<std::string> AnalyticsDebugMenu::Rows() const
{
    // User() is asked only when somebody is logged in; otherwise the id stays empty and its row
    // shows just the label.
    const std::string playerId =
        ServerService::UserLoggedIn() ? ServerService::User().UserData.UserMasterId : std::string();
    const std::string version(CurrentBundleVersion::Version); // they are part of the game
    // C++ can't add two plain literals, so a row whose value is a const char* starts from a
    // std::string. "Event Reports Live" is the opposite of forceDebugBuild.
    return {"Advertising ID: " + AnalyticsManager::AdvertisingID,
            std::string("Attribution Token: ") + IsSet("AttributionToken"),
            std::string("Attribution Sandbox: ") + YesOrNo(false),
            "Attribution ID: " + AdIntegrationInitService::AttributionId(),
            std::string("Commercials Key: ") + IsSet("CommercialsKey"),
            "Commercials UserID: " + AdUserService::UserId(),
            "App Reports ID: noappid",
            "Event Reports ID: " + playerId,
            std::string("Event Reports Live: ") + YesOrNo(!AnalyticsManager::Overrides().forceDebugBuild),
            std::string("Purchase Reports Key: ") + IsSet("PurchaseReportsKey"),
            std::string("Purchase Reports Debug: ") + YesOrNo(PurchaseReportsService::IsDebug()),
            "Commercials: " + version,
            "Event Reports: " + version};
}
