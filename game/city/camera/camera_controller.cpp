/*
 * Moves the camera rig each frame toward the pose that a focus, the game or the player's hand asks
 * for. OnUpdate reads the hand, glides the zoom, lets the hand pull the ground, moves the rig and
 * places the listener last, where the camera has come to. FitToWindow finds the farthest view for
 * the window's shape and, without a focus, jumps there instead of gliding. The hand is told of
 * every move of the rig, so that it goes on from there. Shakes run beside all this as tasks of
 * their own.
 */
#include "game/city/camera/camera_controller.h"

#include "engine/core/errors.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/device/settings.h"
#include "engine/draw/lights.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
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

const CameraSettings& CameraController::Settings() const
{
    // Checked here so that missing settings fail with a clear message instead of a null access.
    if (!cameraSettings)
        throw InvalidOperationError(
            "CameraController has no CameraSettings assigned. Cannot move the camera without it!");
    return *cameraSettings;
}

void CameraController::SetCustomCameraSettings(const std::string& name)
{
    const ClassInfo& type = Settings().GetClass();
    // The shipped settings are read first and the named file is laid over them, so it need only
    // hold what differs. If it can't be read, the present settings stay.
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
    InitialiseCamera();
    EventManager::Listen<Event_RequestCameraShake>({this, &CameraController::OnRequestCameraShake});
    EventManager::Listen<Event_RequestFocus>({this, &CameraController::OnRequestFocus});
    EventManager::Listen<Event_ClearFocus>({this, &CameraController::ClearFocus});
    EventManager::Listen<ConnectionInteruptEvent>({this, &CameraController::OnConnectionInterupt});
    EventManager::Listen("ftue_clear_focus", {this, &CameraController::ClearFocus});
}

// Seen from as far as it goes.
void CameraController::InitialiseCamera()
{
    // An enabled animator could go on moving what the controller places.
    if (introAnimator)
        introAnimator->SetEnabled(false);
    // The order matters: the hand is built with the geometry, and FitToWindow uses both, as well
    // as what is shown.
    geometry = CameraGeometry(cameraSettings, sceneCamera);
    hand = CameraHand(cameraSettings, geometry);
    shown = Shown{.place = GetObject().Position()};
    FitToWindow();
}

void CameraController::InitialiseCamera_City(const CityOverviewScene& city)
{
    InitialiseCamera();
    std::vector<Ref<SceneObject>> houses;
    for (const Ref<CityBuilding>& building : city.Buildings())
        houses.emplace_back(&building->GetObject());
    // This must follow InitialiseCamera, which replaces the hand and would lose the city. The size
    // is counted in steps between places: a width of 5 gives 4.
    hand.SetCity(glm::vec2(city.CityWidth() - 1, city.CityLength() - 1), std::move(houses));
}

// What he holds is what he has last seen there: so his hand is read before anything moves. Then the zoom glides, the
// ground is pulled back below his finger, and the rig follows.
void CameraController::OnUpdate()
{
    // During a transition the flight has the camera, so neither the hand nor the window's size may
    // move it.
    if (CitySceneState::IsCityTransitionInProgress)
        return;
    if (window != Screen::Size())
        FitToWindow();
    const bool isHandFree = isActive && !focus.object;
    if (!isHandFree)
        hand.LetGo();
    else if (hand.Read())
    {
        // Any movement of his ends what the game has shown. Zooming out all the way, where there
        // is an overview, starts a new showing without a place, which means the whole overview.
        const bool wantsAll = hand.HasZoomedOut() && !overview.empty();
        shown = wantsAll ? std::optional(Shown{}) : std::nullopt;
    }
    GlideZoom(Pose());
    if (isHandFree)
        hand.Pull();
    // The pose is asked for again, because Pull may have moved the ground since the zoom was
    // glided.
    const CameraPose pose = Pose();
    MoveRig(pose.place, CameraSettings::PartOfWay(pose.speed));
    if (IsShowing())
        hand.LeadTo(GetObject().Position(), shown->place && shown->houses.empty());
    PlaceListener();
}

