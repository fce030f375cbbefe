/*
 * Keeps an object turned like the main camera found at its start, by copying the rotation late in
 * each update.
 */
#include "engine/draw/camera_facing_billboard.h"

DESCRIBE(CameraFacingBillboard)
{
    c.Extends<Component>();
}

void CameraFacingBillboard::OnStart()
{
    gameCamera = Camera::Main();
}

void CameraFacingBillboard::OnLateUpdate()
{
    if (gameCamera)
        GetObject().SetRotation(gameCamera->GetObject().Rotation());
}
