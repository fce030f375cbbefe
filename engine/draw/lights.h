#pragma once

#include "engine/draw/view.h"
#include "engine/scene/live_component.h"

// The light of a place, for cameras that look at the layer of its object. The one that appeared last counts.
//     "Atmosphere": { "sun": [0.5, -0.85, -0.13], "vignette": 0.7, "darkness": 0.25 }
// Lamps, windows and all else that glows go with the darkness: off by day, and all on from dusk, which is 0.2.
class Atmosphere final : public LiveComponent<Atmosphere>, public Daylight
{
public:
    static void Describe(Class<Atmosphere>& c);
    static const Atmosphere* SeenBy(int layerMask);

    glm::vec3 fogColor{0.075f, 0.094f, 0.149f};
    float fogStart = 0; // from where the camera looks
    float fogEnd = 0;   // 0 is without
    float vignette = 0; // how much "ink" the corners of the picture take, 0 to 1
    float darkness = 0; // 0 is day, in the colours above; 1 is night

    void SetDarkness(float newDarkness) { darkness = newDarkness; }
    Daylight GetDaylight() const; // as dark as it is now
    Fog GetFog(glm::vec3 center) const;
};

// While it is there, what lies flat at the height of its object, or lower, gives back what glows above it: lit windows,
// neon and lamps in wet streets, or in water.
//     "WetGround": { "strength": 0.5 }
class WetGround final : public LiveComponent<WetGround>
{
public:
    static void Describe(Class<WetGround>& c);

    float strength = 0.5f;
};

// A point light at its object. Nothing is seen of it but what it lights, and a halo if it has one.
//     "Lamp": { "radius": 5, "strength": 1.4, "halo": 2.2 }
class Lamp final : public LiveComponent<Lamp>, public PointLight
{
public:
    static void Describe(Class<Lamp>& c);

    float halo = 0; // how wide it is

    PointLight Light() const; // where it is now
};
