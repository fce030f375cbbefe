/*
 * Turns descriptions of shapes and bands into triangles at the end of a mesh. A shape is first
 * built around the origin with y up, in a mesh of its own, and then added through a matrix made
 * from its position and turns. Flat faces get corners of their own so that edges stay hard, while
 * a sphere shares its corners for smooth shading. Bands skip that step: their pieces go straight
 * into the target in the coordinates of the points, and the bounds are updated once at the end.
 */
#include "engine/draw/shapes.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <random>

static constexpr float fullTurn = 6.2831853f;

// Builds one shape around the origin; AddShape puts it into its place.
class ShapeBuilder
{
public:
    // Keeps a reference, so the shape must outlive the builder. The same seed gives the same lit
    // panes again; 0 and 1 give the same sequence, as this generator replaces a seed of 0 by 1.
    explicit ShapeBuilder(const Shape& shape) : shape(shape), half(shape.size * 0.5f), random(unsigned(shape.seed)) {}

    // Good for one call, because the mesh is moved out.
    Mesh Build()
    {
        switch (shape.kind)
        {
        case Shape::Kind::Box:
            Column(BoxOutline());
            break;
        case Shape::Kind::Cylinder:
            Column(RoundOutline());
            break;
        case Shape::Kind::Sphere:
            Sphere();
            break;
        case Shape::Kind::Wedge:
            Wedge();
            break;
        case Shape::Kind::Plane:
            // This order of corners makes the normal point up.
            Face({{-half.x, 0, -half.z}, {-half.x, 0, half.z}, {half.x, 0, half.z}, {half.x, 0, -half.z}}, shape.color);
            break;
        case Shape::Kind::Wall:
            Panes([&](glm::vec2 low, glm::vec2 high) { Pane(low, high); });
            break;
        case Shape::Kind::Pencil:
            Panes([&](glm::vec2 low, glm::vec2 high) { Outline(low, high); });
            break;
        case Shape::Kind::Awning:
            Awning();
            break;
        }
        return std::move(mesh);
    }

private:
    // Corners so that (b - a) × (c - a) points out.
    void Face(std::initializer_list<glm::vec3> corners, glm::vec3 color, float glow = -1)
    {
        Face(std::span(corners.begin(), corners.size()), color, glow);
    }

    // Corners must form a flat, convex outline, since they are joined as a fan from the first. A
    // negative glow stands for the shape's own, so that 0 can mean none.
    void Face(std::span<const glm::vec3> corners, glm::vec3 color, float glow = -1)
    {
        glm::vec3 normal(0);
        // Summing over the whole fan still gives a direction when some corners coincide, as on the
        // walls of a cone.
        for (std::size_t i = 2; i < corners.size(); i++)
            normal += glm::cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        // Drops faces without area, such as the lid of a cone or the front of a wedge that starts
        // at the ground. Normalizing their zero normal would give NaN.
        if (glm::dot(normal, normal) < 1e-16f)
            return;
        normal = glm::normalize(normal);
        auto first = std::uint32_t(mesh.vertices.size());
        for (const glm::vec3& corner : corners)
            Vertex(corner, normal, color, glow < 0 ? shape.glow : glow);
        // Four corners give 0, 1, 2 and 0, 2, 3, counted from first.
        for (std::uint32_t i = 2; i < corners.size(); i++)
            mesh.indices.insert(mesh.indices.end(), {first, first + i - 1, first + i});
    }

    void Vertex(glm::vec3 position, glm::vec3 normal, glm::vec3 color, float glow)
    {
        // Clamping comes before the cast, as a value beyond a byte has no defined result; adding
        // 0.5 rounds, so 0.5 becomes 128.
        mesh.vertices.push_back({position, normal, glm::u8vec3(glm::clamp(color, 0.0f, 1.0f) * 255.0f + 0.5f), glow,
                                 std::uint8_t(shape.paint)});
    }

