#pragma once

#include "engine/ui/rect.h"

class Image;
class Label;
class Painter;
class Pictures;
class PaintedGraphic;

// Draws what canvases show.
class GraphicPainter
{
public:
    virtual ~GraphicPainter() = default;
    virtual void Draw(const Image& image, const Area& area) = 0;
    virtual void Draw(const Label& label, const Area& area) = 0;
    virtual void Draw(const PaintedGraphic& graphic, const Area& area) = 0;
};

// Something to see in an object's rectangle. An object may have several, one over the other.
class Graphic : public RectPart
{
public:
    static void Describe(Class<Graphic>& c);

    glm::vec4 color{1};
    bool takesTaps = false; // a finger on it doesn't reach what is behind,
    virtual bool LetsThrough(const SceneObject* /*behind*/, glm::vec2 /*pixel*/) const { return false; } // but for this

    virtual LayoutSize Measure(int axis, float width) const; // a height may depend on the width
    virtual void Draw(GraphicPainter& painter, const Area& area) const = 0;
    virtual Area DrawnArea(const Area& area) const { return area; } // may reach beyond its rectangle

    void OnFieldsChanged() override;

protected:
    void Register(RectParts& parts) override;

private:
    friend class Rect;
    friend class DisplayList;
    Graphic* next = nullptr; // on the same object
};

// For classes that draw themselves: a plot, a route.
class PaintedGraphic : public Graphic
{
public:
    virtual void Paint(Painter& painter, Pictures& pictures, const Area& area) const = 0; // in the object's own space
    void Draw(GraphicPainter& painter, const Area& area) const override { painter.Draw(*this, area); }
};
