#pragma once

#include "engine/core/class_info.h"
#include "engine/scene/ray.h"
#include "engine/ui/rect.h"

#include <glm/mat4x4.hpp>
#include <string>
#include <vector>

// content/settings/UiSettings.json
class UiSettings : public Object
{
public:
    static void Describe(Class<UiSettings>& c);

    // Of canvases, the farthest first.
    std::vector<std::string> sortingLayers{"World", "Default", "Screens", "HUD", "Popups", "Loading"};
    float dragDistance = 10;    // points that a finger may tremble before it drags
    Ref<SceneObject> focusRing; // lies on the control that the player has selected with the keyboard
};

// What canvases need to know of a camera.
class CanvasCamera
{
public:
    virtual ~CanvasCamera() = default;
    virtual glm::mat4 ViewProjection() const = 0; // from the world to -1..1 in all three directions; y goes up
    virtual int LayerMask() const = 0;
    virtual float Order() const = 0; // the higher is drawn later
};

// Screen: over everything else. Camera: fills the view of its camera. World: stands in the world like a signboard.
ENUM(CanvasMode, Screen, Camera, World);

// Shows the rectangles below it. They are as large as on a screen of the reference size, whatever the screen.
// One that stands below another canvas is a part of that one; with an order above 0 it is shown over all the rest.
class Canvas final : public RectPart
{
public:
    static void Describe(Class<Canvas>& c);

    CanvasMode mode = CanvasMode::Screen;
    Ref<CanvasCamera> camera;             // whose view it fills, or through which it is touched in the world
    std::string sortingLayer = "Default"; // one of UiSettings
    int order = 0;                        // within the layer; the higher covers the lower
    bool takesTaps = true;
    bool scales = true; // else a unit is a pixel
    glm::vec2 referenceSize{1920, 1080};
    float matchHeight = 0.5f; // 0 keeps the reference width, 1 its height
    float depth = 0.1f;       // between the nearest and the farthest that its camera sees

    // Screen where it was never given the camera whose view it would fill. When that camera has gone it isn't seen.
    CanvasMode EffectiveMode() const;
    float PixelsPerUnit() const;

    // Live ones, the farthest first: as their own cameras see them, or as this one does.
    static std::vector<Canvas*> All(const CanvasCamera* seenBy = nullptr);

    std::optional<Ray> ScreenToRay(glm::vec2 pixel) const;
    std::optional<glm::vec2> WorldToScreen(glm::vec3 worldPoint) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Register(RectParts& parts) override { parts.canvas = this; }

private:
    friend class Rect;
    friend class LiveCanvases;
    void Fit(Rect& rect) const; // to what it fills
    Transform BeforeCamera(glm::vec2 pivot, glm::vec2 size) const;
    void CheckTaps();

    bool tapsChecked = false;
};
