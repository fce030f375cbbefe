/*
 * Keeps the automated player's diary: lines of text as things happen, and figures for each city,
 * fight and debt. Events and the calls around fights and visits change one static set of figures,
 * and Keep writes it as JSON into the save's StringSaveData, from where Begin takes it up again.
 * Listen registers the handlers once, and Begin needs a loaded save. Write and Keep do nothing
 * unless the bot is running, so the handlers may stay registered in an ordinary game.
 */
#include "game/devtools/balance_bot/balance_bot_diary.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/mission_queries.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/things/gear_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_events.h"
#include "game/missions/mission_service.h"
#include "game/narrative/narrative_events.h"
#include "game/narrative/narrative_graph.h"
#include "game/records/global_state.h"
#include "game/shootout/shootout_data.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>

static constexpr const char* keyInSave = "BalanceBotDiary";

DESCRIBE(BalanceBotDiary::Fight)
{
    FIELDS(block, wantedSince, wonAt, firstRatio, team, tries);
}

DESCRIBE(BalanceBotDiary::City)
{
    FIELDS(begin, end, playedBefore, played, people, power, debts, visits, visitsInVain, fights);
}

DESCRIBE(BalanceBotDiary::Fighter)
{
    FIELDS(who, level, gun, perk, gear);
}

DESCRIBE(BalanceBotDiary::Debt)
{
    FIELDS(place, team);
}

DESCRIBE(BalanceBotDiary::Figures)
{
    FIELDS(cities, debts, lastProgress, rewardsOfVisit);
}

static BalanceBotDiary::Figures figures;

static std::int64_t Ticks()
{
    return Service::Get<TimeService>().TimeUTC().ticks;
}

static std::string TextOf(const LocStruct& text)
{
    return LocManager::GetTextViaLocHashID(text);
}

// Lines

std::string BalanceBotDiary::Now()
{
    // Days are counted from one: 14 minutes after tick zero is "Day 1, 00:14", a full day later
    // "Day 2, 00:14".
    const TimeSpan time{Ticks()};
    return Format("Day {0}, {1}:{2}", time.Days() + 1, ToText(time.Hours(), "00"), ToText(time.Minutes(), "00"));
}

void BalanceBotDiary::Write(const std::string& what)
{
    if (!BalanceBot::IsBalanceBotRunning)
        return;
    const std::string line = Now() + "  " + what;
    output ? output(line) : Log::Info("[BalanceBot] " + line);
}

// Replaces whatever figures are in memory, with empty ones if the save has no diary yet. An
// interrupted run thus goes on with its cities and fights, but its time without progress starts at
// zero.
void BalanceBotDiary::Begin()
{
    const auto& texts = SaveGameService::SaveData().StringSaveData;
    const auto kept = texts.find(keyInSave);
    figures = kept == texts.end() ? Figures() : FromJson<Figures>(Json::Parse(kept->second, keyInSave));
    figures.lastProgress = Ticks(); // whoever goes on has time again
}

void BalanceBotDiary::Listen()
{
    EventManager::Listen("OnBuildingPurchased",
                         [](const AnyValue& sender)
                         {
                             if (auto* building = sender.As<CityBuilding_Purchasable>())
                                 Write("buys " + TextOf(building->Metadata().NameLocId));
                         });
    EventManager::Listen<Missions::Events::Claimed>(
        [](const Missions::Events::Claimed& claimed)
        {
            const Mission& mission = *claimed.mission;
            Write(Format("has done '{0}' for {1}", TextOf(mission.Request()), TextOf(mission.Reward.Description())));
            // A claimed reward counts twice: as progress for DaysWithoutProgress and as a success
            // of this visit for EndVisit. Both are set before Keep, so that the save holds them.
            figures.lastProgress = Ticks();
            ++figures.rewardsOfVisit;
            Keep();
        });
    EventManager::Listen<NarrativeEvents::RequestNarrative>([](const NarrativeEvents::RequestNarrative& story)
                                                            { Write("hears " + story.dialogueScene->GraphName()); });
    EventManager::Listen<CapoHireEvent>([] { Write(CapoService::HiredCapos().back()->Name() + " joins"); });
    EventManager::Listen("OnCityPurchased",
                         []
                         {
                             // Brings the figures up to date for the city that CityIndex names at
                             // this moment, before the line about the next one.
                             Keep();
                             const auto& city = Service::Get<CityOverviewService>().NextCityData();
                             Write("moves on to " + TextOf(city.NameLocID));
                         });
}

// Missions

