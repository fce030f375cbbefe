#pragma once

#include "engine/draw/camera.h"

// Turns its object as the main camera is turned, so that it always shows the same face.
class CameraFacingBillboard final : public Component
{
public:
    static void Describe(Class<CameraFacingBillboard>& c);

    Ref<Camera> gameCamera; // the one that was there when it started

protected:
    void OnStart() override;
    void OnLateUpdate() override;
};
