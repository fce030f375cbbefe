/*
 * Compares the text of a table or of settings with its shipped counterpart and collects every
 * difference that goes too far as a line of text. TableJudge goes cell by cell and lets the
 * validation tag of the column decide what may change. SettingsJudge walks the JSON before it is
 * read into an asset; afterwards FindLosses compares what the asset holds with what it held
 * before. An Error thrown on the way becomes the only fault.
 */
#include "game/state/file_judge.h"

#include "engine/core/content.h"
#include "engine/core/number_text.h"
#include "engine/scene/settings_assets.h"
#include "game/state/csv_loader.h"
#include "game/state/table_check.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

// Looks at the characters alone: "5" passes as well, an empty text doesn't.
static bool IsVersion(std::string_view text) // "1.5.0"
{
    return !text.empty() && text.find_first_not_of("0123456789.") == text.npos;
}

// What goes by a name in the files, the game writes as numbers.
static bool AreSameNumbers(const Json& a, const Json& b)
{
    // Lists have to be equally long and agree place by place. Two empty ones don't count as the
    // same numbers here.
    if (a.IsArray() && b.IsArray())
        return !a.Elements().empty() && std::ranges::equal(a.Elements(), b.Elements(), &AreSameNumbers);
    // Compared as floats, since a float that was written out carries more decimals: 0.1 and
    // 0.10000000149 are the same one.
    return a.IsNumber() && b.IsNumber() && float(a.AsDouble()) == float(b.AsDouble());
}

// For a shipped 20 everything from 2 to 200 is near. The ratio keeps the sign, so -5 allows -50 to
// -0.5 but not 5, and 0 is never near a figure other than 0. A shipped 0 has no ratio and gets a
// range of its own.
static bool IsNear(double value, double shipped)
{
    if (shipped == 0)
        return value >= 0 && value <= 10;
    const double ratio = value / shipped;
    return std::isfinite(value) && ratio >= 0.0999 && ratio <= 10.001; // as decimals are rounded
}

// Tables

// "[20|3]/[1]" has the form "[|]/[]".
static std::string FormOf(std::string_view cell)
{
    std::string form;
    std::ranges::copy_if(cell, std::back_inserter(form),
                         [](char c) { return std::string_view("[]|/").find(c) != std::string_view::npos; });
    return form;
}

// Flattens the groups into one list, so that MayReplace can compare the numbers place by place.
// The grouping is lost here, which is why FormOf is compared besides.
static std::vector<double> NumbersOf(std::string_view cell)
{
    std::vector<double> numbers;
    for (const auto& group : CSVLoader::SplitCSVByGroups(cell))
        for (const std::string& value : group)
            TryParseInvariantCulture::Double(value, numbers.emplace_back());
    return numbers;
}

// Decides whether a cell may stand where the shipped one stood. The order matters: an unchanged
// cell passes even if its figure is fixed or beyond the limits of its tag, and after that an empty
// cell can neither appear nor go away.
static bool MayReplace(std::string_view cell, std::string_view shipped, std::string_view tag)
{
    if (cell == shipped)
        return true;
    if (cell == CSVLoader::EMPTY_CELL || shipped == CSVLoader::EMPTY_CELL)
        return false;
    if (const auto figure = FigureTag::Read(tag))
    {
        const std::vector<double> numbers = NumbersOf(cell);
        auto isWithinLimits = [&](double number) { return number >= figure->least && number <= figure->most; };
        // The permitted characters shut out words that a number parser may accept, such as "nan"
        // or "inf". With the form, "[40|3]/[1]" may replace "[20|3]/[1]" if the limits allow 40,
        // but "[40|3|1]" may not.
        return !figure->isFixed && cell.find_first_not_of("0123456789.eE+-[]|/") == cell.npos &&
               FormOf(cell) == FormOf(shipped) && std::ranges::all_of(numbers, isWithinLimits) &&
               std::ranges::equal(numbers, NumbersOf(shipped), &IsNear);
    }
    // What is no figure counts as a name: it may change to another row of the same table. Where
    // the shipped cell belongs to no table, only the unchanged text passes, which was settled
    // above.
    const std::string table = TableOfRow(tag, shipped);
    return !table.empty() && TableOfRow(tag, cell) == table;
}

