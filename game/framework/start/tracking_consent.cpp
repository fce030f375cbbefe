/*
 * Keeps the player's consent as a number in the preferences, and finds out whether this device is
 * on a list from a server. A consent poll reads the stored answer, shows the prompt only when that
 * is Unknown, and waits until a callback of the prompt has stored another one. The device look-up
 * keeps its result in static flags, which the key check reads, and signals when it is done.
 */
#include "game/framework/start/tracking_consent.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/device/device_info.h"
#include "engine/device/http.h"
#include "engine/device/preferences.h"
#include "engine/loop/waits.h"
#include "engine/ui/input.h"
#include "engine/ui/pointer.h"
#include "game/server/web_servers.h"

#include <algorithm>

DESCRIBE(TrackingConsent)
{
    c.Extends<Component>();
    c.Namespace("Quillton.Privacy");
    FIELDS(inGamePrompt);
}

static constexpr const char* RESULT_PREF_KEY = "Qn_PRIV_CONSENT_RESULT";

ConsentState TrackingConsent::GetConsentState() const
{
    // With nothing stored this is Denied, so PollTrackingConsent asks only when Unknown itself was
    // stored.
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
    // The stored answer also ends the wait of a poll, which would otherwise go on without a
    // prompt.
    DeclineTracking();
}

Task<ConsentState> TrackingConsent::PollTrackingConsent()
{
    auto isKnown = [this] { return GetConsentState() != ConsentState::Unknown; };
    // The exchange sets the flag while testing it, so of several polls that wait together only the
    // first opens the prompt.
    if (!isKnown() && !std::exchange(isAsking, true))
        RequestConsent();
    if (!isKnown())
        co_await WaitUntil(isKnown);
    isAsking = false;
    co_return GetConsentState();
}

static bool IsListed(const HttpResponse& response)
{
    // The catch in SearchDebugUser turns this into a failed attempt, which may be repeated.
    if (!response.Succeeded())
        throw Error(response.error);
    if (Trim(response.text).empty())
        return false; // no list is an answer as well
    Json list = Json::Parse(response.text);
    const Json::Array& identifiers = list["identifiers"].Elements();
    return std::ranges::find(identifiers, Json(DeviceId())) != identifiers.end();
}

Task<bool> DebugAdID::SearchDebugUser()
{
    // After a look-up without error the stored result is the answer; after a failed one the next
    // call asks again.
    if (HasCheckedForDebugUsers && !didErrorLastAttempt)
        co_return isDebugUser;
    Task<HttpResponse> answer = Http::Get(DebugDeviceList::address).Response();
    HttpResponse response = co_await answer;
    didErrorLastAttempt = false;
    try
    {
        isDebugUser = IsListed(response);
    }
    catch (const Error& error)
    {
        Log::Error(std::string("[Debug Lookup] failed to lookup identifer with error ") + error.what());
        isDebugUser = false;
        didErrorLastAttempt = true;
    }
    HasCheckedForDebugUsers = true;
    onDebugIdUpdated();
    co_return isDebugUser;
}

bool DebugAdID::WasKeyPressed(std::string_view key)
{
    return isDebugUser && Input::WasKeyPressed(key) && !Pointer::WantsText();
}
