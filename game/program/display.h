#pragma once

#include "engine/draw/canvas_painter.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window_input.h"
#include "engine/draw/world_painter.h"
#include "game/program/options.h"

// The window with all that is seen in it, and what the player does there.
class Display
{
public:
    explicit Display(const ProgramOptions& options);

    bool HandleInput(); // false when the player closed the window
    void Draw();
    void SaveScreenshot(const std::string& file);
    void RememberWindow() const; // it opens there the next time

private:
    void Paint();

    Window window;
    WindowInput input;
    Pictures pictures;
    Renderer renderer;
    CanvasPainter canvases;
    WorldPainter world;
};
