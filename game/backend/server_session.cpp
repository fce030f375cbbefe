/*
 * Holds what the adapters of a login share and checks what the back end answers. Call sends the
 * session's ticket with each request, and logs a BackEndError before passing it on. The version
 * lookup goes through a list of entries and picks one for the app.
 */
#include "game/backend/server_session.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/server/back_end.h"

#include <algorithm>

VersionLookup::VersionLookup(std::span<const Json> entries, const Version& app)
{
    const Json* best = nullptr;
    std::pair<Version, Version> bestRange;
    for (const Json& entry : entries)
    {
        VersionRange range(entry["AppVersionRange"].AsText());
        std::pair<Version, Version> candidate(range.minVersion, range.maxVersion);
        // Pairs compare by lowest version first: for app 1.6, the range 1.5 to 1.9 beats 1.0 to
        // 2.0. Of two equal ranges the earlier entry stays, since only a greater one replaces it.
        if (range.IsSupported(app, true) && (!best || candidate > bestRange))
        {
            best = &entry;
            bestRange = candidate;
        }
    }
    if (!best)
        throw InvalidOperationError("Could not find server version that supports app version: " + app.versionString);
    CloudScriptVersion = Version::FromNumber(std::uint32_t((*best)["CloudscriptRevision"].AsInt()), false);
    CatalogVersion = (*best)["CatalogVersion"].AsText();
    TitleDataVersion = Version((*best)["TitleDataVersionKey"].AsText());
}

std::string ToText(const VersionLookup& versions)
{
    return Format("Server versions ::: Cloudscript - {0}, Catalog - {1}, Title Data - {2}", versions.CloudScriptVersion,
                  versions.CatalogVersion, versions.TitleDataVersion);
}

Task<Json> ServerSession::Call(std::string operation, Json request)
{
    try
    {
        Json answer = co_await BackEnd::Call(operation, std::move(request), ticket);
        co_return answer;
    }
    catch (const BackEndError& error)
    {
        Log::Error(Format("Server returned with code: {0}. {1} in {2}\n{3}", error.httpCode, error.code, operation,
                          error.what()));
        throw;
    }
}

const std::string& NeedText(const Json& answer, std::string_view member)
{
    if (!answer[member].IsText())
        throw BackEndError(200, "InvalidAnswer", Format("The back end's answer has no {0}", member));
    // A reference into the answer, which has to outlive it; the same holds for NeedList.
    return answer[member].AsText();
}

const Json::Array& NeedList(const Json& answer)
{
    if (!answer.IsArray())
        throw BackEndError(200, "InvalidAnswer", "The back end's answer is no list");
    return answer.Elements();
}
