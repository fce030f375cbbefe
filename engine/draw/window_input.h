#pragma once

#include "engine/draw/window.h"

// Tells the game what the player does in a window, and how large the window is.
class WindowInput
{
public:
    explicit WindowInput(Window& window);

    // Once before every frame. Returns what is no input: Quit, Resized, FocusGained and FocusLost.
    std::vector<WindowEvent> HandleEvents();

private:
    void UpdateScreenSize();

    Window& window;
    bool acceptsText = false;
};
