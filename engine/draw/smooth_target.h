#pragma once

#include "engine/draw/gl_objects.h"
#include "engine/draw/shaders.h"

// Where a world is drawn before it comes to its view: on the way there its jagged edges are smoothed. Cheaper than
// several samples a pixel, above all without a graphics card.
class SmoothTarget
{
public:
    ~SmoothTarget();

    // Starts an empty picture, which the following calls draw into.
    void Open(glm::ivec2 size, glm::vec4 color);

    // Draws it to a place in pixels of a frame buffer, over what is there or instead of it, with darker corners.
    void Finish(GLuint frameBuffer, glm::ivec4 viewport, bool covers, glm::vec4 vignette);

private:
    void Make(glm::ivec2 room);
    void Free();

    GlProgram smoothing{"", Shaders::wholeVertex, Shaders::smoothFragment};
    GLuint noVertices = 0;
    GLuint frameBuffer = 0;
    GLuint color = 0;
    GLuint depth = 0;
    glm::ivec2 room{0}; // grows to the largest view
    glm::ivec2 size{0};
};
