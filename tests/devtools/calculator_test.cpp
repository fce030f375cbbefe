/*
 * Checks that formulas typed as text are read and worked out exactly, and that the curves and
 * pictures made from them come out point for point. Evaluate() hands back a value, while
 * WhatIsWrong() turns an Error into its message, or into an empty text if there was none. The
 * plotter tests give variables by position, A first and then B. Pictures are compared as rows of
 * letters made by Rows(), so a failure shows both images as text.
 */
#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "game/devtools/calculator/math_plotter.h"

#include <cmath>
#include <gtest/gtest.h>

using Calculator::Constant;
using Calculator::ContainerList;

static double Evaluate(std::string_view text)
{
    return ContainerList::Read(text).Value();
}

static std::string WhatIsWrong(std::string_view text)
{
    try
    {
        Evaluate(text);
    }
    catch (const Error& error)
    {
        return error.what();
    }
    return "";
}

TEST(Calculator, WorksOutFormulas)
{
    struct Case
    {
        const char* text;
        double value;
    };
    // Values are compared exactly. Operators of one rank go from left to right: 8-2-1 is 5 and not
    // 7, 8/2*2 is 8 and not 2. The remainder keeps the sign of its left side, so -7%4 is -3. A
    // comma parts the arguments of a function but is a decimal point inside plain brackets, which
    // makes min((1,5), 2) the smaller of 1.5 and 2.
    for (auto [text, value] :
         std::initializer_list<Case>{{"", 0},
                                     {" \t", 0},
                                     {"-5", -5},
                                     {"-7%4", -3},
                                     {"2+3*4", 14},
                                     {"2 * ( 3 + 4 ) - 1", 13},
                                     {"8-2-1", 5},
                                     {"8/2*2", 8},
                                     {"2*(-3)", -6},
                                     {"1/0", INFINITY},
                                     {"0.1", double(0.1f)},
                                     // Whatever is missing is 0, and whatever is too much is left out.
                                     {"5*", 0},
                                     {"5+", 5},
                                     {"*5", 0},
                                     {"2 3*4", 2},
                                     {")1", 1},
                                     {".5", 5},
                                     {"3.5", 3.5},
                                     {"3,5", 3.5},
                                     {"pow(2,3)", 8},
                                     {"root(16,2)", 4},
                                     {"log(8,2)", 3},
                                     {"max(pow(2,3),4)", 8},
                                     {"min((1,5), 2)", 1.5},
                                     {"sign(-3)+sign(0)", -1},
                                     {"ceil(1.5)+floor(1.5)", 3},
                                     {"-abs(-2)", -2},
                                     {"sin(0)+cos(0)", 1},
                                     {"abs(1,2,3)", 1}})
        EXPECT_EQ(Evaluate(text), value) << text;
    // NaN equals nothing, not even itself, so these can't stand in the table above. It has to come
    // through min and max from either side, where std::fmin would drop it.
    for (const char* text : {"log(8,1)", "min(0/0,1)", "min(1,0/0)", "max(0/0,1)", "max(1,0/0)"})
        EXPECT_TRUE(std::isnan(Evaluate(text))) << text;
}

