/*
 * Starts a task that waits a frame, makes the framework object from its template and then destroys
 * the loader's own object.
 */
#include "game/framework/game_framework_loader.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"

DESCRIBE(GameFrameworkLoader)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Framework");
    c.Field("gameFrameworkTemplate", &GameFrameworkLoader::gameFrameworkTemplate);
}

void GameFrameworkLoader::OnStart()
{
    Load().Forget();
}

Task<> GameFrameworkLoader::Load()
{
    Log::Info("Loading Game Framework");
    double start = Time::Unscaled();
    co_await NextFrame();
    Instantiate(gameFrameworkTemplate);
    // The time is in seconds and includes the awaited frame: 0.25 is logged as 250ms.
    Log::Info(Format("Finished loading Game Framework, took {0}ms", int((Time::Unscaled() - start) * 1000)));
    // Comes last because this component goes with its object.
    GetObject().Destroy();
}
