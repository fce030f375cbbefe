/*
 * Keeps one set of screen values for the whole program; setters replace them and getters work out
 * their answer when asked.
 */
#include "engine/ui/screen.h"

#include "engine/scene/animator.h"

#include <algorithm>

namespace Screen
{
static glm::vec2 size{1920, 1080};
static float pixelsPerPoint = 1;
static int worldDivisor = 1;
static Area safeArea;
static bool isAllSafe = true;
static bool isSeen = true;

glm::vec2 Size()
{
    return size;
}
float PixelsPerPoint()
{
    return pixelsPerPoint;
}
Area SafeArea()
{
    return isAllSafe ? Area{{0, 0}, size} : safeArea;
}

bool IsSeen()
{
    return isSeen;
}
void SetSeen(bool seen)
{
    isSeen = seen;
    Animator::SetSeen(seen);
}

int WorldDivisor()
{
    return worldDivisor;
}
void SetWorldDivisor(int divisor)
{
    // At least 1, so that dividing by it stays possible.
    worldDivisor = std::max(divisor, 1);
}

void SetSize(glm::vec2 pixels, float newPixelsPerPoint)
{
    size = pixels;
    pixelsPerPoint = newPixelsPerPoint;
    // The old safe area was measured in the old size, so SetSafeArea has to follow SetSize.
    isAllSafe = true;
}

void SetSafeArea(const Area& pixels)
{
    safeArea = pixels;
    isAllSafe = false;
}
} // namespace Screen
