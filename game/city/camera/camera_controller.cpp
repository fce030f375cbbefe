#include "game/city/camera/camera_controller.h"

#include "engine/core/errors.h"
#include "engine/core/value_types.h"
#include "engine/device/settings.h"
#include "engine/draw/lights.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "engine/ui/world_tap.h"
#include "game/city/city_overview_scene.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>
#include <cmath>

DESCRIBE(CameraController)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(cameraSettings, sceneCamera, worldSpaceUICamera, audioListenerObject, introAnimator, rivalOffset,
           buildingOffset);
}

// The same way in a second, however many pictures it has. A speed of 50 keeps the ground exactly below the finger.
float CameraController::PartOfWay(float speed)
{
    const float left = 1 - std::clamp(Time::FixedStep() * speed, 0.0f, 1.0f);
    return 1 - std::pow(left, Time::Delta() / Time::FixedStep());
}

const CameraSettings& CameraController::Settings() const
{
    if (!cameraSettings)
        throw InvalidOperationError(
            "CameraController has no CameraSettings assigned. Cannot move the camera without it!");
    return *cameraSettings;
}

void CameraController::SetCustomCameraSettings(const std::string& name)
{
    const ClassInfo& type = Settings().GetClass();
    const Ref<Object> custom = SettingsAssets::ReadShipped(type);
    if (ReadSettings(name, type, dynamic_cast<void*>(custom.Get())))
        cameraSettings = custom.As<CameraSettings>();
}

Camera* CameraController::WorldSpaceUICamera() const
{
    return worldSpaceUICamera ? worldSpaceUICamera.Get() : Service::Get<DunmarrowUIPanelService>().UICamera().Get();
}

void CameraController::OnCreate()
{
    movementLimit = Settings().movementLimit;
    InitialiseCamera();
    EventManager::Listen<Event_RequestCameraShake>({this, &CameraController::OnRequestCameraShake});
    EventManager::Listen<Event_RequestFocus>({this, &CameraController::OnRequestFocus});
    EventManager::Listen<Event_ClearFocus>({this, &CameraController::OnClearFocus});
    EventManager::Listen<ConnectionInteruptEvent>({this, &CameraController::OnConnectionInterupt});
    EventManager::Listen("ftue_clear_focus", {this, &CameraController::FtueOnClearFocus});
}

// Seen from as far as it goes.
void CameraController::InitialiseCamera()
{
    if (introAnimator)
        introAnimator->SetEnabled(false);
    geometry = CameraGeometry(cameraSettings, sceneCamera);
    shown = Shown{.place = GetObject().Position()};
    zoomShare = 1;
    FitToWindow();
}

void CameraController::InitialiseCamera_City(const CityOverviewScene& city)
{
    InitialiseCamera();
    movementLimit = Settings().movementLimit * glm::vec2(city.CityWidth() - 1, city.CityLength() - 1);
    houses.clear();
    std::vector<glm::vec3> places;
    for (const Ref<CityBuilding>& building : city.Buildings())
    {
        houses.emplace_back(&building->GetObject());
        places.push_back(building->GetObject().Position());
    }
    static constexpr float margin = 20;
    aroundHouses = CameraBounds::SquareAround(places, margin);
}

// The nearer the camera is, the farther the player may go. From everywhere he comes to every house. Where the game
// or his wheel has led him he may stay.
CameraBounds CameraController::Reach() const
{
    const CameraSettings& settings = Settings();
    if (settings.cameraBoundsShapes == CameraSettings::CameraBoundsShapes::Diamond)
        return CameraBounds::Diamond(settings.movementOffset, movementLimit);
    CameraBounds bounds = CameraBounds::Square(settings.movementOffset, movementLimit);
    if (aroundHouses)
    {
        const float part = (level - settings.zoomInLimit) / (farthest - settings.zoomInLimit);
        bounds = CameraBounds::Mix(*aroundHouses, bounds, std::clamp(part, 0.0f, 1.0f));
    }
    for (const Ref<SceneObject>& house : houses)
        bounds.Include(geometry.PlaceToSee(*house, bounds.NearestPoint(house->Position()), level));
    bounds.Include(ledTo);
    if (closeUp)
        bounds.Include(*closeUp);
    return bounds;
}

