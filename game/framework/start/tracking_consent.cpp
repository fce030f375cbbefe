#include "game/framework/start/tracking_consent.h"

#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/loop/waits.h"

DESCRIBE(TrackingConsent)
{
    c.Extends<Component>();
    c.Namespace("Quillton.Privacy");
    c.Field("inGamePrompt", &TrackingConsent::inGamePrompt);
}

static constexpr const char* RESULT_PREF_KEY = "Qn_PRIV_CONSENT_RESULT";

ConsentState TrackingConsent::GetConsentState() const
{
    return ConsentState(Preferences::GetInt(RESULT_PREF_KEY, int(ConsentState::Denied)));
}

void TrackingConsent::ConfirmTracking()
{
    Preferences::SetInt(RESULT_PREF_KEY, int(ConsentState::Authorized));
}

void TrackingConsent::DeclineTracking()
{
    Preferences::SetInt(RESULT_PREF_KEY, int(ConsentState::Denied));
}

void TrackingConsent::RequestConsent()
{
    if (inGamePrompt &&
        inGamePrompt->ShowDialog({this, &TrackingConsent::ConfirmTracking}, {this, &TrackingConsent::DeclineTracking}))
        return;
    Log::Error("TrackingConsent is unable to request tracking permission from the player. Assuming denied");
    DeclineTracking();
}

Task<ConsentState> TrackingConsent::PollTrackingConsent()
{
    auto isKnown = [this] { return GetConsentState() != ConsentState::Unknown; };
    if (!isKnown() && !std::exchange(isAsking, true))
        RequestConsent();
    if (!isKnown())
        co_await WaitUntil(isKnown);
    isAsking = false;
    co_return GetConsentState();
}
