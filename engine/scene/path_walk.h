#pragma once

#include "engine/scene/polyline.h"
#include "engine/scene/scene_object.h"

// Moves its object along points in its parent's space, round and round: cars about the block, people to and fro. The
// object looks where it goes, and its Animator is told how fast it is: "Speed".
//     "PathWalk": { "points": [[0, 0, 0], [20, 0, 0], [20, 0, 20], [0, 0, 20]], "speed": 5, "corner": 3 }
//     "PathWalk": { "points": [[0, 0, 0], [6, 0, 0]], "speed": 1.2, "rest": 4 }
class PathWalk : public Component
{
public:
    static void Describe(Class<PathWalk>& c);

    std::vector<glm::vec3> points; // after the last one it goes on with the first
    float speed = 1;
    float corner = 0;      // how far from a point it begins to turn
    float rest = 0;        // seconds that it stands at each point
    float turnSpeed = 360; // degrees a second
    float start = 0;       // how far along the path it appears

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Go(float by);
    bool Turn(float seconds); // true once it looks ahead

    Polyline path; // closed, with its corners rounded
    float distance = 0;
    float resting = 0; // seconds left
};
