/*
 * Plays a cutscene when an event asks for it and calls back when it has ended. Requests are heard
 * from InitFinal on.
 */
#include "game/framework/services/camera_service.h"

#include "engine/core/value_types.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/animator_extensions.h"

DESCRIBE(CameraService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow");
}

void CameraService::InitFinal()
{
    EventManager::Listen<RequestPlayCutsceneData>({this, &CameraService::OnRequestPlayCutscene});
}

void CameraService::OnRequestPlayCutscene(const RequestPlayCutsceneData& data)
{
    Play(data).Forget();
}

// The data is a copy, since the coroutine goes on after the event handler has returned.
Task<> CameraService::Play(RequestPlayCutsceneData data)
{
    data.CutscenePlayer->SetEnabled(true);
    data.CutscenePlayer->Rebind();
    Task<> end = AnimatorExtensions::WaitAnimationCompleteAsync(data.CutscenePlayer);
    co_await end;
    // The player may be gone or stopped after the wait; then the callback is left out.
    if (data.CutscenePlayer && data.CutscenePlayer->IsRunning())
        data.OnCutsceneFinished(*data.CutscenePlayer);
}
