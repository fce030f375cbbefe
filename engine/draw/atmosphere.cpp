/*
 * Describes the light and haze of a world as a component, finds the one that a set of layers sees,
 * and hands out its values for drawing. Darkness doesn't change the fields: Light blends a copy of
 * them each time.
 */
#include "engine/draw/atmosphere.h"

#include "engine/draw/opaque_color.h"

DESCRIBE(Atmosphere)
{
    c.Extends<Component>();
    c.Field("sun", &Atmosphere::direction);
    c.Field("lit", &Atmosphere::lit, opaqueColor);
    c.Field("litStrength", &Atmosphere::litStrength);
    c.Field("shade", &Atmosphere::shade, opaqueColor);
    c.Field("shadeStrength", &Atmosphere::shadeStrength);
    c.Field("fillFrom", &Atmosphere::fillFrom);
    c.Field("fill", &Atmosphere::fill);
    c.Field("shadowDistance", &Atmosphere::shadowDistance);
    c.Field("softness", &Atmosphere::softness);
    c.Field("haze", &Atmosphere::hazeColor, opaqueColor);
    c.Field("hazeStart", &Atmosphere::hazeStart);
    c.Field("hazeEnd", &Atmosphere::hazeEnd);
    c.Field("vignette", &Atmosphere::vignette);
    c.Field("darkness", &Atmosphere::darkness);
    c.Operation("SetDarkness", &Atmosphere::SetDarkness);
}

const Atmosphere* Atmosphere::SeenBy(int layerMask)
{
    // Where several match, the last one in the list wins.
    const Atmosphere* last = nullptr;
    for (const Atmosphere* atmosphere : All())
    {
        if (layerMask >> atmosphere->GetObject().Layer() & 1)
            last = atmosphere;
    }
    return last;
}

Daylight Atmosphere::Light() const
{
    Daylight light = *this;
    const float night = glm::clamp(darkness, 0.0f, 1.0f);
    light.lit = glm::mix(lit, shade, night);
    light.litStrength = glm::mix(litStrength, shadeStrength, night);
    // The shade gets stronger as the light goes, up to halfway to 1: 0.6 becomes 0.8 at full
    // darkness. The light itself ends at the unraised 0.6.
    light.shadeStrength = glm::mix(shadeStrength, 1.0f, night * 0.5f);
    return light;
}

Haze Atmosphere::Air(glm::vec3 center) const
{
    return {.color = hazeColor, .center = center, .start = hazeStart, .end = hazeEnd, .vignette = vignette};
}
