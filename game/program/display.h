#pragma once

#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "game/program/options.h"

// The window with all that is drawn in it, and what the player does there.
class Display
{
public:
    explicit Display(const ProgramOptions& options);

    bool TakeInput(); // false when the player closed the window
    void Draw();
    void SaveScreenshot(const std::string& file);

private:
    void FollowWindow();

    Window window;
    Pictures pictures;
    Renderer renderer;
};
