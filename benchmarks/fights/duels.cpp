// What each perk is worth: duels [COUNT] [PART OF A NAME]
// Four against four of the same kinds stand face to face and shoot. Ours carry the perk and fire it when it is ready.
// Of a hundred duels that they would win 50 of without it they should win 60 to 80; it ends with 1 where they don't.
#include "benchmarks/fights/fight_lab.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_service.h"

#include <chrono>
#include <cstdio>

static constexpr double worthLeast = 10, worthMost = 30; // more wins of a hundred than with nothing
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

// Any four people with any guns, and both sides alike. No perk: to see that they are even.
static ShootoutInfo MakeDuel(const PerkData* perk, int level)
{
    const auto everybody = Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player);
    const int perkLevel = (level - 1) / 5; // which is worth five levels of a person
    std::vector<PreGeneratedCapoData> people;
    for (int i = 0; i < 4; ++i)
    {
        people.push_back({.characterDataId = UvUtils::GetRandom(everybody)->id,
                          .Level = level,
                          .WeaponName = UvUtils::GetRandom(WeaponService::All())->Name,
                          .WeaponLevel = level});
        if (perk && NeedsOthers(*perk) && i < 2)
            people.back().Perk = Capo::EquippedPerkData{UvUtils::GetRandom(PerkService::All())->PerkId, perkLevel};
    }

    const std::vector<ShootoutRoomInfo> rooms = {{"rooms/bare", "rooms/duel", people}};
    for (PreGeneratedCapoData& person : people)
        if (perk && !person.Perk)
            person.Perk = Capo::EquippedPerkData{perk->PerkId, perkLevel};
    return ShootoutInfo::ForTrial(people, rooms);
}

// Nobody raises the dead while all stand.
static bool IsWorthFiring(const Actor_Shootout& fighter)
{
    const auto isForTheFallen = [](const ActorPerk::PerkInstance& perk)
    { return perk.effect->Target == SkillTarget::SelfTeam_Random_Dead; };
    return std::ranges::none_of(fighter.Perk().Perks(), isForTheFallen) ||
           std::ranges::any_of(Team(ShootoutTeam::PlayersTeam), &Actor_Shootout::IsDead);
}

static void FirePerks()
{
    for (Actor_Shootout* fighter : Team(ShootoutTeam::PlayersTeam))
        if (fighter->Perk().IsPerkEquipped() && fighter->Perk().IsPerkReady() && IsWorthFiring(*fighter))
            fighter->Perk().UI_TriggerClicked();
}

static FightLab::Outcome PlayDuel(FightLab& lab, const PerkData* perk, int job)
{
    return lab.Fight(MakeDuel(perk, levels[job % levels.size()]), [](ShootoutScene&) { FirePerks(); });
}

int main(int argumentCount, char** arguments)
{
    const int count = argumentCount > 1 ? std::atoi(arguments[1]) : 1000;
    const std::string_view part = argumentCount > 2 ? arguments[2] : "";
    const auto start = std::chrono::steady_clock::now();
    double played = 0;
    bool isGood = true;
    std::optional<double> winsWithNothing;
    auto tryOut = [&](const std::string& name, const PerkData* perk)
    {
        const auto duels = FightLab::Sum(
            FightLab::InParallel(count, [perk](FightLab& lab, int job) { return PlayDuel(lab, perk, job); }));
        played += duels.seconds * count;
        if (!perk)
            winsWithNothing = duels.wins;
        const double worth = duels.wins - *winsWithNothing;
        const bool isWorthIt = !perk || (worth >= worthLeast && worth <= worthMost);
        isGood &= isWorthIt;
        std::printf("%-28s %5.1f %+6.1f %8.1f %6.0f%% %s\n", name.c_str(), duels.wins, worth, duels.seconds,
                    duels.healthLeft * 100, isWorthIt ? "" : "<-- +10 to +30 would be right");
        std::fflush(stdout);
    };

    std::printf("%-28s %5s %6s %8s %7s\n", "", "wins", "worth", "seconds", "health");
    tryOut("Nothing", nullptr);
    for (const auto& perk : PerkService::All())
        if (perk->csvId.find(part) != std::string::npos)
            tryOut(perk->csvId, perk.get());
    const double took = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    std::printf("%.0f seconds of fights in %.1f: %.0f times as fast as life\n", played, took, played / took);
    return isGood ? 0 : 1;
}
