/*
 * Checks the mission service within a running game: what counts as done, what a claim pays, what
 * survives a save, and how changed tables are met. A test typically alters the text of a table,
 * restarts from the save and looks at the id on each card. Changed tables take effect with that
 * restart, and what the service remembers of a mission has to be reconciled with them.
 * MissionKindTest goes without table rows: it builds missions from a condition and its parameters
 * and counts deeds into one shared record.
 */
#include "game/missions/mission_service.h"

#include "engine/core/content.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_events.h"
#include "game/shootout/settled_fight.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "tests/city/crew.h"
#include "tests/program/game_test.h"

class MissionServiceTest : public GameTest
{
protected:
    MissionServiceTest() { EnterCity(); }
    // Replaced tables outlast a new start of the game, so without this they would reach the next
    // test.
    ~MissionServiceTest() override { CSVLoader::ResetLoadedCSVs(); }

    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
    }
    // Saves first, so changes made to the city's data by hand are there after the start. Buildings
    // belong to the scene that was left and have to be fetched again.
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
    // An empty text stands for a card that has no mission left.
    static std::string IdOn(int card)
    {
        const MissionRef mission = Missions().GetActiveMissionForPool(card);
        return mission ? mission->Id : "";
    }
    static double Roses() { return CurrencyService::CapoCurrency(); }
    // The short Run gives the service its chance to notice the purchase. An index beyond the last
    // business throws instead of reading past the end.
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
        // Starts from the table in the content and not from an earlier replacement, so a second
        // call for the same table drops the first change. The text to replace has to occur in it:
        // otherwise find returns npos and replace throws.
        std::string text = *Content::ReadText("tables/" + name + ".csv");
        text.replace(text.find(from), from.size(), to);
        CSVLoader::AssignRemoteCSVs(name, text);
    }
};

TEST_F(MissionServiceTest, EveryRowOfEveryCityCanBeDoneAndPaid)
{
    const auto& cities = City().AllCitySettings();
    ASSERT_EQ(cities.size(), 8u);
    for (int city = 0; city < int(cities.size()); ++city)
    {
        // Files count from 1 and cities from 0, so city 0 reads Mission_City_01.
        const std::string table = *Content::ReadText(Format("tables/Mission_City_0{0}.csv", city + 1));
        const CityMissions read = MissionTables::Read(city, cities[size_t(city)]);
        EXPECT_TRUE(read.isComplete);
        // Counts line ends, so a row that the reader left out would show up as a difference.
        EXPECT_EQ(read.missions.size() + 3, size_t(std::ranges::count(table, '\n')))
            << "three lines tell what the rest is";
        EXPECT_GT(read.required, 30);
        EXPECT_LE(read.required, int(read.missions.size()));
        for (const MissionRef& mission : read.missions)
        {
            EXPECT_TRUE(mission->Reward.Visual().CardDetails) << mission->Id;
            // The reward is really paid into the running game, which is how a thing that nobody
            // knows would come to light.
            EXPECT_NO_THROW(mission->Reward.Grant()) << mission->Id;
            EXPECT_EQ(MissionTables::FindCity(mission->Id), city);
        }
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(MissionServiceTest, ARewardIsPaidOnceAndTheNextCardIsUntouched)
{
    EXPECT_EQ(IdOn(0), "101");
    const MissionRef first = Missions().GetActiveMissionForPool(0);
    EXPECT_FALSE(Missions().ClaimMission(*first)) << "nothing is done yet";
    Open(0);
    // The second house fulfils 102 while 101 is still unclaimed. It has to wait behind 101 and may
    // not push it off the card.
    Open(1);
    EXPECT_EQ(IdOn(0), "101");
    EXPECT_TRUE(Missions().ClaimMission(*first));
    EXPECT_EQ(Roses(), 12);
    Run(0.1);
    EXPECT_EQ(IdOn(0), "102") << "which is done already";
    EXPECT_TRUE(Missions().AreRequirementsMet(*Missions().GetActiveMissionForPool(0)));
    // A reference to a mission that has been paid is refused. It may not be taken as a claim for
    // whatever is on the card now, although 102 would be ready for one.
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
            // Whichever frame the kill falls on, two outcomes are allowed: 102 on the card with 12
            // roses, or 101 with none. In the second case the claim is repeated and has to end at
            // 12 as well.
            const bool isPaid = IdOn(0) == "102";
            EXPECT_EQ(Roses(), isPaid ? 12 : 0);
            if (!isPaid)
                Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));
            EXPECT_EQ(Roses(), 12);
            EXPECT_EQ(IdOn(0), "102");
            return isPaid;
        });
}

