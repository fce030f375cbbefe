// How often a fight is won, by the power of both sides as the screens show it: win_table [COUNT] [PART OF A NAME]
// Three players go through the same fights: one only watches, one fires each perk when it is ready, one also lets the
// wounded duck. First come the fights of the cities and for debts, at even power, with the families of whole games:
// their people, guns, perks and gear (whole_game keeps them). Then come invented ones. It ends with 1 where a cell is
// off what the game promises: by more than 20 in the cities and for debts, by more than 10 elsewhere. Of a hundred
// fights against a boss, whoever plays wins 60 to 95.
#include "benchmarks/fights/fight_lab.h"

#include "engine/core/number_text.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "game/city/city_tables.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/fight_hand.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"

#include <chrono>
#include <cmath>
#include <cstdio>

static constexpr std::array ratios = {0.8, 0.9, 1.0, 1.15, 1.3}; // our power ÷ theirs

struct PlayerKind
{
    const char* name;
    FightHand::Skill skill;
    std::array<int, ratios.size()> wins; // of 100
};
static constexpr std::array players = {
    PlayerKind{"only watches", {false, false}, {1, 5, 25, 70, 90}},
    PlayerKind{"fires perks", {true, false}, {4, 20, 50, 85, 95}},
    PlayerKind{"plays", {true, true}, {15, 45, 75, 95, 99}},
};

struct FightKind
{
    std::vector<int> rooms; // how many wait in each
    float healthMultiplier; // as the tables of fights have it
    int level;              // of our people
};

struct CityFight
{
    const CitySettings* city;
    int cityIndex;
    const BuildingMetadata* block; // that is fought for
    bool isForBeginners, isBoss;
};

// Invented fights

static PreGeneratedCapoData Somebody(int level)
{
    static const std::array guns = {"Old Faithful", "The Typewriter", "Door Opener", "Second Opinion"};
    PreGeneratedCapoData person{.Level = level, .WeaponLevel = level};
    person.characterDataId = Format("CapoData_{0}", ToText(SharedRandom().Int(1, 8), "000"));
    person.WeaponName = guns[size_t(SharedRandom().Int(0, int(guns.size()) - 1))];
    return person;
}

static Capo::EquippedPerkData AnyPerk(int levelIndex)
{
    const auto& perks = PerkService::All();
    return {perks[size_t(SharedRandom().Int(0, int(perks.size()) - 1))]->PerkId, std::min(9, levelIndex)};
}

static std::vector<PreGeneratedCapoData*> Everybody(ShootoutData& fight)
{
    std::vector<PreGeneratedCapoData*> rivals;
    for (ShootoutRoomInfo& room : fight.rooms)
        for (PreGeneratedCapoData& rival : room.EnemyData)
            rivals.push_back(&rival);
    return rivals;
}

// Rivals gain levels one after the other, until both sides compare as they should.
static ShootoutInfo MakeFight(const FightKind& kind, double ratio)
{
    ShootoutInfo fight;
    fight.BuildingGUID = 0;
    for (int i = 0; i < 4; ++i)
    {
        PreGeneratedCapoData person = Somebody(kind.level);
        person.Perk = AnyPerk((kind.level + 1) / 5);
        fight.PlayerCapos.push_back(person.MakeCapo());
    }
    const double power = PowerLevelService::GetTeamPowerLevel(fight.PlayerCapos);

    static const std::array stages = {"warehouse", "trattoria", "alley"};
    static const std::array layouts = {"crates", "tables", "bins"};
    ShootoutData rivals{.HealthMultiplier = kind.healthMultiplier};
    for (size_t i = 0; i < kind.rooms.size(); ++i)
    {
        ShootoutRoomInfo& room = rivals.rooms.emplace_back();
        room.roomTemplate = Format("rooms/{0}", stages[i]);
        room.layoutTemplate = Format("rooms/layouts/{0}", layouts[i]);
        for (int j = 0; j < kind.rooms[i]; ++j)
            room.EnemyData.push_back(Somebody(std::max(1, kind.level - 12)));
        room.EnemyData[0].Perk = AnyPerk((kind.level + 1) / 5);
    }
    const std::vector<PreGeneratedCapoData*> everybody = Everybody(rivals);
    for (size_t step = 0; ShootoutRivalData(rivals).GetShootoutPowerLevel() < power / ratio; ++step)
    {
        PreGeneratedCapoData* rival = everybody[step % everybody.size()];
        rival->WeaponLevel = ++rival->Level;
    }
    fight.ShootoutRooms = rivals.rooms;
    fight.RivalCapos = ShootoutRivalData(rivals);
    return fight;
}

