/*
 * Lists the fields of the camera settings for the engine's class descriptions, and turns a speed
 * into the share of the way for one frame.
 */
#include "game/city/camera/camera_settings.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"

#include <algorithm>
#include <cmath>

DESCRIBE(CameraSettings)
{
    c.Namespace("Dunmarrow.City");
    FIELDS(movementSpeed, releaseMomentum, releaseDistance, releaseThreshold, cameraBoundsShapes, movementLimit,
           movementOffset, minMovementTension, maxEdgeDistance, edgeLerpSpeed, zoomSpeed, zoomInLimit, zoomOutLimit,
           zoomStep, cameraPosition, focusMovementSpeed, focusAngle, unfocusAngle, focusZoomSpeed, unfocusZoomSpeed,
           focusScreenPadding, focusOffset, returnsFromFocus, coveredEdges, badgeSize, shakeDuration,
           maxShakeIntensity);
}

DESCRIBE(CameraSettings_City)
{
    c.Extends<CameraSettings>();
    c.Namespace("Dunmarrow.City");
    FIELDS(transitionBufferTime);
}

DESCRIBE(CameraSettings_Mansion)
{
    c.Extends<CameraSettings>();
    c.Namespace("Dunmarrow.Mansion");
}

float CameraSettings::PartOfWay(float speed)
{
    // The clamp keeps the base of pow from going negative. With a step of 0.02 and a speed of 10,
    // 0.8 is left after each step; a frame of 0.04 covers 1 - 0.64 = 0.36, as two steps would.
    const float left = 1 - std::clamp(Time::FixedStep() * speed, 0.0f, 1.0f);
    return 1 - std::pow(left, Time::Delta() / Time::FixedStep());
}