// What a mission waits for that he hasn't got
static std::string WhatHeLacks(const Mission& mission)
{
    const CityBuilding_Block* building = CityOverviewService::CityScene()->GetBuildingByGUID(mission.buildingGuid);
    const auto& city = Service::Get<CityOverviewService>();
    // Has to come first, as the later cases use the building. Without one, or with one he can't
    // interact with, there is neither a rival nor a price to tell of, so the mission's query is
    // shown instead.
    if (!building || !building->IsInteractable())
        return Format(" ({0})", MissionQueries::Of(mission));
    if (building->IsRivalOwned())
        return Format(" (his best four have {0} power, the rivals {1})",
                      ToText(PowerLevelService::GetBestPossiblePowerLevel().powerLevel, "0"),
                      ToText(ShootoutInfo::ForBlock(city.CurrentCitySettings(), CityOverviewService::CityIndex(),
                                                    building->InstanceGUID())
                                 .RivalPowerLevel(),
                             "0"));
    // An owned building waits for its next upgrade, any other that gets here for its unlocking.
    const double price = building->IsOwned() ? city.GetUpgradeCost(building->Metadata(), building->Level())
                                             : city.GetUnlockCost(building->Metadata());
    return Format(" (it costs {0}, he has {1} and earns {2} a minute)", UvUtils::AbbreviatedString(price),
                  UvUtils::AbbreviatedString(CurrencyService::SoftCurrency()),
                  UvUtils::AbbreviatedString(city.CurrencyPerMinute()));
}

std::string BalanceBotDiary::OpenMissions()
{
    return Join(Errands::UnmetMissions(), "; ",
                [](const MissionRef& mission)
                {
                    const Mission::Progress progress = Service::Get<MissionService>().GetProgress(*mission);
                    return Format("'{0}': {1} of {2}{3}", TextOf(mission->Request()), progress.current, progress.max,
                                  WhatHeLacks(*mission));
                });
}

// Figures

BalanceBotDiary::City& BalanceBotDiary::CurrentCity()
{
    const size_t index = size_t(CityOverviewService::CityIndex());
    while (figures.cities.size() <= index)
        figures.cities.push_back({.begin = Ticks(), .playedBefore = SaveGameService::SaveData().TotalPlayTimeTicks});
    return figures.cities[index];
}

// Overwrites the current city's totals with a fresh snapshot; earlier cities keep their last one.
// That makes it harmless to call often, and anything changed since the last call is lost if the
// program ends.
void BalanceBotDiary::Keep()
{
    if (!BalanceBot::IsBalanceBotRunning)
        return;
    City& city = CurrentCity();
    city.end = Ticks();
    // Play time is kept as a difference: 9000 ticks in all, with 6000 before he came, make 3000
    // for this city. The debts below are not: they count from the start of the game.
    city.played = SaveGameService::SaveData().TotalPlayTimeTicks - city.playedBefore;
    city.people = CapoService::NumHiredCapos();
    city.power = PowerLevelService::GetBestPossiblePowerLevel().powerLevel;
    city.debts = SaveGameService::SaveData().DebtCollectorIndex;
    SaveGameService::SaveData().StringSaveData[keyInSave] = Text();
}

std::string BalanceBotDiary::Text()
{
    return ToJson(figures).Dump();
}

void BalanceBotDiary::EndVisit()
{
    City& city = CurrentCity();
    ++city.visits;
    // Reads the rewards and sets them to zero in one step, before Keep, so that the next visit
    // starts from nothing even after an interruption.
    if (std::exchange(figures.rewardsOfVisit, 0) == 0)
    {
        ++city.visitsInVain;
        Write("leaves without a reward: " + OpenMissions());
    }
    Keep();
}

double BalanceBotDiary::DaysWithoutProgress()
{
    return TimeSpan{Ticks() - figures.lastProgress}.TotalDays();
}

// Fights

BalanceBotDiary::Fight& BalanceBotDiary::FightFor(int block)
{
    std::vector<Fight>& fights = CurrentCity().fights;
    if (Fight* known = UvUtils::Find(fights, [&](const Fight& fight) { return fight.block == block; }))
        return *known;
    return fights.emplace_back(Fight{.block = block, .wantedSince = Ticks()});
}

void BalanceBotDiary::WantFight(const CityBuilding_Block& block)
{
    // Called for its side effect: the first wish starts the clock, and repeated ones leave it
    // alone. The entry reaches the save with the next Keep.
    FightFor(block.InstanceGUID());
}

static BalanceBotDiary::Team TeamOf(const BalanceBotDiary::People& people)
{
    BalanceBotDiary::Team team;
    for (const auto& capo : people)
        team.push_back(BalanceBotDiary::Fighter::Of(*capo));
    return team;
}

