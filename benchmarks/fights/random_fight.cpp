/*
 * Makes up a fight from a seed, lets a player who acts by chance play it, and tells what went
 * wrong. PlayRandomFight seeds the shared random numbers first, then gives the people and rooms of
 * AnyFight to the lab, which calls RandomPlayer in each frame. Chance and FromTo draw from that
 * one sequence for the setup and the play alike, so a draw that is added, dropped or moved changes
 * which fight a seed stands for. The first fault seen during play is kept; errors in the log count
 * only if there was none.
 */
#include "benchmarks/fights/random_fight.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/rooms/shootout_room.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/state/csv_loader.h"
#include "game/state/time_service.h"

#include <algorithm>
#include <map>

static constexpr double longestRandomFight = 300; // seconds of the fight's time
static constexpr double longestRest = 20;         // for somebody who could shoot

static bool Chance(double share)
{
    return SharedRandom().Float(0, 1) < float(share);
}

// Both ends can come up: Int leaves out its upper end, hence the + 1.
static int FromTo(int first, int last)
{
    return SharedRandom().Int(first, last + 1);
}

// The fight

static PreGeneratedCapoData AnyPerson(int level)
{
    const auto people = Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player);
    PreGeneratedCapoData person{.characterDataId = UvUtils::GetRandom(people)->id,
                                .Level = level,
                                .WeaponName = UvUtils::GetRandom(WeaponService::All())->Name,
                                .WeaponLevel = level};
    // Six of ten people get a perk. Its level counts from 0 and rises every five levels: 0 at
    // level 1, 8 at level 45.
    if (Chance(0.6))
        person.Perk = Capo::EquippedPerkData{UvUtils::GetRandom(PerkService::All())->PerkId, (level - 1) / 5};
    return person;
}

// Starts as any person, with gun and perhaps perk, and then swaps in a row of the boss table. The
// damage grows with the level: 450 at level 45.
static PreGeneratedCapoData AnyBoss(int level)
{
    static const std::string table = "Capo_Boss_List";
    const auto bosses = CSVLoader::TryGetCSV(table);
    PreGeneratedCapoData boss = AnyPerson(level);
    boss.characterDataId = *bosses->TryGetColumnValue("id", FromTo(0, bosses->RowCount() - 1));
    boss.IsBoss = true;
    boss.BossAoeDamage = 10 * level;
    boss.BossAoeRate = 12;
    return boss;
}

static void AddGear(Capo& capo)
{
    if (Chance(0.5))
        capo.TryEquipGear(UvUtils::GetRandom(GearService::All())->Id);
}

static std::string AnyTemplate(std::string_view folder, bool isRoom)
{
    std::vector<std::string> names;
    for (const std::string& path : Content::List("templates/" + std::string(folder), ".json"))
    {
        // "templates/rooms/alley.json" has 26 characters; the 11 from the tenth on give
        // "rooms/alley", the form that Templates::Get takes.
        const std::string name = path.substr(10, path.size() - 15); // without "templates/" and ".json"
        // A template without a ShootoutRoom can't serve as the stage, so it is passed over;
        // layouts are taken as they come.
        if (!isRoom || Templates::Get(name)->Find<ShootoutRoom>())
            names.push_back(name);
    }
    return UvUtils::GetRandom(names);
}

static ShootoutInfo AnyFight()
{
    const int level = FromTo(1, 45); // of ours; rivals are about as strong
    ShootoutInfo fight;
    fight.BuildingGUID = 0;
    for (int i = FromTo(1, 4); i > 0; --i)
    {
        fight.PlayerCapos.push_back(AnyPerson(level).MakeCapo());
        AddGear(*fight.PlayerCapos.back());
    }
    for (int i = FromTo(1, 3); i > 0; --i)
    {
        ShootoutRoomInfo& room = fight.ShootoutRooms.emplace_back();
        room.roomTemplate = AnyTemplate("rooms", true);
        room.layoutTemplate = AnyTemplate("rooms/layouts", false);
        // The clamp keeps rivals within the levels that our people can have: 1 to 4 when ours are
        // at 1, 37 to 45 when ours are at 45.
        for (int j = FromTo(1, 4); j > 0; --j)
            room.EnemyData.push_back(AnyPerson(std::clamp(level + FromTo(-8, 3), 1, 45)));
        // The boss takes the place of the last rival, so the room stays as full as it was. He has
        // exactly our level.
        if (Chance(0.2))
            room.EnemyData.back() = AnyBoss(level);
    }
    // Has to wait until the rooms are filled, as the rivals are made from them. Gear goes to these
    // made rivals, because the rooms hold only the data to make them from.
    fight.RivalCapos = ShootoutRivalData(ShootoutData{.rooms = fight.ShootoutRooms});
    for (const std::shared_ptr<Capo>& rival : fight.RivalCapos.GetAllRivalDatas())
        AddGear(*rival);
    return fight;
}