TEST_F(MissionServiceTest, WhoMovesOnIsPaidWhatHeHasntClaimed)
{
    SendCapos(Open(0));
    Open(1);
    // Claimed by hand before moving on, so this one reward must not turn up among those paid for
    // the move.
    EXPECT_TRUE(Missions().ClaimMission(*Missions().GetActiveMissionForPool(2))); // Tino is at work
    // Read after that claim, so the difference below is what the move itself brings.
    const double gold = CurrencyService::HardCurrency();
    City().PurchaseNextCity();
    // Two missions are done and unclaimed: 101 pays the 12 roses, and 102, which hasn't been on
    // the card yet, pays 5 gold.
    EXPECT_EQ(Roses(), 12);
    EXPECT_EQ(CurrencyService::HardCurrency(), gold + 5) << "for the card behind the first";
    RunUntil([] { return City().CityIndex() == 1; });
    auto& greeting = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::ClaimReward);
    const Label& counter = Service::Get<DunmarrowUIPanelService>()
                               .GetPanel(UIPanelIds::HUD)
                               .GetObject()
                               .FindChild("Currencies/Hard/Amount")
                               ->Need<Label>();
    std::set<std::string> told;
    RunUntil(
        [&]
        {
            // The gold is already in the purse, but the counter has to keep the old number while
            // the panels tell of it. The names are gathered as they pass, since they are shown one
            // after another.
            if (greeting.IsOpen())
            {
                told.insert(greeting.GetObject().FindChild("Window/Thing/Name")->Need<Label>().Text());
                EXPECT_EQ(counter.Text(), ToText(gold));
            }
            return IsInCity();
        });
    EXPECT_TRUE(told.contains("+12") && told.contains("+5"))
        << Join(told, ", ", std::identity()) << ": not of what he has claimed himself";
    EXPECT_EQ(counter.Text(), ToText(gold)) << "it is still flying";
    Run(3);
    EXPECT_EQ(counter.Text(), ToText(gold + 5));
    EXPECT_EQ(IdOn(0), "201");
    EXPECT_EQ(Missions().CompleteMissionCount(), 0);
    // For a city that lies behind, the answer doesn't depend on whether the mission was ever
    // claimed; 132 wasn't. The current city and the ones ahead get no such credit.
    EXPECT_TRUE(Missions().HasCompletedMission("132")) << "a city that was left is done";
    EXPECT_FALSE(Missions().HasCompletedMission("201"));
    EXPECT_FALSE(Missions().HasCompletedMission("301"));
}

TEST_F(MissionServiceTest, MoneyIsCountedOnceTowardsAGoalThatStays)
{
    Data().completeMissions = {"101"};
    // Turns the second mission into one that asks for cash, 120 minutes of the city's income.
    ReplaceInTable("Mission_City_01", "102,Unlock_Building_X,1", "102,Collect_X_Currency_Y,[Soft|120]");
    CityBuilding_Block& cafe = Open(0);
    SendCapos(cafe);
    Run(1.1);
    // The goal in cash as it stands now, taken before the income changes, to hold the saved one
    // against.
    const double goal = 120 * City().CurrencyPerMinute();
    EXPECT_GT(goal, 120);
    // Forgets the missions that have begun, so the restart begins 102 anew from the changed table.
    Data().activeMissions.clear();
    Restart();
    const MissionRef earn = Missions().GetActiveMissionForPool(0);
    ASSERT_EQ(earn->Id, "102");
    EXPECT_DOUBLE_EQ(Missions().GetProgress(*earn).max, goal);
    Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Soft, 100);
    // Another currency, which must leave the count at 100 and not make it 109.
    Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Capo, 9);
    EXPECT_EQ(Missions().GetProgress(*earn).current, 100);

    // Raises the income a great deal. The goal was set when the mission began and may not be
    // measured again after the restart.
    CityOverviewService::CityScene()->PurchasableBuildings().front()->Record()->Level = 50;
    Restart();
    EXPECT_EQ(Missions().GetProgress(*earn).current, 100);
    EXPECT_DOUBLE_EQ(Missions().GetProgress(*earn).max, goal) << "although he earns more by now";
    // Brings the sum to goal - 0.4. The mission has to count as met all the same, because the
    // rounded numbers on the card no longer differ.
    Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Soft, goal - 100.4);
    Run(0.1);
    EXPECT_TRUE(Missions().AreRequirementsMet(*earn)) << "it reads the same";
}

