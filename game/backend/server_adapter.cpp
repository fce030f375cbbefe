/*
 * Builds the adapters of one login attempt around a single shared session, then signs the device
 * in and fills that session with the versions that fit the app.
 */
#include "game/backend/server_adapter.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/device_info.h"
#include "engine/loop/time.h"
#include "game/records/current_bundle_version.h"

ServerAdapter::ServerAdapter()
    : session(New<ServerSession>()), Authentication(New<AuthenticationAdapter>(session)),
      UserData(New<UserDataAdapter>(session)), ServerScript(New<ServerScriptAdapter>(session)),
      Inventory(New<InventoryAdapter>(session, ServerScript))
{
}

Task<> ServerAdapter::Initialise(std::string userId)
{
    if (userId.empty())
        userId = DeviceId();
    // Comes first, because the calls below go out with the session's ticket.
    co_await Authentication->LoginAnonymous(userId);

    Json request = Json::NewObject();
    request.Set("Keys", Json::Array{"Versions"});
    Json titleData = co_await session->Call("TitleData", std::move(request));
    Json entries = Json::Parse(NeedText(titleData, "Versions"), "Versions");
    session->versions = VersionLookup(NeedList(entries), Version(CurrentBundleVersion::Version));
    Log::Info(ToText(session->versions));

    Json time = co_await session->Call("Time");
    // Takes off the time the program has run: at 5,000 s on the server and 20 s into the run, it
    // started at 4,980 s.
    serverStartTimeUTC = {time["Time"].AsInt() - TimeSpan::FromSeconds(Time::Unscaled()).ticks};
}
