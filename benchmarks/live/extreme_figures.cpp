// Sets one figure after the other to the least and to the most that the game takes from a server, and lets the
// automated player go on to the next city with each, and to the one after that without it:
//     extreme_figures [PART OF A NAME] [FIRST] [COUNT]
// Of tables it changes a whole column at a time. It ends with 1 where he met an error or got stuck.
//     CITY=6 MINUTES=10 PROCESSORS=2 extreme_figures
// lets him begin in the sixth city, and begins no more games after ten minutes.
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/device/files.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "game/backend/remote_config_service.h"
#include "game/backend/remote_settings_asset.h"
#include "game/records/current_bundle_version.h"
#include "game/state/csv_loader.h"
#include "game/state/file_judge.h"
#include "game/state/table_check.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <random>
#include <thread>
#include <unistd.h>
#include <variant>

// One experiment: a file that is put in the game's way, and how to name it in the report. For
// settings the text holds just the one outermost member with the changed figure, for tables it is
// the whole file.
struct Change
{
    std::string file; // below the folder Live
    std::string what; // "spawnCarInterval × 10"
    std::string text; // of the file
};

static std::string PathOf(const std::string& file)
{
    return Format("Production/{0}/{1}", CurrentBundleVersion::Version, file);
}

// One row makes figures smaller, the other larger, each from the strongest factor to the mildest.
// Whoever walks a row stops at the first that changes something and passes the judge, so a figure
// or column yields two changes at most.
static constexpr double factors[][5] = {{0.1, 0.2, 0.35, 0.5, 0.7}, {10, 6, 4, 2, 1.5}}; // the first that is taken

// Zero can't grow by multiplying, so upwards it becomes the factor itself: 0 × 10 gives 10, and
// downwards it stays 0. Whole positive numbers are rounded back towards the old one, so as not to
// exceed the factor: 3 × 0.5 gives 2, and 3 × 1.5 gives 4.
static double Scale(double number, double factor, bool isWhole)
{
    const double changed = number == 0 ? (factor > 1 ? factor : 0) : number * factor;
    return isWhole ? (factor < 1 ? std::ceil(changed) : std::floor(changed)) : changed;
}

// Settings

using Path = std::vector<std::variant<std::string, size_t>>;

// Goes down into arrays and objects and notes the way to each number. One path serves the whole
// walk: each step is pushed before the descent and popped after it, and a number found takes a
// copy. Both loops run for any kind of value and rely on getting nothing where it has no elements
// or members.
static void FindNumbers(const Json& json, Path& path, std::vector<Path>& numbers)
{
    if (json.IsNumber())
        numbers.push_back(path);
    for (size_t i = 0; i < json.Elements().size(); ++i)
    {
        path.emplace_back(i);
        FindNumbers(json.Elements()[i], path, numbers);
        path.pop_back();
    }
    for (const auto& [name, value] : json.All())
    {
        path.emplace_back(name);
        FindNumbers(value, path, numbers);
        path.pop_back();
    }
}

// Follows a path from FindNumbers and returns the value itself, not a copy, so an assignment
// changes the json. The path must exist there, since the result of Find is used as it comes.
static Json& At(Json& json, const Path& path)
{
    Json* value = &json;
    for (const auto& step : path)
        value = std::holds_alternative<size_t>(step) ? &value->Elements()[std::get<size_t>(step)]
                                                     : value->Find(std::get<std::string>(step));
    return *value;
}

// For the report: the steps "prices", 2 and "cost" become "prices.2.cost".
static std::string NameOf(const Path& path)
{
    return Join(path, ".",
                [](const auto& step) {
                    return std::holds_alternative<size_t>(step) ? ToText(std::get<size_t>(step))
                                                                : std::get<std::string>(step);
                });
}

static void AddSettings(const ClassInfo& type, std::vector<Change>& changes)
{
    const Json shipped = Content::ReadJsonOrEmpty("settings/" + type.Name() + ".json");
    std::vector<Path> numbers;
    Path path;
    FindNumbers(shipped, path, numbers);
    for (const Path& number : numbers)
        for (const auto& tries : factors)
            for (double factor : tries)
            {
                Json changed = Json::NewObject(); // with the one member that holds the figure
                // The first step is a name because the outermost value of a settings file is an
                // object; std::get would throw for an array.
                const std::string& member = std::get<std::string>(number.front());
                changed.Set(member, shipped[member]);
                Json& value = At(changed, number);
                const double figure = Scale(value.AsDouble(), factor, value.IsInteger());
                // Happens with 0 downwards, and with small whole numbers: 1 × 0.1 is rounded up to
                // 1 again. A milder factor won't help then, but a larger number may still need one
                // after a refusal by the judge.
                if (figure == value.AsDouble())
                    continue;
                // A whole figure must stay an integer in the text, not turn into a floating-point
                // one.
                value = value.IsInteger() ? Json(std::int64_t(figure)) : Json(figure);
                const std::string text = changed.Dump();
                if (!FileJudge::JudgeSettings(type, text).empty())
                    continue;
                changes.push_back({PathOf(type.Name() + ".json"), Format("{0} = {1}", NameOf(number), figure), text});
                break;
            }
}

