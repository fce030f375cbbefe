#pragma once

#include "engine/draw/painter.h"
#include "engine/scene/live_component.h"
#include "engine/ui/graphic.h"

class Pictures;

float WorldScale(const SceneObject& object); // of the object and all its parents together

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

// Lets a canvas draw the world graphics of its object, which add it by themselves.
class WorldGraphicAdapter final : public PaintedGraphic
{
public:
    static void Describe(Class<WorldGraphicAdapter>& c);
    void Paint(Painter& painter, Pictures& pictures, const Area& area) const override;
};
