#include "engine/draw/sign.h"

#include "engine/scene/scene_value_types.h"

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
