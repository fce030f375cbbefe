#pragma once

#include "engine/core/json.h"
#include "engine/core/object.h"
#include "engine/loop/task.h"
#include "game/records/version.h"

#include <span>

// Which scripts, catalogue and title data of the back end fit a version of the app.
struct VersionLookup
{
    VersionLookup() = default;
    // The entry whose range holds the version: of several, the one that begins, then the one that ends at the highest.
    VersionLookup(std::span<const Json> entries, const Version& app);

    Version CloudScriptVersion;
    std::string CatalogVersion;
    Version TitleDataVersion;
};

std::string ToText(const VersionLookup& versions);

// What all adapters of one login attempt share.
class ServerSession : public Object
{
public:
    // Refusals are errors in the log, too. Whoever expects one asks the back end itself.
    Task<Json> Call(std::string operation, Json request = Json::NewObject());

    std::string ticket; // of the latest sign-in
    VersionLookup versions;
};

// The back end's texts and lists may be anything: a member that is missing or of another kind is a BackEndError.
const std::string& NeedText(const Json& answer, std::string_view member);
const Json::Array& NeedList(const Json& answer);
