#include "engine/scene/path_walk.h"

#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"

#include <algorithm>
#include <cmath>

DESCRIBE(PathWalk)
{
    c.Extends<Component>();
    c.Field("points", &PathWalk::points);
    c.Field("speed", &PathWalk::speed);
    c.Field("corner", &PathWalk::corner);
    c.Field("rest", &PathWalk::rest);
    c.Field("turnSpeed", &PathWalk::turnSpeed);
    c.Field("ahead", &PathWalk::ahead);
}

// Leads from a to b, bent towards the corner.
static void AddBend(std::vector<glm::vec3>& way, glm::vec3 a, glm::vec3 corner, glm::vec3 b)
{
    constexpr int steps = 8;
    for (int i = 0; i <= steps; ++i)
    {
        float t = float(i) / steps;
        way.push_back(glm::mix(glm::mix(a, corner, t), glm::mix(corner, b, t), t));
    }
}

void PathWalk::OnEnable()
{
    way.clear();
    next = 0;
    resting = 0;
    for (size_t i = 0; i < points.size(); ++i)
    {
        const glm::vec3 here = points[i];
        auto towards = [&](glm::vec3 other)
        {
            float length = glm::distance(here, other);
            return length > 0 ? glm::mix(here, other, std::min(corner / length, 0.5f)) : here;
        };
        if (corner > 0)
            AddBend(way, towards(points[(i + points.size() - 1) % points.size()]), here,
                    towards(points[(i + 1) % points.size()]));
        else
            way.push_back(here);
    }
    length = 0;
    for (size_t i = 0; i < way.size(); ++i)
        length += glm::distance(way[i], way[(i + 1) % way.size()]);
    if (length <= 0)
        return;
    GetObject().SetLocalPosition(way.front());
    Go(ahead);
    Turn(1000);
}

void PathWalk::OnUpdate()
{
    if (length <= 0)
        return;
    const float seconds = Time::Delta();
    const bool stands = (resting -= seconds) > 0;
    const bool isAhead = stands || Turn(seconds);
    if (!stands && (isAhead || rest == 0)) // who stands at each point turns before he goes on
        Go(speed * seconds);
    if (Animator* animator = GetObject().Find<Animator>())
        animator->SetFloat("Speed", stands ? 0 : speed);
}

void PathWalk::Go(float distance)
{
    glm::vec3 place = GetObject().Local().position;
    distance = std::fmod(distance, length);
    for (;;)
    {
        const float left = glm::distance(place, way[next]);
        if (left > distance)
        {
            place += (way[next] - place) * (distance / left);
            break;
        }
        place = way[next];
        distance -= left;
        next = (next + 1) % way.size();
        resting = rest;
        if (rest > 0)
            break;
    }
    GetObject().SetLocalPosition(place);
}

bool PathWalk::Turn(float seconds)
{
    glm::vec3 ahead = way[next] - GetObject().Local().position;
    ahead.y = 0;
    if (glm::dot(ahead, ahead) < 1e-8f)
        return true;
    const glm::quat now = GetObject().Local().rotation;
    const glm::quat wanted = glm::quatLookAtLH(glm::normalize(ahead), glm::vec3(0, 1, 0));
    const float apart = glm::degrees(2 * std::acos(std::min(std::abs(glm::dot(now, wanted)), 1.0f)));
    const float turned = turnSpeed * seconds;
    GetObject().SetLocalRotation(apart <= turned ? wanted : glm::slerp(now, wanted, turned / apart));
    return apart <= turned + 1;
}
