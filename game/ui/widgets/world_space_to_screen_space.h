#pragma once

#include "engine/scene/component.h"

#include <optional>

class Camera;
class Canvas;

// Keeps its object on a canvas over something in the world: a bubble over a car.
class WorldSpaceToScreenSpace : public Component
{
public:
    static void Describe(Class<WorldSpaceToScreenSpace>& c);

    // Gives the canvas a camera, if it has none: the first that sees the layer "WorldSpaceUI".
    void Init();

    Ref<SceneObject> parent;          // what it follows; what it stands below, if nothing is named
    Ref<Camera> eye;                  // that sees it; none: the main camera
    std::optional<float> marginAbove; // it stays so far below the upper edge

protected:
    void OnCreate() override { Init(); }
    void OnLateUpdate() override;

private:
    Ref<Canvas> canvas;
};