TEST(Calculator, SaysWhatIsWrong)
{
    struct Case
    {
        const char* text;
        const char* message;
    };
    // Positions count from 1, and × is quoted whole though UTF-8 stores it in two bytes. A sign
    // may open a part but not follow an operator: 2*-3 fails where 2*(-3) gives -6. Too few
    // arguments are an error, while surplus ones are dropped.
    for (auto [text, message] :
         std::initializer_list<Case>{{"pow (2,3)", "Error in \"pow (2,3)\" at 1: \"p\""},
                                     {"tan(1)", "Error in \"tan(1)\" at 1: \"t\""},
                                     {"1+abs(2+$)", "Error in \"2+$\" at 3: \"$\""}, // of the part that it stands in
                                     {"2×3", "Error in \"2×3\" at 2: \"×\""},
                                     {"2*-3", "Error in \"2*-3\" at 3: \"-\""},
                                     {"pow(2,3", "Closing bracket could not be found!"},
                                     {"(1+2", "Closing bracket could not be found!"},
                                     {"A*2", "constant A was not set"},
                                     {"pow(2)", "pow needs 2 arguments"},
                                     {"sign(0/0)", "What is no number has no sign"}})
        EXPECT_EQ(WhatIsWrong(text), message);

    // Brackets may be 200 deep. Far more of them must end in an Error too, and not in an exhausted
    // stack, which no catch could hold.
    const auto nested = [](int depth) { return std::string(depth, '(') + "7" + std::string(depth, ')'); };
    EXPECT_EQ(Evaluate(nested(200)), 7);
    EXPECT_NE(WhatIsWrong(nested(201)), "");
    EXPECT_NE(WhatIsWrong(nested(100'000)), "");
}

TEST(Calculator, ConstantsMayChange)
{
    ContainerList formula = ContainerList::Read("pow(A,2)+(A*RATE)");
    EXPECT_EQ(formula.ToString(), "(pow((A),(2))+(A*RATE))");
    // Hands over one constant while the others keep what they had: with A 3 and RATE 0.5 the sum
    // is 9 + 1.5, and once A alone becomes 4 it is 16 + 2.
    const auto set = [&](Constant constant) { formula.SetConstants({&constant, 1}); };
    set({"A", 3});
    set({"RATE", 0.5});
    EXPECT_EQ(formula.Value(), 10.5);
    const ContainerList copy = formula;
    set({"A", 4});
    EXPECT_EQ(formula.Value(), 18);
    EXPECT_EQ(copy.Value(), 10.5);
    set({"RATE", {}});
    // An empty value takes the constant back, so the formula can no longer be worked out.
    EXPECT_THROW(formula.Value(), InvalidOperationError);
}

TEST(MathPlotter, ChecksFormulas)
{
    Log::Capture log;
    const float variables[] = {1};
    EXPECT_TRUE(MathPlotter::CheckIfFormulaIsValid("sin(A*5+PI)*RTOD*DTOR", variables));
    EXPECT_EQ(log.Text(), "");
    EXPECT_FALSE(MathPlotter::CheckIfFormulaIsValid("A*B", variables));
    EXPECT_TRUE(log.Has(Severity::Warning, "constant B was not set"));
}

TEST(MathPlotter, SamplesCurves)
{
    const float variables[] = {0, 10};
    // A runs over -1, -0.5, 0, 0.5 and 1 while B stays 10. The last argument is the index of the
    // variable that runs.
    const Curve curve = MathPlotter::PlotCurve("B/A", -1, 1, 0.5f, variables, 0);
    ASSERT_EQ(curve.Keys().size(), 4u); // none at the pole
    EXPECT_EQ(curve.Evaluate(-1), -10);
    EXPECT_EQ(curve.Evaluate(0.5f), 20);
    EXPECT_TRUE(MathPlotter::PlotCurve("1", 2, 1, 1).Keys().empty());
    // Near 1 a float moves in steps of about 1e-7, so adding 1e-9 would never get on from the
    // start.
    for (float step : {0.0f, -1.0f, 1e-9f, NAN})
        EXPECT_THROW(MathPlotter::PlotCurve("1", 1, 2, step), ArgumentError) << step;
}

// A letter a pixel, from the upper row on: red, green, blue, white, or a point for black.
static std::vector<std::string> Rows(const Pixels& pixels)
{
    std::vector<std::string> rows(pixels.size.y);
    for (int y = 0; y < pixels.size.y; ++y)
        for (int x = 0; x < pixels.size.x; ++x)
        {
            const std::uint8_t* pixel = pixels.At(x, y);
            // Red adds 1 to the index, green 2 and blue 4, however faint they are: blue alone
            // gives 4, the letter B, and two colours together give #.
            rows[y] += ".RG#B##W"[(pixel[0] > 0) + (pixel[1] > 0) * 2 + (pixel[2] > 0) * 4];
        }
    return rows;
}

TEST(MathPlotter, DrawsFormulasOverGridAndAxes)
{
    constexpr glm::vec4 red(1, 0, 0, 1), blue(0, 0, 1, 1);
    const MathPlotter::PlotSheet sheet{
        .plotStart = {-2, -1}, .plotEnd = {6, 7}, .width = 8, .gridColor = blue, .gridSpacing = glm::vec2(4, 10)};
    Log::Capture log;
    // One pixel is one unit, with column 0 at A = -2 and the lowest row at -1, so A+1 climbs from
    // corner to corner over grid and axes. The first formula can be read and fails only at A = 0,
    // where 0/0 has no sign.
    const MathPlotter::ColorFormula formulas[] = {
        {red, "sign(0/A)"}, {red, "A+("}, {red, "A+1"}, {red, "5-100*abs(sign(A-2))"}};
    EXPECT_EQ(Rows(MathPlotter::PlotTexture(formulas, sheet)),
              (std::vector<std::string>{"..W...BR", "..W.G.R.", "..W..RB.", "..W.R.B.", "..WR..B.", "..R...B.",
                                        "WRWWWWWW", "R.W...B."}));
    EXPECT_EQ(log.Count(Severity::Error), 2); // one for each that can't be drawn
}

TEST(MathPlotter, LeavesAGapAtAPole)
{
    // A width that 16 workers can't share evenly.
    const MathPlotter::PlotSheet sheet{
        .plotStart = {-5, -5}, .plotEnd = {5, 5}, .width = 10, .axisColor = {0, 0, 0, 1}};
    // 9/A is -9 at A = -1 and 9 at A = 1, both beyond the sheet, and nothing may join them through
    // the columns between. Neighbours within view are joined, which is why column 8 is red in two
    // rows.
    const MathPlotter::ColorFormula formulas[] = {{{1, 0, 0, 1}, "9/A"}};
    EXPECT_EQ(Rows(MathPlotter::PlotTexture(formulas, sheet)),
              (std::vector<std::string>{".......RR.", "........R.", ".........R", "..........", "..........",
                                        "..........", "RR........", "..R.......", "..RR......", "...R......"}));

    Log::Capture log;
    EXPECT_TRUE(MathPlotter::PlotTexture(formulas, {.plotStart = {1, 1}, .plotEnd = {1, 2}}).bytes.empty());
    EXPECT_TRUE(log.Has(Severity::Error, "there is no space for plotting, check plot starts and end"));
}

TEST(MathPlotter, FindsPlacesInTheWindow)
{
    const Area texture{{100, 50}, {300, 250}};
    const glm::vec2 start(-15), end(15, 45);
    // The window counts downwards and the plot upwards, so the upper left corner is (-15, 45). A
    // texture of 100 pixels fills only 100 of the area's 200, which puts its far corner at (200,
    // 150).
    EXPECT_EQ(MathPlotter::WindowPosToPlotPos(glm::vec2(100, 50), texture, 1024, start, end), glm::vec2(-15, 45));
    EXPECT_EQ(MathPlotter::WindowPosToPlotPos(glm::vec2(300, 250), texture, 1024, start, end), glm::vec2(15, -15));
    EXPECT_EQ(MathPlotter::WindowPosToPlotPos(glm::vec2(200, 150), texture, 100, start, end), glm::vec2(15, -15));
    EXPECT_EQ(MathPlotter::PlotRectToString({{100, 50}, {200, 250}}, texture, 1024, start, end),
              "Start: (-15.0000, 45.0000)End: (0.0000, -15.0000)");
}
