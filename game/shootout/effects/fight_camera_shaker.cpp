/*
 * Turns shake requests into a noise value on the VirtualCamera of the same object. Each request
 * replaces the running Shake task with a new one, which sets the noise, waits and sets it back to
 * zero.
 */
#include "engine/draw/virtual_camera.h"
#include "engine/loop/waits.h"
#include "engine/scene/component.h"
#include "game/city/camera/camera_controller.h"
#include "game/framework/events/event_manager.h"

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
    void OnRequestCameraShake(const Request& request);
    Task<> Shake(Request request);
};

DESCRIBE(FightCameraShaker)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void FightCameraShaker::OnEnable()
{
    EventManager::Listen<Request>({this, &FightCameraShaker::OnRequestCameraShake});
}

void FightCameraShaker::OnDisable()
{
    EventManager::RemoveListener<Request>({this, &FightCameraShaker::OnRequestCameraShake});
    // Doesn't rely on a Shake that is still waiting to clear the noise.
    GetObject().Need<VirtualCamera>().noise = 0;
}

void FightCameraShaker::OnRequestCameraShake(const Request& request)
{
    // Otherwise the older task would clear the noise during the newer shake: with 1.5 seconds
    // asked for first and 2 more a second later, the second shake would end after half a second.
    StopTasks();
    Run(Shake(request));
}

// The task keeps its own copy of the request, since it goes on after the call that brought it has
// returned.
Task<> FightCameraShaker::Shake(Request request)
{
    auto& camera = GetObject().Need<VirtualCamera>();
    camera.noise = request.Intensity;
    co_await Delay(request.Duration);
    camera.noise = 0;
}