void CameraController::OnUpdate()
{
    if (CitySceneState::IsCityTransitionInProgress)
        return;
    if (window != Screen::Size())
        FitToWindow();
    const bool isHandFree = isActive && !focus.object;
    if (isHandFree)
        UpdateInput();
    else
        fingers.clear();
    GlideZoom(Pose());
    if (isHandFree)
        PullGround();
    const CameraPose pose = Pose();
    GetObject().SetPosition(glm::mix(GetObject().Position(), pose.place, PartOfWay(pose.speed)));
    position = pose.place; // his hand goes on from there
    if (IsShowing())
        NoteWhereHeIsLed();
    PlaceListener();
}

CameraController::CameraPose CameraController::Pose() const
{
    if (focus.object)
        return PoseOfFocus();
    const CameraSettings& settings = Settings();
    CameraPose pose{.place = position,
                    .zoom = settings.zoomStep * level,
                    .angle = settings.unfocusAngle,
                    .speed = speed,
                    .zoomSpeed = settings.zoomSpeed,
                    .sizeSpeed = settings.zoomSpeed};
    if (IsShowing())
    {
        pose.place = PlaceShown();
        pose.speed = pose.zoomSpeed = settings.unfocusZoomSpeed;
        pose.sizeSpeed = settings.focusZoomSpeed;
    }
    return pose;
}

// The window

void CameraController::FitToWindow()
{
    window = Screen::Size();
    FindFarthestView();
    if (focus.object)
        return;
    ZoomTo(zoomShare * farthest);
    if (!IsShowing() && movementTension == 1) // he isn't pulling at the edge,
        closeUp = position;                   // which may be nearer in this window
    const CameraPose pose = Pose();
    sceneCamera->GetObject().SetLocalPosition(pose.zoom);
    sceneCamera->size = level;
    GetObject().SetPosition(pose.place);
    position = pose.place;
}

// Zoom

void CameraController::ZoomTo(float newLevel)
{
    level = std::clamp(newLevel, std::min(Settings().zoomInLimit, farthest), farthest);
    zoomShare = level / farthest;
}

void CameraController::GlideZoom(const CameraPose& pose)
{
    for (Atmosphere* light : Atmosphere::All())
        light->shadowDistance = 2 * pose.zoom.y;
    sceneCamera->size = std::lerp(sceneCamera->size, pose.zoom.y / Settings().zoomStep.y, PartOfWay(pose.sizeSpeed));
    if (focus.object && sceneCamera->orthographic) // is always far away, and only sees less
        return;
    const float part = PartOfWay(pose.zoomSpeed);
    SceneObject& eye = sceneCamera->GetObject();
    eye.SetLocalPosition(glm::mix(eye.Local().position, pose.zoom, part));
    glm::vec3 turned = ToEuler(GetObject().Local().rotation);
    turned.x += std::remainder(pose.angle - turned.x, 360.0f) * part;
    GetObject().SetLocalRotation(FromEuler(turned));
}

void CameraController::NoteWhereHeIsLed()
{
    const bool isOwnPlace = shown->place && shown->houses.empty(); // he comes back to it from a room
    if (closeUp && isOwnPlace)
        return;
    ledTo = GetObject().Position();
    closeUp = {};
}

// An orthographic camera is always far away. What it shows is heard from as near as it looks.
void CameraController::PlaceListener()
{
    const glm::vec3 eye = sceneCamera->GetObject().Position();
    if (!audioListenerObject)
        return;
    if (!sceneCamera->orthographic)
        return audioListenerObject->SetPosition(eye);
    const float nearer = 1600 / sceneCamera->size - sceneCamera->size;
    const float height = eye.y - nearer - GetObject().Position().y;
    CitySceneState::CameraZoom = std::clamp((height - 1000) / -700, 0.0f, 1.0f);
    audioListenerObject->SetPosition({eye.x, height, eye.z + nearer});
}

// The hand

