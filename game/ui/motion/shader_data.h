#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"
#include "engine/loop/task.h"
#include "engine/scene/curve.h"

#include <glm/vec4.hpp>
#include <optional>

class Model;
class SceneObject;

// What can be animated on a surface is a colour or a number, and its name decides which: "_Color" is a colour,
// "_GP1EmissiveStrength01" a number (engine/draw/material.h has them all). There are no other kinds.
ENUM(ShaderPropertyType, Color, Float);

// One such property of a model, and where an animation takes it. All its values are four channels; a number is the
// first of them.
struct ShaderData
{
    static void Describe(Class<ShaderData>& c);

    Ref<Model> TargetMesh;
    std::string Property;
    glm::vec4 ColorValue{1};    // where a colour goes
    float FloatValue = 0;       // where a number goes
    glm::vec4 StartingValue{0}; // where either comes from: what it was when the animation began

    // Instead of going there evenly, a number is what the curve says, and a colour goes from ColorValue to
    // TargetColorValue as the curve goes from 0 to 1.
    bool showCurve = false;
    Curve CurveValue; // its times are seconds; the animation lasts from the first key to the last in any case
    glm::vec4 TargetColorValue{1};
    bool loop = false;

    ShaderPropertyType PropertyType() const;       // a number where surfaces have nothing of that name
    std::optional<glm::vec4> CurrentValue() const; // none there, and none without a model
    glm::vec4 TargetValue() const;
    glm::vec4 ValueAt(float seconds, float duration) const; // of an animation

    void RefreshShader() const { RefreshShader(TargetValue()); }
    void RefreshShader(glm::vec4 value) const;
};

// Those that name no model, on all models of an object.
std::vector<ShaderData> OnAllModels(const SceneObject& object, const std::vector<ShaderData>& properties);

// Animates properties together until the last curve ends, or for ever if one of them loops. Stopped, it leaves them
// where they are.
Task<> PlayShaderAnims(std::vector<ShaderData> properties);

// How a model looks in one of its states.
struct StateShader
{
    static void Describe(Class<StateShader>& c);
    void RefreshShader() const;

    Ref<Model> Target; // of the values that name no other
    std::vector<ShaderData> Properties;
};
