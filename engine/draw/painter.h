#pragma once

#include "engine/draw/picture.h"

#include <glm/gtc/type_precision.hpp>
#include <glm/mat4x4.hpp>
#include <span>

struct Lens;

// A rectangle; y points up.
struct Area
{
    glm::vec2 low{0};
    glm::vec2 high{0};

    glm::vec2 Size() const { return high - low; }
};

// One glyph: its corners (lower left, upper left, upper right, lower right) with a colour each, and its place on a
// page.
struct GlyphQuad
{
    std::array<glm::vec2, 4> corners;
    std::array<glm::u8vec4, 4> colors;
    glm::vec2 uvLowerLeft; // 0 to 1 of the page, 0 at its first row
    glm::vec2 uvUpperRight;
    int page = 0;
};

struct GlyphStyle
{
    glm::vec4 tint{1};
    float weight = 0;  // -1 to 1: thinner or bolder
    float outline = 0; // 0 to 1 of what the distances on the page reach
    glm::vec4 outlineColor{0, 0, 0, 1};
    glm::vec2 shadow{0}; // how far it falls
    float shadowSoftness = 0;
    glm::vec4 shadowColor{0, 0, 0, 0};
};

struct LinePoint
{
    glm::vec3 position{0};
    float width = 1;
    glm::vec4 color{1};
};

struct PaintVertex
{
    glm::vec3 position;
    glm::u16vec2 uv;
    glm::u8vec4 color;
    glm::u8vec4 mode; // what the texture means, layer, edge, softness
};

// Collects what a canvas shows, in order: pictures, fills and texts become few triangle lists.
// The same lists draw lines, trails, particles and canvases that stand in the world.
class Painter
{
public:
    // Where the canvas stands; in canvas units as long as nothing is said.
    void SetPlacement(const glm::mat4& canvasToView);
    void SetClip(const Area* clip); // in canvas units; none takes it away
    void SetAlpha(float alpha);
    void SetGrey(float grey); // 1 takes the colour out of pictures

    void Fill(const Area& area, glm::vec4 color);
    void Fill(const Area& area, glm::vec4 top, glm::vec4 bottom);
    void Triangle(glm::vec2 a, glm::vec2 b, glm::vec2 c, glm::vec4 color);

    void Draw(const Picture& picture, const Area& area, glm::vec4 tint = glm::vec4(1));
    void Draw(const Picture& picture, const Area& area, glm::vec4 tint,
              const Area& part); // part: 0 to 1 of the picture
    void DrawCorners(const Picture& picture, const std::array<glm::vec2, 4>& corners,
                     glm::vec4 tint); // as in GlyphQuad
    void DrawSliced(const Picture& picture, const Area& area, glm::vec4 tint, float unitsPerPixel = 1);
    void DrawTiled(const Picture& picture, const Area& area, glm::vec4 tint, float unitsPerPixel = 1);

    // Draws the part of a picture that is filled, 0 to 1.
    enum class FillFrom
    {
        Left,
        Right,
        Bottom,
        Top,
        Clockwise,       // from the top
        CounterClockwise // from the top
    };
    void DrawFilled(const Picture& picture, const Area& area, glm::vec4 tint, FillFrom from, float amount);

    void Text(std::span<const GlyphQuad> glyphs, const GlyphStyle& style = {});

    // In the world, turned to the camera.
    void Line(std::span<const LinePoint> points, const Lens& lens, const Picture* picture = nullptr);
    void Particle(const Picture& picture, glm::vec3 at, glm::vec2 size, float turn, glm::vec4 color, float additive,
                  const Lens& lens);

    void Clear();
    bool IsEmpty() const { return indices.empty(); }

private:
    friend class Renderer;
    struct Run // triangles that share a texture
    {
        std::shared_ptr<Sheet> sheet; // none: the shared sheets
        std::uint32_t firstIndex;
        std::uint32_t count;
    };

    std::vector<PaintVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Run> runs;
    glm::mat4 placement{1};
    Area clip;
    bool hasClip = false;
    float alpha = 1;
    float grey = 0;
};
