#pragma once

#include "engine/draw/view.h"
#include "engine/scene/layers.h"
#include "engine/scene/live_component.h"
#include "engine/ui/canvas.h"

// Looks at the world along the z axis of its object. Several may look at once, one drawn over the other.
//     "Camera": { "orthographic": true, "size": 12, "background": "ink" }
//     "Camera": { "order": 20, "layers": ["UI"] }
class Camera final : public LiveComponent<Camera>, public CanvasCamera
{
public:
    static void Describe(Class<Camera>& c);

    static Camera* Main();                         // the first running one whose object has the tag "MainCamera"
    static std::vector<Camera*> InOrder();         // running ones, as they are drawn
    static Camera* Seeing(std::string_view layer); // the first of them that shows this layer

    bool orthographic = false;
    float size = 5;         // half of the height that an orthographic one sees
    float fieldOfView = 60; // the whole height that another one sees, in degrees
    float near = 0.3f;
    float far = 1000;
    float order = 0;                      // the higher is drawn later
    int layers = Layers::SeenByDefault(); // a mask
    std::optional<glm::vec4> background;  // none: it lies over what was drawn before it
    Area viewport{{0, 0}, {1, 1}};        // the part of the window, or of its target, that it fills
    PictureRef target;                    // drawn into instead of the window, see MakeRenderTarget

    Lens GetLens() const;
    // Pixels count from the lower left corner of the screen. A viewport goes from 0 to 1; z is the distance in front of
    // the camera.
    Ray ScreenToRay(glm::vec2 pixel) const;
    glm::vec3 WorldToViewport(glm::vec3 point) const;
    std::optional<glm::vec2> WorldToScreen(glm::vec3 point) const; // none for what lies behind it

    void SetSize(float newSize) { size = newSize; }

    glm::mat4 ViewProjection() const override { return GetLens().ViewProjection(); }
    int LayerMask() const override { return layers; }
    float Order() const override { return order; }

private:
    glm::vec2 Pixels() const;
};

// Turns its object as the main camera is turned, so that it always shows the same face.
class CameraFacingBillboard final : public Component
{
public:
    static void Describe(Class<CameraFacingBillboard>& c);

    Ref<Camera> gameCamera; // the one that was there when it started

protected:
    void OnStart() override;
    void OnLateUpdate() override;
};
