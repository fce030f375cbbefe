// Whether fights always end: endurance [COUNT] [FIRST]
// Any people in any rooms, with any taps, perks, pauses, speeds and revivals. It tells each fight that doesn't end, in
// which nobody shoots or walks for long, or that writes an error, with its number: endurance 1 NUMBER plays it again.
// It ends with 1 when there is any.
#include "benchmarks/fights/fight_lab.h"
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/loop/time.h"
#include "game/capos/character_data_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_movement.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/perk_service.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/shootout/weapon_service.h"

#include <cstdio>

// Counted on the clock of the fight, not on that of the program.
static constexpr double longestLull = 20; // seconds in which nothing happens

// Every choice draws from the one shared generator, which Play seeds with the number of the fight.
// One more draw, or another order, changes which fight a number stands for.
static bool Chance(double part)
{
    return SharedRandom().Float(0, 1) < float(part);
}

static int Between(int low, int high)
{
    return SharedRandom().Int(low, high);
}

// Any fight

static PreGeneratedCapoData Anybody()
{
    const auto everybody = Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player);
    // One level serves the person, the weapon and the perk. The division drops the rest: levels 1
    // to 5 give perk level 0, and level 45 gives 8.
    const int level = Between(1, 45);
    PreGeneratedCapoData person{.characterDataId = UvUtils::GetRandom(everybody)->id,
                                .Level = level,
                                .WeaponName = UvUtils::GetRandom(WeaponService::All())->Name,
                                .WeaponLevel = level};
    if (Chance(0.6))
        person.Perk = Capo::EquippedPerkData{UvUtils::GetRandom(PerkService::All())->PerkId, (level - 1) / 5};
    return person;
}

static std::string AnyOf(std::string_view folder, std::initializer_list<const char*> names)
{
    // The highest index asked for is the count less one, 5 for six names. Index 2 of the rooms
    // gives "rooms/courtyard". The list mustn't be empty.
    return Format("{0}/{1}", folder, names.begin()[Between(0, int(names.size()) - 1)]);
}

static ShootoutInfo AnyFight()
{
    std::vector<PreGeneratedCapoData> players;
    // The count is drawn once, at the start of the loop, and then runs down.
    for (int i = Between(1, 4); i > 0; --i)
        players.push_back(Anybody());
    std::vector<ShootoutRoomInfo> rooms;
    for (int i = Between(1, 3); i > 0; --i)
    {
        ShootoutRoomInfo& room = rooms.emplace_back();
        room.roomTemplate = AnyOf("rooms", {"alley", "cellar", "courtyard", "diner", "trattoria", "warehouse"});
        room.layoutTemplate = AnyOf("rooms/layouts", {"barrels", "bins", "crates", "lounge", "tables", "workshop"});
        for (int j = Between(1, 4); j > 0; --j)
            room.EnemyData.push_back(Anybody());
    }
    // Only the last rival of the last room can be a boss. Both lists have at least one entry,
    // since their counts start at 1.
    rooms.back().EnemyData.back().IsBoss = Chance(0.3);
    return ShootoutInfo::ForTrial(players, rooms);
}

// Any player

class Fidget
{
public:
    // The lab calls this before each step of a thirtieth of a second, so a chance of 0.03 comes
    // true about once a second.
    void operator()(ShootoutScene& scene)
    {
        // Done in the first call, because the lab sets its own OnDecided only after the fight has
        // begun. A second wrapping would put one handler inside the other.
        if (!std::exchange(hasBegun, true))
            ReviveOnce(scene);
        // The handler only leaves a note, and the revival follows here, between two steps.
        if (std::exchange(revivesNow, false))
            scene.ReviveAllPlayers();
        const auto everybody = Everybody();
        if (everybody.empty())
            return;
        Actor_Shootout& somebody = *UvUtils::GetRandom(everybody);
        if (Chance(0.03))
            scene.SelectFighter(somebody);
        if (Chance(0.05) && somebody.IsOnTeam(ShootoutTeam::PlayersTeam) && somebody.Perk().IsPerkEquipped() &&
            somebody.Perk().IsPerkReady())
            somebody.Perk().UI_TriggerClicked();
        // A pause comes about once in 500 calls and ends after about 20, so the fight is seldom
        // held up for long.
        if (Chance(FightClock::IsPaused() ? 0.05 : 0.002))
            EventManager::Fire(Shootout_PauseRequest{!FightClock::IsPaused()}, &scene);
        // The speed becomes 1, 1.5 or 2.
        if (Chance(0.005))
            Time::SetScale(1 + 0.5f * float(Between(0, 2)));
        LookForLull(everybody);
    }

