/*
 * Contributes the "Loading" state to the root machine and makes it the start state. On entry it
 * applies the frame rate and the world resolution from the settings of the current bootstrapper,
 * which must therefore exist before the machine starts.
 */
#include "game/framework/start/fsm_framework.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/screen.h"
#include "game/framework/start/game_framework_bootstrapper.h"

DESCRIBE(FSM_Framework)
{
    c.Namespace("Dunmarrow.Framework");
    c.StaticOperation("ConstructFrameworkFSM", &ConstructFrameworkFSM);
}

void FSM_Framework::ConstructFrameworkFSM(StateMachineConstructor& fsm)
{
    fsm.AddState(New<State>("Loading", &State_Loading_OnEnter));
    fsm.SetStartState("Loading");
}

void FSM_Framework::State_Loading_OnEnter(StateMachine&, const AnyValue&)
{
    InitGameSettings(GameFrameworkBootstrapper::Instance()->Settings());
}

void FSM_Framework::InitGameSettings(const GameSettings& settings)
{
    Time::SetTargetFrameRate(settings.TargetFrameRate);
    // With the divisor already in place, entering again changes and logs nothing.
    if (!settings.ShouldDownRes || Screen::WorldDivisor() == settings.DownResModifier)
        return;
    Screen::SetWorldDivisor(settings.DownResModifier);
    // Whole-number division, for the log: 1081x1920 with a divisor of 2 gives 540x960.
    glm::ivec2 size = Screen::Size(), lowered = size / Screen::WorldDivisor();
    Log::Info(Format("Setting screen resolution: {0}x{1} -> {2}x{3}", size.x, size.y, lowered.x, lowered.y));
}
