/*
 * Renders a template's stage into a texture that suits the size of its image. Show makes the stage
 * and Fit gives its camera a target; each update fits again, which changes something only when the
 * size is another.
 */
#include "game/ui/widgets/stage_picture.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/scene/templates.h"
#include "engine/ui/image.h"

#include <algorithm>

DESCRIBE(StagePicture)
{
    c.Extends<Component>();
    FIELDS(width);
}

SceneObject& StagePicture::Show(const SceneObject& stageTemplate)
{
    Clear();
    stage = &Instantiate(stageTemplate);
    // Read before Fit, which changes the camera's size. The template must contain a camera.
    ownSize = stage->FindInChildren<Camera>()->size;
    Fit();
    return *stage;
}

void StagePicture::Clear()
{
    if (stage)
        stage->Destroy();
    stage = nullptr;
}

void StagePicture::OnUpdate()
{
    if (stage)
        Fit();
}

// Whatever shape the window has.
void StagePicture::Fit()
{
    auto& image = GetObject().Need<Image>();
    const float pixelsPerUnit = std::min(GetObject().FindInParents<Canvas>()->PixelsPerUnit(), 1.0f);
    const glm::ivec2 size = glm::max(glm::ivec2(image.GetRect().Size() * pixelsPerUnit), 1);
    auto& camera = *stage->FindInChildren<Camera>();
    if (camera.target && glm::ivec2(camera.target->size) == size)
        return;
    camera.target = MakeRenderTarget(stage->name, size);
    image.SetPicture(camera.target);
    // Half the height in view: with width 6, own size 5 and a target of 400 by 800 it is 3 * 2 =
    // 6, so the camera rises by 1 and the lower edge stays.
    const float halfHeight = std::max(ownSize, width / 2 * float(size.y) / float(size.x));
    SceneObject& eye = camera.GetObject();
    // Measured from the present size, so it has to come before SetSize.
    eye.SetPosition(eye.Position() + glm::vec3(0, halfHeight - camera.size, 0));
    camera.SetSize(halfHeight);
}