// Fights of the cities

static std::vector<CityFight> FightsOf(const std::vector<CitySettings>& cities)
{
    std::vector<CityFight> fights;
    for (const CitySettings& city : cities)
    {
        for (const BuildingMetadata& block : city.Buildings)
            if (block.HasShootout())
                fights.push_back({&city, int(&city - cities.data()), &block, fights.size() < 2, false});
        fights.back().isBoss = city.HasBossData();
    }
    return fights;
}

// Families of whole games

using Fighter = BalanceBotDiary::Fighter;
using Team = BalanceBotDiary::Team;

static const BalanceBotDiary::Figures& AnyFamily()
{
    static const std::string path = SOURCE_FOLDER "/benchmarks/fights/families.json";
    static const auto families =
        FromJson<std::vector<BalanceBotDiary::Figures>>(Json::Parse(Files::Read(path).value(), path));
    return families[size_t(SharedRandom().Int(0, int(families.size())))];
}

// As far as his stars let anybody of his kind come
static int LastLevelOf(const Fighter& fighter)
{
    const CapoSettings& settings = Service::Get<CapoService>().Settings();
    return settings.GetMaxLevel(settings.GetMaxRankUpgrades(fighter.Make()->CardRarity()));
}

// One after the other gains or loses a level together with his gun, until both sides are even. From his last level on
// only the gun grows.
static ShootoutInfo MakeEven(ShootoutInfo fight, Team team)
{
    auto isWeaker = [&]
    {
        fight.PlayerCapos.clear();
        for (const Fighter& fighter : team)
            fight.PlayerCapos.push_back(fighter.Make());
        return PowerLevelService::GetTeamPowerLevel(fight.PlayerCapos) < fight.RivalPowerLevel();
    };
    const bool wasWeaker = isWeaker();
    const int step = wasWeaker ? 1 : -1;
    for (size_t i = 0; i < 1000 && isWeaker() == wasWeaker; ++i) // the first rivals are weaker than anybody
    {
        Fighter& fighter = team[i % team.size()];
        fighter.level = std::clamp(fighter.level + step, 1, LastLevelOf(fighter));
        fighter.gun.level = std::max(1, fighter.gun.level + step);
    }
    return fight;
}

// Whom one of the families sent there.
static ShootoutInfo MakeEvenFight(const CityFight& kind)
{
    const auto& fights = AnyFamily().cities.at(size_t(kind.cityIndex)).fights;
    const auto fight = std::ranges::find(fights, kind.block->Guid, &BalanceBotDiary::Fight::block);
    return MakeEven(ShootoutInfo::ForBlock(*kind.city, kind.cityIndex, kind.block->Guid), fight->team);
}

// Whom one of the families sent there, or to the last debt that it came to.
static ShootoutInfo MakeEvenDebt(int ladderIndex)
{
    const std::vector<BalanceBotDiary::Debt>& debts = AnyFamily().debts;
    const auto next = std::ranges::upper_bound(debts, ladderIndex, {}, &BalanceBotDiary::Debt::place);
    return MakeEven(ShootoutInfo::ForDebt(IDebtLadder::Active->GetShootout(ladderIndex)), std::prev(next)->team);
}

// The tables

struct WinCell
{
    std::string name;
    std::function<FightLab::Outcome(FightLab&)> play;
    double least, most; // wins of 100 that are right

    bool IsOff(double wins) const { return wins < least || wins > most; }
};

static std::vector<WinCell> CellsOf(const FightKind& kind, const PlayerKind& player)
{
    std::vector<WinCell> cells;
    for (size_t i = 0; i < ratios.size(); ++i)
    {
        auto play = [kind, player, i](FightLab& lab)
        { return lab.Fight(MakeFight(kind, ratios[i]), FightHand(player.skill)); };
        cells.push_back({ToText(ratios[i], "0.00"), play, player.wins[i] - 10.0, player.wins[i] + 10.0});
    }
    return cells;
}

