#include "game/city/roads/city_car.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"

#include <algorithm>
#include <cmath>

DESCRIBE(CityCar)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    c.Field("baseSpeed", &CityCar::baseSpeed);
    c.Field("carBody", &CityCar::carBody);
}

void CityCar::SetDrive(Polyline newDrive)
{
    drive = std::move(newDrive);
    distanceTravelled = sideways = waited = 0;
    speed = baseSpeed;
    isDriving = false;
    carBody->SetActive(false);
}

void CityCar::SetIsDriving(bool driving)
{
    isDriving = driving;
    if (Animator* animator = carBody->FindInChildren<Animator>(false))
        animator->SetFloat("Speed", driving ? baseSpeed : 0);
}

// Others

template <class Condition>
bool CityCar::IsAnyCar(float behind, float ahead, Condition condition) const
{
    static constexpr float width = 7;
    return std::ranges::any_of(cars,
                               [&](const CityCar* other)
                               {
                                   if (other == this || !other->IsOnTheRoad())
                                       return false;
                                   const glm::vec3 way = other->place - place;
                                   const float along = glm::dot(way, forward);
                                   return -behind < along && along < ahead &&
                                          glm::distance(way, forward * along) < width && condition(*other);
                               });
}

bool CityCar::IsEntryFree() const
{
    static constexpr float room = 30;
    return std::ranges::none_of(cars,
                                [&](const CityCar* other)
                                {
                                    return other != this && other->IsOnTheRoad() &&
                                           glm::distance(other->place, drive.PointAt(0)) < room &&
                                           glm::dot(other->forward, drive.DirectionAt(0)) > 0;
                                });
}

bool CityCar::IsWayBlocked() const
{
    return IsAnyCar(0, 24, [](const CityCar& other) { return !other.IsAtKerb(); });
}

float CityCar::SidewaysWanted() const
{
    static constexpr float kerb = 2.2f, roundAnother = -3.6f;
    if (IsAtKerb())
        return kerb;
    return IsAnyCar(12, 26, [](const CityCar& other) { return other.IsAtKerb(); }) ? roundAnother : 0;
}

// Driving

void CityCar::DriveOn(float seconds)
{
    static constexpr float acceleration = 18, braking = 60, patience = 2.5f;
    if (!IsOnTheRoad() && !IsEntryFree())
        return;
    const bool isBlocked = IsWayBlocked();
    waited = isBlocked ? waited + seconds : 0;
    const float wanted = isBlocked && waited < patience ? 0 : baseSpeed;
    speed += std::clamp(wanted - speed, -braking * seconds, acceleration * seconds);
    MoveAlongPath(speed * seconds);
}

void CityCar::MoveAlongPath(float by)
{
    static constexpr float wheelbase = 8;
    if (isDriving != (by > 0))
        SetIsDriving(by > 0);
    if (by <= 0)
    {
        speed = 0;
        return;
    }
    distanceTravelled += by;
    carBody->SetActive(IsOnTheRoad());

    const float turned = std::clamp(SidewaysWanted() - sideways, -by / 3, by / 3);
    sideways += turned;
    const glm::vec3 along = glm::normalize(drive.PointAt(distanceTravelled + wheelbase / 2) -
                                           drive.PointAt(distanceTravelled - wheelbase / 2));
    const glm::vec3 right(along.z, 0, -along.x);
    place = drive.PointAt(distanceTravelled) + right * sideways;
    forward = glm::normalize(along + right * (turned / by));
    GetObject().SetLocal({place, glm::quatLookAtLH(forward, glm::vec3(0, 1, 0))}); // what holds all cars stands at 0
}

DESCRIBE(TrafficCar)
{
    c.Extends<CityCar>();
    c.Namespace("Dunmarrow.City");
}

void TrafficCar::OnUpdate()
{
    DriveOn(Time::Delta());
}
