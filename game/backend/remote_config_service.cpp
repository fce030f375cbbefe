/*
 * Keeps the config values of one player in static fields, so that anybody can ask for them without
 * waiting. Each login event starts a fetch, which gets values.json through ResourcesAPI, sets the
 * values for everybody and then those of the player's group over them, and fires
 * RemoteConfigFetchedEvent. The values belong to the account in player: when another one logs in,
 * they are emptied before the request goes out. Where nothing has come, the default that the asker
 * names holds.
 */
#include "game/backend/remote_config_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/outside/reports.h"
#include "game/backend/resources_api.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"
#include "game/records/loc_id.h"

#include <algorithm>

DESCRIBE(RemoteConfigService)
{
    c.Extends<IServiceAsync>();
    c.Namespace("Dunmarrow.Server");
}

// The first is a key among the config values and the name of the reported property. The second is
// a key in the device's preferences, which outlast the run.
static constexpr const char* splitTestKey = "split_test_name";
static constexpr const char* lastSplitTestKey = "LAST_SPLIT_TEST_NAME";

// Asking

double RemoteConfigService::Multiplier(std::string_view key)
{
    // A value of 25 gives 10, and 0 gives 0.1, so a price that is multiplied doesn't vanish.
    return std::clamp(Number(key, 1), 0.1, 10.0);
}

double RemoteConfigService::Number(std::string_view key, double otherwise)
{
    auto found = configDictionary.find(key);
    return found != configDictionary.end() && found->second.isNumber ? found->second.doubleValue : otherwise;
}

std::string RemoteConfigService::Text(std::string_view key, std::string_view otherwise)
{
    auto found = configDictionary.find(key);
    return found == configDictionary.end() ? std::string(otherwise) : found->second.stringValue;
}

std::string RemoteConfigService::SplitTestName()
{
    return Preferences::GetText(lastSplitTestKey);
}

// Setting

void RemoteConfigService::SetRemoteConfigValue(const std::string& key, RemoteConfigValue value)
{
    configDictionary[key] = std::move(value);
    // The value just set may be the one that noAdsPopupBehaviour is read from.
    RefreshCachedValues();
}

void RemoteConfigService::ForgetConfigValues()
{
    configDictionary.clear();
    noAdsPopupBehaviour = NoAdsPopupBehaviour::CityFourOnwards;
    // With no player noted, InitRemoteConfig takes the next login for a change of account, but
    // leaves the group that the device remembers.
    player.clear();
}

void RemoteConfigService::LoadDebugDefaultConfigValues()
{
    configDictionary.clear();
    for (const auto& [key, text] : {std::pair("iap_price_gold_ultra", "0"),
                                    {"hc_price_instant_cash_12hour", "0"},
                                    {"content_change_starter_pack_high", "0"},
                                    {"economy_change_city_first_building_unlock_multiplier", "1"},
                                    {"economy_change_mansion_roses_multiplier", "1"},
                                    {"ads_interstitials_enabled", "1"},
                                    {"difficulty_mission_cash_multiplier", "1"},
                                    {"difficulty_shootout_enemy_health_multiplier", "1"},
                                    {"city_shootouts_reset_health", "0"}})
        configDictionary[key] = RemoteConfigValue::FromFallback(text);
}

// A text that names no member leaves the last one.
void RemoteConfigService::RefreshCachedValues()
{
    if (auto behaviour = EnumFromText<NoAdsPopupBehaviour>(Text("no_ads_popup_behaviour")))
        noAdsPopupBehaviour = *behaviour;
}

static std::string TextOf(const Json& value)
{
    // A text comes without its quotes and all else as JSON writes it, so 2 and "2" end up as the
    // same value.
    return value.IsText() ? value.AsText() : value.Dump();
}

// Each group takes its share of the hundred numbers, in the order in which they stand there.
static const std::pair<std::string, Json>* FindGroup(const Json& groups, int playerNumber)
{
    // With shares of 10 and 25 the first group gets the numbers 0 to 9, the second 10 to 34, and
    // 35 to 99 get none. A negative share counts as 0. The answer points into groups, which has to
    // outlive it.
    double end = 0;
    for (const auto& group : groups.All())
    {
        end += std::max(group.second["share"].AsDouble(), 0.0);
        if (playerNumber < end)
            return &group;
    }
    return nullptr;
}

