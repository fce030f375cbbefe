/*
 * Builds a mesh from a list of parts, repeated by floors and copies, and reads and writes such
 * lists as JSON. Models of the same design and size share one mesh.
 */
#include "engine/draw/model_design.h"

#include "engine/draw/opaque_color.h"

DESCRIBE(ModelPart)
{
    FIELDS(kind, at, size, turn);
    c.Field("color", &ModelPart::color, opaqueColor);
    c.Field("second", &ModelPart::second, opaqueColor);
    FIELDS(glow, paint, cut, taper, sides, columns, rows, gap, lit, seed, line, dash, on, copies, step, stepTurn);
}

static Shape CopyOf(const ModelPart& part, int copy)
{
    Shape shape = part;
    const float turn = part.stepTurn * float(copy);
    // The steps add up first, then the whole is turned around the y axis: a part at (1, 0, 0) with
    // no step and a stepTurn of 90 has copy 1 at (0, 0, -1).
    shape.at = glm::angleAxis(glm::radians(turn), glm::vec3(0, 1, 0)) * (part.at + part.step * float(copy));
    shape.turn.y += turn;
    return shape;
}

std::shared_ptr<const Mesh> ModelDesign::Build(const Size& size) const
{
    // A weak reference, so the map keeps no mesh alive; an expired entry is filled again below.
    std::weak_ptr<const Mesh>& known = built[size];
    if (std::shared_ptr<const Mesh> mesh = known.lock())
        return mesh;
    auto mesh = std::make_shared<Mesh>();
    for (const ModelPart& part : parts)
    {
        const int repeats = part.on == ModelPart::Place::Floors ? size.floors : 1;
        const int firstFloor = part.on == ModelPart::Place::Top ? size.floors : 0;
        for (int i = 0; i < repeats * part.copies; i++)
        {
            Shape shape = CopyOf(part, i % part.copies);
            // Copies run within floors: with 2 copies, i = 3 is copy 1 on floor 1. A part on top
            // starts at the height of all floors.
            shape.at.y += size.floorHeight * float(firstFloor + i / part.copies);
            shape.seed += size.seed * 1000 + i * 7;
            AddShape(*mesh, shape);
        }
    }
    known = mesh;
    return mesh;
}

using DesignRef = std::shared_ptr<const ModelDesign>;

Json ValueTypeFor<DesignRef>::Write(const void* value) const
{
    const DesignRef& design = *static_cast<const DesignRef*>(value);
    return design ? ToJson(design->Parts()) : Json();
}

void ValueTypeFor<DesignRef>::Read(void* value, const Json& json, ValueReader& reader) const
{
    std::vector<ModelPart> parts;
    FromJson(parts, json, reader);
    *static_cast<DesignRef*>(value) = std::make_shared<const ModelDesign>(std::move(parts));
}
