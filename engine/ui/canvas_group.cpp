/*
 * Decides whether an object may be pressed or paid with, by going from it up through its parents
 * and asking the group on each.
 */
#include "engine/ui/canvas_group.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/rect_value_types.h"

DESCRIBE(CanvasGroup)
{
    c.Extends<RectPart>();
    FIELDS(alpha, interactable, blocksTaps, ignoresParents);
}

void CanvasGroup::SetActive(bool on)
{
    alpha = on ? 1.0f : 0.0f;
    interactable = blocksTaps = on;
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object)
{
    // The object's own group counts too, and a disabled one is passed over.
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const auto* group = above->Find<CanvasGroup>(); group && group->IsEnabled())
        {
            // Comes before ignoresParents, which shuts out the groups above but not this one's own
            // refusal.
            if (!group->interactable)
                return false;
            if (group->ignoresParents)
                return true;
        }
    return true;
}

bool CanvasGroup::AllowsPaying(const SceneObject& object)
{
    // Neither IsEnabled nor ignoresParents matters here.
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const auto* group = above->Find<CanvasGroup>(); group && Time::Unscaled() < group->paysFrom)
            return false;
    return true;
}

DESCRIBE(Clip)
{
    c.Extends<RectPart>();
    c.Field("margin", &Clip::margin, marginType);
}
