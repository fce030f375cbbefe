#pragma once

#include "engine/draw/gl_objects.h"
#include "engine/draw/shaders.h"

// Draws a world into a texture first, and smooths its jagged edges on the way to the view. Cheaper than several samples
// a pixel, above all without a graphics card.
class AntialiasedTarget
{
public:
    ~AntialiasedTarget();

    // Starts an empty picture, which the following calls draw into.
    void Begin(glm::ivec2 size, glm::vec4 color);

    // Draws it to a place in pixels of a frame buffer, over what is there or instead of it, with darker corners.
    // Where the place is larger, the picture is enlarged and always hides what was there.
    void Finish(GLuint frameBuffer, glm::ivec4 viewport, bool covers, glm::vec4 vignette);

private:
    void Make(glm::ivec2 capacity);
    void Free();
    void Smooth(GLuint frameBuffer, glm::ivec4 viewport, glm::vec4 vignette);

    GlProgram program{"", Shaders::fullScreenVertex, Shaders::antialiasFragment};
    GLuint noVertices = 0;
    GLuint frameBuffer = 0;
    GLuint color = 0;
    GLuint depth = 0;
    GLuint smoothed = 0; // what is to be enlarged
    GLuint smoothedFrameBuffer = 0;
    glm::ivec2 capacity{0}; // grows to the largest view
    glm::ivec2 size{0};
};
