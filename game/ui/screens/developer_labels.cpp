/*
 * Fills two text labels for developers, one anew in each frame with the state path and one a
 * single time at the start with the version.
 */
#include "game/ui/screens/developer_labels.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/records/current_bundle_version.h"

DESCRIBE(StatePathLabel)
{
    c.Extends<Component>();
}

void StatePathLabel::OnUpdate()
{
    const GameFrameworkBootstrapper* game = GameFrameworkBootstrapper::Instance();
    // The order matters: Settings needs the instance, and FSM is asked only after Exists has said
    // yes.
    bool isWanted = game && game->Settings().DrawDebugFSMData && GameFSM::Exists();
    GetObject().Need<Label>().SetText(isWanted ? "Current State: " + GameFSM::FSM().CurrentStatePath() : "");
}

DESCRIBE(VersionNumber_Display)
{
    c.Extends<Component>();
}

void VersionNumber_Display::OnStart()
{
    using namespace VersionNumber;
    if (Label* label = GetObject().Find<Label>())
        label->SetText(Format("v{0}.{1}\n{2}", Version_Major, Version_Minor, SSH_ID));
}
