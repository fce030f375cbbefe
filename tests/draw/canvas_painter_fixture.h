/*
 * Draws the canvases of a test into a target as large as the screen and reads the pixels back; the
 * opaque black background makes blended colours predictable.
 */
#pragma once

#include "engine/draw/canvas_painter.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "tests/ui_engine/canvas_fixture.h"

// Draws canvases without a display.
class CanvasPainterTest : public CanvasTest
{
protected:
    Pixels Draw()
    {
        CanvasView view = painter.PaintScreen();
        view.place.target = MakeRenderTarget("screen", Screen::Size());
        view.place.background = glm::vec4(0, 0, 0, 1);
        renderer.BeginFrame(window.PixelSize());
        renderer.Draw(view);
        return renderer.Read(view.place.target);
    }

    // Members are made in this order, and both the renderer and the painter take the pictures, so
    // these must stand before them.
    Window window{{.headless = true}};
    Pictures pictures{PICTURE_FOLDER};
    Renderer renderer{pictures};
    CanvasPainter painter{pictures};
};
