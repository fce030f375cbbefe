/*
 * Describes a lamp's fields to content, and copies its light into a pool moved to its object and
 * scaled with it.
 */
#include "engine/draw/lamp.h"

#include "engine/draw/opaque_color.h"
#include "engine/draw/world_graphic.h"

DESCRIBE(Lamp)
{
    c.Extends<Component>();
    c.Field("radius", &Lamp::radius);
    c.Field("color", &Lamp::color, opaqueColor);
    c.Field("strength", &Lamp::strength);
    c.Field("halo", &Lamp::halo);
}

LightPool Lamp::Pool() const
{
    LightPool pool = *this;
    pool.position = GetObject().Position();
    pool.radius *= ScaleOf(GetObject());
    return pool;
}