TEST_F(MissionServiceTest, WonFightsAndOpenedCasesAreCounted)
{
    auto fight = [](bool won) { SettledFight::Settle(ShootoutInfo(), won); };
    auto open = [] { Service::Get<RewardService>().OpenBriefcase(RewardBundles::MakeBriefcase(EBriefcaseType::Gold)); };
    // Both deeds are done in both passes, and a fight is lost besides. A count of 1 shows that the
    // mission takes its own kind alone and that a defeat adds nothing.
    for (const char* condition : {"Win_Shootout", "Open_Briefcase"})
    {
        ReplaceInTable("Mission_City_01", "124,Assign_X_Capos_To_Building_Y,[1|0]", Format("124,{0},5", condition));
        Data().activeMissions.clear();
        Restart();
        ASSERT_EQ(IdOn(2), "124");
        fight(false);
        fight(true);
        open();
        EXPECT_EQ(Missions().GetProgress(*Missions().GetActiveMissionForPool(2)).current, 1) << condition;
    }
}

TEST_F(MissionServiceTest, WhatIsDoneStaysDone)
{
    CityBuilding_Block& cafe = Open(0);
    SendCapos(cafe);
    // The service has to see him at work for a moment, because the crew is called back in the next
    // line. From then on the mark that it is done has to carry the mission.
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
    // Fulfils the mission, so that the reward alone stands in the way of the claim.
    Open(0);
    const MissionRef mission = Missions().GetActiveMissionForPool(0);
    EXPECT_FALSE(mission->Reward.Icon().empty());
    EXPECT_FALSE(Missions().ClaimMission(*mission));
    // A refused claim has to leave things as they were: the mission stays on its card and still
    // counts as done, so it can be claimed once the table is right.
    EXPECT_EQ(IdOn(0), "101");
    EXPECT_TRUE(Missions().AreRequirementsMet(*mission));
    EXPECT_TRUE(log.Has(Severity::Error, "mission 101 can't be granted: nobody knows 'CapoData_999'"));
}

TEST_F(MissionServiceTest, ABrokenTableCostsNothing)
{
    // The mistakes below hit the row of 103, which is already paid. Leaving the row out may
    // neither lower the count of 3 nor move the card away from 104.
    Data().completeMissions = {"101", "102", "103"};
    Data().activeMissions.clear();
    Restart();
    ASSERT_EQ(IdOn(0), "104");
    // In turn: an unknown condition, a missing level, a business that the city doesn't have, a
    // word where a number belongs, an unknown currency and an unknown perk.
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
        // A capture for each mistake, so a message about an earlier one can't pass for the one
        // expected now.
        const Log::Capture log;
        ReplaceInTable("Mission_City_01", from, to);
        Restart();
        // Rows count from 0: 101 is row 0, so 103 is row 2.
        EXPECT_TRUE(log.Has(Severity::Error, "Mission_City_01, row 2 is left out")) << to;
        EXPECT_EQ(IdOn(0), "104") << to;
        EXPECT_EQ(Missions().CompleteMissionCount(), 3) << to;
    }
}

