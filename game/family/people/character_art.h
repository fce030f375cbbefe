#pragma once

#include "engine/scene/animator.h"

// On the root of every figure: what it is moved by, and where it carries things.
class CharacterArt : public Component
{
public:
    static void Describe(Class<CharacterArt>& c);

    Ref<Animator> anim;
    Ref<SceneObject> gunBone;       // the right hand; things point along its z
    Ref<SceneObject> briefcaseBone; // the left one
};

// On the model of every gun.
class Weapon_Base : public Component
{
public:
    static void Describe(Class<Weapon_Base>& c);

    Ref<SceneObject> MuzzleFlashLocator; // where shots leave it
};
