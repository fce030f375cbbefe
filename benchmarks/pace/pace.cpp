// Plays the cities as a person would, with their stories, lessons, missions, cases and fights, and from the fourth on
// with the mansion, its debts and operations:
//     pace [usual|slow] [--log]
// Without a name both play, 20 games each; with --log one game tells what happens in it. It tells of each city how long
// he stays, how large and strong his family is then, and how it compares with the rivals whenever he tries a fight for
// the first time. It ends with 1 where the average misses a goal, which stand on the pages of the cities.
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/city/city_economy.h"
#include "game/city/city_overview_service.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/operation_service.h"
#include "game/missions/mission_tables.h"
#include "game/narrative/narrative_graph.h"
#include "game/narrative/narrative_nodes.h"
#include "game/narrative/narrative_service.h"
#include "game/program/program.h"
#include "game/records/global_state.h"
#include "game/shootout/shootout_data.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/state/row_reader.h"
#include "game/state/save_game_service.h"
#include "game/tutorial/ftue_data.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <deque>
#include <filesystem>
#include <numeric>
#include <set>
#include <span>
#include <unistd.h>

// How often somebody wins who fires perks and ducks, by his power against the rivals' (see win_table).
static constexpr std::pair<double, double> wins[] = {{0, 0},       {0.8, 0.15}, {0.9, 0.45}, {1, 0.75},
                                                     {1.15, 0.95}, {1.3, 0.99}, {99, 1}};

static double ChanceToWin(double ratio)
{
    size_t i = 1;
    while (ratio > wins[i].first)
        ++i;
    const auto [from, low] = wins[i - 1];
    const auto [to, high] = wins[i];
    return std::lerp(low, high, (ratio - from) / (to - from));
}

struct Business
{
    BuildingMetadata row;
    int level = 1;
    double timer = 0, stored = 0;
    bool isAutomated = false;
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

// How a city went.
struct CityReport
{
    bool isDone = false;
    double minutes = 0; // of play
    double days = 0;
    double longestWait = 0; // for something to claim, in minutes
    double thirdClaim = 0;  // the minute
    double people = 0;
    double power = 0; // of his best four at the end
    // Of his power to the rivals', whenever he tries a fight for the first time
    double lowestRatio = 99, highestRatio = 0;
};

// His businesses are figures of this program, so that days pass in no time; his family is the game's own.
class Player
{
public:
    Player(double haste, bool tells) : haste(haste), tells(tells)
    {
        static const auto operations = Save().mansionOperationProgress; // as a login prepares them
        SaveGameService::ReplaceSaveData({});
        Save().mansionOperationProgress = operations;
        Inventory().AddCards<CharacterData>("CapoData_001", 20);
        NextVisit();
    }

    CityReport Finish(int index)
    {
        cityIndex = index;
        city = &Service::Get<CityOverviewService>().AllCitySettings()[size_t(index)];
        Save().CityData.CityIndex = index;
        missions = MissionTables::Read(index, *city);
        cards.assign(size_t(missions.maxConcurrent), {});
        businesses = city->Buildings;
        std::erase_if(businesses, [](const BuildingMetadata& row) { return row.PayoutInterval <= 0; }); // the gunsmith
        cash = city->StartingCash;
        owned.clear();
        entered = lastClaim = played;
        enteredClock = clock;
        nextTry = waitsSince = 0;
        complete = 0;
        report = {};
        Tell("enters " + city->Id);
        story = NarrativeChapter::Read(city->NarrativeAddress);
        HearStory("arriving");
        Refill();
        while (!IsDone() && played < entered + 600 * 60)
            Step();
        for (const char* moment : {"leaving", "onTheMap", "theEnd"})
            HearStory(moment);
        report.isDone = IsDone();
        report.minutes = MinutesHere();
        report.days = (clock - enteredClock) / 86400;
        Service::Get<RewardService>().Pay(city->Reward, {.name = "NewCity"});
        OpenCases();
        report.people = CapoService::NumHiredCapos();
        report.power = Power(4);
        return report;
    }

private:
    using CapoRef = std::shared_ptr<Capo>;

    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static InventoryService& Inventory() { return Service::Get<InventoryService>(); }
    bool IsDone() const { return complete >= missions.required; }
    double MinutesHere() const { return (played - entered) / 60; }
    double Income() const // a second
    {
        double income = 0;
        for (const Business& business : owned)
            income += business.Rate(business.level);
        return income;
    }