// The server may be silent for one start.
TEST_F(MissionServiceTest, WhatTheTablesForgetForAWhileIsPaidOnce)
{
    // Appends a copy of the row of 101 under the id 141. The search includes the line break before
    // the number so that it finds the start of a row, and substr(3) cuts off the old id.
    auto addMission = []
    {
        const std::string text = *Content::ReadText("tables/Mission_City_01.csv");
        const size_t first = text.find("\n101,") + 1;
        const std::string row = text.substr(first, text.find('\n', first) + 1 - first);
        CSVLoader::AssignRemoteCSVs("Mission_City_01", text + "141" + row.substr(3));
    };
    // With these 40 done, the added mission is the only one left for the card.
    for (int id = 101; id <= 140; ++id)
        Data().completeMissions.insert(std::to_string(id));
    Data().activeMissions.clear();
    addMission();
    Restart();
    ASSERT_EQ(IdOn(0), "141");
    Open(0);
    Run(0.1);

    // The row disappears after its mission has been done but before it is claimed. The saved mark
    // has to outlast a start at which no table knows the id.
    CSVLoader::ResetLoadedCSVs();
    Restart();
    EXPECT_EQ(IdOn(0), "");
    addMission();
    Restart();
    ASSERT_EQ(IdOn(0), "141");
    EXPECT_TRUE(Missions().ClaimMission(*Missions().GetActiveMissionForPool(0)));
    EXPECT_EQ(Missions().CompleteMissionCount(), 41);

    CSVLoader::ResetLoadedCSVs();
    Restart();
    // A claimed mission without a row isn't counted, but its id stays in the save: once the row is
    // back, the count is 41 again and the reward isn't offered a second time.
    EXPECT_EQ(Missions().CompleteMissionCount(), 40);
    addMission();
    Restart();
    EXPECT_EQ(IdOn(0), "");
    EXPECT_EQ(Missions().CompleteMissionCount(), 41);
}

TEST_F(MissionServiceTest, OfTwoMissionsOnOneCardTheSecondComesAgain)
{
    ASSERT_EQ(IdOn(1), "120");
    // The family card's mission becomes one about a business, which belongs on the city card. Two
    // missions that have begun now want the same place.
    ReplaceInTable("Mission_City_01", "120,Total_X_Level_Y_Capo,[1|2]", "120,Unlock_Building_X,0");
    Restart();
    EXPECT_EQ(IdOn(0), "101");
    // Four records for three cards: the one that found no place keeps what it has.
    EXPECT_EQ(Data().activeMissions.size(), 4u) << "it waits";
    for (int i = 101; i <= 140; ++i)
        if (i != 120)
            Data().completeMissions.insert(std::to_string(i));
    // With the other missions done and nothing begun, 120 has to be found through the table again,
    // now for the first card.
    Data().activeMissions.clear();
    Restart();
    EXPECT_EQ(IdOn(0), "120");
}

TEST_F(MissionServiceTest, WhatHeHasDoneWaitsWhileAnOlderMissionIsBackOnItsCard)
{
    // Starts with a table in which 102 asks for cash, with or without the row of 101. The
    // replacement comes before the cut because both positions were found in the unchanged text,
    // and a change at the second doesn't move the first.
    auto restartWith = [this](bool hasFirst)
    {
        std::string table = *Content::ReadText("tables/Mission_City_01.csv");
        const size_t first = table.find("101,Unlock_Building_X");
        const size_t second = table.find("102,Unlock_Building_X,1");
        // The size of a literal includes its closing zero, hence the - 1.
        table.replace(second, std::size("102,Unlock_Building_X,1") - 1, "102,Collect_X_Currency_Y,[Soft|120]");
        if (!hasFirst)
            table.erase(first, second - first);
        CSVLoader::AssignRemoteCSVs("Mission_City_01", table);
        Restart();
    };
    auto earn = [](double cash) { Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Soft, cash); };
    restartWith(false);
    ASSERT_EQ(IdOn(0), "102");
    earn(10);
    // The older mission returns to its place in front, and 102 has to step back with its 10 earned
    // coins kept.
    restartWith(true);
    ASSERT_EQ(IdOn(0), "101");
    Open(0);
    EXPECT_TRUE(Missions().ClaimMission(*Missions().GetActiveMissionForPool(0)));
    ASSERT_EQ(IdOn(0), "102");
    const Mission::Progress progress = Missions().GetProgress(*Missions().GetActiveMissionForPool(0));
    EXPECT_EQ(progress.current, 10);

    earn(progress.max);
    Run(0.1);
    // Makes 101 open again while 102 is done and unclaimed. This time the older one has to wait,
    // as otherwise a reward already earned would vanish from the card.
    Data().completeMissions.clear();
    Restart();
    ASSERT_EQ(IdOn(0), "102") << "its reward waits";
    EXPECT_TRUE(Missions().ClaimMission(*Missions().GetActiveMissionForPool(0)));
    EXPECT_EQ(IdOn(0), "101");
}

