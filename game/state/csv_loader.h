#pragma once

#include "game/state/csv_data.h"

#include <array>

// Finds balance tables by name. A table is parsed once and kept.
class CSVLoader
{
public:
    static constexpr int ROW_INDEX_VALIDATION_TAGS = 1;
    static constexpr int ROW_INDEX_IDS = 2;
    static constexpr int ROW_INDEX_DATA = 3;

    static constexpr char CSV_CELL_SEPARATOR = ',';
    static constexpr char CSV_VALUE_SEPARATOR = '|'; // between the values of one cell
    static constexpr char CSV_GROUP_SEPARATOR = '/'; // between lists of values: [1|2]/[3|4]

    static constexpr std::string_view EMPTY_CELL = "N/A"; // a cell that has no value
    static constexpr std::array<std::string_view, 4> INVALID_CELLS = {"#REF!", "ERROR", " ", ""};

    // The shipped tables are content/tables/NAME.csv. None when there is no such table, or nothing in it.
    static std::optional<CSVData> TryGetCSV(const std::string& name);

    // A downloaded text that takes the place of the table from the next request on. A broken one is logged, and the
    // shipped table stays.
    static void AssignRemoteCSVs(const std::string& name, std::string text);

    // The shipped table takes the place of a downloaded one that is no good.
    static void DropRemoteCSV(const std::string& name);

    // Another number after each change of the tables, for whoever keeps what he has read of them.
    static int Version();

    // Drops what was downloaded and parsed: the shipped tables are read again.
    static void ResetLoadedCSVs();

    static std::vector<std::vector<std::string>> SplitCSVByGroups(std::string_view cell);
};
