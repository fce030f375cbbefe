/*
 * Turns the progress of a fight into events for the reports. Report describes both sides from
 * their Capo records, while OnStatus reads the fighters on the active stage. Both end in Send,
 * which adds power levels and the perks brought, and picks the event type by whether the fight is
 * about a debt. Perks that the player's team fires gather in perksUsed until FightOverEvent
 * empties it.
 */
#include "game/shootout/fight_reports.h"

#include "engine/core/json.h"
#include "engine/core/value_types.h"
#include "game/family/people/power_level_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/state/save_game_service.h"

DESCRIBE(FightReports)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Shootout");
}

// People

static Json Thing(const Json& type, int level, const Json& rarity)
{
    return Json::Members{{"type", type}, {"level", level}, {"rarity", rarity}};
}

// Whoever was made for a fight counts it from 0.
static int LevelOfPerk(const Capo& capo, const Capo::EquippedPerkData& perk)
{
    // Level 0 of somebody without an InstanceGUID is written as 1, just like level 1 of somebody
    // who has one.
    return capo.InstanceGUID ? perk.level : perk.level + 1;
}

// Without a capo the text keeps its keys, with zeros, empty names and Common, so a reader finds
// the same shape for an empty place. Only gear and gift are left out when there are none. Health
// is passed in because a fighter on the stage has his own, apart from the Capo record.
std::string FightReports::GetCapoAnalyticStats(Capo* capo, double currentHealth)
{
    const bool hasWeapon = capo && capo->EquippedWeapon;
    const auto weapon = WeaponService::TryGet(hasWeapon ? capo->EquippedWeapon->name : "");
    // Only the first perk slot is described. The conditional makes a temporary optional, which
    // lives as long as this reference.
    const auto& perk = capo ? capo->EquippedPerks[0] : std::nullopt;
    const auto perkData = perk ? PerkService::TryGet(perk->perk) : nullptr;
    Json::Members stats = {
        {"level", capo ? capo->Level : 0},
        {"rarity", ToText(capo ? capo->CardRarity() : Rarity::Common)},
        {"startingHp", capo ? capo->GetMaxHealth() : 0},
        {"currentHp", currentHealth},
        {"weapon", Thing(hasWeapon ? capo->EquippedWeapon->name : "", hasWeapon ? capo->EquippedWeapon->level : 0,
                         ToText(hasWeapon && weapon ? weapon->rarity : Rarity::Common))},
        {"perk", Thing(perk ? ToText(perk->perk) : "", perk ? LevelOfPerk(*capo, *perk) : 0,
                       ToText(perkData ? perkData->rarity : Rarity::Common))}};
    // Gear and gift write their rarity as a number, weapon and perk as text.
    if (auto gear = capo ? capo->TryGetGearData() : nullptr)
        stats.emplace_back("gear", Thing(gear->Id, gear->Level(), int(gear->rarity)));
    if (auto gift = capo ? capo->TryGetGiftData() : nullptr)
        stats.emplace_back("gift", Thing(gift->Id, gift->Level(), int(gift->rarity)));
    return Json(stats).Dump();
}

using People = std::vector<std::shared_ptr<Capo>>;

static std::array<std::string, 4> StatsOf(const People& people)
{
    std::array<std::string, 4> stats;
    // Fills all four places whatever the size of the team: with two people, places 2 and 3 hold
    // the text for nobody, and a fifth person would be left out.
    for (size_t i = 0; i < stats.size(); ++i)
    {
        Capo* capo = i < people.size() ? people[i].get() : nullptr;
        stats[i] = FightReports::GetCapoAnalyticStats(capo, capo ? capo->GetCurrentHealth() : 0);
    }
    return stats;
}

static std::array<std::string, 4> StatsOf(ShootoutTeam team)
{
    std::array<std::string, 4> stats;
    // The order is that in which the service lists the team, and health is what the fighter has on
    // the stage at this moment.
    const std::vector<Actor_Shootout*> fighters = Service::Get<ShootoutService>().GetAllActorsOnTeam(team);
    for (size_t i = 0; i < stats.size(); ++i)
        stats[i] = i < fighters.size() ? FightReports::GetCapoAnalyticStats(&fighters[i]->CapoData(),
                                                                            fighters[i]->Health().CurrentHealth())
                                       : FightReports::GetCapoAnalyticStats(nullptr, 0);
    return stats;
}

