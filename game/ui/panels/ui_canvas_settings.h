#pragma once

#include "engine/scene/component.h"

#include <string>

class Camera;
class UIPanelSettings;

// A layer of panels, described by a template in content/templates/canvases. The template's name is that of the canvas.
class UICanvasSettings : public Component
{
public:
    static void Describe(Class<UICanvasSettings>& c);

    bool AffectedBySafeArea() const { return affectedBySafeArea; }

    // A canvas with one child, "Offset", that keeps its panels inside the safe area.
    SceneObject& CreateCanvas(SceneObject& container, const Ref<Camera>& renderCamera,
                              const UIPanelSettings& panelSettings) const;

private:
    std::string sortingLayer = "Default"; // one of UiSettings
    int sortingOrder = 0;                 // within the layer; the higher covers the lower
    bool screenSpaceCameraMode = true;    // seen through the camera of the panels, if there is one
    bool hasGraphicRaycaster = true;      // can be touched
    bool affectedBySafeArea = true;
    bool hasCanvasScaler = true;
    float scalerMatchWidthHeight = 0.5f; // 0 keeps the reference width, 1 its height
};
