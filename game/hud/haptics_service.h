#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/helpers/active_interface.h"
#include "game/framework/services/service_kinds.h"

ENUM(HapticPreset, None = -1, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, RigidImpact,
     SoftImpact);

// What a device does to the hand that holds it. Whoever can vibrate makes himself the active one; a desktop can't.
class IVibration : public ActiveInterface<IVibration>
{
public:
    virtual void Play(HapticPreset preset) = 0;
    virtual void SetEnabled(bool on) = 0;
};

// Lets the player feel some of what he hears.
class HapticsService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<HapticsService>& c);

    static void Haptic(HapticPreset preset);
    static void ToggleHaptics(bool on);

    void InitEssentials() override {}
    void InitFinal() override;
};
