#pragma once

#include "game/shootout/actors/actor.h"

class Animator;

// Plays on an actor's figure what his VirtualInputController says, and lets the figure slide to where he idles.
class ActorAnimation : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorAnimation>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    void UpdateComponent() override;

    void Revive(); // he gets up

    void AdjustArtToPosition(glm::vec3 position); // and keeps it there; the actor himself stays where he is
    void ReturnArtToInitialPosition();

private:
    Animator* Anim() const;
    void ReadInputs(Animator& anim);
    void Fidget(Animator& anim);
    void SlideArt(SceneObject& art);

    float lerpSpeed = 0.1f; // the part of its way that the figure slides in a frame
    float minFidgetInterval = 3;
    float maxFidgetInterval = 10;

    Actor_Base* actor = nullptr;
    float fidgetTimer = 0;
    glm::vec3 initialArtLocalPos{0};
    std::optional<glm::vec3> positionToAdjustTo;
    bool adjustingFromPosition = false; // on the way back
};
