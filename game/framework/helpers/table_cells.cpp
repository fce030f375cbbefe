/*
 * Turns the text of table cells into typed values. The parsers strip the brackets, split the rest
 * by separators and try each item as a number, then as a name. The name readers stand in one
 * shared list, which the static CellNames objects at the end fill at startup from top to bottom;
 * that order decides who gets a name that two kinds know.
 */
#include "game/framework/helpers/table_cells.h"

#include "engine/core/number_text.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

#include <limits>

static std::vector<CellNameReader>& NameReaders()
{
    // Being local, the list is created on first use, so a static CellNames can register whatever
    // the order in which source files are initialized.
    static std::vector<CellNameReader> readers;
    return readers;
}

CellNames::CellNames(CellNameReader reader)
{
    NameReaders().push_back(reader);
}

static AnyValue ReadItem(std::string_view item)
{
    std::int64_t whole;
    // 3000000000 is a whole number but doesn't fit an int, so it goes on to the float.
    if (TryParseWholeNumber(item, whole) && whole == int(whole))
        return int(whole);
    float real;
    if (TryParseInvariantCulture::Float(item, real))
        return real;
    double wide;
    if (TryParseInvariantCulture::Double(item, wide))
        return wide;
    for (CellNameReader read : NameReaders())
        if (AnyValue value = read(item))
            return value;
    return {};
}

static std::string Without(std::string text, std::string_view marker)
{
    // An empty marker would be found at once and forever, so it ends the loop. Markers go wherever
    // they stand: "[1]|[2]" becomes "1|2".
    for (size_t at; !marker.empty() && (at = text.find(marker)) != text.npos;)
        text.erase(at, marker.size());
    return text;
}

// Stops at the first item that nothing can read and leaves the values so far, with an empty one
// last; the callers clear them.
static bool ReadItems(std::string_view text, char separator, std::vector<AnyValue>& values)
{
    for (std::string_view item : Split(text, separator))
        if (!values.emplace_back(ReadItem(item)))
            return false;
    return true;
}

namespace UvUtils
{
bool TryParseTypeMatrix(std::string_view input, std::string_view start, std::string_view end, char separator,
                        std::vector<AnyValue>& values)
{
    values.clear();
    if (!Trim(input).empty() && ReadItems(Without(Without(std::string(input), start), end), separator, values))
        return true;
    values.clear();
    return false;
}

bool TryParse2DTypeMatrix(std::string_view input, std::string_view start, std::string_view end, char rowSeparator,
                          char itemSeparator, std::vector<std::vector<AnyValue>>& grid)
{
    grid.clear();
    // The stripped text needs a name here, because the loop goes on reading it row by row.
    std::string text = Without(Without(std::string(input), start), end);
    for (std::string_view row : Split(text, rowSeparator))
    {
        bool read = ReadItems(row, itemSeparator, grid.emplace_back());
        // The first row sets the width. "[1|2/3]" gives a second row of 3 and an empty value,
        // while "[1/2|3]" fails.
        if (!read || grid.back().size() > grid.front().size())
        {
            grid.clear();
            return false;
        }
        grid.back().resize(grid.front().size());
    }
    return true;
}
} // namespace UvUtils

// "Common" is a rarity and "Gold" a case: the earlier kind has it.
static const CellNames rarities(&ReadCellMembers<Rarity>);
static const CellNames currencies(&ReadCellMembers<CurrencyTypes>);
static const CellNames caseGrades(&ReadCellMembers<EBriefcaseType>);
static const CellNames caseTypes(&ReadCellMembers<EBriefcaseTypes>);
static const CellNames purchaseMethods(&ReadCellMembers<BriefcasePurchaseMethod>);

static AnyValue ReadPerk(std::string_view item)
{
    // Only the part after the last underscore is looked up: "Perk_A_B" is read as "B". An item
    // without the marker is left to other readers.
    return item.find("Perk_") == item.npos ? AnyValue() : ReadCellMembers<PerkType>(item.substr(item.rfind('_') + 1));
}
static const CellNames perks(&ReadPerk);
