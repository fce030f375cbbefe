#pragma once

#include "engine/draw/world_graphic.h"
#include "engine/text/text_layout.h"

// A text that stands in the world, around the middle of its object. It is read from the front, as shapes are seen.
//     "Sign": { "text": "PASTA", "font": "heading", "size": 1.2, "color": "cream", "style": { "outline": 0.7 } }
class Sign final : public WorldGraphic
{
public:
    static void Describe(Class<Sign>& c);

    std::string text;
    std::string font; // of content/theme.json
    float size = 1;   // of its letters, in units of the world
    glm::vec4 color{1};
    GlyphStyle style; // outline and shadow

    void Paint(Painter& painter, Pictures& pictures, const Lens& lens) const override;

protected:
    void OnEnable() override;

private:
    std::shared_ptr<const Font> openFont;
    mutable TextLayout layout;
};
