// Plays the cities' tables as a person would, and tells when things happen: pace [quick|usual|slow] [--log]
// Without a name it plays all three. It ends with 1 where a goal of the game's pace is missed.
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/city/city_economy.h"
#include "game/framework/helpers/big_numbers.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <deque>

// What the tables don't say: when the fights should be won, and which level the missions ask of every business.
struct CityPlan
{
    std::vector<double> fightMinutes;
    int missionLevel;
};
static const CityPlan plans[] = {{{6, 14.5, 34}, 20}, {{9, 25, 55, 105}, 40}, {{12, 40, 80, 130, 210}, 60}};

struct Business
{
    BuildingMetadata row;
    int level = 1;
    double timer = 0, stored = 0;
    bool isAutomated = false, wasTold = false;
    double multiplier = 1;

    double Pay(int atLevel) const { return CityEconomy::Payout(row, atLevel) * multiplier; }
    // Without a capo it waits some seconds for a hand.
    double Rate(int atLevel) const { return Pay(atLevel) / (row.PayoutInterval + (isAutomated ? 0 : 3)); }

    void PassTime(double seconds)
    {
        if (!isAutomated && stored > 0)
            return;
        timer += seconds;
        if (timer < row.PayoutInterval)
            return;
        stored += isAutomated ? std::floor(timer / row.PayoutInterval) * Pay(level) : Pay(level);
        timer = isAutomated ? std::fmod(timer, row.PayoutInterval) : 0;
    }
};

struct Worker
{
    Capo::Stats kind;
    int level = 1;
    double Multiplier() const // a common capo's
    {
        return (kind == Capo::Stats::Negotiator ? 1.3 : 1) * std::exp2((level - 1) / 24.0);
    }
};

struct Event
{
    double minutes; // in the city
    std::string what;
};

struct Return
{
    double minutes;
    double hours;                          // that he was away
    double income;                         // a second, when he left
    double incomeAfter = 0;                // the best before he leaves again
    int newBusinesses = 0, milestones = 0; // within three minutes
};

class Player
{
public:
    Player(double haste, bool tells) : haste(haste), tells(tells) { NextVisit(); }

    void Finish(const CitySettings& newCity, const CityPlan& newPlan)
    {
        city = &newCity;
        plan = &newPlan;
        businesses = newCity.Buildings;
        std::erase_if(businesses, [](const BuildingMetadata& row) { return row.PayoutInterval <= 0; }); // the gunsmith
        cash = newCity.StartingCash;
        owned.clear();
        events.clear();
        returns.clear();
        fights = 0;
        isDone = false;
        entered = played;
        Tell("enters " + newCity.Id);
        while (!isDone && played < entered + 1000 * 60)
            Step();
    }

    double MinutesHere() const { return (played - entered) / 60; }
    double Income() const
    {
        double income = 0;
        for (const Business& business : owned)
            income += business.Rate(business.level);
        return income;
    }
    double FirstMinute(std::string_view how) const
    {
        auto event = std::ranges::find_if(events, [&](const Event& e) { return e.what.starts_with(how); });
        return event == events.end() ? 1e9 : event->minutes;
    }
    double LongestWait(double untilMinute) const
    {
        double longest = 0;
        for (size_t i = 1; i < events.size() && events[i].minutes < untilMinute; ++i)
            longest = std::max(longest, events[i].minutes - events[i - 1].minutes);
        return longest;
    }

    std::vector<Return> returns;
    bool isDone = false;

private:
    void Tell(const std::string& what)
    {
        events.push_back({MinutesHere(), what});
        if (!returns.empty())
            returns.back().incomeAfter = std::max(returns.back().incomeAfter, Income());
        if (!returns.empty() && MinutesHere() < returns.back().minutes + 3)
        {
            returns.back().newBusinesses += what.starts_with("buys") || what.starts_with("wins");
            returns.back().milestones += what.starts_with("reaches");
        }
        if (tells)
            std::printf("  day %4.1f %6.1f min  %-44s cash %7s %7s/min\n", clock / 86400, played / 60, what.c_str(),
                        UvUtils::AbbreviatedString(cash).c_str(), UvUtils::AbbreviatedString(Income() * 60).c_str());
    }

    void SpendTime(double seconds, bool plays = true)
    {
        clock += seconds;
        for (Business& business : owned)
            business.PassTime(seconds);
        if (!plays)
            return;
        played += seconds;
        GatherCapos();
    }

