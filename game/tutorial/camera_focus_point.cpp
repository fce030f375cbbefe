/*
 * Lets a tutorial step point the camera at a named place in the scene, or release it. Each point
 * enters itself in a shared map when the scene is initialised, and the step looks it up there by
 * name.
 */
#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/world.h"
#include "game/city/camera/camera_controller.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/start/game_scene.h"
#include "game/tutorial/step_routines.h"

#include <map>

static std::map<std::string, Ref<FTUE_Step_CameraControllerFocusPoint>> focusPoints;

DESCRIBE(FTUE_Step_CameraControllerFocusPoint)
{
    c.Extends<Component>();
    FIELDS(CameraFocusPoint);
}

void FTUE_Step_CameraControllerFocusPoint::OnCreate()
{
    GameScene::OnSceneInit.Add(this, &FTUE_Step_CameraControllerFocusPoint::SubscribeCameraTarget);
}

void FTUE_Step_CameraControllerFocusPoint::OnDestroy()
{
    GameScene::OnSceneInit.Remove(this, &FTUE_Step_CameraControllerFocusPoint::SubscribeCameraTarget);
}

void FTUE_Step_CameraControllerFocusPoint::SubscribeCameraTarget()
{
    // If two points have the same name, the later one replaces the earlier.
    focusPoints[CameraFocusPoint] = this;
}

Task<> Steps::Show_CameraControllerFocus(const FTUE_Step_Base& step)
{
    co_await Delay(step.CameraFocusDelay);
    // The search follows the delay, so a point that was entered meanwhile is found.
    const auto point = focusPoints.find(step.CameraFocusPoint);
    auto* camera = World::Current().Find<CameraController>();
    // Entries stay in the map after OnDestroy, so the reference is checked too. Even a step that
    // just releases the camera needs a valid point.
    if (point == focusPoints.end() || !point->second || !camera)
        throw GameException("Could not find the target for focusing the camera.");
    CameraFocus focus{.position = step.cameraPositionType};
    if (step.OverrideFocusZoom)
        focus.zoom = step.CameraFocusZoom;
    else
        focus.speed = step.CameraFocusSpeedMultiplier;
    if (step.FocusIn)
        camera->SetFocus(point->second->GetObject(), focus);
    else
        camera->ClearFocus();
}
