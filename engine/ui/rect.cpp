/*
 * Keeps the place of a rectangle in its parent and converts points between its own space, the
 * world and the screen. The setters take the current Place, change a part of it and hand the whole
 * to SetPlace, which marks what has to be laid out again. The conversions bring the layout up to
 * date before they use the world matrix, apart from Raycast, which takes it as it stands. RectPart
 * lets other components share the Rect of their object.
 */
#include "engine/ui/rect.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_value_types.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/matrix.hpp>

DESCRIBE(Rect)
{
    c.Extends<Component>();
    // A pointer to a member of RectPlace has that type even when it is reached through Rect, so it
    // is cast to what Field expects here.
    auto own = [](glm::vec2 RectPlace::*field) { return static_cast<glm::vec2 Rect::*>(field); };
    c.Field("at", own(&RectPlace::anchorMin), RectShorthand::at);
    c.Field("size", own(&RectPlace::anchorMin), RectShorthand::size);
    c.Field("margin", own(&RectPlace::anchorMin), RectShorthand::margin);
    c.Field("anchorMin", own(&RectPlace::anchorMin));
    c.Field("anchorMax", own(&RectPlace::anchorMax));
    c.Field("pivot", own(&RectPlace::pivot));
    c.Field("offset", own(&RectPlace::offset));
    // The name "size" belongs to the shorthand; this is the raw value, which is added to the span
    // of the anchors.
    c.Field("extra", own(&RectPlace::size));
}

DESCRIBE(RectPart)
{
    c.Extends<Component>();
}

Rect* Rect::Of(const SceneObject& object)
{
    // Compares the exact type: a component of a class derived from Rect isn't found.
    for (const Ref<Component>& component : object.Components())
        if (Component* raw = component.Raw(); typeid(*raw) == typeid(Rect))
            return static_cast<Rect*>(raw);
    return nullptr;
}

Rect* Rect::Parent() const
{
    const SceneObject* above = GetObject().Parent();
    return above ? Of(*above) : nullptr;
}

Canvas* Rect::GetCanvas() const
{
    const Rect* top = this;
    // The canvas is looked for on the topmost Rect only. An object without a Rect ends the chain.
    while (const Rect* above = top->Parent())
        top = above;
    return top->GetObject().Find<Canvas>();
}

const RectPlace& Rect::Place() const
{
    if (IsMoved())
    {
        UpdateLayout();
        const_cast<Rect*>(this)->FollowObject();
    }
    return *this;
}

void Rect::SetPlace(const RectPlace& place)
{
    // A copy, since the next line overwrites what Place refers to.
    RectPlace before = Place();
    static_cast<RectPlace&>(*this) = place;
    if (place.pivot != before.pivot)
        MarkDirty(); // all that is below counts from it
    if (place.pivot != before.pivot || place.anchorMin != before.anchorMin || place.anchorMax != before.anchorMax)
        anchoredIn = {};
    Rect* above = Parent();
    if (!above || place == before)
        return;
    above->MarkDirty();
    if (place.size != before.size)
        above->ContentChanged();
}

void Rect::SetAnchors(glm::vec2 min, glm::vec2 max)
{
    RectPlace place = Place();
    place.anchorMin = min;
    place.anchorMax = max;
    SetPlace(place);
}

void Rect::SetPivot(glm::vec2 newPivot)
{
    RectPlace place = Place();
    place.pivot = newPivot;
    SetPlace(place);
}

void Rect::SetOffset(glm::vec2 newOffset)
{
    RectPlace place = Place();
    place.offset = newOffset;
    SetPlace(place);
}

void Rect::SetSize(glm::vec2 newSize)
{
    RectPlace place = Place();
    const Rect* above = Parent();
    // Anchors from 0.25 to 0.75 in a parent 400 wide span 200, so a size of 260 is stored as 60.
    // Without a parent it is stored as it is.
    place.size = newSize - (place.anchorMax - place.anchorMin) * (above ? above->Size() : glm::vec2(0));
    SetPlace(place);
}

Area Rect::LocalArea() const
{
    UpdateLayout();
    return {Low(), Low() + laidOutSize};
}

std::optional<glm::vec2> Rect::Raycast(const Ray& ray) const
{
    const glm::mat4 toLocal = glm::inverse(GetObject().WorldMatrix());
    const glm::vec3 origin = toLocal * glm::vec4(ray.origin, 1);
    const glm::vec3 direction = toLocal * glm::vec4(ray.direction, 0);
    // Where the ray meets the plane z = 0: from (0, 0, 10) along (1, 0, -5) it is (2, 0). A ray
    // parallel to the plane divides by zero, and the result that isn't finite becomes nullopt.
    const glm::vec2 point(origin - direction * (origin.z / direction.z));
    bool isThere = std::isfinite(point.x) && std::isfinite(point.y);
    return isThere ? std::optional(point) : std::nullopt;
}

std::optional<glm::vec2> Rect::ScreenToLocal(glm::vec2 pixel) const
{
    UpdateLayout();
    const Canvas* shown = GetCanvas();
    std::optional<Ray> ray = shown ? shown->ScreenToRay(pixel) : std::nullopt;
    return ray ? Raycast(*ray) : std::nullopt;
}

std::optional<glm::vec2> Rect::LocalToScreen(glm::vec2 local) const
{
    UpdateLayout();
    const Canvas* shown = GetCanvas();
    return shown ? shown->WorldToScreen(GetObject().WorldMatrix() * glm::vec4(local, 0, 1)) : std::nullopt;
}

Area Rect::ScreenArea() const
{
    // Starts inside out, so the first corner sets both ends. If no corner has a place on the
    // screen it stays so, and an empty Area is returned.
    Area area = LocalArea(), seen{glm::vec2(1e30f), glm::vec2(-1e30f)};
    for (glm::vec2 corner : {area.low, {area.low.x, area.high.y}, area.high, {area.high.x, area.low.y}})
        if (std::optional<glm::vec2> pixel = LocalToScreen(corner))
        {
            seen.low = glm::min(seen.low, *pixel);
            seen.high = glm::max(seen.high, *pixel);
        }
    return seen.low.x > seen.high.x ? Area() : seen;
}

Rect& RectPart::GetRect() const
{
    Rect* rect = Rect::Of(GetObject());
    // Adds a Rect where the object has none, so a caller always gets one.
    return rect ? *rect : GetObject().Add<Rect>();
}

void RectPart::OnFieldsChanged()
{
    // Asks Of rather than GetRect, so that a changed field doesn't add a Rect.
    if (Rect* rect = Rect::Of(GetObject()))
        rect->OnFieldsChanged();
}
