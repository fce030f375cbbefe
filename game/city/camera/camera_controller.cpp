#include "game/city/camera/camera_controller.h"

#include "engine/core/errors.h"
#include "engine/core/value_types.h"
#include "engine/draw/lights.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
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
float CameraController::Part(float speed)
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
    zoom = Settings().zoomStep * Settings().zoomOutLimit;
    sceneCamera->GetObject().SetLocalPosition(zoom);
    sceneCamera->size = ZoomLevel();
    position = GetObject().Position();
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

// The nearer the camera is, the farther the player may go. From everywhere he comes to every house.
CameraBounds CameraController::Reach() const
{
    const CameraSettings& settings = Settings();
    if (settings.cameraBoundsShapes == CameraSettings::CameraBoundsShapes::Diamond)
        return CameraBounds::Diamond(settings.movementOffset, movementLimit);
    CameraBounds bounds = CameraBounds::Square(settings.movementOffset, movementLimit);
    if (aroundHouses)
    {
        const float part = (ZoomLevel() - settings.zoomInLimit) / (settings.zoomOutLimit - settings.zoomInLimit);
        bounds = CameraBounds::Mix(*aroundHouses, bounds, std::clamp(part, 0.0f, 1.0f));
    }
    for (const Ref<SceneObject>& house : houses)
        bounds.Include(PositionToSee(InPicture(*house), bounds.NearestPoint(house->Position())));
    if (broughtInto)
        bounds.Include(*broughtInto);
    return bounds;
}

void CameraController::OnUpdate()
{
    if (CitySceneState::IsCityTransitionInProgress)
        return;
    for (Atmosphere* light : Atmosphere::All())
        light->shadowDistance = 2 * zoom.y;
    if (focusObject)
        return UpdateFocus();
    if (!waitingForFinger.empty() && Input::Touches().empty())
        BringIntoSight(waitingForFinger);
    position.y = 0;
    UpdateZoom();
    UpdateInput();
}

// Zoom

void CameraController::UpdateZoom()
{
    const CameraSettings& settings = Settings();
    if (settings.zoomInLimit == 0 && settings.zoomOutLimit == 0)
        return;
    if (isActive && !isUnfocusing)
        ReadPinch();
    const float rate = isUnfocusing ? settings.unfocusZoomSpeed : settings.zoomSpeed;
    MoveCamera(rate);
    if (isUnfocusing)
        Tilt(settings.unfocusAngle, rate);
    Widen(isUnfocusing ? settings.focusZoomSpeed : settings.zoomSpeed);
    PlaceListener();
}

void CameraController::ReadPinch()
{
    static constexpr float levels = 1 / 60.0f; // of the zoom for each point that the fingers move apart
    const std::vector<Touch>& touches = Input::Touches();
    if (touches.size() < 2)
        return;
    const CameraSettings& settings = Settings();
    const glm::vec2 now = touches[1].position - touches[0].position;
    const glm::vec2 before = now - touches[1].delta + touches[0].delta;
    const float spread = (glm::length(now) - glm::length(before)) / Screen::PixelsPerPoint() * levels;
    zoom = settings.zoomStep *
           std::clamp(ZoomLevel() - spread * settings.zoomSpeed, settings.zoomInLimit, settings.zoomOutLimit);
}

void CameraController::MoveCamera(float rate)
{
    SceneObject& eye = sceneCamera->GetObject();
    eye.SetLocalPosition(glm::mix(eye.Local().position, zoom, Part(rate)));
}

void CameraController::Widen(float rate)
{
    sceneCamera->size = std::lerp(sceneCamera->size, ZoomLevel(), Part(rate));
}

void CameraController::Tilt(float angle, float rate)
{
    glm::vec3 turned = ToEuler(GetObject().Local().rotation);
    const float way = std::remainder(angle - turned.x, 360.0f);
    turned.x += way * Part(rate);
    GetObject().SetLocalRotation(FromEuler(turned));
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

// Dragging

void CameraController::UpdateInput()
{
    if (isActive)
        UpdateMovement();
    if (isUnfocusing)
    {
        isUnfocusing = glm::distance(GetObject().Position(), position) > 0.1f;
        MoveRig(Settings().unfocusZoomSpeed);
    }
    else
        MoveRig(speed);
}

void CameraController::MoveRig(float rate)
{
    GetObject().SetPosition(glm::mix(GetObject().Position(), position, Part(rate)));
}

std::optional<glm::vec3> CameraController::GroundUnderPointer() const
{
    return sceneCamera->ScreenToRay(Input::Primary().position).IntersectGround();
}

void CameraController::UpdateMovement()
{
    const CameraBounds bounds = Reach();
    const bool wasInside = bounds.Contains(position);
    const Input::PrimaryPointer& pointer = Input::Primary();
    if (pointer.pressed)
        StartDrag();
    else if (pointer.held && !startDragPosition)
        return;
    else if (pointer.held)
        Drag();
    else if (pointer.released)
        Throw(wasInside);

    if (wasInside)
        movementTension = 1;
    else
        PullBack(bounds);
}

// A press on a button is none on the ground.
void CameraController::StartDrag()
{
    multiTouch = false;
    if (!Pointer::Selected() || !Pointer::IsOverUi(Input::Touches().front().finger))
        return HoldGround();
    startDragPosition = {};
    if (!isUnfocusing)
        position = GetObject().Position();
}

void CameraController::HoldGround()
{
    startDragPosition = GroundUnderPointer();
    position = GetObject().Position();
    speed = Settings().movementSpeed;
    dragSpeed = glm::vec3(0);
}

void CameraController::Drag()
{
    if (Input::Touches().size() != 1)
    {
        multiTouch = true;
        dragSpeed = glm::vec3(0);
        return;
    }
    if (std::exchange(multiTouch, false))
        return HoldGround();
    const std::optional<glm::vec3> ground = GroundUnderPointer();
    if (!ground || Time::Delta() <= 0)
        return;
    static constexpr float forgets = 28;
    const glm::vec3 step = (*startDragPosition - *ground) * movementTension;
    if (step != glm::vec3(0))
        waitingForFinger.clear();
    position = GetObject().Position() + step;
    dragSpeed = glm::mix(dragSpeed, step / Time::Delta(), Part(forgets));
}

// The ground flies on as fast as the finger has moved it, and comes to rest.
void CameraController::Throw(bool wasInside)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 thrown = std::exchange(dragSpeed, glm::vec3(0));
    const float pace = glm::length(thrown);
    if (!wasInside || !startDragPosition || pace < settings.releaseThreshold)
        return;
    speed = settings.releaseMomentum;
    const float distance = std::min(pace / speed, settings.releaseDistance);
    position = GetObject().Position() + thrown * (distance / pace);
}

// The farther outside, the harder the ground is to drag; let go, it comes back.
void CameraController::PullBack(const CameraBounds& bounds)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 nearest = bounds.NearestPoint(position);
    const float distance = glm::distance(position, nearest);
    if (!Input::Primary().held)
        position = glm::mix(position, nearest, Part(settings.edgeLerpSpeed));
    else if (distance > settings.maxEdgeDistance)
        position = nearest + (position - nearest) * (settings.maxEdgeDistance / distance);
    movementTension = std::max(settings.minMovementTension, 1 - distance / settings.maxEdgeDistance);
}
