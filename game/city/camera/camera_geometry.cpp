/*
 * Turns places in the world into places in the picture and back, for a camera whose picture is
 * twice its level high. In the picture a point is measured from the world's origin, to the right
 * and up, in world units and with its depth dropped. Covered edges and badges are scaled to the
 * same units, so the rig's place comes from comparing what should be seen with the free part of
 * the picture, then moving over the ground by the difference. No result is kept: settings, window
 * and camera are read anew at each call.
 */
#include "game/city/camera/camera_geometry.h"

#include "engine/draw/camera.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_settings.h"

#include <algorithm>

CameraGeometry::CameraGeometry(Ref<CameraSettings> settings, Ref<Camera> camera)
    : settings(std::move(settings)), camera(std::move(camera))
{
}

// Without a box the bounds shrink to the object's position: the centre still holds and the size is
// zero.
Bounds CameraGeometry::BoundsOf(const SceneObject& object)
{
    const BoxCollider* box = object.FindInChildren<BoxCollider>();
    return box ? box->WorldBounds() : Bounds{object.Position(), object.Position()};
}

SceneObject& CameraGeometry::Rig() const
{
    return *camera->GetObject().Parent();
}

glm::vec3 CameraGeometry::Middle() const
{
    return Rig().Position();
}

// A ray that misses the ground gives the middle, so PlaceToHold then finds no offset and puts the
// rig on the point itself.
glm::vec3 CameraGeometry::GroundAt(glm::vec2 pixel) const
{
    return camera->ScreenToRay(pixel).IntersectGround().value_or(Middle());
}

// The way from the middle to the ground below a pixel grows with the camera's size. If it is 8 at
// size 40, it is 4 at level 20, so the rig stands 4 short of the point.
glm::vec3 CameraGeometry::PlaceToHold(glm::vec2 pixel, glm::vec3 point, float level) const
{
    return point - (GroundAt(pixel) - Middle()) * (level / camera->size);
}

// It may still be on its way back from a house.
glm::quat CameraGeometry::Rotation() const
{
    glm::vec3 rig = ToEuler(Rig().Local().rotation);
    // Only the tilt is replaced, by that of the overview; the rig's other angles stay as they are.
    rig.x = settings->unfocusAngle;
    return FromEuler(rig) * camera->GetObject().Local().rotation;
}

// The free part of the picture

// How much of the picture's height a canvas's usual height takes.
static float CanvasScale()
{
    const Canvas usual;
    return usual.PixelsPerUnit() * usual.referenceSize.y / Screen::Size().y;
}

glm::vec4 CameraGeometry::CoveredEdges() const
{
    return settings->coveredEdges * CanvasScale();
}

glm::vec2 CameraGeometry::InPicture(glm::vec3 way) const
{
    return glm::vec2(glm::inverse(Rotation()) * way);
}

Bounds CameraGeometry::InPicture(const SceneObject& house, float level) const
{
    Bounds seen;
    const Bounds walls = BoundsOf(house);
    // The bits of the counter choose low or high for x, y and z: 5 is binary 101, so high x, low
    // y, high z.
    for (int corner = 0; corner < 8; ++corner)
        seen.Add({InPicture(glm::mix(walls.low, walls.high, glm::vec3(corner & 1, corner >> 1 & 1, corner >> 2))), 0});
    seen.Add(BadgeInPicture(house, level));
    return seen;
}

Bounds CameraGeometry::BadgeInPicture(const SceneObject& house, float level) const
{
    const SceneObject* roof = house.FindChild("Roof");
    if (!roof)
        return {};
    // The picture is 2 × level high, so at scale 1 and level 25 a badge height of 0.1 becomes 5
    // units. It stands on the roof's point, centred from side to side.
    const glm::vec2 size = settings->badgeSize * CanvasScale() * 2.0f * level;
    const glm::vec3 place(InPicture(roof->Position()), 0);
    return {place - glm::vec3(size.x / 2, 0, 0), place + glm::vec3(size.x / 2, size.y, 0)};
}

