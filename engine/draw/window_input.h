#pragma once

#include "engine/draw/window.h"

// Tells the game what the player does in a window, and how large the window is.
class WindowInput
{
public:
    explicit WindowInput(Window& window);

    // Once before every frame. Returns what is for the program: Quit, Resized and Uncovered.
    std::vector<WindowEvent> HandleEvents();

private:
    void UpdateScreenSize();
    void FeelMovement();
    void FollowWriter();

    Window& window;
    bool acceptsText = false;
    glm::vec2 caret{0};
    glm::vec2 position{0}; // of the window
    glm::vec2 speed{0};    // points a second
};
