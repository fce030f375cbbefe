#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/text.h"
#include "game/records/loc_id.h"
#include "game/state/csv_loader.h"

// Reads a list of items, row by row. What is missing in a row keeps its default, and one message tells of all of it.
// "N/A" is an answer, too: there is none.
class ItemListReader
{
public:
    explicit ItemListReader(std::string table); // with a column "id"
    ~ItemListReader();                          // tells the log
    ItemListReader(const ItemListReader&) = delete;

    bool NextRow(); // false after the last one. A second row with the same id is left out
    void Missing(std::string_view what);
    bool IsRowComplete() const { return isRowComplete; } // as far as it was read

    std::string_view Cell(std::string_view column) const; // empty where there is no such column

    // These complain under the name of what they miss.
    std::string Text(std::string_view column, std::string_view what);
    LocID TextKey(std::string_view column, std::string_view what);
    bool Flag(std::string_view column, std::string_view what);
    template <NamedEnum T>
    T Member(std::string_view column, std::string_view what, T otherwise = T())
    {
        std::optional<T> member = EnumFromText<T>(Cell(column));
        if (!member)
            Missing(what);
        return member.value_or(otherwise);
    }

    static bool IsInvalid(std::string_view cell);
    static std::optional<bool> ParseFlag(std::string_view cell); // "TRUE", "false"

private:
    void Report(std::string_view line);

    std::string table;
    std::optional<CSVData> data;
    const std::vector<std::string>* ids = nullptr;
    int row = -1;
    bool isRowComplete = true;
    std::string report;
};
