#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/rect.h"

#include <algorithm>
#include <glm/common.hpp>

// The half of Rect that lays out: first what a change means for others, then who gets which place.

bool Rect::IsMoved() const
{
    return GetObject().PositionVersion() != positionVersion;
}

void Rect::FollowObject()
{
    if (!IsMoved())
        return;
    positionVersion = GetObject().PositionVersion();
    offset = glm::vec2(GetObject().Local().position) - (Parent() ? AnchorIn(*Parent()) : glm::vec2(0));
}

// Where the pivot is without an offset, seen from the parent's pivot.
glm::vec2 Rect::AnchorIn(const Rect& parent) const
{
    return parent.Low() + parent.laidOut * glm::mix(anchorMin, anchorMax, pivot);
}

bool Rect::OnTreeChanged()
{
    familyKnown = false;
    ArrangeLater();
    ContentChanged();
    return true;
}

void Rect::OnFieldsChanged()
{
    ArrangeLater();
    wishes[0].known = wishes[1].known = false;
    if (Rect* above = Parent())
    {
        above->ArrangeLater();
        above->ContentChanged();
    }
}

void Rect::ArrangeLater()
{
    isArranged = false;
    // One that waits already has told those above, or is switched off and will be looked at when it isn't.
    for (Rect* rect = this; rect && rect->isQuiet; rect = rect->Parent())
        rect->isQuiet = false;
}

void Rect::ContentChanged()
{
    // Where nobody has asked for it since the last change, nobody's place depends on it.
    if (!wishes[0].known && !wishes[1].known)
        return;
    wishes[0].known = wishes[1].known = false;
    Rect* above = Parent();
    if (above && (parts.fitter || above->parts.layout || !familyKnown || !above->familyKnown))
    {
        above->ArrangeLater();
        above->ContentChanged();
    }
}

static bool ShowsUi(const SceneObject& object)
{
    auto isPart = [](const Ref<Component>& part) { return dynamic_cast<RectPart*>(part.Raw()) != nullptr; };
    return Rect::Of(object) || std::ranges::any_of(object.Components(), isPart) ||
           std::ranges::any_of(object.Children(), [](const auto& child) { return ShowsUi(*child); });
}

void Rect::FindFamily()
{
    if (familyKnown)
        return;
    for (const Ref<SceneObject>& child : GetObject().Children())
        if (!Of(*child) && ShowsUi(*child))
            child->Add<Rect>();
    parts = {};
    for (const Ref<Component>& component : GetObject().Components())
        if (auto part = dynamic_cast<RectPart*>(component.Raw()))
            part->Join(parts);
    children.clear();
    for (const Ref<SceneObject>& child : GetObject().Children())
        if (Rect* rect = Of(*child))
            children.push_back(rect);
    familyKnown = true;
}

void Rect::UpdateLayout() const
{
    if (IsDestroyed())
        return;
    auto& self = const_cast<Rect&>(*this);
    if (Rect* above = Parent())
    {
        above->UpdateLayout();
        if (!GetObject().IsActive())
            self.PlaceIn(*above);
    }
    else
    {
        self.FindFamily();
        if (parts.canvas)
            parts.canvas->Fit(self);
        else
            self.SetBox(GetObject().Local().position, size);
    }
    self.Arrange();
}

void Rect::Arrange()
{
    if (isQuiet)
        return;
    FindFamily();
    isQuiet = true;
    if (!isArranged)
    {
        isArranged = true;
        if (parts.layout)
            parts.layout->Place(*this);
        else
            for (Rect* child : children)
                if (child->GetObject().IsActive())
                    child->PlaceIn(*this);
    }
    for (Rect* child : children)
        if (child->GetObject().IsActive())
            child->Arrange();
}

void Rect::PlaceIn(const Rect& parent)
{
    FollowObject();
    FindFamily();
    glm::vec2 newSize = parent.laidOut * (anchorMax - anchorMin) + size;
    for (int axis = 0; axis < 2 && parts.fitter; ++axis)
        if (FitMode mode = parts.fitter->Mode(axis); mode != FitMode::Unconstrained)
        {
            SizeWish wish = WishAlong(axis, newSize.x);
            newSize[axis] = mode == FitMode::Min ? wish.min : wish.preferred;
        }
    SetBox(AnchorIn(parent) + offset, newSize);
}

void Rect::SetBox(glm::vec2 at, glm::vec2 newSize)
{
    newSize = glm::max(newSize, 0.0f);
    if (newSize != laidOut)
    {
        laidOut = newSize;
        isArranged = isQuiet = false;
    }
    glm::vec3 position = GetObject().Local().position;
    if (glm::vec2(position) != at)
        GetObject().SetLocalPosition({at, position.z});
    positionVersion = GetObject().PositionVersion();
}

SizeWish Rect::WishAlong(int axis, float width)
{
    KnownWish& known = wishes[axis];
    if (known.known && known.width == width)
        return known.wish;
    FindFamily();
    SizeWish wish;
    if (parts.layout)
        wish = parts.layout->Wish(*this, axis, width);
    for (Graphic* shown = parts.graphic; shown; shown = shown->next)
    {
        SizeWish other = shown->Wish(axis, width);
        wish = {std::max(wish.min, other.min), std::max(wish.preferred, other.preferred),
                std::max(wish.share, other.share)};
    }
    if (parts.element)
        parts.element->Overrule(wish, axis);
    wish.preferred = std::max(wish.preferred, wish.min);
    known = {true, width, wish};
    return wish;
}
