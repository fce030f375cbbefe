/*
 * Looks for this device's id in a list fetched over HTTP and keeps the verdict in static fields
 * that later calls reuse.
 */
#include "game/framework/start/debug_ad_id.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/device_info.h"
#include "engine/device/http.h"
#include "engine/outside/web_servers.h"

#include <algorithm>

static bool IsListed(const HttpResponse& response)
{
    // Throwing keeps a failed request apart from "not listed": only the first makes
    // SearchDebugUser ask again.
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
    // A failure sets both flags, so it doesn't count as an answer here.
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
    // Comes after the fields are set, so listeners read the new result, even when it is a failure.
    onDebugIdUpdated();
    co_return isDebugUser;
}
