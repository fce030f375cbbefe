#include "game/missions/mission_service.h"

#include "engine/core/content.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_events.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "tests/city/crew.h"
#include "tests/program/game_test.h"

class MissionServiceTest : public GameTest
{
protected:
    MissionServiceTest() { EnterCity(); }
    ~MissionServiceTest() override { CSVLoader::ResetLoadedCSVs(); }

    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
    }
    void Restart()
    {
        SaveGameService::SaveGame();
        Run(0.1);
        Start();
        EnterCity();
    }
    static MissionService& Missions() { return Service::Get<MissionService>(); }
    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    static CityData& Data() { return CityOverviewService::cityData(); }
    static std::string IdOn(int card)
    {
        const MissionRef mission = Missions().GetActiveMissionForPool(card);
        return mission ? mission->Id : "";
    }
    static double Roses() { return CurrencyService::CapoCurrency(); }
    CityBuilding_Block& Open(size_t house)
    {
        CityBuilding_Block& building = *CityOverviewService::CityScene()->PurchasableBuildings().at(house);
        City().PurchaseBuilding(building);
        Run(0.1);
        return building;
    }
    // As if the tables said so from the next start on.
    static void ReplaceInTable(const std::string& name, const std::string& from, const std::string& to)
    {
        std::string text = *Content::ReadText("tables/" + name + ".csv");
        text.replace(text.find(from), from.size(), to);
        CSVLoader::AssignRemoteCSVs(name, text);
    }
};

TEST_F(MissionServiceTest, EveryRowOfEveryCityCanBeDoneAndPaid)
{
    const struct
    {
        size_t missions;
        int required;
    } expected[] = {{32, 28}, {47, 43}, {57, 53}};
    for (int city = 0; city < 3; ++city)
    {
        const CityMissions read = MissionTables::Read(city, City().AllCitySettings()[size_t(city)]);
        EXPECT_TRUE(read.isComplete);
        EXPECT_EQ(read.missions.size(), expected[city].missions);
        EXPECT_EQ(read.required, expected[city].required);
        for (const MissionRef& mission : read.missions)
        {
            EXPECT_TRUE(mission->Reward.Visual().CardDetails) << mission->Id;
            EXPECT_NO_THROW(mission->Reward.Grant()) << mission->Id;
            EXPECT_EQ(MissionTables::FindCity(mission->Id), city);
        }
    }
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(MissionServiceTest, ARewardIsPaidOnceAndTheNextCardIsUntouched)
{
    EXPECT_EQ(IdOn(0), "101");
    const MissionRef first = Missions().GetActiveMissionForPool(0);
    EXPECT_FALSE(Missions().ClaimMission(*first)) << "nothing is done yet";
    Open(0);
    Open(1);
    EXPECT_EQ(IdOn(0), "101");
    EXPECT_TRUE(Missions().ClaimMission(*first));
    EXPECT_EQ(Roses(), 12);
    Run(0.1);
    EXPECT_EQ(IdOn(0), "102") << "which is done already";
    EXPECT_TRUE(Missions().AreRequirementsMet(*Missions().GetActiveMissionForPool(0)));
    EXPECT_FALSE(Missions().ClaimMission(*first));
    EXPECT_EQ(Roses(), 12);
    EXPECT_EQ(IdOn(0), "102");
    EXPECT_EQ(Missions().CompleteMissionCount(), 1);
}

TEST_F(MissionServiceTest, WheneverTheGameIsKilledHeHasTheRewardOrCanClaimIt)
{
    Open(0);
    Run(1);
    Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));
    KillAtEachFrame(
        [&]
        {
            if (IdOn(0) == "101")
                Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));
            EXPECT_EQ(Roses(), 12);
            EXPECT_EQ(IdOn(0), "102");
        });
}

TEST_F(MissionServiceTest, WhoMovesOnIsPaidWhatHeHasntClaimed)
{
    SendCapos(Open(0));
    Run(0.1);
    const double gold = CurrencyService::HardCurrency();
    City().PurchaseNextCity();
    EXPECT_EQ(Roses(), 12);
    EXPECT_EQ(CurrencyService::HardCurrency(), gold + 5) << "for putting Tino to work";
    RunUntil([] { return City().CityIndex() == 1; });
    EnterCity();
    EXPECT_EQ(IdOn(0), "201");
    EXPECT_EQ(Missions().CompleteMissionCount(), 0);
    EXPECT_TRUE(Missions().HasCompletedMission("132")) << "a city that was left is done";
    EXPECT_FALSE(Missions().HasCompletedMission("201"));
    EXPECT_FALSE(Missions().HasCompletedMission("301"));
}

