#include "game/shootout/effects/fight_camera_shaker.h"

#include "engine/draw/virtual_camera.h"
#include "engine/loop/waits.h"
#include "game/framework/events/event_manager.h"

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
    GetObject().Need<VirtualCamera>().noise = 0;
}

void FightCameraShaker::OnRequestCameraShake(const AnyValue&, const Request& request)
{
    StopTasks();
    Run(Shake(request));
}

Task<> FightCameraShaker::Shake(Request request)
{
    auto& camera = GetObject().Need<VirtualCamera>();
    camera.noise = request.Intensity;
    co_await Delay(request.Duration);
    camera.noise = 0;
}
