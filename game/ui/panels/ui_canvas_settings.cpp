/*
 * Builds the canvas for a layer of panels from the fields of its template. Each call makes a new
 * object with the template's name, sets up its canvas, gives it the "Offset" child and hangs it
 * into the container. The template itself stays unchanged, so it can serve for several canvases.
 */
#include "game/ui/panels/ui_canvas_settings.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/scene/layers.h"
#include "engine/ui/canvas.h"
#include "game/ui/panels/ui_panel_settings.h"

DESCRIBE(UICanvasSettings)
{
    c.Extends<Component>();
    FIELDS(sortingLayer, sortingOrder, screenSpaceCameraMode, hasGraphicRaycaster, affectedBySafeArea, hasCanvasScaler,
           scalerMatchWidthHeight);
}

SceneObject& UICanvasSettings::CreateCanvas(SceneObject& container, const Ref<Camera>& renderCamera,
                                            const UIPanelSettings& panelSettings) const
{
    Ref<SceneObject> made = New<SceneObject>(GetObject().name);
    made->SetLayer(Layers::Number("UI"));
    Canvas& canvas = made->Add<Canvas>();
    canvas.mode = screenSpaceCameraMode ? CanvasMode::Camera : CanvasMode::Screen;
    canvas.camera = renderCamera;
    canvas.sortingLayer = sortingLayer;
    canvas.order = sortingOrder;
    canvas.takesTaps = hasGraphicRaycaster;
    canvas.scales = hasCanvasScaler;
    // Only a starting value, as is matchHeight below: SafeRegionFitter::Refresh sets both anew for
    // the canvases that it was given, by the real shape of the screen.
    canvas.referenceSize = panelSettings.Landscape ? glm::vec2(1920, 1080) : glm::vec2(1080, 1920);
    canvas.matchHeight = scalerMatchWidthHeight;

    Ref<SceneObject> offset = New<SceneObject>("Offset");
    offset->Add<Rect>();
    offset->SetParent(made.Get(), false);
    // Attached last, so that the container receives a canvas with its settings and its child in
    // place.
    made->SetParent(&container, false);
    return *made;
}
