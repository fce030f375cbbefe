/*
 * Scales its object evenly so that its rectangle covers that of its parent.
 */
#include "engine/ui/backdrop.h"

#include "engine/core/value_types.h"
#include "engine/ui/canvas.h"

#include <glm/common.hpp>

DESCRIBE(Backdrop)
{
    c.Extends<Component>();
}

void Backdrop::Cover()
{
    const Canvas* canvas = GetObject().FindInParents<Canvas>();
    if (!canvas)
        return;
    canvas->GetRect().UpdateLayout(); // what is above may have no rectangle before
    const Rect& rect = GetObject().Need<Rect>();
    const glm::vec2 factors = rect.Parent()->Size() / rect.Size();
    // The larger factor leaves no gap: 100 x 100 in a parent of 200 x 100 has factors 2 and 1, and
    // grows by 2.
    const glm::vec3 scale(glm::max(factors.x, factors.y));
    if (GetObject().Local().scale != scale)
        GetObject().SetLocalScale(scale);
}
