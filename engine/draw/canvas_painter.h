#pragma once

#include "engine/draw/view.h"
#include "engine/ui/display_list.h"
#include "engine/ui/graphic.h"

#include <deque>

class CanvasCamera;
class Pictures;

// Draws the live canvases of the world.
class CanvasPainter : private GraphicPainter
{
public:
    explicit CanvasPainter(Pictures& pictures) : pictures(pictures) {}

    // As long as one stands nothing changes, and each canvas is collected only once.
    class StandStill
    {
    public:
        explicit StandStill(CanvasPainter& painter) : painter(painter)
        {
            painter.isStandingStill = true;
            painter.collected = 0;
        }
        ~StandStill() { painter.isStandingStill = false; }
        StandStill(const StandStill&) = delete;

    private:
        CanvasPainter& painter;
    };

    // What lies over the whole screen: for a view of the window that is drawn last.
    CanvasView PaintScreen();

    // What one camera shows: canvases that fill its view, and those that stand in the world on its layers. Its view
    // must have its lens already.
    void Paint(const CanvasCamera& camera, WorldView& view);

    // The nearest canvas that fills this camera's view and hides everything behind it, if there is one.
    const Canvas* FindCover(const CanvasCamera& camera);

    // One canvas, for whoever draws it somewhere else, or only a part of it.
    void Paint(const Canvas& canvas, Painter& target, const SceneObject* part = nullptr);

private:
    void Draw(const Image& image, const Area& area) override;
    void Draw(const Label& label, const Area& area) override;
    void Draw(const PaintedGraphic& graphic, const Area& area) override;
    const Picture& FindPicture(const std::string& name);
    const DisplayList& ContentOf(const Canvas& canvas);

    Pictures& pictures;
    bool isStandingStill = false;
    std::deque<std::pair<const Canvas*, DisplayList>> contents; // keep their room from frame to frame
    size_t collected = 0;                                       // so many of them count
    Painter* painter = nullptr;
};
