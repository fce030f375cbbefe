#pragma once

#include "game/shootout/actors/actor.h"

class NavigationAgent;

// Moves an actor over the floor of his room and turns him.
class ActorMovement : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorMovement>& c);

    void Init(Actor_Base&, Capo&) override {}
    void UpdateComponent() override;

    NavigationAgent& PathAgent() const; // or an error when his template has none
    float Speed() const;
    bool MoveToPosition(glm::vec3 position); // false when there is no way
    void Warp(glm::vec3 position);           // there at once
    bool IsPositionValid(glm::vec3 position) const;
    void Stop();
    void StopRotations() const;               // only RotateTowardTarget turns him from now on, until he moves again
    void TogglePathAgent(bool enabled) const; // off: others walk through him
    void SetPaused(bool paused);              // he stands, and goes on as he was told last

    void RotateTowardTarget(const SceneObject& target);     // a bit nearer each frame
    bool FacingTarget() const { return facingTarget; }      // as the last turn found him
    float StationaryTime() const { return stationaryTime; } // since he last came nearer to where he is going

private:
    void SetStopped(bool stopped);

    Ref<NavigationAgent> pathAgent;
    float attackAngle = 5;        // degrees between his look and his target at which he may shoot
    float lookSpeed = 540;        // degrees a second
    float inAngleLookSpeed = 270; // the same, once he faces his target

    bool facingTarget = false;
    bool paused = false;
    bool isStopped = false; // but for the pause
    float stationaryTime = 0;
    float shortestWay = 0; // that was left to him so far
};