    std::vector<glm::vec2> BoxOutline() const
    {
        // A cut of the full shorter half makes corners coincide, and Face drops the walls between
        // them.
        float cut = std::clamp(shape.cut, 0.0f, std::min(half.x, half.z));
        if (cut <= 0)
            return {{half.x, half.z}, {-half.x, half.z}, {-half.x, -half.z}, {half.x, -half.z}};
        return {{half.x, half.z - cut},  {half.x - cut, half.z},  {cut - half.x, half.z},  {-half.x, half.z - cut},
                {-half.x, cut - half.z}, {cut - half.x, -half.z}, {half.x - cut, -half.z}, {half.x, cut - half.z}};
    }

    std::vector<glm::vec2> RoundOutline() const
    {
        std::vector<glm::vec2> outline;
        int sides = std::max(shape.sides, 3);
        for (int i = 0; i < sides; i++)
        {
            // The half step centres one side on +x. Four sides have corners at 45, 135, 225 and
            // 315 degrees, so a size of 2 is only about 1.41 wide.
            float angle = fullTurn * (float(i) + 0.5f) / float(sides);
            outline.push_back({half.x * std::cos(angle), half.z * std::sin(angle)});
        }
        return outline;
    }

    // Walls over an outline on the ground, with a lid and a floor.
    void Column(const std::vector<glm::vec2>& outline)
    {
        float top = shape.size.y;
        // A taper of 0 gives straight walls, 0.25 a lid of three quarters the width, and 1 a
        // point.
        float keep = 1 - std::clamp(shape.taper, 0.0f, 1.0f);
        std::vector<glm::vec3> lid, floor;
        for (std::size_t i = 0; i < outline.size(); i++)
        {
            glm::vec2 a = outline[i];
            glm::vec2 b = outline[(i + 1) % outline.size()];
            // Points outwards only if the outline runs from +x towards +z, as both outlines do.
            Face({{b.x, 0, b.y}, {a.x, 0, a.y}, {a.x * keep, top, a.y * keep}, {b.x * keep, top, b.y * keep}},
                 shape.color);
            floor.push_back({a.x, 0, a.y});
            lid.push_back({a.x * keep, top, a.y * keep});
        }
        // In the outline's own order a face looks down, which suits the floor; the lid has to run
        // the other way.
        std::reverse(lid.begin(), lid.end());
        Face(lid, shape.color);
        Face(floor, shape.color);
    }

    void Sphere()
    {
        int around = std::max(shape.sides, 4);
        int up = std::max(around / 2, 2);
        auto first = std::uint32_t(mesh.vertices.size());
        for (int row = 0; row <= up; row++)
        {
            float tilt = fullTurn * 0.5f * float(row) / float(up);
            // The last corner of a row repeats the first, so the quads below need no wrapping
            // around. With 8 sides there are 5 rows of 9 corners.
            for (int i = 0; i <= around; i++)
            {
                float angle = fullTurn * float(i) / float(around);
                glm::vec3 out(std::sin(tilt) * std::cos(angle), -std::cos(tilt), std::sin(tilt) * std::sin(angle));
                // Raised by one radius, the sphere stands on the ground instead of being centred
                // on it. Dividing by the half size keeps normals upright to a stretched surface,
                // and the lower limit avoids division by zero when it is flat.
                Vertex((out + glm::vec3(0, 1, 0)) * half, glm::normalize(out / glm::max(half, 1e-6f)), shape.color,
                       shape.glow);
            }
        }
        for (int row = 0; row < up; row++)
        {
            for (int i = 0; i < around; i++)
            {
                std::uint32_t a = first + std::uint32_t(row * (around + 1) + i);
                std::uint32_t above = a + std::uint32_t(around) + 1;
                mesh.indices.insert(mesh.indices.end(), {a, above, above + 1, a, above + 1, a + 1});
            }
        }
    }

    void Wedge()
    {
        float back = shape.size.y;
        // The side at -z has this share of the height at +z: 0 makes a ramp down to the ground, 1
        // a box.
        float front = back * std::clamp(shape.taper, 0.0f, 1.0f);
        float x = half.x, z = half.z;
        Face({{-x, 0, -z}, {-x, front, -z}, {x, front, -z}, {x, 0, -z}}, shape.color);
        Face({{x, 0, z}, {x, back, z}, {-x, back, z}, {-x, 0, z}}, shape.color);
        Face({{-x, 0, z}, {-x, back, z}, {-x, front, -z}, {-x, 0, -z}}, shape.color);
        Face({{x, 0, -z}, {x, front, -z}, {x, back, z}, {x, 0, z}}, shape.color);
        Face({{-x, front, -z}, {-x, back, z}, {x, back, z}, {x, front, -z}}, shape.color);
        Face({{-x, 0, z}, {-x, 0, -z}, {x, 0, -z}, {x, 0, z}}, shape.color);
    }

