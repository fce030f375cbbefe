/*
 * Flattens the tree of rectangles below a canvas into one list of graphics, each parent before its
 * children. What a branch inherits travels down in a Group, passed by value, so that a change
 * reaches only what is below it. Canvases with an order above 0 are put aside and collected after
 * the rest. The clips and the matrix of the last Collect serve the other methods, so it has to run
 * before them.
 */
#include "engine/ui/display_list.h"

#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/matrix.hpp>

// The bounds of an area after a transformation.
static Area Transformed(const Area& area, const glm::mat4& by)
{
    // Starts inside out, so that the first corner sets both ends. All four are needed, since a
    // rotation can make any of them the lowest.
    Area moved{glm::vec2(1e30f), glm::vec2(-1e30f)};
    for (glm::vec2 corner : {area.low, {area.low.x, area.high.y}, area.high, {area.high.x, area.low.y}})
    {
        glm::vec2 point = by * glm::vec4(corner, 0, 1);
        moved.low = glm::min(moved.low, point);
        moved.high = glm::max(moved.high, point);
    }
    return moved;
}

void DisplayList::Collect(const Canvas& canvas)
{
    graphics.clear();
    // Place 0 is taken by an empty area, so that a clip of 0 can mean none.
    clips.assign(1, Area());
    const Rect& rect = canvas.GetRect();
    rect.UpdateLayout();
    worldToCanvas = glm::inverse(rect.GetObject().WorldMatrix());
    Collect(rect, Group());
    for (size_t i = 0; i < subCanvases.size(); ++i) // one may hold others
    {
        // Sorted anew at each step, since the last one may have added some: if 2 and 5 wait and 2
        // holds a 3, that comes before 5.
        std::stable_sort(subCanvases.begin() + i, subCanvases.end(),
                         [](const SubCanvas& a, const SubCanvas& b) { return a.order < b.order; });
        // A copy, because Collect may add to the vector and so move its elements.
        const SubCanvas next = subCanvases[i];
        Collect(*next.rect, next.group);
    }
    subCanvases.clear();
}

void DisplayList::Collect(const Rect& rect, Group group)
{
    const Area area{rect.Low(), rect.Low() + rect.laidOutSize};
    if (const CanvasGroup* own = rect.parts.group; own && own->IsEnabled())
    {
        group.alpha = own->ignoresParents ? own->alpha : group.alpha * own->alpha;
        group.blocksTaps = own->blocksTaps && (own->ignoresParents || group.blocksTaps);
    }
    // What can't be seen is still collected while it blocks taps.
    if (!(group.alpha > 0.002f) && !group.blocksTaps)
        return;
    if (const Clip* own = rect.parts.clip; own && own->IsEnabled())
    {
        const glm::vec4 margin = own->margin;
        // The margin runs left, top, right, bottom and y goes up: w raises the lower edge, y
        // brings down the upper one.
        Area clip = Transformed({area.low + glm::vec2(margin.x, margin.w), area.high - glm::vec2(margin.z, margin.y)},
                                ToCanvas(rect));
        // A clip within another shows only what both let through.
        if (group.clip)
            clip = {glm::max(clip.low, clips[group.clip].low), glm::min(clip.high, clips[group.clip].high)};
        group.clip = int(clips.size());
        clips.push_back(clip);
    }
    // Its children may lie outside of it: only its own graphics are skipped when they are clipped away.
    const Graphic* graphic = rect.parts.graphic;
    if (graphic && group.clip && !Transformed(graphic->DrawnArea(area), ToCanvas(rect)).Touches(clips[group.clip]))
        graphic = nullptr;
    for (; graphic; graphic = graphic->next)
        if (graphic->IsEnabled())
            graphics.push_back({graphic, &rect, area, group.alpha, group.blocksTaps, group.clip});
    for (const Rect* child : rect.children)
    {
        if (!child->GetObject().IsActive())
            continue;
        // It keeps the alpha and the taps of its groups, but clip 0 frees it from the clips around
        // it.
        if (const Canvas* own = child->parts.canvas; own && own->order > 0)
            subCanvases.push_back({own->order, child, {group.alpha, group.blocksTaps, 0}});
        else
            Collect(*child, group);
    }
}

glm::mat4 DisplayList::ToCanvas(const Rect& rect) const
{
    return worldToCanvas * rect.GetObject().WorldMatrix();
}

bool DisplayList::IsClippedAt(const Item& shown, glm::vec2 point) const
{
    return IsClipped(shown) && !ClipOf(shown).Contains(ToCanvas(*shown.rect) * glm::vec4(point, 0, 1));
}
