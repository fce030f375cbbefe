/*
 * Brings the framework up and takes it down. The loader instantiates a template; the bootstrapper,
 * once created, makes the service provider, builds the root state machine from the static
 * operations of the registered classes, starts it and then waits for the services. While it lives
 * it updates the machine; when destroyed it stops a start still under way and the machine, and
 * clears the shared pointers and the flag. StartGame empties the world and loads the first scene,
 * so that all this happens again.
 */
#include "game/framework/start/game_framework_bootstrapper.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/screen.h"
#include "game/records/game_events.h"

#include <algorithm>

DESCRIBE(GameFrameworkBootstrapper)
{
    c.Extends<Component>();
    c.Namespace("Quillton.GameFramework");
    FIELDS(gameSettings, initOnCreate);
}

StateMachine& GameFSM::FSM()
{
    // Code that may run before the machine is made, or after it is gone, has to ask Exists()
    // first.
    if (!fsm)
        throw InvalidOperationError("Game FSM has not been initialised");
    return *fsm;
}

Task<> GameFrameworkBootstrapper::StartGame()
{
    // Lets the current frame finish, since the caller may itself belong to the world that is
    // cleared next.
    co_await EndOfFrame();
    World::Current().Clear();
    EventManager::Init();
    Time::SetScale(1); // it may have stood still
    co_await World::Current().LoadScene("SCN_Start");
}

void GameFrameworkBootstrapper::OnCreate()
{
    // The object has to outlive the first scene, as it owns the services and the machine.
    World::Current().MakePersistent(GetObject());
    instance = this;
    // The task is kept in a field, not forgotten, so that OnDestroy can stop it.
    if (initOnCreate)
        start = StartOrTell();
}

// Turns an exception from the start into a log entry, a flag and a signal. Nobody awaits this
// task, so errors have to be dealt with here.
Task<> GameFrameworkBootstrapper::StartOrTell()
{
    try
    {
        if (!gameSettings)
            throw InvalidOperationError("gameSettings has not been set on GameFrameworkBootstrapper component");
        co_await InitFrameworkAsync();
    }
    catch (const std::exception& error)
    {
        LogUnhandled("the start of the game");
        // Set before the signal, so that a listener asking StartFailed() already gets true.
        startFailed = true;
        onStartFailed(error.what());
    }
}

// Starts the machine before it waits for the services: "Loading" is entered first and is updated
// while they start. An exception at any step goes to StartOrTell and leaves the flag false.
Task<> GameFrameworkBootstrapper::InitFrameworkAsync()
{
    serviceProvider = std::make_unique<ServiceProvider>(gameSettings, true);
    gameStateMachine = ConstructFSM(*gameSettings).Construct("GameFrameworkRoot");
    // Comes before the machine starts, so that the code of its first state can already reach it
    // through GameFSM.
    GameFSM::SetGameFSM(gameStateMachine.Get());
    if (gameSettings->FSMVerboseLogging)
        gameStateMachine->SetLogLevel(LogLevel::Verbose);
    gameStateMachine->StartStateMachine();
    co_await serviceProvider->InitServicesAsync();
    // Without a frame between: the flag opens another way out of "Loading" than the event does.
    frameworkInitialised = true;
    // The flag is already true here, so listeners can rely on FrameworkInitialised().
    EventManager::FireGuarded(GameStartupCompleteEvent{}, this);
}

// Works in passes: collect and check the operations, sort them, then let them fill one shared
// constructor in turn.
StateMachineConstructor GameFrameworkBootstrapper::ConstructFSM(const GameSettings& settings)
{
    struct Builder
    {
        const ClassInfo* type;
        const StaticOperationInfo* operation;
    };
    std::vector<Builder> builders;
    for (const ClassInfo* type : ClassRegistry::All())
        for (const StaticOperationInfo& operation : type->StaticOperations())
        {
            // Every static operation of a registered class counts as a contribution, so one with
            // other parameters ends the start before any has been called.
            if (operation.parameters != std::vector{&typeid(StateMachineConstructor&)})
                throw InvalidOperationError("FSM Constructor method " + operation.name + " on " + type->Name() +
                                            " must have a single parameter taking a StateMachineConstructor object");
            builders.push_back({type, &operation});
        }
    if (settings.FrameworkBootstrapperLogging >= LogLevel::Standard)
        Log::Info(Format("GameFrameworkBootstrapper@ Constructing Game FSM, Found {0} FSM constructor methods",
                         builders.size()));
    // Makes the sequence independent of registration: by order number, then by class name. Order 0
    // of "B" runs before order 1 of "A". Operations equal in both keep the order in which they
    // were collected, because the sort is stable.
    std::stable_sort(
        builders.begin(), builders.end(),
        [](const Builder& a, const Builder& b)
        { return std::pair(a.operation->order, a.type->Name()) < std::pair(b.operation->order, b.type->Name()); });

    StateMachineConstructor constructor;
    for (const Builder& builder : builders)
    {
        try
        {
            builder.operation->call(&constructor);
        }
        catch (...)
        {
            Log::Error("GameFrameworkBootstrapper@ Invalid state machine constructor method detected: " +
                       builder.operation->name + ", must have single parameter of type StateMachineConstructor");
            // The error goes on to the caller, so no machine is built from only some of the
            // contributions.
            throw;
        }
    }
    return constructor;
}

void GameFrameworkBootstrapper::OnUpdate()
{
    // Null until InitFrameworkAsync has built it, and for good if the start failed before that.
    if (gameStateMachine)
        gameStateMachine->UpdateStateMachine();
}

void GameFrameworkBootstrapper::OnDestroy()
{
    start.Stop(); // the game may be started anew before all services were there
    if (gameStateMachine)
        gameStateMachine->StopStateMachine();
    // A newer bootstrapper may have taken over the shared pointers; an older one must then leave
    // them alone.
    if (instance != this)
        return;
    instance = nullptr;
    GameFSM::SetGameFSM(nullptr);
    frameworkInitialised = false;
}

DESCRIBE(GameFrameworkLoader)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Framework");
    FIELDS(gameFrameworkTemplate);
}

void GameFrameworkLoader::OnStart()
{
    Load().Forget();
}

Task<> GameFrameworkLoader::Load()
{
    Log::Info("Loading Game Framework");
    // The time logged below includes the frame waited for.
    const double start = Time::SinceStart();
    co_await NextFrame();
    Instantiate(gameFrameworkTemplate);
    Log::Info(Format("Finished loading Game Framework, took {0}ms", int((Time::SinceStart() - start) * 1000)));
    // Comes last, because this task still uses the object that it destroys.
    GetObject().Destroy();
}

// Listing the operation here is what lets ConstructFSM find it.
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
    // The instance is set in OnCreate, ahead of the start of the machine, so it is there by now.
    InitGameSettings(GameFrameworkBootstrapper::Instance()->Settings());
}

void FSM_Framework::InitGameSettings(const GameSettings& settings)
{
    Time::SetTargetFrameRate(settings.TargetFrameRate);
    // When lowering isn't wanted the divisor is left as it is, not set back to 1.
    if (!settings.ShouldDownRes || Screen::WorldDivisor() == settings.DownResModifier)
        return;
    Screen::SetWorldDivisor(settings.DownResModifier);
    glm::ivec2 size = Screen::Size(), lowered = size / Screen::WorldDivisor();
    Log::Info(Format("Setting screen resolution: {0}x{1} -> {2}x{3}", size.x, size.y, lowered.x, lowered.y));
}
