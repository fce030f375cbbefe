/*
 * Plays thirty random fights, with seeds 0 to 29, in one lab and expects no fault from any.
 */
#include "benchmarks/fights/random_fight.h"

#include <gtest/gtest.h>

// benchmarks/fights/endless plays ten thousand.
TEST(EndlessTest, RandomFightsEndWithoutErrorsAndNobodyStandsAbout)
{
    FightLab lab;
    for (int seed = 0; seed < 30; ++seed)
        EXPECT_EQ(PlayRandomFight(lab, seed).fault, "") << "seed " << seed;
}
