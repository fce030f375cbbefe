/*
 * Checks the tables of skills, perks and gear together with the texts about them. ForEachRow walks
 * a table, Cell reads one value, and WhyItDoesNothing judges the row that is made of them: it
 * gives the reason why an effect would be useless, or an empty text. The other tests go through
 * the loaded things and skills and compare them with their texts, their ranks and the people who
 * have them.
 */
#include "game/family/people/character_data_service.h"
#include "game/family/people/idle_skills.h"
#include "game/family/things/belongings.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/skill_service.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/family/capo_test.h"

// What looks right in a table and does nothing.
struct EffectRow
{
    // The texts are views, so a row mustn't outlive what it was made from. For perks and gear the
    // trigger stays empty, and the rules on triggers pass them by.
    std::string_view effect, target;
    std::string_view trigger = "", triggerTarget = ""; // of a skill
    bool isGear = false;
};

static std::string WhyItDoesNothing(const EffectRow& row)
{
    const auto isOneOf = [](std::string_view text, std::initializer_list<std::string_view> names)
    { return std::ranges::count(names, text) > 0; };
    if (isOneOf(row.effect, {"Change_Dodge_Chance_X_Percent_For_Y_Seconds", "Raise_Accuracy_X_Percent_For_Y_Seconds"}))
        return "accuracy and dodge begin with 0: a percentage of that is nothing";
    if (row.isGear && !isOneOf(row.target, {"Self", "SelfTeam_Inclusive"}))
        return "gear changes only its bearer";
    if (row.triggerTarget == "TriggerTarget")
        return "a trigger has no target of its own";
    if (row.trigger == "On_Death" && row.triggerTarget == "Self")
        return "the dead have no skills";
    if (row.trigger == "On_Death" && row.target == "TriggerTarget")
        return "an effect doesn't reach whoever has just died";
    if (row.trigger.starts_with("Start_") && !isOneOf(row.triggerTarget, {"Self", "SelfTeam_Inclusive"}))
        return "the fight starts for himself";
    return "";
}

class SkillTablesTest : public NewPlayerTest
{
protected:
    static void ForEachRow(const std::string& table, const std::function<void(const CSVData& data, int row)>& see)
    {
        // A failed ASSERT ends just this call, not the test, so a missing table doesn't keep the
        // others from being checked. A table without rows fails too, since the loop would
        // otherwise pass without having seen anything.
        const auto data = CSVLoader::TryGetCSV(table);
        ASSERT_TRUE(data) << table;
        ASSERT_GT(data->RowCount(), 0);
        for (int row = 0; row < data->RowCount(); ++row)
        {
            SCOPED_TRACE(table + ", row " + ToText(row + 1));
            see(*data, row);
        }
    }
    static std::string_view Cell(const CSVData& data, const std::string& column, int row)
    {
        return data.TryGetColumnValue(column, row).value_or("");
    }
};

TEST_F(SkillTablesTest, EverythingThatPeopleCanDoDoesSomething)
{
    // First the judge itself is tried. The five samples fall under different rules: a percentage
    // of 0, gear for others, a skill of the dead, an effect on the dead, and a start that isn't
    // his own.
    for (const EffectRow& bad : {EffectRow{"Change_Dodge_Chance_X_Percent_For_Y_Seconds", "Self"},
                                 {"Raise_Dodge_X_Value_For_Y_Seconds", "EnemyTeam", "", "", true},
                                 {"Heal_X_Value", "Self", "On_Death", "Self"},
                                 {"Revive_With_X_Health", "TriggerTarget", "On_Death", "SelfTeam_Exclusive"},
                                 {"Heal_X_Value", "Self", "Start_Of_Shootout", "Enemy"}})
        EXPECT_NE(WhyItDoesNothing(bad), "") << bad.effect;

    ForEachRow("skill_config",
               [](const CSVData& data, int row)
               {
                   EXPECT_EQ(WhyItDoesNothing({Cell(data, "effecttype", row), Cell(data, "effecttarget", row),
                                               Cell(data, "triggertype", row), Cell(data, "triggertarget", row)}),
                             "");
                   // A row may read well and still not have been loaded, so its id must lead to a
                   // skill.
                   EXPECT_TRUE(SkillService::TryGetSkill(std::string(Cell(data, "id", row))));
               });
    ForEachRow("Perk_List",
               [](const CSVData& data, int row) {
                   EXPECT_EQ(WhyItDoesNothing({Cell(data, "effect", row), Cell(data, "effecttarget", row)}), "");
               });
    ForEachRow("Gear_List",
               [](const CSVData& data, int row)
               {
                   for (const std::string number : {"1", "2"})
                   {
                       const auto effect = Cell(data, "effecttype" + number, row);
                       const auto target = Cell(data, "effecttarget" + number, row);
                       // N/A marks a slot that the gear leaves free. A missing column gives an
                       // empty target, which isn't the bearer, and so fails instead of passing.
                       EXPECT_TRUE(effect == "N/A" || WhyItDoesNothing({effect, target, "", "", true}).empty());
                   }
               });
    EXPECT_EQ(log.Errors(), "");
}

