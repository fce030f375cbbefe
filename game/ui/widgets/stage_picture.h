#pragma once

#include "engine/scene/component.h"

// Beside an Image: shows what the camera of a template sees, which stands far from everything else as long as this
// does.
class StagePicture : public Component
{
public:
    static void Describe(Class<StagePicture>& c);

    SceneObject& Show(const SceneObject& stageTemplate); // in place of the one before
    void Clear();

    float width = 0; // that is seen of it at least; its floor stays where it is

protected:
    void OnUpdate() override;
    void OnDestroy() override { Clear(); }

private:
    void Fit();

    Ref<SceneObject> stage;
    float ownSize = 0; // of its camera
};