// Tables

static std::string ScaleCell(std::string_view cell, double factor, bool isWhole)
{
    // Works through the cell from one of the signs []|/ to the next, scales the pieces that are
    // numbers and copies the others and the signs: "[1|2]/[3]" × 10 gives "[10|20]/[30]".
    std::string scaled;
    while (!cell.empty())
    {
        const size_t length = std::min(cell.find_first_of("[]|/"), cell.size());
        double number;
        if (length > 0 && TryParseInvariantCulture::Double(cell.substr(0, length), number))
            scaled += ToText(Scale(number, factor, isWhole));
        else
            scaled += cell.substr(0, length);
        if (length < cell.size())
            scaled += cell[length];
        // The last piece has no sign behind it; without min this would remove one character more
        // than there is.
        cell.remove_prefix(std::min(length + 1, cell.size()));
    }
    return scaled;
}

// Writes the whole table anew with one column scaled. Rows above ROW_INDEX_DATA keep their cells,
// as the ids and the tags stand there, and so do empty cells.
static std::string ScaleColumn(const std::vector<CSVLine>& lines, size_t column, double factor, bool isWhole)
{
    std::string text;
    for (size_t r = 0; r < lines.size(); ++r)
    {
        for (size_t c = 0; c < lines[r].cells.size(); ++c)
        {
            const std::string_view cell = lines[r].cells[c];
            const bool isChanged = c == column && r >= CSVLoader::ROW_INDEX_DATA && cell != CSVLoader::EMPTY_CELL;
            text += (c > 0 ? "," : "") + (isChanged ? ScaleCell(cell, factor, isWhole) : std::string(cell));
        }
        text += "\n";
    }
    return text;
}

static void AddTable(const std::string& path, std::vector<Change>& changes)
{
    const std::string shipped = Content::ReadText(path).value();
    const std::vector<CSVLine> lines = SplitCSVLines(shipped);
    const std::string name = std::filesystem::path(path).stem();
    for (size_t column = 0; column < lines[CSVLoader::ROW_INDEX_IDS].cells.size(); ++column)
        for (const auto& tries : factors)
            for (double factor : tries)
            {
                const auto tag = FigureTag::Read(lines[CSVLoader::ROW_INDEX_VALIDATION_TAGS].cells[column]);
                const std::string text = tag ? ScaleColumn(lines, column, factor, tag->isWhole) : shipped;
                // A column without a figure tag keeps the shipped text and drops out here, as does
                // a factor that changes nothing or that the judge refuses.
                if (text == shipped || !FileJudge::JudgeTable(name, text).empty())
                    continue;
                const std::string_view id = lines[CSVLoader::ROW_INDEX_IDS].cells[column];
                changes.push_back({PathOf(name + ".csv"), Format("{0} × {1}", id, factor), text});
                break;
            }
}

// Values: developers have a list of them. Multipliers end at a tenth and at ten, switches are on or off.

static void AddValues(std::vector<Change>& changes)
{
    // Loaded for the keys alone: each gets all three values, whatever it was shipped with, and no
    // judge is asked.
    RemoteConfigService::LoadDebugDefaultConfigValues();
    for (const auto& [key, shipped] : RemoteConfigService::ConfigValues())
        for (const char* value : {"0", "1", "10"})
            changes.push_back({"values.json", Format("{0} = {1}", key, value),
                               Format(R"({ "values": { "{0}": {1} } })", key, value)});
}

// The loop and the world live only as long as the search, so they are gone before main starts any
// games. Those run as processes of their own.
static std::vector<Change> FindChanges(const std::string& wanted)
{
    Log::Capture quiet;
    FrameLoop loop;
    World world;
    std::vector<Change> changes;
    for (const ClassInfo* type : ClassRegistry::All())
        if (type->Is<RemoteSettingsAsset>() && !type->IsAbstract() && type->Name().find(wanted) != std::string::npos)
            AddSettings(*type, changes);
    for (const std::string& path : Content::List("tables", ".csv"))
        if (path.find(wanted) != std::string::npos)
            AddTable(path, changes);
    if (std::string("values.json").find(wanted) != std::string::npos)
        AddValues(changes);
    return changes;
}

// Reads a number from the environment; a variable that is set but holds no number counts as 0.
static double Setting(const char* name, double otherwise)
{
    const char* value = std::getenv(name);
    return value ? std::atof(value) : otherwise;
}

// A data folder, with the accounts beside it
class Game
{
public:
    // The process id and the name keep games apart that run at the same time, in this run or
    // another.
    explicit Game(const std::string& name)
        : folder(std::filesystem::temp_directory_path() / Format("extreme-figures-{0}-{1}", int(getpid()), name))
    {
    }
    // A copy would share the folder, and the first of the two to go would delete it.
    Game(const Game&) = delete;
    ~Game() { std::filesystem::remove_all(folder); }

