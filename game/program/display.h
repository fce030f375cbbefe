#pragma once

#include "engine/draw/canvas_painter.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window_input.h"
#include "engine/draw/world_detail.h"
#include "engine/draw/world_painter.h"
#include "game/program/options.h"

#include <chrono>

// The window with all that is seen in it, and what the player does there.
class Display
{
public:
    explicit Display(const ProgramOptions& options);

    bool HandleInput(); // begins a frame; false when the player closed the window
    void Draw();
    bool IsOutdated() const { return isOutdated; } // the window has changed since it was drawn
    void SaveScreenshot(const std::string& file);
    void RememberWindow() const; // it opens there the next time
    void Raise() { window.Raise(); }
    void AllowDarkScreen(bool allowed) { window.AllowDarkScreen(allowed); }

private:
    void Paint(float worldDivisor);

    Window window;
    WindowInput input;
    Pictures pictures;
    Renderer renderer;
    WorldDetail detail;
    CanvasPainter canvases;
    WorldPainter world;
    std::chrono::steady_clock::time_point frameBegan;
    bool isOutdated = true;
};
