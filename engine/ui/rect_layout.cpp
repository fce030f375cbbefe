/*
 * Keeps the size and position of rectangles in step with their fields, parents and content. A
 * change only clears flags upwards and drops cached sizes as far as others may depend on them.
 * UpdateLayout then climbs to the root and works down: Arrange has a layout group or PlaceIn place
 * the children, and SetBox marks a rectangle whose size changed, so that its own children follow.
 * Sizes that depend on content come from Measure.
 */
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

// What was added to the place that layout gave it stays, though its parent may have another size by now.
void Rect::FollowObject()
{
    if (!IsMoved())
        return;
    positionVersion = GetObject().PositionVersion();
    // The old anchor counts only while the parent is the one it was taken in. After a change of
    // parent, or where SetBox alone did the placing, it is worked out anew.
    if (const Rect* above = Parent(); !above || above != anchoredIn.Raw())
        anchor = above ? AnchorIn(*above) : glm::vec2(0);
    // With an anchor of 100 and an offset of 10 layout wrote 110; if the object is then moved to
    // 115, the offset becomes 15.
    offset = glm::vec2(GetObject().Local().position) - anchor;
}

// Where the pivot is without an offset, seen from the parent's pivot.
glm::vec2 Rect::AnchorIn(const Rect& parent) const
{
    return parent.Low() + parent.laidOutSize * glm::mix(anchorMin, anchorMax, pivot);
}

bool Rect::OnTreeChanged()
{
    // Cleared before ContentChanged, which tells the parent whenever the cached parts may be out
    // of date.
    childrenCached = false;
    MarkDirty();
    ContentChanged();
    return true;
}

void Rect::OnFieldsChanged()
{
    MarkDirty();
    cachedSizes[0].isValid = cachedSizes[1].isValid = false;
    if (Rect* above = Parent())
    {
        above->MarkDirty();
        above->ContentChanged();
    }
}

void Rect::MarkDirty()
{
    isClean = false;
    // Above a dirty one all are dirty already, or it is switched off and is laid out when it isn't any more.
    for (Rect* rect = this; rect && rect->isTreeClean; rect = rect->Parent())
        rect->isTreeClean = false;
}

void Rect::ContentChanged()
{
    // Without a cached size nobody has asked for it since the last change, and nothing depends on it.
    if (!cachedSizes[0].isValid && !cachedSizes[1].isValid)
        return;
    cachedSizes[0].isValid = cachedSizes[1].isValid = false;
    Rect* above = Parent();
    if (above && (parts.fitter || above->parts.layout || !childrenCached || !above->childrenCached))
    {
        above->MarkDirty();
        above->ContentChanged();
    }
}

// Searches the whole branch, so that a plain object between two rectangles gets one too and the
// chain of parents has no gap.
static bool ShowsUi(const SceneObject& object)
{
    auto isPart = [](const Ref<Component>& part) { return dynamic_cast<RectPart*>(part.Raw()) != nullptr; };
    return Rect::Of(object) || std::ranges::any_of(object.Components(), isPart) ||
           std::ranges::any_of(object.Children(), [](const auto& child) { return ShowsUi(*child); });
}

void Rect::CacheChildren()
{
    if (childrenCached)
        return;
    for (const Ref<SceneObject>& child : GetObject().Children())
        if (!Of(*child) && ShowsUi(*child))
            child->Add<Rect>();
    parts = {};
    for (const Ref<Component>& component : GetObject().Components())
        if (auto part = dynamic_cast<RectPart*>(component.Raw()))
            part->Register(parts);
    children.clear();
    for (const Ref<SceneObject>& child : GetObject().Children())
        if (Rect* rect = Of(*child))
            children.push_back(rect);
    childrenCached = true;
}

void Rect::UpdateLayout() const
{
    if (IsDestroyed())
        return;
    auto& self = const_cast<Rect&>(*this);
    if (Rect* above = Parent())
    {
        // The parent goes first, since its size decides this one's. Its Arrange passes over
        // children that are switched off, so these are placed here.
        above->UpdateLayout();
        if (!GetObject().IsActive())
            self.PlaceIn(*above);
    }
    else
    {
        self.CacheChildren();
        if (parts.canvas)
            parts.canvas->Fit(self);
        else
            self.SetBox(GetObject().Local().position, size);
    }
    self.Arrange();
}

void Rect::Arrange()
{
    if (isTreeClean)
        return;
    CacheChildren();
    // Set before the work, so that a mark made while children are being placed isn't wiped out.
    isTreeClean = true;
    if (!isClean)
    {
        isClean = true;
        if (parts.layout)
            parts.layout->Place(*this);
        else
            for (Rect* child : children)
                if (child->GetObject().IsActive())
                    child->PlaceIn(*this);
    }
    // Needed even if its own children kept their places: the mark may come from further down.
    for (Rect* child : children)
        if (child->GetObject().IsActive())
            child->Arrange();
}

void Rect::PlaceIn(const Rect& parent)
{
    // Has to come before SetBox, which overwrites position and version; a move made from outside
    // would be lost.
    FollowObject();
    CacheChildren();
    // In a parent 400 wide, anchors 0 and 1 with a size of -40 give 360. The width is fitted
    // before the height, which is then measured for the final width.
    glm::vec2 newSize = parent.laidOutSize * (anchorMax - anchorMin) + size;
    for (int axis = 0; axis < 2 && parts.fitter; ++axis)
        if (FitMode mode = parts.fitter->Mode(axis); mode != FitMode::Unconstrained)
        {
            LayoutSize measured = Measure(axis, newSize.x);
            newSize[axis] = mode == FitMode::Min ? measured.min : measured.preferred;
        }
    const glm::vec2 newAnchor = AnchorIn(parent);
    SetBox(newAnchor + offset, newSize);
    anchor = newAnchor;
    anchoredIn = WeakRef(&parent);
}

void Rect::SetBox(glm::vec2 at, glm::vec2 newSize)
{
    newSize = glm::max(newSize, 0.0f);
    if (newSize != laidOutSize)
    {
        laidOutSize = newSize;
        isClean = isTreeClean = false;
    }
    glm::vec3 position = GetObject().Local().position;
    if (glm::vec2(position) != at)
        GetObject().SetLocalPosition({at, position.z});
    // Read after the write, so that IsMoved doesn't take layout's own move for someone else's.
    positionVersion = GetObject().PositionVersion();
    anchoredIn = {};
}

LayoutSize Rect::Measure(int axis, float width)
{
    CachedSize& cached = cachedSizes[axis];
    if (cached.isValid && cached.width == width)
        return cached.size;
    CacheChildren();
    LayoutSize measured;
    if (parts.layout)
        measured = parts.layout->Measure(*this, axis, width);
    for (Graphic* shown = parts.graphic; shown; shown = shown->next)
    {
        LayoutSize other = shown->Measure(axis, width);
        measured = {std::max(measured.min, other.min), std::max(measured.preferred, other.preferred),
                    std::max(measured.share, other.share)};
    }
    if (parts.element)
        parts.element->Override(measured, axis);
    // Comes after Override, so that it holds for its result too: a minimum of 50 with 30 preferred
    // gives 50.
    measured.preferred = std::max(measured.preferred, measured.min);
    cached = {true, width, measured};
    return measured;
}
