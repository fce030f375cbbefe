#include "game/shootout/actors/actor_movement.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"

#include <cmath>

DESCRIBE(ActorMovement)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    c.Field("attackAngle", &ActorMovement::attackAngle);
    c.Field("lookSpeed", &ActorMovement::lookSpeed);
    c.Field("inAngleLookSpeed", &ActorMovement::inAngleLookSpeed);
    c.Field("maxStationarySpeed", &ActorMovement::maxStationarySpeed);
    c.Field("speed", &ActorMovement::speed);
}

void ActorMovement::MoveToPosition(glm::vec3 position)
{
    goal = position;
    stationaryTime = 0;
}

void ActorMovement::Warp(glm::vec3 position)
{
    goal.reset();
    GetObject().SetPosition(position);
}

void ActorMovement::Stop()
{
    goal.reset();
}

void ActorMovement::SetPaused(bool newPaused)
{
    paused = newPaused;
}

void ActorMovement::UpdateComponent()
{
    if (paused)
        return;
    const glm::vec3 way = goal ? *goal - GetObject().Position() : glm::vec3(0);
    const float distance = glm::length(way);
    if (distance < 0.05f)
    {
        stationaryTime += Time::Delta();
        return;
    }
    stationaryTime = 0;
    GetObject().SetPosition(GetObject().Position() + way / distance * std::min(distance, speed * Time::Delta()));
    GetObject().SetRotation(glm::quatLookAtLH(way / distance, glm::vec3(0, 1, 0)));
}

static float SideAngle(glm::vec3 direction) // around the vertical axis, in degrees
{
    return glm::degrees(std::atan2(direction.x, direction.z));
}

void ActorMovement::RotateTowardTarget(const SceneObject& target)
{
    const float now = SideAngle(GetObject().Forward());
    const float left = std::remainder(SideAngle(target.Position() - GetObject().Position()) - now, 360.0f);
    facingTarget = std::abs(left) <= attackAngle;
    if (std::abs(left) < 0.1f)
        return;
    const float step = (facingTarget ? inAngleLookSpeed : lookSpeed) * Time::Delta();
    GetObject().SetRotation(FromEuler({0, now + std::clamp(left, -step, step), 0}));
}
