/*
 * Turns a set of named values into one JSON text, which holds their Base64 form and a salted
 * digest, and back again. Reading goes from Decode, which works on its own data, to Adopt, which
 * puts the outcome into the shared savedValues and loadState; writing stamps the values with time
 * and version and then seals them. Getters and setters throw until a read has moved loadState away
 * from Unloaded. No lock guards the shared values, so Adopt, the setters and the call to
 * StateMaker belong on one thread.
 */
#include "game/state/hashed_dict.h"

#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/device/bytes.h"
#include "engine/device/settings.h"
#include "engine/loop/time.h"
#include "game/records/current_bundle_version.h"

static constexpr std::string_view dataKey = "33AD5861-53ED-49D4-BD2D-6899CC77DA3B";
static constexpr std::string_view digestKey = "af3a0711-49c8-41c2-a037-e4a2c8169181";

static Json savedValues = Json::NewObject();
static LoadResult loadState = LoadResult::Unloaded;

struct HashedDictSettings
{
    static void Describe(Class<HashedDictSettings>& c) { c.Field("salt", &HashedDictSettings::salt); }

    std::string salt;
};

// Without its salt the container refuses to work: whatever it wrote could never be read again.
static const std::string& Salt()
{
    static HashedDictSettings settings;
    // Later calls find the salt filled and read no settings. That is why Prepare goes first:
    // Decode and Seal may run on another thread and then merely look at it.
    if (settings.salt.empty())
        ReadSettings("HashedDict", ClassOf<HashedDictSettings>(), &settings);
    if (settings.salt.empty())
        throw InvalidOperationError("The save container has no salt");
    return settings.salt;
}

// Takes its own copy so that the salt can be appended in place. The digest is the Base64 of the
// SHA-256 of data plus salt.
static std::string Digest(std::string data)
{
    return Bytes::ToBase64(Bytes::Sha256(data += Salt()));
}

static void NeedRead()
{
    if (loadState == LoadResult::Unloaded)
        throw InvalidOperationError("State not loaded yet!");
}

static Json ParseObject(std::string_view text)
{
    Json json = Json::Parse(text);
    // Null passes here, since both callers treat it as a failure of their own.
    if (!json.IsObject() && !json.IsNull())
        throw Error(Format("expected an object, found {0}", json.KindName()));
    return json;
}

// "1.12.3" gives 1, 12, 3. Empty pieces are skipped, so "1..2" gives 1, 2.
static std::vector<int> VersionParts(std::string_view version)
{
    std::vector<int> parts;
    while (!version.empty())
    {
        size_t dot = std::min(version.find('.'), version.size());
        if (dot > 0)
            parts.push_back(ParseInvariantCulture::Int(version.substr(0, dot)));
        version.remove_prefix(std::min(dot + 1, version.size()));
    }
    return parts;
}

static LoadResult JudgeVersion(std::string_view stored)
{
    std::vector<int> theirs = VersionParts(stored), ours = VersionParts(CurrentBundleVersion::Version);
    // Only the parts that both versions have count: 1.4 against 1.4.2 is Loaded, not
    // FutureVersion. Numbers are compared, not letters, so 1.10 is later than 1.9.
    size_t count = std::min(theirs.size(), ours.size());
    if (count == 0)
        throw Error("Failed to deserialise the data");
    theirs.resize(count);
    ours.resize(count);
    return theirs > ours ? LoadResult::FutureVersion : LoadResult::Loaded;
}

static std::string ValueText(const Json& value)
{
    if (value.IsText())
        return value.AsText();
    if (value.IsArray() || value.IsObject())
        throw Error(Format("expected a text or a number, found {0}", value.KindName()));
    return value.IsNull() ? "" : value.IsBool() ? ToText(value.AsBool()) : value.Dump();
}

// Finds out what kind of text the values come from, before they are taken over.
static LoadResult Judge(const Json& container, const std::string& data, const Json& values)
{
    const Json* digest = container.Find(digestKey);
    if (digest && digest->AsText() != Digest(data))
        return LoadResult::Modified;
    // Has to come before the search for a version, which needs an object. The mark in front of the
    // message tells whether there was a digest.
    if (values.IsNull())
        throw Error(digest ? "- Failed to deserialise the data" : "~ Failed to deserialise the data");
    // Only protected texts know their version.
    const Json* version = values.Find("AppVersion");
    // One without the other counts as Modified. With neither, the text is Unknown and not reported
    // as forged.
    if (bool(digest) != bool(version))
        return LoadResult::Modified;
    return version ? JudgeVersion(ValueText(*version)) : LoadResult::Unknown;
}

void HashedDict::Prepare()
{
    Salt();
}

