#include "engine/core/content.h"
#include "game/devtools/balance_bot/mission_queries.h"
#include "game/missions/mission_tables.h"

#include <gtest/gtest.h>
#include <iostream>

TEST(MissionQueries, TheAutomatedPlayerKnowsWhatAllCitiesAskFor)
{
    Content::SetFolder(SOURCE_FOLDER "/content");
    const std::vector<CitySettings> cities = CityTables::Load();
    ASSERT_FALSE(cities.empty());
    int notYet = 0;
    for (size_t i = 0; i < cities.size(); ++i)
        for (const MissionRef& mission : MissionTables::Read(int(i), cities[i]).missions)
        {
            const std::string_view query = MissionQueries::Of(*mission);
            EXPECT_FALSE(query.empty()) << "No query serves " << mission->AnalyticsID()
                                        << ": add its kind to mission_queries.cpp";
            notYet += query == MissionQueries::NotYet;
        }
    std::cout << notYet << " missions ask for what the automated player hasn't learnt yet\n";
}
