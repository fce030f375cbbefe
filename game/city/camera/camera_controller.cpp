#include "game/city/camera/camera_controller.h"

#include "engine/core/errors.h"
#include "engine/core/value_types.h"
#include "engine/draw/lights.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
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
    shown = {.place = GetObject().Position()};
    share = 1;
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

// The nearer the camera is, the farther the player may go. From everywhere he comes to every house. Where
// the game has led him he may stay.
CameraBounds CameraController::Reach() const
{
    const CameraSettings& settings = Settings();
    if (settings.cameraBoundsShapes == CameraSettings::CameraBoundsShapes::Diamond)
        return CameraBounds::Diamond(settings.movementOffset, movementLimit);
    CameraBounds bounds = CameraBounds::Square(settings.movementOffset, movementLimit);
    if (aroundHouses)
    {
        const float part = (ZoomLevel() - settings.zoomInLimit) / (farthest - settings.zoomInLimit);
        bounds = CameraBounds::Mix(*aroundHouses, bounds, std::clamp(part, 0.0f, 1.0f));
    }
    for (const Ref<SceneObject>& house : houses)
        bounds.Include(PositionToSee(InPicture(*house), bounds.NearestPoint(house->Position())));
    bounds.Include(ledTo);
    return bounds;
}

void CameraController::OnUpdate()
{
    if (CitySceneState::IsCityTransitionInProgress)
        return;
    if (window != Screen::Size())
        FitToWindow();
    for (Atmosphere* light : Atmosphere::All())
        light->shadowDistance = 2 * zoom.y;
    if (focusObject)
        return UpdateFocus();
    UpdateZoom();
    UpdateInput();
}

// The window

void CameraController::FitToWindow()
{
    window = Screen::Size();
    FindFarthestView();
    if (focusObject)
        return;
    ZoomTo(share * farthest);
    if (IsShowing())
        position = PlaceShown();
    else if (movementTension == 1) // he isn't pulling at the edge,
        ledTo = position;          // which may be nearer in this window
    sceneCamera->GetObject().SetLocalPosition(zoom);
    sceneCamera->size = ZoomLevel();
    GetObject().SetPosition(position);
}

// Zoom

void CameraController::UpdateZoom()
{
    const CameraSettings& settings = Settings();
    if (settings.zoomInLimit == 0 && settings.zoomOutLimit == 0)
        return;
    if (isActive)
        ReadPinch();
    const float rate = IsShowing() ? settings.unfocusZoomSpeed : settings.zoomSpeed;
    MoveCamera(rate);
    Tilt(settings.unfocusAngle, rate);
    Widen(IsShowing() ? settings.focusZoomSpeed : settings.zoomSpeed);
    PlaceListener();
}

// Two thumbs that tap at once hardly move.
static bool IsTap(const Touch& touch)
{
    return glm::distance(touch.position, touch.start) <= 2 * WorldTap::Trembling();
}

// Whoever goes all the way out wants to see all of it. Fingers that leave the glass may still move apart a little.
void CameraController::ReadPinch()
{
    static constexpr float part = 1 / 430.0f; // of the way between both limits, for each point that fingers move apart
    static constexpr float allTheWay = 0.98f;
    const std::vector<Touch>& touches = Input::Touches();
    if (touches.size() < 2 || (IsTap(touches[0]) && IsTap(touches[1])))
        return;
    Pointer::CancelPresses();
    const glm::vec2 now = touches[1].position - touches[0].position;
    const glm::vec2 before = now - touches[1].delta + touches[0].delta;
    const float spread = (glm::length(now) - glm::length(before)) / Screen::PixelsPerPoint();
    ZoomTo(ZoomLevel() - spread * part * (farthest - Settings().zoomInLimit));
    if (!whole.empty() && share > allTheWay)
        shown = {};
    else
        shown.isOver = true;
}

void CameraController::ZoomTo(float level)
{
    level = std::clamp(level, std::min(Settings().zoomInLimit, farthest), farthest);
    share = level / farthest;
    zoom = Settings().zoomStep * level;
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
    else
        LetGo();
    if (!IsShowing())
        return MoveRig(speed);
    position = PlaceShown();
    MoveRig(Settings().unfocusZoomSpeed);
    ledTo = GetObject().Position();
}

void CameraController::MoveRig(float rate)
{
    GetObject().SetPosition(glm::mix(GetObject().Position(), position, Part(rate)));
}

glm::vec2 CameraController::MiddleOfFingers() const
{
    glm::vec2 sum(0);
    for (const Touch& touch : Input::Touches())
        if (touch.phase != TouchPhase::Ended)
            sum += touch.position;
    return sum / float(fingers.size());
}

std::optional<glm::vec3> CameraController::GroundUnderFingers() const
{
    return sceneCamera->ScreenToRay(MiddleOfFingers()).IntersectGround();
}

static std::vector<int> FingersDown()
{
    std::vector<int> down;
    for (const Touch& touch : Input::Touches())
        if (touch.phase != TouchPhase::Ended)
            down.push_back(touch.finger);
    return down;
}

void CameraController::UpdateMovement()
{
    const CameraBounds bounds = Reach();
    const bool wasInside = bounds.Contains(position);
    const std::vector<int> before = std::exchange(fingers, FingersDown());
    if (fingers.empty())
        Throw(wasInside);
    else if (fingers != before)
        StartDrag();
    else if (startDragPosition)
        Drag();
    else
        return;

    if (wasInside)
        movementTension = 1;
    else
        PullBack(bounds);
}

// Whenever a finger has come or gone. A press on a button is none on the ground, until a second finger comes.
void CameraController::StartDrag()
{
    const bool isFirst = fingers.size() == 1 && !startDragPosition;
    if (!isFirst || !Pointer::Selected() || !Pointer::IsOverUi(fingers.front()))
        startDragPosition = GroundUnderFingers();
    startOfDrag = MiddleOfFingers();
    position = GetObject().Position();
    speed = Settings().movementSpeed;
    dragSpeed = glm::vec3(0);
}

void CameraController::LetGo()
{
    fingers.clear();
    startDragPosition = {};
    dragSpeed = glm::vec3(0);
}

void CameraController::Drag()
{
    const std::optional<glm::vec3> ground = GroundUnderFingers();
    if (!ground || Time::Delta() <= 0)
        return;
    if (fingers.size() == 1)
        return Pull(*startDragPosition - *ground);
    // The zoom is still on its way. The rig arrives together with it.
    const glm::vec3 besideMiddle = (*ground - GetObject().Position()) * (ZoomLevel() / sceneCamera->size);
    position = *startDragPosition - besideMiddle;
    speed = Settings().zoomSpeed;
}

void CameraController::Pull(glm::vec3 step)
{
    static constexpr float forgets = 28;
    if (glm::distance(MiddleOfFingers(), startOfDrag) > WorldTap::Trembling())
        shown.isOver = true;
    step *= movementTension;
    position = GetObject().Position() + step;
    dragSpeed = glm::mix(dragSpeed, step / Time::Delta(), Part(forgets));
}

// The ground flies on as fast as the finger has moved it, and comes to rest.
void CameraController::Throw(bool wasInside)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 thrown = dragSpeed;
    const float pace = glm::length(thrown);
    LetGo();
    if (!wasInside || pace <= settings.releaseThreshold)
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
