/*
 * Reads a formula into a flat list of elements, each an operand with the operator before it.
 * Brackets and function calls hold lists of their own, so reading, setting constants, evaluating
 * and writing go down into them by recursion. Precedence is settled only on evaluation, in one
 * pass that keeps a sum and a running product. Constants are read without a value, so SetConstants
 * has to come before Value.
 */
#include "game/devtools/calculator/container_list.h"

#include "engine/core/errors.h"
#include "engine/core/number_text.h"
#include "game/framework/helpers/text_utils.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <utility>

namespace Calculator
{
struct Function
{
    std::string_view name;
    size_t arguments; // that it needs; it ignores more
    double (*calculate)(double, double);
};

static double Sign(double x, double)
{
    // Both comparisons are false for NaN and would yield 0, so it is refused first. Otherwise -2
    // gives 0 - 1 = -1.
    if (std::isnan(x))
        throw InvalidOperationError("What is no number has no sign");
    return (x > 0) - (x < 0);
}

// Small letters keep these names apart from constants. A log to base 1 would divide by log(1) = 0,
// so it is made NaN. In min and max a NaN on either side comes through: `a` by the test, `b`
// because the comparison fails.
static constexpr Function functions[] = {
    {"pow", 2, [](double x, double y) { return std::pow(x, y); }},
    {"log", 2, [](double x, double base) { return base == 1 ? std::nan("") : std::log(x) / std::log(base); }},
    {"abs", 1, [](double x, double) { return std::abs(x); }},
    {"min", 2, [](double a, double b) { return std::isnan(a) || a < b ? a : b; }},
    {"max", 2, [](double a, double b) { return std::isnan(a) || a > b ? a : b; }},
    {"sign", 1, Sign},
    {"ceil", 1, [](double x, double) { return std::ceil(x); }},
    {"floor", 1, [](double x, double) { return std::floor(x); }},
    {"sin", 1, [](double x, double) { return std::sin(x); }},
    {"cos", 1, [](double x, double) { return std::cos(x); }},
    {"root", 2, [](double x, double n) { return std::pow(x, 1 / n); }},
};

// The function whose call the text begins with.
static const Function* FindFunction(std::string_view text)
{
    // All that stands before the first bracket must be the name: "sin(A)" is found, "sin (A)" is
    // not.
    const size_t bracket = text.find('(');
    const auto found = std::ranges::find(functions, text.substr(0, bracket), &Function::name);
    return bracket == text.npos || found == std::end(functions) ? nullptr : found;
}

static bool IsOneOf(char character, std::string_view characters)
{
    return characters.find(character) != characters.npos;
}

static double Apply(char operation, double left, double right)
{
    switch (operation)
    {
    case '+':
        return left + right;
    case '-':
        return left - right;
    case '*':
        return left * right;
    case '/':
        return left / right;
    // What is left is %, whose result takes the sign of the left operand: -7 % 3 is -1.
    default:
        return std::fmod(left, right);
    }
}

// Reading

static std::string_view Leading(std::string_view text, std::string_view characters)
{
    return text.substr(0, text.find_first_not_of(characters));
}

// Digits, which may go on behind a point or a comma.
static std::string LeadingNumber(std::string_view text)
{
    // A comma becomes a point, so "3,5" gives "3.5". The result is as long as what was read, and
    // Read moves ahead by that length.
    constexpr std::string_view digits = "0123456789";
    std::string number(Leading(text, digits));
    if (number.size() < text.size() && !number.empty() && IsOneOf(text[number.size()], ".,"))
        if (const std::string_view decimals = Leading(text.substr(number.size() + 1), digits); !decimals.empty())
            number.append(".").append(decimals);
    return number;
}

static std::string_view InBrackets(std::string_view text)
{
    bool isClosed;
    const std::string_view inner = StringHelper::ToBraceEnd(text, StringHelper::EBracketType::ROUND, '\\', &isClosed);
    if (!isClosed)
        throw ArgumentError("Closing bracket could not be found!");
    return inner;
}

[[noreturn]] static void Refuse(std::string_view text, std::string_view rest)
{
    size_t length = 1;
    // Bytes that continue a UTF-8 character look like 10xxxxxx, so "é", which is 0xC3 0xA9, is
    // quoted whole.
    while (length < rest.size() && (rest[length] & 0xC0) == 0x80) // a character may take several bytes
        ++length;
    const std::string_view character = rest.substr(0, length);
    throw Error(Format("Error in \"{0}\" at {1}: \"{2}\"", text, text.find(character) + 1, character));
}

ContainerList ContainerList::Read(std::string_view text)
{
    return Read(text, 0);
}

ContainerList ContainerList::Read(std::string_view text, int depth)
{
    constexpr int deepest = 200;
    // Each level of brackets is a Read within a Read, so very deep ones could use up the stack.
    // The outermost text has depth 0: 200 levels pass, the 201st throws.
    if (depth > deepest)
        throw ArgumentError(Format("There are more than {0} brackets in one another", deepest));

    ContainerList list;
    char operation = 0; // that waits for its right operand
    // Takes the waiting operator and resets it to 0, so an operand that follows another directly
    // is stored with 0.
    const auto add = [&](auto operand) { list.elements.push_back({std::exchange(operation, 0), std::move(operand)}); };
    for (std::string_view rest = Trim(text); !rest.empty(); rest = Trim(rest))
    {
        size_t length = 1;
        if (const std::string number = LeadingNumber(rest); !number.empty())
        {
            add(ParseInvariantCulture::Float(number));
            length = number.size();
        }
        else if (const std::string_view name = Leading(rest, "ABCDEFGHIJKLMNOPQRSTUVWXYZ"); !name.empty())
        {
            // The whole run of capitals is one name: "AB" is a constant AB, not A times B.
            add(Constant{std::string(name), {}});
            length = name.size();
        }
        else if (const Function* function = FindFunction(rest))
        {
            const std::string_view inner = InBrackets(rest.substr(function->name.size()));
            Call call{function, {}};
            for (const std::string& argument : StringHelper::Parameterize(inner))
                call.arguments.push_back(Read(argument, depth + 1));
            add(std::move(call));
            // Name, contents and two brackets: "sin(A*5)" takes 3 + 3 + 2 = 8.
            length = function->name.size() + inner.size() + 2;
        }
        else if (rest[0] == '(')
        {
            const std::string_view inner = InBrackets(rest);
            add(Call{nullptr, {Read(inner, depth + 1)}});
            length = inner.size() + 2;
        }
        else if (IsOneOf(rest[0], "+-*/%") && !operation)
            operation = rest[0];
        else if (!IsOneOf(rest[0], "),.")) // which count for nothing where they got lost
            Refuse(text, rest);
        rest.remove_prefix(length);
    }
    // An operator at the end gets an empty operand that counts as 0, so "5+" is 5 and "5*" is 0.
    if (operation)
        add(std::monostate());
    return list;
}

// Evaluating

void ContainerList::SetConstants(std::span<const Constant> constants)
{
    for (Element& element : elements)
    {
        if (auto* constant = std::get_if<Constant>(&element.operand))
        {
            // Constants that aren't among the given ones stay as they are, so several calls can
            // each fill in a part.
            const auto found = std::ranges::find(constants, constant->name, &Constant::name);
            if (found != constants.end())
                constant->value = found->value;
        }
        else if (auto* call = std::get_if<Call>(&element.operand))
            for (ContainerList& argument : call->arguments)
                argument.SetConstants(constants);
    }
}

double ContainerList::Element::Value() const
{
    if (auto* number = std::get_if<float>(&operand))
        return *number;
    if (auto* constant = std::get_if<Constant>(&operand))
    {
        if (!constant->value)
            throw InvalidOperationError(Format("constant {0} was not set", constant->name));
        return *constant->value;
    }
    if (auto* call = std::get_if<Call>(&operand))
    {
        const auto& [function, arguments] = *call;
        if (!function)
            return arguments[0].Value();
        // Tested before the first argument is used. Arguments beyond those needed are never
        // evaluated, so an unset constant in them throws nothing.
        if (arguments.size() < function->arguments)
            throw ArgumentError(Format("{0} needs {1} arguments", function->name, function->arguments));
        const double first = arguments[0].Value();
        return function->calculate(first, function->arguments > 1 ? arguments[1].Value() : 0);
    }
    return 0; // the operand is missing, as behind "5*"
}

double ContainerList::Value() const
{
    double sum = 0;
    char sign = '+'; // before the product, which is added as soon as it is whole
    double product = 0;
    // In 2+3*4-1 the 2 becomes the product. The + adds it to the sum, which is now 2, and starts a
    // new product with 3. The * makes that 12. The - adds it, for a sum of 14, and starts again
    // with 1. The last product is still open when the loop ends, so the return takes it off: 13.
    for (const Element& element : elements)
    {
        const char operation = element.operation;
        if (!operation && &element != &elements.front())
            break; // of "2 3" only the 2 counts
        if (IsOneOf(operation, "*/%"))
        {
            product = Apply(operation, product, element.Value());
            continue;
        }
        sum = Apply(sign, sum, product);
        sign = operation ? operation : '+';
        product = element.Value();
    }
    return Apply(sign, sum, product);
}

// Writing

std::string ContainerList::Element::ToString() const
{
    std::string text = operation ? std::string(1, operation) : "";
    if (auto* number = std::get_if<float>(&operand))
        text += ToText(*number);
    else if (auto* constant = std::get_if<Constant>(&operand))
        text += constant->name;
    else if (auto* call = std::get_if<Call>(&operand))
    {
        // Each argument brings the brackets of its own list, so plain brackets need no others, and
        // sin(A) is written as sin((A)).
        const std::string arguments = Join(call->arguments, ",", std::mem_fn(&ContainerList::ToString));
        text += call->function ? Format("{0}({1})", call->function->name, arguments) : arguments;
    }
    return text;
}

std::string ContainerList::ToString() const
{
    return "(" + Join(elements, "", std::mem_fn(&Element::ToString)) + ")";
}
} // namespace Calculator
