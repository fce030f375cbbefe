/*
 * Checks the content's CSV tables against the tags that head their columns and returns the faults
 * as lines of path, line, column and text. CheckTables makes a TableCheck for each file, which
 * looks at row names, then column ids and cells, then the tags themselves. FaultOfCell first looks
 * up what a whole cell names, then splits it and tests the single values. Rows and texts that
 * cells refer to are read on demand into knownNames, which the tables share and which is emptied
 * when a run begins.
 */
#include "game/state/table_check.h"

#include "engine/core/content.h"
#include "engine/core/number_text.h"
#include "game/records/capo.h"
#include "game/state/csv_loader.h"

#include <algorithm>
#include <map>
#include <set>

// The enumerations that columns may name.
static std::map<std::string_view, const EnumTable*>& Enums()
{
    // Built at the first call, so a TableEnum constructed during the program's start finds the map
    // ready, whatever the order of the files.
    static std::map<std::string_view, const EnumTable*> enums = {
        {"Rarity", &EnumTableOf(Rarity())},
        {"PerkId", &EnumTableOf(PerkId())},
        {"Stats", &EnumTableOf(Capo::Stats())},
    };
    return enums;
}

TableEnum::TableEnum(std::string_view name, const EnumTable& members)
{
    // Only a view of the name and a pointer to the members are kept, so both must outlive the
    // map's use. A name that is there already gets the new members.
    Enums()[name] = &members;
}

static constexpr std::string_view rowTag = "row of ", memberTag = "member of ";

// The rest of the tag, or nothing when it begins otherwise.
static std::string_view After(std::string_view beginning, std::string_view tag)
{
    return tag.starts_with(beginning) ? tag.substr(beginning.size()) : "";
}

// What cells may name, read when the first of them does.
class KnownNames
{
public:
    bool HasRow(std::string_view table, std::string_view name)
    {
        // The entry is made before reading, so a table that can't be read stays as an empty set
        // and isn't tried again.
        auto [rows, isNew] = tables.try_emplace(std::string(table));
        if (isNew)
        {
            const std::string text = Content::ReadText(Format("tables/{0}.csv", table)).value_or("");
            const std::vector<CSVLine> lines = SplitCSVLines(text);
            // With a line of data there is also a line of ids to search; otherwise the loop below
            // doesn't run and the column doesn't matter.
            const size_t id = lines.size() > CSVLoader::ROW_INDEX_DATA ? ColumnOfIds(lines) : 0;
            // A row is known by its first cell and by the one under "id". Where both are the same
            // column, the set swallows the second insertion.
            for (size_t r = CSVLoader::ROW_INDEX_DATA; r < lines.size(); ++r)
                for (size_t column : {size_t(0), id})
                    if (column < lines[r].cells.size())
                        rows->second.insert(CSVKey(lines[r].cells[column]));
        }
        return rows->second.contains(CSVKey(name));
    }

    bool HasText(std::string_view key)
    {
        // The line break stands in for texts that can't be read: texts is then no longer empty,
        // and the file isn't asked for at each key.
        if (texts.empty())
            texts = Content::ReadText("texts/Loc_Strings.tsv").value_or("\n");
        // The line break and the tab enclose the whole key, so "Save" isn't found in a line that
        // begins with "Save_Failed".
        return texts.find(Format("\n{0}\t", key)) != texts.npos;
    }

private:
    static size_t ColumnOfIds(const std::vector<CSVLine>& lines)
    {
        const auto& ids = lines[CSVLoader::ROW_INDEX_IDS].cells;
        // Ids are compared by their CSVKey, and the first column serves when none is called "id".
        auto found = std::ranges::find(ids, "id", &CSVKey);
        return found == ids.end() ? 0 : size_t(found - ids.begin());
    }

    std::map<std::string, std::set<std::string>> tables;
    std::string texts;
};

static KnownNames knownNames;

