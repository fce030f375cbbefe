#pragma once

#include "engine/core/class_info.h"
#include "engine/scene/curve.h"

#include <glm/vec4.hpp>
#include <optional>

class Model;

// A value of a model's surface, and where it goes. Content knows it by its name: "_Color", "_GP1EmissiveStrength01".
struct ShaderData
{
    static void Describe(Class<ShaderData>& c);

    // Numbers stand in x. There is no current one without a model, or where surfaces have no value of that name.
    std::optional<glm::vec4> CurrentValue() const;
    glm::vec4 TargetValue() const;
    void RefreshShader() const { RefreshShader(TargetValue()); }
    void RefreshShader(glm::vec4 value) const;

    Ref<Model> TargetMesh;
    std::string Property;
    glm::vec4 ColorValue{1};
    glm::vec4 TargetColorValue{1}; // at 1 of the curve, with ColorValue at 0
    float FloatValue = 0;
    bool showCurve = false; // the curve leads there; its times are seconds
    Curve CurveValue;
    bool loop = false;
};

// How a model looks in one of its states.
struct StateShader
{
    static void Describe(Class<StateShader>& c);
    void RefreshShader() const;

    Ref<Model> Target; // of the values that name no other
    std::vector<ShaderData> Properties;
};
