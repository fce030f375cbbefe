/*
 * Checks the numbers behind strength: one man with his gun, the best team that the save can field,
 * and the multiplier for a gap between two sides. The multipliers and offsets belong to the
 * service and not to a man, so a table loaded halfway through a test changes what the same man
 * counts for afterwards.
 */
#include "game/family/people/power_level_service.h"
#include "tests/family/capo_test.h"

TEST_F(CapoTest, PowerIsWhatHeAndHisGunDo)
{
    auto capo = Hire("CapoData_001"); // attack 27, and a gun of 30
    EXPECT_EQ(PowerLevelService::GetCapoPowerLevel(*capo), 57);
    EXPECT_EQ(capo->Power(), 57);

    SetTable("PowerLevel_Multipliers", "attackmult,attackoffset,overalloffset\n0.5,10.7,much\n");
    PowerLevelService::Offsets.OverallOffset = 3;
    PowerLevelService::LoadPowerLevelCSV(); // a cell without a number changes nothing
    // Attack 27 × 0.5 is 13.5; with 10.7 and the gun's 30 that makes 54.2, cut to 54. The overall
    // offset is added after the cut and is still the 3 set by hand, which gives 57.
    EXPECT_EQ(PowerLevelService::GetCapoPowerLevel(*capo), std::floor(10.7 + 13.5 + 30) + 3);
    EXPECT_GT(log.Errors(), "");

    const CharacterRef otis = Service::Get<CharacterDataService>().TryGetCharacterData("CapoData_002");
    EXPECT_EQ(PowerLevelService::GetCharacterPowerLevel(*otis), 57); // as he would come
}

TEST_F(CapoTest, TheBestTeamTakesTheBestGuns)
{
    for (int i = 1; i <= 5; ++i)
        Hire(Format("CapoData_00{0}", i), i * 5);
    for (const char* name : {"thetypewriter", "gone"})
    {
        Save().weapons.push_back(std::make_shared<WeaponInstance>());
        Save().weapons.back()->name = name;
        Save().weapons.back()->levelIndex = 20;
    }
    PowerLevelService::BestTeam team = PowerLevelService::GetBestPossiblePowerLevel();
    ASSERT_EQ(team.capos.size(), 4u);
    EXPECT_EQ(team.capos[0]->characterDataId, "CapoData_005");
    EXPECT_EQ(team.capos[0]->EquippedWeapon->name, "thetypewriter");
    // The index in the save counts from nought, the level from one: 20 becomes 21.
    EXPECT_EQ(team.capos[0]->EquippedWeapon->level, 21);
    EXPECT_TRUE(team.capos[1]->HasDefaultWeapon());
    EXPECT_TRUE(Save().hiredCapos[4]->HasDefaultWeapon()); // they are copies
    double sum = 0;
    for (const auto& capo : team.capos)
        sum += PowerLevelService::GetCapoPowerLevel(*capo);
    EXPECT_EQ(team.powerLevel, sum);
}

TEST_F(CapoTest, RivalsHitHarderWhenTheGapIsWide)
{
    using namespace GlobalCapoMultipliers;
    // The ratio decides: 40 against 100 doubles, 95 against 100 adds nothing. An enemy of nought
    // must give 1 and not a division by nought.
    for (auto [player, enemy, multiplier] : {std::array{40.0, 100.0, 2.0},
                                             {60, 100, 1.5},
                                             {75, 100, 1.2},
                                             {95, 100, 1},
                                             {300, 100, 1},
                                             {5, 0, 1},
                                             {0, 0, 1}})
        EXPECT_FLOAT_EQ(GetPowerLevelPenaltyMultiplierForDiscrepancy(player, enemy), float(multiplier))
            << player << " against " << enemy;
    EXPECT_THROW(GetPowerLevelPenaltyThreshold(3), ArgumentError);
}
