/*
 * Checks how the team for a fight is called together from the hired people and kept in the save. A
 * fight for a block and a fight for a debt remember separate teams. The tests write a remembered
 * team as ids, let LineUp rebuild it, and read the outcome back as levels.
 */
#include "game/shootout/line_up.h"
#include "game/shootout/shootout_data.h"
#include "tests/family/capo_test.h"

// A BuildingGUID of -1 means a debt here and selects shootoutLineUp_DC; the block's number selects
// shootoutLineUp.
static constexpr int block = 7, debt = -1;

// People are told apart by their levels. Nobody of level 9 can come: he is in jail.
class LineUpTest : public CapoTest
{
protected:
    LineUpTest()
    {
        for (const auto& [who, level] : {std::pair("CapoData_002", 1), {"CapoData_003", 3}, {"CapoData_006", 2}})
            Hire(who, level);
        // He is the strongest of them, so he would come first in every team that is filled up if
        // jail didn't count.
        prisoner = Hire("CapoData_001", 9);
        prisoner->Job = Capo::JobType::Jail;
    }

    // Gives the ids in the order of the levels asked for. Two people of one level would both be
    // added, so the levels must stay distinct.
    static std::vector<int> IdsOf(const std::vector<int>& levels)
    {
        std::vector<int> ids;
        for (int level : levels)
            for (const auto& capo : Save().hiredCapos)
                if (capo->Level == level)
                    ids.push_back(*capo->InstanceGUID);
        return ids;
    }
    static std::vector<int> LevelsOf(const LineUp& team)
    {
        std::vector<int> levels;
        for (const auto& capo : team.People())
            levels.push_back(capo->Level);
        return levels;
    }

    std::shared_ptr<Capo> prisoner;
};

TEST_F(LineUpTest, TheLastTeamComesAgainAndTheStrongestFillItUp)
{
    // The strongest free man has a weapon without a name, which counts as no gun. He comes in a
    // first fight or when he was chosen, but isn't used to fill up a later team.
    Hire("CapoData_004", 5)->EquippedWeapon->name = "";
    struct Case
    {
        const char* what;
        int foughtFor;
        int fightsBefore;
        std::vector<int> last;
        int places;
        std::vector<int> now;
    };
    // For example, {9, 1} with two places loses the prisoner and keeps 1. The free place then goes
    // to 3, as 5 has no gun.
    const Case cases[] = {
        {"his first fight for a block", block, 0, {}, 2, {5, 3}},
        {"he has sent everybody home", block, 1, {}, 2, {}},
        {"his first debt", debt, 0, {}, 4, {}},
        {"there is room for more, but not for who has no gun", block, 1, {1}, 4, {1, 3, 2}},
        {"he has chosen somebody without one", block, 1, {5}, 2, {5, 3}},
        {"there is room for fewer", block, 1, {2, 1, 3}, 1, {2}},
        {"somebody is in jail", block, 1, {9, 1}, 2, {1, 3}},
        {"all of them are", debt, 1, {9}, 1, {3}},
    };
    for (const Case& one : cases)
    {
        SCOPED_TRACE(one.what);
        Save().shootoutTotal = one.fightsBefore;
        (one.foughtFor == debt ? Save().shootoutLineUp_DC : Save().shootoutLineUp) = IdsOf(one.last);
        LineUp team({.BuildingGUID = one.foughtFor, .places = one.places});
        team.CallLastTeam();
        EXPECT_EQ(LevelsOf(team), one.now);
    }
}

TEST_F(LineUpTest, WhoeverWasArrestedMeanwhileCanBeSentBackAndALoginBringsItsOwnTeam)
{
    LineUp team({.BuildingGUID = block, .places = 2});
    // Toggle accepts the prisoner as well. The order {3, 9} is that in which they were hired.
    for (const auto& capo : Save().hiredCapos)
        if (capo->Level > 2)
            team.Toggle(*capo);
    EXPECT_EQ(LevelsOf(team), (std::vector{3, 9}));
    EXPECT_TRUE(team.IsFull());
    team.Toggle(*prisoner);
    EXPECT_EQ(LevelsOf(team), std::vector{3});
    EXPECT_FALSE(team.Has(*prisoner));

    // The same LineUp outlives the change of save, so it must find its people in the new one and
    // not hold on to the old.
    SaveGameService::ReplaceSaveData({});
    EXPECT_TRUE(team.People().empty());
    Hire("CapoData_004", 5);
    team.FillWithStrongest();
    EXPECT_EQ(Save().shootoutLineUp, IdsOf({5}));
    EXPECT_TRUE(Save().shootoutLineUp_DC.empty());
}
