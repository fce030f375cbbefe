/*
 * Turns game events into analytics reports. ListenToGame pairs an event type with a report name,
 * the services that get it and a list of parameters; Report wraps these in a listener and hands it
 * to the EventManager. When an event arrives, the listener reads each parameter from it and passes
 * the collected values to LogEvent. The helpers in between build the values that aren't plain
 * fields, such as the JSON lists of operations. Completed cities also go to attribution by a path
 * of their own, past LogEvent.
 */
#include "engine/core/number_text.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/outside/reports.h"
#include "game/ads/ad_events.h"
#include "game/backend/analytics_listener_service.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"
#include "game/mansion/operation_service.h"
#include "game/missions/mission_events.h"
#include "game/narrative/narrative_events.h"
#include "game/narrative/narrative_screen_handler.h"
#include "game/records/capo_events.h"
#include "game/records/card_events.h"
#include "game/records/game_events.h"
#include "game/records/mansion_records.h"
#include "game/shootout/fight_reports.h"
#include "game/store/store_manager.h"
#include "game/tutorial/ftue_service.h"

// One parameter of a report: its name, and the event's field or whatever else answers to the event.
template <class Event>
struct Parameter
{
    // Takes whatever std::invoke can call with the event: a pointer to a field, a free function or
    // a lambda. The result must convert to Json. The value is captured by copy, because it is
    // called long after the list that held it is gone.
    template <std::invocable<const Event&> Value>
    Parameter(std::string name, Value value)
        : name(std::move(name)), value([value](const Event& event) { return Json(std::invoke(value, event)); })
    {
    }
    std::string name;
    std::function<Json(const Event&)> value;
};

// A vector rather than a map, so the parameters are read in the order in which they are listed.
template <class Event>
using Parameters = std::vector<Parameter<Event>>;

// The name is kept as a bare pointer for as long as the listener lives, so pass a string literal
// or something else that lasts. Calling this twice for one event adds two listeners, and both
// report.
template <class Event>
static void Report(const char* name, AnalyticsServices services, bool withState, const Parameters<Event>& parameters)
{
    // Copies the parameters into the closure. The callers pass temporary lists, and a reference to
    // one would dangle by the time the first event comes.
    auto report = [=](const Event& event)
    {
        // Built anew for each event, because the members are moved into LogEvent. A parameter that
        // throws ends the report before LogEvent, so a half-filled one isn't sent.
        Json::Members values;
        for (const Parameter<Event>& parameter : parameters)
            values.emplace_back(parameter.name, parameter.value(event));
        AnalyticsListenerService::LogEvent(name, withState, services, std::move(values));
    };
    // One that fails stops nobody.
    EventManager::Listen<Event>([report](const Event& event) { RunGuarded("a report", [&] { report(event); }); });
}

// To all services, with the state of the player
template <class Event>
static void Report(const char* name, const Parameters<Event>& parameters)
{
    // The short form for the usual case. Events that need fewer services or no state call the long
    // form themselves.
    Report(name, AnalyticsServices::All, true, parameters);
}

// As above, but the app reports get a line of their own without it
template <class Event>
static void ReportInTwoLines(const char* name, const Parameters<Event>& parameters)
{
    // Taking the App bit out of All keeps the two lines from overlapping: the app reports get just
    // the second one, without state, and the others just the first. Both read the same parameters,
    // which are evaluated once for each line.
    Report(name, AnalyticsServices::All & ~AnalyticsServices::App, true, parameters);
    Report(name, AnalyticsServices::App, false, parameters);
}

// Fights

template <class Event>
static Parameters<Event> FightParameters(Parameters<Event> parameters = {})
{
    // The pointers name ShootoutEvent even when Event is DebtCollectorsEvent, because a pointer to
    // an inherited field has the type of the base that declares it. That lets one lambda serve
    // both kinds of fight.
    auto addSide = [&](const std::string& side, std::string ShootoutEvent::*power,
                       std::array<std::string, 4> ShootoutEvent::*stats)
    {
        parameters.push_back({"shootout" + side + "PowerLevel", power});
        // The index starts at 0 and the names at 1: for "Player", stats[0] becomes
        // shootoutPlayerCapoStats1 and stats[3] becomes shootoutPlayerCapoStats4. The inner lambda
        // copies stats and i, since both are gone when a fight is reported.
        for (size_t i = 0; i < 4; ++i)
            parameters.push_back({"shootout" + side + "CapoStats" + std::to_string(i + 1),
                                  [=](const Event& fight) { return (fight.*stats)[i]; }});
    };
    // These are appended to whatever the caller handed in, so the debt collector's level and boss
    // stay ahead of the shared fight parameters.
    parameters.push_back({"shootoutStatus", &Event::ShootoutStatus});
    parameters.push_back({"shootoutRoom", &Event::ShootoutRoom});
    parameters.push_back({"shootoutPerksBrought", &Event::ShootoutPerksBrought});
    parameters.push_back({"shootoutPerksUsed", &Event::ShootoutPerksUsed});
    // The two calls add five parameters each, a power level and four stats. Both arrays must hold
    // exactly four texts, as the pointer type demands.
    addSide("Player", &Event::ShootoutPlayerPowerLevel, &Event::ShootoutPlayerCapoStats);
    addSide("Enemy", &Event::ShootoutEnemyPowerLevel, &Event::ShootoutEnemyCapoStats);
    return parameters;
}

