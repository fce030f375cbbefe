#pragma once

#include "engine/core/signal.h"
#include "engine/scene/component.h"
#include "game/framework/helpers/any_value.h"

class Camera;

// The root component of a play scene. The subsystem that loaded the scene finds it, awaits its Init and then updates
// it.
class GameScene : public Component
{
public:
    static void Describe(Class<GameScene>& c);

    Ref<::Camera> Camera;               // the scene's main one
    static inline Signal<> OnSceneInit; // raised by every Init of a scene

    virtual Task<> Init();
    virtual Task<> Init(AnyValue payload);
    virtual void UpdateScene() {}

    // Starts the whole game anew, as if the program had just begun.
    static void HardRestartGame();
};
