/*
 * Holds HashedDict to its save format: a JSON object with the values as Base64 under one key and,
 * if they are protected, a digest under a second one. Container builds such a text without
 * HashedDict, so writing and reading are both measured against something the class didn't make
 * itself. The dictionary is static and outlives a test, so each test first replaces its content
 * with a read.
 */
#include "game/state/hashed_dict.h"

#include "engine/core/date_time.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/bytes.h"
#include "engine/loop/time.h"
#include "game/records/current_bundle_version.h"

#include <gtest/gtest.h>

// The findings for which the values are to be cleared. With Error alone, changed values are
// loaded, as the end of AChangedLetterShows proves.
static constexpr LoadResult mask = LoadResult::Modified | LoadResult::Error;

// The container as other programs make it.
static std::string Container(const std::string& values, bool withDigest = true)
{
    Json container = Json::NewObject();
    container.Set("33AD5861-53ED-49D4-BD2D-6899CC77DA3B", Bytes::ToBase64(values));
    // The digest is taken over the plain values with a fixed text behind them, not over their
    // Base64 form.
    if (withDigest)
        container.Set("af3a0711-49c8-41c2-a037-e4a2c8169181",
                      Bytes::ToBase64(Bytes::Sha256(values + "d5e58568-4964-484e-a6bb-ea2942de625b")));
    return container.Dump();
}

TEST(HashedDict, WritesTheTextThatItReads)
{
    // Noon on 29 February 2024 is 1709208000 in seconds since 1970, the LastTimeSaved expected
    // below.
    Time::SetDeviceUtc(DateTime::From(2024, 2, 29, 12).ticks);
    HashedDict::ReadState("", mask);
    // Quotes and a backslash have to be escaped once more inside the values, while letters beyond
    // ASCII stay as they are.
    HashedDict::SetString("CoreData", "{\"name\":\"Käse \\ 金\"}");
    HashedDict::SetInt("Count", -3);
    std::string text = HashedDict::GetState();
    // Compared as a whole text, because the digest depends on each byte: members in the order they
    // were set, then the time and the version that GetState adds.
    EXPECT_EQ(text, Container("{\"CoreData\":\"{\\\"name\\\":\\\"Käse \\\\ 金\\\"}\",\"Count\":-3,"
                              "\"LastTimeSaved\":1709208000,\"AppVersion\":\"" +
                              std::string(CurrentBundleVersion::Version) + "\"}"));

    // Empties the dictionary, so that what is found afterwards can only come from the text.
    EXPECT_EQ(HashedDict::ReadState("", mask), LoadResult::Empty);
    EXPECT_EQ(HashedDict::GetString("CoreData", "none"), "none");
    EXPECT_EQ(HashedDict::ReadState(text, mask), LoadResult::Loaded);
    EXPECT_EQ(HashedDict::GetString("CoreData"), "{\"name\":\"Käse \\ 金\"}");
    // Written as a number without quotes, yet it can be asked for as a string.
    EXPECT_EQ(HashedDict::GetString("LastTimeSaved"), "1709208000");
}

TEST(HashedDict, TellsWhatItFound)
{
    // Version and digest belong together: values with both or with neither are loaded, values with
    // just one of them end as Empty with an error. A text without the expected key is Empty too,
    // but without an error. What can't be parsed, or has a version that isn't made of numbers, is
    // an Error.
    struct
    {
        const char* what;
        std::string text;
        LoadResult result;
        int errors;
    } cases[] = {
        {"no text", "", LoadResult::Empty, 0},
        {"an old build's text", R"({"SavedValues":"abc"})", LoadResult::Empty, 0},
        {"same version", Container(R"({"a":"x","AppVersion":"1.5.0"})"), LoadResult::Loaded, 0},
        {"newer version", Container(R"({"a":"x","AppVersion":"99.0.0"})"), LoadResult::Loaded, 0},
        {"short version", Container(R"({"a":"x","AppVersion":"1.5"})"), LoadResult::Loaded, 0},
        {"no version", Container(R"({"a":"x"})"), LoadResult::Empty, 1},
        {"empty version", Container(R"({"a":"x","AppVersion":"."})"), LoadResult::Error, 1},
        {"odd version", Container(R"({"a":"x","AppVersion":"1.x"})"), LoadResult::Error, 1},
        {"unprotected", Container(R"({"a":"x"})", false), LoadResult::Loaded, 0},
        {"unprotected with version", Container(R"({"a":"x","AppVersion":"1.5.0"})", false), LoadResult::Empty, 1},
        {"null values", Container("null"), LoadResult::Error, 1},
        {"values that are a list", Container("[1]"), LoadResult::Error, 1},
        {"no JSON", "{", LoadResult::Error, 1},
        {"not an object", "[]", LoadResult::Error, 1},
        {"a member that is no text", R"({"33AD5861-53ED-49D4-BD2D-6899CC77DA3B":5})", LoadResult::Error, 1},
        {"no Base64", R"({"33AD5861-53ED-49D4-BD2D-6899CC77DA3B":"%%%%"})", LoadResult::Error, 1},
    };
    for (const auto& c : cases)
    {
        Log::Capture log;
        // Otherwise the "x" of the case before could pass for this one's.
        HashedDict::ReadState("", mask);
        EXPECT_EQ(HashedDict::ReadState(c.text, mask), c.result) << c.what;
        EXPECT_EQ(log.Count(Severity::Error), c.errors) << c.what;
        EXPECT_EQ(HashedDict::GetString("a"), c.result == LoadResult::Loaded ? "x" : "") << c.what;
        EXPECT_TRUE(log.Has(Severity::Info, Format("is of state: <b>{0}</b>", c.result))) << c.what;
    }
}

TEST(HashedDict, AChangedLetterShows)
{
    std::string text = Container(R"({"cash":"100","AppVersion":"1.5.0"})");
    std::string changed = Container(R"({"cash":"900","AppVersion":"1.5.0"})", false);
    size_t digest = text.find(",\"af3a");
    // Drops the closing brace and puts the digest of the first text behind it, brace included:
    // values that say 900 with the digest for 100.
    changed = changed.substr(0, changed.size() - 1) + text.substr(digest);

    Log::Capture log;
    EXPECT_EQ(HashedDict::ReadState(changed, mask), LoadResult::Empty);
    EXPECT_TRUE(log.Has(Severity::Error, "[HashedDict] Detected that the loaded save data has been modified"));
    EXPECT_EQ(HashedDict::GetString("cash"), "");
    // Who doesn't ask for changed values to be cleared gets them.
    EXPECT_EQ(HashedDict::ReadState(changed, LoadResult::Error), LoadResult::Loaded);
    EXPECT_EQ(HashedDict::GetString("cash"), "900");
}

TEST(HashedDict, CarriesAlongWhatTheLastReadBrought)
{
    // SaveSync isn't touched below and still has to be in the next text.
    HashedDict::ReadState(Container(R"({"CoreData":"old","SaveSync":"{}","AppVersion":"1.4.0"})"), mask);
    HashedDict::SetString("CoreData", "new");
    HashedDict::ReadState(HashedDict::GetState(), mask);
    // CoreData and AppVersion are changed in their old places, and LastTimeSaved, which the first
    // text lacked, comes last. Its value depends on the clock, so the comparison stops before it.
    EXPECT_TRUE(HashedDict::GetSerialisedData().starts_with(Format(
        R"({"CoreData":"new","SaveSync":"{}","AppVersion":"{0}","LastTimeSaved":)", CurrentBundleVersion::Version)));
}
