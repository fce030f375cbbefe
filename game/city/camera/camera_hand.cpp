/*
 * Turns fingers and wheel into a place for the middle of the picture, a level, and the speed at
 * which the place is to be reached; it doesn't move the camera itself. Read takes the new fingers,
 * starts or throws a drag and zooms, then Pull drags and applies the edge. Between frames they
 * share the ground first touched, the smoothed drag speed and the tension, which GiveAtEdge leaves
 * for the next drag or throw. The level is also kept as a share of the farthest one, so that it
 * can be fitted to another window.
 */
#include "game/city/camera/camera_hand.h"

#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "engine/ui/world_tap.h"
#include "game/city/camera/camera_settings.h"

#include <algorithm>
#include <utility>

CameraHand::CameraHand(Ref<CameraSettings> settings, CameraGeometry geometry)
    : settings(std::move(settings)), geometry(std::move(geometry))
{
}

static glm::vec2 MiddleOf(const std::vector<Touch>& fingers)
{
    glm::vec2 sum(0);
    for (const Touch& touch : fingers)
        sum += touch.position;
    return sum / float(fingers.size());
}

// Only a single finger that leaves throws; two that leave together don't. Fingers are compared by
// their identity, not their position, so StartDrag runs when one comes or goes and not when one
// moves. IsDown is asked before MiddleOf, which would divide by zero without fingers.
bool CameraHand::Read()
{
    const std::vector<Touch> before = std::exchange(fingers, Pointer::FingersOnWorld());
    if (fingers.empty() && before.size() == 1)
        Throw(before.front().position);
    else if (!fingers.empty() && !std::ranges::equal(fingers, before, {}, &Touch::finger, &Touch::finger))
        StartDrag();
    const bool hasZoomed = Zoom();
    return hasZoomed || (IsDown() && glm::distance(MiddleOf(fingers), dragStartPixel) > WorldTap::Trembling());
}

void CameraHand::Pull()
{
    if (fingers.size() == 1)
        Drag(fingers.front());
    GiveAtEdge();
}

// Dragging

// Whenever a finger has come or gone.
void CameraHand::StartDrag()
{
    std::vector<Touch> seen = fingers;
    // Taking off this frame's movement gives the pixels where the fingers were before it, so the
    // first movement counts as part of the drag.
    for (Touch& touch : seen)
        touch.position -= touch.delta;
    dragStartPixel = MiddleOf(seen);
    dragStartGround = geometry.GroundAt(dragStartPixel);
    place = geometry.Middle();
    speed = settings->movementSpeed;
    dragSpeed = glm::vec3(0);
}

void CameraHand::Drag(const Touch& finger)
{
    static constexpr float forgets = 28;
    // Without time there is no speed to divide out.
    if (Time::Delta() <= 0)
        return;
    const glm::vec3 ground = geometry.GroundAt(finger.position);
    const glm::vec3 before = geometry.GroundAt(finger.position - finger.delta);
    // The rig goes the opposite way to the finger: if ground 10 was touched and ground 7 now lies
    // below it, the rig moves 3 on, and 10 is below it again. Tension is the one from the last
    // Pull, and shortens this outside the edge.
    place = geometry.Middle() + (dragStartGround - ground) * tension;
    dragSpeed = glm::mix(dragSpeed, (before - ground) / Time::Delta(), CameraSettings::PartOfWay(forgets));
}

// The ground flies on as fast as the finger has moved it, and comes to rest.
void CameraHand::Throw(glm::vec2 pixel)
{
    const float pace = glm::length(dragSpeed);
    // Outside the edge nothing is thrown, as GiveAtEdge brings the view back.
    if (tension < 1)
        return;
    if (pace <= settings->releaseThreshold)
        return KeepBelow(pixel, geometry.GroundAt(pixel));
    speed = settings->releaseMomentum;
    // The speed is a part of the way in a second, so a way of pace / speed starts off at the
    // finger's pace. With a momentum of 5, a pace of 50 leads 10 units; 200 would lead 40 and is
    // cut to a releaseDistance of 25.
    place = geometry.Middle() + dragSpeed * (std::min(pace / speed, settings->releaseDistance) / pace);
}

// The middle of the picture arrives together with the zoom. Meanwhile this point stays there.
void CameraHand::KeepBelow(glm::vec2 pixel, glm::vec3 point)
{
    // Reads the new level, so ZoomTo has to run first.
    place = geometry.PlaceToHold(pixel, point, level);
    speed = settings->zoomSpeed;
}

// Zoom

void CameraHand::ZoomTo(float newLevel)
{
    // The inner min keeps the lower bound from passing the upper one, which std::clamp forbids.
    // SetFarthest must have been called, since farthest starts at 0 and is divided by below.
    level = std::clamp(newLevel, std::min(settings->zoomInLimit, farthest), farthest);
    zoomShare = level / farthest;
}