    bool WasDull() const { return isDull; }

private:
    static std::vector<Actor_Shootout*> Everybody()
    {
        auto& fights = Service::Get<ShootoutService>();
        auto all = fights.GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
        const auto rivals = fights.GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1);
        all.insert(all.end(), rivals.begin(), rivals.end());
        return all;
    }

    void ReviveOnce(ShootoutScene& scene)
    {
        // A win goes straight to the lab. The first defeat does so half of the time and otherwise
        // leads to a revival; a second defeat always does, so there is at most one revival in a
        // fight.
        scene.OnDecided = [this, decided = scene.OnDecided](bool won)
        {
            if (won || std::exchange(hasRevived, true) || Chance(0.5))
                decided(won);
            else
                revivesNow = true;
        };
    }

    void LookForLull(const std::vector<Actor_Shootout*>& everybody)
    {
        // A pause counts as an event, or else a long one would pass for a lull.
        const bool somethingHappens =
            FightClock::IsPaused() || Service::Get<DamageService>().AttackPending() ||
            std::ranges::any_of(everybody, [](const Actor_Shootout* one) { return one->Movement().Speed() > 0.5f; });
        if (somethingHappens)
            lastEvent = FightClock::Now();
        // Once set it stays set. With the last event at 40 and the clock at 61, 21 seconds have
        // passed, and later shots don't undo that.
        isDull |= FightClock::Now() - lastEvent > longestLull;
    }

    bool hasBegun = false;
    bool hasRevived = false;
    bool revivesNow = false;
    double lastEvent = FightClock::Now();
    bool isDull = false;
};

static FightLab::Outcome Play(FightLab& lab, int number)
{
    // The lab has already seeded with the job, which starts at 0 in each run. Seeding again with
    // the number lets "endurance 1 1234" play fight 1234.
    SharedRandom().Seed(number);
    // Begun before the fight is made up, so errors from that are caught too.
    Log::Capture log;
    Fidget fidget;
    // Passed by reference, since WasDull is asked of the same object afterwards.
    FightLab::Outcome outcome = lab.Fight(AnyFight(), [&fidget](ShootoutScene& scene) { fidget(scene); });
    // The next fight in this process would otherwise start at the speed this one ended with.
    Time::SetScale(1);
    auto tell = [&](const std::string& what)
    {
        std::printf("Fight %d: %s\n", number, what.c_str());
        // The processes that play fights leave with _exit, which doesn't write out what printf
        // still holds.
        std::fflush(stdout);
    };
    if (!outcome.isOver)
        tell("no end");
    else if (fidget.WasDull())
        tell("a long lull");
    for (const LogLine& line : log.Lines())
        if (line.severity == Severity::Error)
            tell(line.text);
    // A fight with any fault counts as not over, so Sum adds it to the endless ones, and from
    // these main takes its exit code.
    outcome.isOver &= !fidget.WasDull() && log.Count(Severity::Error) == 0;
    return outcome;
}

int main(int argumentCount, char** arguments)
{
    const int count = argumentCount > 1 ? std::atoi(arguments[1]) : 1000;
    const int first = argumentCount > 2 ? std::atoi(arguments[2]) : 0;
    const FightLab::Summary all =
        FightLab::Sum(FightLab::InParallel(count, [first](FightLab& lab, int job) { return Play(lab, first + job); }));
    std::printf("%d fights of %.0f seconds, %d with faults\n", count, all.seconds, all.endless);
    return all.endless ? 1 : 0;
}
