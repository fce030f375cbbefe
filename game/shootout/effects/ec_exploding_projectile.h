#pragma once

#include "game/shootout/actors/actor_shootout.h"

// A bullet of an EffectPool that flies from a gun to somebody, and bursts there. It passes whoever ducks or dodges. All
// this is only for the eye: what a bullet does was decided when it was fired.
class ECExplodingProjectile final : public Component
{
public:
    static void Describe(Class<ECExplodingProjectile>& c);

    void Init(Actor_Shootout& target, bool isDodged);

protected:
    void OnUpdate() override;

private:
    void Arrive();
    void Explode();

    std::string explosionTemplate;
    float projectileSpeed = 20; // units a second

    Ref<Actor_Shootout> targetActor;
    bool missesTarget = false;
    bool hasImpacted = false; // it has reached its target, and flies on
    glm::vec3 startPosition{0};
    glm::vec3 targetPosition{0};
    float movementDuration = 0;
    float movementTimer = 0;
};