    // Takes over a game played so far, so that the next Play continues it. The other one is only
    // read, which lets several threads start from it at once.
    void GoOnFrom(const Game& other)
    {
        std::filesystem::copy(other.folder, folder, std::filesystem::copy_options::recursive);
        isBegun = true;
    }

    void Put(const Change& change) { Files::Write(LiveFolder() + "/" + change.file, change.text); }
    void TakeAway() { std::filesystem::remove_all(LiveFolder()); }

    // What stopped him; nothing when he played on.
    std::string Play(const std::string& howLong)
    {
        // The game runs as a process of its own, so a crash ends just that game. Its errors are
        // sent into the same pipe, as popen reads only the standard output.
        const std::string command =
            Format("\"{0}\" --headless --bot usual {1} {2} --data {3}/data --outside {3}/outside 2>&1", PROGRAM,
                   howLong, isBegun ? "--continue" : "", folder);
        isBegun = true;
        FILE* output = popen(command.c_str(), "r");
        char line[4096];
        std::string ending, error;
        while (std::fgets(line, sizeof line, output))
        {
            ending = Trim(line);
            if (error.empty() && ending.starts_with("error"))
                error = ending;
        }
        // pclose waits for the game and gives its exit status. An interrupted game is good too if
        // it told of no error. Otherwise the first error says more than the last line, which is
        // the answer only where there is no error line.
        const bool isGood = pclose(output) == 0 || (error.empty() && ending.ends_with("He was interrupted"));
        return isGood ? "" : error.empty() ? ending : error;
    }

private:
    std::string LiveFolder() const { return folder + "/outside/Live"; }

    const std::string folder;
    bool isBegun = false;
};

// Plays twice in one folder: with the change to the next city, then without it to the one after.
// From city 1 that is until 2 and until 3. The second part shows whether the change left something
// in the saved game that stops him later. The folder goes with the Game, whichever way this
// returns.
static std::string Try(const Change& change, const Game* begin, int city, size_t number)
{
    Game game(ToText(number));
    if (begin)
        game.GoOnFrom(*begin);
    game.Put(change);
    if (std::string fault = game.Play(Format("--until-city {0}", city + 1)); !fault.empty())
        return fault;
    game.TakeAway();
    const std::string fault = game.Play(Format("--until-city {0}", city + 2));
    return fault.empty() ? "" : "without it, " + fault;
}

int main(int count, char** arguments)
{
    std::vector<Change> changes = FindChanges(count > 1 ? arguments[1] : "");
    // The fixed seed keeps the order for the same list, so FIRST and COUNT mean the same changes
    // in each run. The number in a report can be given as FIRST, with COUNT 1 and the same part of
    // a name, to play that change again.
    std::ranges::shuffle(changes, std::mt19937(1)); // the first few are of all kinds
    const size_t first = count > 2 ? size_t(std::atoi(arguments[2])) : 0;
    const size_t end = count > 3 ? std::min(changes.size(), first + size_t(std::atoi(arguments[3]))) : changes.size();

    // The way to a later city is played once and copied for each change. It is declared before the
    // threads because they read it until they are joined.
    std::optional<Game> begin;
    const int city = int(Setting("CITY", 1));
    if (city > 1)
        if (const std::string fault = begin.emplace("begin").Play(Format("--until-city {0}", city)); !fault.empty())
        {
            std::printf("He didn't come to city %d: %s\n", city, fault.c_str());
            return 1;
        }

    using Clock = std::chrono::steady_clock;
    // Without MINUTES the limit is a million minutes, almost two years. It only stops new games
    // from beginning; those that run are played to their end.
    const auto deadline = Clock::now() + std::chrono::duration<double>(60 * Setting("MINUTES", 1e6));
    // Shared by all threads: next++ hands each index to just one of them, so no change is played
    // twice.
    std::atomic<size_t> next = first;
    std::atomic<int> played = 0, faults = 0;
    auto playSome = [&]
    {
        for (size_t i = next++; i < end && Clock::now() < deadline; i = next++, ++played)
            if (const std::string fault = Try(changes[i], begin ? &*begin : nullptr, city, i); !fault.empty())
            {
                ++faults;
                std::printf("%zu %s, %s: %s\n", i, changes[i].file.c_str(), changes[i].what.c_str(), fault.c_str());
                std::fflush(stdout);
            }
    };
    std::vector<std::jthread> processors;
    for (int i = 0; i < int(Setting("PROCESSORS", std::thread::hardware_concurrency())); ++i)
        processors.emplace_back(playSome);
    // Destroying a jthread joins it. Without this the sums below would be printed while games are
    // still being played.
    processors.clear();
    std::printf("%d of %zu changes were played, %d of them stopped him\n", int(played), changes.size(), int(faults));
    return faults > 0;
}
