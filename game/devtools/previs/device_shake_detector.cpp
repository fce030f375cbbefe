/*
 * Polls the acceleration in each fixed step and calls the bound operation each time its squared
 * length reaches the threshold, so one long shake may call it many times.
 */
#include "game/devtools/previs/device_shake_detector.h"

#include "engine/core/value_types.h"
#include "engine/ui/input.h"

#include <glm/geometric.hpp>

DESCRIBE(DeviceShakeDetectorSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(ShakeThreshold);
}

DESCRIBE(DeviceShakeDetector)
{
    c.Extends<Component>();
    FIELDS(shakeSettings, onShakeEvent, shakeThreshold);
    c.Operation("OnShake", &DeviceShakeDetector::OnShake);
}

void DeviceShakeDetector::OnCreate()
{
    if (shakeSettings)
        shakeThreshold = shakeSettings->ShakeThreshold;
}

void DeviceShakeDetector::OnFixedStep()
{
    const glm::vec3 acceleration = Input::Acceleration();
    // Squares are compared, which needs no root: the default setting of 5 is reached at about 2.24
    // g.
    if (shakeThreshold >= 0 && glm::dot(acceleration, acceleration) >= shakeThreshold)
        OnShake();
}
