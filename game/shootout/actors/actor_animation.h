#pragma once

#include "game/shootout/actors/actor.h"

// Plays on an actor's figure what his VirtualInputController says.
class ActorAnimation : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorAnimation>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    void UpdateComponent() override;

    void Revive(); // he gets up

private:
    Actor_Base* actor = nullptr;
};
