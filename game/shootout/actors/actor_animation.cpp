#include "game/shootout/actors/actor_animation.h"

#include "engine/core/value_types.h"
#include "engine/scene/animator.h"
#include "game/shootout/actors/actor_appearance.h"

DESCRIBE(ActorAnimation)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void ActorAnimation::Init(Actor_Base& newActor, Capo&)
{
    actor = &newActor;
}

void ActorAnimation::UpdateComponent()
{
    if (Animator* anim = actor->Appearance().Anim())
        anim->SetFloat("Speed", actor->Input().MoveSpeed * 4);
}

void ActorAnimation::Revive() {}
