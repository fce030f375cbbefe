#pragma once

#include "engine/core/callback.h"
#include "engine/scene/animator.h"
#include "game/framework/helpers/any_value.h"
#include "game/framework/services/service_kinds.h"

// Plays cutscenes: animations that move the camera and what it looks at.
class CameraService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<CameraService>& c);

    // Fired by whoever wants to see one.
    struct RequestPlayCutsceneData
    {
        Ref<Animator> CutscenePlayer;
        Callback<void(Animator&)> OnCutsceneFinished; // not when it was broken off
    };

    void InitEssentials() override {}
    void InitFinal() override;

private:
    void OnRequestPlayCutscene(const RequestPlayCutsceneData& data);
    Task<> Play(RequestPlayCutsceneData data);
};