    void Tell(const std::string& what) const
    {
        if (tells)
            std::printf("  day %4.1f %6.1f min  %-52s cash %7s %7s/min  people %d, power %.0f\n", clock / 86400,
                        MinutesHere(), what.c_str(), UvUtils::AbbreviatedString(cash).c_str(),
                        UvUtils::AbbreviatedString(Income() * 60).c_str(), CapoService::NumHiredCapos(), Power(4));
    }

    void SpendTime(double seconds, bool plays = true)
    {
        clock += seconds;
        for (Business& business : owned)
            business.PassTime(seconds);
        if (plays)
            played += seconds;
    }

    void Earn(double amount)
    {
        cash += amount;
        Count(Mission::Deed::CurrencyAdded, amount);
    }

    // Lessons

    bool IsSo(const FTUE_Trigger& need) const
    {
        switch (need.type.value())
        {
        case FTUE_Trigger_Type::Mission:
        case FTUE_Trigger_Type::MissionMet:
            return claimed.contains(need.missionGuid);
        case FTUE_Trigger_Type::CityIndex:
            return cityIndex >= need.minimumCityIndex;
        case FTUE_Trigger_Type::FtueComplete:
            return lessonsHeard.contains(need.ftue);
        default:
            return true;
        }
    }

    void Read(const std::string& text)
    {
        const double wordsPerSecond = haste < 1 ? 2.3 : 3.3;
        SpendTime(double(1 + std::ranges::count(text, ' ')) / wordsPerSecond);
    }

    // He reads what Tino says as soon as it may come up.
    void HearLessons()
    {
        static const std::vector<FTUE_Data> lessons = FTUE_Data::ReadAll();
        for (const FTUE_Data& lesson : lessons)
        {
            if (lessonsHeard.contains(lesson.name) ||
                !std::ranges::all_of(lesson.StartRequirements, [this](const auto& need) { return IsSo(need); }))
                continue;
            lessonsHeard.insert(lesson.name);
            for (const FTUE_Step_Base& step : lesson.Steps)
                if (!step.line.empty())
                    Read(LocManager::GetTextViaLocHashID(LocID(step.line)));
        }
    }

    // Each moment of the city's story once.
    void HearStory(std::string_view moment)
    {
        auto* told =
            UvUtils::Find(story.narrativeTriggers, [&](const auto& trigger) { return trigger.name == moment; });
        const Ref<NarrativeGraph> graph = told ? std::exchange(told->graph, nullptr) : nullptr;
        for (Ref<NarrativeNodeBase> node = graph ? graph->StartingNode() : nullptr; node;
             node = node->toNextNode.empty() ? nullptr : node->toNextNode.front())
            if (const auto line = node.As<DialogueNode>())
                Read(line->dialogueLocHandler.GetStringToDisplay());
    }

    // Missions

    struct Card
    {
        MissionRef mission;
        Mission::Saved saved;
    };

    void Count(Mission::Deed deed, double amount = 1)
    {
        for (Card& card : cards)
            if (card.mission)
                card.mission->Count(card.saved, deed, amount);
    }

    void Refill()
    {
        std::optional<double>& highest = Save().CityData.CurrencyPerMinute_Highest;
        highest = std::max({1.0, highest.value_or(0), Income() * 60});
        CityIncome::CurrencyPerMinute_NonZero = *highest;
        for (size_t pool = 0; pool < cards.size(); ++pool)
        {
            auto next =
                std::ranges::find(missions.missions, int(pool), [](const auto& mission) { return mission->Pool; });
            if (cards[pool].mission || next == missions.missions.end())
                continue;
            cards[pool] = {*next, nullptr};
            cards[pool].mission->Begin(cards[pool].saved);
            missions.missions.erase(next);
        }
    }

    bool Claim()
    {
        for (Card& card : cards)
        {
            if (!card.mission || !IsMet(card))
                continue;
            const MissionRef mission = std::exchange(card, {}).mission;
            ++complete;
            claimed.insert(mission->Id);
            report.longestWait = std::max(report.longestWait, (played - lastClaim) / 60);
            lastClaim = played;
            if (complete == 3)
                report.thirdClaim = MinutesHere();
            mission->Reward.Grant();
            Tell(Format("claims {0} {1}: {2}", mission->ConditionType, mission->ConditionParams, mission->Reward.item));
            SpendTime(4 / haste);
            Refill();
            UseRewards();
            return true;
        }
        return false;
    }