static std::vector<WinCell> CellsOf(const CityFight& kind)
{
    std::vector<WinCell> cells;
    for (const PlayerKind& player : players)
    {
        double least = 0, most = 100;
        if (kind.isBoss && player.skill.ducks)
        {
            least = 60;
            most = 95;
        }
        else if (!kind.isBoss && !kind.isForBeginners)
        {
            // Perks get better from city to city: whoever never fires them falls behind. In the last one families have
            // such things that many a fight is won without much help.
            least = player.skill.firesPerks ? player.wins[2] - 20 : 0;
            most = player.skill.ducks ? player.wins[2] + 20 : 100;
        }
        auto play = [kind, player](FightLab& lab) { return lab.Fight(MakeEvenFight(kind), FightHand(player.skill)); };
        cells.push_back({player.name, play, least, most});
    }
    return cells;
}

// These families are well equipped: from the fourth debtor on, many a fight is won without anybody's help.
static std::vector<WinCell> CellsOfDebt(int ladderIndex)
{
    std::vector<WinCell> cells;
    for (const PlayerKind& player : players)
    {
        auto play = [ladderIndex, player](FightLab& lab)
        { return lab.Fight(MakeEvenDebt(ladderIndex), FightHand(player.skill)); };
        const double most = player.skill.ducks ? player.wins[2] + 15.0 : 100;
        cells.push_back({player.name, play, player.skill.ducks ? player.wins[2] - 15.0 : 0, most});
    }
    return cells;
}

// Prints a row, and answers how many of its cells are off. One that looks so is played again, five times as often: else
// chance alone would find some in a table of this size.
static int PlayRow(const std::string& name, const std::vector<WinCell>& cells, int count)
{
    const auto outcomes = FightLab::InParallel(count * int(cells.size()), [&](FightLab& lab, int job)
                                               { return cells[size_t(job / count)].play(lab); });
    std::printf("%-30s", name.c_str());
    int off = 0;
    for (size_t i = 0; i < cells.size(); ++i)
    {
        const auto first = outcomes.begin() + std::ptrdiff_t(i) * count;
        double wins = std::round(FightLab::Sum({first, first + count}).wins);
        if (cells[i].IsOff(wins))
            wins = std::round(
                FightLab::Sum(FightLab::InParallel(5 * count, [&](FightLab& lab, int) { return cells[i].play(lab); }))
                    .wins);
        const bool isOff = cells[i].IsOff(wins);
        off += isOff;
        std::printf("  %s: %3.0f%s", cells[i].name.c_str(), wins, isOff ? "!" : " ");
    }
    const FightLab::Summary all = FightLab::Sum(outcomes);
    std::printf("  %3.0f s, %3.0f shots, %2.0f%% health left\n", all.seconds, all.bursts, 100 * all.healthLeft);
    std::fflush(stdout);
    return off + all.endless;
}

int main(int argumentCount, char** arguments)
{
    const int count = argumentCount > 1 ? std::atoi(arguments[1]) : 200;
    const std::string_view part = argumentCount > 2 ? arguments[2] : "";
    const auto start = std::chrono::steady_clock::now();
    int off = 0, fights = 0;
    auto play = [&](const std::string& name, const std::vector<WinCell>& cells)
    {
        if (name.find(part) == std::string::npos)
            return;
        off += PlayRow(name, cells, count);
        fights += count * int(cells.size());
    };

    const std::vector<CitySettings> cities = CityTables::Load();
    for (const CityFight& kind : FightsOf(cities))
        play(kind.block->ShootoutCsvId, CellsOf(kind));

    // Of each debtor his people, the best of them, and he himself; then the first of the endless rest. Later on only
    // guns grow there, which counts for more in the power of a side than in a fight.
    for (int stage = 0; stage < 8; ++stage)
        for (int place : {0, 4, 9})
            play(Format("debt {0} - {1}", stage + 1, place + 1), CellsOfDebt(10 * stage + place));
    for (int place : {11, 15, 20})
        play(Format("debt 8 - {0}", place), CellsOfDebt(69 + place));

    auto invent = [&](const FightKind& kind, const PlayerKind& player)
    { play(Format("{0} rooms, level {1}, {2}", kind.rooms.size(), kind.level, player.name), CellsOf(kind, player)); };
    for (const FightKind& kind :
         {FightKind{{4}, 1, 20}, FightKind{{2, 3}, 0.925f, 20}, FightKind{{2, 3, 3}, 0.845f, 20}})
        for (const PlayerKind& player : players)
            invent(kind, player);
    for (int level : {1, 45})
        invent({{2, 3}, 0.925f, level}, players[1]);
    const double minutes = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / 60;
    std::printf("%.0f fights a minute; %d cells are off\n", fights / minutes, off);
    return off > 0;
}
