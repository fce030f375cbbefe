/*
 * Samples formulas over a range and turns them into curves or pictures. PlotTexture paints
 * background, grid, axes and graphs in that order, so that later ones cover earlier ones; for each
 * formula, Sample computes a height per column in several threads and DrawGraph joins them.
 * Another group of functions leads back from window positions to the plane.
 */
#include "game/devtools/calculator/math_plotter.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/framework/helpers/line_drawing.h"

#include <cmath>
#include <future>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>
#include <limits>
#include <numbers>

namespace MathPlotter
{
using Calculator::Constant;
using Calculator::ContainerList;
using TextureHelper::DrawLine;

static Constant Variable(int index, float value)
{
    // Index 0 is A and 2 is C. Past 25 come characters that no name in a formula can hold.
    return {std::string(1, char('A' + index)), value};
}

static void SetVariable(ContainerList& formula, int index, float value)
{
    const Constant variable = Variable(index, value);
    formula.SetConstants({&variable, 1});
}

static void SetVariables(ContainerList& formula, std::span<const float> variables)
{
    for (size_t i = 0; i < variables.size(); ++i)
        SetVariable(formula, int(i), variables[i]);
}

void FillCommonConstants(ContainerList& formula)
{
    constexpr float pi = std::numbers::pi_v<float>;
    // None of these names has a single letter, so they can't clash with the variables.
    static const Constant constants[] = {{"PI", pi}, {"DTOR", glm::radians(1.0f)}, {"RTOD", glm::degrees(1.0f)}};
    formula.SetConstants(constants);
}

static ContainerList ReadWithConstants(std::string_view text, std::span<const float> variables)
{
    ContainerList formula = ContainerList::Read(text);
    FillCommonConstants(formula);
    SetVariables(formula, variables);
    return formula;
}

bool CheckIfFormulaIsValid(std::string_view formula, std::span<const float> variables)
{
    try
    {
        // The result doesn't matter, only that nothing throws: 1/0 is valid, while A+B with a
        // single variable isn't, as B has no value.
        ReadWithConstants(formula, variables).Value();
        return true;
    }
    catch (const std::exception& error)
    {
        Log::Warning(error.what());
        return false;
    }
}

Curve PlotCurve(std::string_view text, float startX, float endX, float step, std::span<const float> variables,
                int plottedVariableIndex)
{
    ContainerList formula = ContainerList::Read(text);
    SetVariables(formula, variables);
    std::vector<CurveKey> keys;
    for (float x = startX; x <= endX; x += step)
    {
        // A step that is zero, negative or too small to change x would keep the loop from ending.
        // In float, 16777216 + 1 is still 16777216.
        if (!(x + step > x))
            throw ArgumentError(Format("A step of {0} leads nowhere from {1}", step, x));
        if (plottedVariableIndex != -1)
            SetVariable(formula, plottedVariableIndex, x);
        // Where the formula is infinite or undefined, as 1/A is at 0, the curve simply gets no
        // key.
        if (const float value = float(formula.Value()); std::isfinite(value))
            keys.push_back({x, value});
    }
    return Curve(std::move(keys));
}

// Where the origin lies, in parts of the picture from its lower left corner.
static glm::vec2 RelativeZero(const PlotSheet& sheet)
{
    // From -5 to 15 the origin lies at 5 / 20 = 0.25. The extent must not be 0, which PlotTexture
    // rules out first.
    return -sheet.plotStart / (sheet.plotEnd - sheet.plotStart);
}

// How high the formula stands in each column, in pixels.
static std::vector<double> Sample(const ColorFormula& plotted, const PlotSheet& sheet, std::span<const float> variables)
{
    const ContainerList formula = ReadWithConstants(plotted.formula, variables);
    const glm::vec2 size = glm::abs(sheet.plotEnd - sheet.plotStart), zero = RelativeZero(sheet);
    std::vector<double> heights(size_t(sheet.width));
    // Each worker takes the formula by value, since it sets a variable in it for each column. The
    // heights are shared without a lock, as no two workers write the same column.
    const auto sampleColumns = [&](ContainerList own, int first, int end)
    {
        for (int column = first; column < end; ++column)
        {
            if (plotted.selectedVariableIndex != -1)
                SetVariable(own, plotted.selectedVariableIndex, size.x / sheet.width * column - zero.x * size.x);
            // On the default sheet a value of 0 gives (0 / 30 + 0.5) * 1024 = 512. The width
            // serves as height too, as the picture is square.
            heights[size_t(column)] = (own.Value() / size.y + zero.y) * sheet.width;
        }
    };

    constexpr int workerCount = 16;
    std::vector<std::future<void>> workers; // which are waited for, whatever happens
    for (int i = 0; i < workerCount; ++i)
        workers.push_back(std::async(std::launch::async, sampleColumns, formula, sheet.width * i / workerCount,
                                     sheet.width * (i + 1) / workerCount));
    for (std::future<void>& worker : workers)
        worker.get();
    return heights;
}

static int ToRow(double height)
{
    using Limits = std::numeric_limits<int>;
    // NaN and both infinities go far below the picture. Other heights are clamped before the
    // conversion, which is undefined for what an int can't hold.
    if (!std::isfinite(height))
        return Limits::min();
    return int(std::clamp(std::nearbyint(height), double(Limits::min()), double(Limits::max())));
}

static void DrawGraph(Pixels& grid, const std::vector<double>& heights, glm::vec4 color)
{
    constexpr glm::vec4 green(0, 1, 0, 1); // of columns that are joined to no other
    int previous = 0;
    for (int x = 0; x < grid.size.x; ++x)
    {
        const int row = ToRow(heights[size_t(x)]);
        DrawLine(grid, glm::ivec2(x, row), glm::ivec2(x, row), green);
        // A curve that leaves at the top and comes back from below has a gap there.
        const bool isNear = std::abs(std::int64_t(row) - previous) < grid.size.x;
        // Rows are joined if they are less than a picture apart or on the same side of row 0. At a
        // width of 1024, 1500 and -300 stay apart, while 1000 and 3000 are joined. The difference
        // needs 64 bits, since ToRow may return the lowest int.
        if (x > 0 && (isNear || (row < 0) == (previous < 0)))
            DrawLine(grid, glm::ivec2(x, row), glm::ivec2(x - 1, previous), color);
        previous = row;
    }
}

// Lines across one axis, at all multiples of the spacing.
static void DrawGridLines(Pixels& grid, const PlotSheet& sheet, int axis)
{
    const double spacing = (*sheet.gridSpacing)[axis], start = sheet.plotStart[axis], end = sheet.plotEnd[axis];
    // On an extent of 30, a spacing of 1 is 0.033 and passes, 0.2 is 0.0067 and doesn't. Zero,
    // negative and NaN spacings are turned away here as well.
    if (!(float(spacing / std::abs(end - start)) > 0.01))
        return;
    // Counting multiples keeps rounding errors from adding up. From -15 to 15 at a spacing of 4, i
    // runs from ceil(-3.75) = -3 to 3, for lines at -12 to 12.
    for (double i = std::ceil(std::min(start, end) / spacing); i * spacing <= std::max(start, end); ++i)
    {
        glm::vec2 from(0), to(1);
        from[axis] = to[axis] = float((i * spacing - start) / (end - start));
        DrawLine(grid, from, to, sheet.gridColor);
    }
}

Pixels PlotTexture(std::span<const ColorFormula> formulas, const PlotSheet& sheet, std::span<const float> variables)
{
    if (sheet.plotStart.x == sheet.plotEnd.x || sheet.plotStart.y == sheet.plotEnd.y)
    {
        Log::Error("there is no space for plotting, check plot starts and end");
        return {};
    }

    // Rows go up until the picture is done.
    const int width = sheet.width;
    Pixels grid({width, width});
    for (int y = 0; y < width; ++y)
        DrawLine(grid, glm::ivec2(0, y), glm::ivec2(width - 1, y), sheet.backgroundColor);
    if (sheet.gridSpacing)
    {
        DrawGridLines(grid, sheet, 1);
        DrawGridLines(grid, sheet, 0);
    }
    const glm::vec2 zero = RelativeZero(sheet);
    DrawLine(grid, glm::vec2(0, zero.y), glm::vec2(1, zero.y), sheet.axisColor);
    DrawLine(grid, glm::vec2(zero.x, 0), glm::vec2(zero.x, 1), sheet.axisColor);

    for (const ColorFormula& formula : formulas)
    {
        try
        {
            // Sample is done before DrawGraph starts, so a formula that throws leaves nothing half
            // drawn.
            DrawGraph(grid, Sample(formula, sheet, variables), formula.color);
        }
        catch (const std::exception& error)
        {
            Log::Error(Format("{0} can't be drawn: {1}", formula.formula, error.what()));
        }
    }
    // Turns the picture over, so that the top row comes first. Each swap settles two rows, hence
    // only half are visited; with an odd width the middle one stays.
    for (int y = 0; y < width / 2; ++y)
        std::swap_ranges(grid.At(0, y), grid.At(0, y) + width * 4, grid.At(0, width - 1 - y));
    return grid;
}

glm::vec2 WindowPosToPlotPos(glm::vec2 position, const Area& texture, float textureWidth, glm::vec2 plotStart,
                             glm::vec2 plotEnd)
{
    // With a side of 512 on screen and a plot from -15 to 15, a point 256 right of and 128 below
    // the texture's corner has the parts 0.5 and 0.25. Turning y over makes that 0.75, so the plot
    // position is (0, 7.5).
    glm::vec2 part = (position - texture.low) / std::min(texture.Size().x, textureWidth);
    part.y = 1 - part.y;
    return plotStart + (plotEnd - plotStart) * part;
}

Area WindowPosToPlotPos(const Area& rectangle, const Area& texture, float textureWidth, glm::vec2 plotStart,
                        glm::vec2 plotEnd)
{
    return {WindowPosToPlotPos(rectangle.low, texture, textureWidth, plotStart, plotEnd),
            WindowPosToPlotPos(rectangle.high, texture, textureWidth, plotStart, plotEnd)};
}

std::string PlotRectToString(const Area& rectangle, const Area& texture, int textureWidth, glm::vec2 plotStart,
                             glm::vec2 plotEnd)
{
    const auto toText = [](glm::vec2 corner)
    { return Format("({0}, {1})", ToText(corner.x, "F4"), ToText(corner.y, "F4")); };
    const Area plot = WindowPosToPlotPos(rectangle, texture, float(textureWidth), plotStart, plotEnd);
    return Format("Start: {0}End: {1}", toText(plot.low), toText(plot.high));
}
} // namespace MathPlotter