    // The gunsmith's work and cases of equipment can be had for little at any time.
    static bool IsMet(Card& card)
    {
        const MissionCondition type = card.mission->ConditionType;
        return type == MissionCondition::Total_X_Level_Y_Weapon || type == MissionCondition::Own_X_Items ||
               card.mission->GetProgress(card.saved).IsMet();
    }

    // Family

    void UseRewards()
    {
        OpenCases();
        GiveGuns();
        Train();
        PlaceCapos();
    }

    // From the second city on he buys Gold cases for his gold.
    void OpenCases()
    {
        while (!Save().briefcases.empty() || (cityIndex > 0 && Buy(EBriefcaseTypes::Gold)))
        {
            if (!Save().briefcases.empty())
                Service::Get<RewardService>().OpenBriefcase(Save().briefcases.front());
            Count(Mission::Deed::BriefcaseOpened);
            SpendTime(8 / haste);
        }
    }

    static bool Buy(EBriefcaseTypes type) // one, or three things; false when he can't pay
    {
        const BriefcasePurchaseData& pack = BriefcaseService::TryGetBriefcase(type)->SmallBundlePurchaseData;
        return !Service::Get<BriefcaseService>().PurchaseBriefcase(type, pack).empty();
    }

    static double Power(int people) // of his strongest
    {
        std::vector<double> powers;
        for (const CapoRef& capo : CapoService::HiredCapos())
            powers.push_back(PowerLevelService::GetCapoPowerLevel(*capo));
        std::ranges::sort(powers, std::greater());
        powers.resize(std::min(powers.size(), size_t(people)));
        return std::accumulate(powers.begin(), powers.end(), 0.0);
    }

    static std::vector<CapoRef> WhoHitsHardestFirst()
    {
        std::vector<std::pair<float, CapoRef>> people;
        for (const CapoRef& capo : CapoService::HiredCapos())
            people.emplace_back(capo->Attack(), capo);
        std::ranges::stable_sort(people, std::greater(), &std::pair<float, CapoRef>::first);
        std::vector<CapoRef> sorted;
        for (const auto& [attack, capo] : people)
            sorted.push_back(capo);
        return sorted;
    }

    // The best gun for whoever hits hardest, and so on.
    static void GiveGuns()
    {
        const std::vector<CapoRef> people = WhoHitsHardestFirst();
        std::vector<WeaponService::ItemRef> guns;
        for (const auto& gun : Save().weapons)
            if (auto weapon = WeaponService::TryGet(gun->name))
                guns.push_back(weapon);
        std::ranges::sort(guns, std::greater(), [](const auto& gun) { return gun->PowerAtLevel(gun->Level()); });
        for (size_t i = 0; i < std::min(people.size(), guns.size()); ++i)
            people[i]->EquipWeapon(guns[i].get(), guns[i]->Level(), false);
    }

    // The gunsmith takes some minutes of cash for a level. Then cards make them better, and what the armoury made.
    void ImproveGuns()
    {
        for (const auto& gun : Save().weapons)
            if (const auto weapon = WeaponService::TryGet(gun->name))
            {
                while (Belongings::LevelOf(*weapon) < 2 * (cityIndex + 1) && Belongings::CardsForNextLevel(*weapon) > 0)
                    Inventory().LevelUp<WeaponData>(weapon->Name);
                Belongings::UpgradeWithCards(*weapon, &Inventory());
            }
        do
            GiveGuns();
        while (ImproveGunOfBestFour());
    }

    static bool ImproveGunOfBestFour()
    {
        ThingRef lowest;
        const std::vector<CapoRef> people = WhoHitsHardestFirst();
        for (size_t i = 0; i < std::min<size_t>(people.size(), 4); ++i)
            if (const ThingRef gun = Belongings::CarriedBy(*people[i], CardRewardType::Weapon);
                !lowest || Belongings::LevelOf(*gun) < Belongings::LevelOf(*lowest))
                lowest = gun;
        return Belongings::BuyLevel(*lowest, CurrencyTypes::Weapon, Belongings::CardsForNextLevel(*lowest));
    }

