/*
 * Steers a navigation agent, turns its body and measures how long the actor has made no headway.
 * MoveToPosition starts a walk and resets the measure, which UpdateComponent then keeps up.
 * Stopping and pausing are separate flags, and the agent is free to walk only when neither is set.
 * RotateTowardTarget turns the body directly, so StopRotations is there to keep the agent from
 * turning it as well.
 */
#include "game/shootout/actors/actor_movement.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/navigation.h"
#include "engine/scene/turn.h"
#include "game/framework/helpers/game_exception.h"

#include <limits>

DESCRIBE(ActorMovement)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(pathAgent, attackAngle, lookSpeed, inAngleLookSpeed);
}

NavigationAgent& ActorMovement::PathAgent() const
{
    if (!pathAgent)
        throw GameException(Format("The agent of {0} is missing: set its pathAgent", GetObject().Path()));
    return *pathAgent;
}

float ActorMovement::Speed() const
{
    return glm::length(PathAgent().Velocity());
}

void ActorMovement::UpdateComponent()
{
    if (paused)
        return;
    static constexpr float step = 0.05f; // shorter ones are only the others' elbows
    const float wayLeft = PathAgent().WayLeft();
    stationaryTime += Time::Delta();
    // Compared with the best so far and not with the last frame, so slow progress adds up: after
    // 3.00, a way of 2.97 doesn't count yet, but 2.94 does.
    if (wayLeft >= shortestWay - step)
        return;
    shortestWay = wayLeft;
    stationaryTime = 0;
}

// Moving

bool ActorMovement::MoveToPosition(glm::vec3 position)
{
    PathAgent().turnsAlongPath = true;
    SetStopped(false);
    stationaryTime = 0; // how long he stood before doesn't count
    // Larger than a real way, so the first measurement counts as progress.
    shortestWay = std::numeric_limits<float>::max();
    return PathAgent().SetDestination(position);
}

void ActorMovement::Warp(glm::vec3 position)
{
    PathAgent().Warp(position);
}

bool ActorMovement::IsPositionValid(glm::vec3 position) const
{
    return PathAgent().FindPointNear(position, 1).has_value();
}

void ActorMovement::Stop()
{
    if (PathAgent().IsOnMesh())
        SetStopped(true);
}

void ActorMovement::SetStopped(bool stopped)
{
    isStopped = stopped;
    PathAgent().isStopped = isStopped || paused;
}

void ActorMovement::StopRotations() const
{
    PathAgent().turnsAlongPath = false;
}

void ActorMovement::TogglePathAgent(bool enabled) const
{
    PathAgent().SetEnabled(enabled);
}

void ActorMovement::SetPaused(bool newPaused)
{
    paused = newPaused;
    // Hands in the flag he already has, only to work out the agent's state again: after the pause,
    // one who had been stopped stays stopped.
    SetStopped(isStopped);
}

// Turning

void ActorMovement::RotateTowardTarget(const SceneObject& target)
{
    SceneObject& body = PathAgent().GetObject();
    const glm::vec3 way = (target.Position() - body.Position()) * glm::vec3(1, 0, 1);
    // Brings the difference between -180 and 180, the shorter way round: 350 less 10 is 340, which
    // becomes -20.
    const float left = std::remainder(SideAngle(way) - SideAngle(body.Forward()), 360.0f);
    // Judged before this frame's turn. A target straight above or below leaves no way on the floor
    // and counts as faced.
    facingTarget = way == glm::vec3(0) || std::abs(left) <= attackAngle;
    if (std::abs(left) < 0.1f)
        return;
    const float speed = facingTarget ? inAngleLookSpeed : lookSpeed;
    body.SetRotation(TurnedToward(body.Rotation(), way, speed * Time::Delta()));
}
