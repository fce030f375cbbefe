#pragma once

#include "game/program/program.h"
#include "game/shootout/shootout_data.h"

#include <functional>
#include <vector>

class ShootoutScene;

// Plays fights one after the other without a window, as fast as the machine can: the real scene with its rooms and
// people. There is one lab a process.
class FightLab
{
public:
    FightLab();
    ~FightLab();

    void Begin(const ShootoutInfo& fight); // and let Run go on with it
    void Run(double seconds);

    struct Outcome
    {
        bool isOver = false; // else it took more than ten minutes
        bool won = false;
        float seconds = 0;
        int bursts = 0;
        float healthLeft = 0; // the share that the winners have kept
    };
    // The hand is asked in every frame what the player does.
    Outcome Fight(const ShootoutInfo& fight, const std::function<void(ShootoutScene&)>& hand = {});

    // Answers the jobs 0 to count - 1, on all processors. Each begins with a seed of its own: the same job, the same
    // fight.
    static std::vector<Outcome> InParallel(int count, const std::function<Outcome(FightLab& lab, int job)>& play);

    struct Summary
    {
        double wins = 0;                                // of a hundred
        double seconds = 0, bursts = 0, healthLeft = 0; // of each
        int endless = 0;
    };
    static Summary Sum(const std::vector<Outcome>& outcomes);

private:
    std::string folder;
    std::unique_ptr<Program> program;
    int bursts = 0;
};
