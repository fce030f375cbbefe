/*
 * Gives play scenes a default start: Init with a payload ignores it and forwards to the plain
 * Init, which raises OnSceneInit and finishes without waiting.
 */
#include "game/framework/start/game_scene.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "game/framework/start/game_framework_bootstrapper.h"

DESCRIBE(GameScene)
{
    c.Extends<Component>();
    FIELDS(Camera);
}

Task<> GameScene::Init()
{
    OnSceneInit();
    co_return;
}

Task<> GameScene::Init(AnyValue)
{
    co_await Init();
}

void GameScene::HardRestartGame()
{
    GameFrameworkBootstrapper::StartGame().Forget();
}