// The player

namespace
{
class RandomPlayer
{
public:
    void Play(ShootoutScene& scene)
    {
        // Only in the first frame: a second call would wrap the wrapper.
        if (!std::exchange(hasBegun, true))
            AskForRevival(scene);
        // Counts on before the early return below, so neither a pause nor the lost fight holds up
        // the revival.
        if (framesToRevival > 0 && --framesToRevival == 0)
            scene.ReviveAllPlayers();
        // A running fight is paused about every 500 frames, and a paused one goes on after about
        // 20. This too must come before the return, or no pause would end.
        if (Chance(FightClock::IsPaused() ? 0.05 : 0.002))
            EventManager::Fire(Shootout_PauseRequest{!FightClock::IsPaused()}, &scene);
        if (Chance(0.005))
            Service::Get<TimeService>().SetShootoutTimeScale(1 + 0.5f * float(FromTo(0, 2)));

        const std::vector<Actor_Shootout*> people = Living();
        if (!scene.IsFighting() || FightClock::IsPaused() || people.empty())
            return;
        if (Chance(0.03))
            scene.SelectFighter(*UvUtils::GetRandom(people));
        // Drawn from both sides, so perks are tried less often than the 0.05 says: with as many
        // rivals as own people alive, in about one frame of 40.
        Actor_Shootout& somebody = *UvUtils::GetRandom(people);
        if (Chance(0.05) && somebody.IsOnTeam(ShootoutTeam::PlayersTeam) && somebody.Perk().IsPerkReady())
            somebody.Perk().UI_TriggerClicked();
        LookForIdlers(scene, people);
    }

    std::string fault;

private:
    static std::vector<Actor_Shootout*> Living()
    {
        std::vector<Actor_Shootout*> people;
        for (ShootoutTeam team : {ShootoutTeam::PlayersTeam, ShootoutTeam::EnemyTeam_1})
            for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetLivingActorsOnTeam(team))
                people.push_back(fighter);
        return people;
    }

    // Once a fight, as the game offers it.
    void AskForRevival(ShootoutScene& scene)
    {
        // The scene's own handler is copied before it is replaced, and is called once the result
        // stands. A first defeat uses up the offer even if the coin then turns it down, so a
        // second one is final.
        scene.OnDecided = [this, decided = scene.OnDecided](bool won)
        {
            if (won || std::exchange(hasRevived, true) || Chance(0.5))
                decided(won);
            else
                framesToRevival = FromTo(1, 60);
        };
    }

    void LookForIdlers(const ShootoutScene& scene, const std::vector<Actor_Shootout*>& people)
    {
        // Reached only while the fight goes on, so pauses and the wait for a revival don't count.
        seconds += FightClock::Delta();
        if (seconds > longestRandomFight && fault.empty())
            fault = "it doesn't end";
        // In a new room everybody starts with a fresh rest.
        if (std::exchange(room, scene.CurrentRoomIndex()) != scene.CurrentRoomIndex())
            rests.clear();
        for (const Actor_Shootout* fighter : people)
        {
            Rest& rest = rests[fighter];
            const ActorBrain_Shootout& brain = fighter->CombatBrain();
            const std::pair latest(fighter->Damage().LastShotAt(), brain.IsInCombat());
            // A new shot, or entering or leaving combat, starts the count anew. Time in cover
            // doesn't reset it but isn't added either: 15 seconds in the open, a while in cover
            // and 6 more in the open make 21, which is too long.
            if (std::exchange(rest.latest, latest) != latest)
                rest.seconds = 0;
            if (!brain.IsInCover())
                rest.seconds += FightClock::Delta();
            if (rest.seconds > longestRest && fault.empty())
                fault = Format("{0} stands about in room {1}: {2}", fighter->GetObject().name, room + 1, brain.State());
        }
    }

    struct Rest
    {
        std::pair<double, bool> latest; // his last shot, and whether he still fights
        double seconds = 0;
    };

    bool hasBegun = false;
    bool hasRevived = false;
    int framesToRevival = 0;
    double seconds = 0;
    int room = 0;
    std::map<const Actor_Shootout*, Rest> rests;
};
} // namespace

RandomFight PlayRandomFight(FightLab& lab, int seed)
{
    SharedRandom().Seed(seed);
    Log::Capture log;
    RandomPlayer player;
    RandomFight fight;
    fight.outcome = lab.Fight(AnyFight(), [&player](ShootoutScene& scene) { player.Play(scene); });
    // Takes the first error, and only if the player noticed nothing himself.
    for (const LogLine& line : log.Lines())
        if (line.severity == Severity::Error && player.fault.empty())
            player.fault = line.text;
    fight.fault = !fight.outcome.isOver && player.fault.empty() ? "it doesn't end" : player.fault;
    return fight;
}
