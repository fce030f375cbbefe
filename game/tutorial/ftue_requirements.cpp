/*
 * Decides whether a single requirement of a lesson is met, by asking the save and the services as
 * they stand at that moment. FTUE_Data calls IsPassed for start and skip requirements alike, so a
 * case here serves both. Nothing is remembered between calls.
 */
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/missions/mission_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/tutorial/ftue_data.h"
#include "game/tutorial/ftue_service.h"

// The two overloads let AreCarried serve weapons and perks with the same code.
static bool IsCarried(const WeaponInstance& weapon)
{
    return Service::Get<CapoService>().GetCapoThatOwnsWeapon(weapon.name) != nullptr;
}

static bool IsCarried(const PerkInstance& perk)
{
    return Service::Get<CapoService>().GetCapoThatOwnsPerk(perk.id) != nullptr;
}

// Whoever owns nothing hasn't given away enough of it, however little is asked for.
template <class T>
static bool AreCarried(const std::vector<std::shared_ptr<T>>& owned, int minAmount)
{
    const auto carried = std::ranges::count_if(owned, [](const auto& thing) { return IsCarried(*thing); });
    // With minAmount 0, two weapons that nobody carries pass (0 >= 0), but an empty list doesn't.
    return !owned.empty() && carried >= minAmount;
}

bool FTUE_Trigger::IsPassed() const
{
    if (!type)
        return true;
    const UserCoreData& player = SaveGameService::SaveData();
    // Fetched only inside the case that needs them, so the other types don't touch these services.
    auto missions = [] { return &Service::Get<MissionService>(); };
    auto capos = [] { return &Service::Get<CapoService>(); };
    switch (*type)
    {
        using enum FTUE_Trigger_Type;
    case Mission:
        return missions()->HasCompletedMission(missionGuid);
    case MissionMet:
        // A completed mission counts whatever its condition says by now.
        return missions()->HasCompletedMission(missionGuid) || missions()->IsMissionConditionMet(missionGuid);
    case CityIndex:
        // Index 0 asks for HasReached(1).
        return Openings::HasReached(minimumCityIndex + 1);
    case FtueComplete:
        return Service::Get<FTUEService>().HasCompletedFTUE(ftue);
    case WeaponAssigned:
        return capos()->GetCapoThatOwnsWeapon(weaponId) != nullptr;
    case PerkAssigned:
        return capos()->GetCapoThatOwnsPerk(perkId) != nullptr;
    case TotalWeaponsOwned:
        return int(player.weapons.size()) >= minAmount;
    case TotalPerksOwned:
        return int(player.perks.size()) >= minAmount;
    case TotalWeaponsAssigned:
        return AreCarried(player.weapons, minAmount);
    case TotalPerksAssigned:
        return AreCarried(player.perks, minAmount);
    case LifetimeWeaponsAssigned:
        // Strictly more, unlike the amounts owned: 0 asks for one, 2 asks for three.
        return player.lifetimeEquippedWeapons > minAmount;
    case LifetimePerksAssigned:
        return player.lifetimeEquippedPerks > minAmount;
    case SecondChance:
        // FTUE_Data::Read adds this requirement to the second lesson, with the name of the first
        // in ftue.
        return Service::Get<FTUEService>().HasCompletedFTUE(ftue) && FTUEService::IsTimeForSecondChance();
    case HoursAway:
        return Service::Get<TimeService>().LastTimeAway().TotalHours() >= minAmount;
    case RoomLevel:
    {
        const auto& mansion = Service::Get<MansionService>();
        return mansion.GetRoomLevel(*mansion.FindRoomById(room)) >= minAmount;
    }
    }
    // A type without a case above is never met: as a start requirement it holds its lesson back,
    // as a skip requirement it does nothing.
    return false;
}
