#pragma once

#include "engine/draw/window.h"

// Tells the game what the player does in a window, and how large the window is.
class WindowInput
{
public:
    explicit WindowInput(Window& window);

    // Once before every frame. Returns what is no input: Quit, Resized, FocusGained and FocusLost.
    std::vector<WindowEvent> Take();

private:
    void FollowSize();

    Window& window;
    bool takesText = false;
};
