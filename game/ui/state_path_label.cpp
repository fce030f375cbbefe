/*
 * Rewrites the label on its own object at every update, with the state path or with an empty text.
 */
#include "game/ui/state_path_label.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/framework/game_framework_bootstrapper.h"

DESCRIBE(StatePathLabel)
{
    c.Extends<Component>();
}

void StatePathLabel::OnUpdate()
{
    const GameFrameworkBootstrapper* game = GameFrameworkBootstrapper::Instance();
    // The order matters: settings are read only from an existing game.
    bool isWanted = game && game->Settings().DrawDebugFSMData && GameFSM::Exists();
    GetObject().Need<Label>().SetText(isWanted ? "Current State: " + GameFSM::FSM().CurrentStatePath() : "");
}