// What tables name in the rest of the content.
static bool IsThere(std::string_view tag, std::string_view name)
{
    if (tag == "table")
        return Content::Exists(Format("tables/{0}.csv", name));
    if (tag == "picture")
        return Content::Exists(Format("pictures/{0}.svg", name));
    if (tag == "template")
        return Content::Exists(Format("templates/{0}.json", name));
    // Tags that aren't looked up here pass; FaultOfValue deals with figures, rows and members.
    return tag != "key of a text" || knownNames.HasText(name);
}

// "row of A or B" names two.
static std::vector<std::string> TablesOf(std::string_view tag)
{
    std::vector<std::string> tables;
    for (std::string_view word : Split(After(rowTag, tag), ' '))
        if (word != "or")
            tables.emplace_back(word);
    return tables;
}

std::string TableOfRow(std::string_view tag, std::string_view name)
{
    // When several tables have the row, the one named first in the tag wins.
    for (const std::string& table : TablesOf(tag))
        if (knownNames.HasRow(table, name))
            return table;
    return "";
}

std::optional<FigureTag> FigureTag::Read(std::string_view tag)
{
    FigureTag figure;
    std::vector<std::string_view> words = Split(tag, ' ');
    figure.isFixed = words.front() == "fixed";
    if (figure.isFixed)
        words.erase(words.begin());
    if (words.empty() || (words.front() != "integer" && words.front() != "number"))
        return std::nullopt;
    figure.isWhole = words.front() == "integer";
    // Limits come in pairs after the kind. "fixed integer from 0 to 100" loses "fixed", then i = 1
    // reads "from 0" into least and i = 3 reads "to 100" into most. A word without its number, as
    // in "number from", makes the whole tag invalid.
    for (size_t i = 1; i < words.size(); i += 2)
    {
        const bool isLimit = i + 1 < words.size() && (words[i] == "from" || words[i] == "to");
        if (!isLimit ||
            !TryParseInvariantCulture::Double(words[i + 1], words[i] == "from" ? figure.least : figure.most))
            return std::nullopt;
    }
    return figure;
}

static std::string FaultOfFigure(std::string_view value, const FigureTag& figure)
{
    int integer;
    double number;
    if (figure.isWhole && !TryParseInvariantCulture::Int(value, integer))
        return Format("expected a whole number, found '{0}'", value);
    return TryParseInvariantCulture::Double(value, number) ? "" : Format("expected a number, found '{0}'", value);
}

static std::string FaultOfValue(std::string_view value, std::string_view tag)
{
    if (const auto figure = FigureTag::Read(tag))
        return FaultOfFigure(value, *figure);
    const std::string_view tables = After(rowTag, tag);
    // Without the first table the value isn't tested: CheckTags reports the missing table once,
    // instead of a fault in each cell of the column.
    if (!tables.empty() && IsThere("table", TablesOf(tag).front()) && TableOfRow(tag, value).empty())
        return Format("'{0}' is no row of {1}", value, tables);
    // For other tags After gives an empty name, which finds no enumeration, so they end without a
    // fault here.
    auto members = Enums().find(After(memberTag, tag));
    if (members != Enums().end() && !members->second->ValueOf(value))
        return Format("'{0}' is no member of {1}", value, members->first);
    return "";
}

std::string FaultOfCell(std::string_view cell, std::string_view tag)
{
    // This comes before the exit for "text", so even free text must not consist of one of these
    // cells.
    if (std::ranges::count(CSVLoader::INVALID_CELLS, cell))
        return "a cell without a value reads N/A";
    if (cell == CSVLoader::EMPTY_CELL || tag == "text")
        return "";
    // Looks up the cell as a whole, before it is split: a column of tables, pictures, templates or
    // text keys names one thing per cell.
    if (!IsThere(tag, cell))
        return Format("there is no {0} '{1}'", tag, cell);
    for (const auto& group : CSVLoader::SplitCSVByGroups(cell))
        for (const std::string& value : group)
            if (std::string fault = FaultOfValue(value, tag); !fault.empty())
                return fault;
    return "";
}

