/*
 * Reads, works out and writes one named property of a model, with colours and numbers alike
 * carried in a vec4. PlayShaderAnims runs several together: it notes their starting values, then
 * each frame hands what ValueAt gives to RefreshShader. OnAllModels spreads properties without a
 * model over those of an object, while StateShader falls back on its one Target and writes the
 * final values at once.
 */
#include "game/ui/motion/shader_data.h"

#include "engine/core/value_types.h"
#include "engine/draw/model.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scene_value_types.h"

#include <algorithm>
#include <glm/common.hpp>

DESCRIBE(ShaderData)
{
    FIELDS(TargetMesh, Property, ColorValue, TargetColorValue, FloatValue, showCurve, CurveValue, loop);
}

DESCRIBE(StateShader)
{
    FIELDS(Target, Properties);
}

ShaderPropertyType ShaderData::PropertyType() const
{
    // Asks a default material and not TargetMesh, so the kind is known without a model.
    return Material().FindColor(Property) ? ShaderPropertyType::Color : ShaderPropertyType::Float;
}

std::optional<glm::vec4> ShaderData::CurrentValue() const
{
    Model* model = TargetMesh.Get();
    if (const float* color = model ? model->FindColor(Property) : nullptr)
        return glm::vec4(color[0], color[1], color[2], 1);
    if (const float* number = model ? model->FindNumber(Property) : nullptr)
        return glm::vec4(*number, 0, 0, 0);
    return {};
}

glm::vec4 ShaderData::TargetValue() const
{
    return PropertyType() == ShaderPropertyType::Color ? ColorValue : glm::vec4(FloatValue, 0, 0, 0);
}

glm::vec4 ShaderData::ValueAt(float seconds, float duration) const
{
    // With a duration of 2, half a second is a quarter of the way.
    if (!showCurve)
        return glm::mix(StartingValue, TargetValue(), std::clamp(seconds / duration, 0.0f, 1.0f));
    // The curve is read at the seconds themselves, not at a part of the duration. Only a colour's
    // mix is clamped; a number may go beyond 0 and 1.
    const float value = CurveValue.Evaluate(seconds);
    return PropertyType() == ShaderPropertyType::Color
               ? glm::mix(ColorValue, TargetColorValue, std::clamp(value, 0.0f, 1.0f))
               : glm::vec4(value, 0, 0, 0);
}

void ShaderData::RefreshShader(glm::vec4 value) const
{
    Model* model = TargetMesh.Get();
    // Three channels are copied, so a colour's alpha is dropped. Without a model or such a
    // property nothing is written.
    if (float* color = model ? model->FindColor(Property) : nullptr)
        std::copy_n(&value.x, 3, color);
    else if (float* number = model ? model->FindNumber(Property) : nullptr)
        *number = value.x;
}

std::vector<ShaderData> OnAllModels(const SceneObject& object, const std::vector<ShaderData>& properties)
{
    std::vector<ShaderData> all;
    // A property without a model becomes one copy for each model found, and drops out if there are
    // none.
    for (const ShaderData& property : properties)
        if (property.TargetMesh)
            all.push_back(property);
        else
            for (Model* model : object.FindAll<Model>())
                all.emplace_back(property).TargetMesh = model;
    return all;
}

Task<> PlayShaderAnims(std::vector<ShaderData> properties)
{
    float end = 0;
    bool loops = false;
    for (ShaderData& property : properties)
    {
        property.StartingValue = property.CurrentValue().value_or(glm::vec4(0));
        // The longest curve sets the common length, even for properties that don't show theirs,
        // and a single loop flag repeats the whole set.
        end = std::max(end, property.CurveValue.LastTime());
        loops |= property.loop;
    }
    for (float time = 0; time < end; co_await NextFrame())
    {
        const float before = time;
        time += Time::Delta();
        for (const ShaderData& property : properties)
        {
            const std::vector<CurveKey>& keys = property.CurveValue.Keys();
            const float first = keys.empty() ? 0 : keys.front().time, last = keys.empty() ? end : keys.back().time;
            // Lets through the one step that crosses the last key, pinned to it: with last at 1
            // and time going from 0.95 to 1.02, the value at 1 is written, and then no more.
            if (time >= first && before < last)
                property.RefreshShader(property.ValueAt(std::min(time, last), last));
        }
        // Going back to 0 before the loop's test keeps time below end, so it runs until stopped.
        if (loops && time >= end)
            time = 0;
    }
}

void StateShader::RefreshShader() const
{
    // Works on copies, so filling in Target leaves the stored Properties as they are.
    for (ShaderData value : Properties)
    {
        if (!value.TargetMesh)
            value.TargetMesh = Target;
        value.RefreshShader();
    }
}
