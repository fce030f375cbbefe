/*
 * Gives graphics their defaults: no size of their own, and a notice to the rectangle when fields
 * change.
 */
#include "engine/ui/graphic.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"

DESCRIBE(Graphic)
{
    c.Extends<RectPart>();
    FIELDS(color, takesTaps);
}

LayoutSize Graphic::Measure(int, float) const
{
    return {};
}

void Graphic::OnFieldsChanged()
{
    if (Rect* rect = Rect::Of(GetObject()))
        rect->ContentChanged();
}

void Graphic::Register(RectParts& parts)
{
    // Cleared first, or registering again would bring old followers along.
    next = nullptr;
    Graphic** last = &parts.graphic;
    while (*last)
        last = &(*last)->next;
    *last = this;
}
