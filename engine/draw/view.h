#pragma once

#include "engine/draw/lens.h"
#include "engine/draw/material.h"
#include "engine/draw/mesh.h"
#include "engine/draw/painter.h"

#include <optional>

struct MeshDraw
{
    const Mesh* mesh = nullptr; // must live until the view is drawn
    glm::mat4 transform{1};
    Material material;
    bool castsShadow = true;
    bool receivesShadow = true;
    int body = 0; // see-through meshes of one body (not 0) hide each other, as the parts of a fading figure should
};

// The sun and what it leaves: colours that paper takes where it is lit and where it isn't.
struct Daylight
{
    glm::vec3 direction{0.5f, -0.85f, -0.13f}; // where the light goes
    glm::vec3 lit{0.953f, 0.902f, 0.784f};
    glm::vec3 shade{0.075f, 0.094f, 0.149f};
    float litStrength = 0.22f;
    float shadeStrength = 0.48f;
    glm::vec3 fillFrom{-0.1f, 0.3f, -1}; // where the soft light comes from that models the walls
    float fill = 0.45f;
    float shadowDistance = 100; // from the camera; 0 is without shadows
    float softness = 1.2f;      // of the edges of shadows, in thousandths of what is seen
    float lamps = 1;            // how strongly lamps, windows and headlights shine; 0 is by day
};

// A street lamp, a window, a headlight.
struct PointLight
{
    glm::vec3 position{0};
    float radius = 2;
    glm::vec3 color{1, 0.72f, 0.38f};
    float strength = 1;
};

// Hides what is far from a place, and darkens the corners of the picture.
struct Fog
{
    glm::vec3 color{0.075f, 0.094f, 0.149f};
    glm::vec3 center{0};
    float start = 0;
    float end = 0;      // 0 is without
    float vignette = 0; // how dark the corners are, 0 to 1
    glm::vec3 vignetteColor{0};
};

// Gives back what glows above it, as wet streets do.
struct Wetness
{
    float strength = 0; // 0 is dry
    float height = 0;   // up to which flat faces are ground
    float ripples = 0;  // seconds that they have moved
};

// Where a view is shown.
struct ViewPlace
{
    PictureRef target;                         // none: the window
    Area viewport{glm::vec2(0), glm::vec2(1)}; // 0 to 1 of the window or the target
    std::optional<glm::vec4> background;       // none: the view lies over what was drawn before it
};

struct WorldView
{
    ViewPlace place;
    Lens lens;
    Daylight daylight;
    Fog fog;
    Wetness wetness;
    std::vector<PointLight> lights;
    std::vector<MeshDraw> meshes;
    Painter painter; // lines, trails, particles and canvases in the world, behind what stands before them
};

struct CanvasView
{
    ViewPlace place;
    Lens lens;
    Painter painter;
};
