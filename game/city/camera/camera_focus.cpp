#include "engine/core/random.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_building.h"

#include <algorithm>

// Of the first box that it has, or that is below it.
static Bounds BoundsOf(const SceneObject& object)
{
    const BoxCollider* box = object.FindInChildren<BoxCollider>();
    return box ? box->WorldBounds() : Bounds{object.Position(), object.Position()};
}

static glm::vec3 GroundBelow(const SceneObject& object)
{
    return BoundsOf(object).Center() * glm::vec3(1, 0, 1);
}

void CameraController::LookAtObject(const SceneObject& object)
{
    position = Bounds().NearestPoint(GroundBelow(object));
    GetObject().SetPosition(position);
}

void CameraController::SetFocus(SceneObject& object, const CameraFocus& focus)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 size = BoundsOf(object).Size();
    if (!focusObject)
    {
        preFocusZoom = zoom;
        preFocusPosition = position;
    }
    focusObject = &object;
    focusedPosition = {};
    focusSpeed = focus.speed;
    isUnfocusing = false;
    startDragPosition = {};

    const float needed = settings.focusScreenPadding + 10 * std::max({size.x, size.y, size.z});
    zoom = settings.zoomStep * focus.zoom.value_or(std::max(settings.zoomInLimit, needed));
    if (focus.position.value_or(settings.cameraPosition) == CameraSettings::CameraPositionType::UpperCenter)
        zoom.y -= std::max(size.x, size.z);
}

void CameraController::SetFocus_Building(const CityBuilding& building, const CameraFocus& focus)
{
    // Which is to the right of the house.
    static constexpr glm::vec3 besidePanel(-17.5f, 0, 17.5f);
    SetFocus(building.GetObject(), focus);
    focusedPosition = BoundsOf(building.GetObject()).Center() + besidePanel;
    // A narrow screen has less room beside it.
    const glm::vec2 screen = Screen::Size();
    zoom *= std::max(1.0f, screen.y / screen.x * 16 / 9);
    if (focus.position.value_or(Settings().cameraPosition) != CameraSettings::CameraPositionType::UpperCenter)
        return;
    const auto* block = dynamic_cast<const CityBuilding_Block*>(&building);
    zoom.y *= block && block->IsRivalOwned() ? rivalOffset : buildingOffset;
}

void CameraController::UpdateFocus()
{
    const CameraSettings& settings = Settings();
    position = focusedPosition.value_or(BoundsOf(*focusObject).Center() + settings.focusOffset);
    MoveRig(std::clamp(Time::Delta() * settings.focusMovementSpeed * focusSpeed, 0.0f, 1.0f));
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
    zoom = preFocusZoom;
    position = Settings().returnsFromFocus ? preFocusPosition : Bounds().NearestPoint(GroundBelow(*left));
    isUnfocusing = true;
}

void CameraController::OnRequestFocus(const AnyValue&, const Event_RequestFocus& request)
{
    SetFocus(*request.Target, {.position = CameraSettings::CameraPositionType::UpperCenter});
}

// What the player could do next

void CameraController::BringIntoSight(glm::vec3 point)
{
    position = PositionToSee(point);
    broughtInto = position;
    isUnfocusing = true;
    startDragPosition = {};
}

glm::vec2 CameraController::InPicture(glm::vec3 way) const
{
    return glm::vec2(glm::inverse(sceneCamera->GetObject().Rotation()) * way);
}

// The ground that lies so far to the right and up in the picture.
glm::vec3 CameraController::GroundBeside(glm::vec3 point, glm::vec2 way) const
{
    const glm::quat turn = sceneCamera->GetObject().Rotation();
    const glm::vec3 up = turn * glm::vec3(0, 1, 0);
    const glm::vec3 ahead(up.x, 0, up.z);
    return point + turn * glm::vec3(way.x, 0, 0) + ahead * (way.y / glm::dot(ahead, ahead));
}

glm::vec3 CameraController::PositionToSee(glm::vec3 point) const
{
    const glm::vec4 covered = Settings().coveredEdges;
    // In parts of the picture's height, from its middle.
    const float height = 2 * ZoomLevel();
    const glm::vec2 reach(Screen::Size().x / Screen::Size().y / 2, 0.5f);
    const glm::vec2 low = glm::vec2(covered.x, covered.w) - reach;
    const glm::vec2 high = glm::max(low, reach - glm::vec2(covered.z, covered.y));
    const glm::vec2 seen = InPicture(point - position) / height;
    return GroundBeside(position, (seen - glm::clamp(seen, low, high)) * height);
}

void CameraController::LookAtAll(std::span<const glm::vec3> points)
{
    glm::vec2 low(1e9f), high(-1e9f);
    for (glm::vec3 point : points)
    {
        low = glm::min(low, InPicture(point));
        high = glm::max(high, InPicture(point));
    }
    const glm::vec4 covered = Settings().coveredEdges; // in parts of the picture's height, as all here
    const glm::vec2 free =
        glm::vec2(Screen::Size().x / Screen::Size().y, 1) - glm::vec2(covered.x + covered.z, covered.y + covered.w);
    const glm::vec2 needed = (high - low) / glm::max(free, 0.1f);
    const float height = std::max({needed.x, needed.y, 2 * Settings().zoomInLimit});
    const glm::vec2 besideMiddle = glm::vec2(covered.z - covered.x, covered.y - covered.w) / 2.0f * height;
    zoom = Settings().zoomStep * (height / 2);
    sceneCamera->GetObject().SetLocalPosition(zoom);
    sceneCamera->size = ZoomLevel();
    position = GroundBeside(glm::vec3(0), (low + high) / 2.0f + besideMiddle);
    GetObject().SetPosition(position);
    broughtInto = position;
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