// Killed while the next card comes, a goal in minutes would be set before the city earns anything.
TEST_F(MissionServiceTest, WheneverTheGameIsKilledTheNextGoalIsMeasuredByWhatTheCityEarns)
{
    ReplaceInTable("Mission_City_01", "102,Unlock_Building_X,1", "102,Collect_X_Currency_Y,[Soft|120]");
    Restart();
    SendCapos(Open(0));
    // The crew needs a moment before the city earns anything; the goal is taken from that income.
    Run(1.1);
    const double goal = 120 * City().CurrencyPerMinute();
    ASSERT_GT(goal, 120);
    Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));
    KillAtEachFrame(
        [&]
        {
            // Either the next card was already saved when the game was killed, or the claim is
            // made again now. Both ways have to end with the goal measured before the kill.
            const bool isNext = IdOn(0) == "102";
            if (!isNext)
                Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));
            EXPECT_EQ(IdOn(0), "102");
            EXPECT_DOUBLE_EQ(Missions().GetProgress(*Missions().GetActiveMissionForPool(0)).max, goal);
            return isNext;
        });
}

TEST_F(MissionServiceTest, TheReportsHearOnceThatACityIsDone)
{
    int times = 0;
    EventManager::Listen<CityCompletedEvent>([&] { ++times; });
    Open(0);
    Open(1);
    // Fills up to one short of the wanted number. It begins at 103 because 101 and 102 are done
    // through the two houses and are claimed by hand below.
    for (int id = 103; Missions().CompleteMissionCount() < Missions().GetTally().wanted - 1; ++id)
        Data().completeMissions.insert(std::to_string(id));
    // The first claim reaches the wanted number and fires the event. The second goes beyond it and
    // must not fire it again.
    for (int claimed : {1, 2})
    {
        EXPECT_TRUE(Missions().ClaimMission(*Missions().GetActiveMissionForPool(0)));
        EXPECT_EQ(times, 1) << claimed;
        Run(0.1);
    }
}