// Does all its work in the constructor; the result is in faults afterwards. Rows are matched by
// their position, not by their id, and rows behind the last shipped one are new.
class TableJudge
{
public:
    TableJudge(std::string_view text, std::string_view shippedText)
        : lines(SplitCSVLines(text)), shipped(SplitCSVLines(shippedText))
    {
        // A table that wasn't found arrives as an empty text and ends here as well. Past this
        // point the rows with tags and ids can be indexed.
        if (shipped.size() <= CSVLoader::ROW_INDEX_DATA)
            faults.push_back("the game has no such table");
        else if (lines.size() < shipped.size())
            faults.push_back("rows are missing");
        else
            for (size_t row = 0; row < lines.size(); ++row)
                JudgeRow(row);
    }

    std::vector<std::string> faults;

private:
    void JudgeRow(size_t row)
    {
        const CSVLine& line = lines[row];
        // Comes first and ends the row, so that a column number means the same in the row and in
        // the tags.
        if (line.cells.size() != shipped[CSVLoader::ROW_INDEX_IDS].cells.size())
            return Fault(line, "it has another number of cells");
        // Both heading rows must match exactly. Other rows before the data are held only to the
        // number of their cells.
        if (row == CSVLoader::ROW_INDEX_VALIDATION_TAGS || row == CSVLoader::ROW_INDEX_IDS)
        {
            if (line.cells != shipped[row].cells)
                Fault(line, "the columns have to stay as they are");
        }
        else if (row >= CSVLoader::ROW_INDEX_DATA)
            for (size_t column = 0; column < line.cells.size(); ++column)
                JudgeCell(row, column);
    }

    // Reports at most one fault for a cell: first its format, then its id, then its value. An old
    // row has to keep its id and is compared with the same cell; a new one needs an unused id, and
    // its other cells have to resemble some shipped row.
    void JudgeCell(size_t row, size_t column)
    {
        const std::string_view cell = lines[row].cells[column];
        const std::string_view tag = shipped[CSVLoader::ROW_INDEX_VALIDATION_TAGS].cells[column];
        const bool isNew = row >= shipped.size();
        // A first column of numbers holds figures, not ids, and is judged like the other columns.
        const bool isId = column == 0 && !tag.starts_with("number");
        if (const std::string fault = FaultOfCell(cell, tag); !fault.empty())
            Fault(lines[row], fault);
        else if (isId && isNew ? !IsNewId(row) : isId && cell != shipped[row].cells[0])
            Fault(lines[row], Format("'{0}' stands where another row was", cell));
        else if (!isId && !(isNew ? IsLikeAny(cell, column, tag) : MayReplace(cell, shipped[row].cells[column], tag)))
            Fault(lines[row], Format("'{0}' is too far from what the game has there", cell));
    }

    // Nothing that the game is shipped with belongs to a name that it doesn't know.
    bool IsNewId(size_t row) const
    {
        // A table whose ids are tagged "text" takes no new rows. Otherwise the key has to differ
        // from those of all lines above, old and new, so the second of two equal new rows is the
        // one at fault.
        return shipped[CSVLoader::ROW_INDEX_VALIDATION_TAGS].cells[0] != "text" &&
               std::none_of(lines.begin(), lines.begin() + std::ptrdiff_t(row),
                            [&](const CSVLine& other)
                            { return CSVKey(other.cells[0]) == CSVKey(lines[row].cells[0]); });
    }

    bool IsLikeAny(std::string_view cell, size_t column, std::string_view tag) const
    {
        // One shipped row that fits is enough, and each column may find another. With 1 and 500 in
        // a column, 8 and 60 pass, but 30 is too much for the first and too little for the second.
        return std::any_of(shipped.begin() + CSVLoader::ROW_INDEX_DATA, shipped.end(),
                           [&](const CSVLine& line) { return MayReplace(cell, line.cells[column], tag); });
    }

