#pragma once

#include "game/shootout/actors/actor.h"

// Moves an actor over the ground and turns him.
class ActorMovement : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorMovement>& c);

    void Init(Actor_Base&, Capo&) override {}
    void UpdateComponent() override;

    void MoveToPosition(glm::vec3 position);
    void Warp(glm::vec3 position); // there at once
    void Stop();
    void RotateTowardTarget(const SceneObject& target); // a bit nearer each frame
    bool FacingTarget() const { return facingTarget; }  // as the last turn found him
    float StationaryTime() const { return stationaryTime; }
    void SetPaused(bool paused);

private:
    float attackAngle = 5;        // degrees between his look and his target at which he may shoot
    float lookSpeed = 540;        // degrees a second
    float inAngleLookSpeed = 270; // the same, once he faces his target
    float maxStationarySpeed = 0.1f;
    float speed = 4;

    std::optional<glm::vec3> goal;
    bool facingTarget = false;
    bool paused = false;
    float stationaryTime = 0;
};
