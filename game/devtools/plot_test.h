#pragma once

#include "engine/draw/world_graphic.h"

// Both show six formulas of the plotter.
//     ./play --scene tests/scenes/plot.json

// Shows the plot on all sides of a cube that turns.
class PlotTestCube : public WorldGraphic
{
public:
    static void Describe(Class<PlotTestCube>& c);
    void Paint(Painter& painter, Pictures& pictures, const Lens& lens) const override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    PictureRef plot;
};

// Flat, in the image beside it.
class PlotTestUI : public Component
{
public:
    static void Describe(Class<PlotTestUI>& c);

protected:
    void OnStart() override;
};
