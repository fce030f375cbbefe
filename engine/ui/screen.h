#pragma once

#include "engine/ui/paint.h"

// What the game is seen on: the window, or a picture of its size in headless runs. Pixels, from the lower left corner.
namespace Screen
{
glm::vec2 Size();
float PixelsPerPoint(); // about 2 on a screen with fine pixels: distances of fingers grow with it
Area SafeArea();        // what neither a notch nor a round corner hides
bool IsSeen();          // false where nobody looks, and no picture is taken: what only pleases the eye isn't needed

// The world is drawn with so many times fewer pixels each way, for weak devices. Canvases stay as crisp as they are.
int WorldDivisor();
void SetWorldDivisor(int divisor);

// For the program and for tests. The safe area of a new size is all of it until told otherwise.
void SetSize(glm::vec2 pixels, float pixelsPerPoint = 1);
void SetSafeArea(const Area& pixels);
void SetSeen(bool seen);
} // namespace Screen
