/*
 * Describes atmospheres, wet ground and lamps to content, and turns their settings into the values
 * for drawing. SeenBy picks the atmosphere for a camera's layers, and its GetDaylight and GetFog
 * then give light and fog.
 */
#include "engine/draw/lights.h"

#include "engine/draw/opaque_color.h"
#include "engine/draw/world_graphic.h"
#include "engine/scene/palette.h"

DESCRIBE(Atmosphere)
{
    c.Extends<Component>();
    c.Field("sun", &Atmosphere::direction);
    c.Field("lit", &Atmosphere::lit, opaqueColor);
    FIELDS(litStrength);
    c.Field("shade", &Atmosphere::shade, opaqueColor);
    FIELDS(shadeStrength, fillFrom, fill, shadowDistance, softness);
    c.Field("fog", &Atmosphere::fogColor, opaqueColor);
    FIELDS(fogStart, fogEnd, vignette, darkness);
    c.Operation("SetDarkness", &Atmosphere::SetDarkness);
}

static constexpr float dusk = 0.2f; // the darkness in which all lamps are lit

// Gives the last match in the order of All(), or null if no atmosphere is on a layer of the mask.
const Atmosphere* Atmosphere::SeenBy(int layerMask)
{
    const Atmosphere* last = nullptr;
    for (const Atmosphere* atmosphere : All())
    {
        if (layerMask >> atmosphere->GetObject().Layer() & 1)
            last = atmosphere;
    }
    return last;
}

Daylight Atmosphere::GetDaylight() const
{
    // Copies the daylight part of this object, so the day's settings stay untouched and darkness
    // can change freely.
    Daylight light = *this;
    const float night = glm::clamp(darkness, 0.0f, 1.0f);
    light.lit = glm::mix(lit, shade, night);
    light.litStrength = glm::mix(litStrength, shadeStrength, night);
    // Goes halfway to 1 at most: 0.6 by day becomes 0.8 at full night.
    light.shadeStrength = glm::mix(shadeStrength, 1.0f, night * 0.5f);
    // Lamps are at half at a darkness of 0.1, and full from 0.2 on.
    light.lamps = std::min(night / dusk, 1.0f);
    return light;
}

Fog Atmosphere::GetFog(glm::vec3 center) const
{
    return {.color = fogColor,
            .center = center,
            .start = fogStart,
            .end = fogEnd,
            .vignette = vignette,
            .vignetteColor = Palette::Find("ink").value_or(glm::vec4(0))};
}

DESCRIBE(WetGround)
{
    c.Extends<Component>();
    FIELDS(strength);
}

DESCRIBE(Lamp)
{
    c.Extends<Component>();
    FIELDS(radius);
    c.Field("color", &Lamp::color, opaqueColor);
    FIELDS(strength, halo);
}

PointLight Lamp::Light() const
{
    PointLight light = *this;
    light.position = GetObject().Position();
    // The radius grows with the object; the strength doesn't.
    light.radius *= WorldScale(GetObject());
    return light;
}
