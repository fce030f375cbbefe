/*
 * Checks how the text of a table cell becomes typed values, either as a list or as a grid of rows.
 * The helpers parse a cell and also check that the returned flag agrees with whether there are
 * values. The item tests then ask for the exact type, since the same text could fit several kinds.
 */
#include "game/framework/helpers/table_cells.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

#include <gtest/gtest.h>

static std::vector<AnyValue> List(std::string_view cell)
{
    // Starts with a value in it, so a failed parse passes only if it clears what was there.
    std::vector<AnyValue> values{1};
    bool read = UvUtils::TryParseTypeMatrix(cell, "[", "]", '|', values);
    EXPECT_EQ(read, !values.empty()) << cell;
    return values;
}

static std::vector<std::vector<AnyValue>> Grid(std::string_view cell)
{
    std::vector<std::vector<AnyValue>> grid{{1}};
    bool read = UvUtils::TryParse2DTypeMatrix(cell, "[", "]", '/', '|', grid);
    EXPECT_EQ(read, !grid.empty()) << cell;
    return grid;
}

template <class T>
static void ExpectItem(std::string_view item, T expected)
{
    auto values = List(item);
    ASSERT_EQ(values.size(), 1u) << item;
    auto value = values[0].As<T>();
    ASSERT_TRUE(value) << item;
    EXPECT_EQ(*value, expected) << item;
}

TEST(TableCells, TypeEachItemByTheFirstKindThatKnowsIt)
{
    ExpectItem("[ 1]", 1);
    ExpectItem("[2.5]", 2.5f);
    // Too large for an int, which ends at 2147483647, so it becomes a float. The next one is
    // beyond the float range of about 3.4e38 and becomes a double.
    ExpectItem("[3000000000]", 3e9f);
    ExpectItem("[1e100]", 1e100);
    ExpectItem("[Rare]", Rarity::Rare);
    ExpectItem("[Common]", Rarity::Common);
    ExpectItem("[Soft ]", CurrencyTypes::Soft);
    ExpectItem("[Perk]", CurrencyTypes::Perk);
    ExpectItem("[Gold]", EBriefcaseType::Gold);
    ExpectItem("[Leather]", EBriefcaseTypes::Leather);
    ExpectItem("[Leather, Gift]", EBriefcaseTypes::Leather | EBriefcaseTypes::Gift);
    ExpectItem("[Ads]", BriefcasePurchaseMethod::Ads);
    ExpectItem("[Perk_Rage]", PerkType::Rage);
    EXPECT_EQ(List("1|2.5|Rare|Soft").size(), 4u);
}

TEST(TableCells, OneUnknownItemFailsTheCell)
{
    // One bad item empties the whole list, even when those before it were readable. Names are
    // matched with their case, so soft is unknown.
    for (const char* cell : {"", "  ", "[]", "[1||2]", "[1|soft]", "[Perk_Unknown]", "[Rage]", "[Soft,Gold]"})
        EXPECT_TRUE(List(cell).empty()) << cell;
    for (const char* cell : {"", "[Soft|100/]", "[Soft/Hard|5]"})
        EXPECT_TRUE(Grid(cell).empty()) << cell;
}

TEST(TableCells, GridsAreAsWideAsTheirFirstRow)
{
    auto grid = Grid("[Soft|100/Hard]");
    ASSERT_EQ(grid.size(), 2u);
    EXPECT_EQ(*grid[0][1].As<int>(), 100);
    EXPECT_EQ(*grid[1][0].As<CurrencyTypes>(), CurrencyTypes::Hard);
    // The second row has one item but is filled up to the width of the first, with an empty value
    // at the end.
    ASSERT_EQ(grid[1].size(), 2u);
    EXPECT_FALSE(grid[1][1]);
}
