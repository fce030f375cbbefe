/*
 * Turns the cells of one table row into texts, numbers and enum members, and adds a line to the
 * caller's problem text for a cell that won't do. Text, Number and Member return something even
 * then, so IsComplete must be asked after the last read and before the values are used. The table
 * and the problem text are held by reference and must outlive the reader.
 */
#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/number_text.h"
#include "engine/core/text.h"
#include "game/state/csv_loader.h"

#include <algorithm>

// Reads the cells of one row, and gathers what is wrong with them.
class RowReader
{
public:
    RowReader(const CSVData& table, int row, std::string& problems) : table(table), row(row), problems(problems) {}

    static bool IsBlank(std::string_view cell)
    {
        return std::ranges::find(CSVLoader::INVALID_CELLS, cell) != CSVLoader::INVALID_CELLS.end();
    }

    std::string_view Cell(std::string_view column) const { return table.TryGetColumnValue(column, row).value_or(""); }

    std::string Text(std::string_view column)
    {
        std::string_view cell = Cell(column);
        if (IsBlank(cell))
            Miss(column);
        return std::string(cell);
    }

    double Number(std::string_view column, bool mayBeMissing = false)
    {
        double value = 0;
        std::string_view cell = Cell(column);
        // mayBeMissing excuses just the text EMPTY_CELL; a cell such as "abc" is still noted.
        if (!TryParseInvariantCulture::Double(cell, value) && !(mayBeMissing && cell == CSVLoader::EMPTY_CELL))
            Miss(column);
        return value;
    }

    template <NamedEnum T>
    T Member(std::string_view column, T otherwise = T(0))
    {
        std::string name(Cell(column));
        // Enum names can't contain spaces, so "Mad Dog" is looked up as "MadDog".
        std::erase(name, ' ');
        auto value = EnumFromText<T>(name);
        if (!value)
            Miss(column);
        return value.value_or(otherwise);
    }

    void Miss(std::string_view column)
    {
        problems += Format("CSV: {0} is missing {1} at row: {2}\n", table.Name(), column, row);
        isComplete = false;
    }

    bool IsComplete() const { return isComplete; }

private:
    const CSVData& table;
    int row;
    std::string& problems;
    bool isComplete = true;
};