TEST_F(MissionServiceTest, MoneyIsCountedOnceTowardsAGoalThatStays)
{
    Data().completeMissions = {"101"};
    ReplaceInTable("Mission_City_01", "102,Unlock_Building_X,1", "102,Collect_X_Currency_Y,[Soft|120]");
    CityBuilding_Block& cafe = Open(0);
    SendCapos(cafe);
    Run(1.1);
    const double goal = 120 * City().CurrencyPerMinute();
    EXPECT_GT(goal, 120);
    Data().activeMissions.clear();
    Restart();
    const MissionRef earn = Missions().GetActiveMissionForPool(0);
    ASSERT_EQ(earn->Id, "102");
    EXPECT_DOUBLE_EQ(Missions().GetProgress(*earn).max, goal);
    Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Soft, 100);
    Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Capo, 9);
    EXPECT_EQ(Missions().GetProgress(*earn).current, 100);

    CityOverviewService::CityScene()->PurchasableBuildings().front()->Record()->Level = 50;
    Restart();
    EXPECT_EQ(Missions().GetProgress(*earn).current, 100);
    EXPECT_DOUBLE_EQ(Missions().GetProgress(*earn).max, goal) << "although he earns more by now";
    Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Soft, goal - 100.4);
    Run(0.1);
    EXPECT_TRUE(Missions().AreRequirementsMet(*earn)) << "it reads the same";
}

TEST_F(MissionServiceTest, WhatIsDoneStaysDone)
{
    CityBuilding_Block& cafe = Open(0);
    SendCapos(cafe);
    Run(0.1);
    City().AssignCapos(cafe, {});
    Restart();
    ASSERT_EQ(IdOn(2), "124");
    EXPECT_TRUE(Missions().ClaimMission(*Missions().GetActiveMissionForPool(2)));
}

TEST_F(MissionServiceTest, WhatCantBeGrantedStaysAndIsNamed)
{
    ReplaceInTable("Mission_City_01", "Currency,[Capo|12]", "CapoCard,[CapoData_999|20]");
    Restart();
    Open(0);
    const MissionRef mission = Missions().GetActiveMissionForPool(0);
    EXPECT_FALSE(mission->Reward.Icon().empty());
    EXPECT_FALSE(Missions().ClaimMission(*mission));
    EXPECT_EQ(IdOn(0), "101");
    EXPECT_TRUE(Missions().AreRequirementsMet(*mission));
    EXPECT_TRUE(log.Has(Severity::Error, "mission 101 can't be granted: nobody knows 'CapoData_999'"));
}

TEST_F(MissionServiceTest, ABrokenTableCostsNothing)
{
    Data().completeMissions = {"101", "102", "103"};
    Data().activeMissions.clear();
    Restart();
    ASSERT_EQ(IdOn(0), "104");
    const struct
    {
        const char* from;
        const char* to;
    } mistakes[] = {
        {"103,Upgrade_Building_X_To_Level_Y", "103,Upgrade_Everything"},
        {"103,Upgrade_Building_X_To_Level_Y,[0|20]", "103,Upgrade_Building_X_To_Level_Y,[0]"},
        {"103,Upgrade_Building_X_To_Level_Y,[0|20]", "103,Upgrade_Building_X_To_Level_Y,[99|20]"},
        {"103,Upgrade_Building_X_To_Level_Y,[0|20]", "103,Upgrade_Building_X_To_Level_Y,[Rare|20]"},
        {"CapoCard,[CapoData_003|20]", "Currency,[Other|20]"},
        {"CapoCard,[CapoData_003|20]", "PerkCard,[Perk_Of_The_Job|1]"},
    };
    for (const auto& [from, to] : mistakes)
    {
        ReplaceInTable("Mission_City_01", from, to);
        Restart();
        EXPECT_TRUE(log.Has(Severity::Error, "Mission_City_01, row 2 is left out")) << to;
        EXPECT_EQ(IdOn(0), "104") << to;
        EXPECT_EQ(Missions().CompleteMissionCount(), 3) << to;
    }
}

TEST_F(MissionServiceTest, OfTwoMissionsOnOneCardTheSecondComesAgain)
{
    ASSERT_EQ(IdOn(1), "120");
    ReplaceInTable("Mission_City_01", "120,Total_X_Level_Y_Capo,[1|2]", "120,Unlock_Building_X,0");
    Restart();
    EXPECT_EQ(IdOn(0), "101");
    EXPECT_EQ(Data().activeMissions.size(), 3u);
    for (int i = 101; i < 120; ++i)
        Data().completeMissions.insert(std::to_string(i));
    Data().activeMissions.clear();
    Restart();
    EXPECT_EQ(IdOn(0), "120");
}
