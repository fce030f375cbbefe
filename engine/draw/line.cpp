/*
 * Paints lines and trails through the same path: each gathers points in the world, and PaintAlong
 * gives them width and colour by their place in the list. A trail gathers its points in
 * OnLateUpdate and drops those past their life.
 */
#include "engine/draw/line.h"

#include "engine/draw/pictures.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"

DESCRIBE(Stroke)
{
    c.Extends<Component>();
    FIELDS(width, endWidth, colors, picture);
}

DESCRIBE(Line)
{
    c.Extends<Stroke>();
    FIELDS(points, inWorld);
}

DESCRIBE(Trail)
{
    c.Extends<Stroke>();
    FIELDS(life, spacing);
}

void Stroke::PaintAlong(std::span<const glm::vec3> points, Painter& painter, Pictures& pictures, const Lens& lens) const
{
    const float scale = WorldScale(GetObject());
    std::vector<LinePoint> line;
    for (std::size_t i = 0; i < points.size(); i++)
    {
        // Goes by count, not by length: the second of 5 points is at 0.25 however far away it
        // lies. A single point divides by 1 and gets 0.
        const float part = float(i) / float(std::max<std::size_t>(points.size() - 1, 1));
        const float wide = endWidth < 0 ? width : glm::mix(width, endWidth, part);
        line.push_back({points[i], wide * scale, colors.Evaluate(part)});
    }
    painter.Draw(line, lens, picture.empty() ? nullptr : pictures.Find(picture).get());
}

void Line::Paint(Painter& painter, Pictures& pictures, const Lens& lens) const
{
    std::vector<glm::vec3> placed = points;
    if (!inWorld)
    {
        for (glm::vec3& point : placed)
            point = GetObject().WorldMatrix() * glm::vec4(point, 1);
    }
    PaintAlong(placed, painter, pictures, lens);
}

void Trail::AddPoint(glm::vec3 point)
{
    points.push_back({point, Time::Now()});
}

// Otherwise a trail that is enabled again elsewhere would stretch from its old place to the new
// one.
void Trail::OnDisable()
{
    Stroke::OnDisable();
    Clear();
}

void Trail::OnLateUpdate()
{
    if (life > 0)
        std::erase_if(points, [this](const Point& point) { return Time::Now() - point.time > life; });
    const glm::vec3 here = GetObject().Position();
    // At a spacing of 0.1 and a scale of 2, the object has to move 0.2 before the next point.
    if (points.empty() || glm::distance(points.back().position, here) >= spacing * WorldScale(GetObject()))
        AddPoint(here);
}

void Trail::Paint(Painter& painter, Pictures& pictures, const Lens& lens) const
{
    // Begins at the object itself and goes back from the newest point, so the line stays attached
    // between two points and endWidth falls on the oldest.
    std::vector<glm::vec3> way{GetObject().Position()};
    for (auto point = points.rbegin(); point != points.rend(); ++point)
        way.push_back(point->position);
    PaintAlong(way, painter, pictures, lens);
}
