#pragma once

#include "benchmarks/fights/fight_lab.h"

#include <string>

struct RandomFight
{
    FightLab::Outcome outcome;
    std::string fault; // empty: it ended, nobody stood about, and there was no error
};

// Any people with any guns, perks and gear in any rooms, and a player who does anything at any time: he taps people,
// fires perks, pauses, changes the speed and revives. The same seed, the same fight.
RandomFight PlayRandomFight(FightLab& lab, int seed);
