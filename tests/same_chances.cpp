#include "engine/core/random.h"

#include <gtest/gtest.h>

// Part of every test program: each test draws the same random numbers every time, alone or after others, so that one
// that fails fails again. `--gtest_random_seed=N`, or GTEST_RANDOM_SEED=N before `./check`, tries others.
static struct SameChances : testing::EmptyTestEventListener
{
    SameChances() { testing::UnitTest::GetInstance()->listeners().Append(this); }
    ~SameChances() override { testing::UnitTest::GetInstance()->listeners().Release(this); }

    void OnTestStart(const testing::TestInfo&) override { SharedRandom().Seed(GTEST_FLAG_GET(random_seed)); }
} sameChances;
