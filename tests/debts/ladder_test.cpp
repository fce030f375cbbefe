/*
 * Holds the ladder itself to its numbers, without any screen: power, cases, stages, names and
 * roses. GetShootout builds the fight for a debt, and PowerOf and Summary boil it down to a number
 * or a text that can be compared. The fights must depend on the tables and the number of the debt
 * alone, not on the save or the shared random source. The last test swaps tables through CSVLoader
 * and loads them again, expecting a faulty one to change nothing.
 */
#include "engine/core/content.h"
#include "engine/core/random.h"
#include "game/debts/debt_collector_service.h"
#include "game/family/rewards/reward_service.h"
#include "tests/family/capo_test.h"

class LadderTest : public NewPlayerTest
{
protected:
    static DebtCollectorService& Ladder() { return Service::Get<DebtCollectorService>(); }
    static double PowerOf(int debt) { return ShootoutInfo::ForDebt(Ladder().GetShootout(debt)).RivalPowerLevel(); }

    // All that decides how a fight goes
    static std::string Summary(int debt)
    {
        const ShootoutData fight = Ladder().GetShootout(debt);
        std::string text = Format("{0} {1} {2}", fight.ID, fight.DebtCollectionType, PowerOf(debt));
        // Rooms and rivals are written in their order, so two fights with the same people in other
        // places give different texts.
        for (const ShootoutRoomInfo& room : fight.rooms)
            for (const PreGeneratedCapoData& rival : room.EnemyData)
                text += Format(", {0} {1} {2}", rival.characterDataId, rival.Level, rival.WeaponLevel);
        return text;
    }
};

