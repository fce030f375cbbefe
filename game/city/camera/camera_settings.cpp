#include "game/city/camera/camera_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"

DESCRIBE(CameraSettings)
{
    using T = CameraSettings;
    c.Namespace("Dunmarrow.City");
    c.Field("movementSpeed", &T::movementSpeed);
    c.Field("releaseMomentum", &T::releaseMomentum);
    c.Field("releaseDistance", &T::releaseDistance);
    c.Field("releaseThreshold", &T::releaseThreshold);
    c.Field("cameraBoundsShapes", &T::cameraBoundsShapes);
    c.Field("movementLimit", &T::movementLimit);
    c.Field("movementOffset", &T::movementOffset);
    c.Field("minMovementTension", &T::minMovementTension);
    c.Field("maxEdgeDistance", &T::maxEdgeDistance);
    c.Field("edgeLerpSpeed", &T::edgeLerpSpeed);
    c.Field("zoomSpeed", &T::zoomSpeed);
    c.Field("zoomInLimit", &T::zoomInLimit);
    c.Field("zoomOutLimit", &T::zoomOutLimit);
    c.Field("zoomStep", &T::zoomStep);
    c.Field("cameraPosition", &T::cameraPosition);
    c.Field("focusMovementSpeed", &T::focusMovementSpeed);
    c.Field("focusAngle", &T::focusAngle);
    c.Field("unfocusAngle", &T::unfocusAngle);
    c.Field("focusZoomSpeed", &T::focusZoomSpeed);
    c.Field("unfocusZoomSpeed", &T::unfocusZoomSpeed);
    c.Field("focusScreenPadding", &T::focusScreenPadding);
    c.Field("focusOffset", &T::focusOffset);
    c.Field("returnsFromFocus", &T::returnsFromFocus);
    c.Field("coveredEdges", &T::coveredEdges);
    c.Field("shakeDuration", &T::shakeDuration);
    c.Field("maxShakeIntensity", &T::maxShakeIntensity);
}

DESCRIBE(CameraSettings_City)
{
    c.Extends<CameraSettings>();
    c.Namespace("Dunmarrow.City");
    c.Field("transitionBufferTime", &CameraSettings_City::transitionBufferTime);
}

DESCRIBE(CameraSettings_Mansion)
{
    c.Extends<CameraSettings>();
    c.Namespace("Dunmarrow.Mansion");
}
