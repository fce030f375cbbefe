#pragma once

#include "engine/draw/canvas_painter.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "engine/draw/world_painter.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/ui/screen.h"

#include <benchmark/benchmark.h>

// A world that is drawn as players see it.
struct SeenWorld
{
    SeenWorld() { Screen::SetSize(size); }

    void Frame()
    {
        loop.Step(1.0 / 60);
        renderer.BeginFrame(size);
        painter.Draw();
        window.Swap();
    }

    const glm::ivec2 size{1280, 720};
    FrameLoop loop;
    World world;
    Window window{{.size = size, .headless = true}};
    Pictures pictures{PICTURE_FOLDER};
    Renderer renderer{pictures};
    CanvasPainter canvases{pictures};
    WorldPainter painter{renderer, pictures, canvases};
};
