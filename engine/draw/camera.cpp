/*
 * Describes cameras to the scene files, finds them by tag, order or layer, and converts between
 * the world, a viewport and the screen. GetLens builds the matrices anew from the object's place
 * and the fields at each call, so a change counts at once. The conversions all rest on that lens.
 * Two value types write layer masks as names and areas as four numbers.
 */
#include "engine/draw/camera.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/screen.h"

#include <algorithm>

// A mask is written as the names of its layers.
class LayerNames final : public PlainType<int>
{
public:
    std::string Name() const override { return "a list of layers"; }
    Json WriteValue(const int& mask) const override
    {
        Json names = Json::NewArray();
        // A mask of 5 gives the names of layers 0 and 2. Bits of layers without a name are left
        // out.
        for (int i = 0; i < 32; i++)
        {
            if (mask >> i & 1 && !Layers::Name(i).empty())
                names.Add(Layers::Name(i));
        }
        return names;
    }
    bool ReadValue(int& mask, const Json& json, ValueReader& reader) const override
    {
        // The list replaces the default mask and doesn't add to it.
        mask = 0;
        for (const Json& name : json.Elements())
            mask |= 1 << Layers::Read(name, reader);
        return json.IsArray();
    }
};
static const LayerNames layerNames;

// A part of a picture: [left, bottom, right, top], 0 to 1.
class PicturePart final : public PlainType<Area>
{
public:
    std::string Name() const override { return "four numbers: left, bottom, right, top"; }
    Json WriteValue(const Area& area) const override
    {
        return ToJson(std::array{area.low.x, area.low.y, area.high.x, area.high.y});
    }
    bool ReadValue(Area& area, const Json& json, ValueReader&) const override
    {
        // With more or fewer than four numbers the area stays as it was.
        if (json.Elements().size() != 4)
            return false;
        auto number = [&](int i) { return float(json.Elements()[i].AsDouble()); };
        area = {{number(0), number(1)}, {number(2), number(3)}};
        return true;
    }
};
static const PicturePart picturePart;

DESCRIBE(Camera)
{
    c.Extends<Component>();
    FIELDS(orthographic, size, fieldOfView, near, far, order);
    c.Field("layers", &Camera::layers, layerNames);
    FIELDS(background);
    c.Field("viewport", &Camera::viewport, picturePart);
    c.Operation("SetSize", &Camera::SetSize);
}

Camera* Camera::Main()
{
    auto main = std::ranges::find(All(), "MainCamera", [](Camera* camera) { return camera->GetObject().tag; });
    return main == All().end() ? nullptr : *main;
}

std::vector<Camera*> Camera::InOrder()
{
    std::vector<Camera*> cameras = All();
    // Sorts a copy. Cameras of equal order keep their order in the list.
    std::ranges::stable_sort(cameras, {}, &Camera::order);
    return cameras;
}

Camera* Camera::Seeing(std::string_view layer)
{
    auto seeing = std::ranges::find_if(All(), [mask = Layers::Mask(layer)](Camera* c) { return c->layers & mask; });
    return seeing == All().end() ? nullptr : *seeing;
}

glm::vec2 Camera::Pixels() const
{
    return (target ? target->size : Screen::Size()) * viewport.Size();
}

Lens Camera::GetLens() const
{
    // At least one pixel each way, so that an empty window doesn't divide by zero.
    const glm::vec2 pixels = glm::max(Pixels(), 1.0f);
    const float aspect = pixels.x / pixels.y;
    const SceneObject& object = GetObject();
    return orthographic ? Lens::Orthographic(object.Position(), object.Rotation(), size, aspect, near, far)
                        : Lens::Perspective(object.Position(), object.Rotation(), fieldOfView, aspect, near, far);
}

Ray Camera::ScreenToRay(glm::vec2 pixel) const
{
    // From the screen to the part of it that the viewport fills: with a screen 1000 wide and a
    // viewport from 0.5 to 1, pixel 750 is (0.75 - 0.5) / 0.5 = 0.5, its middle.
    return Ray::Through(ViewProjection(), (pixel / Screen::Size() - viewport.low) / viewport.Size());
}

glm::vec3 Camera::WorldToViewport(glm::vec3 point) const
{
    const Lens lens = GetLens();
    const glm::vec4 seen = lens.ViewProjection() * glm::vec4(point, 1);
    const float distance = (lens.view * glm::vec4(point, 1)).z;
    // Dividing by w gives -1 to 1, which becomes 0 to 1. Behind a perspective camera w is negative
    // and the place comes out mirrored, so look at z before using x and y.
    return {(glm::vec2(seen) / seen.w + 1.0f) * 0.5f, distance};
}

std::optional<glm::vec2> Camera::WorldToScreen(glm::vec3 point) const
{
    const glm::vec3 seen = WorldToViewport(point);
    // The way back from ScreenToRay: 0.5 in that viewport is (0.5 + 0.5 * 0.5) * 1000 = 750 again.
    return seen.z > 0 ? std::optional((viewport.low + glm::vec2(seen) * viewport.Size()) * Screen::Size())
                      : std::nullopt;
}

DESCRIBE(CameraFacingBillboard)
{
    c.Extends<Component>();
}

void CameraFacingBillboard::OnStart()
{
    gameCamera = Camera::Main();
}

// Copies the rotation and doesn't aim at the camera's position, so such objects stay parallel to
// each other. Without a main camera at the start they keep their own.
void CameraFacingBillboard::OnLateUpdate()
{
    if (gameCamera)
        GetObject().SetRotation(gameCamera->GetObject().Rotation());
}
