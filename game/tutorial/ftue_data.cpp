/*
 * Turns the JSON of lessons into FTUE_Data and tells whether one may begin or be left out. ReadAll
 * gives each file to Read, which writes out the short words of its steps with InFull before the
 * described fields are filled. Read may then put a pause in front and return a second lesson made
 * from the same file.
 */
#include "game/tutorial/ftue_data.h"

#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "game/backend/remote_config_service.h"

#include <algorithm>
#include <filesystem>

DESCRIBE(FTUE_Trigger)
{
    FIELDS(type, missionGuid, minimumCityIndex, ftue, weaponId, perkId, room, minAmount);
}

DESCRIBE(FTUE_Data)
{
    FIELDS(guid, again, waitsForAnswer, LegacyId, TriggerEvent, EventName, StartRequirements, SkipRequirements,
           skipBasedOnRemoteConfigKey, skipBasedOnRemoteConfigValue, Steps);
}

bool FTUE_Data::CanStart() const
{
    // An empty list passes here, while an empty SkipRequirements skips nothing.
    return std::ranges::all_of(StartRequirements, &FTUE_Trigger::IsPassed);
}

bool FTUE_Data::ShouldSkip() const
{
    // One more than the value that skips: for 1 the fallback is 2, so the fallback itself is never
    // a match.
    const double unset = skipBasedOnRemoteConfigValue + 1;
    return std::ranges::any_of(SkipRequirements, &FTUE_Trigger::IsPassed) ||
           RemoteConfigService::Number(skipBasedOnRemoteConfigKey, unset) == skipBasedOnRemoteConfigValue;
}

// Most steps are told in a word or two: what they point at, or whom they ask for it. Where one screen leads to the
// next, each may have a question of its own.
static Json InFull(const Json& step)
{
    Json::Members full;
    auto add = [&](Json::Members members) { std::ranges::move(members, std::back_inserter(full)); };
    // {"asks": "a", "until": ["b"]} becomes Type Darkenator, SelectMultiple true,
    // FireEventID_EventID ["a"] and WaitForEventIDs ["b"]. Other words pass unchanged.
    for (const auto& [word, value] : step.All())
        if (word == "asks")
            add({{"Type", "Darkenator"},
                 {"SelectMultiple", true},
                 {"FireEventID_EventID", value.IsArray() ? value : Json(Json::Array{value})}});
        else if (word == "points")
            add({{"Type", "Darkenator"}, {"Darkenator_TargetObjectName", value}});
        else if (word == "dark")
            add({{"PauseCurrentScene", value}, {"DarkenatorType", Json::Array{"Darkenate", "Point"}}});
        else
            add({{word == "until" ? "WaitForEventIDs" : word, value}});
    return full;
}

std::vector<FTUE_Data> FTUE_Data::Read(const Json& file, std::string_view name)
{
    Json members = file;
    if (Json* steps = members.Find("Steps"))
        std::ranges::transform(steps->Elements(), steps->Elements().begin(), &InFull);

    FTUE_Data lesson;
    lesson.name = name;
    ValueReader reader;
    FromJson(lesson, members, reader);
    // This moves every step of the file up by one: its step 0 is Steps[1]. FTUEService takes the
    // one off again in reports.
    if (lesson.BeginsWithWaiting())
        lesson.Steps.insert(
            lesson.Steps.begin(),
            {.Type = FTUE_Step_Type::WaitForSeconds, .isSavePoint = true, .WaitForSecond_SecondsToWait = 2});
    if (lesson.again.empty())
        return {lesson};
    // The copy keeps LegacyId, so an old save that knows the lesson completes both.
    FTUE_Data second = lesson;
    second.guid = lesson.again;
    second.name += " again";
    second.StartRequirements.push_back({.type = FTUE_Trigger_Type::SecondChance, .ftue = lesson.name});
    return {lesson, second};
}

std::vector<FTUE_Data> FTUE_Data::ReadAll()
{
    std::vector<FTUE_Data> all;
    // Each file has its own guard, so an exception costs only that file's lessons.
    for (const std::string& path : Content::List("tutorials", ".json"))
        RunGuarded("a lesson",
                   [&]
                   {
                       std::ranges::move(Read(Content::ReadJson(path), std::filesystem::path(path).stem().string()),
                                         std::back_inserter(all));
                   });
    return all;
}