// Operations: their lists are JSON texts, and empty texts where there is nothing in them.

static std::string ListText(Json::Array list)
{
    return list.empty() ? "" : Json(std::move(list)).Dump();
}

// The kind is a template argument so that each instance is a plain function of the event, which a
// Parameter can take by address without a lambda around it.
template <CardRewardType kind>
static std::string Requirements(const OperationEvent& event)
{
    Json::Array list;
    // An event may mix kinds. With two capos and one weapon required, the Capo instance lists two
    // entries, the Weapon instance one, and the Perk instance returns an empty text.
    for (const OperationRequirement& place : event.Requirements)
        if (place.kind == kind)
        {
            Json::Members members{{"Level", place.Level}, {"Rarity", int(place.Rarity)}};
            // Only capo entries carry "Stat"; weapons and perks have just "Level" and "Rarity".
            // The enums are written as their numbers, so renumbering them changes what the reports
            // mean.
            if (kind == CardRewardType::Capo)
                members.emplace_back("Stat", int(place.capoStats));
            list.emplace_back(std::move(members));
        }
    return ListText(std::move(list));
}

// Left out, the item is a null Json, and "SpecificItem" is still written. Every reward entry thus
// has the same three members, whether or not it names an item.
static Json RewardOf(int quantity, Rarity rarity, Json specificItem = {})
{
    return Json::Members{{"Quantity", quantity}, {"Rarity", int(rarity)}, {"SpecificItem", std::move(specificItem)}};
}

// Both arguments are pointers to members: cards picks the list inside the reward, id picks the
// field that identifies a card in it. The two must belong together, as the id is read from the
// elements of that list.
template <auto cards, auto id>
static std::string CardRewards(const OperationEvent& event)
{
    Json::Array list;
    // A random card is reported with a null item, whatever its id field holds. Two random cards of
    // one rarity therefore differ at most in quantity.
    for (const auto& card : event.Reward.*cards)
        list.push_back(RewardOf(card.quantity, card.rarity, card.isRandom ? Json() : Json(ToText(card.*id))));
    return ListText(std::move(list));
}

static std::string TokenRewards(const OperationEvent& event)
{
    Json::Array list;
    // The pairs hold the rarity first, while RewardOf takes the quantity first, so the order is
    // turned round here. Tokens name no item, which leaves "SpecificItem" null.
    for (const auto& [rarity, quantity] : event.Reward.capoTokens)
        list.push_back(RewardOf(quantity, rarity));
    return ListText(std::move(list));
}

// Missions

static std::string FunnelOf(const MissionEvent& mission)
{
    // Only pools 0 and 1 have names of their own. Any other index, such as 2 or 5, falls to
    // "tasks", so a new pool lands there until it gets a branch.
    return mission.MissionPoolIndex == 0   ? "cityProgression"
           : mission.MissionPoolIndex == 1 ? "lengthyCollection"
                                           : "tasks";
}

// Cities

// Where players come from, and how far they get
static void ReportToAttribution(const CityCompletedEvent& city)
{
    // The index counts from 0 and the name from 1 with two digits: index 0 writes "city01", index
    // 19 writes "city20", and from index 20 on nothing is written.
    static constexpr int cities = 20;
    if (city.CityIndex < cities)
        Reports::Write(ReportServices::Attribution, "city" + ToText(city.CityIndex + 1, "00"));
}

// The events