    void Fault(const CSVLine& line, std::string_view what)
    {
        faults.push_back(Format("line {0}: {1}", line.number, what));
    }

    std::vector<CSVLine> lines;
    std::vector<CSVLine> shipped;
};

std::vector<std::string> FileJudge::JudgeTable(const std::string& name, std::string_view text)
{
    try
    {
        const std::string shipped = Content::ReadText("tables/" + name + ".csv").value_or("");
        return TableJudge(text, shipped).faults;
    }
    catch (const Error& error) // a cell that can't be the name of anything
    {
        return {error.what()};
    }
}

// Settings

// Enumerations are written as numbers, too, but only real ones may grow.
static bool HoldsNumbers(const std::string& member)
{
    // Collected once, at the first call, so the classes have to be registered by then. Only the
    // member's name counts: if it is a number in one class, it passes as one in all.
    static const std::set<std::string> members = []
    {
        std::set<std::string> found;
        for (const ClassInfo* type : ClassRegistry::All())
            for (const FieldInfo& field : type->Fields())
                if (field.type && field.type->Name().ends_with("number"))
                    found.insert(field.name);
        return found;
    }();
    return members.contains(member);
}

// Has to be used in order: made from the shipped file, whose texts become the known names, then
// Judge on the raw text, then FindLosses on what was really read.
class SettingsJudge
{
public:
    explicit SettingsJudge(const Json& file) : limits(Content::ReadJsonOrEmpty("outside/settingLimits.json"))
    {
        CollectNames("", file);
    }

    // A value of the text against the same one in the shipped file, or as the program sets it where the file is silent.
    // An entry of a list is new when it is compared with the last shipped one.
    void Judge(const std::string& member, const Json& value, const Json& inFile, const Json& usual, bool isNew = false)
    {
        const Json& shipped = inFile.IsNull() ? usual : inFile;
        // Goes over the members that the text has; those left out aren't judged, since the text is
        // read over the shipped values. A number also passes if it equals the one that the program
        // writes, even where the file has a name for it.
        if (value.IsObject() && shipped.IsObject())
            for (const auto& [name, inner] : value.All())
                Judge(name, inner, inFile[name], usual[name], isNew);
        else if (value.IsArray() && shipped.IsArray())
            JudgeList(member, value, inFile, usual, isNew);
        else if (!AreSameNumbers(value, usual) && !MayReplace(member, value, shipped, isNew))
            faults.push_back(Format("{0}: {1} is too far from what the game has there", member, value.Dump()));
    }

    // The same after both were read: lists that became shorter, and what the text left out of their entries.
    void FindLosses(const std::string& member, const Json& value, const Json& shipped)
    {
        const bool isShorter = value.Elements().size() < shipped.Elements().size();
        // A value that vanished or became "" is a loss only if the shipped one wasn't the same.
        const bool isEmpty = (value.IsNull() && !shipped.IsNull()) || (value == Json("") && !(shipped == Json("")));
        if (isShorter || isEmpty)
            faults.push_back(member + ": something is missing");
        // Skipped for a shorter list, where the index would run past its end. Longer lists are
        // fine: only the shipped entries are looked up.
        for (size_t i = 0; i < shipped.Elements().size() && !isShorter; ++i)
            FindLosses(member, value.Elements()[i], shipped.Elements()[i]);
        for (const auto& [name, inner] : shipped.All())
            FindLosses(name, value[name], inner);
    }

    std::vector<std::string> faults;

private:
    // Entries of a list go under the name of the list: {"drops": ["a", "b"]} gives "a" and "b" for
    // drops. The path doesn't matter, so members with the same name share their names across the
    // whole file.
    void CollectNames(const std::string& member, const Json& value)
    {
        if (value.IsText())
            names[member].insert(value.AsText());
        for (const Json& element : value.Elements())
            CollectNames(member, element);
        for (const auto& [name, inner] : value.All())
            CollectNames(name, inner);
    }

