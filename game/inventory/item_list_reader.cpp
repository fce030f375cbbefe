/*
 * Walks the rows of a table by its id column and hands out cells as text, keys or flags. NextRow
 * must have returned true before a cell is read. Missing values do not stop the reading: they
 * gather in one report, which is logged when the reader is destroyed.
 */
#include "game/inventory/item_list_reader.h"

#include "engine/core/log.h"
#include "game/framework/helpers/collections.h"

// The parameter has been moved from by the time data is made, so the member is used, and it must
// be declared before data.
ItemListReader::ItemListReader(std::string table) : table(std::move(table)), data(CSVLoader::TryGetCSV(this->table))
{
    const ColumnData* column = data ? data->TryGetColumnValues("id") : nullptr;
    if (column)
        ids = &column->ColumnValues;
}

ItemListReader::~ItemListReader()
{
    if (!report.empty())
        Log::Error(report);
}

bool ItemListReader::NextRow()
{
    return ids && ++row < int(ids->size());
}

void ItemListReader::Missing(std::string_view what)
{
    report += Format("{0}CSV: {1} is missing {2} for {3} at row: {4}", report.empty() ? "" : "\n", table, what,
                     (*ids)[row], row);
}

std::string_view ItemListReader::Cell(std::string_view column) const
{
    return data->TryGetColumnValue(column, row).value_or("");
}

std::string ItemListReader::Text(std::string_view column, std::string_view what)
{
    std::string_view cell = Cell(column);
    if (IsInvalid(cell))
        Missing(what);
    // EMPTY_CELL gives an empty text as well, but is not reported as missing.
    return IsInvalid(cell) || cell == CSVLoader::EMPTY_CELL ? "" : std::string(cell);
}

LocID ItemListReader::TextKey(std::string_view column, std::string_view what)
{
    std::string key = Text(column, what);
    return key.empty() ? LocID() : LocID(key);
}

bool ItemListReader::Flag(std::string_view column, std::string_view what)
{
    std::optional<bool> flag = ParseFlag(Cell(column));
    if (!flag)
        Missing(what);
    return flag.value_or(false);
}

bool ItemListReader::IsInvalid(std::string_view cell)
{
    return UvUtils::Contains(CSVLoader::INVALID_CELLS, cell);
}

std::optional<bool> ItemListReader::ParseFlag(std::string_view cell)
{
    std::string flag = ToLower(Trim(cell));
    // " TRUE " reads as true, while "yes" gives no value, which Flag reports and takes for false.
    return flag == "true" || flag == "false" ? std::optional(flag == "true") : std::nullopt;
}
