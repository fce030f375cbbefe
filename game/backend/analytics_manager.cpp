/*
 * Sends named events to the report services chosen for them. Initialise resets the shared state
 * and starts the session clock; InitialiseServices then asks for consent, writes the opening
 * report of each service and releases what was held. Until then SendAnalyticEvent keeps the share
 * of the app reports in heldEvents, while the other services get theirs at once. All this state is
 * static, so senders need no instance.
 */
#include "game/backend/analytics_manager.h"

#include "engine/core/value_types.h"
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "engine/outside/patience.h"
#include "engine/outside/reports.h"
#include "engine/scene/settings_assets.h"
#include "game/framework/start/tracking_consent.h"

DESCRIBE(AnalyticsOverrides)
{
    FIELDS(sendAnalyticsEvents, forceDebugBuild, enabledSystems, sendAppSessionEvents);
}

DESCRIBE(AnalyticsManager)
{
    c.Extends<Component>();
    c.Namespace("Quillton.Analytics");
}

// The settings must exist, since they are dereferenced unchecked. Callers get a reference and can
// change them through it.
AnalyticsOverrides& AnalyticsManager::Overrides()
{
    return *SettingsAssets::Get<AnalyticsOverrides>();
}

// The start

bool AnalyticsManager::Initialise()
{
    // If the base refuses, nothing below may run: the flags and the session clock are static and
    // would be reset for everybody.
    if (!ComponentSingleton::Initialise())
        return false;
    InitialisationComplete = false;
    isAppReady = false;
    timeOfSessionOpened = Time::Unscaled();
    AppFocus::Changed().Add(this, &AnalyticsManager::OnFocus);
    return true;
}

// Consent has to be given expressly: with nobody to ask, no answer in time or any other state,
// this is false.
static Task<bool> AskForConsent()
{
    TrackingConsent* consent = TrackingConsent::Instance();
    if (!consent)
        co_return false;
    const Task<ConsentState> answer = consent->PollTrackingConsent();
    const bool isKnown = co_await AnswersInTime("The consent to tracking", answer);
    // The result is read only if the answer is there; the order of the two conditions ensures
    // that.
    const bool isGiven = isKnown && answer.Result() == ConsentState::Authorized;
    co_return isGiven;
}

Task<> AnalyticsManager::InitialiseServices()
{
    // Consent comes first, because the reports below carry it.
    HasTrackingConsent = co_await AskForConsent();
    AdvertisingID = HasTrackingConsent ? "" : DEFAULT_ADVERTISING_ID; // there is none on a desktop
    Reports::Write(ReportServices::CampaignReports, "start", {{"tracking", HasTrackingConsent}});
    Reports::Write(ReportServices::EventReports, "start",
                   {{"environment", Overrides().forceDebugBuild ? "Dev" : "Live"}});
    Reports::Write(ReportServices::AppReports, "property", {{"allowPersonalAds", HasTrackingConsent}});
    // From here on new app events go straight out. Nothing is awaited between this and sending the
    // held ones.
    isAppReady = true;
    SendHeldEvents();
    InitialisationComplete = true;
}

// Events

bool AnalyticsManager::SendAnalyticEvent(std::string name, Json::Members parameters, AnalyticsServices services)
{
    // A service without a row here receives nothing, even when All is asked for.
    static constexpr std::pair<AnalyticsServices, ReportServices> known[] = {
        {AnalyticsServices::Events, ReportServices::EventReports},
        {AnalyticsServices::App, ReportServices::AppReports},
        {AnalyticsServices::Campaign, ReportServices::CampaignReports}};
    const AnalyticsOverrides& overrides = Overrides();
    // True means only that nothing was held back. It is also returned when reporting is off, the
    // name is empty or no receiver is left.
    if (!overrides.sendAnalyticsEvents || name.empty())
        return true;
    ReportServices receivers = ReportServices::None;
    // A service must be both asked for and enabled: Events and App make 10, and with only App
    // enabled, 10 & 8 leaves App.
    for (auto [wanted, service] : known)
        if ((services & overrides.enabledSystems & wanted) != AnalyticsServices::None)
            receivers = receivers | service;
    const bool isHeld = !isAppReady && (receivers & ReportServices::AppReports) != ReportServices::None;
    if (isHeld)
    {
        // These are copies, since the remaining receivers may still need both below.
        heldEvents.emplace_back(name, parameters);
        receivers = receivers & ~ReportServices::AppReports;
    }
    if (receivers != ReportServices::None)
        Reports::Write(receivers, std::move(name), std::move(parameters));
    return !isHeld;
}

void AnalyticsManager::SendHeldEvents()
{
    // The list is emptied before the first write, so each held event goes out once, in the order
    // of arrival.
    for (auto& [name, parameters] : std::exchange(heldEvents, {}))
        Reports::Write(ReportServices::AppReports, std::move(name), std::move(parameters));
}

bool AnalyticsManager::SendAnalyticEventWithTotalGamePlayTime(std::string name, Json::Members parameters)
{
    Json all(std::move(parameters));
    // Counted from Initialise or from the last return of the focus: opened at 100 and sent at 160
    // gives 60. Being set last, both times replace parameters of the same name.
    all.Set("sessionLength", float(Time::Unscaled() - timeOfSessionOpened));
    all.Set("totalGamePlayTime", float(Time::Now()));
    return SendAnalyticEvent(std::move(name), std::move(all.All()));
}

void AnalyticsManager::OnFocus(bool hasFocus)
{
    // Coming back opens a new session, so the time away isn't part of its length.
    if (hasFocus)
        timeOfSessionOpened = Time::Unscaled();
    else
        SendSessionEvent("appSessionSuspended");
}

void AnalyticsManager::SendSessionEvent(std::string name)
{
    // Session events from before the end of the start are dropped, not held.
    if (InitialisationComplete && Overrides().sendAppSessionEvents)
        SendAnalyticEventWithTotalGamePlayTime(std::move(name));
}
