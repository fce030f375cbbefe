#pragma once

#include "engine/scene/ray.h"
#include "engine/ui/rect.h"

class CanvasCamera;

// Screen: over everything else. Camera: fills the view of its camera. World: stands in the world like a signboard.
ENUM(CanvasMode, Screen, Camera, World);

// Shows the rectangles below it. They are as large as on a screen of the reference size, whatever the screen.
// One that stands below another canvas is a part of that one; with an order above 0 it is shown over all the rest.
class Canvas final : public RectPart
{
public:
    static void Describe(Class<Canvas>& c);

    CanvasMode mode = CanvasMode::Screen;
    // What a canvas fills the view of; without it that lies on the screen. One in the world is touched through it.
    Ref<CanvasCamera> camera;
    std::string sortingLayer = "Default"; // one of UiSettings
    int order = 0;                        // within the layer; the higher covers the lower
    bool takesTaps = true;
    bool scales = true; // else a unit is a pixel
    glm::vec2 referenceSize{1920, 1080};
    float matchHeight = 0.5f; // 0 keeps the reference width, 1 its height
    float depth = 0.1f;       // between the nearest and the farthest that its camera sees

    CanvasMode ShownMode() const;
    float PixelsAUnit() const;

    // Live ones, the farthest first: as their own cameras see them, or as this one does.
    static std::vector<Canvas*> All(const CanvasCamera* seenBy = nullptr);

    std::optional<Ray> RayThrough(glm::vec2 pixel) const;
    std::optional<glm::vec2> ToScreen(glm::vec3 worldPoint) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Join(RectParts& parts) override { parts.canvas = this; }

private:
    friend class Rect;
    void Fit(Rect& rect) const; // to what it fills
    Transform BeforeCamera(glm::vec2 pivot, glm::vec2 size) const;
    void CheckTaps();

    friend class LiveCanvases;
    bool tapsChecked = false;
};
