/*
 * Fetches the capo's weapon once, copies its figures for quick reading and tells the actor's input
 * which type it is.
 */
#include "game/shootout/actors/actor_loadout.h"

#include "engine/core/value_types.h"

DESCRIBE(ActorLoadout)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void ActorLoadout::Init(Actor_Base& actor, Capo& capo)
{
    weapon = capo.GetWeaponData();
    figures = {double(weapon->DPS()), weapon->FireRate(), weapon->BulletsPerBurst(), weapon->BurstFireRate};
    actor.Input().Weapon = weapon->WeaponType;
}
