/*
 * Holds JSON values as a variant, parses them from text and writes them back, compact or indented.
 * Parse runs a recursive parser with a single cursor and stamps each value with the number of its
 * file and its line, from which Location builds its answer. Const access is lenient: a value of
 * another kind, or a missing member, yields a fallback instead of an error. Non-const Elements,
 * All and Set instead turn the value into a list or an object.
 */
#include "engine/core/json.h"

#include "engine/core/text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstring>

Json::Json() = default;
Json::Json(const Json& other) = default;
Json::Json(Json&& other) noexcept = default;
Json::~Json() = default;
Json& Json::operator=(const Json& other) = default;
Json& Json::operator=(Json&& other) noexcept = default;
Json::Json(bool value) : data(value) {}
Json::Json(double value) : data(value) {}
Json::Json(float value) : data(value) {}
Json::Json(std::string value) : data(std::move(value)) {}
Json::Json(Array value) : data(std::move(value)) {}
Json::Json(Members value) : data(std::move(value)) {}

void Json::SetInteger(std::int64_t value)
{
    data = value;
}

void Json::SetUnsigned(std::uint64_t value)
{
    // Numbers that fit are stored as signed, so that 5 compares equal however it was set: a
    // variant holding another type is unequal even for the same number. Only values from 2^63 up
    // stay unsigned.
    if (std::in_range<std::int64_t>(value))
        data = std::int64_t(value);
    else
        data = value;
}

bool operator==(const Json& a, const Json& b)
{
    // File and line don't count. The kind does, so 1 and 1.0 differ, and so does the order of an
    // object's members.
    return a.data == b.data;
}

// Files are named once; a value carries the number.
static std::vector<std::string>& FileNames()
{
    // Entry 0 is the empty name, for texts without a file. Names are only added, so a number that
    // a value carries stays valid.
    static std::vector<std::string> names{""};
    return names;
}

static std::uint32_t FileNumber(std::string_view file)
{
    if (file.empty())
        return 0; // so that texts without a name can be read on any thread
    // The table is searched and extended without a lock, so parses that name a file must not run
    // at the same time.
    auto& names = FileNames();
    auto found = std::find(names.begin(), names.end(), file);
    if (found == names.end())
        found = names.insert(names.end(), std::string(file));
    return std::uint32_t(found - names.begin());
}

// Reads the text in one forward pass. The cursor is the next byte to read, and line is the line it
// lies on. A function for one kind of value starts with the cursor on the value's first byte and
// leaves it just past the last. The text and the file name are only viewed, so both must outlive
// the parser.
class JsonParser
{
public:
    JsonParser(std::string_view text, std::string_view file, JsonStyle style)
        : begin(text.data()), at(begin), end(begin + text.size()), fileName(file.empty() ? "JSON" : file),
          file(FileNumber(file)), style(style)
    {
        // A UTF-8 byte order mark may precede the value.
        if (text.starts_with("\xEF\xBB\xBF"))
            at += 3;
    }

    Json ParseDocument()
    {
        Json value = ParseValue(0);
        SkipWhitespace();
        if (at != end)
            Fail("nothing more after the value");
        return value;
    }

private:
    // Each level of nesting is a level of recursion, so the limit keeps deep input from using up
    // the stack. The outermost value has depth 0: 257 levels pass, one more fails.
    static constexpr int maxDepth = 256;

    [[noreturn]] void Fail(std::string_view expected) const
    {
        // The column is counted in bytes from the last line break, starting at 1. It is taken from
        // the cursor, so callers move that to the offending byte before they fail.
        const char* lineBegin = at;
        while (lineBegin > begin && lineBegin[-1] != '\n')
            --lineBegin;
        throw JsonError(Format("{0}:{1}:{2}: expected {3}", fileName, line, at - lineBegin + 1, expected));
    }

