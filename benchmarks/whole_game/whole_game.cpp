// Five people play the whole game, each with several seeds, side by side:
//     whole_game [SEEDS] [PROFILE]
// They differ in whom they train, and in what they take of all that is given away. A table for each tells how long the
// cities took, how strong the family was then, and how its fights and visits went. It ends with 1 where somebody got
// stuck or a figure, marked with "!", is missed. The first families that take no presents leave their diaries in
// benchmarks/fights/families.json: win_table fights with their teams.
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <map>
#include <thread>
#include <unistd.h>

using City = BalanceBotDiary::City;

static constexpr size_t cities = 8;

// What the game was planned to be; 0 where there is no plan.
struct Plan
{
    const char* profile;
    double days[cities];
    double power[cities];   // of the best four, when they leave
    double debts[cities];   // settled until then
    double strongest = 1.5; // against the rivals, at the first try of a fight
    double fewestDays = 0;  // for the whole game
};
static constexpr Plan plans[] = {
    {"usual",
     {0.03, 2.2, 4.1, 4.3, 5.0, 5.9, 5.6, 5.3},
     {290, 370, 475, 800, 1250, 1890, 2675, 3940},
     {0, 0, 0, 10, 19, 31, 40, 52}},
    {"everybody", {}, {}, {}},
    {"best_four", {0.03, 1.9, 3.5, 3.9, 4.5, 5.9, 5.2, 5.4}, {0, 0, 0, 890, 1265, 2035, 2765, 3845}, {}},
    {"presents", {}, {}, {}, 2, 18},
    {"commercials", {}, {}, {}, 2, 18},
};

// How far the game may be from it, and what nobody may meet.
static constexpr double longerStay = 1.5, otherPower = 0.15, otherDebts = 0.3;
static constexpr double weakest = 0.85;  // against the rivals, at the first try of a fight
static constexpr double longestWait = 2; // days, for a fight
static constexpr double mostVisitsInVain = 0.2;
static constexpr double longestGame = 300; // seconds

static int missed = 0;

static const char* Mark(bool isMissed)
{
    missed += isMissed;
    return isMissed ? "!" : " ";
}

static bool IsFar(double figure, double planned, double part)
{
    return planned > 0 && std::abs(figure / planned - 1) > part;
}

// Games

struct Game
{
    std::string profile;
    int seed = 1;
    int code = 1;
    double seconds = 0;
    std::string ending; // the last line, or what stopped him
    std::string diary;
    std::vector<City> cities;
    std::vector<BalanceBotDiary::Debt> debts;

    double Days() const { return cities.empty() ? 0 : TimeSpan{cities.back().end - cities.front().begin}.TotalDays(); }
};