void AnalyticsListenerService::ListenToGame()
{
    // The start
    auto now = [](const auto&) { return float(Time::SinceStart()); };
    // The time is read when the event arrives, not when the listener is added. The load reports go
    // out without the player's state.
    Report<GameStartupCompleteEvent>("gameLoadComplete", AnalyticsServices::All, false, {{"gameLoadTime", now}});
    // The same event as above gives a second report. It shares its name with the one for
    // GameLoadEvent below, so the finished splash screen appears as one more step among the
    // loading steps, with fixed name and status.
    Report<GameStartupCompleteEvent>("gameLoadEvent", AnalyticsServices::All, false,
                                     {{"gameLoadName", [](const auto&) { return "splash_screen"; }},
                                      {"gameLoadTime", now},
                                      {"gameLoadStatus", [](const auto&) { return "COMPLETED"; }}});
    // Here the step brings its own time, unlike the two reports above, which take the clock's.
    Report<GameLoadEvent>("gameLoadEvent", AnalyticsServices::All, false,
                          {{"gameLoadName", &GameLoadEvent::gameLoadName},
                           {"gameLoadTime", &GameLoadEvent::gameLoadTime},
                           {"gameLoadStatus", &GameLoadEvent::gameLoadStatus}});
    // The load time comes from the event's field too, so it is whatever the sender measured and
    // not the moment of this report.
    Report<FirstInteractionEvent>("firstInteraction", AnalyticsServices::All, false,
                                  {{"gameLoadTime", &FirstInteractionEvent::gameLoadTime}});

    // Money and purchases
    ReportInTwoLines<HardCurrencyEvent>("hcEvent",
                                        {{"hcType", &HardCurrencyEvent::HardCurrencyType},
                                         {"hcMode", &HardCurrencyEvent::HardCurrencyMode},
                                         {"hcAmount", &HardCurrencyEvent::HardCurrencyAmount},
                                         {"hcSourceType", &HardCurrencyEvent::HardCurrencySourceType},
                                         {"hcSourceSpecific", &HardCurrencyEvent::HardCurrencySourceSpecific}});
    // The event type is spelled out in these calls because it can't be deduced from a braced list.
    // The status may be absent: it is then reported as null, and the check keeps an empty one from
    // being dereferenced.
    Report<IAPEvent>("iapEvent", {{"iapProductID", &IAPEvent::IAPProductID},
                                  {"iapProductName", &IAPEvent::IAPProductName},
                                  {"iapProductAmount", &IAPEvent::IAPProductAmount},
                                  {"iapProductPrice", &IAPEvent::IAPProductPrice},
                                  {"iapProductTotalPrice", &IAPEvent::IAPProductTotalPrice},
                                  {"iapProductUnit", &IAPEvent::IAPProductUnit},
                                  {"iapStatus", [](const IAPEvent& purchase)
                                   { return purchase.IAPStatus ? Json(*purchase.IAPStatus) : Json(); }}});

    // Commercials
    auto typeOf = [](const auto& ad) { return ToText(ad.EAdType); };
    // typeOf is a generic lambda, so the same one reads the type from an AdEvent here and from an
    // AdViewEvent below. The type goes out as text.
    Report<AdEvent>("adEvent", {{"adName", &AdEvent::AdName}, {"adType", typeOf}, {"adStatus", &AdEvent::AdStatus}});
    ReportInTwoLines<AdViewEvent>(
        "adView",
        {{"cityIndex", &AdViewEvent::CityIndex}, {"adPlacement", &AdViewEvent::AdPlacement}, {"adType", typeOf}});

    // The city
    Report<BuildingEvent>("buildingEvent", {{"buildingIndex", &BuildingEvent::BuildingIndex},
                                            {"buildingLevel", &BuildingEvent::BuildingLevel},
                                            {"buildingAction", &BuildingEvent::BuildingAction}});
    Report<LevelProgressionEvent>("levelProgressionEvent", {{"levelID", &LevelProgressionEvent::LevelID},
                                                            {"levelName", &LevelProgressionEvent::LevelName},
                                                            {"levelIndex", &LevelProgressionEvent::LevelIndex},
                                                            {"levelStatus", &LevelProgressionEvent::LevelStatus}});
    ReportInTwoLines<LevelCompleteEvent>("levelComplete", {{"cityIndex", &LevelCompleteEvent::CityIndex}});
    // Goes to the EventManager directly, without Report, so neither RunGuarded nor LogEvent stands
    // between the event and the attribution report.
    EventManager::Listen<CityCompletedEvent>(&ReportToAttribution);
    // The progression joins two counts into one text: 3 missions completed out of 12 give "3|12".
    // The legacy ID is the same "N/A" for every mission.
    Report<MissionEvent>(
        "missionEvent",
        {{"missionID", &MissionEvent::MissionID},
         {"missionLegacyID", [](const auto&) { return "N/A"; }},
         {"missionNumber", &MissionEvent::MissionNumber},
         {"missionType", &MissionEvent::MissionType},
         {"missionStatus", &MissionEvent::MissionStatus},
         {"missionRewards", &MissionEvent::MissionRewards},
         {"missionFunnelProgression", [](const MissionEvent& mission)
          { return Format("{0}|{1}", mission.MissionsCompletedForPool, mission.TotalMissionsForPool); }},
         {"missionFunnel", &FunnelOf}});

    // The mansion
    Report<MansionEvent>("mansionEvent", {{"mansionEventType", &MansionEvent::mansionEventType},
                                          {"mansionEventTypeValue", &MansionEvent::mansionEventTypeValue},
                                          {"mansionEventStatus", &MansionEvent::mansionEventStatus},
                                          {"mansionEventRewards", &MansionEvent::mansionEventRewards}});
    // One event fills seven list parameters, three of requirements and four of rewards. Each
    // function walks the event on its own and picks out its part, so a new kind of card needs a
    // line here as well as a matching instance.
    Report<OperationEvent>(
        "operationEvent",
        {{"operationAction", [](const OperationEvent& event) { return ToText(event.ActionType); }},
         {"operationNumber", &OperationEvent::OperationNumber},
         {"operationQuestNumber", &OperationEvent::QuestNumber},
         {"operationRepeatingQuestNumber", &OperationEvent::RepeatingQuestNumber},
         {"operationCapoRequirements", &Requirements<CardRewardType::Capo>},
         {"operationWeaponRequirements", &Requirements<CardRewardType::Weapon>},
         {"operationPerkRequirements", &Requirements<CardRewardType::Perk>},
         {"operationTokenReward", &TokenRewards},
         {"operationCapoCardReward", &CardRewards<&BundleRevealData::capoCards, &CapoCardReward::capoId>},
         {"operationWeaponCardReward", &CardRewards<&BundleRevealData::weaponCards, &WeaponCardReward::weaponId>},
         {"operationPerkCardReward", &CardRewards<&BundleRevealData::perkCards, &PerkCardReward::id>}});

    // Fights
    Report<ShootoutEvent>("shootoutEvent", FightParameters<ShootoutEvent>());
    // The two parameters given here come first in the report, followed by the same fight
    // parameters as in "shootoutEvent".
    Report<DebtCollectorsEvent>(
        "debtCollectorsEvent",
        FightParameters<DebtCollectorsEvent>({{"debtCollectorLevel", &DebtCollectorsEvent::DebtCollectorLevel},
                                              {"debtCollectorBoss", &DebtCollectorsEvent::DebtCollectorBoss}}));

    // Rewards, people and things
    Report<RewardEvent>("rewardEvent", {{"rewardSource", &RewardEvent::RewardSource},
                                        {"rewardReceived", &RewardEvent::RewardRecieved}});
    // This report and the next three go to the Events service alone, with the player's state, and
    // use the long form for that reason.
    Report<CardEvent>("cardEvent", AnalyticsServices::Events, true,
                      {{"cardType", &CardEvent::CardType},
                       {"cardAmount", &CardEvent::CardAmount},
                       {"rarity", &CardEvent::CardRarity},
                       {"itemId", &CardEvent::CardId}});
    Report<RankUpEvent>("rankUpEvent", AnalyticsServices::Events, true,
                        {{"cardType", &RankUpEvent::CardType},
                         {"cardAmount", &RankUpEvent::CardAmount},
                         {"tokenAmount", &RankUpEvent::TokenAmount},
                         {"rarity", &RankUpEvent::CardRarity},
                         {"itemId", &RankUpEvent::CardId},
                         {"itemRank", &RankUpEvent::NewRank}});
    Report<CraftEvent>("craftEvent", AnalyticsServices::Events, true,
                       {{"cardType", &CraftEvent::CardType},
                        {"cardAmount", &CraftEvent::CardAmount},
                        {"rarity", &CraftEvent::CardRarity},
                        {"itemId", &CraftEvent::CardId}});
    // Carries no rarity, unlike the three reports before it. The old and the new level are both
    // sent, so the size of the step can be read from one report.
    Report<ItemUpgradeEvent>("itemUpgradeEvent", AnalyticsServices::Events, true,
                             {{"cardType", &ItemUpgradeEvent::CardType},
                              {"cardAmount", &ItemUpgradeEvent::CardAmount},
                              {"itemId", &ItemUpgradeEvent::CardId},
                              {"previousLevel", &ItemUpgradeEvent::PreviousLevel},
                              {"newLevel", &ItemUpgradeEvent::NewLevel}});

    // Lessons and dialogues
    Report<FTUEEvent>("ftueEvent", {{"ftueID", &FTUEEvent::FTUEID},
                                    {"ftueName", [](const FTUEEvent& step)
                                     { return Format("{0}_{1}", step.FTUEID, step.FTUEIndex); }},
                                    {"ftueIndex", &FTUEEvent::FTUEIndex},
                                    {"ftueStatus", &FTUEEvent::FTUEStatus},
                                    {"ftueGroup", &FTUEEvent::FTUEGroup}});
    Report<NarrativeInteractionEvent>("narrativeInteractionEvent",
                                      {{"narrativeInteraction", &NarrativeInteractionEvent::NarrativeInteraction},
                                       {"narrativeID", &NarrativeInteractionEvent::NarrativeId},
                                       {"narrativeStep", &NarrativeInteractionEvent::NarrativeStep}});
}
