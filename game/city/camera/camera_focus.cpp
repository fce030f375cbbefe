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
    return CameraGeometry::BoundsOf(object).Center() * glm::vec3(1, 0, 1);
}

void CameraController::LookAtObject(const SceneObject& object)
{
    shown = {.houses = {&object}, .place = Reach().NearestPoint(GroundBelow(object))};
    position = PlaceShown();
    GetObject().SetPosition(position);
}

void CameraController::SetFocus(SceneObject& object, const CameraFocus& focus)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 size = CameraGeometry::BoundsOf(object).Size();
    if (!focusObject && shown.movedByHand)
        shown = {.place = Reach().NearestPoint(position)}; // where he comes back to
    focusObject = &object;
    focusedPosition = {};
    focusSpeed = focus.speed;
    fingers.clear();

    const float needed = settings.focusScreenPadding + 10 * std::max({size.x, size.y, size.z});
    focusZoom = settings.zoomStep * focus.zoom.value_or(std::max(settings.zoomInLimit, needed));
    if (focus.position.value_or(settings.cameraPosition) == CameraSettings::CameraPositionType::UpperCenter)
        focusZoom.y -= std::max(size.x, size.z);
}

void CameraController::SetFocus_Building(const CityBuilding& building, const CameraFocus& focus)
{
    // Which is to the right of the house.
    static constexpr glm::vec3 besidePanel(-17.5f, 0, 17.5f);
    SetFocus(building.GetObject(), focus);
    focusedPosition = CameraGeometry::BoundsOf(building.GetObject()).Center() + besidePanel;
    if (focus.position.value_or(Settings().cameraPosition) != CameraSettings::CameraPositionType::UpperCenter)
        return;
    const auto* block = dynamic_cast<const CityBuilding_Block*>(&building);
    focusZoom.y *= block && block->IsRivalOwned() ? rivalOffset : buildingOffset;
}

void CameraController::UpdateFocus()
{
    const CameraSettings& settings = Settings();
    // A narrow window has less room beside a panel. It shows as much from side to side as a wide one.
    const float narrowness = std::max(1.0f, window.y / window.x * 16 / 9);
    zoom = focusZoom * std::clamp(farthest * settings.zoomStep.y / focusZoom.y, 1.0f, narrowness);
    position = geometry.GroundBehind(
        focusedPosition.value_or(CameraGeometry::BoundsOf(*focusObject).Center() + settings.focusOffset));
    MoveRig(settings.focusMovementSpeed * focusSpeed);
    if (sceneCamera->orthographic)
        Widen(settings.zoomSpeed);
    else
    {
        MoveCamera(settings.focusZoomSpeed);
        Tilt(settings.focusAngle, settings.focusZoomSpeed);
    }
    PlaceListener();
}

void CameraController::ClearFocus()
{
    if (!focusObject)
        return;
    const Ref<SceneObject> left = std::exchange(focusObject, nullptr);
    ZoomTo(zoomShare * farthest);
    if (!Settings().returnsFromFocus)
        shown = {.houses = {left.Get()}, .place = Reach().NearestPoint(GroundBelow(*left))};
}

void CameraController::OnRequestFocus(const AnyValue&, const Event_RequestFocus& request)
{
    SetFocus(*request.Target, {.position = CameraSettings::CameraPositionType::UpperCenter});
}

void CameraController::BringIntoSight(const std::vector<const SceneObject*>& houses, float roomAbove)
{
    shown = {houses, roomAbove, shown.movedByHand ? Reach().NearestPoint(position) : PlaceShown()};
}

glm::vec3 CameraController::PlaceShown() const
{
    const glm::vec3 place = shown.place.value_or(overviewPosition);
    if (shown.houses.empty())
        return place;
    return geometry.PlaceToSee(shown.houses, shown.roomAbove, place, ZoomLevel());
}

void CameraController::LookAtAll(std::vector<glm::vec3> points)
{
    overview = std::move(points);
    shown = {};
    zoomShare = 1;
    FitToWindow();
}

void CameraController::FindFarthestView()
{
    farthest = Settings().zoomOutLimit * std::max(1.0f, window.y / window.x);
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
    Run(Shake(request.Duration > 0 ? request.Duration : settings.shakeDuration,
              request.Intensity > 0 ? request.Intensity : settings.maxShakeIntensity));
}

static glm::vec3 InUnitSphere()
{
    for (;;)
    {
        auto any = [] { return SharedRandom().Float(-1, 1); };
        const glm::vec3 point(any(), any(), any());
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
        eye.SetLocalPosition(eye.Local().position + next - moved);
        moved = next;
        co_await NextFrame();
    }
    eye.SetLocalPosition(eye.Local().position - moved);
}