    void JudgeList(const std::string& member, const Json& value, const Json& inFile, const Json& usual, bool isNew)
    {
        static const Json none;
        // With three shipped entries, the fourth and fifth are compared with the third. An empty
        // list gives null, held by a static because a reference is returned.
        auto entryOf = [](const Json& list, size_t i) -> const Json&
        { return list.Elements().empty() ? none : list.Elements()[std::min(i, list.Elements().size() - 1)]; };
        const size_t shippedCount = (inFile.IsNull() ? usual : inFile).Elements().size();
        for (size_t i = 0; i < value.Elements().size(); ++i)
        {
            const Json& entry = value.Elements()[i];
            const Json& shipped = entryOf(inFile, i);
            // Whatever lies inside a new entry is new, too, so the mark is passed down.
            Judge(member, entry, shipped, entryOf(usual, i), isNew || i >= shippedCount);
            for (const auto& [name, inner] : shipped.All()) // an entry begins anew: nobody else sets them
                if (!entry.Find(name))
                    faults.push_back(Format("{0}: an entry without '{1}'", member, name));
        }
    }

    // Judges a single value. Anything not named by one of the cases is refused, and so is a change
    // of kind, apart from a known name where the shipped value was no text.
    bool MayReplace(const std::string& member, const Json& value, const Json& shipped, bool isNew) const
    {
        if (value == shipped)
            return true;
        auto known = names.find(member);
        if (isNew && IsVersion(value.AsText()) && IsVersion(shipped.AsText()))
            return true;
        // In an old entry a text can't replace another text. It may stand for something that
        // wasn't a text, such as the number of an enumeration that the file left out, if the file
        // uses that name for the same member elsewhere.
        if (value.IsText())
            return (isNew || !shipped.IsText()) && known != names.end() && known->second.contains(value.AsText());
        if (value.IsNumber()) // what goes by its name goes by no number
            return shipped.IsNumber() && known == names.end() && HoldsNumbers(member) &&
                   IsNear(value.AsDouble(), shipped.AsDouble()) && IsWithinLimits(member, value.AsDouble());
        // A switch may be flipped unless the limits mention its member, whatever range they give.
        return value.IsBool() && shipped.IsBool() && !limits.Find(member);
    }

    bool IsWithinLimits(const std::string& member, double value) const
    {
        const Json* range = limits.Find(member);
        if (!range)
            return true;
        const Json::Array& ends = range->Elements(); // none: it stays as it is
        // Both ends belong to the range: [1, 5] lets 1 and 5 pass. An unchanged value never gets
        // here, so an empty range blocks just the changes.
        return ends.size() == 2 && value >= ends[0].AsDouble() && value <= ends[1].AsDouble();
    }

    const Json limits;
    std::map<std::string, std::set<std::string>> names; // that the shipped file has for each member
};

std::vector<std::string> FileJudge::JudgeSettings(const ClassInfo& type, std::string_view text)
{
    try
    {
        const Json file = Content::ReadJsonOrEmpty("settings/" + type.Name() + ".json");
        const Json members = Json::Parse(text, type.Name() + ".json", JsonStyle::Content);
        const Ref<Object> asset = SettingsAssets::ReadShipped(type);
        // Taken before Read writes into the asset, as it is the measure for FindLosses below.
        const Json shipped = type.WriteFields(dynamic_cast<void*>(asset.Get()));
        SettingsJudge judge(file);
        judge.Judge(type.Name(), members, file, shipped);
        // Only a text without faults is read. The asset then holds the shipped values with the
        // text over them, and is written out once more to find what got lost.
        if (judge.faults.empty() && !SettingsAssets::Read(*asset, members))
            judge.faults.push_back("it can't be read");
        if (judge.faults.empty())
            judge.FindLosses(type.Name(), type.WriteFields(dynamic_cast<void*>(asset.Get())), shipped);
        return judge.faults;
    }
    catch (const Error& error)
    {
        return {error.what()};
    }
}
