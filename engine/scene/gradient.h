#pragma once

#include "engine/core/value_type.h"

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <vector>

// A colour that changes between 0 and 1. Content lists [time, colour]: [[0, "rose"], [0.5, "#E0A030"], [1, "green"]].
struct Gradient
{
    template <class T>
    struct Key
    {
        float time = 0;
        T value{1};
    };

    std::vector<Key<glm::vec3>> colors; // each list in order of its times; opaque white where there is none
    std::vector<Key<float>> alphas;

    glm::vec4 Evaluate(float time) const; // outside of its keys it stands still
};

template <>
struct ValueTypeFor<Gradient> : AssignableType<Gradient>
{
    std::string Name() const override { return "a gradient"; }
    Json Write(const void* value) const override;
    void Read(void* value, const Json& json, ValueReader& reader) const override;
};
