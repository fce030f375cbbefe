#include "game/backend/remote_settings_asset.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"

#include <gtest/gtest.h>

struct TillSettings : RemoteSettingsAsset
{
    static void Describe(Class<TillSettings>& c);
    void OnConstruction() override { ++constructions; }

    int coins = 5;
    std::vector<std::string> drawers = {"left", "right"};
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

    for (const char* damaged :
         {"", "[]", "<html>", R"({"coins": 8, "drawers": 3})", R"({"drawers": ["top"], "coins": "many"})"})
    {
        EXPECT_FALSE(till.ConstructDataFromJSON(damaged)) << damaged;
        EXPECT_EQ(till.coins, 7) << damaged;
        EXPECT_EQ(till.drawers.size(), 2u) << damaged;
    }
    EXPECT_EQ(till.constructions, 1);
}