// They name a value by its place among all those of its effects. What lasts forever has its seconds there: 0.
TEST_F(SkillTablesTest, TextsNameWhatThingsAndSkillsBring)
{
    auto check = [](const LocID& id, const std::vector<LocSubstring>& values)
    {
        const std::string text = LocManager::GetTextViaLocHashID(id);
        for (size_t i = 0; i < 10; ++i)
        {
            const bool isNamed = text.find(Format("[{0}]", i)) != std::string::npos;
            // A text with [2] needs at least three values, and the third mustn't be "0". The size
            // is tested first, so values[i] is read only where it exists. Values that the text
            // doesn't name are no mistake.
            EXPECT_TRUE(!isNamed || (i < values.size() && values[i].SubString() != "0")) << text;
        }
    };
    for (const CardRewardType kind : {CardRewardType::Perk, CardRewardType::Gear, CardRewardType::Gift})
        for (const ThingRef& thing : Belongings::All(kind))
            check(thing->DescriptionLocId(), Belongings::DescriptionValues(*thing, 1));
    for (const auto& [id, skill] : SkillService::AllSkills())
        for (const std::string text : {"Description", "Short"})
            check(id + text, skill.GetDescriptionSubstrings(0));
    for (const auto& [id, skill] : IdlePassiveCitySkillsService::Skills())
        for (const std::string text : {"Description", "Short"})
            check(id + text, skill.GetDescriptionSubstrings(0));
}

TEST_F(SkillTablesTest, EverySkillHasItsThreeTexts)
{
    auto check = [](const auto& skills)
    {
        for (const auto& [id, skill] : skills)
            for (const std::string text : {"", "Description", "Short"})
                EXPECT_TRUE(LocManager::Knows(id + text)) << "content/texts/Loc_Strings.tsv has no " << id + text;
    };
    check(SkillService::AllSkills());
    check(IdlePassiveCitySkillsService::Skills());
}

// A skill grows with each of five stars, and everybody has as many as his rarity promises.
TEST_F(SkillTablesTest, SkillsGrowAndBelongToSomebody)
{
    for (const auto& [id, skill] : SkillService::AllSkills())
    {
        ASSERT_EQ(skill.SkillEffects.size(), 5u) << id;
        for (int rank = 1; rank < 5; ++rank)
            EXPECT_GT(skill.SkillEffects[rank]->ModValue, skill.SkillEffects[rank - 1]->ModValue) << id;
        // The first star brings about half of what the fifth does: if that is 20, the first must
        // lie between 9.4 and 10.6.
        EXPECT_NEAR(skill.SkillEffects[0]->ModValue / skill.SkillEffects[4]->ModValue, 0.5, 0.03) << id;
    }
    for (const CharacterRef& person :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
    {
        const auto skills = std::ranges::count_if(person->skillIds, [](const std::string& id)
                                                  { return SkillService::AllSkills().contains(id); });
        // Ids that AllSkills doesn't hold aren't counted. The comparison needs Rarity to be in
        // rising order: from Epic upwards two skills are due, below it one.
        EXPECT_EQ(skills, person->rarity >= Rarity::Epic ? 2 : 1) << person->characterName;
    }
}
