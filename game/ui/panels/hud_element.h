#pragma once

#include "engine/scene/component.h"

// A part of the HUD. The panel switches its object on and off with its group.
class HUD_Element : public Component
{
public:
    static void Describe(Class<HUD_Element>& c);

    virtual void Init() {} // once, before anything of the HUD is seen
    virtual void Show() {} // each time that the HUD is asked for it, also when it is there already
};