    // Everybody takes each star as soon as he can.
    void Train()
    {
        for (const CapoRef& capo : CapoService::HiredCapos())
            while (capo->CanRankUp())
                capo->UpgradeStars();
        while (const CapoRef next = Openings::IsOpen(Feature::Mansion) ? NextOfTheBest() : NextOfAll())
            next->LevelUp();
    }

    // The card of the family asks for a higher level.
    bool IsBelowGoal(const CapoRef& capo) const
    {
        const MissionRef& asked = cards[1].mission;
        return asked && asked->ConditionType == MissionCondition::Total_X_Level_Y_Capo && capo->Level < asked->level;
    }

    // Whoever lacks least to what is asked, else everybody alike.
    CapoRef NextOfAll() const
    {
        std::vector<CapoRef> people = CapoService::HiredCapos();
        std::erase_if(people, [](const CapoRef& capo) { return !capo->CanLevelUp(); });
        auto next = std::ranges::min_element(
            people, {}, [&](const CapoRef& capo) { return IsBelowGoal(capo) ? -capo->Level : capo->Level; });
        return next == people.end() ? nullptr : *next;
    }

    // As many of his best as are asked for. Otherwise the best four gain two levels, then whoever is lowest gains one.
    // He saves for whoever is next.
    CapoRef NextOfTheBest()
    {
        std::vector<CapoRef> people = WhoHitsHardestFirst();
        const CapoSettings& settings = Service::Get<CapoService>().Settings();
        std::erase_if(people,
                      [&](const CapoRef& capo) { return capo->Level >= settings.GetMaxLevel(capo->rankIndex); });
        auto best = [&](double count) { return std::span(people).first(std::min(people.size(), size_t(count))); };
        std::span<CapoRef> wanted = best(cards[1].mission ? cards[1].mission->count : 0);
        if (std::ranges::none_of(wanted, [&](const CapoRef& capo) { return IsBelowGoal(capo); }))
            wanted = best(++levelsGiven % 3 ? 4 : 99);
        auto next = std::ranges::min_element(wanted, {}, [](const CapoRef& capo) { return capo->Level; });
        return next != wanted.end() && (*next)->CanLevelUp() ? *next : nullptr;
    }

    // The best-paying businesses first, each with no more than it needs.
    void PlaceCapos()
    {
        std::vector<CapoRef> free = CapoService::HiredCapos();
        for (const CapoRef& capo : free)
            capo->ClearJobType();
        std::ranges::stable_sort(free, {}, [](const CapoRef& capo) { return capo->Level; });
        std::vector<Business*> order;
        for (Business& business : owned)
            order.push_back(&business);
        std::ranges::stable_sort(order, std::greater(),
                                 [](const Business* b) { return CityEconomy::PayoutPerMinute(b->row, b->level); });
        for (Business* business : order)
        {
            std::vector<CapoRef> team;
            int levels = 0;
            business->multiplier = 1;
            for (auto capo = free.rbegin();
                 capo != free.rend() && team.size() < 4 && levels < business->row.AutomationLevelRequirement; ++capo)
                if ((*capo)->UnitClass() == business->row.TargetStats)
                {
                    team.push_back(*capo);
                    levels += (*capo)->Level;
                    business->multiplier += (*capo)->IncomeMultiplier();
                }
            business->isAutomated = levels >= business->row.AutomationLevelRequirement;
            if (!business->isAutomated)
                business->multiplier = 1;
            for (const CapoRef& capo : team)
                if (business->isAutomated)
                {
                    capo->AssignPatrolBuilding(business->row.Guid);
                    std::erase(free, capo);
                }
        }
    }

    // What a person does next: claim, fight, buy, upgrade, or collect.
    void Step()
    {
        HearLessons();
        if (Claim())
            return;
        if (played >= leaves)
            return GoAway();
        const BuildingMetadata* next = owned.size() < businesses.size() ? &businesses[owned.size()] : nullptr;
        const bool isRivals = next && next->HasShootout();
        if (isRivals && Fight(*next))
            return;
        if (next && !isRivals && cash >= next->PurchaseCost)
        {
            cash -= next->PurchaseCost;
            SpendTime(3 / haste);
            return Open(*next, "buys ");
        }
        if (UpgradeBest(next && !isRivals ? next : nullptr))
            return;
        auto full = std::ranges::max_element(owned, {}, &Business::stored);
        if (full == owned.end() || full->stored == 0)
            return SpendTime(0.5);
        Earn(std::exchange(full->stored, 0));
        SpendTime(0.8 / haste);
    }

