/*
 * Each frame counts down the rest, turns the object towards the path and then moves it on. The
 * place is kept only as a distance along the closed path, from which position and direction are
 * worked out anew.
 */
#include "engine/scene/path_walk.h"

#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"

#include <algorithm>
#include <cmath>

DESCRIBE(PathWalk)
{
    c.Extends<Component>();
    FIELDS(points, speed, corner, rest, turnSpeed, start);
}

void PathWalk::OnEnable()
{
    path = Polyline::Rounded(points, corner, true);
    if (path.Length() <= 0)
        return;
    distance = std::fmod(start, path.Length());
    // Only who appears exactly at the first point rests there before he sets out.
    resting = distance == 0 ? rest : 0;
    GetObject().SetLocalPosition(path.PointAt(distance));
    Turn(1000);
}

void PathWalk::OnUpdate()
{
    if (path.Length() <= 0)
        return;
    const float seconds = Time::Delta();
    const bool stands = (resting -= seconds) > 0;
    // Who stands doesn't turn yet, as Turn is skipped. Without a rest he turns while he goes.
    const bool isAhead = stands || Turn(seconds);
    if (!stands && (isAhead || rest == 0)) // who stands at each point turns before he goes on
        Go(speed * seconds);
    if (Animator* animator = GetObject().Find<Animator>())
        animator->SetFloat("Speed", stands ? 0 : speed);
}

void PathWalk::Go(float by)
{
    const float next = path.NextPoint(distance);
    // The step ends at the point and what is left of it is dropped: from 5.9 a step of 0.2 stops
    // at 6.
    if (rest > 0 && distance + by >= next)
    {
        distance = next;
        resting = rest;
    }
    else
        distance += by;
    distance = std::fmod(distance, path.Length());
    GetObject().SetLocalPosition(path.PointAt(distance));
}

bool PathWalk::Turn(float seconds)
{
    glm::vec3 ahead = path.DirectionAt(distance);
    // Without the height the object stays upright on a slope.
    ahead.y = 0;
    if (glm::dot(ahead, ahead) < 1e-8f)
        return true;
    const glm::quat now = GetObject().Local().rotation;
    const glm::quat wanted = glm::quatLookAtLH(glm::normalize(ahead), glm::vec3(0, 1, 0));
    // A quaternion and its negative are the same rotation, hence abs; min keeps a dot product
    // rounded above 1 from making acos NaN.
    const float apart = glm::degrees(2 * std::acos(std::min(std::abs(glm::dot(now, wanted)), 1.0f)));
    const float turned = turnSpeed * seconds;
    // 90 degrees apart with 36 allowed goes 0.4 of the way.
    GetObject().SetLocalRotation(apart <= turned ? wanted : glm::slerp(now, wanted, turned / apart));
    return apart <= turned + 1;
}
