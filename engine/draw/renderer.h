#pragma once

#include "engine/draw/view.h"

struct DrawCounts
{
    int drawCalls = 0;
    int triangles = 0;
};

class Pictures;

// Draws views one after the other into the window or into pictures. Needs the window's context, which must outlive it.
class Renderer
{
public:
    explicit Renderer(const Pictures& pictures);
    ~Renderer();

    void BeginFrame(glm::ivec2 windowPixels);
    void Draw(const WorldView& view);
    void Draw(const CanvasView& view);

    Pixels Read(const PictureRef& target); // none: the window
    const DrawCounts& Counts() const;      // since the frame began

private:
    struct Device;
    std::unique_ptr<Device> device;
};
