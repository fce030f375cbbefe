#pragma once

#include "engine/ui/rect.h"

class Image;
class Label;
class Painter;
class PaintedGraphic;

// Who draws what canvases show.
class GraphicPainter
{
public:
    virtual ~GraphicPainter() = default;
    virtual void Draw(const Image& image) = 0;
    virtual void Draw(const Label& label) = 0;
    virtual void Draw(const PaintedGraphic& graphic) = 0;
};

// Something to see in an object's rectangle. An object may have several, one over the other.
class Graphic : public RectPart
{
public:
    static void Describe(Class<Graphic>& c);

    glm::vec4 color{1};
    bool takesTaps = false; // a finger on it doesn't reach what is behind

    virtual SizeWish Wish(int axis, float width) const;
    virtual void Show(GraphicPainter& painter) const = 0;

protected:
    void Join(Rect& rect) override;

private:
    friend class CanvasWalk;
    friend class Rect;
    Graphic* next = nullptr; // on the same object
};

// For a class that draws itself: a plot, a route, a trail.
class PaintedGraphic : public Graphic
{
public:
    virtual void Paint(Painter& painter, const Area& area) const = 0; // in the object's own space
    void Show(GraphicPainter& painter) const override { painter.Draw(*this); }
};
