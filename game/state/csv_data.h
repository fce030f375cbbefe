#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One line of a table's text. Every comma parts two cells; empty lines are left out.
struct CSVLine
{
    int number; // in the file, from 1
    std::string_view text;
    std::vector<std::string_view> cells;
};

std::vector<CSVLine> SplitCSVLines(std::string_view text);

// What rows and columns are found by: a cell's text without blanks, in lower case.
std::string CSVKey(std::string_view cell);

struct ColumnData
{
    std::string ValidationTag;
    std::string ColumnId;                  // as the table writes it
    std::vector<std::string> ColumnValues; // one a data row
    mutable std::vector<double> Numbers;   // of the same cells, once somebody has asked for one
};

// A balance table. Copies share the one parsed table; the texts it hands out live as long as any of them.
// The first line is the table's title, the second a tag for each column, the third the column ids; data rows follow.
class CSVData
{
public:
    // Reads what can be read: a missing cell reads "N/A". Each fault is told with its line: "12: …".
    CSVData(std::string name, std::string_view text, std::vector<std::string>& faults);

    const std::string& Name() const;

    // The number of data rows, counted by their distinct first cells.
    int RowCount() const;

    std::vector<std::string> GetColumnIds() const; // the columns' keys

    // Null when there is no such column. Columns are asked for by key.
    const ColumnData* TryGetColumnValues(std::string_view columnKey) const;

    // None when there is no such column. An index past either end reads the row at that end.
    std::optional<std::string_view> TryGetColumnValue(std::string_view columnKey, int rowIndex) const;

    // The cell's number, or the first one of a list such as [25|3]. None when it holds none. Cells are parsed once.
    std::optional<double> TryGetNumber(std::string_view columnKey, int rowIndex) const;

    // The data row whose first cell has this name, whatever its blanks and capitals.
    std::optional<int> TryGetRowIndex(std::string_view rowName) const;

private:
    struct Table;
    std::shared_ptr<const Table> table;
};
