#pragma once

#include "engine/scene/component.h"
#include "game/ui/panel_animation.h"

// Opens and closes a panel by the parameter "Enabled" of its animator. A panel with an animator gets one by itself.
class EngineAnimation_PanelAnimationHandler : public Component, public IPanelAnimationHandler
{
public:
    static void Describe(Class<EngineAnimation_PanelAnimationHandler>& c);

    Task<> TurnOn() override { return Turn(true); }
    Task<> TurnOff() override { return Turn(false); }

private:
    Task<> Turn(bool on);
};
