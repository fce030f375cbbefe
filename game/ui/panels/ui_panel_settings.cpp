/*
 * Lists the fields of the panel settings and makes the camera for the panels, as a child of the
 * container it is given.
 */
#include "game/ui/panels/ui_panel_settings.h"

#include "engine/draw/camera.h"
#include "engine/scene/templates.h"
#include "game/ui/panels/panel_value_types.h"
#include "game/ui/panels/ui_canvas_settings.h"

DESCRIBE(UIPanelSettings)
{
    FIELDS(Landscape, LogInstantiationTimes, PushInitialState, SpawnUICamera, LockUICameraToMainCameraPos,
           UICameraTemplate, DefaultCanvas, StartupPanel);
}

Ref<Camera> UIPanelSettings::CreateUICamera(SceneObject& container) const
{
    // A template brings its own camera values, and none of those below are applied to it.
    // SpawnUICamera is not looked at here, so that choice is the caller's.
    if (UICameraTemplate)
        return &Instantiate(*UICameraTemplate, &container).Need<Camera>();
    Ref<SceneObject> made = New<SceneObject>("Camera_UI");
    made->SetLayer(Layers::Number("UI"));
    Camera& camera = made->Add<Camera>();
    camera.orthographic = true;
    camera.size = 5;
    camera.near = 0.01f;
    camera.far = 100;
    camera.order = 20;
    camera.layers = Layers::Mask("UI");
    made->SetParent(&container, false);
    return &camera;
}
