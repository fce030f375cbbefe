#pragma once

#include "engine/scene/component.h"
#include "engine/ui/paint.h"

class Canvas;
class Rect;

// Keeps the content of canvases inside of what neither a notch nor a round corner of the screen hides, and lets wide
// screens show more at the sides instead of less above and below.
class SafeRegionFitter : public Component
{
public:
    static void Describe(Class<SafeRegionFitter>& c);

    void AddCanvas(Canvas& canvas, Rect& content); // fitted by the next Refresh
    void Refresh();

protected:
    void OnLateUpdate() override; // the player resizes the window, or turns the device

private:
    struct FittedCanvas
    {
        Ref<Canvas> canvas;
        Ref<Rect> content;
    };

    bool adjustXAxis = true;
    bool adjustYAxis = true;

    std::vector<FittedCanvas> canvases;
    glm::vec2 lastScreen{0};
    Area lastSafeArea;
};
