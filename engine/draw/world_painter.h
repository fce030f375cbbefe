#pragma once

#include "engine/draw/view.h"

class Camera;
class Canvas;
class CanvasPainter;
class Pictures;
class Renderer;
class SceneObject;

// Draws what the live cameras see, and the canvases that lie over the whole screen: all of a frame.
class WorldPainter
{
public:
    WorldPainter(Renderer& renderer, Pictures& pictures, CanvasPainter& canvases)
        : renderer(renderer), pictures(pictures), canvases(canvases)
    {
        current = this;
    }
    ~WorldPainter()
    {
        if (current == this)
            current = nullptr;
    }
    WorldPainter(const WorldPainter&) = delete;

    static WorldPainter* Current() { return current; } // none where nobody looks, as in a game without a window

    void Draw();

    // One camera alone, into its target or into the window.
    void Draw(const Camera& camera);

    // A few things alone, as a camera sees them, at the same place of a picture of the same shape: a part of it, 0 to
    // 1, which begins anew. At any time.
    void Draw(const Camera& camera, const std::vector<const SceneObject*>& things, const PictureRef& target,
              const Area& part);

    // A canvas in the world by itself, at any time, over what a picture of its size shows already. It need not be live.
    // Pictures that are seen there alone take no memory afterwards.
    void Draw(const Canvas& canvas, const PictureRef& target);

private:
    void AddLamps(int layers, WorldView& view);
    void AddGraphics(int layers);

    static inline WorldPainter* current = nullptr;

    Renderer& renderer;
    Pictures& pictures;
    CanvasPainter& canvases;
    WorldView view; // keeps its room from frame to frame
};