    // He tries when he is about as strong as they are, or after five minutes in any case.
    bool Fight(const BuildingMetadata& block)
    {
        if (played < nextTry)
            return false;
        if (waitsSince == 0)
        {
            waitsSince = played;
            hasTried = false;
            rivals = ShootoutInfo::ForBlock(*city, cityIndex, block.Guid).RivalPowerLevel();
        }
        const double ratio = Power(block.TotalAssignableShootoutCapos) / rivals;
        nextTry = played + 10;
        if (ratio < (played < waitsSince + 300 ? 0.95 : 0.8))
            return false;
        const auto won = std::ranges::count_if(owned, [](const Business& other) { return other.row.HasShootout(); });
        HearStory(won == 1 ? "secondFight" : &block == &businesses.back() ? "lastFight" : "");
        SpendTime(75);
        // The very first one is lost by nobody, and says nothing about the others.
        const bool isFirst =
            cityIndex == 0 && std::ranges::none_of(owned, [](const Business& b) { return b.row.HasShootout(); });
        if (!isFirst && !std::exchange(hasTried, true))
        {
            report.lowestRatio = std::min(report.lowestRatio, ratio);
            report.highestRatio = std::max(report.highestRatio, ratio);
        }
        if (!isFirst && SharedRandom().Float(0, 1) > ChanceToWin(ratio))
        {
            nextTry = played + 150;
            Tell(Format("loses at {0}", ratio));
            return true;
        }
        waitsSince = nextTry = 0;
        Count(Mission::Deed::ShootoutWon);
        Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Capo, block.ShootoutRoseReward);
        Open(block, Format("wins at {0} ", ratio));
        Train();
        PlaceCapos();
        return true;
    }

    // As the panel's max mode buys: up to the next milestone, as far as the cash goes. Unless the next business is
    // near. What the card of the city asks for comes first.
    bool UpgradeBest(const BuildingMetadata* saving)
    {
        Business* best = nullptr;
        CityEconomy::Upgrade bestUpgrade;
        double bestSeconds = 0;
        for (Business& business : owned)
        {
            const int wanted = CityEconomy::NextMilestone(business.row, business.level) - business.level;
            auto upgrade = CityEconomy::Affordable(business.row, business.level, wanted,
                                                   [this](double cost) { return cost <= cash; });
            if (upgrade.Levels == 0)
                continue;
            const int level = business.level + upgrade.Levels;
            double secondsToEarnBack = upgrade.Cost / (business.Rate(level) - business.Rate(business.level));
            if (cards[0].mission && cards[0].mission->buildingGuid == business.row.Guid)
                secondsToEarnBack /= 5;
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
        Save().CityData.CurrentCity().BuildingData[best->row.Guid].Level = best->level;
        SpendTime(2 / haste);
        return true;
    }

    void Open(const BuildingMetadata& row, const std::string& how)
    {
        owned.push_back({row});
        Save().CityData.CurrentCity().BuildingData[row.Guid] = BuildingData(row.Guid, 1, BuildingStates::Owned);
        Tell(Format("{0}{1} {2}", how, row.Index + 1, row.Type));
        HearStory("firstBusiness");
        PlaceCapos();
    }

    // From the second city on he is paid for the time away, and finds a case and some roses each night from
    // everything else that there is to do.
    void GoAway()
    {
        const double income = Income();
        SpendTime(hoursAway * 3600, false);
        if (cityIndex > 0)
            Earn(income * 60 * std::min(hoursAway * 60, 15.0 * CapoService::NumHiredCapos()));
        if (cityIndex > 0 && hoursAway >= 9)
        {
            Inventory().AddBriefcase({RewardBundles::MakeBriefcase(EBriefcaseType::Silver)});
            Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Capo, 30);
            UseRewards();
        }
        if (Openings::IsOpen(Feature::Mansion))
            VisitMansion();
        Tell(Format("comes back after {0} h", hoursAway));
        NextVisit();
    }

