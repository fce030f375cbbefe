/*
 * Describes the components of figures and guns: base, namespace and the fields that point into the
 * scene.
 */
#include "game/family/people/character_art.h"

#include "engine/core/value_types.h"

DESCRIBE(CharacterArt)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(anim, gunBone, briefcaseBone);
}

DESCRIBE(Weapon_Base)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(MuzzleFlashLocator);
}
