#pragma once

#include "engine/scene/component.h"
#include "game/ui/tween_entry.h"

// A tween that many use, in a template of its own: "preset": "template:tweens/pop_in".
class TweenPreset : public Component, public TweenDesign
{
public:
    static void Describe(Class<TweenPreset>& c);
};
