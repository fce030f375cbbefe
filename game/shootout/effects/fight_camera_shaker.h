#pragma once

#include "engine/scene/component.h"
#include "game/city/camera/camera_controller.h"

// Lets the virtual camera beside it tremble when somebody asks for it. The last one who asks says how strongly and how
// long.
class FightCameraShaker final : public Component
{
public:
    static void Describe(Class<FightCameraShaker>& c);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    using Request = CameraController::Event_RequestCameraShake;
    void OnRequestCameraShake(const AnyValue& sender, const Request& request);
    Task<> Shake(Request request);
};