TEST_F(LadderTest, EachDebtIsHarderThanTheOneBeforeAndEveryFifthHasACase)
{
    const std::pair<int, double> promised[] = {{0, 550},   {10, 1000}, {20, 1560}, {30, 2300}, {40, 3100},
                                               {50, 4200}, {60, 5400}, {70, 6600}, {80, 7900}, {100, 8700}};
    // Three in a hundred either way are allowed: debt 10 may lie between 970 and 1030.
    for (auto [debt, power] : promised)
        EXPECT_NEAR(PowerOf(debt), power, power * 0.03) << debt;
    // The last pass compares 79 with 80, so the step into the repeating stretch is a rise as well.
    // Beyond it no steady rise is asked for.
    for (int debt = 0; debt < 80; ++debt)
    {
        EXPECT_LT(PowerOf(debt), PowerOf(debt + 1)) << debt;
        const DebtCollectionType type = Ladder().GetShootout(debt).DebtCollectionType;
        EXPECT_EQ(type == DebtCollectionType::Thug, debt % 10 == 4) << debt;
        EXPECT_EQ(type == DebtCollectionType::Hard_Thug, debt % 10 == 9) << debt;
    }
    // The two kinds change places here: 84 is a Hard_Thug and 89 a Thug, while 74 and 79 are the
    // other way round. A case still comes at each fifth debt.
    for (int debt = 80; debt < 120; ++debt) // there Diamond comes first
    {
        const DebtCollectionType type = Ladder().GetShootout(debt).DebtCollectionType;
        EXPECT_EQ(type == DebtCollectionType::Thug, debt % 10 == 9) << debt;
        EXPECT_EQ(type == DebtCollectionType::Hard_Thug, debt % 10 == 4) << debt;
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(LadderTest, ADebtHasItsPlaceAndItsName)
{
    using enum DebtCollectorStage;
    // A name is the stage and the place, both from one. The repeating stretch goes on counting in
    // stage 8 after its ten debts, so place 0 is "8 - 11" and place 115 is "8 - 126".
    const struct
    {
        int debt;
        DebtCollectorStage stage;
        int place;
        const char* name;
    } cases[] = {{0, Alleyway, 0, "1 - 1"},        {9, Alleyway, 9, "1 - 10"},   {10, Restaurant, 0, "2 - 1"},
                 {79, BackstreetsV2, 9, "8 - 10"}, {80, Repeating, 0, "8 - 11"}, {195, Repeating, 115, "8 - 126"}};
    for (const auto& [debt, stage, place, name] : cases)
    {
        EXPECT_EQ(Ladder().GetStageData(debt).stage, stage) << debt;
        EXPECT_EQ(Ladder().GetStageData(debt).shootoutIndex, place) << debt;
        EXPECT_EQ(Ladder().GetStageStartIndex(stage), debt - place) << debt;
        EXPECT_EQ(Ladder().NameOf(debt), name);
    }
}

TEST_F(LadderTest, ADebtIsTheSameWhoeverAsksAndWhereverHeStands)
{
    std::vector<std::string> before;
    // Building a fight may not draw from the shared source, or merely looking at a debt would
    // change later draws.
    const std::uint64_t luck = SharedRandom().State();
    for (int debt = 0; debt < 130; ++debt)
        before.push_back(Summary(debt));
    EXPECT_EQ(SharedRandom().State(), luck) << "nobody's luck depends on it";
    Start();
    EnterCity();
    // Another place on the ladder and a started game are the two things that must not show in the
    // second round of summaries.
    Save().DebtCollectorIndex = 47;
    for (int debt = 0; debt < 130; ++debt)
        EXPECT_EQ(Summary(debt), before[size_t(debt)]);
    // Of the fifty fights from 80 to 129 more than twenty must differ, so the stretch does not
    // repeat one fight over and over.
    EXPECT_GT(std::set<std::string>(before.begin() + 80, before.end()).size(), 20u) << "they take turns";
}

TEST_F(LadderTest, EachSettledDebtRaisesTheRate)
{
    EXPECT_EQ(RewardService::GetShootoutRewards_Roses_DC(), 1);
    EXPECT_EQ(RewardService::GetRosesForDebt(0), 10);
    Save().DebtCollectorIndex = 52;
    // The rate is one more than the number of settled debts. What debt 3 pays stays 10 * (3 + 1) =
    // 40, wherever the player stands.
    EXPECT_EQ(RewardService::GetShootoutRewards_Roses_DC(), 53);
    EXPECT_EQ(RewardService::GetRosesForDebt(3), 40);
}

TEST_F(LadderTest, ATableIsTakenWholeOrNotAtAll)
{
    const struct
    {
        const char* table;
        const char* from;
        const char* to;
        const char* told;
    } faults[] = {
        {"DebtCollector_Master", "[1|2|3", "[1|two|3", "shootoutorder at row: 0"},
        {"DebtCollector_Master", "[10|5]", "[10]", "no two numbers"},
        {"DebtCollector_Master", "],10,", "],ten,", "roseminutes at row: 0"},
        {"Shootout_Casino", "Old Faithful,", "Old Faithful,X", "weapon"},
    };
    // One debt from the fixed stages and one from the repeating stretch, so that a half-taken
    // table would show in either.
    const std::string before = Summary(47) + Summary(90);
    for (const auto& [table, from, to, told] : faults)
    {
        std::string text = *Content::ReadText(Format("tables/{0}.csv", table));
        // Only the first occurrence is replaced, so each table has a single fault in it.
        text.replace(text.find(from), std::string_view(from).size(), to);
        CSVLoader::AssignRemoteCSVs(table, text);
        const int errors = log.Count(Severity::Error);
        Ladder().LoadAllDebtCollectorCSVs();
        EXPECT_EQ(Summary(47) + Summary(90), before) << to;
        EXPECT_GT(log.Count(Severity::Error), errors) << to;
        EXPECT_TRUE(std::ranges::any_of(log.Lines(),
                                        [&](const auto& line) { return line.text.find(told) != std::string::npos; }))
            << told;
        // Dropped before the next fault is tried, so that the faults do not add up.
        CSVLoader::DropRemoteCSV(table);
    }
    // What arrives whole counts from then on.
    std::string text = *Content::ReadText("tables/DebtCollector_Master.csv");
    text.replace(text.find("],10,"), 5, "],20,");
    CSVLoader::AssignRemoteCSVs("DebtCollector_Master", text);
    Ladder().LoadAllDebtCollectorCSVs();
    // Debt 0 is paid at a rate of 1 a minute, so 20 minutes in place of 10 give 20 roses.
    EXPECT_EQ(RewardService::GetRosesForDebt(0), 20);
}
