#include "game/city/camera/camera_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"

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
