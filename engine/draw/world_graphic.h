#pragma once

#include "engine/draw/live_component.h"
#include "engine/draw/painter.h"
#include "engine/ui/graphic.h"

class Pictures;

float ScaleOf(const SceneObject& object); // how many units of the world are one of its own

// Something flat that isn't a model: lines, trails, particles, texts. Cameras see it in the world; below a canvas it is
// a part of what that shows.
class WorldGraphic : public LiveComponent<WorldGraphic>
{
public:
    virtual void Paint(Painter& painter, Pictures& pictures, const Lens& lens) const = 0; // where it is in the world

    bool IsOnCanvas() const { return onCanvas; }

protected:
    void OnCreate() override;

private:
    bool onCanvas = false;
};

// Shows the world graphics of its object on a canvas. They bring it along.
class CanvasGuest final : public PaintedGraphic
{
public:
    static void Describe(Class<CanvasGuest>& c);
    void Paint(Painter& painter, Pictures& pictures, const Area& area) const override;
};
