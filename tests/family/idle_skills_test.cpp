/*
 * Checks the skills that capos bring to city businesses, from the rows of their table to the
 * effects on one building. The first tests ask the skill service directly, with the usual table
 * and with one full of broken rows, and the last one fills a running game with hired capos and
 * asks which of their skills reach a building. Tables are shared by the whole process, so the
 * fixture resets them after each of its tests.
 */
#include "engine/core/log.h"
#include "game/family/people/character_data_service.h"
#include "game/family/people/idle_skills.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "tests/program/game_test.h"

class IdleSkillsTest : public testing::Test
{
protected:
    // Otherwise the table with the broken rows would still be loaded for whichever test runs next.
    ~IdleSkillsTest() override { CSVLoader::ResetLoadedCSVs(); }

    Log::Capture log;
};

TEST_F(IdleSkillsTest, SkillsGrowWithStarsAndTellByHowMuch)
{
    const auto* cafe = IdlePassiveCitySkillsService::TryGetSkill("IdleSkill_Cafe");
    ASSERT_TRUE(cafe);
    Capo capo;
    EXPECT_EQ(cafe->GetSkillEffectForCapo(capo).ModValue, 1.1f);
    capo.rankIndex = 9;
    // The rank only picks one of five values, from 1.1 at index 0 to 1.5 at index 4. An index
    // beyond them, such as 9, gets the last one.
    EXPECT_EQ(cafe->GetSkillEffectForCapo(capo).ModValue, 1.5f);

    auto text = [](const auto* skill, int rank, int next)
    { return skill->GetDescriptionSubstrings(rank, next)[0].SubString(); };
    EXPECT_EQ(text(cafe, 0, -1), "×1.1");
    EXPECT_EQ(text(cafe, 0, 1), "\u200E×1.1\u00A0→\u00A0<color=#8BC945>×1.2</color>");
    // Rank 5 has no better value than rank 4, so no arrow is shown.
    EXPECT_EQ(text(cafe, 4, 5), "×1.5");
    EXPECT_EQ(text(IdlePassiveCitySkillsService::TryGetSkill("IdleSkill_Garage"), 0, -1), "2%");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(IdleSkillsTest, BrokenRowsCostOnlyThemselves)
{
    // A has one unreadable value among three and then a second row with the same id, B an unknown
    // target, C no parameters and D an unknown rarity. E is sound, and stands last to show that
    // the others don't stop the reading.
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
    // The values 1.1 and 1.3 survive. Had the second row replaced the first, there would be one
    // effect.
    EXPECT_EQ(IdlePassiveCitySkillsService::TryGetSkill("A")->SkillEffects.size(), 2u);
    EXPECT_TRUE(IdlePassiveCitySkillsService::TryGetSkill("E"));
    EXPECT_EQ(IdlePassiveCitySkillsService::TryGetSkill("N/A"), nullptr);
    EXPECT_EQ(log.Count(Severity::Error), 1);
    for (const char* left : {"B", "C", "D"})
        EXPECT_EQ(IdlePassiveCitySkillsService::TryGetSkill(left), nullptr) << left;
    // Rows are judged when somebody asks for them: one error so far, and then one each for B, C
    // and D.
    EXPECT_EQ(log.Count(Severity::Error), 4);
}

TEST_F(GameTest, CaposBringTheirSkillsToTheBusinessThatTheyWorkAt)
{
    RunUntil([&] { return IsInCity(); });
    // Takes the first character with the skill, so two of the capos may share a character. FAIL
    // leaves only this lambda, and the test goes on after it.
    auto hire = [](const std::string& skill, std::optional<int> building, int rankIndex)
    {
        for (const CharacterRef& character : Service::Get<CharacterDataService>().GetAllCharacters())
            if (UvUtils::Contains(character->idleCitySkillIds, skill))
            {
                auto capo = std::make_shared<Capo>();
                capo->characterDataId = character->id;
                if (building)
                    capo->AssignPatrolBuilding(*building);
                capo->rankIndex = rankIndex;
                SaveGameService::SaveData().hiredCapos.push_back(capo);
                return;
            }
        FAIL() << "nobody has " << skill;
    };
    hire("IdleSkill_Cafe", 7, 0);
    hire("IdleSkill_Cafe", 7, 2);
    hire("IdleSkill_Cafe", 8, 0);
    hire("IdleSkill_Cafe", std::nullopt, 0);
    hire("IdleSkill_Hospitality", 7, 1);
    hire("IdleSkill_Casino", 7, 0);

    auto values = [](const BuildingMetadata& building, std::optional<IdlePassiveCitySkillEffectTypes> type = {})
    {
        return Join(IdlePassiveCitySkillsService::GetSkillsThatAffectBuilding(building, type), " ",
                    [](const IdlePassiveCitySkill& skill) { return ToText(skill.ModValue); });
    };
    BuildingMetadata cafe{.Guid = 7, .Type = BuildingType::Cafe, .Category = BuildingCategory::Hospitality};
    // Building 7 gets both of its café capos, 1.1 at rank index 0 and 1.3 at 2, and the 0.03 that
    // goes by category. The casino skill doesn't fit a café, and the capos at building 8 or
    // without work don't count.
    EXPECT_EQ(values(cafe), "1.1 1.3 0.03");
    EXPECT_EQ(values(cafe, IdlePassiveCitySkillEffectTypes::Reduced_Production_Time), "0.03");
    EXPECT_EQ(values({.Guid = 9, .Type = BuildingType::Cafe}), "");
    EXPECT_EQ(log.Errors(), "");
}