void RemoteConfigService::ReadConfigValues(std::string_view text, int playerNumber)
{
    // Parsed as a whole before a value is set, so a text that is no JSON changes nothing.
    const Json file = Json::Parse(text, "values.json", JsonStyle::Content);
    auto set = [](const Json& values)
    {
        for (const auto& [key, value] : values.All())
        {
            Log::Info(Format("RemoteConfigService - setting kvp: [{0}]:[{1}]", key, TextOf(value)));
            configDictionary[key] = RemoteConfigValue::FromRemote(TextOf(value));
        }
    };
    set(file["values"]);
    // Erased after the common values are set: a player without a group must keep neither the name
    // from an earlier login nor one that stands among them.
    configDictionary.erase(splitTestKey);
    // The group's values come second and win: a key that is 1 for everybody and 2 in the group
    // holds 2. The group's name is set last, so none of its values can replace it.
    if (const auto* group = FindGroup(file["groups"], playerNumber))
    {
        set(group->second["values"]);
        configDictionary[splitTestKey] = RemoteConfigValue::FromRemote(group->first);
    }
    RefreshCachedValues();
}

// The fetch

Task<> RemoteConfigService::InitEssentials()
{
    // The values are static and would outlive the service, so each start empties them. The start
    // doesn't wait for the fetch, which begins only with a login.
    ForgetConfigValues();
    EventManager::Listen<UserLoggedInEvent>({this, [this] { fetch = InitRemoteConfig(); }});
    co_return;
}

static int PlayerNumber(const std::string& accountId)
{
    // The same account gets the same number at each login and so stays in its group while the
    // shares stay. The cast comes before the remainder: a hash of -1 becomes 4294967295 and gives
    // 95, where -1 would lie below 0 and fall to the first group that has a share.
    return int(std::uint32_t(LocKeyHash(accountId)) % 100);
}

// So that reports can be told apart by when somebody began, and by chance.
static void SetInitialUserProperties(const ServerUser& user)
{
    // Milliseconds since the start of 1970: an account made one day after it gives 86400000.
    const std::string created = ToText(std::int64_t((user.Created - DateTime::From(1970, 1, 1)).TotalSeconds() * 1000));
    Reports::Write(ReportServices::EventReports, "property",
                   {{"custom_first_open_a", created},
                    {"custom_first_open_b", created},
                    {"custom_random_number", ToText(PlayerNumber(user.UserMasterId))}});
}

// None when the server doesn't answer. It needn't have any values.
static Task<std::optional<std::string>> FetchValues()
{
    const Task<std::optional<std::vector<FileLocation>>> list = ResourcesAPI::GetItemList();
    const std::optional<std::vector<FileLocation>> files = co_await list;
    if (!files)
        co_return std::nullopt;
    const auto values = std::ranges::find(*files, "values.json", &FileLocation::FileName);
    // A server without the file has answered: the empty object adds no values and puts the player
    // in no group. Nullopt would count as a failed fetch.
    if (values == files->end())
        co_return "{}";
    const Task<std::optional<std::string>> download = ResourcesAPI::GetItem(*values);
    const std::optional<std::string> text = co_await download;
    co_return text;
}

Task<> RemoteConfigService::InitRemoteConfig()
{
    const ServerUser user = ServerService::User().UserData;
    if (ServerService::User().IsNewUser())
        SetInitialUserProperties(user);
    if (player != user.UserMasterId) // they were somebody else's
    {
        // At the first login of a run nobody is noted yet. The remembered group may well be this
        // player's, so it stays until his values are read.
        if (!player.empty())
            Preferences::DeleteKey(lastSplitTestKey);
        ForgetConfigValues();
    }
    // Set after ForgetConfigValues, which empties it.
    player = user.UserMasterId;
    const Task<std::optional<std::string>> request = FetchValues();
    const std::optional<std::string> text = co_await request;
    if (!text) // all stays as it was, and the device remembers his group
        co_return;
    try
    {
        ReadConfigValues(*text, PlayerNumber(player));
        // Written also when it is empty, so a player who is no longer in a group loses the old
        // name. If reading fails, this is passed over and the old name stays.
        Preferences::SetText(lastSplitTestKey, Text(splitTestKey));
    }
    catch (const Error& error)
    {
        Log::Error(Format("The remote config stays as it was: {0}", error.what()));
    }
    // Reached also when the text couldn't be read: the report then has the remembered group, and
    // listeners go on with the values that stand. Without an answer from the server neither
    // happens.
    Reports::Write(ReportServices::EventReports, "property", {{splitTestKey, SplitTestName()}});
    EventManager::FireGuarded(RemoteConfigFetchedEvent{}, this);
}
