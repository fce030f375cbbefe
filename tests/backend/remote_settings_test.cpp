/*
 * Checks how settings are read from text: a JSON text is applied as a whole or not at all, a
 * version is looked up among the production ones, and lines with commas become lists by column.
 * TillSettings stands in for a settings asset and counts how often it is told that it was
 * constructed.
 */
#include "game/backend/remote_settings_asset.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/records/current_bundle_version.h"
#include "game/state/remote_settings_service.h"

#include <gtest/gtest.h>

struct TillSettings : RemoteSettingsAsset
{
    static void Describe(Class<TillSettings>& c);
    void OnConstruction() override { ++constructions; }

    int coins = 5;
    std::vector<std::string> drawers = {"left", "right"};
    // This isn't among the described fields, so a text can't set it.
    int constructions = 0;
};

DESCRIBE(TillSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(coins, drawers);
}

TEST(RemoteSettingsTest, ATextReplacesAllThatItNamesOrNothing)
{
    Log::Capture log;
    TillSettings till;
    EXPECT_TRUE(till.ConstructDataFromJSON(R"({"coins": 7})"));
    EXPECT_EQ(till.coins, 7);
    EXPECT_EQ(till.drawers.size(), 2u);
    EXPECT_EQ(till.constructions, 1);

    // The last two are valid JSON with one good and one bad field each. Were fields applied as
    // they are read, coins would become 8 or drawers would shrink to one.
    for (const char* damaged :
         {"", "[]", "<html>", R"({"coins": 8, "drawers": 3})", R"({"drawers": ["top"], "coins": "many"})"})
    {
        EXPECT_FALSE(till.ConstructDataFromJSON(damaged)) << damaged;
        EXPECT_EQ(till.coins, 7) << damaged;
        EXPECT_EQ(till.drawers.size(), 2u) << damaged;
    }
    EXPECT_EQ(till.constructions, 1);
}

TEST(RemoteSettingsTest, PlayersHaveTheListedVersions)
{
    EXPECT_TRUE(ProductionBuildVersionSettings::IsBuildVersionProduction(std::string(CurrentBundleVersion::Version)));
    EXPECT_FALSE(ProductionBuildVersionSettings::IsBuildVersionProduction("1.5"));
}

TEST(RemoteSettingsTest, ATableIsReadByColumns)
{
    struct Case
    {
        std::vector<std::string> lines;
        const char* columns;
    };
    // An empty cell adds nothing, but a blank line ends the table, so "Red" after it is not read.
    // Of two columns with the same name the first counts, a short line leaves the later columns as
    // they are, and a column without a name is kept.
    for (const Case& c : std::initializer_list<Case>{
             {{"Jazz,News\r", "Blue,Noon\r", "Red,\r", "Late,Night"}, "Jazz: Blue Red Late; News: Noon"},
             {{"Jazz,News", "Blue,Noon", "  ", "Red,Night"}, "Jazz: Blue; News: Noon"},
             {{"Jazz,,Jazz,News", "Blue,x,Red,Noon"}, "Jazz: Blue; News: Noon"},
             {{"Jazz,News", "Blue"}, "Jazz: Blue; News:"},
             {{",News", "Blue,Noon"}, ":; News: Noon"},
             {{}, ""}})
    {
        auto text = [](const auto& column)
        { return column.first + ":" + Join(column.second, "", [](const std::string& value) { return " " + value; }); };
        EXPECT_EQ(Join(RemoteSettingsService::GetCategorisedstationData(c.lines), "; ", text), c.columns);
    }
}
