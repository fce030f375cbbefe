#pragma once

#include "engine/scene/bound_operation.h"
#include "engine/scene/component.h"
#include "game/backend/remote_settings_asset.h"

// content/settings/DeviceShakeDetectorSettings.json
class DeviceShakeDetectorSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<DeviceShakeDetectorSettings>& c);

    float ShakeThreshold = 5; // of the acceleration in g, squared
};

// Calls an operation in each fixed step in which somebody shakes the device.
class DeviceShakeDetector : public Component
{
public:
    static void Describe(Class<DeviceShakeDetector>& c);

    void OnShake() { onShakeEvent.Call(*this); }

protected:
    void OnCreate() override;
    void OnFixedStep() override;

private:
    Ref<DeviceShakeDetectorSettings> shakeSettings;
    BoundOperation onShakeEvent;
    float shakeThreshold = -1; // below 0 nothing is a shake
};
