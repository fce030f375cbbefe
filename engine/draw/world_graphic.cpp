#include "engine/draw/world_graphic.h"

#include "engine/ui/canvas.h"

DESCRIBE(CanvasGuest)
{
    c.Extends<PaintedGraphic>();
}

float ScaleOf(const SceneObject& object)
{
    return glm::length(glm::vec3(object.WorldMatrix()[1]));
}

void WorldGraphic::OnCreate()
{
    onCanvas = GetObject().FindInParents<Canvas>() != nullptr;
    if (onCanvas && !GetObject().Find<CanvasGuest>())
        GetObject().Add<CanvasGuest>();
}

void CanvasGuest::Paint(Painter& painter, Pictures& pictures, const Area&) const
{
    painter.SetPlacement(glm::mat4(1)); // they know themselves where in the world they are
    // Flat on the canvas, however that is turned.
    const Lens lens = Lens::Orthographic(GetObject().Position(), GetObject().Rotation(), 1, 1, 0, 1);
    for (const Ref<Component>& component : GetObject().Components())
    {
        auto graphic = dynamic_cast<const WorldGraphic*>(component.Raw());
        if (graphic && graphic->IsRunning())
            graphic->Paint(painter, pictures, lens);
    }
}
