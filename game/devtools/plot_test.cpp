/*
 * Plots the same six formulas for two components when they start. One paints the picture on the
 * six sides of a turning cube, the other hands it to the Image on its object.
 */
#include "game/devtools/plot_test.h"

#include "engine/loop/time.h"
#include "engine/ui/image.h"
#include "game/devtools/calculator/math_plotter.h"

#include <glm/gtc/matrix_transform.hpp>

static PictureRef PlotSixFormulas()
{
    static const MathPlotter::ColorFormula formulas[] = {
        {{0, 1, 0, 1}, "-abs(0.1*A*A+sin(A*5)-5)"},    {{0, 1, 0.9130526f, 1}, "0.1*A*A+sin(A*5+PI)-5"},
        {{1, 0, 0.6009512f, 1}, "sin(A*5)-(1/(A*A))"}, {{1, 0, 0.04724216f, 1}, "sin(A*5 + PI)-(1/(A*A))"},
        {{0, 0.1934497f, 1, 1}, "-(1/(A*A)*5) * 10"},  {{0, 0.1934497f, 1, 1}, "(1/(A*A)*5) * 10"},
    };
    return MakePicture("plot", MathPlotter::PlotTexture(formulas, {.gridSpacing = glm::vec2(1)}));
}

DESCRIBE(PlotTestCube)
{
    c.Extends<Component>();
}

void PlotTestCube::OnStart()
{
    plot = PlotSixFormulas();
}

void PlotTestCube::OnUpdate()
{
    // Scaled by the frame's time, so it turns 50 degrees a second at any frame rate, a full turn
    // in 7.2 seconds.
    const glm::quat step = glm::angleAxis(glm::radians(50 * Time::Delta()), glm::normalize(glm::vec3(1)));
    GetObject().SetRotation(GetObject().Rotation() * step);
}

void PlotTestCube::Paint(Painter& painter, Pictures&, const Lens& lens) const
{
    if (!plot)
        return;
    constexpr glm::vec3 turns[] = {{0, 0, 0}, {0, 90, 0}, {0, 180, 0}, {0, 270, 0}, {90, 0, 0}, {270, 0, 0}};
    for (const glm::vec3 turn : turns)
    {
        const glm::mat4 side = GetObject().WorldMatrix() * glm::mat4_cast(glm::quat(glm::radians(turn)));
        // Column 2 is the side's z axis and column 3 the cube's centre; the side's middle lies
        // half a unit outward.
        const glm::vec3 outward = -side[2], middle = glm::vec3(side[3]) + outward * 0.5f;
        if (glm::dot(outward, lens.Position() - middle) <= 0)
            continue; // it looks away
        painter.SetTransform(glm::translate(side, {0, 0, -0.5f}));
        painter.Draw(*plot, {glm::vec2(-0.5f), glm::vec2(0.5f)});
    }
    // Back to identity, or later drawing would keep the last side's transform.
    painter.SetTransform(glm::mat4(1));
}

DESCRIBE(PlotTestUI)
{
    c.Extends<Component>();
}

void PlotTestUI::OnStart()
{
    GetObject().Need<Image>().SetPicture(PlotSixFormulas());
}