    void SkipWhitespace()
    {
        while (at != end)
        {
            // Lines are counted in this function alone. That is enough because a raw line break
            // inside a text is an error.
            if (*at == '\n')
                ++line, ++at;
            else if (*at == ' ' || *at == '\t' || *at == '\r')
                ++at;
            else if (style == JsonStyle::Content && *at == '/' && at + 1 != end && at[1] == '/')
                at = std::find(at, end, '\n');
            else if (style == JsonStyle::Content && *at == '/' && at + 1 != end && at[1] == '*')
            {
                constexpr std::string_view close = "*/";
                const char* after = std::search(at + 2, end, close.begin(), close.end());
                // The line breaks inside the comment are passed over in one jump, so they are
                // counted here. Without a closing mark this runs to the end, and the error names
                // the last line.
                line += std::uint32_t(std::count(at, after, '\n'));
                at = after;
                if (at == end)
                    Fail("the end of a comment");
                at += 2;
            }
            else
                return;
        }
    }

    bool Accept(char c)
    {
        // Blanks stay skipped even when the character then doesn't match.
        SkipWhitespace();
        if (at == end || *at != c)
            return false;
        ++at;
        return true;
    }

    Json ParseValue(int depth)
    {
        SkipWhitespace();
        if (at == end)
            Fail("a value");
        if (depth > maxDepth)
            Fail("fewer nested values");
        // Kept before parsing, because a list or an object moves line on to where it ends.
        std::uint32_t valueLine = line;
        Json value = ParsePlain(depth);
        value.file = file;
        value.line = valueLine;
        return value;
    }

    Json ParsePlain(int depth)
    {
        switch (*at)
        {
        case '{':
            return ParseObject(depth);
        case '[':
            return ParseArray(depth);
        case '"':
            return Json(ParseText());
        case 't':
            return ParseWord("true", true);
        case 'f':
            return ParseWord("false", false);
        case 'n':
            return ParseWord("null", nullptr);
        default:
            return ParseNumber();
        }
    }

    Json ParseWord(std::string_view word, Json value)
    {
        // substr shortens the comparison near the end of the text, so nothing past it is read.
        // Only the word's own length is compared: in "nullx" the x is left for the caller to
        // refuse.
        if (std::string_view(at, size_t(end - at)).substr(0, word.size()) != word)
            Fail("a value");
        at += word.size();
        return value;
    }

    Json ParseObject(int depth)
    {
        ++at;
        Json::Members members;
        while (!Accept('}'))
        {
            if (!members.empty() && !Accept(','))
                Fail("',' or '}'");
            // Content style allows a comma after the last member. In another style the brace after
            // it fails below, as a name is due.
            if (!members.empty() && style == JsonStyle::Content && Accept('}'))
                break;
            SkipWhitespace();
            if (at == end || *at != '"')
                Fail("a member's name in quotes");
            std::string name = ParseText();
            if (!Accept(':'))
                Fail("':'");
            // A repeated name is not merged: both members are kept, and Find answers with the
            // first.
            members.emplace_back(std::move(name), ParseValue(depth + 1));
        }
        return Json(std::move(members));
    }

    Json ParseArray(int depth)
    {
        ++at;
        Json::Array elements;
        while (!Accept(']'))
        {
            if (!elements.empty() && !Accept(','))
                Fail("',' or ']'");
            // As with objects, [1,2,] is a list of two in Content style and an error elsewhere.
            if (!elements.empty() && style == JsonStyle::Content && Accept(']'))
                break;
            elements.push_back(ParseValue(depth + 1));
        }
        return Json(std::move(elements));
    }

