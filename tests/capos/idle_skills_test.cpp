/*
 * Checks the table of idle skills without starting the game: first the shipped content, then a
 * table with broken rows. Skills are looked up by id, and the log is captured so that the tests
 * can count the errors.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "game/capos/idle_skills.h"

#include <gtest/gtest.h>

class IdleSkillsTest : public testing::Test
{
protected:
    IdleSkillsTest() { Content::SetFolder(SOURCE_FOLDER "/content"); }
    // Loaded tables are shared by the whole program, so they are dropped here, or the next test
    // would find those of this one.
    ~IdleSkillsTest() override { CSVLoader::ResetLoadedCSVs(); }

    Log::Capture log;
};

TEST_F(IdleSkillsTest, SkillsGrowWithStarsAndTellByHowMuch)
{
    const auto* cafe = IdlePassiveCitySkillsService::TryGetSkill("IdleSkill_Cafe");
    ASSERT_TRUE(cafe);
    Capo capo;
    EXPECT_EQ(cafe->GetSkillEffectForCapo(capo).ModValue, 1.1f);
    // Rank 9 lies beyond the last of the five steps, so the last value, 1.5, still counts.
    capo.rankIndex = 9;
    EXPECT_EQ(cafe->GetSkillEffectForCapo(capo).ModValue, 1.5f);

    auto text = [](const auto* skill, int rank, int next)
    { return skill->GetDescriptionSubstrings(rank, next)[0].SubString(); };
    EXPECT_EQ(text(cafe, 0, -1), "x1.10");
    EXPECT_EQ(text(cafe, 0, 1), "x1.10<color=#8BC945>>x1.20</color>");
    // There is no step after rank 4, so the text shows the present value alone, without an arrow.
    EXPECT_EQ(text(cafe, 4, 5), "x1.50");
    EXPECT_EQ(text(IdlePassiveCitySkillsService::TryGetSkill("IdleSkill_Garage"), 0, -1), "2%");
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(IdleSkillsTest, BrokenRowsCostOnlyThemselves)
{
    CSVLoader::AssignRemoteCSVs(
        "Idle_Skill_List", "t,,,,,,,,,\n,,,,,,,,,\n"
                           "id,rarity,effecttype,effectparams,effecttarget,effectcanstack,namelocid,descriptionlocid,"
                           "iconaddress,messageiconaddress\n"
                           "A,Common,Increased_Income,[1.1]/[much]/[1.3],Cafe,true,a,b,c,d\n"
                           "A,Common,Increased_Income,[9],Cafe,true,a,b,c,d\n"
                           "B,Common,Increased_Income,[1.1],Moon,true,a,b,c,d\n"
                           "C,Common,Increased_Income,N/A,Cafe,true,a,b,c,d\n"
                           "D,Odd,Increased_Income,[1.1],Cafe,true,a,b,c,d\n"
                           "E,Rare,Reduced_Upgrade_Cost,[0.5],Retail,FALSE,a,b,c,d\n");
    // The step that isn't a number is left out and two remain. The second row named A doesn't
    // replace the first, or there would be one.
    EXPECT_EQ(IdlePassiveCitySkillsService::TryGetSkill("A")->SkillEffects.size(), 2u);
    EXPECT_TRUE(IdlePassiveCitySkillsService::TryGetSkill("E"));
    EXPECT_EQ(IdlePassiveCitySkillsService::TryGetSkill("N/A"), nullptr);
    EXPECT_EQ(log.Count(Severity::Error), 1);
    for (const char* left : {"B", "C", "D"})
        EXPECT_EQ(IdlePassiveCitySkillsService::TryGetSkill(left), nullptr) << left;
    // Each lookup of a dropped row adds an error, which makes 1 + 3 = 4, while asking for N/A
    // added none.
    EXPECT_EQ(log.Count(Severity::Error), 4);
}