// The ground that lies so far to the right and up in the picture.
glm::vec3 CameraGeometry::GroundBeside(glm::vec3 point, glm::vec2 way) const
{
    const glm::quat turn = Rotation();
    const glm::vec3 up = turn * glm::vec3(0, 1, 0);
    const glm::vec3 ahead(up.x, 0, up.z);
    // A step of one ahead rises in the picture by ahead's squared length, hence the division.
    // Looking down at 30 degrees, ahead is 0.5 long, and one unit up takes 0.5 / 0.25 = 2 units of
    // ground. The camera must not look level, or ahead is zero.
    return point + turn * glm::vec3(way.x, 0, 0) + ahead * (way.y / glm::dot(ahead, ahead));
}

glm::vec3 CameraGeometry::GroundBehind(glm::vec3 point) const
{
    const glm::vec3 below(point.x, 0, point.z);
    return GroundBeside(below, InPicture(point - below));
}

// Where there isn't room for all of it, its upper right is seen: there are the badges.
glm::vec3 CameraGeometry::PlaceToSee(const Bounds& seen, glm::vec3 from, float level) const
{
    const float height = 2 * level;
    const glm::vec4 covered = CoveredEdges() * height;
    const glm::vec2 reach = glm::vec2(Screen::Size().x / Screen::Size().y, 1) * height / 2.0f;
    const glm::vec2 low = InPicture(from) - reach + glm::vec2(covered.x, covered.w);
    const glm::vec2 high = InPicture(from) + reach - glm::vec2(covered.z, covered.y);
    const glm::vec2 back = glm::min(glm::vec2(seen.low) - low, 0.0f);
    // Zero where everything fits. If 8 stick out on the left but only 5 are free on the right,
    // back is -8 and the other side -5, so it moves 5 left and the right edge stays in sight.
    return GroundBeside(from, glm::max(back, glm::vec2(seen.high) - high));
}

glm::vec3 CameraGeometry::PlaceToSee(const SceneObject& house, glm::vec3 from, float level) const
{
    return PlaceToSee(InPicture(house, level), from, level);
}

glm::vec3 CameraGeometry::PlaceToSee(const std::vector<const SceneObject*>& houses, float roomAbove, glm::vec3 from,
                                     float level) const
{
    Bounds all, badges;
    for (const SceneObject* house : houses)
    {
        all.Add(InPicture(*house, level));
        badges.Add(BadgeInPicture(*house, level));
    }
    const glm::vec3 above(0, roomAbove * CanvasScale() * 2 * level, 0);
    // Each pass starts where the last one ended and may undo it, so the most important comes last.
    // The list must not be empty.
    for (Bounds seen : {all, badges, BadgeInPicture(*houses.back(), level)})
    {
        seen.high += above;
        from = PlaceToSee(seen, from, level);
    }
    return from;
}

Area CameraGeometry::BadgeOnScreen(const SceneObject& house, glm::vec3 from, float level) const
{
    const Bounds badge = BadgeInPicture(house, level);
    const float pixels = Screen::Size().y / (2 * level);
    auto pixelOf = [&](glm::vec3 corner)
    { return Screen::Size() / 2.0f + (glm::vec2(corner) - InPicture(from)) * pixels; };
    return {pixelOf(badge.low), pixelOf(badge.high)};
}

CameraGeometry::View CameraGeometry::NearestViewOf(const std::vector<glm::vec3>& points) const
{
    Bounds all;
    for (glm::vec3 point : points)
        all.Add({InPicture(point), 0});
    const glm::vec4 covered = CoveredEdges(); // in parts of the picture's height, as all here
    const glm::vec2 free =
        glm::vec2(Screen::Size().x / Screen::Size().y, 1) - glm::vec2(covered.x + covered.z, covered.y + covered.w);
    // The floor of 0.1 keeps the height finite where the edges cover nearly everything.
    const glm::vec2 needed = glm::vec2(all.Size()) / glm::max(free, 0.1f);
    const float height = std::max({needed.x, needed.y, 2 * settings->zoomInLimit});
    // The rig moves against the covered side: with 0.2 covered on the left only and a height of 50
    // it stands 5 to the left, which puts the points 5 to the right of the middle.
    const glm::vec2 besideMiddle = glm::vec2(covered.z - covered.x, covered.y - covered.w) / 2.0f * height;
    return {GroundBeside(glm::vec3(0), glm::vec2(all.Center()) + besideMiddle), height / 2};
}
