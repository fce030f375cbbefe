/*
 * Turns the text of a balance table into columns and rows that can be looked up by key, and
 * answers queries from them. The constructor splits the text into lines, evens out their width
 * against the line of column ids, then copies the cells column by column into one shared table.
 * Lookups go through CSVKey on both the storing and the asking side of rows, while columns expect
 * a ready key. Apart from the numbers, which are parsed on first request and kept, nothing changes
 * after construction.
 */
#include "game/state/csv_data.h"

#include "engine/core/number_text.h"
#include "engine/core/ordered_map.h"
#include "game/state/csv_loader.h"

#include <algorithm>
#include <cmath>

struct CSVData::Table
{
    std::string name;
    OrderedMap<std::string, ColumnData> columns;
    OrderedMap<std::string, int> rows; // the first cells of all lines, with their place among the distinct ones
};

std::vector<CSVLine> SplitCSVLines(std::string_view text)
{
    std::vector<CSVLine> lines;
    // The number also counts the empty lines that are skipped, so a fault points at the real line
    // in the file.
    for (int number = 1; !text.empty(); ++number)
    {
        size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        // A last line without a line break has no character to skip after it, hence the second
        // bound.
        text.remove_prefix(std::min(end + 1, text.size()));
        while (line.ends_with('\r'))
            line.remove_suffix(1);
        if (line.empty())
            continue;

        lines.emplace_back(number, line, Split(line, CSVLoader::CSV_CELL_SEPARATOR));
    }
    return lines;
}

std::string CSVKey(std::string_view cell)
{
    std::string key = ToLower(cell);
    // "Soft Cash" and "softcash" become one key. Blanks here are spaces alone: a tab stays part of
    // the key.
    std::erase(key, ' ');
    return key;
}

CSVData::CSVData(std::string name, std::string_view text, std::vector<std::string>& faults)
{
    std::vector<CSVLine> lines = SplitCSVLines(text);
    if (lines.size() < CSVLoader::ROW_INDEX_DATA)
    {
        faults.push_back("1: expected a title, a line of tags and a line of column ids");
        // The added lines have no cells. The width below is then 0, and the table ends up with a
        // name but no rows or columns.
        lines.resize(CSVLoader::ROW_INDEX_DATA);
    }

    auto made = std::make_shared<Table>();
    size_t width = lines[CSVLoader::ROW_INDEX_IDS].cells.size();
    for (CSVLine& line : lines)
    {
        // With four column ids, a line of three cells is reported and its fourth reads "N/A". A
        // longer line is cut to the width without a fault.
        if (line.cells.size() < width)
            faults.push_back(Format("{0}: expected {1} cells, found {2}", line.number, width, line.cells.size()));
        line.cells.resize(width, CSVLoader::EMPTY_CELL);
        // The three leading lines are entered too. A first cell that repeats keeps its earlier
        // place and uses up no new one.
        if (width > 0)
            made->rows.try_emplace(CSVKey(line.cells[0]), int(made->rows.size()));
    }

    for (size_t c = 0; c < width; ++c)
    {
        ColumnData column;
        column.ValidationTag = lines[CSVLoader::ROW_INDEX_VALIDATION_TAGS].cells[c];
        column.ColumnId = lines[CSVLoader::ROW_INDEX_IDS].cells[c];
        column.ColumnValues.reserve(lines.size() - CSVLoader::ROW_INDEX_DATA);
        // The cells so far are views into the caller's text. They are copied here because the
        // table outlives it.
        for (size_t r = CSVLoader::ROW_INDEX_DATA; r < lines.size(); ++r)
            column.ColumnValues.emplace_back(lines[r].cells[c]);
        // Of two ids with the same key, the later column replaces the earlier.
        made->columns[CSVKey(column.ColumnId)] = std::move(column);
    }
    made->name = std::move(name);
    table = std::move(made);
}

const std::string& CSVData::Name() const
{
    return table->name;
}

int CSVData::RowCount() const
{
    return std::max(0, int(table->rows.size()) - CSVLoader::ROW_INDEX_DATA);
}

std::vector<std::string> CSVData::GetColumnIds() const
{
    std::vector<std::string> keys;
    for (const auto& [key, column] : table->columns)
        keys.push_back(key);
    return keys;
}

const ColumnData* CSVData::TryGetColumnValues(std::string_view columnKey) const
{
    auto found = table->columns.find(columnKey);
    return found == table->columns.end() ? nullptr : &found->second;
}

std::optional<std::string_view> CSVData::TryGetColumnValue(std::string_view columnKey, int rowIndex) const
{
    const ColumnData* column = TryGetColumnValues(columnKey);
    if (!column)
        return std::nullopt;
    const auto& values = column->ColumnValues;
    // Without a data row the upper bound of the clamp would be -1, below its lower one.
    if (values.empty())
        return CSVLoader::EMPTY_CELL;
    return values[size_t(std::clamp(rowIndex, 0, int(values.size()) - 1))];
}

static double ParseNumber(std::string_view cell)
{
    // "[25|3]" has its bar at 3, so two characters from 1 on are taken: "25". With neither a bar
    // nor a closing bracket the count is huge and the rest of the cell is taken.
    if (cell.starts_with('['))
        cell = cell.substr(1, cell.find_first_of("|]") - 1);
    double number;
    return TryParseInvariantCulture::Double(cell, number) ? number : NAN;
}

std::optional<double> CSVData::TryGetNumber(std::string_view columnKey, int rowIndex) const
{
    const ColumnData* column = TryGetColumnValues(columnKey);
    if (!column || column->ColumnValues.empty())
        return std::nullopt;
    // There is at least one cell by now, so an empty list can only mean that nothing was parsed
    // yet. Cells without a number are kept as NAN, which holds their place in the list.
    if (column->Numbers.empty())
        std::ranges::transform(column->ColumnValues, std::back_inserter(column->Numbers), &ParseNumber);
    double number = column->Numbers[size_t(std::clamp(rowIndex, 0, int(column->Numbers.size()) - 1))];
    return std::isnan(number) ? std::nullopt : std::optional(number);
}

std::optional<int> CSVData::TryGetRowIndex(std::string_view rowName) const
{
    auto found = table->rows.find(CSVKey(rowName));
    // The title, tags and ids have places 0 to 2 and are not data. Place 3 becomes data row 0.
    if (found == table->rows.end() || found->second < CSVLoader::ROW_INDEX_DATA)
        return std::nullopt;
    return found->second - CSVLoader::ROW_INDEX_DATA;
}
