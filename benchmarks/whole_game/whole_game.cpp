// The automated player goes through the cities up to the mansion's, several of him side by side:
//     whole_game [COUNT] [PROFILE]
// It prints how long each city took them, and ends with 1 where somebody got stuck or was late.
#include "engine/core/number_text.h"
#include "engine/core/text.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <unistd.h>

struct Game
{
    FILE* output = nullptr;
    std::string folder;
    std::vector<double> arrivals{0}; // days, by the city
    std::vector<std::string> cities;
    std::string ending;
    int code = 1;
};

// The last day on which he may come to a city, or finish it.
static constexpr double latest[] = {0, 1, 4, 10};

static Game Start(const std::string& profile, int seed)
{
    Game game;
    game.folder = std::filesystem::temp_directory_path() / Format("whole-game-{0}-{1}", int(getpid()), seed);
    const std::string command = Format("{0} --headless --bot {1} --seed {2} --data {3} --until-city {4} 2>&1", PROGRAM,
                                       profile, seed, game.folder, std::size(latest));
    game.output = popen(command.c_str(), "r");
    return game;
}

// "Day 3, 00:52  moves on to Velvet Street"
static double DayOf(const std::string& line)
{
    int day = 0, hour = 0, minute = 0;
    std::sscanf(line.c_str(), "Day %d, %d:%d", &day, &hour, &minute);
    return day - 1 + hour / 24.0 + minute / 1440.0;
}

static void Finish(Game& game)
{
    char buffer[4096];
    while (std::fgets(buffer, sizeof buffer, game.output))
    {
        const std::string line(Trim(buffer));
        if (line.find("moves on to") != line.npos)
            game.arrivals.push_back(DayOf(line));
        else if (line.find(" minutes of play") != line.npos)
            game.cities.push_back(line);
        game.ending = line;
    }
    game.arrivals.push_back(DayOf(game.ending));
    game.code = WEXITSTATUS(pclose(game.output));
    std::filesystem::remove_all(game.folder);
}

int main(int count, char** arguments)
{
    const int games = count > 1 ? std::atoi(arguments[1]) : 4;
    const std::string profile = count > 2 ? arguments[2] : "usual";
    const auto start = std::chrono::steady_clock::now();
    std::vector<Game> all;
    for (int seed = 1; seed <= games; ++seed)
        all.push_back(Start(profile, seed));
    int failures = 0;
    for (Game& game : all)
    {
        Finish(game);
        std::printf("\nSeed %d\n%s\n%s\n", int(&game - all.data()) + 1,
                    Join(game.cities, "\n", std::identity()).c_str(), game.ending.c_str());
        failures += game.code != 0;
        for (size_t i = 0; i < std::min(std::size(latest), game.arrivals.size()); ++i)
            if (game.arrivals[i] > latest[i])
            {
                std::printf("Late: city %d is reached or finished after %.1f days instead of %.0f\n", int(i) + 1,
                            game.arrivals[i], latest[i]);
                ++failures;
            }
    }
    std::printf("\n%d games in %.0f seconds, %d faults\n", games,
                std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(), failures);
    return failures > 0;
}