void BalanceBotDiary::BeginFight(const CityBuilding_Block& block, const People& team, double ratio)
{
    Fight& fight = FightFor(block.InstanceGUID());
    // Ratio and team are those of the first try. If he loses at 0.80 and comes back with 1.10,
    // firstRatio stays 0.80 and tries becomes 2.
    if (++fight.tries == 1)
    {
        fight.firstRatio = ratio;
        fight.team = TeamOf(team);
    }
    Write(Format("fights for {0} with {1} of the rivals' power", TextOf(block.Metadata().NameLocId),
                 ToText(ratio, "0.00")));
    Keep();
}

void BalanceBotDiary::EndFight(const ShootoutResult& result)
{
    Write(result.Result ? "wins" : "loses");
    // A defeat changes no figures here; BeginFight has already counted and saved the try.
    if (!result.Result)
        return;
    figures.lastProgress = Ticks();
    // A settled debt is progress too, but it has no block whose fight could be marked as won.
    if (!result.IsDebtCollection())
        FightFor(result.BuildingGUID).wonAt = Ticks();
    Keep();
}

// Debts

BalanceBotDiary::Fighter BalanceBotDiary::Fighter::Of(const Capo& capo)
{
    Fighter fighter{.who = capo.characterDataId, .level = capo.Level, .perk = capo.EquippedPerks[0]};
    if (capo.EquippedWeapon)
        fighter.gun = *capo.EquippedWeapon;
    if (const auto owned = FindInstance<GearData>(capo.EquippedGearIdentifier))
        fighter.gear = *owned;
    return fighter;
}

std::shared_ptr<Capo> BalanceBotDiary::Fighter::Make() const
{
    auto capo = std::make_shared<Capo>();
    capo->characterDataId = who;
    capo->Level = level;
    capo->EquippedWeapon = gun;
    capo->EquippedPerks[0] = perk;
    if (!gear)
        return capo;
    // A capo names his gear by its id, so the piece itself has to lie in the save. One with the
    // same id is overwritten in place, which changes it for whoever else wears it; otherwise a
    // copy is added. The capo himself is not put into the save.
    if (const auto owned = FindInstance<GearData>(gear->id))
        *owned = *gear;
    else
        SaveGameService::SaveData().gear.push_back(std::make_shared<GearInstance>(*gear));
    capo->EquippedGearIdentifier = gear->id;
    return capo;
}

void BalanceBotDiary::BeginDebt(int place, const People& team, double ratio)
{
    Write(Format("fights for debt {0} with {1} of the rivals' power", place + 1, ToText(ratio, "0.00")));
    // Places in the list rise strictly, so another try at the same debt keeps the first team. The
    // text counts from one: place 0 is "debt 1".
    if (figures.debts.empty() || figures.debts.back().place < place)
        figures.debts.push_back({place, TeamOf(team)});
}

// The end

std::vector<std::string> BalanceBotDiary::Summary()
{
    Keep();
    std::vector<std::string> lines;
    for (const City& city : figures.cities)
    {
        double ratios = 0, longest = 0;
        int tried = 0, tries = 0, won = 0;
        for (const Fight& fight : city.fights)
        {
            ratios += fight.firstRatio;
            tried += fight.tries > 0;
            tries += fight.tries;
            won += fight.IsWon();
            longest = std::max(longest, fight.DaysWaited(city.end));
        }
        // No line has been added for this city yet, so the number of lines is its index.
        const auto& settings = Service::Get<CityOverviewService>().AllCitySettings()[lines.size()];
        std::string line =
            Format("{0}: {1} days, {2} minutes of play, {3} people, power of the best four {4}, {5} debts",
                   TextOf(settings.NameLocID), ToText(TimeSpan{city.end - city.begin}.TotalDays(), "0.0"),
                   ToText(TimeSpan{city.played}.TotalMinutes(), "0"), city.people, ToText(city.power, "0"), city.debts);
        // Fights he wanted but never tried have ratio 0 and are left out of the average: 0.80,
        // 1.20 and one untried give 2.00 / 2 = 1.00. The divisor is at least 1 for a city without
        // tries. For the longest wait, open fights count up to the city's end.
        if (!city.fights.empty())
            line += Format("; {0} of {1} fights won, with {2} of the rivals' power at the first try, {3} tries, the "
                           "longest took {4} days",
                           won, city.fights.size(), ToText(ratios / std::max(1, tried), "0.00"), tries,
                           ToText(longest, "0.0"));
        lines.push_back(std::move(line));
    }
    return lines;
}
