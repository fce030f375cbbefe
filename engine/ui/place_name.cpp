/*
 * Reads points and margins from JSON, and offers both readers as value types for described fields.
 * A reader gives nullopt for a form that it doesn't know; its type then returns false and the
 * field keeps the value it had.
 */
#include "engine/ui/place_name.h"

#include "engine/scene/scene_value_types.h"

std::optional<glm::vec2> ReadPlaceName(const Json& json)
{
    if (json.Elements().size() == 2)
        return glm::vec2(json.Elements()[0].AsDouble(), json.Elements()[1].AsDouble());
    // A word sets one axis, and an axis without a word stays in the middle: "left" gives (0, 0.5),
    // "top right" and "right top" both give (1, 1).
    glm::vec2 point(0.5f);
    for (std::string_view word : Split(json.AsText(), ' '))
    {
        if (word == "left" || word == "right")
            point.x = word == "right";
        else if (word == "bottom" || word == "top")
            point.y = word == "top";
        else if (word != "center")
            return std::nullopt;
    }
    return point;
}

std::optional<glm::vec4> ReadMargin(const Json& json)
{
    if (json.IsNumber())
        return glm::vec4(float(json.AsDouble()));
    const Json::Array& list = json.Elements();
    if (list.size() != 2 && list.size() != 4)
        return std::nullopt;
    glm::vec4 margin;
    // Four numbers keep their written order: left, top, right, bottom. Two are gone through twice,
    // so [10, 4] becomes (10, 4, 10, 4).
    for (int i = 0; i < 4; ++i)
        margin[i] = float(list[i % list.size()].AsDouble());
    return margin;
}

class PlaceNameType final : public ValueTypeFor<glm::vec2>
{
    std::string Name() const override { return "a place, as \"top right\""; }
    bool ReadValue(glm::vec2& value, const Json& json, ValueReader&) const override
    {
        std::optional<glm::vec2> place = ReadPlaceName(json);
        value = place.value_or(value);
        return place.has_value();
    }
};

class MarginType final : public ValueTypeFor<glm::vec4>
{
    std::string Name() const override { return "one, two or four numbers"; }
    bool ReadValue(glm::vec4& value, const Json& json, ValueReader&) const override
    {
        std::optional<glm::vec4> margin = ReadMargin(json);
        value = margin.value_or(value);
        return margin.has_value();
    }
};

static const PlaceNameType placeNameType;
static const MarginType marginTypeItself;
const ValueType& placeName = placeNameType;
const ValueType& marginType = marginTypeItself;