    // Calls draw with the lower and upper corner of each pane, row by row from the ground. Pane
    // takes a random number on each call, so another order would light other panes.
    template <class Draw>
    void Panes(Draw draw)
    {
        int columns = std::max(shape.columns, 1);
        int rows = std::max(shape.rows, 1);
        glm::vec2 room = glm::vec2(shape.size) / glm::vec2(columns, rows);
        // Each pane gives up half the gap on every side. A width of 6 in 3 columns with a gap of
        // 0.2 makes panes 1.6 wide and 0.4 apart. A single pane fills the whole wall.
        glm::vec2 free = room * (columns * rows > 1 ? shape.gap * 0.5f : 0.0f);
        for (int row = 0; row < rows; row++)
        {
            for (int column = 0; column < columns; column++)
            {
                glm::vec2 low = glm::vec2(column, row) * room - glm::vec2(half.x, 0);
                draw(low + free, low + room - free);
            }
        }
    }

    void Pane(glm::vec2 low, glm::vec2 high)
    {
        // The remainder is 0 to 999, so lit at 0 lights no pane, 1 lights all, and 0.25 those that
        // draw 0 to 249.
        bool isLit = float(random() % 1000) < shape.lit * 1000;
        Face({{low, 0}, {low.x, high.y, 0}, {high, 0}, {high.x, low.y, 0}}, isLit ? shape.color : shape.second,
             isLit ? shape.glow : 0);
    }

    void Outline(glm::vec2 low, glm::vec2 high)
    {
        glm::vec2 corners[] = {low, {low.x, high.y}, high, {high.x, low.y}, low};
        for (int i = 0; i < 4; i++)
            Stroke(corners[i], corners[i + 1]);
    }

    void Stroke(glm::vec2 from, glm::vec2 to)
    {
        float length = glm::length(to - from);
        if (length <= 0)
            return;
        // Strokes at both ends, so that corners are closed.
        int strokes = shape.dash > 0 ? std::max(1, int(std::lround((length / shape.dash + 0.7f) / 1.7f))) : 1;
        // Stretches the dash so that strokes and gaps of 0.7 dashes fill the length exactly. A
        // length of 10 with a dash of 1 gets 6 strokes of 10 / 9.5, about 1.05 each.
        float dash = length / (float(strokes) + 0.7f * float(strokes - 1));
        glm::vec2 along = (to - from) / length;
        glm::vec2 side = glm::vec2(along.y, -along.x) * (shape.line * 0.5f);
        for (int i = 0; i < strokes; i++)
        {
            glm::vec2 a = from + along * (dash * 1.7f * float(i));
            glm::vec2 b = a + along * dash;
            Face({{a + side, 0}, {a - side, 0}, {b - side, 0}, {b + side, 0}}, shape.color);
        }
    }

    // Hangs from the wall at z = 0 and slopes out towards -z, with a flap over the lowest 30
    // percent of its height.
    void Awning()
    {
        int stripes = std::max(shape.columns, 1);
        float top = shape.size.y;
        float flap = top * 0.3f;
        for (int i = 0; i < stripes; i++)
        {
            float a = shape.size.x * float(i) / float(stripes) - half.x;
            float b = shape.size.x * float(i + 1) / float(stripes) - half.x;
            glm::vec3 color = i % 2 ? shape.second : shape.color;
            float z = -shape.size.z;
            Face({{a, flap, z}, {a, top, 0}, {b, top, 0}, {b, flap, z}}, color);
            Face({{a, 0, z}, {a, flap, z}, {b, flap, z}, {b, 0, z}}, color);
            Face({{b, flap, z}, {b, top, 0}, {a, top, 0}, {a, flap, z}}, color * 0.6f); // from below
        }
    }

    const Shape& shape;
    glm::vec3 half;
    std::minstd_rand random;
    Mesh mesh;
};