    Json ParseNumber()
    {
        const char* start = at;
        // strchr also finds the zero that ends its string, so a zero byte in the text needs the
        // extra test to stop the run.
        const char* last = std::find_if(at, end, [](char c) { return !std::strchr("+-.0123456789eE", c) || !c; });
        // After an optional minus a digit must follow, which refuses +1 and .5.
        const char* digits = start + (start != last && *start == '-');
        if (digits == last || *digits < '0' || *digits > '9')
            Fail("a value");
        at = last;
        // A number without a point or an exponent is tried as signed, then as unsigned. One that
        // fits neither, such as 18446744073709551616, goes on to be read as a real.
        if (std::none_of(start, last, [](char c) { return c == '.' || c == 'e' || c == 'E'; }))
        {
            std::int64_t integer;
            if (auto [p, error] = std::from_chars(start, last, integer); error == std::errc() && p == last)
                return Json(integer);
            std::uint64_t large;
            if (auto [p, error] = std::from_chars(start, last, large); error == std::errc() && p == last)
                return Json(large);
        }
        double real = 0;
        auto [p, error] = std::from_chars(start, last, real);
        // In 1.2.3 the conversion stops at the second point. The cursor goes there first, so that
        // the error shows that column.
        if (p != last)
            at = p, Fail("a number");
        // from_chars leaves the value untouched when it is out of range. strtod gives the nearest
        // there is: infinity for 1e999, zero for 1e-999.
        if (error == std::errc::result_out_of_range)
            real = std::strtod(std::string(start, last).c_str(), nullptr);
        return Json(real);
    }

    std::string ParseText()
    {
        std::string out;
        // The step first passes the opening quote and later the last byte of an escape, which is
        // where the escape branches leave the cursor.
        for (++at;; ++at)
        {
            // Everything up to a quote, a backslash or a control character is copied in one piece.
            // A raw control character is then an error, like a missing closing quote.
            const char* plain =
                std::find_if(at, end, [](char c) { return c == '"' || c == '\\' || (unsigned char)c < 0x20; });
            out.append(at, plain);
            at = plain;
            if (at == end || (*at != '"' && *at != '\\'))
                Fail("the end of a text");
            if (*at == '"')
            {
                ++at;
                return out;
            }
            if (++at == end)
                Fail("the end of a text");
            if (*at == 'u')
                AppendUnicode(out);
            else
            {
                // The two strings match by position: n is at index 5 in the first, and a line feed
                // at index 5 in the second.
                constexpr std::string_view marks = "\"\\/bfnrt", values = "\"\\/\b\f\n\r\t";
                size_t which = marks.find(*at);
                if (which == std::string_view::npos)
                    Fail("a known escape");
                out += values[which];
            }
        }
    }

    char16_t ParseUnit()
    {
        unsigned unit = 0;
        // The cursor is on the u, so five bytes must be left. It ends on the last digit, not past
        // it.
        if (end - at < 5 || std::from_chars(at + 1, at + 5, unit, 16).ptr != at + 5)
            Fail("four hexadecimal digits");
        at += 4;
        return char16_t(unit);
    }

    void AppendUnicode(std::string& out)
    {
        std::u16string units(1, ParseUnit());
        if (units[0] >= 0xD800 && units[0] < 0xDC00 && end - at > 6 && at[1] == '\\' && at[2] == 'u')
        {
            // Puts the cursor on the second u, where ParseUnit expects it.
            at += 2;
            units += ParseUnit();
        }
        out += ToUtf8(units);
    }

    const char* begin;
    const char* at;
    const char* end;
    std::string_view fileName;
    std::uint32_t file;
    std::uint32_t line = 1;
    JsonStyle style;
};

Json Json::Parse(std::string_view text, std::string_view file, JsonStyle style)
{
    return JsonParser(text, file, style).ParseDocument();
}

// What follows the backslash, for each byte that needs one.
static constexpr auto escapeMarks = []
{
    std::array<char, 256> marks{};
    // All control characters get the long form first, then those with a short one are overwritten,
    // so the order matters. Zero means that the byte is written as it is.
    std::fill_n(marks.begin(), 0x20, 'u');
    for (auto [byte, mark] :
         {std::pair('"', '"'), {'\\', '\\'}, {'\b', 'b'}, {'\f', 'f'}, {'\n', 'n'}, {'\r', 'r'}, {'\t', 't'}})
        marks[size_t(byte)] = mark;
    return marks;
}();

