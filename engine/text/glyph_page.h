#pragma once

#include <cstdint>
#include <memory>
#include <vector>

// An atlas page: letters as signed distance fields, one byte a pixel, first row on top. A pixel holds its distance to
// the letter's edge: 0.5 on the edge, 1 `spread` inside, 0 `spread` outside. So one picture serves every size, and
// outlines and shadows:
//
//     float ems = (texture(page, uv).r - 0.5) * 2.0 * spread;              // from the edge, inwards
//     float pixel = fwidth(uv.x) * float(size) / float(pixelsPerEm);       // one screen pixel, in ems
//     float coverage = clamp(ems / pixel + 0.5, 0.0, 1.0);
struct GlyphPage : std::enable_shared_from_this<GlyphPage>
{
    static constexpr int size = 1024;
    static constexpr int pixelsPerEm = 48;
    static constexpr float spread = 0.1f; // in ems

    struct Area
    {
        int left = size, top = size, right = 0, bottom = 0;

        bool Empty() const { return left >= right; }
    };

    int index = 0; // small and lasting: the renderer keeps one texture for each
    std::vector<std::uint8_t> pixels;
    Area changed; // since the renderer last took it, and emptied this
};
