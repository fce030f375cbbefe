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

    // The world may be drawn with so many times fewer pixels each way, and enlarged.
    void BeginFrame(glm::ivec2 windowPixels, float worldDivisor = 1);
    void Draw(const WorldView& view);
    void Draw(const CanvasView& view);

    Pixels Read(const PictureRef& target); // none: the window
    void Finish();                         // waits for all that was drawn, and for a place for the next picture
    const DrawCounts& Counts() const;      // since the frame began
    static const DrawCounts& LastFrame();  // of the last one that is complete

private:
    struct Device;
    std::unique_ptr<Device> device;
};
