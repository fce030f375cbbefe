#pragma once

#include "engine/scene/scene_value_types.h"

// A colour without alpha, for surfaces and lights: "brick" or "#A9503C".
class OpaqueColor final : public PlainType<glm::vec3>
{
public:
    std::string Name() const override { return "a colour"; }
    Json WriteValue(const glm::vec3& value) const override { return ToJson(glm::vec4(value, 1)); }
    bool ReadValue(glm::vec3& value, const Json& json, ValueReader& reader) const override
    {
        glm::vec4 color(value, 1);
        FromJson(color, json, reader);
        value = color;
        return true;
    }
};
inline const OpaqueColor opaqueColor;
