/*
 * Reads the missions of all cities and checks that the balance bot has at least one query for
 * each, so a new kind without one fails here.
 */
#include "game/devtools/balance_bot/mission_queries.h"
#include "game/missions/mission_tables.h"

#include <gtest/gtest.h>

TEST(MissionQueries, TheAutomatedPlayerKnowsWhatAllCitiesAskFor)
{
    const std::vector<CitySettings> cities = CityTables::Load();
    // With no cities the loop would pass without checking anything.
    ASSERT_FALSE(cities.empty());
    for (size_t i = 0; i < cities.size(); ++i)
        for (const MissionRef& mission : MissionTables::Read(int(i), cities[i]).missions)
            EXPECT_FALSE(MissionQueries::Of(*mission).empty())
                << "No query serves " << mission->AnalyticsID() << ": add its kind to mission_queries.cpp";
}
