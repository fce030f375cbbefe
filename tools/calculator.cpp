// Works out formulas, or draws them: what a price or an income comes to, before it goes into the tables.
#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/devtools/calculator/math_plotter.h"
#include "game/framework/helpers/text_utils.h"

#include <cmath>
#include <cstdio>

using Calculator::Constant;
using Calculator::ContainerList;

static constexpr const char* help =
    R"(calculator FORMULA... [NAME=VALUE...]
calculator --plot FILE.png [--from X,Y] [--to X,Y] FORMULA...

Formulas know + - * / % and brackets, PI, DTOR and RTOD (from degrees to radians and back), and
pow(x,y) root(x,n) log(x,base) min(a,b) max(a,b) abs(x) sign(x) ceil(x) floor(x) sin(x) cos(x).
Other names in capital letters get their values behind the formula; in a plot, A runs along the axis.
    calculator '60*pow(1.12,A)' A=25
    calculator --plot price.png --from 0,0 --to 100,1000 '60*pow(1.12,A)'
)";

struct NamedColor
{
    const char* name;
    glm::vec4 color;
};
// Formulas take these in turn, so a seventh one is orange again. The name is printed beside the
// formula as the key to the picture.
static constexpr NamedColor colors[] = {
    {"orange", {1, 0.55f, 0.1f, 1}}, {"cyan", {0.2f, 0.85f, 1, 1}},   {"green", {0.35f, 0.9f, 0.3f, 1}},
    {"pink", {1, 0.45f, 0.75f, 1}},  {"yellow", {1, 0.9f, 0.25f, 1}}, {"violet", {0.65f, 0.5f, 1, 1}},
};

struct Order
{
    std::vector<std::string> formulas;
    std::vector<Constant> constants;
    // If this is empty, values are printed and nothing is drawn.
    std::string plotFile;
    MathPlotter::PlotSheet sheet;
};

// The values in NAME=VALUE and the parts of points go through here as well, with the common
// constants alone. So A=5*5 is 25, but B=A+1 can't refer to an A given before it.
static double Evaluate(const std::string& text, std::span<const Constant> constants = {})
{
    ContainerList formula = ContainerList::Read(text);
    MathPlotter::FillCommonConstants(formula);
    formula.SetConstants(constants);
    return formula.Value();
}

static glm::vec2 ReadPoint(const std::string& text)
{
    const std::vector<std::string> parts = StringHelper::Parameterize(text);
    if (parts.size() != 2)
        throw ArgumentError(Format("\"{0}\" is no point such as 0,10", text));
    return {Evaluate(parts[0]), Evaluate(parts[1])};
}

static Order ReadOrder(std::span<char*> arguments)
{
    Order order;
    for (size_t i = 0; i < arguments.size(); ++i)
    {
        const std::string argument = arguments[i];
        // Moves the index of the loop on, so that the word behind an option isn't read again as a
        // formula. The message names the option, which was copied before.
        const auto value = [&]() -> std::string
        {
            if (++i == arguments.size())
                throw ArgumentError(Format("{0} needs a value", argument));
            return arguments[i];
        };
        // Options are compared first, then whatever has an equals sign is a constant, and all the
        // rest is a formula: -5+2, and even --help, which main looks for there.
        if (argument == "--plot")
            order.plotFile = value();
        else if (argument == "--from")
            order.sheet.plotStart = ReadPoint(value());
        else if (argument == "--to")
            order.sheet.plotEnd = ReadPoint(value());
        else if (const size_t equals = argument.find('='); equals != argument.npos)
            order.constants.push_back({argument.substr(0, equals), Evaluate(argument.substr(equals + 1))});
        else
            order.formulas.push_back(argument);
    }
    return order;
}

// With the seven digits that single precision has, as formulas read their numbers.
static std::string Rounded(double value)
{
    // 0.1 in single precision is about 0.1000000015; seven digits make it 0.1 again.
    const std::string text = ToText(value, "G7");
    // Reads the rounded text back and writes it anew in ToText's own form; a text that can't be
    // read is returned as it is.
    return TryParseInvariantCulture::Double(text, value) ? ToText(value) : text;
}

// Up to ten lines: 1, 10, 100 and so on apart.
static float Spacing(float from, float to)
{
    // From 0 to 100 the logarithm is 2 and the lines are 10 apart, ten squares in all. From 0 to
    // 250 it is about 2.4, rounded up to 3, and they are 100 apart.
    return std::pow(10.0f, std::ceil(std::log10(std::abs(to - from))) - 1);
}

// False means that there is no picture or that something was logged as an error on the way, even
// if the file has been written.
static bool Plot(Order& order)
{
    if (!order.constants.empty())
        throw ArgumentError(Format("In a plot, the value of {0} belongs into the formula", order.constants[0].name));
    MathPlotter::PlotSheet& sheet = order.sheet;
    sheet.gridSpacing = {Spacing(sheet.plotStart.x, sheet.plotEnd.x), Spacing(sheet.plotStart.y, sheet.plotEnd.y)};
    std::vector<MathPlotter::ColorFormula> formulas;
    for (const std::string& formula : order.formulas)
        formulas.push_back({colors[formulas.size() % std::size(colors)].color, formula});
    const Pixels pixels = MathPlotter::PlotTexture(formulas, sheet);
    if (pixels.bytes.empty() || !SavePng(order.plotFile, pixels))
        return false;
    for (size_t i = 0; i < formulas.size(); ++i)
        std::printf("%-7s %s\n", colors[i % std::size(colors)].name, formulas[i].formula.c_str());
    std::printf("A square is %s wide and %s high\n", Rounded(sheet.gridSpacing->x).c_str(),
                Rounded(sheet.gridSpacing->y).c_str());
    return Log::ErrorCount() == 0;
}

int main(int count, char** arguments)
{
    try
    {
        Order order = ReadOrder({arguments + 1, size_t(count - 1)});
        // With no formula at all the help comes out as a failure, exit code 1; asked for by --help
        // it is a success, 0.
        if (order.formulas.empty() || order.formulas[0] == "--help")
        {
            std::printf("%s", help);
            return order.formulas.empty();
        }
        if (!order.plotFile.empty())
            return !Plot(order);
        for (const std::string& formula : order.formulas)
            std::printf("%s\n", Rounded(Evaluate(formula, order.constants)).c_str());
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
