/*
 * Makes the content of a scroll view as long as all its elements, but creates objects only for
 * those in view. Init sizes the content and runs Update, which each late update repeats: it works
 * out the first placement from the scroll position, fits the number of rows and calls Show for
 * placements that have just come into view.
 */
#include "game/ui/widgets/pooled_scroll_rect.h"

#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/scroll_view.h"

#include <cmath>

DESCRIBE(PooledScrollRect)
{
    c.Extends<Component>();
    FIELDS(ElementSize, Template);
}

void PooledScrollRect::Init(int newCount, Setup newSetup)
{
    count = newCount;
    setup = std::move(newSetup);
    const ScrollView& view = GetObject().Need<ScrollView>();
    RectPlace place = view.content->Place();
    place.size[view.vertical] = ElementSize * float(count);
    view.content->SetPlace(place);
    Update();
    // Update sets up just the placements that are new to it, but another setup may have come for
    // the same ones.
    Refresh();
}

void PooledScrollRect::Refresh()
{
    for (int i = 0; i < int(rows.size()); ++i)
        Show(first + i);
}

void PooledScrollRect::Update()
{
    const ScrollView& view = GetObject().Need<ScrollView>();
    const float length = view.GetRect().Size()[view.vertical];
    // A view of 500 with elements of 100 takes 6 rows, since a partly scrolled one cuts a row at
    // both ends.
    const int wanted = std::min(int(std::ceil(length / ElementSize)) + 1, count);

    const glm::vec2 position = view.NormalizedPosition();
    const float passed = view.vertical ? 1 - position.y : position.x;
    const float hidden = std::max(ElementSize * float(count) - length, 0.0f);
    // With 20 such elements 1500 are hidden; halfway, 750 have passed and the first is 7. It ends
    // at 14, so that the last of the 6 rows stays within the count.
    const int newFirst = std::clamp(int(passed * hidden / ElementSize), 0, count - wanted);

    const int before = std::exchange(first, newFirst);
    // Another number of rows shifts the remainders, so all are set up. Otherwise, going from first
    // 7 to 8 with 6 rows, only 13 is new; it takes row 1, which 7 has left.
    const bool isAnotherNumber = wanted != int(rows.size());
    for (; int(rows.size()) > wanted; rows.pop_back())
        rows.back()->Destroy();
    while (int(rows.size()) < wanted)
    {
        rows.push_back(&Instantiate(*Template, &view.content->GetObject()));
        rows.back()->name = Template->name + "_" + ToText(rows.size(), "00");
    }
    for (int placement = first; placement < first + wanted; ++placement)
        if (isAnotherNumber || placement < before || placement >= before + wanted)
            Show(placement);
}

void PooledScrollRect::Show(int placement)
{
    SceneObject& row = *rows[placement % rows.size()];
    const bool vertical = GetObject().Need<ScrollView>().vertical;
    Rect& rect = *Rect::Of(row);
    RectPlace place = rect.Place();
    // The flag is index and value at once: rows hang from the top edge, 1, and go down, or start
    // at the left edge, 0, and go right.
    place.anchorMin[vertical] = place.anchorMax[vertical] = place.pivot[vertical] = vertical;
    place.offset[vertical] = ElementSize * float(vertical ? -placement : placement);
    rect.SetPlace(place);
    setup(row, placement);
}
