#include "game/ui/widgets/stage_picture.h"

#include "engine/draw/camera.h"
#include "engine/ui/image.h"

#include <algorithm>

bool DrawInto(Camera& eye, Image& picture)
{
    const float pixelsPerUnit = std::min(picture.GetObject().FindInParents<Canvas>()->PixelsPerUnit(), 1.0f);
    const glm::ivec2 size = glm::max(glm::ivec2(picture.GetRect().Size() * pixelsPerUnit), 1);
    if (eye.target && glm::ivec2(eye.target->size) == size)
        return false;
    eye.target = MakeRenderTarget("Stage", size);
    picture.SetPicture(eye.target);
    return true;
}
