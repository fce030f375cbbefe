#pragma once

#include "engine/core/errors.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// A text that is not JSON. Its message names file, line and column.
class JsonError : public Error
{
public:
    using Error::Error;
};

enum class JsonStyle
{
    Strict, // what other programs write and read
    Content // with comments and trailing commas, as designers write
};

// A JSON value. Members keep their order, 64-bit integers are exact, doubles are written in their shortest form that
// reads back the same. A value that was read knows where it stood.
class Json
{
public:
    using Array = std::vector<Json>;
    using Members = std::vector<std::pair<std::string, Json>>;

    Json();
    Json(const Json& other);
    Json(Json&& other) noexcept;
    ~Json();
    Json& operator=(const Json& other);
    Json& operator=(Json&& other) noexcept;

    Json(std::nullptr_t) : Json() {}
    Json(bool value);
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    Json(T value) : Json()
    {
        if constexpr (std::is_signed_v<T>)
            SetInteger(value);
        else
            SetUnsigned(value);
    }
    Json(double value);
    Json(float value);
    Json(std::string value);
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    Json(Array value);
    Json(Members value);

    static Json Parse(std::string_view text, std::string_view file = "", JsonStyle style = JsonStyle::Strict);
    static Json NewObject() { return Json(Members()); }
    static Json NewArray() { return Json(Array()); }

    std::string Dump() const;            // compact
    std::string DumpPretty() const;      // indented by two blanks
    void DumpTo(std::string& out) const; // appends the compact form

    bool IsNull() const { return data.index() == 0; }
    bool IsBool() const { return std::holds_alternative<bool>(data); }
    bool IsInteger() const { return data.index() == 2 || data.index() == 3; }
    bool IsNumber() const { return data.index() >= 2 && data.index() <= 5; }
    bool IsText() const { return std::holds_alternative<std::string>(data); }
    bool IsArray() const { return std::holds_alternative<Array>(data); }
    bool IsObject() const { return std::holds_alternative<Members>(data); }
    const char* KindName() const; // "a number", "a text"… for messages

    // The value, or the default where it is of another kind or does not fit.
    bool AsBool(bool otherwise = false) const;
    std::int64_t AsInt(std::int64_t otherwise = 0) const;
    std::uint64_t AsUnsigned(std::uint64_t otherwise = 0) const;
    double AsDouble(double otherwise = 0) const;
    const std::string& AsText() const; // empty where it is no text

    const Array& Elements() const; // empty where it is no array
    Array& Elements();
    const Members& All() const; // empty where it is no object
    Members& All();

    const Json* Find(std::string_view name) const;
    Json* Find(std::string_view name);
    const Json& operator[](std::string_view name) const; // null where there is none
    Json& Set(std::string_view name, Json value);        // replaces a member in its place
    void Remove(std::string_view name);
    void Add(Json element) { Elements().push_back(std::move(element)); }

    std::string Location() const; // "content/scenes/city.json:12", empty for a value that was made in code

    friend bool operator==(const Json& a, const Json& b);

private:
    friend class JsonParser;
    void SetInteger(std::int64_t value);
    void SetUnsigned(std::uint64_t value); // one that fits is kept as a signed one

    std::variant<std::monostate, bool, std::int64_t, std::uint64_t, double, float, std::string, Array, Members> data;
    std::uint32_t file = 0;
    std::uint32_t line = 0;
};
