#pragma once

#include "engine/draw/world_graphic.h"
#include "engine/scene/gradient.h"

// A line with a colour and a width that may change along it.
class Stroke : public WorldGraphic
{
public:
    static void Describe(Class<Stroke>& c);

    float width = 0.1f;
    float endWidth = -1; // below 0 it is as wide as at its start
    Gradient colors;     // from its start to its end
    std::string picture; // stretched along it

protected:
    void PaintAlong(std::span<const glm::vec3> points, Painter& painter, Pictures& pictures, const Lens& lens) const;
};

//     "Line": { "points": [[0, 0, 0], [4, 0, 0]], "width": 0.2, "colors": [[0, "brass"], [1, "brass 0%"]] }
class Line final : public Stroke
{
public:
    static void Describe(Class<Line>& c);

    std::vector<glm::vec3> points;
    bool inWorld = false; // else they move with the object

    void Paint(Painter& painter, Pictures& pictures, const Lens& lens) const override;
};

// What its object leaves behind where it goes. It starts at the object.
//     "Trail": { "life": 0.4, "width": 0.2, "endWidth": 0 }
class Trail final : public Stroke
{
public:
    static void Describe(Class<Trail>& c);

    float life = 1;       // seconds that a point stays; 0 is for ever
    float spacing = 0.1f; // how far the object goes until it leaves the next one

    void AddPoint(glm::vec3 point); // in the world
    void Clear() { points.clear(); }

    void Paint(Painter& painter, Pictures& pictures, const Lens& lens) const override;

protected:
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    struct Point
    {
        glm::vec3 position;
        double time;
    };
    std::vector<Point> points; // the oldest first
};
