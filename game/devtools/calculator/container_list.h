#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Calculator
{
// A name in capital letters that stands for a value, as soon as it has one.
struct Constant
{
    std::string name;
    std::optional<double> value;
};

struct Function;

// A formula such as "0.1*A*A+sin(A*5+PI)-5", or a part of it in brackets. It is read once, and evaluated as often as
// its constants change. Each copy has constants of its own, so threads can share the work.
class ContainerList
{
public:
    static ContainerList Read(std::string_view text); // throws, and says where, if it is no formula

    void SetConstants(std::span<const Constant> constants); // by name; one without a value takes it away again
    double Value() const; // throws where a constant has no value, or a function too few arguments
    std::string ToString() const;

private:
    struct Call
    {
        const Function* function; // none: only brackets
        std::vector<ContainerList> arguments;
    };
    struct Element
    {
        char operation; // before the operand: one of + - * / %, or 0 where none stands
        std::variant<std::monostate, float, Constant, Call> operand;

        double Value() const;
        std::string ToString() const;
    };

    static ContainerList Read(std::string_view text, int depth);

    std::vector<Element> elements;
};
} // namespace Calculator
