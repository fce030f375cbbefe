/*
 * Fits the content of registered canvases to the safe area of the screen and chooses how each
 * canvas scales. OnLateUpdate compares the screen with the values kept by the last Refresh, so the
 * work is done only after a change.
 */
#include "game/ui/panels/safe_region_fitter.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen.h"

#include <glm/common.hpp>

DESCRIBE(SafeRegionFitter)
{
    c.Extends<Component>();
    FIELDS(adjustXAxis, adjustYAxis);
}

void SafeRegionFitter::AddCanvas(Canvas& canvas, Rect& content)
{
    canvases.push_back({&canvas, &content});
}

void SafeRegionFitter::OnLateUpdate()
{
    Area safe = Screen::SafeArea();
    if (Screen::Size() != lastScreen || safe.low != lastSafeArea.low || safe.high != lastSafeArea.high)
        Refresh();
}

void SafeRegionFitter::Refresh()
{
    lastScreen = Screen::Size();
    lastSafeArea = Screen::SafeArea();
    // Anchors are fractions of the screen: a safe area that ends at 2280 of 2400 pixels gives
    // 0.95. An axis that isn't adjusted gets the full range from 0 to 1.
    glm::vec2 low = lastSafeArea.low / lastScreen, high = lastSafeArea.high / lastScreen;
    if (!adjustXAxis)
        low.x = 0, high.x = 1;
    if (!adjustYAxis)
        low.y = 0, high.y = 1;

    bool isLandscape = lastScreen.x > lastScreen.y;
    float shorter = glm::min(lastScreen.x, lastScreen.y), longer = glm::max(lastScreen.x, lastScreen.y);
    // 2400 by 1080 has a ratio of 2.22 and is narrow; 1920 by 1080 has 1.78 and is not.
    bool isNarrowDevice = longer / shorter > 1.8f;
    for (auto& [canvas, content] : canvases)
    {
        if (!canvas || !content)
            continue;
        content->SetAnchors(low, high);
        glm::vec2 size = canvas->referenceSize;
        // Turns the reference size to the screen's orientation. Once they agree nothing is
        // swapped, so repeated calls don't flip it back.
        if (isLandscape != (size.x > size.y))
            canvas->referenceSize = {size.y, size.x};
        // Narrow landscape and broad portrait screens keep the reference height, the other two its
        // width. At 2400 by 1080 with a reference of 1920 by 1080 the scale stays 1, and the
        // canvas gains 480 units of width.
        canvas->matchHeight = isLandscape == isNarrowDevice ? 1 : 0;
        canvas->OnFieldsChanged();
    }
    Log::Info(Format("Landsapce: {0}, Narrow: {1}, Ratio: {2}, safe area: {3}, {4} to {5}, {6}", isLandscape,
                     isNarrowDevice, ToText(longer / shorter, "0.00"), lastSafeArea.low.x, lastSafeArea.low.y,
                     lastSafeArea.high.x, lastSafeArea.high.y));
}