    // The first one is there from the start, a case every few minutes brings the others, and each gains levels.
    void GatherCapos()
    {
        static constexpr int minutes[] = {2,  6,   10,  15,  20,  26,  33,  40,  48,  57,  67,  78,
                                          90, 103, 117, 132, 148, 165, 183, 202, 222, 243, 265, 288};
        static constexpr Capo::Stats kinds[] = {Capo::Stats::Enforcer, Capo::Stats::Hustler, Capo::Stats::Negotiator};
        bool hasChanged = false;
        while (capos.size() < std::size(minutes) && played >= minutes[capos.size()] * 60)
        {
            capos.push_back({kinds[capos.size() % 3]});
            hasChanged = true;
        }
        for (; !capos.empty() && levelsGiven < (played / 60 - 5) / 2.5; ++levelsGiven, hasChanged = true)
            ++std::ranges::min_element(capos, {}, &Worker::level)->level;
        if (hasChanged)
            PlaceCapos();
    }

    // The best-paying businesses first, each with no more than it needs.
    void PlaceCapos()
    {
        std::vector<Worker> free(capos.begin(), capos.end());
        std::ranges::stable_sort(free, {}, &Worker::level);
        std::vector<Business*> order;
        for (Business& business : owned)
            order.push_back(&business);
        std::ranges::stable_sort(order, std::greater(),
                                 [](const Business* b) { return CityEconomy::PayoutPerMinute(b->row, b->level); });
        for (Business* business : order)
        {
            std::vector<size_t> team;
            int levels = 0;
            double multiplier = 1;
            for (size_t i = free.size();
                 i-- > 0 && team.size() < 4 && levels < business->row.AutomationLevelRequirement;)
                if (free[i].kind == business->row.TargetStats)
                {
                    team.push_back(i);
                    levels += free[i].level;
                    multiplier += free[i].Multiplier();
                }
            business->isAutomated = levels >= business->row.AutomationLevelRequirement;
            business->multiplier = business->isAutomated ? multiplier : 1;
            if (!business->isAutomated)
                continue;
            for (size_t i : team) // from the last to the first
                free.erase(free.begin() + std::ptrdiff_t(i));
            if (!std::exchange(business->wasTold, true))
                Tell("automates " + NameOf(business->row));
        }
    }

    std::string NameOf(const BuildingMetadata& row) const { return Format("{0} {1}", row.Index + 1, row.Type); }

    // What a person does next: fight, buy, upgrade, or collect.
    void Step()
    {
        if (played >= leaves)
            return GoAway();
        const BuildingMetadata* next = owned.size() < businesses.size() ? &businesses[owned.size()] : nullptr;
        const bool isRivals = next && next->HasShootout();
        if (isRivals && MinutesHere() >= plan->fightMinutes[fights])
        {
            SpendTime(75);
            ++fights;
            return Open(*next, "wins ");
        }
        if (next && !isRivals && cash >= next->PurchaseCost)
        {
            cash -= next->PurchaseCost;
            SpendTime(3 / haste);
            return Open(*next, "buys ");
        }
        if (UpgradeBest(next && !isRivals ? next : nullptr))
            return CheckMissions();
        auto full = std::ranges::max_element(owned, {}, &Business::stored);
        if (full == owned.end() || full->stored == 0)
            return SpendTime(0.5);
        cash += std::exchange(full->stored, 0);
        SpendTime(0.8 / haste);
    }

    // As the panel's max mode buys: up to the next milestone, as far as the cash goes. Unless the next business is
    // near.
    bool UpgradeBest(const BuildingMetadata* saving)
    {
        Business* best = nullptr;
        CityEconomy::Upgrade bestUpgrade;
        double bestSeconds = 0;
        for (Business& business : owned)
        {
            const int wanted = CityEconomy::NextMilestone(business.row, business.level) - business.level;
            auto upgrade = CityEconomy::Affordable(business.row, business.level, cash, wanted);
            if (upgrade.Levels == 0)
                continue;
            const int level = business.level + upgrade.Levels;
            double secondsToEarnBack = upgrade.Cost / (business.Rate(level) - business.Rate(business.level));
            if (owned.size() + 1 >= businesses.size() && business.level < plan->missionLevel)
                secondsToEarnBack /= 5; // the missions ask for it
            if (best && secondsToEarnBack >= bestSeconds)
                continue;
            best = &business;
            bestUpgrade = upgrade;
            bestSeconds = secondsToEarnBack;
        }
        const double secondsToSave = saving ? (saving->PurchaseCost - cash) / Income() : 1e99;
        if (!best || bestSeconds > std::max(secondsToSave, 30.0))
            return false;
        cash -= bestUpgrade.Cost;
        best->level += bestUpgrade.Levels;
        SpendTime(2 / haste);
        if (best->level % best->row.LevelMilestone == 0)
            Tell(Format("reaches {0} with {1}", best->level, NameOf(best->row)));
        return true;
    }

    void Open(const BuildingMetadata& row, const std::string& how)
    {
        owned.push_back({row});
        Tell(how + NameOf(row));
        PlaceCapos();
        CheckMissions();
    }

