#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/object.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

template <class T>
class Class;

// How an overview camera moves. A speed is the part of the way that is done in a second; distances lie on the ground.
class CameraSettings : public Object
{
public:
    static void Describe(Class<CameraSettings>& c);

    // The same way in a second, however many pictures it has. A speed of 50 keeps the ground exactly below the finger.
    static float PartOfWay(float speed);

    MEMBER_ENUM(CameraBoundsShapes, Square, Diamond);           // along the diagonals, or along the axes
    MEMBER_ENUM(CameraPositionType, None, Center, UpperCenter); // the last one goes nearer to what is looked at

    // Dragging
    float movementSpeed = 3;
    float releaseMomentum = 5;
    float releaseDistance = 25;  // a throw leads so far at most
    float releaseThreshold = 30; // of the ground in a second; whoever drags slower throws nothing

    // Where the player may look; a city multiplies the limit by its size
    CameraBoundsShapes cameraBoundsShapes = CameraBoundsShapes::Square;
    glm::vec2 movementLimit{50};
    glm::vec2 movementOffset{0};
    float minMovementTension = 0.1f; // what is left of a drag at the greatest distance from there
    float maxEdgeDistance = 35;
    float edgeLerpSpeed = 3; // back inside

    // Zoom. The camera flies at zoomStep × level above the ground.
    float zoomSpeed = 10;
    float zoomInLimit = 25;
    float zoomOutLimit = 55; // more in a window that is higher than wide. LookAtAll finds its own
    glm::vec3 zoomStep{0, 10, -10};

    // Looking at something
    CameraPositionType cameraPosition = CameraPositionType::Center;
    float focusMovementSpeed = 3;
    float focusAngle = -20; // degrees
    float unfocusAngle = 20;
    float focusZoomSpeed = 2;
    float unfocusZoomSpeed = 10;
    float focusScreenPadding = 25; // levels on top of ten for each unit of its size
    glm::vec3 focusOffset{0};      // from it to the middle of the picture: a panel lies beside it
    bool returnsFromFocus = false; // to where it was before; else it stays there

    // Counters, tabs and tasks lie there: left, top, right and bottom, in parts of the height of a picture of 16:9.
    glm::vec4 coveredEdges{0};
    glm::vec2 badgeSize{0}; // of what floats over a house, in the same

    float shakeDuration = 3;
    float maxShakeIntensity = 0.7f;
};

class CameraSettings_City : public CameraSettings
{
public:
    static void Describe(Class<CameraSettings_City>& c);

    float transitionBufferTime = 0.5f; // after the flight into a new city
};

class CameraSettings_Mansion : public CameraSettings
{
public:
    static void Describe(Class<CameraSettings_Mansion>& c);
};
