/*
 * Holds what the layout groups share, and the components that fit an object to its parent. A group
 * measures itself or places its children by collecting the active ones that aren't ignored, taking
 * off the padding and handing them to the virtual Measure or Arrange of the subclass.
 * LayoutElement and SizeFitter change what a child asks for in MeasureChild. ShrinkToFit and
 * Backdrop work apart from groups: they scale their object after the canvas has been laid out.
 */
#include "engine/ui/layout_group.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_value_types.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

DESCRIBE(LayoutGroup)
{
    c.Extends<RectPart>();
    c.Field("padding", &LayoutGroup::padding, marginType);
    c.Field("align", &LayoutGroup::align, alignmentType);
}

LayoutGroup::Members LayoutGroup::FindMembers(const Rect& rect) const
{
    Members members;
    members.reserve(rect.children.size());
    for (Rect* child : rect.children)
    {
        if (!child->GetObject().IsActive())
            continue;
        child->CacheChildren();
        if (!child->parts.element || !child->parts.element->ignored)
            members.push_back(child);
    }
    return members;
}

void LayoutGroup::Place(Rect& rect) const
{
    if (!IsEnabled())
        return; // all stay where they are
    // Padding is left, top, right, bottom while y goes up, so the low corner takes left and
    // bottom, the high one right and top.
    glm::vec2 low(padding.x, padding.w), high(padding.z, padding.y);
    // The max keeps the inside from turning over: with a width of 100 and 60 on both sides, the
    // right edge would be at 40 and is put at 60, which leaves a width of 0.
    Arrange(FindMembers(rect), {rect.Low() + low, rect.Low() + glm::max(rect.laidOutSize - high, low)});
    // Ignored children aren't among the members, so they get their place from their own anchors
    // here.
    for (Rect* child : rect.children)
        if (child->parts.element && child->parts.element->ignored && child->GetObject().IsActive())
            child->PlaceIn(rect);
}

LayoutSize LayoutGroup::Measure(Rect& rect, int axis, float width) const
{
    // Added back after measuring the inside: with 10 left and right, a width of 200 is measured as
    // 180. The share is passed on unchanged.
    float around = axis == 0 ? padding.x + padding.z : padding.y + padding.w;
    LayoutSize measured = Measure(FindMembers(rect), axis, width - padding.x - padding.z);
    return {measured.min + around, measured.preferred + around, measured.share};
}

bool LayoutGroup::Stretches(const Rect& child, int axis)
{
    return child.anchorMax[axis] != child.anchorMin[axis];
}

LayoutSize LayoutGroup::MeasureChild(Rect& child, int axis, float width)
{
    // Only a child that stretches or has an active fitter on this axis is asked for its content;
    // another one answers with its fixed size, as minimum and preferred alike.
    if (Stretches(child, axis) || (child.parts.fitter && child.parts.fitter->Mode(axis) != FitMode::Unconstrained))
        return child.Measure(axis, width);
    LayoutSize own{child.size[axis], child.size[axis], 0};
    if (child.parts.element)
        child.parts.element->Override(own, axis);
    return own;
}

float LayoutGroup::LengthIn(Rect& child, int axis, float room, float width)
{
    // The size of a stretching child is added to its anchored part: anchors 0 to 1 and a size of
    // -20 in a room of 300 give 280.
    if (Stretches(child, axis))
        return room * (child.anchorMax[axis] - child.anchorMin[axis]) + child.size[axis];
    return MeasureChild(child, axis, width).preferred;
}

void LayoutGroup::SetBox(Rect& child, glm::vec2 low, glm::vec2 size)
{
    // Rect::SetBox takes the place of the pivot: low 100, size 50 and pivot 0.5 give 125.
    child.SetBox(low + size * child.pivot, size);
}

DESCRIBE(LayoutElement)
{
    c.Extends<RectPart>();
    FIELDS(min, preferred, share, ignored);
}

void LayoutElement::Override(LayoutSize& measured, int axis) const
{
    if (min[axis] >= 0)
        measured.min = min[axis];
    if (preferred[axis] >= 0)
        measured.preferred = preferred[axis];
    if (share[axis] >= 0)
        measured.share = share[axis];
    // A minimum of 80 lifts a preferred 50 to 80; code that shares out room relies on this order.
    measured.preferred = std::max(measured.preferred, measured.min);
}

DESCRIBE(SizeFitter)
{
    c.Extends<RectPart>();
    FIELDS(width, height);
}

FitMode SizeFitter::Mode(int axis) const
{
    return !IsEnabled() ? FitMode::Unconstrained : axis == 0 ? width : height;
}

// The size of its parent, which may have no rectangle before the canvas is laid out. None outside of a canvas.
static std::optional<glm::vec2> RoomOf(const SceneObject& object)
{
    const Canvas* canvas = object.FindInParents<Canvas>();
    if (!canvas)
        return {};
    canvas->GetRect().UpdateLayout();
    return object.Need<Rect>().Parent()->Size();
}

DESCRIBE(ShrinkToFit)
{
    c.Extends<Component>();
    FIELDS(content);
}

void ShrinkToFit::Fit()
{
    const std::optional<glm::vec2> room = RoomOf(GetObject());
    if (!room)
        return;
    const glm::vec2 needed = content->Size();
    // Never above 1. A room of 800 by 600 and content of 1000 by 600 give 0.8; the rectangle
    // becomes 1000 by 750, which scaled fills the room again.
    const float scale = std::min({1.0f, room->x / needed.x, room->y / needed.y});
    // Runs each frame, so it leaves the object alone while nothing has changed.
    if (GetObject().Local().scale.x == scale && GetObject().Need<Rect>().Size() == *room / scale)
        return;
    GetObject().Need<Rect>().SetSize(*room / scale);
    GetObject().SetLocalScale(glm::vec3(scale));
}

DESCRIBE(Backdrop)
{
    c.Extends<Component>();
}

void Backdrop::Cover()
{
    const std::optional<glm::vec2> room = RoomOf(GetObject());
    if (!room)
        return;
    // The larger factor covers both axes: 2400 by 1080 in a room of 3000 by 1080 gives 1.25, and
    // the height stands over.
    const glm::vec2 factors = *room / GetObject().Need<Rect>().Size();
    const glm::vec3 scale(glm::max(factors.x, factors.y));
    if (GetObject().Local().scale != scale)
        GetObject().SetLocalScale(scale);
}