HashedDict::Decoded HashedDict::Decode(std::string_view text, LoadResult cleared)
{
    Decoded decoded;
    try
    {
        Json container = text.empty() ? Json::NewObject() : Json::Parse(text);
        if (!container.IsObject())
            throw Error(Format("expected an object, found {0}", container.KindName()));
        for (const auto& [key, value] : container.All())
            if (!value.IsText() && !value.IsNull())
                throw Error(Format("'{0}': expected a text, found {1}", key, value.KindName()));

        std::string data = Bytes::FromBase64(container[dataKey].AsText());
        // Decoded starts out as Empty with no values, so returning it untouched means that nothing
        // was stored.
        if (Trim(data).empty())
            return decoded;
        Json values = ParseObject(data);
        LoadResult judged = Judge(container, data, values);
        // Noted before the values may be dropped, so that Adopt reports the change even when
        // Modified is among the states to clear.
        decoded.isForged = judged == LoadResult::Modified;
        // True when the judged flag is contained in cleared. With Unknown and Modified to clear, 4
        // + 32 = 36: Modified gives 32 & 36 = 32 and is dropped, FutureVersion gives 16 & 36 = 0
        // and stays. What stays is reported as Loaded, whatever the verdict was.
        if ((int(judged) & int(cleared)) == int(judged))
            return decoded;
        decoded.values = std::move(values);
        decoded.result = LoadResult::Loaded;
    }
    catch (const Error& error)
    {
        // The failure travels as data, because Decode may run on another thread; Adopt does the
        // logging.
        decoded.values = Json::NewObject();
        decoded.result = LoadResult::Error;
        decoded.error = error.what();
    }
    return decoded;
}

LoadResult HashedDict::Adopt(Decoded decoded)
{
    if (decoded.isForged)
        Log::Error("[HashedDict] Detected that the loaded save data has been modified");
    if (!decoded.error.empty())
        Log::Error(
            Format("[{0}] Failed to Load the Player Prefs data for use. ERROR: {1}", "HashedDict", decoded.error));
    // The old values go whatever the outcome. After Error the container is empty yet open to
    // setters, so the next write carries nothing of what failed to load.
    savedValues = std::move(decoded.values);
    loadState = decoded.result;
    Log::Info(Format("[{0}] determined that data loaded is of state: <b>{1}</b>", "HashedDict", loadState));
    return loadState;
}

LoadResult HashedDict::ReadState(std::string_view text, LoadResult cleared)
{
    Prepare();
    return Adopt(Decode(text, cleared));
}

LoadResult HashedDict::LoadState()
{
    return loadState;
}

std::string HashedDict::GetString(std::string_view key, std::string_view otherwise)
{
    NeedRead();
    const Json* value = savedValues.Find(key);
    try
    {
        // A stored null reads as an empty text; otherwise is for a missing key, or for an array or
        // object, which is also logged.
        return value ? ValueText(*value) : std::string(otherwise);
    }
    catch (const Error& error)
    {
        Log::Error(Format("[{0}] Failed to convert '{1}' stored under '{2}' to a string. ERROR: {3}", "HashedDict",
                          value->Dump(), key, error.what()));
        return std::string(otherwise);
    }
}

void HashedDict::SetInt(std::string_view key, int value)
{
    NeedRead();
    savedValues.Set(key, value);
}

void HashedDict::SetString(std::string_view key, std::string value)
{
    NeedRead();
    savedValues.Set(key, std::move(value));
}

static void Stamp(Json& values)
{
    TimeSpan sinceEpoch = DateTime{Time::DeviceUtc()} - DateTime::From(1970, 1, 1);
    values.Set("LastTimeSaved", std::int32_t(sinceEpoch.ticks / TimeSpan::ticksPerSecond));
    // Judge looks for this name beside the digest. A sealed text without it would read back as
    // Modified.
    values.Set("AppVersion", std::string(CurrentBundleVersion::Version));
}

static std::string Seal(const Json& values)
{
    std::string data = values.Dump();
    // Base64 contains nothing that JSON must escape, so the text can be joined by hand. The digest
    // covers the plain data, as Judge checks it after decoding, and comes last because it takes
    // data over.
    std::string text = Format(R"({"{0}":")", dataKey) + Bytes::ToBase64(data);
    return text += Format(R"(","{0}":"{1}"})", digestKey, Digest(std::move(data)));
}

std::string HashedDict::EmptyState()
{
    Json values = Json::NewObject();
    Stamp(values);
    return Seal(values);
}

std::function<std::string()> HashedDict::StateMaker(std::string_view key, Json content)
{
    NeedRead();
    // Stamped now, so the text bears the time of this call and not that of the later sealing.
    Stamp(savedValues);
    Prepare();
    if (!key.empty())
        SetString(key, ""); // keeps its place

    // Copying a large value would hold the game.
    auto shared = std::make_shared<Json>(std::move(content));
    // The values are copied, so setters called afterwards don't change this text. The content is
    // shared, so copying the function doesn't copy it.
    return [values = savedValues, key = std::string(key), shared]() mutable
    {
        // The content goes in as a text, JSON within JSON: whoever reads it with GetString has to
        // parse it again.
        if (!key.empty())
            values.Set(key, shared->Dump());
        return Seal(values);
    };
}

std::string HashedDict::GetSerialisedData()
{
    return loadState == LoadResult::Unloaded ? "" : savedValues.Dump();
}

bool HashedDict::DeserialiseData(std::string_view text)
{
    savedValues = Json::NewObject();
    loadState = LoadResult::Empty;
    if (Trim(text).empty())
        return true;

    // Set ahead of the parsing, so that a null and an exception both leave Error and no values
    // behind.
    loadState = LoadResult::Error;
    try
    {
        Json values = ParseObject(text);
        if (values.IsNull())
            return false;
        savedValues = std::move(values);
        loadState = LoadResult::Loaded;
        return true;
    }
    catch (const Error& error)
    {
        Log::Error(Format("[{0}] Unable to deserialise the supplied preference data into a Dictionary<string, object>. "
                          "ERROR: {1}",
                          "HashedDict", error.what()));
        return false;
    }
}
