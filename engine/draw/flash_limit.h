#pragma once

#include "engine/scene/component.h"

// Light that comes and goes again and again can hurt whoever looks at it. So whatever is bright and large asks first:
// on each object there is one flash a second of the player's time, however fast the game goes and he taps.
class FlashLimit final : public Component
{
public:
    static void Describe(Class<FlashLimit>& c);

    static bool TryFlash(SceneObject& on);

private:
    double next = 0;
};
