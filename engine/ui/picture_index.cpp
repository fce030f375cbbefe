/*
 * Gives layout the size and borders of a drawing, taken from the head of its SVG file and from its
 * entry in pictures.json. Find reads a name once and keeps the answer in a map, misses included,
 * so a drawing that isn't there is not looked for again.
 */
#include "engine/ui/picture_index.h"

#include "engine/core/content.h"

#include <charconv>
#include <map>
#include <optional>

namespace PictureIndex
{
static std::map<std::string, std::optional<PictureShape>, std::less<>> known;
static Json borders;

// A missing attribute gives 0. Parsing stops at the first character that is no part of a number:
// 120px reads as 120.
static float ReadNumber(std::string_view drawing, std::string_view attribute)
{
    float number = 0;
    size_t at = drawing.find(attribute);
    if (at != std::string_view::npos)
        std::from_chars(drawing.data() + at + attribute.size(), drawing.data() + drawing.size(), number);
    return number;
}

static std::optional<PictureShape> Read(const std::string& name)
{
    std::optional<std::string> drawing = Content::ReadText("pictures/" + name + ".svg");
    if (!drawing)
        return std::nullopt;
    if (borders.IsNull())
        borders = Content::ReadJsonOrEmpty("pictures/pictures.json");
    std::string_view start = std::string_view(*drawing).substr(0, drawing->find('>'));
    PictureShape shape{{ReadNumber(start, " width=\""), ReadNumber(start, " height=\"")}, {}};
    const Json::Array& slice = borders[name]["slice"].Elements(); // left, top, right, bottom
    // The file's order turns into that of PictureShape: [8, 4, 6, 2] becomes (8, 2, 6, 4).
    if (slice.size() == 4)
        shape.borders = glm::vec4(slice[0].AsDouble(), slice[3].AsDouble(), slice[2].AsDouble(), slice[1].AsDouble());
    return shape;
}

const PictureShape* Find(std::string_view name)
{
    auto found = known.find(name);
    if (found == known.end())
        found = known.emplace(name, Read(std::string(name))).first;
    // Later insertions don't move a map's entries, so the pointer stays good.
    return found->second ? &*found->second : nullptr;
}
} // namespace PictureIndex
