/*
 * Checks a map that is walked in the order of adding and may be changed during the walk. Lookup,
 * erasing and equality are tested with that order in mind, then copying and moving.
 */
#include "engine/core/ordered_map.h"

#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <vector>

using Amounts = OrderedMap<std::string, int>;

static std::vector<std::string> Keys(const Amounts& map)
{
    std::vector<std::string> keys;
    for (const auto& [key, value] : map)
        keys.push_back(key);
    return keys;
}

TEST(OrderedMap, KeepsTheOrderOfAdding)
{
    // The second "soft" is ignored: the first keeps both its place and its value 1. Assigning to a
    // key that is there doesn't move it either.
    Amounts map{{"soft", 1}, {"hard", 2}, {"capo", 3}, {"soft", 9}};
    map["hard"] = 20;
    EXPECT_EQ(Keys(map), (std::vector<std::string>{"soft", "hard", "capo"}));
    EXPECT_EQ(map["soft"], 1);

    EXPECT_EQ(map.erase("soft"), 1u);
    EXPECT_EQ(map.erase("soft"), 0u);
    // A key that was erased counts as new and goes to the end.
    map["soft"] = 5;
    EXPECT_EQ(Keys(map), (std::vector<std::string>{"hard", "capo", "soft"}));
    // The same pairs in another order are not equal.
    EXPECT_NE(map, (Amounts{{"soft", 5}, {"hard", 20}, {"capo", 3}}));
}

TEST(OrderedMap, LooksUpWithoutMakingAString)
{
    Amounts map{{"weapon", 4}};
    EXPECT_TRUE(map.contains(std::string_view("weapons").substr(0, 6)));
    EXPECT_EQ(map.find("weapon")->second, 4);
    EXPECT_EQ(map.find("perk"), map.end());
}

TEST(OrderedMap, ChangesDuringAWalk)
{
    Amounts map{{"a", 1}, {"b", 2}, {"c", 3}};
    std::string seen;
    for (const auto& [key, value] : map)
    {
        seen += key;
        if (key == "b")
        {
            map.erase("a");
            map.erase("c");
            // The walk goes on into entries added on the way, and the hundred new ones must not
            // move the entry that value refers to.
            for (int i = 0; i < 100; ++i)
                map["+" + std::to_string(i)] = i;
            map["a"] = 7;
            EXPECT_EQ(value, 2);
        }
    }
    EXPECT_TRUE(seen.starts_with("ab+0+1+2")) << seen;
    EXPECT_TRUE(seen.ends_with("+98+99a")) << seen;

    for (auto entry = map.begin(); entry != map.end();)
        entry = entry->second % 2 ? map.erase(entry) : std::next(entry);
    // Odd values go. Of 0 to 99 the 50 even ones stay, and b with 2; a is 7 by now.
    EXPECT_EQ(map.size(), 51u);
}

TEST(OrderedMap, CopiesAndMovesStandOnTheirOwn)
{
    Amounts map{{"a", 1}, {"b", 2}};
    Amounts copy = map;
    map.clear();
    EXPECT_EQ(copy.find("b")->second, 2);
    Amounts moved = std::move(copy);
    EXPECT_EQ(moved.find("a")->second, 1);
    copy = moved;
    copy["c"] = 3;
    copy = copy;
    EXPECT_EQ(copy.size(), 3u);
    EXPECT_FALSE(moved.contains("c"));

    // A unique_ptr can't be copied, so this builds only if the move takes the entries over.
    OrderedMap<int, std::unique_ptr<int>> owners;
    owners[3] = std::make_unique<int>(30);
    auto taken = std::move(owners);
    EXPECT_EQ(*taken.find(3)->second, 30);
    EXPECT_TRUE(owners.empty());
}
