/*
 * Times small steps of a fight: working out a bullet's damage, updating the attributes of buffed
 * fighters, and firing a hit that skills listen for. Reading the skill and perk tables is timed
 * without a fight. The fixture makes a new lab for each run and gathers the fighters, the player's
 * team first. So the front and back of the list are opponents, which the bullet and the hit need.
 */
#include "benchmarks/fights/fight_lab.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/skill_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/shootout_service.h"

#include <benchmark/benchmark.h>

// Four against four, and nobody does anything.
class FightBenchmark : public benchmark::Fixture
{
public:
    void SetUp(benchmark::State&) override
    {
        lab = std::make_unique<FightLab>();
        std::vector<PreGeneratedCapoData> people(4, {.characterDataId = "CapoData_001"});
        lab->Begin(ShootoutInfo::ForTrial(people, {{"rooms/bare", "rooms/duel", people}}));
        // The scene gets ready while the game steps, so a few frames have to pass before the teams
        // are asked for.
        lab->Run(0.2);
        auto& service = Service::Get<ShootoutService>();
        fighters = service.GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
        for (Actor_Shootout* rival : service.GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1))
            fighters.push_back(rival);
    }
    // The fighters are bare pointers into the lab's world, so they are of no use from here until
    // the next SetUp fills the list anew.
    void TearDown(benchmark::State&) override { lab.reset(); }

protected:
    std::unique_ptr<FightLab> lab;
    std::vector<Actor_Shootout*> fighters;
};

// May take 0.3 µs.
BENCHMARK_DEFINE_F(FightBenchmark, CalculateABullet)(benchmark::State& state)
{
    const auto& service = Service::Get<DamageService>();
    for (auto _ : state)
        benchmark::DoNotOptimize(service.CalculateDamage(*fighters.front(), *fighters.back()));
}
BENCHMARK_REGISTER_F(FightBenchmark, CalculateABullet)->Unit(benchmark::kMicrosecond);

// A frame of what skills and perks have changed. May take 5 µs.
BENCHMARK_DEFINE_F(FightBenchmark, UpdateEightFightersWithTenBuffs)(benchmark::State& state)
{
    // Eighty effects, ten on each fighter, are set off before the timing starts. The timed loop
    // doesn't step the game, and one pass of it updates all eight fighters, so the result is for
    // the eight together.
    for (Actor_Shootout* fighter : fighters)
        for (int buff = 0; buff < 10; ++buff)
            SkillEffect::Construct({SkillEffectType::Raise_Dodge_X_Value_For_Y_Seconds, SkillTarget::Self, true, ""},
                                   {"1", "1000"}, "")
                ->Trigger(*fighter, nullptr);
    for (auto _ : state)
        for (Actor_Shootout* fighter : fighters)
            fighter->Attributes().UpdateComponent();
}
BENCHMARK_REGISTER_F(FightBenchmark, UpdateEightFightersWithTenBuffs)->Unit(benchmark::kMicrosecond);

// Eight wait for a lucky shot of their own, and one has it. May take 3 µs.
BENCHMARK_DEFINE_F(FightBenchmark, TellEightSkillsOfAHit)(benchmark::State& state)
{
    // Registered before the loop and deregistered after it, while the lab and its fighters still
    // exist.
    for (Actor_Shootout* fighter : fighters)
        SkillService::RegisterActor(*fighter, "Skill_HotHand");
    const Event_DamageDone hit{{.rawDamageDone = 10, .didCrit = true}, fighters.front(), fighters.back()};
    for (auto _ : state)
        EventManager::Fire(hit, fighters.back());
    for (Actor_Shootout* fighter : fighters)
        SkillService::DeregisterActor(*fighter, "Skill_HotHand");
}
BENCHMARK_REGISTER_F(FightBenchmark, TellEightSkillsOfAHit)->Unit(benchmark::kMicrosecond);

// What skills and perks add to the start. May take 2 ms.
static void ReadSkillsAndPerks(benchmark::State& state)
{
    for (auto _ : state)
    {
        // Without this the second pass could find the tables already loaded, and the average would
        // no longer be that of a first reading.
        CSVLoader::ResetLoadedCSVs();
        New<SkillService>()->InitEssentials();
        PerkService::ReadAllTables();
    }
}
BENCHMARK(ReadSkillsAndPerks)->Unit(benchmark::kMillisecond);
