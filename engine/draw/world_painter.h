#pragma once

#include "engine/draw/view.h"

class Camera;
class CanvasPainter;
class Pictures;
class Renderer;

// Draws what the live cameras see, and the canvases that lie over the whole screen: all of a frame.
class WorldPainter
{
public:
    WorldPainter(Renderer& renderer, Pictures& pictures, CanvasPainter& canvases)
        : renderer(renderer), pictures(pictures), canvases(canvases)
    {
    }

    void Draw();

    // One camera alone, into its target or into the window.
    void Draw(const Camera& camera);

private:
    void AddLight(const Camera& camera);
    void AddModels(int layers);
    void AddLamps(int layers);
    void AddGraphics(int layers);

    Renderer& renderer;
    Pictures& pictures;
    CanvasPainter& canvases;
    WorldView view; // keeps its room from frame to frame
};
