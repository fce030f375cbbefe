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
    shown = {.houses = {&object}, .place = Reach().NearestPoint(GroundBelow(object))};
    position = PlaceShown();
    GetObject().SetPosition(position);
}

void CameraController::SetFocus(SceneObject& object, const CameraFocus& focus)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 size = BoundsOf(object).Size();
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
    focusedPosition = BoundsOf(building.GetObject()).Center() + besidePanel;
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
    position = GroundBehind(focusedPosition.value_or(BoundsOf(*focusObject).Center() + settings.focusOffset));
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

void CameraController::OnRequestFocus(const Event_RequestFocus& request)
{
    SetFocus(*request.Target, {.position = CameraSettings::CameraPositionType::UpperCenter});
}

// The free part of the picture

// How much of the picture's height a canvas's usual height takes.
static float CanvasScale()
{
    const Canvas usual;
    return usual.PixelsPerUnit() * usual.referenceSize.y / Screen::Size().y;
}

glm::vec4 CameraController::CoveredEdges() const
{
    return Settings().coveredEdges * CanvasScale();
}

// It may still be on its way back from a house.
glm::quat CameraController::UsualRotation() const
{
    glm::vec3 rig = ToEuler(GetObject().Local().rotation);
    rig.x = Settings().unfocusAngle;
    return FromEuler(rig) * sceneCamera->GetObject().Local().rotation;
}

glm::vec2 CameraController::InPicture(glm::vec3 way) const
{
    return glm::vec2(glm::inverse(UsualRotation()) * way);
}

Bounds CameraController::InPicture(const SceneObject& house) const
{
    Bounds seen;
    const Bounds walls = BoundsOf(house);
    for (int corner = 0; corner < 8; ++corner)
        seen.Add({InPicture(glm::mix(walls.low, walls.high, glm::vec3(corner & 1, corner >> 1 & 1, corner >> 2))), 0});
    seen.Add(BadgeInPicture(house));
    return seen;
}

Bounds CameraController::BadgeInPicture(const SceneObject& house) const
{
    const SceneObject* roof = house.FindChild("Roof");
    if (!roof)
        return {};
    const glm::vec2 size = Settings().badgeSize * CanvasScale() * 2.0f * ZoomLevel();
    const glm::vec3 place(InPicture(roof->Position()), 0);
    return {place - glm::vec3(size.x / 2, 0, 0), place + glm::vec3(size.x / 2, size.y, 0)};
}

// The ground that lies so far to the right and up in the picture.
glm::vec3 CameraController::GroundBeside(glm::vec3 point, glm::vec2 way) const
{
    const glm::quat turn = UsualRotation();
    const glm::vec3 up = turn * glm::vec3(0, 1, 0);
    const glm::vec3 ahead(up.x, 0, up.z);
    return point + turn * glm::vec3(way.x, 0, 0) + ahead * (way.y / glm::dot(ahead, ahead));
}

glm::vec3 CameraController::GroundBehind(glm::vec3 point) const
{
    const glm::vec3 below(point.x, 0, point.z);
    return GroundBeside(below, InPicture(point - below));
}

// Where there isn't room for all of it, its upper right is seen: there are the badges.
glm::vec3 CameraController::PositionToSee(const Bounds& seen, glm::vec3 from) const
{
    const float height = 2 * ZoomLevel();
    const glm::vec4 covered = CoveredEdges() * height;
    const glm::vec2 reach = glm::vec2(Screen::Size().x / Screen::Size().y, 1) * height / 2.0f;
    const glm::vec2 low = InPicture(from) - reach + glm::vec2(covered.x, covered.w);
    const glm::vec2 high = InPicture(from) + reach - glm::vec2(covered.z, covered.y);
    const glm::vec2 back = glm::min(glm::vec2(seen.low) - low, 0.0f);
    return GroundBeside(from, glm::max(back, glm::vec2(seen.high) - high));
}

void CameraController::BringIntoSight(const std::vector<const SceneObject*>& houses, float roomAbove)
{
    shown = {houses, roomAbove, shown.movedByHand ? Reach().NearestPoint(position) : PlaceShown()};
}

glm::vec3 CameraController::PlaceShown() const
{
    glm::vec3 place = shown.place.value_or(overviewPosition);
    if (shown.houses.empty())
        return place;
    Bounds all, badges;
    for (const SceneObject* house : shown.houses)
    {
        all.Add(InPicture(*house));
        badges.Add(BadgeInPicture(*house));
    }
    const glm::vec3 above(0, shown.roomAbove * CanvasScale() * 2 * ZoomLevel(), 0);
    for (Bounds seen : {all, badges, BadgeInPicture(*shown.houses.back())})
    {
        seen.high += above;
        place = PositionToSee(seen, place);
    }
    return place;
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
    Bounds all;
    for (glm::vec3 point : overview)
        all.Add({InPicture(point), 0});
    const glm::vec4 covered = CoveredEdges(); // in parts of the picture's height, as all here
    const glm::vec2 free = glm::vec2(window.x / window.y, 1) - glm::vec2(covered.x + covered.z, covered.y + covered.w);
    const glm::vec2 needed = glm::vec2(all.Size()) / glm::max(free, 0.1f);
    const float height = std::max({needed.x, needed.y, 2 * Settings().zoomInLimit});
    const glm::vec2 besideMiddle = glm::vec2(covered.z - covered.x, covered.y - covered.w) / 2.0f * height;
    farthest = height / 2;
    overviewPosition = GroundBeside(glm::vec3(0), glm::vec2(all.Center()) + besideMiddle);
}

// Shaking

void CameraController::OnRequestCameraShake(const Event_RequestCameraShake& request)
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