static glm::vec2 MiddleOf(const std::vector<Touch>& fingers)
{
    glm::vec2 sum(0);
    for (const Touch& touch : fingers)
        sum += touch.position;
    return sum / float(fingers.size());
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

// Comes before anything moves: what he holds is what he has last seen there.
void CameraController::UpdateInput()
{
    static constexpr float almostAll = 0.98f; // fingers that leave the glass may still move apart a little
    const std::vector<Touch> before = std::exchange(fingers, Pointer::FingersOnWorld());
    if (fingers.empty() && before.size() == 1)
        Throw(before.front().position);
    else if (!fingers.empty() && !std::ranges::equal(fingers, before, {}, &Touch::finger, &Touch::finger))
        StartDrag();

    const bool hasZoomed = ZoomByHand();
    const bool hasMoved = !fingers.empty() && glm::distance(MiddleOf(fingers), dragStartPixel) > WorldTap::Trembling();
    if (!hasZoomed && !hasMoved)
        return;
    if (fingers.size() != 1 && !overview.empty() && zoomShare > almostAll)
        shown = Shown{}; // whoever goes all the way out wants to see all of it
    else
        shown = std::nullopt;
}

// With two fingers or the wheel, about what lies below them. False where it doesn't go farther.
bool CameraController::ZoomByHand()
{
    static constexpr float notch = 120, wholeWay = 430; // points that two fingers move apart for as much
    const Pointer::WheelTurn wheel = Pointer::WheelOnWorld();
    const float points = Spread(fingers) + wheel.steps * notch, before = zoomShare;
    if (points != 0)
        ZoomTo(level - points / wholeWay * (farthest - Settings().zoomInLimit));
    if (fingers.size() > 1)
        KeepBelow(MiddleOf(fingers), dragStartGround);
    if (zoomShare == before)
        return false;
    closeUp = {};
    if (!fingers.empty())
        return true;
    KeepBelow(wheel.position, geometry.GroundAt(wheel.position));
    if (zoomShare < before)
        closeUp = position;
    return true;
}

// Whenever a finger has come or gone.
void CameraController::StartDrag()
{
    std::vector<Touch> seen = fingers;
    for (Touch& touch : seen)
        touch.position -= touch.delta;
    dragStartPixel = MiddleOf(seen);
    dragStartGround = geometry.GroundAt(dragStartPixel);
    position = GetObject().Position();
    speed = Settings().movementSpeed;
    dragSpeed = glm::vec3(0);
}

// The rig arrives together with the zoom. Meanwhile this point stays there.
void CameraController::KeepBelow(glm::vec2 pixel, glm::vec3 point)
{
    position = point - (geometry.GroundAt(pixel) - GetObject().Position()) * (level / sceneCamera->size);
    speed = Settings().zoomSpeed;
}

// Once the zoom has moved
void CameraController::PullGround()
{
    if (fingers.size() == 1)
        Pull(fingers.front());
    PullBack();
}

void CameraController::Pull(const Touch& finger)
{
    static constexpr float forgets = 28;
    if (Time::Delta() <= 0)
        return;
    const glm::vec3 ground = geometry.GroundAt(finger.position),
                    before = geometry.GroundAt(finger.position - finger.delta);
    position = GetObject().Position() + (dragStartGround - ground) * movementTension;
    dragSpeed = glm::mix(dragSpeed, (before - ground) / Time::Delta(), PartOfWay(forgets));
}

// The ground flies on as fast as the finger has moved it, and comes to rest.
void CameraController::Throw(glm::vec2 pixel)
{
    const CameraSettings& settings = Settings();
    const float pace = glm::length(dragSpeed);
    if (movementTension < 1)
        return;
    if (pace <= settings.releaseThreshold)
        return KeepBelow(pixel, geometry.GroundAt(pixel));
    speed = settings.releaseMomentum;
    position = GetObject().Position() + dragSpeed * (std::min(pace / speed, settings.releaseDistance) / pace);
}

// The farther outside, the harder the ground is to drag; let go, it comes back.
void CameraController::PullBack()
{
    const CameraSettings& settings = Settings();
    const CameraBounds bounds = Reach();
    const glm::vec3 nearest = bounds.NearestPoint(position);
    const float distance = bounds.Contains(position) ? 0 : glm::distance(position, nearest);
    if (distance > 0 && fingers.empty())
        position = glm::mix(position, nearest, PartOfWay(settings.edgeLerpSpeed));
    else if (distance > settings.maxEdgeDistance)
        position = nearest + (position - nearest) * (settings.maxEdgeDistance / distance);
    movementTension = std::max(settings.minMovementTension, 1 - distance / settings.maxEdgeDistance);
}