    void CheckMissions()
    {
        auto isHighEnough = [&](const Business& business)
        { return &business == &owned.back() || business.level >= plan->missionLevel; };
        if (isDone || owned.size() < businesses.size() || !std::ranges::all_of(owned, isHighEnough))
            return;
        isDone = true;
        Tell("completes " + city->Id);
    }

    void GoAway()
    {
        const double income = Income();
        SpendTime(hoursAway * 3600, false);
        if (city->CashMultiplier > 1) // the popup pays for the capos' time on top, from the second city on
            cash += income * 60 * std::min(hoursAway * 60, 15.0 * double(capos.size()));
        returns.push_back({MinutesHere(), hoursAway, income});
        Tell(Format("comes back after {0} h", hoursAway));
        NextVisit();
    }

    // A long first evening, then days of four short visits.
    void NextVisit()
    {
        static constexpr std::pair<double, double> day[] = {{12, 4}, {8, 5}, {20, 3}, {10, 10}}; // minutes, hours away
        const auto [minutes, hours] = visits == 0 ? std::pair(55.0, 9.0) : day[(visits - 1) % 4];
        ++visits;
        leaves = played + minutes * 60;
        hoursAway = hours;
    }

    double haste; // 0.5: needs twice as long for everything
    bool tells;
    const CitySettings* city = nullptr;
    const CityPlan* plan = nullptr;
    std::vector<BuildingMetadata> businesses;
    std::deque<Business> owned;
    std::vector<Worker> capos;
    std::vector<Event> events;
    int levelsGiven = 0, visits = 0;
    size_t fights = 0;
    double cash = 0, clock = 0, played = 0, entered = 0, leaves = 0, hoursAway = 0; // times in seconds
};

static int missed = 0;

static void Expect(bool holds, const std::string& goal)
{
    if (holds)
        return;
    std::printf("  MISSED: %s\n", goal.c_str());
    ++missed;
}

static void Play(const std::vector<CitySettings>& cities, std::string_view who, double haste, bool tells)
{
    std::printf("%s player\n", std::string(who).c_str());
    const double longestWait = who == "slow" ? 4 : 3.1;
    Player player(haste, tells);
    for (size_t i = 0; i < cities.size() && i < std::size(plans); ++i)
    {
        player.Finish(cities[i], plans[i]);
        std::printf(
            "  %s: buys after %.0f s, automates after %.1f min, wins after %.1f min, done after %.1f min of play\n",
            cities[i].Id.c_str(), player.FirstMinute("buys") * 60, player.FirstMinute("automates"),
            player.FirstMinute("wins"), player.MinutesHere());
        Expect(player.isDone, "every city can be completed");
        Expect(player.FirstMinute("buys") * 60 <= 10, "the first business is bought within 10 seconds");
        if (i == 0)
        {
            const double wait = player.LongestWait(30);
            std::printf("    longest wait of the first half hour: %.1f min\n", wait);
            Expect(player.FirstMinute("automates") <= 5, "a capo works within 5 minutes");
            Expect(wait <= longestWait, Format("something new at least every {0} minutes", longestWait));
            Expect(player.MinutesHere() >= 39 && player.MinutesHere() <= 46, "the second city after 40 to 45 minutes");
        }
        for (size_t night = 0; night < player.returns.size() && night < 3; ++night)
        {
            const Return& back = player.returns[night];
            std::printf(
                "    back after %.0f min of play: %d new businesses and %d milestones within 3 min, income x%.1f\n",
                back.minutes, back.newBusinesses, back.milestones, back.incomeAfter / back.income);
        }
        if (i == 1 && !player.returns.empty())
        {
            const Return& first = player.returns.front();
            Expect(first.newBusinesses >= 1 && first.milestones >= 5 && first.incomeAfter >= 10 * first.income,
                   "the first night brings a business, five milestones and ten times the income");
        }
        const Return* lastNight = nullptr;
        for (const Return& back : player.returns)
            if (back.hours >= 9)
            {
                Expect(!lastNight || back.income >= 2 * lastNight->income,
                       Format("from one night to the next the income doubles, also at minute {0}", int(back.minutes)));
                lastNight = &back;
            }
    }
}

int main(int count, char** arguments)
{
    Log::SetMinimumSeverity(Severity::Warning);
    Content::SetFolder(SOURCE_FOLDER "/content");
    const std::vector<CitySettings> cities = CityTables::Load();
    std::string_view wanted = count > 1 && arguments[1][0] != '-' ? arguments[1] : "";
    const bool tells = count > 1 && std::strcmp(arguments[count - 1], "--log") == 0;
    for (const auto& [who, haste] : {std::pair("usual", 1.0), std::pair("slow", 0.5), std::pair("quick", 2.0)})
        if (wanted.empty() || wanted == who)
            Play(cities, who, haste, tells);
    return missed > 0;
}
