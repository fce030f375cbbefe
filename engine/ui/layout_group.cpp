#include "engine/ui/layout_group.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/place_name.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

DESCRIBE(LayoutGroup)
{
    c.Extends<RectPart>();
    c.Field("padding", &LayoutGroup::padding, marginType);
    c.Field("align", &LayoutGroup::align, placeName);
}

LayoutGroup::Members LayoutGroup::FindMembers(const Rect& rect) const
{
    Members members;
    members.reserve(rect.children.size());
    for (Rect* child : rect.children)
    {
        if (!child->GetObject().IsActive())
            continue;
        child->FindFamily();
        if (!child->parts.element || !child->parts.element->ignored)
            members.push_back(child);
    }
    return members;
}

void LayoutGroup::Place(Rect& rect) const
{
    if (!IsEnabled())
        return; // all stay where they are
    glm::vec2 low(padding.x, padding.w), high(padding.z, padding.y);
    Arrange(FindMembers(rect), {rect.Low() + low, rect.Low() + glm::max(rect.laidOut - high, low)});
    for (Rect* child : rect.children)
        if (child->parts.element && child->parts.element->ignored && child->GetObject().IsActive())
            child->PlaceIn(rect);
}

SizeWish LayoutGroup::Wish(Rect& rect, int axis, float width) const
{
    float around = axis == 0 ? padding.x + padding.z : padding.y + padding.w;
    SizeWish wish = Measure(FindMembers(rect), axis, width - padding.x - padding.z);
    return {wish.min + around, wish.preferred + around, wish.share};
}

bool LayoutGroup::Fills(const Rect& child, int axis)
{
    return child.anchorMax[axis] != child.anchorMin[axis];
}

SizeWish LayoutGroup::WishOf(Rect& child, int axis, float width)
{
    if (Fills(child, axis) || (child.parts.fitter && child.parts.fitter->Mode(axis) != FitMode::Unconstrained))
        return child.WishAlong(axis, width);
    SizeWish own{child.size[axis], child.size[axis], 0};
    if (child.parts.element)
        child.parts.element->Overrule(own, axis);
    return own;
}

float LayoutGroup::LengthIn(Rect& child, int axis, float room, float width)
{
    if (Fills(child, axis))
        return room * (child.anchorMax[axis] - child.anchorMin[axis]) + child.size[axis];
    return WishOf(child, axis, width).preferred;
}

void LayoutGroup::SetBox(Rect& child, glm::vec2 low, glm::vec2 size)
{
    child.SetBox(low + size * child.pivot, size);
}

DESCRIBE(LayoutElement)
{
    c.Extends<RectPart>();
    c.Field("min", &LayoutElement::min);
    c.Field("preferred", &LayoutElement::preferred);
    c.Field("share", &LayoutElement::share);
    c.Field("ignored", &LayoutElement::ignored);
}

void LayoutElement::Overrule(SizeWish& wish, int axis) const
{
    if (min[axis] >= 0)
        wish.min = min[axis];
    if (preferred[axis] >= 0)
        wish.preferred = preferred[axis];
    if (share[axis] >= 0)
        wish.share = share[axis];
    wish.preferred = std::max(wish.preferred, wish.min);
}

DESCRIBE(SizeFitter)
{
    c.Extends<RectPart>();
    c.Field("width", &SizeFitter::width);
    c.Field("height", &SizeFitter::height);
}

FitMode SizeFitter::Mode(int axis) const
{
    return !IsEnabled() ? FitMode::Unconstrained : axis == 0 ? width : height;
}
