/*
 * Turns font glyphs into straight lines in pixels and draws those lines as a signed distance
 * field. HarfBuzz walks a glyph and calls back into a pen, which scales the points, cuts curves
 * into lines and widens the bounds. Drawing first lets every line leave its distances and edge
 * crossings in two grids, then a last sweep joins both into bytes. Glyphs have to be added before
 * the bounds are read or the field is drawn, since both use only what has been gathered so far.
 */
#include "engine/text/glyph_outline.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <hb.h>

// Follows the curves of a letter.
struct GlyphOutline::Pen
{
    GlyphOutline& outline;
    glm::vec2 origin;
    glm::vec2 at{0};

    // The origin is in font units like the point, so it is added before scaling.
    glm::vec2 Place(float x, float y) const { return (origin + glm::vec2(x, y)) * outline.scale; }

    void LineTo(glm::vec2 to)
    {
        // A line without length would make RenderDistanceField divide by zero.
        if (to == at)
            return;
        outline.lines.push_back({at, to});
        outline.low = glm::min(outline.low, glm::min(at, to));
        outline.high = glm::max(outline.high, glm::max(at, to));
        at = to;
    }

    // Enough lines that no curve is off by more than a twentieth of a pixel.
    void CurveTo(glm::vec2 a, glm::vec2 b, glm::vec2 to)
    {
        glm::vec2 from = at;
        float bend = std::max(glm::length(from - 2.0f * a + b), glm::length(a - 2.0f * b + to));
        // A cubic cut into n equal steps strays at most 0.75 * bend / n² from its chords, and 0.05
        // for that gives n² = 15 * bend. A bend of 2 gives the root of 30, so 6 steps. Beyond 32
        // steps the cap wins over precision.
        int steps = std::clamp(int(std::ceil(std::sqrt(bend * 15))), 1, 32);
        for (int i = 1; i <= steps; ++i)
        {
            float t = float(i) / float(steps);
            float u = 1 - t;
            LineTo(u * u * u * from + 3 * u * u * t * a + 3 * u * t * t * b + t * t * t * to);
        }
    }
};

void GlyphOutline::Add(hb_font_t* font, std::uint32_t glyph, glm::vec2 origin)
{
    // Built on the first call and shared by later ones. HarfBuzz hands quadratic curves to the
    // cubic callback when they have none of their own.
    static hb_draw_funcs_t* const funcs = []
    {
        hb_draw_funcs_t* made = hb_draw_funcs_create();
        hb_draw_funcs_set_move_to_func(
            made,
            [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x, float y, void*)
            {
                Pen& pen = *static_cast<Pen*>(data);
                pen.at = pen.Place(x, y);
            },
            nullptr, nullptr);
        hb_draw_funcs_set_line_to_func(
            made,
            [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x, float y, void*)
            {
                Pen& pen = *static_cast<Pen*>(data);
                pen.LineTo(pen.Place(x, y));
            },
            nullptr, nullptr);
        hb_draw_funcs_set_cubic_to_func(
            made,
            [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float ax, float ay, float bx, float by, float x, float y,
               void*)
            {
                Pen& pen = *static_cast<Pen*>(data);
                pen.CurveTo(pen.Place(ax, ay), pen.Place(bx, by), pen.Place(x, y));
            },
            nullptr, nullptr);
        hb_draw_funcs_make_immutable(made);
        return made;
    }();

    Pen pen{*this, origin};
#if HB_VERSION_ATLEAST(7, 0, 0)
    hb_font_draw_glyph(font, glyph, funcs, &pen);
#else
    hb_font_get_glyph_shape(font, glyph, funcs, &pen);
#endif
}

void GlyphOutline::RenderDistanceField(std::uint8_t* pixels, int rowBytes, glm::ivec2 size, glm::vec2 corner,
                                       float spread) const
{
    int width = size.x;
    std::vector<float> nearest(std::size_t(width) * size.y, spread * spread); // squared
    // The extra column takes crossings to the right of the last pixel, which the sweep below does
    // not read.
    std::vector<int> windingChanges(std::size_t(width + 1) * size.y);         // of the edge, met from pixel to pixel

    for (const Line& line : lines)
    {
        glm::vec2 from = line.from - corner - 0.5f; // so that pixel centres have whole numbers
        glm::vec2 to = line.to - corner - 0.5f;
        glm::vec2 along = to - from;
        float perLength = 1 / glm::dot(along, along);

        int left = std::max(0, int(std::ceil(std::min(from.x, to.x) - spread)));
        int right = std::min(width - 1, int(std::floor(std::max(from.x, to.x) + spread)));
        int bottom = std::max(0, int(std::ceil(std::min(from.y, to.y) - spread)));
        int top = std::min(size.y - 1, int(std::floor(std::max(from.y, to.y) + spread)));
        for (int y = bottom; y <= top; ++y)
        {
            float* row = &nearest[std::size_t(y) * width];
            float dy = float(y) - from.y;
            for (int x = left; x <= right; ++x)
            {
                float dx = float(x) - from.x;
                float t = (dx * along.x + dy * along.y) * perLength;
                t = t < 0 ? 0 : t;
                t = t > 1 ? 1 : t;
                float ex = dx - t * along.x;
                float ey = dy - t * along.y;
                float distance = ex * ex + ey * ey;
                row[x] = distance < row[x] ? distance : row[x];
            }
        }

        // The upper end is left out, so a corner shared by two lines counts once: 1.2 to 3 meets
        // row 2, and 3 to 4.5 meets rows 3 and 4. A level line meets no row, which keeps along.y
        // from being zero in the division.
        int first = std::max(0, int(std::ceil(std::min(from.y, to.y))));
        int end = std::min(size.y, int(std::ceil(std::max(from.y, to.y))));
        for (int y = first; y < end; ++y)
        {
            float x = from.x + along.x * (float(y) - from.y) / along.y;
            int column = std::clamp(int(std::ceil(x)), 0, width);
            windingChanges[std::size_t(y) * (width + 1) + column] += along.y > 0 ? 1 : -1;
        }
    }

    for (int y = 0; y < size.y; ++y)
    {
        std::uint8_t* row = pixels + std::ptrdiff_t(size.y - 1 - y) * rowBytes;
        int inside = 0;
        for (int x = 0; x < width; ++x)
        {
            // Any winding but zero is inside, so overlapping shapes that turn the same way stay
            // filled.
            inside += windingChanges[std::size_t(y) * (width + 1) + x];
            float distance = std::sqrt(nearest[std::size_t(y) * width + x]) / spread;
            // The edge gives 128. Pixels that no line came near still hold spread², so they give
            // exactly 255 or 0.
            row[x] = std::uint8_t(127.5f + 127.5f * (inside ? distance : -distance) + 0.5f);
        }
    }
}
