/*
 * Checks the random pickers, list helpers, enumeration helpers and the currency flyout lookup
 * against small literal inputs. Where chance is involved, a FixedRandom supplies the draws in the
 * order given, so each result can be worked out by hand.
 */
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/random_picks.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

#include <array>
#include <gtest/gtest.h>
#include <map>

using namespace UvUtils;

struct Chance
{
    float probability;
};

// Runs one weighted pick with a known draw. The place is a fraction of the sum of the weights,
// from 0 to 1.
static int WeightedIndex(std::vector<Chance> chances, double place)
{
    FixedRandom draws({place});
    return GetWeightedRandomIndex(chances, &Chance::probability);
}

TEST(RandomPicks, FollowTheWeights)
{
    EXPECT_EQ(WeightedIndex({}, 0.5), -1);
    // With nothing to weigh, the last index is the fallback, whereas an empty list gives -1.
    EXPECT_EQ(WeightedIndex({{0}, {0}, {0}}, 0.5), 2);
    EXPECT_EQ(WeightedIndex({{0}, {5}}, 0), 1);
    // The weights add up to 4, so the first entry ends at 0.25: a draw of 0.24 lands at 0.96,
    // inside its weight of 1, and 0.26 lands at 1.04, past it.
    EXPECT_EQ(WeightedIndex({{1}, {3}}, 0.24), 0);
    EXPECT_EQ(WeightedIndex({{1}, {3}}, 0.26), 1);
    EXPECT_EQ(WeightedIndex({{1}, {3}, {0}}, 1), 2) << "the very end of the range belongs to nobody";
}

TEST(RandomPicks, ShuffleDrawsFromTheWholeList)
{
    std::vector<int> cards{1, 2, 3};
    FixedRandom draws({0.99, 0, 0.5});
    EXPECT_EQ(Shuffle(cards), (std::vector<int>{2, 1, 3}));
}

TEST(RandomPicks, NeedSomethingToDrawFrom)
{
    std::array<int, 3> numbers{4, 5, 6};
    {
        FixedRandom draws({0.99});
        // The pick is a reference into the array: 0.99 of 3 gives index 2, and the increment turns
        // the 6 there into 7.
        ++GetRandom(numbers);
    }
    EXPECT_EQ(numbers[2], 7);
    std::vector<int> none;
    EXPECT_THROW(GetRandom(none), ArgumentError);
    EXPECT_THROW(GetWeightedRandomItem(none, [](int weight) { return float(weight); }), ArgumentError);
}

TEST(Collections, AnswerForEmptyAndFull)
{
    std::vector<int> list{3, 4, 5};
    auto even = [](int number) { return number % 2 == 0; };
    *Find(list, even) = 6;
    // Find gave a pointer into the list, so the 4 has been overwritten and the list is now 3, 6,
    // 5.
    EXPECT_EQ(FindIndex(list, even), 1);
    EXPECT_EQ(Dequeue(list), 3);
    EXPECT_EQ(Last(list), 5);
    EXPECT_TRUE(Contains(list, 6));
    list.clear();
    EXPECT_EQ(Find(list, even), nullptr);
    EXPECT_EQ(FindIndex(list, even), -1);
    EXPECT_FALSE(Exists(list, even));
    EXPECT_THROW(Dequeue(list), ArgumentError);
    EXPECT_THROW(Last(list), ArgumentError);

    // The limit is an index and is itself included: 1 + 2 = 3. A limit past the end sums the whole
    // array.
    EXPECT_EQ(SumTo(std::array{1, 2, 3}, 1), 3);
    EXPECT_EQ(SumTo(std::array{1, 2, 3}, 10), 6);
    EXPECT_EQ(SumTo({}, 0), 0);

    std::map<std::string, int> cards{{"rage", 2}};
    EXPECT_EQ(GetOrDefault(cards, "rage"), 2);
    EXPECT_EQ(GetOrDefault(cards, "taunt"), 0);
    // Asking for a missing key must not insert it, as the map's own operator[] would.
    EXPECT_EQ(cards.size(), 1u);
}

TEST(Enumerations, ListTheirMembersAndFlags)
{
    auto currencies = GetEnumValues<CurrencyTypes>();
    EXPECT_EQ(currencies.front(), CurrencyTypes::Soft);
    EXPECT_EQ(currencies.back(), CurrencyTypes::Invalid);

    using enum EBriefcaseTypes;
    EXPECT_TRUE(EnumExtensions::IsFlagSet(Perk | Gift, Equipment));
    EXPECT_FALSE(EnumExtensions::IsFlagSet(Perk | Gift, None));
    EXPECT_FALSE(EnumExtensions::IsFlagSet(Perk | Gift, Weapon));
    // Equipment and Generic are listed although the mask does not name them.
    EXPECT_EQ(EnumExtensions::GetFlags(Capo | Gift), (std::vector{Capo, Gift, Equipment, Generic}));
}

TEST(Currencies, FlyToTheirCounters)
{
    EXPECT_EQ(GetCurrencyFlyoutTarget(CurrencyTypes::Mansion), FlyoutTargets::Mansion);
    EXPECT_EQ(GetCurrencyFlyoutTarget(CurrencyTypes::Other), FlyoutTargets::Store);
    EXPECT_EQ(GetCurrencyFlyoutTarget(CurrencyTypes::Invalid), FlyoutTargets::Store);
}
