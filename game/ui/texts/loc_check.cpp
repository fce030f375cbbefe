/*
 * Checks the text of a translation table without loading it into the game. CheckLocTable sends the
 * first line to CheckHeader and the others to CheckRow, which needs the header's cells for its
 * width and its messages; faults gather in one list in the order found. ListTextsLeftInEnglish
 * walks the same lines separately and gathers keys by language column. Cells and keys are views
 * into the content, so it must outlive the check.
 */
#include "game/ui/texts/loc_check.h"

#include "engine/core/text.h"
#include "game/ui/texts/loc_table.h"

#include <algorithm>
#include <functional>
#include <unordered_map>

using Cells = std::vector<std::string_view>;

static Cells SplitCells(std::string_view line)
{
    Cells cells;
    ForEachCell(line, [&](std::string_view cell) { cells.push_back(cell); });
    return cells;
}

// Line numbers count from 1, as editors do.
static void ForEachLine(std::string_view content, const std::function<void(int, std::string_view)>& use)
{
    for (int number = 1; !content.empty(); ++number)
    {
        // A last line without a line feed ends at the end of the content. A line feed at the very
        // end starts no further line.
        size_t end = std::min(content.find('\n'), content.size());
        use(number, content.substr(0, end));
        content.remove_prefix(std::min(end + 1, content.size()));
    }
}

// What a translation must keep: "[0]", "{0}", "{/}", "{code}", "<b>", "</b>".
static std::vector<std::string_view> FindPlaceholders(std::string_view text)
{
    // Sorted before it is returned, so a translation may move its placeholders: "{0} of {1}"
    // matches "{1}: {0}". Duplicates stay in, so a placeholder used once too often is noticed.
    std::vector<std::string_view> found;
    for (size_t i = 0; i < text.size(); ++i)
    {
        char closing = text[i] == '[' ? ']' : text[i] == '{' ? '}' : text[i] == '<' ? '>' : '\0';
        // A bracket that is never closed counts as plain text.
        size_t end = closing ? text.find(closing, i) : text.npos;
        if (end == text.npos)
            continue;
        found.push_back(text.substr(i, end + 1 - i));
        // The search goes on behind the closing bracket, so "[{0}]" is one placeholder and not
        // two.
        i = end;
    }
    std::ranges::sort(found);
    return found;
}

namespace
{
class TableCheck
{
public:
    TableCheck(std::string_view fileName) : fileName(fileName) {}

    void CheckHeader(std::string_view line)
    {
        header = SplitCells(line);
        for (const EnumTable::Member& language : EnumTableOf(LocLanguages()).Members())
            if (std::count(header.begin() + 1, header.end(), language.name) != 1)
                Add(1, line, 0, Format("the header must name {0} once", language.name));
        // Cell 0 heads the keys and is no language, so both checks leave it out.
        for (size_t i = 1; i < header.size(); ++i)
            if (!EnumFromText<LocLanguages>(header[i]))
                Add(1, line, i, Format("\"{0}\" is no language of the game", header[i]));
        // CheckRow and ListTextsLeftInEnglish take cell 1 as the English text to compare with.
        if (header.size() > 1 && header[1] != "English")
            Add(1, line, 1, "the first language must be English");
    }

    void CheckRow(int number, std::string_view line)
    {
        // Such a line is checked no further, and its key is not remembered for the search for
        // doubles.
        if (line.ends_with('\r') || Trim(line).empty())
            return Add(number, line, 0, "a blank line or one with a carriage return");
        Cells cells = SplitCells(line);
        // Comes before the width check, so that a row of the wrong width still has its key
        // compared with the others.
        CheckKey(number, line, cells[0]);
        if (cells.size() != header.size())
            return Add(number, line, 0,
                       Format("{0} has {1} cells, the header {2}", cells[0], cells.size(), header.size()));
        if (cells.size() < 2)
            return; // the header's fault

        // The loop starts with English itself, which can fail for an empty text or outer blanks
        // but always matches its own placeholders. Only the first fault of a cell is reported.
        auto wanted = FindPlaceholders(cells[1]);
        for (size_t i = 1; i < cells.size(); ++i)
        {
            std::string where = Format("{0}, {1}: ", cells[0], header[i]);
            if (Trim(cells[i]).empty())
                Add(number, line, i, where + "no text");
            else if (Trim(cells[i]) != cells[i])
                Add(number, line, i, where + "a blank at the start or the end");
            else if (FindPlaceholders(cells[i]) != wanted)
                Add(number, line, i, where + "other placeholders than in English");
        }
    }

    std::vector<std::string> faults;

private:
    void CheckKey(int number, std::string_view line, std::string_view key)
    {
        if (key.empty())
            return Add(number, line, 0, "no key");
        LocID id = key;
        // Keyed by id, not by text, so this finds repeated keys as well as different keys whose
        // ids collide. On a collision emplace keeps the earlier entry, and the message can name
        // it.
        auto [known, isNew] = keys.emplace(id.locId, key);
        if (!isNew)
            Add(number, line, 0,
                known->second == key ? Format("{0} stands here twice", key)
                                     : Format("{0} has the same id as {1}", key, known->second));
        else if (id == LocID())
            Add(number, line, 0, Format("{0} has the id of the empty text", key));
    }

    void Add(int number, std::string_view line, size_t cell, std::string_view fault)
    {
        Cells cells = SplitCells(line);
        // The distance between the two pointers is the cell's byte offset, which holds only while
        // cells are views into this same line. A cell that does not exist is reported at the start
        // of the line.
        size_t start = cell < cells.size() ? cells[cell].data() - line.data() : 0;
        // Bytes of the form 10xxxxxx continue a UTF-8 character and are not counted. After 5 bytes
        // that hold 4 characters, the column is 5.
        auto column = std::ranges::count_if(line.substr(0, start), [](char c) { return (c & 0xC0) != 0x80; }) + 1;
        faults.push_back(Format("{0}:{1}:{2}: {3}", fileName, number, column, fault));
    }

    std::string_view fileName;
    Cells header;
    std::unordered_map<std::int32_t, std::string_view> keys;
};
} // namespace

std::vector<std::string> CheckLocTable(std::string_view fileName, std::string_view content)
{
    TableCheck check(fileName);
    ForEachLine(content, [&](int number, std::string_view line)
                { number == 1 ? check.CheckHeader(line) : check.CheckRow(number, line); });
    return check.faults;
}

std::vector<std::string> ListTextsLeftInEnglish(std::string_view content)
{
    Cells header;
    std::vector<std::string> lists;
    ForEachLine(content,
                [&](int number, std::string_view line)
                {
                    Cells cells = SplitCells(line);
                    if (number == 1)
                    {
                        header = cells;
                        // One list per column, so that the same index fits cells, header and
                        // lists. Those of the key and of English stay empty.
                        lists.resize(cells.size());
                    }
                    const bool isName = cells[0].starts_with("Name_"); // many languages write it as we do
                    // Starts at the first column after English. A row of another width than the
                    // header is compared only as far as both reach.
                    for (size_t i = 2; number > 1 && !isName && i < std::min(cells.size(), header.size()); ++i)
                        if (cells[i] == cells[1] && cells[1].find(' ') != cells[1].npos)
                            lists[i] += (lists[i].empty() ? Format("{0}: ", header[i]) : ", ") + std::string(cells[0]);
                });
    // Drops the columns without a finding; the others keep the order of the header.
    std::erase(lists, "");
    return lists;
}
