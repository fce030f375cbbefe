/*
 * Turns the short texts and lists of content into points, margins and whole RectPlaces.
 * ReadAlignment and ReadMargin do the parsing, both for the plain field types and for the
 * shorthands. A shorthand gets the address of a place's first field and fills in several fields at
 * once, each starting from what earlier ones left there. "at" and "size" work in either order,
 * because the point in the parent can be found again from the anchors or from the remembered
 * place.
 */
#include "engine/ui/rect_value_types.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/rect.h"

#include <cmath>

std::optional<glm::vec2> ReadAlignment(const Json& json)
{
    if (json.Elements().size() == 2)
        return glm::vec2(json.Elements()[0].AsDouble(), json.Elements()[1].AsDouble());
    // An axis that no word names stays in the middle: "left" gives (0, 0.5), "top right" gives (1,
    // 1).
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
    // Two numbers repeat: [10, 20] becomes 10, 20, 10, 20 for left, top, right, bottom.
    for (int i = 0; i < 4; ++i)
        margin[i] = float(list[i % list.size()].AsDouble());
    return margin;
}

class AlignmentType final : public ValueTypeFor<glm::vec2>
{
    std::string Name() const override { return "a place, as \"top right\""; }
    bool ReadValue(glm::vec2& value, const Json& json, ValueReader&) const override
    {
        std::optional<glm::vec2> place = ReadAlignment(json);
        // Unreadable input leaves the field as it was.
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

static const AlignmentType alignmentTypeItself;
static const MarginType marginTypeItself;
const ValueType& alignmentType = alignmentTypeItself;
const ValueType& marginType = marginTypeItself;

// The point of the parent that a rectangle is at, along one axis, however much of the parent it fills.
static float PointInParent(const RectPlace& place, int axis)
{
    float share = place.anchorMax[axis] - place.anchorMin[axis];
    // Undoes SetAnchors: a share of 0.5 with anchorMin 0.5 gives point 1. From a full share on,
    // the anchors no longer tell the point and the division could be by zero, so the remembered
    // place is used.
    return share < 1 ? place.anchorMin[axis] / (1 - share) : place.at[axis];
}

static void SetAnchors(RectPlace& place, int axis, float point, float share)
{
    // Point 1 with a share of 0.25 gives anchors 0.75 and 1, and point 0 gives 0 and 0.25, so the
    // filled part stays within the parent.
    place.anchorMin[axis] = point * (1 - share);
    place.anchorMax[axis] = point * (1 - share) + share;
}

class Shorthand : public ValueType
{
public:
    Json Write(const void*) const override { return {}; }
    void Copy(void*, const void*, const ObjectCopies&) const override {}
    void Read(void* firstField, const Json& json, ValueReader& reader) const override
    {
        // The cast holds only while the pointer is that of anchorMin and anchorMin is the first
        // member of RectPlace. Null leaves the place alone without a complaint.
        if (!json.IsNull() && !ReadInto(*static_cast<RectPlace*>(firstField), json))
            reader.Problem(json, Format("expected {0}", Name()));
    }
    virtual bool ReadInto(RectPlace& place, const Json& json) const = 0;
};

class AtShorthand final : public Shorthand
{
    std::string Name() const override { return "a place in the parent, as \"top right\""; }
    bool ReadInto(RectPlace& place, const Json& json) const override
    {
        std::optional<glm::vec2> at = ReadAlignment(json);
        if (!at)
            return false;
        // Keeps the share of the parent that was set before and moves only the point.
        for (int axis = 0; axis < 2; ++axis)
            SetAnchors(place, axis, (*at)[axis], place.anchorMax[axis] - place.anchorMin[axis]);
        place.pivot = place.at = *at;
        return true;
    }
    void Copy(void* to, const void* from, const ObjectCopies&) const override
    {
        // A rectangle that fills its parent doesn't show this point in its anchors, and a later
        // "size" needs it.
        static_cast<RectPlace*>(to)->at = static_cast<const RectPlace*>(from)->at;
    }
};

class SizeShorthand final : public Shorthand
{
    std::string Name() const override { return "a width and a height, each as 300, \"100%\" or \"100%-40\""; }
    bool ReadInto(RectPlace& place, const Json& json) const override
    {
        if (json.Elements().size() != 2)
            return false;
        for (int axis = 0; axis < 2; ++axis)
        {
            const Json& length = json.Elements()[axis];
            float share = 0, units = float(length.AsDouble());
            if (length.IsText() && !ReadShare(length.AsText(), share, units))
                return false;
            // The point is read from the old anchors before they are overwritten. A plain 300 has
            // share 0, so both anchors meet at the point and the size is 300 whatever the
            // parent's.
            SetAnchors(place, axis, PointInParent(place, axis), share);
            place.size[axis] = units;
        }
        return true;
    }

    // "100%-40" gives share 1 and units -40, and "100%" gives units 0. Text without a percent sign
    // fails, as does "100% - 40", because no number can be read from "- 40".
    static bool ReadShare(const std::string& text, float& share, float& units)
    {
        char* end = nullptr;
        share = std::strtof(text.c_str(), &end) / 100;
        if (end == text.c_str() || *end != '%')
            return false;
        const char* rest = end + 1;
        units = std::strtof(rest, &end);
        return *end == 0;
    }
};

class MarginShorthand final : public Shorthand
{
    std::string Name() const override { return "one, two or four numbers"; }
    bool ReadInto(RectPlace& place, const Json& json) const override
    {
        std::optional<glm::vec4> margin = ReadMargin(json);
        if (!margin)
            return false;
        // Margins count inwards, so right and top turn negative: x, y, z, w are left, top, right,
        // bottom.
        glm::vec2 low(margin->x, margin->w), high(-margin->z, -margin->y);
        place.anchorMin = glm::vec2(0);
        place.anchorMax = glm::vec2(1);
        place.size = high - low;
        // Counts for the pivot as it is now. Left 10 and right 30 with pivot 0.5 give size -40 and
        // offset 10 - 20 = -10.
        place.offset = low + place.size * place.pivot;
        return true;
    }
};

namespace RectShorthand
{
static const AtShorthand atShorthand;
static const SizeShorthand sizeShorthand;
static const MarginShorthand marginShorthand;
const ValueType& at = atShorthand;
const ValueType& size = sizeShorthand;
const ValueType& margin = marginShorthand;
} // namespace RectShorthand
