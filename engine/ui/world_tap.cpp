/*
 * Follows a lone finger from frame to frame; it taps if it began off the UI and never strayed too
 * far from its start.
 */
#include "engine/ui/world_tap.h"

#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"

#include <glm/geometric.hpp>
#include <utility>

float WorldTap::Trembling()
{
    return 5 * Screen::PixelsPerPoint();
}

void WorldTap::Update()
{
    const std::vector<Touch>& touches = Input::Touches();
    const bool isAlone = touches.size() == 1;
    if (isAlone)
        finger = touches.front();
    begun = isAlone && finger.phase == TouchPhase::Began && !Pointer::IsOverUi(finger.finger);
    if (begun)
        start = finger.start;
    if (!isAlone || (start && glm::distance(*start, finger.position) > Trembling()))
        Forget();
    const bool wasDown = std::exchange(isDown, isAlone && finger.phase != TouchPhase::Ended);
    ended = wasDown && !isDown;
    // A second finger also sets ended, but start is forgotten by then, so nothing is tapped.
    tapped = ended && std::exchange(start, std::nullopt).has_value();
}