// Looks through one table.
class TableCheck
{
public:
    explicit TableCheck(const std::string& file) : path(Content::Find(file)), text(Content::ReadText(file).value_or(""))
    {
        // The cells are views into text, so text has to be filled before this and must not change
        // afterwards.
        lines = SplitCSVLines(text);
        CheckRows();
        if (lines.size() < CSVLoader::ROW_INDEX_DATA)
            faults.push_back(path + ":1:1: expected a title, a line of tags and a line of column ids");
        else
            CheckCells();
    }
    TableCheck(const TableCheck&) = delete; // the lines look into the text

    std::vector<std::string> faults;

private:
    void Fault(const CSVLine& line, std::string_view cell, std::string_view what)
    {
        // The column comes from the distance between two pointers, so cell must be a view into
        // this line's text, never a copy. A cell that starts 2 characters in is reported at column
        // 3.
        faults.push_back(Format("{0}:{1}:{2}: {3}", path, line.number, cell.data() - line.text.data() + 1, what));
    }

    void CheckRows()
    {
        std::map<std::string, int> rows;
        for (const CSVLine& line : lines)
        {
            // The first line with a name stays in the map, so a third one is also told of the
            // first. The heading lines take part as well.
            auto [row, isNew] = rows.try_emplace(CSVKey(line.cells[0]), line.number);
            if (!isNew)
                Fault(line, line.cells[0],
                      Format("'{0}' names the row of line {1} already", line.cells[0], row->second));
        }
    }

    void CheckCells()
    {
        const CSVLine& tags = lines[CSVLoader::ROW_INDEX_VALIDATION_TAGS];
        const CSVLine& ids = lines[CSVLoader::ROW_INDEX_IDS];
        CheckIds(ids);
        for (size_t r = 0; r < lines.size(); ++r)
        {
            const CSVLine& line = lines[r];
            // The line of ids sets the width, for the title and the tags, too. A line of another
            // width gets this one fault and its cells aren't tested, as they may have slipped into
            // other columns. If the tags have the wrong width, no cell is tested.
            if (line.cells.size() != ids.cells.size())
                Fault(line, line.cells.back(),
                      Format("expected {0} cells, found {1}", ids.cells.size(), line.cells.size()));
            else if (r >= CSVLoader::ROW_INDEX_DATA && tags.cells.size() == ids.cells.size())
                for (size_t c = 0; c < ids.cells.size(); ++c)
                    if (std::string fault = FaultOfCell(line.cells[c], tags.cells[c]); !fault.empty())
                        Fault(line, line.cells[c], fault);
        }
        CheckTags(tags);
    }

    void CheckIds(const CSVLine& ids)
    {
        std::map<std::string, std::string_view> keys;
        for (std::string_view id : ids.cells)
            if (std::string key = CSVKey(id); key.empty())
                Fault(ids, id, "a column without an id");
            else if (!keys.try_emplace(key, id).second)
                Fault(ids, id, Format("a second column '{0}'", id));
    }

    void CheckTags(const CSVLine& tags)
    {
        static const std::set<std::string_view> simpleTags = {"text", "table", "picture", "template", "key of a text"};
        for (std::string_view tag : tags.cells)
            if (tag.starts_with(rowTag))
            {
                // The braces around this loop are needed: without them the next else would belong
                // to the inner if.
                for (const std::string& table : TablesOf(tag))
                    if (!IsThere("table", table))
                        Fault(tags, tag, Format("there is no table '{0}'", table));
            }
            else if (tag.starts_with(memberTag) && !Enums().contains(After(memberTag, tag)))
                Fault(tags, tag, Format("there is no enumeration '{0}'", After(memberTag, tag)));
            else if (!tag.starts_with(memberTag) && !simpleTags.contains(tag) && !FigureTag::Read(tag))
                Fault(tags, tag, Format("'{0}' is no tag for a column", tag));
    }

    std::string path;
    std::string text;
    std::vector<CSVLine> lines;
};

std::vector<std::string> CheckTables()
{
    // A later run in the same program reads the content afresh instead of judging by names from
    // the last one.
    knownNames = {};
    std::vector<std::string> faults;
    for (const std::string& file : Content::List("tables", ".csv"))
        std::ranges::move(TableCheck(file).faults, std::back_inserter(faults));
    return faults;
}
