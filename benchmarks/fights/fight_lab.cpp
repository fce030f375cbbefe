/*
 * Runs the whole game without a screen and plays fights in it, one after another on the same
 * stage. The constructor steps the program until that stage is up. Begin then puts a new fight on
 * it, and Fight steps on until the scene tells who has won or the time is up. InParallel spreads
 * numbered fights over processes, each with a lab of its own, and collects the outcomes through
 * pipes, for Sum to make averages of.
 */
#include "benchmarks/fights/fight_lab.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/loop/time.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/records/global_state.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"

#include <filesystem>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

static constexpr double frame = 1.0 / 30;
static constexpr float longestFight = 600; // seconds

// The process id keeps labs that run side by side out of each other's folders.
FightLab::FightLab() : folder(std::filesystem::temp_directory_path() / ("fight-lab-" + std::to_string(getpid())))
{
    BalanceBot::IsBalanceBotRunning = true; // nothing is saved, and nothing pops up
    ProgramOptions options;
    options.headless = true;
    options.log = Severity::Error;
    options.dataFolder = folder;
    options.outsideFolder = folder + "/Outside";
    program = std::make_unique<Program>(options);
    // The state machine doesn't exist from the start, so that is asked first. Run(frame) takes
    // exactly one step.
    while (!GameFSM::Exists() || GameFSM::FSM().CurrentStatePath() != "CityOverview.Overview")
        Run(frame);
    EventManager::Listen<Au_Fire_Gun>([this] { ++bursts; });

    // Any fight leads to the stage. It happens before the first one that counts, which so begins like all others.
    const PreGeneratedCapoData somebody{.characterDataId = "CapoData_001"};
    ShootoutInfo fight{.ShootoutRooms = {{"rooms/bare", "rooms/duel", {somebody}}}, .BuildingGUID = 0};
    fight.RivalCapos = ShootoutRivalData(ShootoutData{.rooms = fight.ShootoutRooms});
    fight.PlayerCapos = {somebody.MakeCapo()};
    GameFSM::FSM().ChangeState("ShootOut", fight);
    while (GameFSM::FSM().CurrentStatePath() != "ShootOut.Gameplay_Main")
        Run(frame);
}

FightLab::~FightLab()
{
    // The program ends first, while the switch against saving is still on and its folder still
    // exists.
    program.reset();
    BalanceBot::IsBalanceBotRunning = false;
    std::filesystem::remove_all(folder);
}

void FightLab::Run(double seconds)
{
    // Part of a step counts as a whole one: 0.05 seconds take two steps.
    for (double passed = 0; passed < seconds; passed += frame)
        program->Step(frame);
}

void FightLab::Begin(const ShootoutInfo& fight)
{
    const Ref<ShootoutScene>& scene = Service::Get<ShootoutService>().ActiveShootoutScene;
    // The handler of the fight before refers to an outcome that is gone once Fight has returned,
    // so it is replaced before anything new begins.
    scene->OnDecided = [](bool) {};
    scene->Init(fight).Forget();
}

static float HealthOf(ShootoutTeam team)
{
    double health = 0, maximum = 0;
    for (const Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(team))
    {
        // Health below zero counts as none. With 50 and -20 left of 100 each, the team has 50 /
        // 200 = 0.25.
        health += std::max(0.0, fighter->Health().CurrentHealth());
        maximum += fighter->Health().MaxHealth();
    }
    return float(health / maximum);
}

FightLab::Outcome FightLab::Fight(const ShootoutInfo& fight, const std::function<void(ShootoutScene&)>& hand)
{
    Outcome outcome;
    Begin(fight);
    const Ref<ShootoutScene>& scene = Service::Get<ShootoutService>().ActiveShootoutScene;
    // Set after Begin, which puts an empty handler in its place.
    scene->OnDecided = [&outcome](bool won)
    {
        outcome.isOver = true;
        outcome.won = won;
    };
    const double start = Time::Now();
    bursts = 0;
    // Measured in the game's time, so a slow machine doesn't cut a fight short.
    while (!outcome.isOver && Time::Now() - start < longestFight)
    {
        if (hand)
            hand(*scene);
        Run(frame);
    }
    outcome.seconds = float(Time::Now() - start);
    outcome.bursts = bursts;
    outcome.healthLeft = HealthOf(outcome.won ? ShootoutTeam::PlayersTeam : ShootoutTeam::EnemyTeam_1);
    return outcome;
}

std::vector<FightLab::Outcome> FightLab::InParallel(int count, const std::function<Outcome(FightLab&, int)>& play)
{
    // The game has one world and one clock, so each processor gets a process of its own. It writes its answers in the
    // order of its jobs: every so-manyth is its.
    const int processes = std::clamp(int(std::thread::hardware_concurrency()), 1, count);
    std::vector<int> pipes;
    for (int process = 0; process < processes; ++process)
    {
        int ends[2];
        if (pipe(ends) != 0)
            throw std::runtime_error("No pipe to a process that plays fights");
        if (fork() == 0)
        {
            close(ends[0]);
            {
                // The lab has a block of its own because _exit runs no destructors: its folder is
                // removed at the end of the block.
                FightLab lab;
                // With four processes and ten jobs, process 1 plays 1, 5 and 9.
                for (int job = process; job < count; job += processes)
                {
                    // Seeded by job, so the draws don't depend on how many processes share the
                    // work.
                    SharedRandom().Seed(job);
                    const Outcome outcome = play(lab, job);
                    // The outcome travels as raw bytes, so it may hold plain values only; a string
                    // or a vector wouldn't survive the way.
                    if (write(ends[1], &outcome, sizeof outcome) != sizeof outcome)
                        _exit(1);
                }
            }
            _exit(0);
        }
        // While the parent held this end open, a read from a process that has died would wait
        // forever instead of failing.
        close(ends[1]);
        pipes.push_back(ends[0]);
    }

    std::vector<Outcome> outcomes(count);
    // Read in the order of the jobs, each from the pipe of the process that plays it: of four, job
    // 5 comes from pipe 1.
    for (int job = 0; job < count; ++job)
        if (read(pipes[job % processes], &outcomes[job], sizeof(Outcome)) != sizeof(Outcome))
            throw std::runtime_error("A process that plays fights has ended early");
    for (int end : pipes)
        close(end);
    // wait answers -1 once no child is left, so this collects all of them.
    while (wait(nullptr) > 0)
        ;
    return outcomes;
}

FightLab::Summary FightLab::Sum(const std::vector<Outcome>& outcomes)
{
    Summary sum;
    const double count = double(outcomes.size());
    for (const Outcome& outcome : outcomes)
    {
        // Each of four fights won adds 25. Wins are of a hundred, while the health stays a share
        // of 1 and endless is a plain count.
        sum.wins += 100 * outcome.won / count;
        sum.seconds += outcome.seconds / count;
        sum.bursts += outcome.bursts / count;
        sum.healthLeft += outcome.healthLeft / count;
        sum.endless += !outcome.isOver;
    }
    return sum;
}