void AddShape(Mesh& mesh, const Shape& shape)
{
    // The matrices apply to a point in reverse: it turns around z, then x, then y, and moves last.
    // Angles are in degrees.
    glm::mat4 place = glm::translate(glm::mat4(1), shape.at);
    place = glm::rotate(place, glm::radians(shape.turn.y), glm::vec3(0, 1, 0));
    place = glm::rotate(place, glm::radians(shape.turn.x), glm::vec3(1, 0, 0));
    place = glm::rotate(place, glm::radians(shape.turn.z), glm::vec3(0, 0, 1));
    mesh.Add(ShapeBuilder(shape).Build(), place);
}

// A piece of a band between two points, with the ends cut along the given directions.
static void AddBandPiece(Mesh& mesh, glm::vec3 from, glm::vec3 to, glm::vec3 fromSide, glm::vec3 toSide,
                         glm::vec3 color)
{
    auto first = std::uint32_t(mesh.vertices.size());
    // The normal is straight up even where the band slopes.
    for (const glm::vec3& corner : {from - fromSide, to - toSide, to + toSide, from + fromSide})
        mesh.vertices.push_back({corner, {0, 1, 0}, glm::u8vec3(glm::clamp(color, 0.0f, 1.0f) * 255.0f + 0.5f)});
    mesh.indices.insert(mesh.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

// Half the width, level and at right angles to the way; height is ignored. A way of (0, 0, 2) with
// width 3 gives (1.5, 0, 0), and a vertical one gives zero.
static glm::vec3 SideOf(glm::vec3 along, float width)
{
    float length = glm::length(glm::vec2(along.x, along.z));
    return length > 0 ? glm::vec3(along.z, 0, -along.x) * (width * 0.5f / length) : glm::vec3(0);
}

// The cut that two pieces share where they meet.
static glm::vec3 SideBetween(glm::vec3 before, glm::vec3 after, float width)
{
    // Both directions are normalized so that the longer piece does not pull the cut towards
    // itself.
    glm::vec3 side = SideOf(glm::normalize(before) + glm::normalize(after), width);
    // This is the cosine of half the turn. At a right angle it is 0.71, so the cut grows by 1.41
    // and the band keeps its width. Turns of 120 degrees or more would at least double it, and
    // take the plain side instead.
    float widen = glm::dot(side, SideOf(after, 1)) / (width * 0.25f);
    return widen > 0.5f ? side / widen : SideOf(after, width); // a turn on the spot has no common cut
}

void AddBand(Mesh& mesh, std::span<const glm::vec3> points, const Band& band)
{
    float walked = 0; // since the last dash began
    float period = band.dash + std::max(band.gap, 0.0f);
    for (std::size_t i = 0; i + 1 < points.size(); i++)
    {
        glm::vec3 from = points[i];
        glm::vec3 along = points[i + 1] - from;
        float length = glm::length(along);
        // A repeated point has no direction, and its zero length would be divided by below.
        if (length <= 0)
            continue;
        glm::vec3 side = SideOf(along, band.width);
        if (band.dash <= 0)
        {
            // The piece before computes its end from the same two directions, so both meet without
            // a gap. The open ends of the band are cut square.
            glm::vec3 start = i > 0 ? SideBetween(from - points[i - 1], along, band.width) : side;
            glm::vec3 end =
                i + 2 < points.size() ? SideBetween(along, points[i + 2] - points[i + 1], band.width) : side;
            AddBandPiece(mesh, from, points[i + 1], start, end, band.color);
            continue;
        }
        // Begins before the segment to carry on the pattern. With dash 3 and gap 2, a first
        // segment of 7 leaves walked at 2, so the next starts at -2 and draws the remaining 1 of
        // that dash.
        for (float at = -walked; at < length; at += period)
        {
            float a = std::max(at, 0.0f);
            float b = std::min(at + band.dash, length);
            // Fails for a dash that ended before this segment, when the segment begins inside a
            // gap.
            if (a < b)
                AddBandPiece(mesh, from + along * (a / length), from + along * (b / length), side, side, band.color);
        }
        walked = std::fmod(walked + length, period);
    }
    // The pieces were written straight into the vertices, so the bounds have to catch up here.
    mesh.UpdateBounds();
}