// The window

void CameraController::FitToWindow()
{
    window = Screen::Size();
    // Where it is higher than wide, he goes farther away.
    const CameraGeometry::View usual{.level = Settings().zoomOutLimit * std::max(1.0f, window.y / window.x)};
    const CameraGeometry::View farthest = overview.empty() ? usual : geometry.NearestViewOf(overview);
    // The hand must know its farthest level before FitZoom brings its zoom in line with it. With a
    // focus, only these limits are renewed, and the view is left to glide.
    hand.SetFarthest(farthest.level);
    overviewPosition = farthest.place;
    if (focus.object)
        return;
    hand.FitZoom();
    if (!IsShowing())
        hand.StayInPlace();
    const CameraPose pose = Pose();
    sceneCamera->GetObject().SetLocalPosition(pose.zoom);
    sceneCamera->size = hand.Level();
    MoveRig(pose.place, 1);
}

// Gliding

void CameraController::GlideZoom(const CameraPose& pose)
{
    for (Atmosphere* light : Atmosphere::All())
        light->shadowDistance = 2 * pose.zoom.y;
    // Dividing by the step's height turns a camera height back into a level: with a step of 2, a
    // height of 300 is level 150.
    sceneCamera->size =
        std::lerp(sceneCamera->size, pose.zoom.y / Settings().zoomStep.y, CameraSettings::PartOfWay(pose.sizeSpeed));
    if (focus.object && sceneCamera->orthographic) // is always far away, and only sees less
        return;
    const float part = CameraSettings::PartOfWay(pose.zoomSpeed);
    SceneObject& eye = sceneCamera->GetObject();
    eye.SetLocalPosition(glm::mix(eye.Local().position, pose.zoom, part));
    glm::vec3 turned = ToEuler(GetObject().Local().rotation);
    // The remainder takes the shorter way round: from 350 to 10 degrees it turns by 20, not back
    // by 340.
    turned.x += std::remainder(pose.angle - turned.x, 360.0f) * part;
    GetObject().SetLocalRotation(FromEuler(turned));
}

void CameraController::MoveRig(glm::vec3 place, float part)
{
    GetObject().SetPosition(glm::mix(GetObject().Position(), place, part));
    // The hand gets the goal, not the point reached in this frame, so it doesn't lag behind the
    // glide.
    hand.GoOnFrom(place);
}

// An orthographic camera is always far away. What it shows is heard from as near as it looks.
void CameraController::PlaceListener()
{
    const glm::vec3 eye = sceneCamera->GetObject().Position();
    if (!audioListenerObject)
        return;
    if (!sceneCamera->orthographic)
        return audioListenerObject->SetPosition(eye);
    // At size 20 the listener comes 60 nearer, at size 40 not at all, and beyond that it moves
    // away. It goes down and forward by the same amount, along a slope of 45 degrees.
    const float nearer = 1600 / sceneCamera->size - sceneCamera->size;
    const float height = eye.y - nearer - GetObject().Position().y;
    // A height of 1000 or more gives 0, 650 gives 0.5, and 300 or less gives 1.
    CitySceneState::CameraZoom = std::clamp((height - 1000) / -700, 0.0f, 1.0f);
    audioListenerObject->SetPosition({eye.x, height, eye.z + nearer});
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
        // Points of the cube that lie outside the sphere are thrown away, so that no direction is
        // favoured. About half are kept, so two tries are usual.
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
        // The shake swells from 0.1 by 0.2 a second until it reaches the intensity. An intensity
        // below 0.1 holds from the first frame.
        amount = std::min(amount + Time::Delta() / 5, intensity);
        const glm::vec3 next = InUnitSphere() * amount;
        // Only the difference from its own last offset is added, which leaves the glide and other
        // shakes in place. The line after the loop takes the last offset away.
        eye.SetLocalPosition(eye.Local().position + next - moved);
        moved = next;
        co_await NextFrame();
    }
    eye.SetLocalPosition(eye.Local().position - moved);
}
