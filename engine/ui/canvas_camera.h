#pragma once

#include <glm/mat4x4.hpp>

// A camera as canvases see it, for those that are shown through one or stand in the world.
class CanvasCamera
{
public:
    virtual ~CanvasCamera() = default;
    virtual glm::mat4 WorldToView() const = 0; // -1 to 1 in all three directions, y goes up
    virtual int LayerMask() const = 0;
    virtual float Order() const = 0; // the higher is drawn later
};
