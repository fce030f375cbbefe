#pragma once

#include "game/shootout/actors/actor.h"

class Animator;

// Gives an actor the figure of his character, and his gun into its hand.
class ActorApperance : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorApperance>& c);

    static SceneObject& MakeFigure(const Capo& capo, const WeaponData& weapon, SceneObject& parent);

    void Init(Actor_Base& actor, Capo& capo) override;

    SceneObject& Art() const { return *artParent; } // off while nothing is seen of him
    Animator* Anim() const { return anim.Get(); }
    SceneObject* MuzzleFlashLocator() const { return muzzle.Get(); } // where shots leave the gun
    bool IsInCover() const;                                          // he plays a movement tagged "Cover"
    bool IsLeavingCover() const;                                     // and "CoverExit"
    void SetDead(bool dead, bool immediate);                         // he vanishes a while after he fell
    void SetPaused(bool paused);

private:
    Task<> ShowLater(bool shown);

    Ref<SceneObject> artParent;
    Ref<SceneObject> artInstance;
    Ref<Animator> anim;
    Ref<SceneObject> muzzle;
    float fadeDownDelay = 1.5f;
    Task<> deathRoutine;
};
