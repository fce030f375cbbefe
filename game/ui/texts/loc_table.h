#pragma once

#include "game/records/loc_id.h"
#include "game/ui/texts/loc_languages.h"

#include <array>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

enum class LocStatus
{
    Success,
    BadLocHashId,
    BadLocTableLine,
    NoTextFoundForLanguage
};

// A table of texts. Its first line names the languages; each other line is a row: a key, then a text per language,
// parted by tabs. "\n" inside a text is a line break. The first language column is always read as English.
class LocTable
{
public:
    // Faults are logged and leave the rest readable.
    LocTable(std::string_view name, std::string_view content);

    // The row's line in the file, counted from the header's 0. 0 when the table doesn't know the id.
    int RowOf(LocID id) const;

    // On failure the text says what is missing.
    LocStatus TryGetText(int row, LocLanguages language, std::string& text) const;

private:
    using Row = std::vector<std::string>; // the texts without the key

    Row ReadRow(std::string_view line, int number, bool checkWidth);
    void FindLanguages(const Row& header);

    std::string name;
    std::vector<Row> rows; // blank lines hold their place
    std::unordered_map<std::int32_t, int> rowsById;
    std::array<int, LocLanguagesCount> columns = {};
};

// Calls back with each cell of a line.
template <class F>
void ForEachCell(std::string_view line, F&& use)
{
    for (size_t end; (end = line.find('\t')) != line.npos; line.remove_prefix(end + 1))
        use(line.substr(0, end));
    use(line);
}
