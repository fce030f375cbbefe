#pragma once

#include "engine/draw/lens.h"
#include "engine/ui/paint.h"
#include "engine/ui/picture.h"

#include <algorithm>
#include <array>
#include <glm/gtc/type_precision.hpp>
#include <span>
#include <vector>

// A part of a colour as the graphics card keeps it.
inline std::uint8_t ToByte(float part)
{
    return std::uint8_t(std::clamp(part, 0.0f, 1.0f) * 255.0f + 0.5f);
}

struct GlyphPage;
struct TextMesh;

struct LinePoint
{
    glm::vec3 position{0};
    float width = 1;
    glm::vec4 color{1};
};

struct Particle
{
    glm::vec3 position{0};
    glm::vec2 size{1};
    float turn = 0; // degrees
    glm::vec4 color{1};
    float additive = 0;   // 0 covers what is behind, 1 adds to it
    glm::vec3 stretch{0}; // makes it longer by so much, and turns it that way
    bool isFlat = false;  // lies on the ground, instead of being turned to the camera
};

struct PaintVertex
{
    glm::vec3 position;
    glm::u16vec2 uv;
    glm::u8vec4 color;
    glm::u8vec4 mode; // kind of texture, its layer, and two values of the kind
};

// Collects what a canvas shows, in order: pictures, fills and texts become few lists of triangles.
// The same lists hold lines, trails, particles and canvases that stand in the world.
class Painter
{
public:
    // For all that follows:
    void SetTransform(const glm::mat4& canvasToView);                       // where the canvas stands
    void SetClip(const Area& area, const glm::mat4& toClip = glm::mat4(1)); // which leads from the canvas to the area
    void ClearClip();
    void SetAlpha(float alpha);
    void SetGrey(float grey);          // 1 takes the colour out of pictures
    void SetSoftEdge(glm::vec2 width); // around pictures and fills: where they are turned, hard ones show steps

    void Fill(const Area& area, glm::vec4 color);
    void Fill(const Area& area, glm::vec4 bottom, glm::vec4 top);

    // Corners go from the lower left one over the upper left one around; a part is 0 to 1 of the picture.
    using Corners = std::array<glm::vec2, 4>;
    void Draw(const Picture& picture, const Area& area, glm::vec4 tint = glm::vec4(1),
              const Area& part = {{0, 0}, {1, 1}});
    void Draw(const Picture& picture, const Corners& corners, glm::vec4 tint, const Area& part = {{0, 0}, {1, 1}});
    void DrawSliced(const Picture& picture, const Area& area, glm::vec4 tint, float unitsPerPixel = 1);
    void DrawTiled(const Picture& picture, const Area& area, glm::vec4 tint, float unitsPerPixel = 1);
    void DrawFilled(const Picture& picture, const Area& area, glm::vec4 tint, FillFrom from, float amount);
    void DrawRound(const Picture& picture, const Area& area, glm::vec4 tint, // without its corners
                   const Area& part = {{0, 0}, {1, 1}});

    void Draw(const TextMesh& text, const GlyphStyle& style = {});

    // In the world, turned to the camera unless they lie flat.
    void Draw(std::span<const LinePoint> line, const Lens& lens, const Picture* picture = nullptr);
    void Draw(const Particle& particle, const Picture& picture, const Lens& lens);

    void Clear();
    bool IsEmpty() const { return indices.empty(); }

private:
    friend class Renderer;
    struct Batch // triangles that share a texture
    {
        std::shared_ptr<Sheet> sheet; // none: the shared sheets
        std::uint32_t first;
        std::uint32_t count;
    };
    struct Corner
    {
        glm::vec3 position;
        glm::vec2 uv;
        glm::vec4 color;
    };

    void UseSheet(const std::shared_ptr<Sheet>& sheet);
    struct Cut // between the pieces of an area, across it and up it
    {
        glm::vec2 at;
        glm::vec2 part; // the same place, 0 to 1 of the picture
        float seen = 1;
    };
    void AddPieces(const Picture* picture, std::span<const Cut> cuts, glm::vec4 bottom, glm::vec4 top);
    void AddPolygon(std::span<const Corner> corners, glm::u8vec4 mode);
    void AddGlyphs(const TextMesh& text, glm::vec4 tint, glm::vec2 offset, float edge, float softness, bool plain);
    glm::u8vec4 PictureMode(const Picture& picture);

    std::vector<PaintVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Batch> batches;
    std::vector<std::shared_ptr<GlyphPage>> pages; // of all texts
    glm::mat4 transform{1};
    std::array<glm::vec4, 4> clip; // its sides: above 0 is inside
    bool hasClip = false;
    float alpha = 1;
    float grey = 0;
    glm::vec2 softEdge{0};
};
