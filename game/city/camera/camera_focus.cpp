/*
 * Decides what the camera looks at when the game points it at something. A focus stands above
 * everything else until ClearFocus; below it, shown keeps the houses and the place that the view
 * returns to. PlaceShown works out the middle of the picture from these, and PoseOfFocus does so
 * for a focus. LookAtObject and LookAtAll jump to their view, while the others only set a goal
 * that is glided to. The shaking of the camera stands at the end.
 */
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_building.h"

#include <algorithm>
#include <cmath>

static glm::vec3 GroundBelow(const SceneObject& object)
{
    // The middle of the bounds is taken, not the object's own position, which need not be at its
    // middle. The factor drops the height.
    return CameraGeometry::BoundsOf(object).Center() * glm::vec3(1, 0, 1);
}

void CameraController::LookAtObject(const SceneObject& object)
{
    shown = Shown{.houses = {&object}, .place = Reach().NearestPoint(GroundBelow(object))};
    // PlaceShown reads shown, so that has to be set first. Setting both the position and the rig
    // leaves nothing to glide.
    position = PlaceShown();
    GetObject().SetPosition(position);
}

void CameraController::SetFocus(SceneObject& object, const CameraFocus& wish)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 size = CameraGeometry::BoundsOf(object).Size();
    // Something that is shown already is kept, so a second focus doesn't overwrite the way back.
    if (!shown)
        shown = Shown{.place = Reach().NearestPoint(position)}; // where he comes back to
    // A house of 4 by 6 by 3 with a padding of 20 needs level 80. If zoomInLimit is 100, it is
    // seen from 100; a zoom that the caller names is taken without this limit.
    const float needed = settings.focusScreenPadding + 10 * std::max({size.x, size.y, size.z});
    focus = {&object, settings.focusOffset,
             settings.zoomStep * wish.zoom.value_or(std::max(settings.zoomInLimit, needed)), wish.speed};
    // From the upper center the camera comes down by the longer side of the object on the ground.
    if (wish.position.value_or(settings.cameraPosition) == CameraSettings::CameraPositionType::UpperCenter)
        focus.zoom.y -= std::max(size.x, size.z);
}

void CameraController::SetFocus_Building(const CityBuilding& building, const CameraFocus& wish)
{
    // Which is to the right of the house.
    static constexpr glm::vec3 besidePanel(-17.5f, 0, 17.5f);
    SetFocus(building.GetObject(), wish);
    // SetFocus replaces the whole focus, so the offset and the height can only be changed after
    // it.
    focus.offset = besidePanel;
    if (wish.position.value_or(Settings().cameraPosition) != CameraSettings::CameraPositionType::UpperCenter)
        return;
    const auto* block = dynamic_cast<const CityBuilding_Block*>(&building);
    // A building that is no block counts as not owned by a rival. An offset of 0.8 brings a height
    // of 100 down to 80.
    focus.zoom.y *= block && block->IsRivalOwned() ? rivalOffset : buildingOffset;
}

CameraController::CameraPose CameraController::PoseOfFocus() const
{
    const CameraSettings& settings = Settings();
    // A narrow window has less room beside a panel. It shows as much from side to side as a wide one.
    const float narrowness = std::max(1.0f, window.y / window.x * 16 / 9);
    // The bounds are read anew each time, so an object that moves is followed.
    return {.place = geometry.GroundBehind(CameraGeometry::BoundsOf(*focus.object).Center() + focus.offset),
            .zoom = focus.zoom * std::clamp(farthest * settings.zoomStep.y / focus.zoom.y, 1.0f, narrowness),
            .angle = settings.focusAngle,
            .speed = settings.focusMovementSpeed * focus.speed,
            .zoomSpeed = settings.focusZoomSpeed,
            .sizeSpeed = settings.zoomSpeed};
}

