#pragma once

#include "game/family/people/character_art.h"
#include "game/shootout/actors/actor.h"

class ParticleEffect;

// Gives an actor the figure of his character, and into its hands his gun and whatever else he carries.
class ActorApperance : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorApperance>& c);

    // Somebody with his gun in his hand, for screens too. A rival whom the player could have in his own family can't be
    // known: he wears a crimson coat, and a scarf over his mouth.
    static CharacterArt& MakeFigure(const Capo& capo, const WeaponData& weapon, SceneObject& parent, bool isRival);
    static CharacterArt& MakeUnarmedFigure(const Capo& capo, SceneObject& parent, bool isRival);

    void Init(Actor_Base& actor, Capo& capo) override;

    SceneObject& Art() const { return *artParent; } // off while nothing is seen of him
    Animator* Anim() const { return art ? art->anim.Get() : nullptr; }
    // Where shots leave his gun; none while nobody looks.
    SceneObject* MuzzleFlashLocator() const { return gun ? gun->MuzzleFlashLocator.Get() : nullptr; }
    bool IsInCover() const;      // he plays a movement tagged "Cover"
    bool IsLeavingCover() const; // and "CoverExit"
    bool IsGettingUp() const;    // he has been revived, and doesn't stand yet

    void SpawnProp(std::string_view address) { Hold(address, art->gunBone); } // one thing at a time
    void SpawnProp_LeftHand(std::string_view address) { Hold(address, art->briefcaseBone); }
    void DestroyProp();

    void SetDead(bool dead, bool immediate); // he vanishes a while after he fell
    void SetPaused(bool paused);

protected:
    void OnDisable() override { deathRoutine.Stop(); }

private:
    void Hold(std::string_view address, const Ref<SceneObject>& hand);
    Task<> ShowLater(bool shown);
    void Show(bool shown);

    Ref<SceneObject> artParent;
    Ref<ParticleEffect> DeathHideParticles; // hide that he comes and goes
    float fadeDownDelay = 1.5f;
    bool armed = true; // he has his gun in his hand
    bool isRival = false;

    Ref<CharacterArt> art;
    Ref<Weapon_Base> gun;
    Ref<SceneObject> prop;
    Task<> deathRoutine;
    std::optional<float> speedBeforePause;
};