    // He settles a debt, every third time none, and takes what his rooms have made. Of the silver he buys three things,
    // of another kind each time, and furniture for the rest: it is there by the next visit.
    void VisitMansion()
    {
        if (visits % 3 != 0)
            SettleDebt();
        auto& currencies = Service::Get<CurrencyService>();
        auto& mansion = Service::Get<MansionService>();
        for (const MansionRoomSettings& room : mansion.Settings().roomSettings)
        {
            mansion.UnlockRoom(room);
            const double minutes = std::min(hoursAway * 60, mansion.GetMaxGenerationTimeMins(room));
            if (const double made = mansion.GetCurrencyPerMinuteForRoom(room) * minutes; made > 0)
                currencies.AddCurrencyQuick(room.currencyType, made);
        }
        std::vector<EBriefcaseTypes> cases(BriefcaseService::EquipmentCases.begin(),
                                           BriefcaseService::EquipmentCases.end());
        std::erase_if(cases, [&](EBriefcaseTypes type) { return BriefcaseService::CityIndexUnlock(type) > cityIndex; });
        Buy(cases[size_t(visits) % cases.size()]);
        for (const MansionRoomSettings& room : mansion.Settings().roomSettings)
            if (mansion.CanUpgrade(room) &&
                currencies.RemoveCurrency(CurrencyTypes::Mansion, mansion.GetUpgradeCost(room)))
                mansion.CompleteUpgrade(room);
        PlayOperations();
        ImproveGuns();
        UseRewards();
    }

    void SettleDebt()
    {
        const int debt = Save().DebtCollectorIndex++;
        SpendTime(75);
        Count(Mission::Deed::ShootoutWon);
        Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Capo, RewardService::GetRosesForDebt(debt));
        const DebtCollectionType type = IDebtLadder::Active->GetShootout(debt).DebtCollectionType;
        if (type == DebtCollectionType::Thug || type == DebtCollectionType::Hard_Thug)
            Inventory().AddBriefcase({RewardBundles::MakeBriefcase(
                type == DebtCollectionType::Thug ? EBriefcaseType::Gold : EBriefcaseType::Diamond)});
    }

    // Whoever went out at the last visit is back.
    static void PlayOperations()
    {
        auto& operations = Service::Get<OperationService>();
        for (int i = 0; i < int(operations.Operations().size()); ++i)
        {
            operations.Claim(i);
            if (operations.GetState(i) != OperationState::Unlocked)
                continue;
            const OperationService::Staff staff = operations.FindStaff(i);
            if (staff.empty())
                continue;
            operations.Launch(i, staff);
            Save().mansionOperationProgress[size_t(i)].activeQuest()->questEndTime_Ticks = 1; // long ago
        }
    }

    // A long first evening, then days of three short visits.
    void NextVisit()
    {
        static constexpr std::pair<double, double> day[] = {{9, 5}, {9, 6}, {9, 12.5}}; // minutes, hours away
        const auto [minutes, hours] = visits == 0 ? std::pair(55.0, 9.0) : day[(visits - 1) % 3];
        ++visits;
        leaves = played + minutes * 60;
        hoursAway = hours;
    }

    double haste; // 0.5: needs twice as long for everything
    bool tells;
    int cityIndex = 0;
    const CitySettings* city = nullptr;
    CityMissions missions; // those that are still to come
    std::vector<Card> cards;
    int complete = 0;
    std::set<std::string> claimed;      // missions of all cities
    std::set<std::string> lessonsHeard; // by their files
    NarrativeChapter story;             // what is still to be told of the city's
    std::vector<BuildingMetadata> businesses;
    std::deque<Business> owned;
    int visits = 0;
    int levelsGiven = 0; // without being asked
    double cash = 0, clock = 0, played = 0, entered = 0, enteredClock = 0, leaves = 0,
           hoursAway = 0; // times in seconds
    double lastClaim = 0, nextTry = 0, waitsSince = 0, rivals = 1;
    bool hasTried = false; // the fight that he waits for
    CityReport report;
};

// What a city's page says of its pace.
struct Goal
{
    std::string unit; // of his stay: "minutes" of play, or "days"
    double shortest, longest;
    double people;
    double weakest, strongest; // he is, against the rivals
};

