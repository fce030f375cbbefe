#pragma once

#include "engine/core/value_types.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Vectors are lists of numbers, one number where all are the same; rotations are degrees around x, y and z.
template <int N, class T>
struct ValueTypeFor<glm::vec<N, T>> : PlainType<glm::vec<N, T>>
{
    std::string Name() const override { return Format("{0} numbers", N); }
    Json WriteValue(const glm::vec<N, T>& value) const override
    {
        Json list = Json::NewArray();
        for (int i = 0; i < N; ++i)
            list.Add(value[i]);
        return list;
    }
    bool ReadValue(glm::vec<N, T>& value, const Json& json, ValueReader&) const override
    {
        if (json.IsNumber())
            value = glm::vec<N, T>(T(json.AsDouble()));
        else if (int(json.Elements().size()) == N)
            for (int i = 0; i < N; ++i)
                value[i] = T(json.Elements()[i].AsDouble());
        else
            return false;
        return true;
    }
};

// Four numbers are a colour: "brass", "#C9A052" or a list.
template <>
struct ValueTypeFor<glm::vec4> : PlainType<glm::vec4>
{
    std::string Name() const override { return "a colour"; }
    Json WriteValue(const glm::vec4& value) const override;
    bool ReadValue(glm::vec4& value, const Json& json, ValueReader& reader) const override;
};

template <>
struct ValueTypeFor<glm::quat> : PlainType<glm::quat>
{
    std::string Name() const override { return "three angles"; }
    Json WriteValue(const glm::quat& value) const override;
    bool ReadValue(glm::quat& value, const Json& json, ValueReader& reader) const override;
};
