#include "engine/draw/world_graphic.h"
#include "engine/scene/scene_value_types.h"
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

DESCRIBE(Sign)
{
    c.Extends<Component>();
    FIELDS(text, font, size, color, style);
}

void Sign::OnEnable()
{
    openFont = Fonts::Load(font);
    WorldGraphic::OnEnable();
}

void Sign::Paint(Painter& painter, Pictures&, const Lens&) const
{
    layout.Set(text, {.font = openFont,
                      .size = size,
                      .wrap = false,
                      .align = TextAlign::Center,
                      .verticalAlign = TextVerticalAlign::Middle});
    layout.Arrange({0, 0}, {0, 0});
    GlyphStyle drawn = style;
    drawn.tint = color;
    painter.SetTransform(GetObject().WorldMatrix());
    for (const TextMesh& mesh : layout.Info().meshes)
        painter.Draw(mesh, drawn);
    painter.SetTransform(glm::mat4(1));
}
