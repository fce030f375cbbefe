#pragma once

#include "engine/scene/component.h"
#include "game/records/currency_types.h"

class ParticleEffect;
class TweenAnimator;

// The place on the HUD where icons of one kind land.
//     { "use": "widgets/hud_counter", "lands": "Soft" }
class FlyoutTarget : public Component
{
public:
    static void Describe(Class<FlyoutTarget>& c);

    int Priority() const { return priority; }
    void OnHit(); // an icon has arrived

protected:
    void OnStart() override;

private:
    FlyoutTargets flyoutTarget = FlyoutTargets::Invalid;
    int priority = 0; // among places of the same kind: the lowest that is seen gets the icons
    Ref<ParticleEffect> pfx;
    Ref<TweenAnimator> anim;
};
