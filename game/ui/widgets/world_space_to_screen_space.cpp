/*
 * In each late update, projects the followed object's world position to a pixel and from there
 * into the rect that holds this object.
 */
#include "game/ui/widgets/world_space_to_screen_space.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"

DESCRIBE(WorldSpaceToScreenSpace)
{
    c.Extends<Component>();
    FIELDS(canvas, parent, marginAbove);
}

void WorldSpaceToScreenSpace::Init()
{
    if (canvas && !canvas->camera)
        canvas->camera = Camera::Seeing("WorldSpaceUI");
}

void WorldSpaceToScreenSpace::OnLateUpdate()
{
    if (!parent)
        parent = GetObject().Parent();
    Camera* camera = eye ? eye.Get() : Camera::Main();
    Rect* room = Rect::Of(GetObject())->Parent();
    if (!parent || !camera || !room)
        return;
    // Either conversion can fail; the object then keeps its last place.
    if (std::optional<glm::vec2> pixel = camera->WorldToScreen(parent->Position()))
        if (std::optional<glm::vec2> place = room->ScreenToLocal(*pixel))
        {
            // Caps the upper side alone: with the edge at 500 and a margin of 40, 600 becomes 460
            // and 300 stays.
            if (marginAbove)
                place->y = std::min(place->y, room->LocalArea().high.y - *marginAbove);
            GetObject().SetLocalPosition({*place, 0});
        }
}
