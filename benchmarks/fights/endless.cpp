// Whether fights always end, whoever plays them: endless [COUNT] [FIRST SEED]
// It ends with 1 and the seed of the first fight that takes more than five minutes, in which somebody stands about, or
// that writes an error: endless 1 SEED plays it again.
#include "benchmarks/fights/random_fight.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

// A fight with a fault counts as one without an end.
static FightLab::Outcome Play(FightLab& lab, int seed)
{
    RandomFight fight = PlayRandomFight(lab, seed);
    if (!fight.fault.empty())
    {
        std::printf("Seed %d: %s\n", seed, fight.fault.c_str());
        std::fflush(stdout);
        fight.outcome.isOver = false;
    }
    return fight.outcome;
}

int main(int argumentCount, char** arguments)
{
    const int count = argumentCount > 1 ? std::atoi(arguments[1]) : 10000;
    const int first = argumentCount > 2 ? std::atoi(arguments[2]) : 0;
    const auto start = std::chrono::steady_clock::now();
    const auto fights = FightLab::InParallel(count, [first](FightLab& lab, int job) { return Play(lab, first + job); });
    const double minutes = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / 60;

    const FightLab::Summary all = FightLab::Sum(fights);
    std::printf("%d fights of %.0f seconds, %.0f%% won, %.0f a minute\n", count, all.seconds, all.wins,
                count / minutes);
    const auto faulty = std::ranges::find(fights, false, &FightLab::Outcome::isOver);
    if (faulty == fights.end())
        return 0;
    std::printf("%d with faults, the first with seed %d\n", all.endless, first + int(faulty - fights.begin()));
    return 1;
}
