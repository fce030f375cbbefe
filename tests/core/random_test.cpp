/*
 * Checks that random numbers can be repeated, are spread evenly and can be fixed for a test.
 * SharedRandom is one generator for everybody, so these tests change its state.
 */
#include "engine/core/random.h"

#include <array>
#include <gtest/gtest.h>
#include <limits>

TEST(Random, SavedStateGivesTheSameNumbersAgain)
{
    Random& random = SharedRandom();
    std::uint64_t state = random.State();
    float first = random.Float(0, 1);
    random.Seed(7);
    int seeded = random.Int(0, 1'000'000);
    EXPECT_EQ(Random(7).Int(0, 1'000'000), seeded);
    EXPECT_NE(Random(8).Int(0, 1'000'000), seeded);
    random.Restore(state);
    EXPECT_EQ(random.Float(0, 1), first);
}

TEST(Random, IntsAreUniformAndStayInside)
{
    Random random(1);
    std::array<int, 6> counts{};
    for (int i = 0; i < 60'000; ++i)
        ++counts.at(random.Int(-2, 4) + 2);
    for (int count : counts)
        EXPECT_NEAR(count, 10'000, 400);

    constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
    int negative = 0;
    // The width of this range doesn't fit an int.
    for (int i = 0; i < 1000; ++i)
        negative += random.Int(lowest, highest) < 0;
    EXPECT_NEAR(negative, 500, 80);
    EXPECT_EQ(random.Int(3, 3), 3);
}

TEST(Random, CirclePointsFillTheCircleEvenly)
{
    Random random(1);
    int inner = 0;
    for (int i = 0; i < 10'000; ++i)
    {
        glm::vec2 point = random.InUnitCircle();
        float square = point.x * point.x + point.y * point.y;
        EXPECT_LE(square, 1.00001f);
        // Half the radius encloses a quarter of the area, so 2500 of 10,000 points.
        inner += square < 0.25f;
    }
    EXPECT_NEAR(inner, 2500, 200);
}

TEST(Random, FixedDrawsReachBothEnds)
{
    {
        // Each draw is a share of the range: 0.3 of 10 gives 3, and 1 gives the last whole number,
        // 9. After the third draw the list starts again, and the shared generator is its own again
        // when the scope ends.
        FixedRandom draws({0, 0.3, 1});
        EXPECT_EQ(SharedRandom().Int(0, 10), 0);
        EXPECT_EQ(SharedRandom().Int(0, 10), 3);
        EXPECT_EQ(SharedRandom().Int(0, 10), 9);
        EXPECT_EQ(SharedRandom().Float(1.1f, 5.3f), 1.1f);
        SharedRandom().Float(0, 1);
        EXPECT_EQ(SharedRandom().Float(1.1f, 5.3f), 5.3f);
    }
    SharedRandom().Seed(7);
    EXPECT_EQ(SharedRandom().Int(0, 1'000'000), Random(7).Int(0, 1'000'000));
}
