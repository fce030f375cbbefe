/*
 * Passes an actor's inputs to his figure's Animator at each update, sets off fidgets at random
 * intervals and slides the figure. AdjustArtToPosition and ReturnArtToInitialPosition only choose
 * where to; SlideArt does the moving in later updates. Without an Animator an update does nothing,
 * and the fidget timer stands still too.
 */
#include "game/shootout/actors/actor_animation.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "game/shootout/actors/actor_appearance.h"

DESCRIBE(ActorAnimation)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(lerpSpeed, minFidgetInterval, maxFidgetInterval);
}

// Asked for each time and not kept, because ActorApperance::Init destroys the old figure and makes
// another.
Animator* ActorAnimation::Anim() const
{
    return actor->Appearance().Anim();
}

void ActorAnimation::Init(Actor_Base& newActor, Capo&)
{
    actor = &newActor;
    // The place to return to is taken from the figure, so the appearance has to be initialised
    // before this part.
    if (Anim())
        initialArtLocalPos = Anim()->GetObject().Local().position;
    fidgetTimer = SharedRandom().Float(minFidgetInterval, maxFidgetInterval);
}

void ActorAnimation::UpdateComponent()
{
    Animator* anim = Anim();
    if (!anim)
        return;
    ReadInputs(*anim);
    Fidget(*anim);
    SlideArt(anim->GetObject());
}

void ActorAnimation::ReadInputs(Animator& anim)
{
    // Names are hashed when the game is built.
    static constexpr int speed = AnimationHash("Speed"), targetState = AnimationHash("TargetState"),
                         weaponType = AnimationHash("WeaponType"), cover = AnimationHash("Cover"),
                         doDamage = AnimationHash("DoDamage"), getHit = AnimationHash("GetHit"),
                         getHitType = AnimationHash("GetHitType"), getHitX = AnimationHash("GetHitX"),
                         getHitZ = AnimationHash("GetHitZ");
    const VirtualInputController& input = actor->Input();
    // To end an idle, IsIdle must be passed on as false while the hash is still set. If the hash
    // is cleared first, the Animator keeps the old value.
    if (input.IdleHash)
        anim.SetBool(input.IdleHash, input.IsIdle);
    if (input.BlendHash)
        anim.SetFloat(input.BlendHash, input.BlendValue);
    anim.SetFloat(speed, input.MoveSpeed);
    anim.SetInt(targetState, int(input.TargetState));
    anim.SetFloat(weaponType, float(input.Weapon));
    anim.SetInt(cover, int(input.Cover));
    // The VirtualInputController clears its events in its own update, so this part has to be
    // updated before it or the triggers are lost.
    if (input.Events.DoDamage)
        anim.SetTrigger(doDamage);
    if (input.Events.TakeDamage.Triggered)
    {
        anim.SetTrigger(getHit);
        // The comparison gives 1 or 0, about half of the time each, and so picks one of two types
        // of hit.
        anim.SetInt(getHitType, SharedRandom().Float(0, 1) <= 0.5f);
        anim.SetFloat(getHitX, input.Events.TakeDamage.X);
        anim.SetFloat(getHitZ, input.Events.TakeDamage.Z);
    }
}

void ActorAnimation::Fidget(Animator& anim)
{
    fidgetTimer -= Time::Delta();
    if (fidgetTimer > 0)
        return;
    // The timer starts again even when he may not fidget. Once he may, he waits for the rest of
    // the interval and doesn't fidget at once.
    fidgetTimer = SharedRandom().Float(minFidgetInterval, maxFidgetInterval);
    if (actor->Input().CanFidget)
        anim.SetTrigger("Fidget");
}

// Out of what he was at, so that the movement is seen.
void ActorAnimation::Revive()
{
    // ReadInputs passes on what it finds, so the caller has to change TargetState before he calls
    // this.
    if (Animator* anim = Anim())
    {
        ReadInputs(*anim); // he isn't stunned any more
        anim->Play("Speed");
        anim->SetTrigger("Revive");
    }
}

void ActorAnimation::AdjustArtToPosition(glm::vec3 position)
{
    positionToAdjustTo = position;
    // Calls off a return that is still under way.
    adjustingFromPosition = false;
}

void ActorAnimation::ReturnArtToInitialPosition()
{
    positionToAdjustTo.reset();
    adjustingFromPosition = true;
}

// Goes a part of the remaining way and tells whether it has arrived. With a part of 0.1, a way of
// 1 leaves 0.9, then 0.81, and never quite 0. So the last 0.01 is jumped, here after 44 steps.
static bool Slide(glm::vec3& from, glm::vec3 to, float part)
{
    from = glm::mix(from, to, glm::clamp(part, 0.0f, 1.0f));
    const bool isThere = glm::distance(from, to) <= 0.01f;
    if (isThere)
        from = to;
    return isThere;
}

void ActorAnimation::SlideArt(SceneObject& art)
{
    // The target is in world coordinates and stays set after arrival, so the figure is drawn back
    // to it if the actor moves. It is written only when it changes.
    if (positionToAdjustTo)
    {
        glm::vec3 position = art.Position();
        Slide(position, *positionToAdjustTo, lerpSpeed);
        if (position != art.Position())
            art.SetPosition(position);
    }
    else if (adjustingFromPosition)
    {
        // The way back is in local coordinates, so it ends at the right place beside the actor
        // wherever he has gone. On arrival the flag falls and the figure is left alone.
        glm::vec3 position = art.Local().position;
        adjustingFromPosition = !Slide(position, initialArtLocalPos, lerpSpeed);
        art.SetLocalPosition(position);
    }
}
