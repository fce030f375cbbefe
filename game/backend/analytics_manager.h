#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/core/json.h"
#include "game/framework/helpers/component_singleton.h"

// Who hears of an event. The two without a service select nobody.
ENUM(AnalyticsServices, None = 0, EngineAnalytics = 1, Events = 2, GameAnalytics = 4, App = 8, Campaign = 16,
     All = 2147483647);
FLAGS(AnalyticsServices);

// What is reported, in content/settings/AnalyticsOverrides.json.
class AnalyticsOverrides : public Object
{
public:
    static void Describe(Class<AnalyticsOverrides>& c);

    bool sendAnalyticsEvents = true; // off: nothing at all
    bool forceDebugBuild = false;    // for developers: the services keep their reports apart
    AnalyticsServices enabledSystems = AnalyticsServices::All;
    bool sendAppSessionEvents = true;
};

// The way to the services that hear about the game, from wherever something happens:
//     AnalyticsManager::SendAnalyticEvent("firstInteraction", {{"gameLoadTime", 3.5f}});
// engine/outside/reports.h says where that can be read.
class AnalyticsManager : public ComponentSingleton<AnalyticsManager>
{
public:
    static void Describe(Class<AnalyticsManager>& c);

    // False when one of the services doesn't take it, or not yet.
    static bool SendAnalyticEvent(std::string name, Json::Members parameters = {},
                                  AnalyticsServices services = AnalyticsServices::All);
    // The same to all, with how long the player has been here.
    static bool SendAnalyticEventWithTotalGamePlayTime(std::string name, Json::Members parameters = {});

    static void SendSessionEvent(std::string name); // of the end of a session, if those are wanted

    static AnalyticsOverrides& Overrides();

    static constexpr std::string_view DEFAULT_ADVERTISING_ID = "00000000-0000-0000-0000-000000000000"; // of nobody
    static inline std::string AdvertisingID{DEFAULT_ADVERTISING_ID};
    static inline bool HasTrackingConsent = false;
    static inline bool InitialisationComplete = false;

    bool Initialise() override;
    Task<> InitialiseServices(); // tells them whose game it is. Until then events for the app reports are held back

private:
    void OnFocus(bool hasFocus);
    static void SendHeldEvents();

    static inline bool isAppReady = false;
    static inline std::vector<std::pair<std::string, Json::Members>> heldEvents; // until the app reports are ready
    static inline double timeOfSessionOpened = 0;
};
