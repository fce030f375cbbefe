/*
 * Steps a world and draws it into a headless window, frame by frame. Each frame moves the world,
 * paints it at the current divisor and swaps the window; if it adapts, the time this took goes to
 * the detail, from which the next frame gets its divisor.
 */
#pragma once

#include "engine/draw/canvas_painter.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "engine/draw/world_detail.h"
#include "engine/draw/world_painter.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/ui/screen.h"

#include <benchmark/benchmark.h>
#include <chrono>

// A world that is drawn as players see it.
struct SeenWorld
{
    explicit SeenWorld(glm::ivec2 size = {1280, 720}) : size(size) { Screen::SetSize(size); }

    void Frame()
    {
        const auto start = std::chrono::steady_clock::now();
        loop.Step(1.0 / 60);
        renderer.BeginFrame(size, detail.Divisor());
        painter.Draw();
        window.Swap();
        if (adapts)
            detail.Note(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }

    const glm::ivec2 size;
    bool adapts = false; // draws less of the world where it takes too long
    FrameLoop loop;
    World world;
    Window window{{.size = size, .headless = true}};
    // The order of these members matters: the renderer and both painters are built from members
    // above them.
    Pictures pictures{PICTURE_FOLDER};
    Renderer renderer{pictures};
    WorldDetail detail;
    CanvasPainter canvases{pictures};
    WorldPainter painter{renderer, pictures, canvases};
};