// What a row of a table could ask for, without a city that does.
class MissionKindTest : public MissionServiceTest
{
protected:
    // ReadCondition needs the current city's list of businesses to turn an index into a guid.
    // Begin then writes into the shared record, so where deeds are counted a new mission takes
    // over from the one made before.
    static Mission Make(MissionCondition type, const std::string& parameters)
    {
        Mission mission;
        mission.ConditionType = type;
        mission.ConditionParams = parameters;
        mission.ReadCondition(City().CurrentCitySettings().Buildings);
        mission.Begin(saved);
        return mission;
    }
    static double Current(const Mission& mission) { return mission.GetProgress(saved).current; }
    static bool IsMet(const Mission& mission) { return mission.GetProgress(saved).IsMet(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }

    // Shared by the missions made here. Conditions that read the state of the game get along with
    // that; the test that counts deeds sets it to nullptr before each further mission.
    static inline Mission::Saved saved;
};

TEST_F(MissionKindTest, StatesOfTheGameCountAsTheyAre)
{
    using enum MissionCondition;
    const std::shared_ptr<Capo> capo = CapoService::HiredCapos().front();
    // The missions are made before the first deed is done, and the order of the rows matters: the
    // weapon and the perk have to be crafted before they can be equipped. Ranks count from 0, so
    // rankIndex 1 is the second star.
    const struct
    {
        Mission mission;
        std::function<void()> deed;
    } kinds[] = {
        {Make(Unlock_Room_X, "WarRoom"), [] { Save().mansionRooms[MansionRoomType::WarRoom] = {}; }},
        {Make(Own_X_Buildings, "1"), [this] { Open(0); }},
        {Make(Upgrade_Garage_To_Level_X, "2"), [] { Save().garageLevel = 2; }},
        {Make(Own_X_Weapons, "1"), [] { Service::Get<InventoryService>().Craft<WeaponData>("Castanets", 0); }},
        {Make(Equip_X_Weapons, "1"), [&] { Belongings::Equip(*capo, *WeaponService::TryGet("Castanets")); }},
        {Make(Own_X_Perks, "1"), [] { Service::Get<InventoryService>().Craft<PerkData>(PerkId::Perk_Common_Rage, 0); }},
        {Make(Equip_X_Perks, "1"), [&] { Belongings::Equip(*capo, *PerkService::TryGet(PerkId::Perk_Common_Rage)); }},
        {Make(Total_X_Star_Y_Capo, "[1|2]"), [&] { capo->rankIndex = 1; }},
    };
    for (const auto& [mission, deed] : kinds)
    {
        // Checked right before its own deed, so a mission that an earlier row had fulfilled by
        // accident would be noticed.
        EXPECT_FALSE(IsMet(mission)) << mission.MissionType();
        deed();
        EXPECT_TRUE(IsMet(mission)) << mission.MissionType();
    }
    EXPECT_EQ(kinds[0].mission.Description.locSubstrings.front().SubString(), "War room");
}

TEST_F(MissionKindTest, WhoeverHasMovedToAnotherBusinessNoLongerCountsAtTheFirst)
{
    const Mission mission = Make(MissionCondition::Assign_X_Capos_To_Building_Y, "[1|0]");
    CityBuilding_Block& first = Open(0);
    CityBuilding_Block& second = Open(1);
    SendCapos(first);
    EXPECT_TRUE(IsMet(mission));
    // Hands the first crew to the second business. A capo works in one place at a time, so this
    // has to take him off the first one's record too.
    City().AssignCapos(second, first.AssignedCapos());
    EXPECT_FALSE(IsMet(mission));
    EXPECT_EQ(first.Record()->Capos->size(), 0u);
    EXPECT_EQ(second.Record()->Capos->size(), 1u);
}

TEST_F(MissionKindTest, DeedsCountFromTheStartOnAndUpToTheGoal)
{
    using enum MissionCondition;
    using Deed = Mission::Deed;
    const Mission fights = Make(Win_Shootout, "3");
    fights.Count(saved, Deed::ShootoutWon, 1);
    EXPECT_EQ(Current(fights), 1);
    fights.Count(saved, Deed::ShootoutWon, 5); // a round of debts
    // 1 + 5 would be 6, but the count stops at the goal of 3.
    EXPECT_EQ(Current(fights), 3);

    saved = nullptr;
    const Mission income = Make(Collect_X_From_Building_Y, "[100|1]");
    // The guid of the business goes along with the deed, and one that doesn't match leaves the
    // count at 0.
    income.Count(saved, Deed::IncomeCollected, 60, CurrencyTypes::Soft, income.buildingGuid + 1);
    EXPECT_EQ(Current(income), 0) << "another business";
    income.Count(saved, Deed::IncomeCollected, 60, CurrencyTypes::Soft, income.buildingGuid);
    EXPECT_EQ(Current(income), 60);

    // Nobody is sent to spend what can't be spent.
    saved = nullptr;
    const Mission components = Make(Spend_X_Currency_Y, "[Weapon|20]");
    EXPECT_FALSE(IsMet(components));
    // Brings the weapons that aren't default to their last level, so no upgrade is left that would
    // use up components. From then on the mission counts as met, though nothing was spent.
    for (const ThingRef& gun : Belongings::All(CardRewardType::Weapon))
        if (!gun->isDefault)
        {
            const auto& weapon = dynamic_cast<const WeaponData&>(*gun);
            Service::Get<InventoryService>().Craft<WeaponData>(weapon.Key(), 0);
            // Levels are stored from 0, so the last one is the highest level minus 1.
            FindInstance<WeaponData>(weapon.Key())->levelIndex = gun->GetMaxLevel() - 1;
        }
    EXPECT_TRUE(IsMet(components));
    // The exception holds for weapon components alone: perks can still take theirs, and the other
    // two currencies aren't exhausted by full weapons.
    EXPECT_FALSE(IsMet(Make(Spend_X_Currency_Y, "[Perk|20]")));
    EXPECT_FALSE(IsMet(Make(Spend_X_Currency_Y, "[Capo|20]")));
    EXPECT_FALSE(IsMet(Make(Spend_X_Currency_Y, "[Soft|20]")));
}

TEST_F(MissionKindTest, CashIsWorthTheMinutesOfWhoeverGetsIt)
{
    SendCapos(Open(0));
    Run(1.1);
    MissionPay pay{.type = MissionReward::Currency};
    pay.Read("[Soft|30]");
    const double cash = CurrencyService::SoftCurrency();
    pay.Grant();
    // 30 stands for minutes of the city's income and not for coins, so the expected sum is 30
    // times what it earns in one.
    EXPECT_NEAR(CurrencyService::SoftCurrency() - cash, 30 * City().CurrencyPerMinute(), 0.5);
}

TEST_F(MissionKindTest, ACaseMayHoldWhatTheMissionSays)
{
    MissionPay pay{.type = MissionReward::FixedBriefcase};
    // Slashes separate the contents. Cash in a case is a plain sum: 500 here means 500, unlike the
    // minutes of a cash reward paid directly.
    pay.Read("[Soft|500]/[CapoData_003|5]/[Perk_Common_Rage|1]");
    // The exponent has three digits here, so 500 reads 5.000000E+002.
    EXPECT_EQ(pay.ForReports(), "fixedBriefcase=Gold,,Soft=5.000000E+002");
    pay.Grant();
    ASSERT_FALSE(Save().briefcases.empty());
    const std::shared_ptr<BundleRevealData> contents = Save().briefcases.back()->OverrideContent;
    ASSERT_TRUE(contents);
    EXPECT_EQ(contents->amountCurrencies.front().value, 500);
    EXPECT_EQ(contents->capoCards.front().capoId, "CapoData_003");
    EXPECT_EQ(contents->perkCards.size(), 1u);

    const size_t cases = Save().briefcases.size();
    pay.Read("[CapoData_999|5]");
    // The unknown name has to be found before a case is added; a half-filled one must not stay
    // behind in the save.
    EXPECT_THROW(pay.Grant(), ArgumentError);
    EXPECT_EQ(Save().briefcases.size(), cases);
}

TEST_F(MissionKindTest, WhateverFliesByIsNamed)
{
    std::vector<std::string> told;
    // Puts the line together from its id and its insertion, so that it can be compared with what
    // the player reads.
    EventManager::Listen<TextNotificationData>(
        [&](const TextNotificationData& message)
        { told.push_back(AppendSubstringToString(LocSubstring(message.locId).SubString(), {message.SubString})); });
    // The pairs build on each other: the first payment brings the thing itself, and the same cell
    // paid again can only bring cards for it. Turning them round would change the lines.
    const struct
    {
        MissionReward type;
        const char* cell;
        const char* line; // none of whoever joins, who introduces himself, and of money
    } pays[] = {
        {MissionReward::WeaponCard, "[Weapon_004|1]", "Second Opinion is yours"},
        {MissionReward::WeaponCard, "[Weapon_004|1]", "Second Opinion: one more card"},
        {MissionReward::PerkCard, "[Perk_Common_Rage|3]", "Rage is yours"},
        {MissionReward::PerkCard, "[Perk_Common_Rage|3]", "Rage: 3 cards"},
        {MissionReward::CapoCard, "[CapoData_003|20]", ""},
        {MissionReward::CapoCard, "[CapoData_003|20]", "Poppy Rusk: 20 cards"},
        {MissionReward::Currency, "[Hard|5]", ""},
        {MissionReward::Briefcase, "[Silver|1]", ""},
    };
    for (const auto& [type, cell, line] : pays)
    {
        MissionPay pay{.type = type};
        pay.Read(cell);
        // With a place on the screen the reward flies from there and is named. The same payment
        // without a place, below, has to stay silent.
        pay.Grant(glm::vec2(100));
        EXPECT_EQ(Join(told, ", ", std::identity()), line) << cell;
        told.clear();
        pay.Grant();
        EXPECT_TRUE(told.empty()) << "nothing flies";
    }
}

TEST_F(MissionKindTest, LessonsAskWhatIsSoInAnyCity)
{
    // Asks for the condition itself, so the answer changes as soon as the house is open, with
    // nothing claimed.
    EXPECT_FALSE(Missions().IsMissionConditionMet("101"));
    Open(0);
    EXPECT_TRUE(Missions().IsMissionConditionMet("101"));
    EXPECT_FALSE(Missions().IsMissionConditionMet("201"));
    // An id that belongs to none of the eight cities gets a plain no and not an error.
    EXPECT_FALSE(Missions().IsMissionConditionMet("999"));
}
