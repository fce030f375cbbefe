#include "game/ui/motion/shader_data.h"

#include "engine/core/value_types.h"
#include "engine/draw/model.h"
#include "engine/scene/scene_value_types.h"

DESCRIBE(ShaderData)
{
    c.Field("TargetMesh", &ShaderData::TargetMesh);
    c.Field("Property", &ShaderData::Property);
    c.Field("ColorValue", &ShaderData::ColorValue);
    c.Field("TargetColorValue", &ShaderData::TargetColorValue);
    c.Field("FloatValue", &ShaderData::FloatValue);
    c.Field("showCurve", &ShaderData::showCurve);
    c.Field("CurveValue", &ShaderData::CurveValue);
    c.Field("loop", &ShaderData::loop);
}

DESCRIBE(StateShader)
{
    c.Field("Target", &StateShader::Target);
    c.Field("Properties", &StateShader::Properties);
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
    if (TargetMesh && TargetMesh->FindColor(Property))
        return ColorValue;
    return {showCurve ? CurveValue.Evaluate(CurveValue.LastTime()) : FloatValue, 0, 0, 0};
}

void ShaderData::RefreshShader(glm::vec4 value) const
{
    Model* model = TargetMesh.Get();
    if (float* color = model ? model->FindColor(Property) : nullptr)
        std::copy_n(&value.x, 3, color);
    else if (float* number = model ? model->FindNumber(Property) : nullptr)
        *number = value.x;
}

void StateShader::RefreshShader() const
{
    for (ShaderData value : Properties)
    {
        if (!value.TargetMesh)
            value.TargetMesh = Target;
        value.RefreshShader();
    }
}
