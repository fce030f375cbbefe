#include "engine/ui/world_tap.h"

#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"

#include <glm/geometric.hpp>
#include <utility>

void WorldTap::Update()
{
    begun = ended = tapped = false;
    const std::vector<Touch>& touches = Input::Touches();
    if (touches.size() != 1)
        return Forget();
    finger = touches.front();
    if (finger.phase == TouchPhase::Began)
    {
        begun = !Pointer::IsOverUi(finger.finger);
        start = begun ? std::optional(finger.position) : std::nullopt;
    }
    const float trembling = 5 * Screen::PixelsPerPoint();
    if (start && glm::distance(*start, finger.position) > trembling)
        Forget();
    ended = finger.phase == TouchPhase::Ended;
    if (ended)
        tapped = std::exchange(start, std::nullopt).has_value();
}
