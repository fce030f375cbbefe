#pragma once

#include "engine/scene/ray.h"
#include "engine/ui/rect.h"

class CanvasCamera;

// Screen: over everything else. Camera: fills the view of its camera. World: stands in the world like a signboard.
ENUM(CanvasMode, Screen, Camera, World);

// Shows the rectangles below it. They are as large as on a screen of the reference size, whatever the screen.
class Canvas : public RectPart
{
public:
    static void Describe(Class<Canvas>& c);

    CanvasMode mode = CanvasMode::Screen;
    Ref<CanvasCamera> camera;             // without one a canvas of its mode is shown on the screen
    std::string sortingLayer = "Default"; // see UiSettings
    int order = 0;                        // within the layer; the higher covers the lower
    bool takesTaps = true;
    bool scales = true; // else a unit is a pixel
    glm::vec2 referenceSize{1920, 1080};
    float matchHeight = 0.5f; // 0 keeps the reference width, 1 its height
    float depth = 0.1f;       // between the nearest and the farthest that its camera sees

    float PixelsAUnit() const;
    glm::vec2 Size() const { return GetRect().Size(); }

    // Live ones, the farthest first.
    static std::vector<Canvas*> All();

    Ray RayThrough(glm::vec2 pixel) const;
    std::optional<glm::vec2> ToScreen(glm::vec3 worldPoint) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Join(Rect& rect) override;

private:
    friend class Rect;
    void Fit(Rect& rect); // to the screen or the camera's view
};
