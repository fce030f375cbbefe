#pragma once

#include "engine/core/value_type.h"
#include "engine/draw/shapes.h"

#include <map>
#include <memory>

// A shape of a model that grows by floors.
struct ModelPart : Shape
{
    MEMBER_ENUM(Place, Base, Floors, Top); // once at the bottom, once on every floor, or on top of the last one

    static void Describe(Class<ModelPart>& c);

    Place on = Place::Base;
    int copies = 1; // each is a step away from the one before,
    glm::vec3 step{0};
    float stepTurn = 0; // and so many degrees further around the middle of the model
};

// The shapes that a model is built from, as content lists them. All who use it share it, and the meshes made of it.
class ModelDesign
{
public:
    struct Size
    {
        int floors = 1;
        float floorHeight = 3;
        int seed = 0; // decides which windows are lit

        auto operator<=>(const Size&) const = default;
    };

    explicit ModelDesign(std::vector<ModelPart> parts) : parts(std::move(parts)) {}
    const std::vector<ModelPart>& Parts() const { return parts; }
    std::shared_ptr<const Mesh> Build(const Size& size) const; // the same one again, as long as somebody holds it

private:
    std::vector<ModelPart> parts;
    mutable std::map<Size, std::weak_ptr<const Mesh>> built;
};

template <>
struct ValueTypeFor<std::shared_ptr<const ModelDesign>> : AssignableType<std::shared_ptr<const ModelDesign>>
{
    std::string Name() const override { return "a list of shapes"; }
    Json Write(const void* value) const override;
    void Read(void* value, const Json& json, ValueReader& reader) const override;
};