// Sending

static std::string PerksOf(const People& people)
{
    // Empty slots leave no gap, so a place in the text doesn't tell whose perk it is: one capo
    // with a perk and an empty slot and another with one perk give two names and one comma.
    std::vector<std::string> perks;
    for (const std::shared_ptr<Capo>& capo : people)
        for (const std::optional<Capo::EquippedPerkData>& perk : capo->EquippedPerks)
            if (perk)
                perks.push_back(ToText(perk->perk));
    return Join(perks, ",", std::identity());
}

// The event is a copy, in which the callers have set only what differs between them; what both
// kinds of report share is filled in here.
static void Send(const ShootoutInfo& fight, ShootoutEvent event)
{
    event.ShootoutPlayerPowerLevel = ToText(PowerLevelService::GetTeamPowerLevel(fight.PlayerCapos));
    event.ShootoutEnemyPowerLevel = ToText(fight.RivalPowerLevel());
    event.ShootoutPerksBrought = PerksOf(fight.PlayerCapos);
    if (!fight.IsDebtCollection())
        return EventManager::FireGuarded(event, std::string("FightReports"));
    const bool isBoss = fight.DebtCollectionType == DebtCollectionType::Thug ||
                        fight.DebtCollectionType == DebtCollectionType::Hard_Thug;
    // The ladder counts from 0 and the report from 1, so ladderIndex 0 is level 1.
    EventManager::FireGuarded(DebtCollectorsEvent{event, fight.ladderIndex + 1, isBoss}, std::string("FightReports"));
}

void FightReports::InitEssentials()
{
    EventManager::Listen<ShootoutStatusEvent>({this, &FightReports::OnStatus});
    EventManager::Listen<OnPerkActivated>({this, &FightReports::OnPerkUsed});
    // Emptied when the fight is over and not between rooms, so the report of a later room still
    // names the perks fired in earlier ones.
    EventManager::Listen<FightOverEvent>({this, [this] { perksUsed.clear(); }});
}

void FightReports::ReportOpening(const ShootoutInfo& fight)
{
    UserCoreData& save = SaveGameService::SaveData();
    // A reference into the save: the exchange below clears the flag itself, and further calls stay
    // silent until it is set again. Debts and other fights have a flag each, so one doesn't use up
    // the other's report.
    bool& isDue =
        fight.IsDebtCollection() ? save.SendDebtCollectorOpenAnalyticEvent : save.SendShootoutOpenAnalyticEvent;
    if (std::exchange(isDue, false))
        Report(fight, "OPEN");
}

void FightReports::Report(const ShootoutInfo& fight, std::string status)
{
    // Only the first group of rivals is described. If there is none, all four places tell of
    // nobody.
    const People rivals = fight.RivalCapos.RivalData.empty() ? People() : fight.RivalCapos.RivalData.front();
    Send(fight, {.ShootoutStatus = std::move(status),
                 .ShootoutPlayerCapoStats = StatsOf(fight.PlayerCapos),
                 .ShootoutEnemyCapoStats = StatsOf(rivals)});
}

void FightReports::OnStatus(const ShootoutStatusEvent& event)
{
    // A status that arrives while no stage is active is dropped, since room, fight and fighters
    // are all read from there.
    const ShootoutScene* scene = Service::Get<ShootoutService>().ActiveShootoutScene.Get();
    if (scene)
        Send(scene->Info(), {.ShootoutRoom = scene->CurrentRoomIndex(),
                             .ShootoutStatus = std::string(event.status),
                             .ShootoutPerksUsed = perksUsed,
                             .ShootoutPlayerCapoStats = StatsOf(ShootoutTeam::PlayersTeam),
                             .ShootoutEnemyCapoStats = StatsOf(ShootoutTeam::EnemyTeam_1)});
}

void FightReports::OnPerkUsed(const OnPerkActivated& event)
{
    // Rivals' perks and those without an owner don't count. The comma goes before each name but
    // the first.
    if (event.OwnerActor && event.OwnerActor->IsOnTeam(ShootoutTeam::PlayersTeam))
        perksUsed += (perksUsed.empty() ? "" : ",") + ToText(event.Perk);
}
