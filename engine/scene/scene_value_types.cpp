/*
 * Reads and writes colours and rotations as JSON. A reading that returns false leaves the value as
 * it was.
 */
#include "engine/scene/scene_value_types.h"

#include "engine/scene/palette.h"
#include "engine/scene/scene_object.h"

Json ValueTypeFor<glm::vec4>::WriteValue(const glm::vec4& value) const
{
    return Json(Json::Array{value.x, value.y, value.z, value.w});
}

bool ValueTypeFor<glm::vec4>::ReadValue(glm::vec4& value, const Json& json, ValueReader&) const
{
    if (json.IsText())
    {
        std::optional<glm::vec4> color = Palette::Find(json.AsText());
        value = color.value_or(value);
        return color.has_value();
    }
    if (json.Elements().size() != 4)
        return false;
    for (int i = 0; i < 4; ++i)
        value[i] = float(json.Elements()[i].AsDouble());
    return true;
}

Json ValueTypeFor<glm::quat>::WriteValue(const glm::quat& value) const
{
    // The same turn may come back with other angles than a file gave, as ToEuler keeps x between
    // -90 and 90.
    return ToJson(ToEuler(value));
}

bool ValueTypeFor<glm::quat>::ReadValue(glm::quat& value, const Json& json, ValueReader&) const
{
    // Angles, not the four components of the quaternion, so a list of four is refused.
    if (json.Elements().size() != 3)
        return false;
    glm::vec3 degrees;
    for (int i = 0; i < 3; ++i)
        degrees[i] = float(json.Elements()[i].AsDouble());
    value = FromEuler(degrees);
    return true;
}
