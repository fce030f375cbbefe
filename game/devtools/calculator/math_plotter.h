#pragma once

#include "engine/scene/curve.h"
#include "engine/ui/paint.h"
#include "engine/ui/picture.h"
#include "game/devtools/calculator/container_list.h"

// Draws formulas. Their variables are a list of values for the constants A, B and so on, one of which may run along the
// horizontal axis: that of the given index, or none at -1.
namespace MathPlotter
{
struct ColorFormula
{
    glm::vec4 color{1};
    std::string formula;
    int selectedVariableIndex = 0;
};

// The part of the plane that a plot shows, and what lies below its formulas.
struct PlotSheet
{
    glm::vec2 plotStart{-15}; // lower left corner
    glm::vec2 plotEnd{15};
    int width = 1024; // and height, in pixels
    glm::vec4 backgroundColor{0, 0, 0, 1};
    glm::vec4 axisColor{1};
    glm::vec4 gridColor{0.5f, 0.5f, 0.5f, 1};
    std::optional<glm::vec2> gridSpacing; // leaves out lines that would stand closer than a hundredth of the width
};

void FillCommonConstants(Calculator::ContainerList& formula); // PI, and DTOR and RTOD from degrees to radians and back

// Whether it can be read and evaluated; says in the log why not.
bool CheckIfFormulaIsValid(std::string_view formula, std::span<const float> variables = {});

// Knows no common constants, and throws what is wrong with the formula.
Curve PlotCurve(std::string_view formula, float startX, float endX, float step, std::span<const float> variables = {},
                int plottedVariableIndex = -1);

// Says in the log which formulas can't be drawn, and draws the others. No pixels where there is no room.
Pixels PlotTexture(std::span<const ColorFormula> formulas, const PlotSheet& sheet,
                   std::span<const float> variables = {});

// From a window, where y goes down, to the plot that it shows as a square in `texture`.
glm::vec2 WindowPosToPlotPos(glm::vec2 position, const Area& texture, float textureWidth, glm::vec2 plotStart,
                             glm::vec2 plotEnd);
Area WindowPosToPlotPos(const Area& rectangle, const Area& texture, float textureWidth, glm::vec2 plotStart,
                        glm::vec2 plotEnd);
std::string PlotRectToString(const Area& rectangle, const Area& texture, int textureWidth, glm::vec2 plotStart,
                             glm::vec2 plotEnd);
} // namespace MathPlotter