bool CameraHand::HasZoomedOut() const
{
    static constexpr float almostAll = 0.98f; // fingers that leave the glass may still move apart a little
    return fingers.size() != 1 && zoomShare > almostAll;
}

// How far two fingers have moved apart, in points.
static float Spread(const std::vector<Touch>& fingers)
{
    if (fingers.size() < 2)
        return 0;
    const glm::vec2 now = fingers[1].position - fingers[0].position;
    const glm::vec2 before = now - fingers[1].delta + fingers[0].delta;
    return (glm::length(now) - glm::length(before)) / Screen::PixelsPerPoint();
}

// With two fingers or the wheel, about what lies below them. False where it doesn't go farther.
bool CameraHand::Zoom()
{
    static constexpr float notch = 120, wholeWay = 430; // points that two fingers move apart for as much
    const Pointer::WheelTurn wheel = Pointer::WheelOnWorld();
    const float points = Spread(fingers) + wheel.steps * notch, before = zoomShare;
    // Moving apart lowers the level. Between 25 and 55 one notch is 120 / 430 × 30, about 8.4
    // levels.
    if (points != 0)
        ZoomTo(level - points / wholeWay * (farthest - settings->zoomInLimit));
    // Runs even if the level stays the same, so two fingers also drag the ground.
    if (fingers.size() > 1)
        KeepBelow(MiddleOf(fingers), dragStartGround);
    if (zoomShare == before)
        return false;
    closeUp = {};
    if (IsDown())
        return true;
    KeepBelow(wheel.position, geometry.GroundAt(wheel.position));
    // Only the wheel, and only going nearer, leaves a place that Reach admits; any other change of
    // zoom has just cleared it.
    if (zoomShare < before)
        closeUp = place;
    return true;
}

// The edge

void CameraHand::SetCity(glm::vec2 size, std::vector<Ref<SceneObject>> all)
{
    static constexpr float margin = 20;
    citySize = size;
    houses = std::move(all);
    std::vector<glm::vec3> places;
    for (const Ref<SceneObject>& house : houses)
        places.push_back(house->Position());
    aroundHouses = CameraBounds::SquareAround(places, margin);
}

// The nearer the camera is, the farther he may go.
CameraBounds CameraHand::Reach() const
{
    // A diamond is used as it stands, without houses, ledTo or closeUp.
    const glm::vec2 limit = settings->movementLimit * citySize;
    if (settings->cameraBoundsShapes == CameraSettings::CameraBoundsShapes::Diamond)
        return CameraBounds::Diamond(settings->movementOffset, limit);
    CameraBounds bounds = CameraBounds::Square(settings->movementOffset, limit);
    if (aroundHouses)
    {
        // 0 at the nearest level and 1 at the farthest: level 40 between 25 and 55 gives 0.5.
        const float part = (level - settings->zoomInLimit) / (farthest - settings->zoomInLimit);
        bounds = CameraBounds::Mix(*aroundHouses, bounds, std::clamp(part, 0.0f, 1.0f));
    }
    // Adds for each house the nearest place from which it can be seen at this level, so the edge
    // never hides one.
    for (const Ref<SceneObject>& house : houses)
        bounds.Include(geometry.PlaceToSee(*house, bounds.NearestPoint(house->Position()), level));
    bounds.Include(ledTo);
    if (closeUp)
        bounds.Include(*closeUp);
    return bounds;
}

// An own place is ignored while closeUp stands, or it would take away the spot he zoomed to.
void CameraHand::LeadTo(glm::vec3 newPlace, bool isOwn)
{
    if (closeUp && isOwn)
        return;
    ledTo = newPlace;
    closeUp = {};
}

void CameraHand::StayInPlace()
{
    // Tension is exactly 1 only inside the edge, where the distance is set to 0.
    if (tension == 1)
        closeUp = place;
}

// The farther outside, the harder the ground is to drag; let go, it comes back.
void CameraHand::GiveAtEdge()
{
    const CameraBounds bounds = Reach();
    const glm::vec3 nearest = bounds.NearestPoint(place);
    const float distance = bounds.Contains(place) ? 0 : glm::distance(place, nearest);
    if (distance > 0 && !IsDown())
        place = glm::mix(place, nearest, CameraSettings::PartOfWay(settings->edgeLerpSpeed));
    else if (distance > settings->maxEdgeDistance)
        place = nearest + (place - nearest) * (settings->maxEdgeDistance / distance);
    // With a greatest distance of 35, a place 14 outside leaves 1 - 0.4 = 0.6 of a drag; at 35 the
    // minimum takes over.
    tension = std::max(settings->minMovementTension, 1 - distance / settings->maxEdgeDistance);
}
