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
    static std::map<std::string_view, const EnumTable*> enums = {
        {"Rarity", &EnumTableOf(Rarity())},
        {"PerkId", &EnumTableOf(PerkId())},
        {"Stats", &EnumTableOf(Capo::Stats())},
    };
    return enums;
}

TableEnum::TableEnum(std::string_view name, const EnumTable& members)
{
    Enums()[name] = &members;
}

// Looks through one table.
class TableCheck
{
public:
    explicit TableCheck(const std::string& file) : path(Content::Find(file)), text(Content::ReadText(file).value_or(""))
    {
        lines = SplitCSVLines(text);
    }
    TableCheck(const TableCheck&) = delete; // the lines look into the text

    void FindRows()
    {
        for (const CSVLine& line : lines)
        {
            auto [row, isNew] = rows.try_emplace(CSVKey(line.cells[0]), line.number);
            if (!isNew)
                Fault(line, line.cells[0],
                      Format("'{0}' names the row of line {1} already", line.cells[0], row->second));
        }
    }

    void CheckCells(const std::map<std::string, TableCheck>& tables)
    {
        if (lines.size() < CSVLoader::ROW_INDEX_DATA)
        {
            faults.push_back(path + ":1:1: expected a title, a line of tags and a line of column ids");
            return;
        }
        const CSVLine& tags = lines[CSVLoader::ROW_INDEX_VALIDATION_TAGS];
        const CSVLine& ids = lines[CSVLoader::ROW_INDEX_IDS];
        CheckIds(ids);
        for (size_t r = 0; r < lines.size(); ++r)
        {
            const CSVLine& line = lines[r];
            if (line.cells.size() != ids.cells.size())
                Fault(line, line.cells.back(),
                      Format("expected {0} cells, found {1}", ids.cells.size(), line.cells.size()));
            else if (r >= CSVLoader::ROW_INDEX_DATA && tags.cells.size() == ids.cells.size())
                for (size_t c = 0; c < ids.cells.size(); ++c)
                    CheckCell(line, line.cells[c], tags.cells[c], tables);
        }
        CheckTags(tags, tables);
    }

    std::vector<std::string> faults;

private:
    void Fault(const CSVLine& line, std::string_view cell, std::string_view what)
    {
        faults.push_back(Format("{0}:{1}:{2}: {3}", path, line.number, cell.data() - line.text.data() + 1, what));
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

    void CheckTags(const CSVLine& tags, const std::map<std::string, TableCheck>& tables)
    {
        static const std::set<std::string_view> simpleTags = {"text",    "integer",  "number",       "table",
                                                              "picture", "template", "key of a text"};
        for (std::string_view tag : tags.cells)
            if (tag.starts_with(rowTag) && !tables.contains(TableOf(tag)))
                Fault(tags, tag, Format("there is no table '{0}'", tag.substr(rowTag.size())));
            else if (tag.starts_with(memberTag) && !Enums().contains(tag.substr(memberTag.size())))
                Fault(tags, tag, Format("there is no enumeration '{0}'", tag.substr(memberTag.size())));
            else if (!tag.starts_with(rowTag) && !tag.starts_with(memberTag) && !simpleTags.contains(tag))
                Fault(tags, tag, Format("'{0}' is no tag for a column", tag));
    }

    // What tables name in the rest of the content.
    static bool IsThere(std::string_view tag, std::string_view name)
    {
        if (tag == "table")
            return Content::Exists(Format("tables/{0}.csv", name));
        if (tag == "picture")
            return Content::Exists(Format("pictures/{0}.svg", name));
        if (tag == "template")
            return Content::Exists(Format("templates/{0}.json", name));
        if (tag == "key of a text")
            return Content::ReadText("texts/Loc_Strings.tsv").value_or("").find(Format("\n{0}\t", name)) !=
                   std::string::npos;
        return true;
    }

    void CheckCell(const CSVLine& line, std::string_view cell, std::string_view tag,
                   const std::map<std::string, TableCheck>& tables)
    {
        if (std::ranges::count(CSVLoader::INVALID_CELLS, cell))
            return Fault(line, cell, "a cell without a value reads N/A");
        if (cell == CSVLoader::EMPTY_CELL || tag == "text")
            return;
        if (!IsThere(tag, cell))
            return Fault(line, cell, Format("there is no {0} '{1}'", tag, cell));
        auto table = tables.find(TableOf(tag));
        for (const auto& group : CSVLoader::SplitCSVByGroups(cell))
            for (const std::string& value : group)
            {
                int integer;
                double number;
                if (tag == "integer" && !TryParseInvariantCulture::Int(value, integer))
                    Fault(line, cell, Format("expected a whole number, found '{0}'", value));
                else if (tag == "number" && !TryParseInvariantCulture::Double(value, number))
                    Fault(line, cell, Format("expected a number, found '{0}'", value));
                else if (table != tables.end() && !table->second.HasRow(value))
                    Fault(line, cell, Format("'{0}' is no row of {1}", value, tag.substr(rowTag.size())));
                else if (auto members = Enums().find(MemberOf(tag));
                         members != Enums().end() && !members->second->ValueOf(value))
                    Fault(line, cell, Format("'{0}' is no member of {1}", value, members->first));
            }
    }

    bool HasRow(std::string_view name) const
    {
        auto row = rows.find(CSVKey(name));
        return row != rows.end() && row->second > lines[CSVLoader::ROW_INDEX_IDS].number;
    }

    static std::string TableOf(std::string_view tag)
    {
        return tag.starts_with(rowTag) ? Format("tables/{0}.csv", tag.substr(rowTag.size())) : "";
    }

    static std::string_view MemberOf(std::string_view tag)
    {
        return tag.starts_with(memberTag) ? tag.substr(memberTag.size()) : "";
    }

    static constexpr std::string_view rowTag = "row of ";
    static constexpr std::string_view memberTag = "member of ";

    std::string path;
    std::string text;
    std::vector<CSVLine> lines;
    std::map<std::string, int> rows; // the first cells, with their lines
};

std::vector<std::string> CheckTables()
{
    std::map<std::string, TableCheck> tables;
    for (const std::string& file : Content::List("tables", ".csv"))
        tables.try_emplace(file, file).first->second.FindRows();
    std::vector<std::string> faults;
    for (auto& [file, table] : tables)
    {
        table.CheckCells(tables);
        faults.insert(faults.end(), table.faults.begin(), table.faults.end());
    }
    return faults;
}
