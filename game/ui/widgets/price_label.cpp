/*
 * Colours a price and the words beside it by whether a warning colour is given, and greys the
 * control around them.
 */
#include "game/ui/widgets/price_label.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"

DESCRIBE(PriceLabel)
{
    c.Extends<Component>();
    FIELDS(words);
}

void PriceLabel::Mark(const glm::vec4* warning)
{
    Label& label = GetObject().Need<Label>();
    // Taken once, before the first change; later the label may already show the warning.
    if (!usualColor)
        usualColor = label.color;
    label.color = warning ? *warning : *usualColor;
    // Under a warning the words turn white instead of taking its colour. They keep their own
    // opacity.
    for (const Ref<Label>& word : words)
        word->color = glm::vec4(warning ? glm::vec3(1) : glm::vec3(*usualColor), word->color.a);
    if (Control* button = GetObject().FindInParents<Control>())
        button->SetGrey(warning != nullptr);
}
