#pragma once

#include "engine/core/date_time.h"
#include "game/records/capo.h"
#include "game/records/owned_items.h"
#include "game/records/shootout_result.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

template <class T>
class Class;
class CityBuilding_Block;

// What the automated player tells of himself: a line whenever he has achieved something, and in the end one for each
// city. His figures lie in his save, so that he can be interrupted.
class BalanceBotDiary
{
public:
    // Somebody who fought, with his things. Another fight can have him as he was: win_table does that.
    struct Fighter
    {
        std::string who;
        int level = 1;
        Capo::EquippedWeaponData gun;
        std::optional<Capo::EquippedPerkData> perk;
        std::optional<GearInstance> gear;

        static Fighter Of(const Capo& capo);
        std::shared_ptr<Capo> Make() const; // the save gets his gear
        static void Describe(Class<Fighter>& c);
    };
    using Team = std::vector<Fighter>;
    struct Fight
    {
        int block = 0;
        std::int64_t wantedSince = 0; // ticks, as in cities
        std::int64_t wonAt = 0;
        double firstRatio = 0; // our power ÷ theirs at the first try
        Team team;             // of the first try
        int tries = 0;

        bool IsWon() const { return wonAt != 0; }
        double DaysWaited(std::int64_t now) const
        {
            return TimeSpan{(IsWon() ? wonAt : now) - wantedSince}.TotalDays();
        }
        static void Describe(Class<Fight>& c);
    };
    struct City
    {
        std::int64_t begin = 0;
        std::int64_t end = 0;
        std::int64_t playedBefore = 0; // until he came
        std::int64_t played = 0;
        int people = 0;
        double power = 0; // of the best four
        int debts = 0;    // settled so far
        int visits = 0;
        int visitsInVain = 0; // without the reward of a mission
        std::vector<Fight> fights;

        static void Describe(Class<City>& c);
    };
    struct Debt
    {
        int place = 0; // on the ladder
        Team team;     // of the first try

        static void Describe(Class<Debt>& c);
    };
    struct Figures
    {
        std::vector<City> cities;
        std::vector<Debt> debts;
        std::int64_t lastProgress = 0; // a mission's reward, or a victory
        int rewardsOfVisit = 0;

        static void Describe(Class<Figures>& c);
    };

    static void Listen(); // before he signs in
    static void Begin();  // then
    static void Write(const std::string& what);

    static void WantFight(const CityBuilding_Block& block);
    using People = std::vector<std::shared_ptr<Capo>>;
    static void BeginFight(const CityBuilding_Block& block, const People& team, double ratio);
    static void BeginDebt(int place, const People& team, double ratio);
    static void EndFight(const ShootoutResult& result);

    static void EndVisit();
    static std::string OpenMissions(); // and what he lacks for them
    static double DaysWithoutProgress();
    static std::vector<std::string> Summary();
    static std::string Now(); // "Day 1, 00:14"

    // His figures after a run, for whoever compares several
    static std::string Text();
    static std::string Path(const std::string& dataFolder) { return dataFolder + "/diary.json"; }

    static inline void (*output)(const std::string& line) = nullptr; // none: the log

private:
    static City& CurrentCity();
    static Fight& FightFor(int block);
    static void Keep();
};