void CameraController::ClearFocus()
{
    if (!focus.object)
        return;
    // The focus is emptied first, and its object is kept here for the view that may stay on it.
    const Ref<SceneObject> left = std::exchange(focus, {}).object;
    ZoomTo(zoomShare * farthest); // the window may have changed
    // Otherwise shown is left as it was, and the view glides back to it.
    if (!Settings().returnsFromFocus)
        shown = Shown{.houses = {left.Get()}, .place = Reach().NearestPoint(GroundBelow(*left))};
}

void CameraController::OnRequestFocus(const AnyValue&, const Event_RequestFocus& request)
{
    // A requested focus uses this position whatever the settings say.
    SetFocus(*request.Target, {.position = CameraSettings::CameraPositionType::UpperCenter});
}

void CameraController::BringIntoSight(const std::vector<const SceneObject*>& houses, float roomAbove)
{
    // The old place is worked out before shown is replaced, so each call goes on from where the
    // last one led. The houses are kept as plain pointers and must live as long as they are shown.
    shown = Shown{houses, roomAbove, shown ? PlaceShown() : Reach().NearestPoint(position)};
}

glm::vec3 CameraController::PlaceShown() const
{
    // Call this only while something is shown. A missing place stands for the overview.
    const glm::vec3 place = shown->place.value_or(overviewPosition);
    if (shown->houses.empty())
        return place;
    return geometry.PlaceToSee(shown->houses, shown->roomAbove, place, level);
}

void CameraController::LookAtAll(std::vector<glm::vec3> points)
{
    overview = std::move(points);
    // A showing without a place or houses leads to overviewPosition, which FitToWindow brings up
    // to date. So the points and the full zoom share must be set before it is called.
    shown = Shown{};
    zoomShare = 1;
    FitToWindow();
}

void CameraController::FindFarthestView()
{
    farthest = Settings().zoomOutLimit * std::max(1.0f, window.y / window.x);
    // Without points to show, the limit from the settings stands, widened for a high window: 100
    // becomes 200 at 1080 by 2160.
    if (overview.empty())
        return;
    const CameraGeometry::View whole = geometry.NearestViewOf(overview);
    farthest = whole.level;
    overviewPosition = whole.place;
}

// Shaking

void CameraController::OnRequestCameraShake(const AnyValue&, const Event_RequestCameraShake& request)
{
    const CameraSettings& settings = Settings();
    // Each request starts a task of its own, and a duration or intensity that isn't above 0 is
    // taken from the settings.
    Run(Shake(request.Duration > 0 ? request.Duration : settings.shakeDuration,
              request.Intensity > 0 ? request.Intensity : settings.maxShakeIntensity));
}

static glm::vec3 InUnitSphere()
{
    for (;;)
    {
        auto any = [] { return SharedRandom().Float(-1, 1); };
        const glm::vec3 point(any(), any(), any());
        // (0.9, 0.9, 0) has a squared length of 1.62 and is drawn again; (0.5, 0.5, 0.5) has 0.75
        // and is used.
        if (glm::dot(point, point) <= 1)
            return point;
    }
}

// Each one moves the camera by its own way, and takes it back: so several may shake it at once, and while it flies.
Task<> CameraController::Shake(float duration, float intensity)
{
    SceneObject& eye = sceneCamera->GetObject();
    glm::vec3 moved(0);
    for (float amount = 0.1f; duration > 0; duration -= Time::Delta())
    {
        amount = std::min(amount + Time::Delta() / 5, intensity);
        const glm::vec3 next = InUnitSphere() * amount;
        // If the last offset was 0.2 and the next is -0.1, the camera moves by -0.3, so offsets
        // don't add up over the frames.
        eye.SetLocalPosition(eye.Local().position + next - moved);
        moved = next;
        co_await NextFrame();
    }
    // When the time is up, the last offset is still in the position and has to be taken out. With
    // a duration of 0 or less it is zero, and nothing moves.
    eye.SetLocalPosition(eye.Local().position - moved);
}