static void DumpText(std::string& out, const std::string& text)
{
    out += '"';
    // Start of the run not yet written; plain bytes are copied in runs between escapes.
    size_t begin = 0;
    for (size_t i = 0; i < text.size(); ++i)
    {
        char mark = escapeMarks[(unsigned char)text[i]];
        if (!mark)
            continue;
        out.append(text, begin, i - begin);
        out += '\\';
        out += mark;
        if (mark == 'u')
        {
            constexpr std::string_view digits = "0123456789abcdef";
            out += {'0', '0', digits[text[i] >> 4], digits[text[i] & 15]};
        }
        begin = i + 1;
    }
    out.append(text, begin);
    out += '"';
}

// A whole real keeps its ".0", so that it reads back as a real.
template <class T>
static void DumpReal(std::string& out, T value)
{
    // JSON has no such numbers. They are written as the texts that AsDouble turns back into them.
    if (!std::isfinite(value))
    {
        out += std::isnan(value) ? "\"NaN\"" : value > 0 ? "\"Infinity\"" : "\"-Infinity\"";
        return;
    }
    char buffer[64];
    // Gives the shortest digits that read back as the same value of type T. A float of 0.1 is
    // therefore written as 0.1, without the extra digits it would show as a double.
    char* end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    out.append(buffer, end);
    if (std::none_of(buffer, end, [](char c) { return c == '.' || c == 'e'; }))
        out += ".0";
}

void Json::DumpTo(std::string& out) const
{
    std::visit(
        [&]<class T>(const T& value)
        {
            // std::integral holds for bool too, so the branch for bool must come before it.
            if constexpr (std::same_as<T, std::monostate>)
                out += "null";
            else if constexpr (std::same_as<T, bool>)
                out += value ? "true" : "false";
            else if constexpr (std::integral<T>)
            {
                // The longest integers take 20 characters, sign included.
                char buffer[24];
                out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
            }
            else if constexpr (std::floating_point<T>)
                DumpReal(out, value);
            else if constexpr (std::same_as<T, std::string>)
                DumpText(out, value);
            else if constexpr (std::same_as<T, Array>)
            {
                out += '[';
                for (size_t i = 0; i < value.size(); ++i)
                {
                    if (i)
                        out += ',';
                    value[i].DumpTo(out);
                }
                out += ']';
            }
            else
            {
                out += '{';
                for (size_t i = 0; i < value.size(); ++i)
                {
                    if (i)
                        out += ',';
                    DumpText(out, value[i].first);
                    out += ':';
                    value[i].second.DumpTo(out);
                }
                out += '}';
            }
        },
        data);
}

std::string Json::Dump() const
{
    std::string out;
    DumpTo(out);
    return out;
}

static void DumpIndented(std::string& out, const Json& value, int depth)
{
    // The indentation of the children. Without its first two blanks it is that of the closing
    // bracket.
    std::string indent(size_t(depth) * 2 + 2, ' ');
    if (value.IsArray() && !value.Elements().empty())
    {
        out += '[';
        const char* separator = "\n";
        for (const Json& element : value.Elements())
        {
            out += separator + indent;
            DumpIndented(out, element, depth + 1);
            separator = ",\n";
        }
        out += '\n' + indent.substr(2) + ']';
    }
    else if (value.IsObject() && !value.All().empty())
    {
        out += '{';
        const char* separator = "\n";
        for (const auto& [name, member] : value.All())
        {
            out += separator + indent;
            DumpText(out, name);
            out += ": ";
            DumpIndented(out, member, depth + 1);
            separator = ",\n";
        }
        out += '\n' + indent.substr(2) + '}';
    }
    else
        value.DumpTo(out);
}

std::string Json::DumpPretty() const
{
    std::string out;
    DumpIndented(out, *this, 0);
    return out;
}

const char* Json::KindName() const
{
    // One name for each alternative of the variant, in its order; four of them are numbers. A
    // change to the variant must be repeated here.
    static constexpr const char* names[] = {"null",     "a flag", "a number", "a number", "a number",
                                            "a number", "a text", "a list",   "an object"};
    return names[data.index()];
}

