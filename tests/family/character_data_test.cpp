/*
 * Feeds cast tables to CharacterDataService and looks at who comes out: rows dropped or mended,
 * names and women across the three lists, and ids that have gone from the tables. SetTable
 * replaces a table's text, ReadCharacters parses it on the spot, and a service takes the change
 * over when LoadAllCharacterData runs. The later tests follow an unknown id through a save and a
 * new start, and hand out unused people until nobody is left.
 */
#include "tests/family/capo_test.h"

TEST_F(CapoTest, ABrokenRowOfTheCastCostsOnlyItself)
{
    // A and D come through. The rows with #REF! or N/A as id and the one without a name are
    // dropped, while D stays although baker and odd are unknown: he becomes an Enforcer of Common
    // rarity. The n/a among the skills is left out like an empty cell, so A has one idle skill.
    SetTable("Cast", "id,name,type,rarity,icon,prefab,skill1,skill2,idleskill1,idleskill2\n"
                     "A,Ada,Hustler,Epic,i,p,S1,,I1,n/a\n"
                     "#REF!,Bob,Hustler,Epic,i,p,,,,\n"
                     "C,,Hustler,Epic,i,p,,,,\n"
                     "N/A,Nobody,Hustler,Epic,i,p,,,,\n"
                     "D,Dora,baker,odd,,p,,,,\n");
    const std::vector<CharacterRef> cast = CharacterDataService::ReadCharacters("Cast");
    ASSERT_EQ(cast.size(), 2u);
    EXPECT_EQ(cast[0]->unitClass, Capo::Stats::Hustler);
    EXPECT_EQ(cast[0]->skillIds, std::vector<std::string>{"S1"});
    EXPECT_EQ(cast[0]->idleCitySkillIds, std::vector<std::string>{"I1"});
    EXPECT_EQ(cast[1]->unitClass, Capo::Stats::Enforcer);
    EXPECT_EQ(cast[1]->rarity, Rarity::Common);
    EXPECT_EQ(log.Count(Severity::Error), 1); // tells of all
}

TEST_F(CapoTest, EveryListKnowsItsWomen)
{
    auto& cast = Service::Get<CharacterDataService>();
    const std::pair<const char*, bool> people[] = {{"CapoData_001", false},        {"CapoData_003", true},
                                                   {"CapoData_Boss_002", false},   {"CapoData_Boss_003", true},
                                                   {"CapoData_Debtor_001", false}, {"CapoData_Debtor_008", true}};
    for (const auto& [who, isWoman] : people)
        EXPECT_EQ(cast.TryGetCharacterData(who)->isWoman, isWoman) << who;
}

// The tables have only the English one.
TEST_F(CapoTest, EverybodyHasANameInThePlayersLanguage)
{
    auto& cast = Service::Get<CharacterDataService>();
    std::vector<CharacterRef> people = cast.GetAllCharacters();
    for (const char* list : {"Capo_Boss_List", "Capo_Debtor_List"})
        for (const CharacterRef& person : CharacterDataService::ReadCharacters(list))
            people.push_back(person);
    // This floor keeps the loop below from passing because a list came back short or empty.
    EXPECT_GE(people.size(), 32u + 7 + 8);
    for (const CharacterRef& person : people)
        EXPECT_NE(person->CharacterName().locHashId, LocID()) << person->characterName;
}

// Old saves know people who have left the game since.
TEST_F(CapoTest, WhoHasLeftTheTablesIsPlayedByAnotherForGood)
{
    auto capo = std::make_shared<Capo>();
    capo->characterDataId = "CapoData_050";
    capo->Level = 12;
    capo->rankIndex = 2;
    Save().hiredCapos = {capo};
    const std::string face = capo->IconAddress();
    EXPECT_FALSE(face.empty());
    EXPECT_GT(capo->MaxHP(), 0);
    EXPECT_GT(capo->CurrentLevelUpCost(), 0);
    SaveGameService::SaveGame();
    Run(1);
    EXPECT_EQ(log.Count(Severity::Error), 1);

    Start();
    EnterCity();
    const Capo& found = *Capos().HiredCapos().at(0);
    EXPECT_EQ(found.IconAddress(), face);
    EXPECT_EQ(found.characterDataId, "CapoData_050");
    EXPECT_EQ(found.Level, 12);
}

TEST_F(CapoTest, NewPeopleLookLikeNobodyElse)
{
    const Ref<CharacterDataService> ownCast = New<CharacterDataService>(); // whom nobody has promised anybody
    CharacterDataService& cast = *ownCast;
    cast.LoadAllCharacterData();
    std::set<std::string> seen;
    for (int i = 0; i < 32; ++i) // the rarest first, then whoever is left
        EXPECT_TRUE(seen.insert(cast.GetUnusedCharacterDataId(Rarity::Legendary, true)).second);
    // With 32 people taken the search finds null, yet the getter still answers, with an id that
    // was given before.
    EXPECT_EQ(cast.FindUnusedCharacter(Rarity::Common), nullptr);
    EXPECT_FALSE(seen.insert(cast.GetUnusedCharacterDataId(Rarity::Legendary, true)).second);

    SetTable("Capo_List", "id,name,type,rarity,icon,prefab\nA,Ada,Hustler,Rare,i,p\n");
    cast.LoadAllCharacterData();
    // A is Rare and is given for Epic and for Common alike, so the search falls back in both
    // directions. With false he isn't marked as taken and can be given twice.
    EXPECT_EQ(cast.GetUnusedCharacterDataId(Rarity::Epic, false), "A");
    EXPECT_EQ(cast.GetUnusedCharacterDataId(Rarity::Common, false), "A");
    // The boss list is still loaded, but the random pick doesn't draw from it; bosses are found by
    // their id.
    EXPECT_EQ(cast.GetRandomCharacterOfType(CharacterType::Boss), nullptr);
    EXPECT_EQ(cast.GetBossCharacterData("CapoData_Boss_001"), nullptr);
    EXPECT_EQ(cast.GetBossCharacterData("CapoData_Boss_002")->characterName, "Don Ottavio");
}
