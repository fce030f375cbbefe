#include "game/family/people/character_art.h"

#include "engine/core/value_types.h"

DESCRIBE(CharacterArt)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    c.Field("anim", &CharacterArt::anim);
    c.Field("gunBone", &CharacterArt::gunBone);
    c.Field("briefcaseBone", &CharacterArt::briefcaseBone);
}

DESCRIBE(Weapon_Base)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    c.Field("MuzzleFlashLocator", &Weapon_Base::MuzzleFlashLocator);
}
