#include "engine/draw/model_design.h"

#include "engine/draw/opaque_color.h"

DESCRIBE(ModelPart)
{
    c.Field("kind", &ModelPart::kind);
    c.Field("at", &ModelPart::at);
    c.Field("size", &ModelPart::size);
    c.Field("turn", &ModelPart::turn);
    c.Field("color", &ModelPart::color, opaqueColor);
    c.Field("second", &ModelPart::second, opaqueColor);
    c.Field("glow", &ModelPart::glow);
    c.Field("paint", &ModelPart::paint);
    c.Field("cut", &ModelPart::cut);
    c.Field("taper", &ModelPart::taper);
    c.Field("sides", &ModelPart::sides);
    c.Field("columns", &ModelPart::columns);
    c.Field("rows", &ModelPart::rows);
    c.Field("gap", &ModelPart::gap);
    c.Field("lit", &ModelPart::lit);
    c.Field("seed", &ModelPart::seed);
    c.Field("line", &ModelPart::line);
    c.Field("dash", &ModelPart::dash);
    c.Field("on", &ModelPart::on);
    c.Field("copies", &ModelPart::copies);
    c.Field("step", &ModelPart::step);
}

std::shared_ptr<const Mesh> ModelDesign::Build(const Size& size) const
{
    std::weak_ptr<const Mesh>& known = built[size];
    if (std::shared_ptr<const Mesh> mesh = known.lock())
        return mesh;
    auto mesh = std::make_shared<Mesh>();
    int number = 0;
    for (const ModelPart& part : parts)
    {
        const int floors = part.on == ModelPart::Place::Floors ? size.floors : 1;
        const float height = part.on == ModelPart::Place::Top ? size.floorHeight * float(size.floors) : 0;
        for (int floor = 0; floor < floors; floor++)
        {
            for (int copy = 0; copy < part.copies; copy++)
            {
                Shape shape = part;
                shape.at += part.step * float(copy) + glm::vec3(0, height + size.floorHeight * float(floor), 0);
                shape.seed += size.seed * 1000 + ++number;
                AddShape(*mesh, shape);
            }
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

void ValueTypeFor<DesignRef>::Copy(void* to, const void* from, const ObjectCopies&) const
{
    *static_cast<DesignRef*>(to) = *static_cast<const DesignRef*>(from);
}
