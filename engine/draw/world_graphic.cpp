/*
 * Lets flat things of the world appear on canvases too: a graphic that finds a canvas above it
 * gives its object one adapter, which paints all running world graphics there.
 */
#include "engine/draw/world_graphic.h"

#include "engine/ui/canvas.h"

DESCRIBE(WorldGraphicAdapter)
{
    c.Extends<PaintedGraphic>();
}

float WorldScale(const SceneObject& object)
{
    // The second column is where the y axis ends up, so this is the scale in height: 2 on a parent
    // and 3 on the object give 6.
    return glm::length(glm::vec3(object.WorldMatrix()[1]));
}

void WorldGraphic::OnCreate()
{
    onCanvas = GetObject().FindInParents<Canvas>() != nullptr;
    if (onCanvas && !GetObject().Find<WorldGraphicAdapter>())
        GetObject().Add<WorldGraphicAdapter>();
}

void WorldGraphicAdapter::Paint(Painter& painter, Pictures& pictures, const Area&) const
{
    painter.SetTransform(glm::mat4(1)); // they are painted at their places in the world
    // Flat on the canvas, however that is turned.
    const Lens lens = Lens::Orthographic(GetObject().Position(), GetObject().Rotation(), 1, 1, 0, 1);
    for (const Ref<Component>& component : GetObject().Components())
    {
        auto graphic = dynamic_cast<const WorldGraphic*>(component.Raw());
        if (graphic && graphic->IsRunning())
            graphic->Paint(painter, pictures, lens);
    }
}
