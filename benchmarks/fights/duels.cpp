// What each perk and each kind of gun is worth: duels [COUNT] [PART OF A NAME]
// Four against four of the same kinds stand face to face and shoot. Ours carry the perk and fire it when it is ready.
// Of a hundred duels that they would win 50 of without it they should win 60 to 85, and more with a rarer one, on the
// average of its rarity. Then ours have guns of one kind and theirs any others with the same attack: all kinds should
// win about as often. It ends with 1 where it isn't so.
#include "benchmarks/fights/fight_lab.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_service.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <map>
#include <numeric>
#include <ranges>

static constexpr double worthLeast = 10, worthMost = 35; // more wins of a hundred than with nothing
static constexpr double leastStep = 1;                   // from a rarity to the next
static constexpr double mostBetweenGuns = 10;            // from the worst kind to the best
static constexpr std::array levels = {1, 11, 26, 41};    // of the people, in turn

static std::vector<Actor_Shootout*> Team(ShootoutTeam team)
{
    return Service::Get<ShootoutService>().GetAllActorsOnTeam(team);
}

// What charges the perks of others needs some: half of both sides carry any one, and the other half of ours carries it.
static bool NeedsOthers(const PerkData& perk)
{
    using enum SkillEffectType;
    const SkillEffectType type = perk.effectDefinition->Type;
    return type == Raise_Energy_Rate_X_Percent_For_Y_Seconds || type == Grant_Capo_Energy;
}

// Any four people, and both sides alike.
static std::vector<PreGeneratedCapoData> AnyFour(int level)
{
    const auto everybody = Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player);
    std::vector<PreGeneratedCapoData> people;
    for (int i = 0; i < 4; ++i)
        people.push_back({.characterDataId = UvUtils::GetRandom(everybody)->id,
                          .Level = level,
                          .WeaponName = UvUtils::GetRandom(WeaponService::All())->Name,
                          .WeaponLevel = level});
    return people;
}

// No perk: to see that they are even.
static ShootoutInfo MakeDuel(const PerkData* perk, int level)
{
    const int perkLevel = (level - 1) / 5; // which is worth five levels of a person
    std::vector<PreGeneratedCapoData> people = AnyFour(level);
    for (int i = 0; perk && NeedsOthers(*perk) && i < 2; ++i)
        people[i].Perk = Capo::EquippedPerkData{UvUtils::GetRandom(PerkService::All())->PerkId, perkLevel};

    const std::vector<ShootoutRoomInfo> rooms = {{"rooms/bare", "rooms/duel", people}};
    for (PreGeneratedCapoData& person : people)
        if (perk && !person.Perk)
            person.Perk = Capo::EquippedPerkData{perk->PerkId, perkLevel};
    return ShootoutInfo::ForTrial(people, rooms);
}

// Ours have this kind, theirs any other.
static ShootoutInfo MakeDuelOfGuns(WeaponType kind, int level)
{
    auto give = [level](std::vector<PreGeneratedCapoData>& people, auto isRight)
    {
        std::vector<std::shared_ptr<const WeaponData>> guns;
        std::ranges::copy_if(WeaponService::All(), std::back_inserter(guns), isRight);
        for (PreGeneratedCapoData& person : people)
        {
            const auto& gun = UvUtils::GetRandom(guns);
            person.WeaponName = gun->Name;
            person.WeaponLevel = level + 12 - 4 * int(gun->rarity); // a rarity is worth four levels
        }
    };
    std::vector<PreGeneratedCapoData> ours = AnyFour(level), theirs = ours;
    give(ours, [kind](const auto& gun) { return gun->WeaponType == kind; });
    give(theirs, [kind](const auto& gun) { return gun->WeaponType != kind; });
    return ShootoutInfo::ForTrial(ours, {{"rooms/bare", "rooms/duel", theirs}});
}

static void FirePerks()
{
    for (Actor_Shootout* fighter : Team(ShootoutTeam::PlayersTeam))
        if (fighter->Perk().IsPerkReady())
            fighter->Perk().UI_TriggerClicked();
}

class Duels
{
public:
    Duels(int count, std::string_view part) : count(count), part(part) {}

    // Prints how they end, and answers how many of a hundred are won.
    double Play(const std::string& name, const std::function<ShootoutInfo(int level)>& make)
    {
        const auto duels = FightLab::Sum(FightLab::InParallel(
            count, [&](FightLab& lab, int job)
            { return lab.Fight(make(levels[job % levels.size()]), [](ShootoutScene&) { FirePerks(); }); }));
        seconds += duels.seconds * count;
        std::printf("\n%-28s %5.1f %8.1f %6.0f%%", name.c_str(), duels.wins, duels.seconds, duels.healthLeft * 100);
        std::fflush(stdout);
        return duels.wins;
    }

    void PlayPerks()
    {
        const double winsWithNothing = Play("Nothing", [](int level) { return MakeDuel(nullptr, level); });
        std::map<Rarity, std::vector<double>> worths;
        for (const auto& perk : PerkService::All())
        {
            if (perk->csvId.find(part) == std::string::npos)
                continue;
            const double worth =
                Play(perk->csvId, [perk](int level) { return MakeDuel(perk.get(), level); }) - winsWithNothing;
            worths[perk->rarity].push_back(worth);
            std::printf(" %+6.1f", worth);
            Expect(worth >= worthLeast && worth <= worthMost, "+10 to +35 would be right");
        }
        double before = 0;
        for (const auto& [rarity, all] : worths)
        {
            const double mean = std::accumulate(all.begin(), all.end(), 0.0) / double(all.size());
            std::printf("\n%-28s %+5.1f", ToText(rarity).c_str(), mean);
            Expect(mean >= before + leastStep, "a rarer perk would be worth more");
            before = mean;
        }
    }

    void PlayGuns()
    {
        std::map<WeaponType, double> wins;
        for (const auto& gun : WeaponService::All())
            if (ToText(gun->WeaponType).find(part) != std::string::npos && !wins.contains(gun->WeaponType))
                wins[gun->WeaponType] = Play(ToText(gun->WeaponType), [kind = gun->WeaponType](int level)
                                             { return MakeDuelOfGuns(kind, level); });
        if (wins.empty())
            return;
        const auto [worst, best] = std::ranges::minmax(std::views::values(wins));
        std::printf("\nKinds of guns differ by %.1f", best - worst);
        Expect(best - worst <= mostBetweenGuns, "they should be alike");
    }

    double seconds = 0; // that all of them took
    bool isGood = true;

private:
    void Expect(bool isRight, const char* what)
    {
        isGood &= isRight;
        std::printf("%s%s", isRight ? "" : " <-- ", isRight ? "" : what);
    }

    int count;
    std::string_view part;
};

int main(int argumentCount, char** arguments)
{
    const auto start = std::chrono::steady_clock::now();
    Duels duels(argumentCount > 1 ? std::atoi(arguments[1]) : 1000, argumentCount > 2 ? arguments[2] : "");
    std::printf("%-28s %5s %8s %7s %6s", "", "wins", "seconds", "health", "worth");
    duels.PlayPerks();
    duels.PlayGuns();
    const double took = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    std::printf("\n%.0f seconds of fights in %.1f: %.0f times as fast as life\n", duels.seconds, took,
                duels.seconds / took);
    return duels.isGood ? 0 : 1;
}