static std::vector<Goal> ReadGoals()
{
    const CSVData table = *CSVLoader::TryGetCSV("City_Plan");
    std::vector<Goal> goals;
    std::string problems;
    for (int i = 0; i < table.RowCount(); ++i)
    {
        RowReader row(table, i, problems);
        goals.push_back({row.Text("unit"), row.Number("shortest"), row.Number("longest"), row.Number("people"),
                         row.Number("weakest"), row.Number("strongest")});
    }
    return goals;
}

static int missed = 0;

static void Expect(bool holds, const std::string& goal)
{
    if (holds)
        return;
    std::printf("    MISSED: %s\n", goal.c_str());
    ++missed;
}

static void Play(std::string_view who, double haste, int games, bool tells)
{
    std::printf("%s player\n", std::string(who).c_str());
    const std::vector<Goal> goals = ReadGoals();
    const size_t cities = haste < 1 ? 1 : goals.size();
    std::vector<std::vector<CityReport>> reports(cities);
    for (int game = 0; game < games; ++game)
    {
        Player player(haste, tells);
        for (size_t i = 0; i < cities; ++i)
            reports[i].push_back(player.Finish(int(i)));
    }
    std::printf("city     days  minutes   people   power   of the rivals'  longest wait  third reward\n");
    double allDays = 0;
    for (size_t i = 0; i < cities; ++i)
    {
        auto mean = [&](double CityReport::*figure)
        {
            double sum = 0;
            for (const CityReport& report : reports[i])
                sum += report.*figure;
            return sum / games;
        };
        const double minutes = mean(&CityReport::minutes), days = mean(&CityReport::days),
                     people = mean(&CityReport::people);
        const double lowest = mean(&CityReport::lowestRatio), highest = mean(&CityReport::highestRatio);
        std::printf("%4zu %8.1f %8.0f %8.1f %7.0f    %.2f to %.2f %13.1f %13.1f\n", i + 1, days, minutes, people,
                    mean(&CityReport::power), lowest, highest, mean(&CityReport::longestWait),
                    mean(&CityReport::thirdClaim));
        allDays += days;
        Expect(std::ranges::all_of(reports[i], &CityReport::isDone), "every city can be completed");
        if (haste < 1)
        {
            Expect(minutes <= 50, "a slow player stays in the first city for 50 minutes at most");
            continue;
        }
        const Goal& goal = goals[i];
        const double stay = goal.unit == "minutes" ? minutes : days;
        Expect(stay >= goal.shortest && stay <= goal.longest,
               Format("he stays {0} to {1} {2}", goal.shortest, goal.longest, goal.unit));
        Expect(std::abs(people - goal.people) <= 1, Format("the family has {0} people then", goal.people));
        Expect(lowest >= goal.weakest && highest <= goal.strongest,
               Format("he is {0} to {1} times as strong as the rivals", goal.weakest, goal.strongest));
        if (i == 0)
            Expect(mean(&CityReport::longestWait) <= 3, "he waits 3 minutes at most for a reward");
    }
    std::printf(" all %8.1f\n", allDays);
}

int main(int count, char** arguments)
{
    const std::string_view wanted = count > 1 && arguments[1][0] != '-' ? arguments[1] : "";
    const bool tells = count > 1 && std::strcmp(arguments[count - 1], "--log") == 0;
    BalanceBot::IsBalanceBotRunning = true; // nothing is saved, and nothing pops up
    const auto folder = std::filesystem::temp_directory_path() / ("pace-" + std::to_string(getpid()));
    auto program = std::make_unique<Program>(ProgramOptions{
        .headless = true, .dataFolder = folder, .outsideFolder = folder / "Outside", .log = Severity::Error});
    while (!GameFSM::Exists() || GameFSM::FSM().CurrentStatePath() != "CityOverview.Overview")
        program->Step(1.0 / 30);
    for (const auto& [who, haste] : {std::pair("usual", 1.0), std::pair("slow", 0.5)})
        if (wanted.empty() || wanted == who)
        {
            SharedRandom().Seed(1); // the same games each time
            Play(who, haste, tells ? 1 : 20, tells);
        }
    program.reset();
    std::filesystem::remove_all(folder);
    return missed > 0;
}
