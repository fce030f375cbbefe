/*
 * Moves a car along its drive and makes it yield to the others. SetDrive comes first; then DriveOn
 * picks a speed, with IsHeldUp deciding between stopping and baseSpeed, and MoveAlongPath turns
 * the distance into a place and a direction. Cars know each other only through All(), and read the
 * place, direction and speed that the other had after its last move.
 */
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
    FIELDS(baseSpeed, carBody);
}

void CityCar::SetDrive(Polyline newDrive)
{
    drive = std::move(newDrive);
    // At distance 0 the car isn't on the road, so others ignore it and its stale place until its
    // first move.
    distanceTravelled = sideways = waited = 0;
    speed = baseSpeed;
    // Set directly, so that the first move sees a change and starts the animator.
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
    return std::ranges::any_of(All(),
                               [&](const CityCar* other)
                               {
                                   if (other == this || !other->IsOnTheRoad())
                                       return false;
                                   const glm::vec3 way = other->place - place;
                                   // Splits the way into a part along forward and a rest to the
                                   // side. Facing (0, 0, 1), a car at (3, 0, 10) is 10 ahead and 3
                                   // aside, which is within the width; at (8, 0, 10) it is not.
                                   const float along = glm::dot(way, forward);
                                   return -behind < along && along < ahead &&
                                          glm::distance(way, forward * along) < width && condition(*other);
                               });
}

bool CityCar::IsEntryFree() const
{
    static constexpr float room = 30;
    return std::ranges::none_of(All(),
                                [&](const CityCar* other)
                                {
                                    // Only a car heading the same way blocks the entry; one that
                                    // comes towards it doesn't.
                                    return other != this && other->IsOnTheRoad() &&
                                           glm::distance(other->place, drive.PointAt(0)) < room &&
                                           glm::dot(other->forward, drive.DirectionAt(0)) > 0;
                                });
}

// Where two would meet within a second, the one who is late goes first, or else the one who has come farther.
bool CityCar::GivesWayTo(const CityCar& other) const
{
    static constexpr float room = 9.5f, sight = 50, sameWay = 0.8f;
    if (&other == this || !other.IsOnTheRoad() || other.IsAtKerb() || glm::distance(place, other.place) > sight ||
        glm::dot(forward, other.forward) > sameWay)
        return false;
    // Unless both have come equally far, just one of two cars can yield, so they don't wait for
    // each other.
    if (IsLate() != other.IsLate() ? IsLate() : distanceTravelled > other.distanceTravelled)
        return false;
    // Looks at six moments, from 0.2 to 1.2 seconds. The own speed counts as at least baseSpeed: a
    // standing car would otherwise find its way free only because it stands.
    for (float seconds = 0.2f; seconds < 1.3f; seconds += 0.2f)
        if (glm::distance(drive.PointAt(distanceTravelled + std::max(speed, baseSpeed) * seconds),
                          other.drive.PointAt(other.distanceTravelled + other.speed * seconds)) < room)
            return true;
    return false;
}

bool CityCar::IsHeldUp(float seconds, bool leavesKerb)
{
    static constexpr float gap = 22, patience = 8;
    auto drivesAhead = [&](const CityCar& other) { return !other.IsAtKerb() && glm::dot(forward, other.forward) > 0; };
    auto passesBy = [](const CityCar& other) { return !other.IsAtKerb(); };
    const bool isHeldUp = IsAnyCar(0, gap, drivesAhead) || (leavesKerb && IsAnyCar(gap, 8, passesBy)) ||
                          std::ranges::any_of(All(), [&](const CityCar* other) { return GivesWayTo(*other); });
    // Keeps counting while the way is blocked. From 8 seconds on the car drives in spite of it,
    // until a free moment sets the count back to 0; this ends jams in which all wait.
    waited = isHeldUp ? waited + seconds : 0;
    return isHeldUp && waited < patience;
}

float CityCar::SidewaysWanted() const
{
    static constexpr float kerb = 2.2f, roundAnother = -3.6f;
    if (IsAtKerb())
        return kerb;
    auto isPassed = [&](const CityCar* other)
    {
        if (other == this || !other->IsAtKerb() || glm::distance(place, other->place) > 40)
            return false;
        // Checks the drive at -12, -1, 10, 21 and 32 from here. The points behind keep the car out
        // until it is well past the parked one.
        for (float ahead = -12; ahead <= 32; ahead += 11)
            if (glm::distance(drive.PointAt(distanceTravelled + ahead), other->place) < 7)
                return true;
        return false;
    };
    return std::ranges::any_of(All(), isPassed) ? roundAnother : 0;
}

// Driving

void CityCar::DriveOn(float seconds)
{
    static constexpr float acceleration = 18, braking = 60;
    if (!IsOnTheRoad() && !IsEntryFree())
        return;
    const float wanted = IsHeldUp(seconds, sideways > 1) ? 0 : baseSpeed;
    // Speed changes by a bounded step: in 0.1 seconds a standing car reaches 1.8 and moves 0.18,
    // while one at 20 that must stop brakes to 14 and moves 1.4.
    MoveAlongPath((speed + std::clamp(wanted - speed, -braking * seconds, acceleration * seconds)) * seconds);
}

void CityCar::MoveAlongPath(float by)
{
    static constexpr float wheelbase = 8;
    // Taken from the distance, so it also holds for a kind of car that calls this without DriveOn.
    speed = by > 0 ? by / Time::Delta() : 0;
    distanceTravelled += std::max(by, 0.0f);
    carBody->SetActive(IsOnTheRoad());
    if (isDriving != (by > 0))
        SetIsDriving(by > 0); // which only a body that is there hears
    if (by <= 0)
        return;

    // At most a third of the distance driven goes sideways, so a standing car never slides.
    // Leaving the kerb from 2.2 to 0 takes 6.6 of road.
    const float turned = std::clamp(SidewaysWanted() - sideways, -by / 3, by / 3);
    sideways += turned;
    const glm::vec3 along = glm::normalize(drive.PointAt(distanceTravelled + wheelbase / 2) -
                                           drive.PointAt(distanceTravelled - wheelbase / 2));
    const glm::vec3 right(along.z, 0, -along.x);
    place = drive.PointAt(distanceTravelled) + right * sideways;
    // The nose turns with the sideways move, by 18 degrees or so at most.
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