static void Play(Game& game)
{
    const auto start = std::chrono::steady_clock::now();
    const std::string folder = std::filesystem::temp_directory_path() /
                               Format("whole-game-{0}-{1}-{2}", int(getpid()), game.profile, game.seed);
    const std::string command =
        Format("\"{0}\" --headless --bot {1} --seed {2} --data {3} 2>&1", PROGRAM, game.profile, game.seed, folder);
    FILE* output = popen(command.c_str(), "r");
    char line[4096];
    while (std::fgets(line, sizeof line, output))
        if (!game.ending.starts_with("error"))
            game.ending = Trim(line);
    game.code = WEXITSTATUS(pclose(output));
    game.diary = Files::Read(BalanceBotDiary::Path(folder)).value_or("{}");
    std::filesystem::remove_all(folder);
    game.seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

static void PlayAll(std::vector<Game>& games)
{
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> processors;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        processors.emplace_back(
            [&]
            {
                for (size_t game = next++; game < games.size(); game = next++)
                    Play(games[game]);
            });
    processors.clear(); // when all have ended
    for (Game& game : games)
    {
        auto figures = FromJson<BalanceBotDiary::Figures>(Json::Parse(game.diary, "diary"));
        game.cities = std::move(figures.cities);
        game.debts = std::move(figures.debts);
    }
}

template <class T>
static std::string Lines(const std::vector<T>& parts)
{
    return Join(parts, ",\n", [](const T& part) { return ToJson(part).Dump(); });
}

// Of the debts, those of debtors and of their best people, and the ones right behind them, are enough.
static std::string TextOf(const Game& game)
{
    std::vector<BalanceBotDiary::Debt> debts = game.debts;
    std::erase_if(debts, [](const auto& debt) { return debt.place % 5 != 0 && debt.place % 5 != 4; });
    return "{\"cities\": [\n" + Lines(game.cities) + "\n], \"debts\": [\n" + Lines(debts) + "\n]}";
}

static void KeepTeams(const std::vector<Game>& games)
{
    static constexpr size_t count = 4;
    std::vector<std::string> families;
    for (const Game& game : games)
        if (game.code == 0 && game.profile != "presents" && game.profile != "commercials" && families.size() < count)
            families.push_back(TextOf(game));
    if (families.size() == count)
        Files::Write(SOURCE_FOLDER "/benchmarks/fights/families.json",
                     Format("[{0}]\n", Join(families, ", ", std::identity())));
}

// Tables

// How each fight of a city was tried first, on the average of all games
static std::pair<double, double> Ratios(const std::vector<const City*>& games)
{
    std::map<int, std::vector<double>> blocks;
    for (const City* city : games)
        for (const BalanceBotDiary::Fight& fight : city->fights)
            if (fight.tries > 0)
                blocks[fight.block].push_back(fight.firstRatio);
    std::pair<double, double> range(99, 0);
    for (const auto& [block, ratios] : blocks)
    {
        double mean = 0;
        for (double ratio : ratios)
            mean += ratio / double(ratios.size());
        range = {std::min(range.first, mean), std::max(range.second, mean)};
    }
    return range;
}

static void PrintCity(const Plan& plan, size_t index, const std::vector<const City*>& games)
{
    auto mean = [&](auto figure)
    {
        double sum = 0;
        for (const City* city : games)
            sum += double(figure(*city)) / double(games.size());
        return sum;
    };
    const double days = mean([](const City& city) { return TimeSpan{city.end - city.begin}.TotalDays(); });
    const double minutes = mean([](const City& city) { return TimeSpan{city.played}.TotalMinutes(); });
    const double people = mean([](const City& city) { return city.people; });
    const double power = mean([](const City& city) { return city.power; });
    const double debts = mean([](const City& city) { return city.debts; });
    const double visits = mean([](const City& city) { return city.visits; });
    const double inVain = mean([](const City& city) { return city.visitsInVain; });
    double wait = 0, tries = 0;
    for (const City* city : games)
        for (const BalanceBotDiary::Fight& fight : city->fights)
        {
            wait = std::max(wait, fight.DaysWaited(city->end));
            tries = std::max(tries, double(fight.tries));
        }
    const auto [least, most] = Ratios(games);
    std::printf("%4zu %6.2f%s %8.0f %7.1f %7.0f%s %6.0f%s    %.2f%s to %.2f%s %6.0f %6.1f%s %10.1f of %.1f%s\n",
                index + 1, days, Mark(plan.days[index] > 0 && days > plan.days[index] * longerStay), minutes, people,
                power, Mark(IsFar(power, plan.power[index], otherPower)), debts,
                Mark(IsFar(debts, plan.debts[index], otherDebts)), least, Mark(least < weakest), most,
                Mark(most > plan.strongest), tries, wait, Mark(wait > longestWait), inVain, visits,
                Mark(visits > 1 && inVain > visits * mostVisitsInVain));
}

static void PrintGames(const Plan& plan, const std::vector<Game>& all)
{
    std::printf(
        "\n%s\ncity   days  minutes  people   power   debts  of the rivals' power  tries   wait  visits in vain\n",
        plan.profile);
    for (size_t i = 0; i < cities; ++i)
    {
        std::vector<const City*> games;
        for (const Game& game : all)
            if (game.profile == plan.profile && game.cities.size() > i)
                games.push_back(&game.cities[i]);
        if (!games.empty())
            PrintCity(plan, i, games);
    }
    for (const Game& game : all)
        if (game.profile == plan.profile)
            std::printf("seed %d, %.0f seconds%s, %.1f days%s: %s%s\n", game.seed, game.seconds,
                        Mark(game.seconds > longestGame), game.Days(), Mark(game.Days() < plan.fewestDays),
                        game.ending.c_str(), Mark(game.code != 0));
}

int main(int count, char** arguments)
{
    const int seeds = count > 1 ? std::atoi(arguments[1]) : 5;
    const std::string wanted = count > 2 ? arguments[2] : "";
    std::vector<Game> games;
    for (int seed = 1; seed <= seeds; ++seed)
        for (const Plan& plan : plans)
            if (wanted.empty() || wanted == plan.profile)
                games.push_back({.profile = plan.profile, .seed = seed});
    PlayAll(games);
    KeepTeams(games);
    for (const Plan& plan : plans)
        if (wanted.empty() || wanted == plan.profile)
            PrintGames(plan, games);
    std::printf("\n%d figures missed\n", missed);
    return missed > 0;
}
