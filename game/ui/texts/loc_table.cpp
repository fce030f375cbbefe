#include "game/ui/texts/loc_table.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

#include <algorithm>

static std::string WithLineBreaks(std::string_view cell)
{
    std::string text(cell);
    // Two characters become one, and the search goes on behind the new line break.
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at)
        text.replace(at, 2, "\n");
    return text;
}

LocTable::LocTable(std::string_view name, std::string_view content) : name(name)
{
    bool checkWidth = true;
    while (!content.empty())
    {
        size_t end = std::min(content.find('\n'), content.size());
        std::string_view line = content.substr(0, end);
        content.remove_prefix(std::min(end + 1, content.size()));
        if (line.ends_with('\r'))
            line.remove_suffix(1);

        int number = int(rows.size());
        if (Trim(line).empty())
        {
            rows.emplace_back();
            continue;
        }
        rows.push_back(ReadRow(line, number, checkWidth));
        if (number > 0)
        {
            // Rows without a key stay out of the index; a repeated key leads to its last row.
            if (std::string_view key = line.substr(0, line.find('\t')); !key.empty())
                rowsById[LocKeyHash(key)] = number;
            continue;
        }
        // A table may come with fewer languages than the game speaks.
        checkWidth = int(rows[0].size()) >= LocLanguagesCount;
        FindLanguages(rows[0]);
    }
}

LocTable::Row LocTable::ReadRow(std::string_view line, int number, bool checkWidth)
{
    Row row;
    row.reserve(LocLanguagesCount);
    // A line with a key, "Hello" and "Bonjour" gives two cells. The header loses its first cell in
    // the same way, so its column numbers fit the rows.
    ForEachCell(line.substr(line.find('\t') + 1), [&](std::string_view cell) { row.push_back(WithLineBreaks(cell)); });
    if (checkWidth && number > 0 && int(row.size()) < LocLanguagesCount)
        Log::Error(Format("Error parsing '{0}{1}' line {2}: Incorrect number of columns (has {3}, expected {4})\n{5}",
                          name, ".tsv", number, row.size(), LocLanguagesCount, line));
    return row;
}

void LocTable::FindLanguages(const Row& header)
{
    for (auto& [language, number] : EnumTableOf(LocLanguages()).Members())
    {
        // English keeps the 0 that columns starts with, and so does a language that the header
        // lacks.
        if (number == int(LocLanguages::English))
            continue;
        auto column =
            std::ranges::find(header, ToLower(language), [](const std::string& cell) { return ToLower(cell); });
        if (column != header.end())
            columns[number] = int(column - header.begin());
        else
            Log::Error(Format("Could not find \"{0}\" in the Localisation Strings file. Did you rename this language? "
                              "Please ensure both it and the entry in {1} match up. Defaulting to English text for "
                              "this language.",
                              language, "LocLanguages"));
    }
}

int LocTable::RowOf(LocID id) const
{
    auto found = rowsById.find(id.locId);
    return found == rowsById.end() ? 0 : found->second;
}

LocStatus LocTable::TryGetText(int row, LocLanguages language, std::string& text) const
{
    // Row 0 is the header and also RowOf's answer for an unknown id, so it is refused.
    if (row <= 0 || row >= int(rows.size()))
    {
        text = Format("Bad Row ID. There is no row {0} in {1}.tsv.", row, name);
        return LocStatus::BadLocTableLine;
    }
    size_t column = columns[int(language)];
    // A row that is too short and an empty cell give the same answer.
    if (column >= rows[row].size() || rows[row][column].empty())
    {
        text.clear();
        return LocStatus::NoTextFoundForLanguage;
    }
    text = rows[row][column];
    return LocStatus::Success;
}