bool Json::AsBool(bool otherwise) const
{
    auto value = std::get_if<bool>(&data);
    return value ? *value : otherwise;
}

std::int64_t Json::AsInt(std::int64_t otherwise) const
{
    // A detour through double would lose digits above 2^53, so a stored integer is returned
    // directly.
    if (auto value = std::get_if<std::int64_t>(&data))
        return *value;
    // NaN stands for "no number" and fails both comparisons, which leads to the fallback. Reals
    // lose their fraction, 2.9 gives 2, and 2^63 itself is already too large.
    double real = AsDouble(std::nan(""));
    return real >= -9223372036854775808.0 && real < 9223372036854775808.0 ? std::int64_t(real) : otherwise;
}

std::uint64_t Json::AsUnsigned(std::uint64_t otherwise) const
{
    if (auto value = std::get_if<std::uint64_t>(&data))
        return *value;
    // A value that is no number gives -1 and so shares the fallback with negative ones.
    std::int64_t value = AsInt(-1);
    return value >= 0 ? std::uint64_t(value) : otherwise;
}

double Json::AsDouble(double otherwise) const
{
    return std::visit(
        [&]<class T>(const T& value) -> double
        {
            // A flag is not taken for a number, although bool is an integral type.
            if constexpr (std::integral<T> && !std::same_as<T, bool>)
                return double(value);
            else if constexpr (std::floating_point<T>)
                return value;
            else if constexpr (std::same_as<T, std::string>)
                return value == "Infinity"    ? HUGE_VAL
                       : value == "-Infinity" ? -HUGE_VAL
                       : value == "NaN"       ? std::nan("")
                                              : otherwise;
            else
                return otherwise;
        },
        data);
}

const std::string& Json::AsText() const
{
    // Static, because the caller gets a reference that must outlive the call.
    static const std::string empty;
    auto value = std::get_if<std::string>(&data);
    return value ? *value : empty;
}

const Json::Array& Json::Elements() const
{
    static const Array empty;
    auto value = std::get_if<Array>(&data);
    return value ? *value : empty;
}

Json::Array& Json::Elements()
{
    // A value of another kind is lost here. A non-const Json picks this overload even for mere
    // reading, so read through a const reference to keep the value.
    if (!IsArray())
        data = Array();
    return std::get<Array>(data);
}

const Json::Members& Json::All() const
{
    static const Members empty;
    auto value = std::get_if<Members>(&data);
    return value ? *value : empty;
}

Json::Members& Json::All()
{
    // As with Elements, a value of another kind is replaced by an empty object.
    if (!IsObject())
        data = Members();
    return std::get<Members>(data);
}

const Json* Json::Find(std::string_view name) const
{
    for (const auto& [key, value] : All())
        if (key == name)
            return &value;
    return nullptr;
}

Json* Json::Find(std::string_view name)
{
    // Going through const picks the All that leaves a value of another kind alone, so a search
    // never changes it. The cast is sound because this object isn't const.
    return const_cast<Json*>(std::as_const(*this).Find(name));
}

const Json& Json::operator[](std::string_view name) const
{
    // A missing name gives this shared null, so lookups can be chained: value["a"]["b"] is null
    // when "a" is missing.
    static const Json null;
    const Json* found = Find(name);
    return found ? *found : null;
}

Json& Json::Set(std::string_view name, Json value)
{
    // An existing member keeps its place among the others but takes over the file and line of the
    // new value. A new one goes to the end.
    if (Json* found = Find(name))
        return *found = std::move(value);
    return All().emplace_back(std::string(name), std::move(value)).second;
}

void Json::Remove(std::string_view name)
{
    // Removes every member of that name, so that no duplicate shows up in its place.
    std::erase_if(All(), [&](const auto& member) { return member.first == name; });
}

std::string Json::Location() const
{
    return line ? Format("{0}:{1}", FileNames()[file], line) : std::string();
}
