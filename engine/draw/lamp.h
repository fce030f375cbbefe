#pragma once

#include "engine/draw/live_component.h"
#include "engine/draw/view.h"

// Warm light around its object. It has no source to see by itself, only a halo in the air.
//     "Lamp": { "radius": 5, "strength": 1.4, "halo": 2.2 }
class Lamp final : public LiveComponent<Lamp>, public LightPool
{
public:
    static void Describe(Class<Lamp>& c);

    float halo = 0; // how wide it is

    LightPool Pool() const; // where it is now
};
