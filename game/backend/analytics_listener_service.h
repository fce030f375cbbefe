#pragma once

#include "game/backend/analytics_manager.h"
#include "game/framework/services/service_kinds.h"

// Hears the game's events and reports them. All services wait for it, so it stands below most of those whose events it
// hears: what it makes of them is defined above, in game/reports.
class AnalyticsListenerService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<AnalyticsListenerService>& c);

    // With the state of the player, if that is asked for. The event's own parameters count where both have one.
    static void LogEvent(std::string name, bool attachDefaultParameters, AnalyticsServices services,
                         Json::Members parameters);
    // For developers: whether anything is reported.
    static bool CanPushAnalytics() { return canPushAnalytics; }
    static void SetCanPushAnalyticsEnabled(bool enabled) { canPushAnalytics = enabled; }

    void InitEssentials() override;
    void InitFinal() override {}

private:
    static void ListenToGame();
    static void AddDefaultParameters(Json::Members& parameters);

    static inline bool canPushAnalytics = true;
};
