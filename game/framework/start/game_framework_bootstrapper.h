#pragma once

#include "engine/core/signal.h"
#include "engine/scene/component.h"
#include "game/framework/services/service_provider.h"
#include "game/framework/start/game_settings.h"
#include "game/framework/states/state_machine_constructor.h"

#include <memory>

// Starts the framework when it is created: services, then the root state machine, which it updates from then on.
class GameFrameworkBootstrapper : public Component
{
public:
    static void Describe(Class<GameFrameworkBootstrapper>& c);

    // Loads the first scene, whose loader makes the framework. Nothing of an earlier start is left.
    static Task<> StartGame();

    static bool FrameworkInitialised() { return frameworkInitialised; }
    static bool StartFailed() { return instance && instance->startFailed; }
    static GameFrameworkBootstrapper* Instance() { return instance; }
    static inline Signal<const std::string&> onStartFailed; // with the reason; the game stays where it is

    GameSettings& Settings() const { return *gameSettings; }

    // Collects what all classes contribute to the root machine: their static operations that take a constructor.
    static StateMachineConstructor ConstructFSM(const GameSettings& settings);

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Task<> InitFrameworkAsync();
    Task<> StartOrTell();

    static inline bool frameworkInitialised = false;
    static inline GameFrameworkBootstrapper* instance = nullptr;

    Ref<GameSettings> gameSettings;
    bool initOnCreate = true;
    Task<> start;
    bool startFailed = false;
    std::unique_ptr<ServiceProvider> serviceProvider;
    Ref<StateMachine> gameStateMachine;
};

// The root machine of the game.
class GameFSM
{
public:
    static StateMachine& FSM();
    static bool Exists() { return fsm != nullptr; }
    static void SetGameFSM(StateMachine* machine) { fsm = machine; }

private:
    static inline StateMachine* fsm = nullptr;
};

// Stands in the first scene: makes the framework object, then goes.
class GameFrameworkLoader : public Component
{
public:
    static void Describe(Class<GameFrameworkLoader>& c);

protected:
    void OnStart() override;

private:
    Task<> Load();

    std::string gameFrameworkTemplate = "framework/framework";
};

class GameSettings;

// The framework's own part of the root machine: "Loading", where the game waits for its services.
class FSM_Framework
{
public:
    static void Describe(Class<FSM_Framework>& c);
    static void ConstructFrameworkFSM(StateMachineConstructor& fsm);

private:
    static void State_Loading_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void InitGameSettings(const GameSettings& settings);
};
