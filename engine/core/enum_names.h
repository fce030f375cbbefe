#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// The members of one enumeration by name and value, in the order they are declared.
class EnumTable
{
public:
    struct Member
    {
        std::string name;
        std::int64_t value;
    };

    // Reads a declaration's text: "Invalid = -1, Soft, Other".
    EnumTable(std::string_view enumName, std::string_view declaration);

    const std::vector<Member>& Members() const { return members; }
    const std::string* NameOf(std::int64_t value) const;
    std::optional<std::int64_t> ValueOf(std::string_view name) const; // case-sensitive

private:
    std::vector<Member> members;
};

constexpr int CountMembers(std::string_view declaration)
{
    int count = 1;
    for (char c : declaration)
        count += c == ',';
    return count;
}

// Declares an enumeration together with its names:
//     ENUM(CurrencyTypes, Invalid = -1, Soft, Other, Hard);
// Values are numbers, 1 << n, or nothing. MEMBER_ENUM does the same inside a class. How many members there are is known
// while compiling: MemberCountOf(CurrencyTypes()).
#define ENUM_WITH_NAMES(Qualifier, Name, ...)                                                                          \
    enum class Name : std::int32_t                                                                                     \
    {                                                                                                                  \
        __VA_ARGS__                                                                                                    \
    };                                                                                                                 \
    Qualifier constexpr int MemberCountOf(Name)                                                                        \
    {                                                                                                                  \
        return CountMembers(#__VA_ARGS__);                                                                             \
    }                                                                                                                  \
    Qualifier const EnumTable& EnumTableOf(Name)                                                                       \
    {                                                                                                                  \
        static const EnumTable table(#Name, #__VA_ARGS__);                                                             \
        return table;                                                                                                  \
    }
#define ENUM(Name, ...) ENUM_WITH_NAMES(inline, Name, __VA_ARGS__)
#define MEMBER_ENUM(Name, ...) ENUM_WITH_NAMES(friend inline, Name, __VA_ARGS__)

template <class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value)
{
    EnumTableOf(value);
};

// The member's name, or its number where no member has the value.
template <NamedEnum T>
std::string ToText(T value)
{
    const std::string* name = EnumTableOf(value).NameOf(std::int64_t(value));
    return name ? *name : std::to_string(std::int64_t(value));
}

template <NamedEnum T>
std::optional<T> EnumFromText(std::string_view name)
{
    auto value = EnumTableOf(T()).ValueOf(name);
    return value ? std::optional<T>(T(*value)) : std::nullopt;
}
