/*
 * Walks a CSV table by its id column and turns cells into text, keys, flags and enum members.
 * NextRow moves to a row and marks it complete; the readers then work on that row, and what they
 * can't read goes through Missing, which marks the row incomplete and lets reading go on. The
 * complaints gather in one report, which the destructor logs if there are any.
 */
#include "game/family/things/item_list_reader.h"

#include "engine/core/log.h"
#include "game/framework/helpers/collections.h"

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
    isRowComplete = true;
    while (ids && ++row < int(ids->size()))
    {
        const std::string& id = (*ids)[row];
        // An id is a repeat when its first place in the column is an earlier row: with a, b, a the
        // third row is reported and skipped. Invalid ids pass, for the caller to judge.
        if (IsInvalid(id) || UvUtils::FindIndex(*ids, [&](const std::string& other) { return other == id; }) == row)
            return true;
        Report(Format("CSV: {0} has {1} again at row: {2}", table, id, row));
    }
    return false;
}

void ItemListReader::Missing(std::string_view what)
{
    isRowComplete = false;
    Report(Format("CSV: {0} is missing {1} for {2} at row: {3}", table, what, (*ids)[row], row));
}

void ItemListReader::Report(std::string_view line)
{
    report += (report.empty() ? "" : "\n") + std::string(line);
}

std::string_view ItemListReader::Cell(std::string_view column) const
{
    // Call it only after NextRow has returned true, since that is what shows data to be there.
    return data->TryGetColumnValue(column, row).value_or("");
}

std::string ItemListReader::Text(std::string_view column, std::string_view what)
{
    std::string_view cell = Cell(column);
    if (IsInvalid(cell))
        Missing(what);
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
    return flag == "true" || flag == "false" ? std::optional(flag == "true") : std::nullopt;
}
