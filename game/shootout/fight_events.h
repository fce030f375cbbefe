#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/core/object.h"
#include "game/records/item_kinds.h"
#include "game/shootout/actors/actor_attributes.h"

#include <memory>
#include <string_view>

class Actor_Shootout;
class WeaponData;

ENUM(ShootoutTeam, PlayersTeam = 1, EnemyTeam_1 = 2, EnemyTeam_2 = 4);
FLAGS(ShootoutTeam);

// What a hit has done.
struct CalculatedDamageResult
{
    double rawDamageDone = 0; // a whole number
    bool didCrit = false;
    bool didDodge = false;
    float attributeMultiplier = 1; // what the classes of the two have added to it, or taken from it
    Ref<Actor_Shootout> targetActor;
    double addedPerkDamage = 0;       // by bonuses for each bullet, before classes count
    ActorAttributes::Spent critBonus; // which the shooter gets back if the bullet hits nobody
};

// A bullet has hit somebody who wasn't in cover, and his health is what it is now.
struct Event_DamageDone
{
    CalculatedDamageResult CalculatedDamageDone;
    Ref<Actor_Shootout> DamageSender;
    Ref<Actor_Shootout> DamageReceiver;
};

// Something has taken health from somebody: a bullet, a grenade or a perk.
struct Event_HealthLost
{
    Ref<Actor_Shootout> Fighter;
    double HealthBefore = 0;
};

// All bullets of a burst have landed.
struct Event_DamageCycleComplete
{
    Ref<Actor_Shootout> DamageSender;
};

// Somebody pulls the trigger, once a burst.
struct Au_Fire_Gun
{
    std::shared_ptr<const WeaponData> weaponData;
    Ref<Actor_Shootout> AttackingCapo;
};

// Somebody has gone down.
struct OnCapoDeath
{
    ShootoutTeam Team{};
    Ref<Actor_Shootout> Target;
};

struct OnCapoHealed
{
    ShootoutTeam Team{};
    Ref<Actor_Shootout> Target;
};

// Everybody stands in his place, or no longer does.
struct ShootoutEvent_AllActorsSituated
{
};
struct ShootoutEvent_AllActorsSituatedFirstTime // of the fight: in its first room
{
};
struct ShootoutEvent_ActorsNotSituated
{
};

// Stops the fight, or lets it go on.
struct Shootout_PauseRequest
{
    bool paused = false;
};

// The next room of a fight begins.
struct AreaChangeEvent
{
    int currentAreaIndex = 1; // from 1
    int maxAreaCount = 1;
};

// Nobody stands on the stage any more, whatever way the player took out of the fight.
struct FightOverEvent
{
};

// How far a fight has come, for the reports: "START" in each room, then "WIN", "LOSE", "FAILED" or "REVIVE".
struct ShootoutStatusEvent
{
    std::string_view status;
};

// Somebody has fired a perk.
struct OnPerkActivated
{
    PerkId Perk = PerkId::None;
    Ref<Actor_Shootout> OwnerActor;
};
