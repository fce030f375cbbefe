/*
 * Offers the fields of a model to content and builds its mesh when somebody first asks for it.
 * GetMesh keeps the result and builds again only when the parts or the size differ from those it
 * was built from; AddTriangles takes its triangles from the same mesh.
 */
#include "engine/draw/model.h"

#include "engine/draw/opaque_color.h"

using Paints = decltype(Material::paints);

// Each paint is a field of its own, so that templates can offer them and animations move them.
class PaintField final : public ValueType
{
public:
    explicit PaintField(int index) : index(index) {}

    std::string Name() const override { return opaqueColor.Name(); }
    Json Write(const void* paints) const override
    {
        return opaqueColor.Write(&(*static_cast<const Paints*>(paints))[index]);
    }
    void Read(void* paints, const Json& json, ValueReader& reader) const override
    {
        opaqueColor.Read(&(*static_cast<Paints*>(paints))[index], json, reader);
    }
    void Copy(void* to, const void* from, const ObjectCopies&) const override
    {
        (*static_cast<Paints*>(to))[index] = (*static_cast<const Paints*>(from))[index];
    }

private:
    int index;
};

static const PaintField paintFields[] = {PaintField(0), PaintField(1), PaintField(2),
                                         PaintField(3), PaintField(4), PaintField(5)};

DESCRIBE(Model)
{
    c.Extends<Component>();
    FIELDS(parts, floors, floorHeight, seed, castsShadow, receivesShadow, solid, color, opacity, intensity, glow,
           highlight);
    // All six fields name the whole of paints, and each PaintField picks its element: paint1 is
    // element 0.
    for (const PaintField& paint : paintFields)
        c.Field("paint" + std::to_string(&paint - paintFields + 1), &Model::paints, paint);
}

const Mesh* Model::GetMesh() const
{
    const ModelDesign::Size size{floors, floorHeight, seed};
    // Without parts the mesh stays as it is, which is how one given to SetMesh lasts.
    if (parts && (builtFrom != parts.get() || builtSize != size))
    {
        mesh = BuildMesh();
        builtFrom = parts.get();
        builtSize = size;
    }
    // The bare pointer is good only until the mesh is replaced; BuildMesh hands out a share
    // instead.
    return mesh.get();
}

std::shared_ptr<const Mesh> Model::BuildMesh() const
{
    return parts ? parts->Build({floors, floorHeight, seed}) : mesh;
}

void Model::SetMesh(std::shared_ptr<const Mesh> newMesh)
{
    parts = nullptr;
    // Forgotten so that the same parts, set again later, are built anew and replace this mesh.
    builtFrom = nullptr;
    mesh = std::move(newMesh);
}

void Model::AddTriangles(std::vector<glm::vec3>& corners) const
{
    const Mesh* shape = solid ? GetMesh() : nullptr;
    if (!shape || color.a * opacity < 0.999f) // light and smoke are in nobody's way
        return;
    for (std::uint32_t index : shape->indices)
        corners.emplace_back(GetObject().WorldMatrix() * glm::vec4(shape->vertices[index].position, 1));
}
