/*
 * Provides states whose work is loading a scene. One kind puts a loading screen up before the work
 * starts and fires an event on either side of the load; the other only loads. Both ask for their
 * work to be stopped when the state is left.
 */
#include "game/framework/states/load_scene_state.h"

#include "engine/scene/world.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"

static Task<> LoadSceneWithEvents(std::string sceneName)
{
    EventManager::FireGuarded(ChangeSceneEvent{sceneName}, sceneName);
    co_await World::Current().LoadScene(sceneName);
    EventManager::FireGuarded(OnSceneChangedEvent{sceneName}, sceneName);
}

// The work holds its own copy of the scene's name, because it runs with each entry, after the
// constructor's arguments are gone.
LoadSceneState::LoadSceneState(std::string name, std::string sceneName, ScreenType loadingScreenToShow,
                               bool autoHideLoadingScreen)
    : AsyncState(
          std::move(name), [sceneName] { return LoadSceneWithEvents(sceneName); }, true),
      loadingScreenToShow(loadingScreenToShow), autoHideLoadingScreen(autoHideLoadingScreen)
{
}

void LoadSceneState::OnEnter(const AnyValue& payload)
{
    const ScreenType screen = chooseLoadingScreen ? chooseLoadingScreen(payload) : loadingScreenToShow;
    if (screen != ScreenType::None)
        showLoadingScreen(screen);
    AsyncState::OnEnter(payload);
}

void LoadSceneState::OnExit()
{
    // This also takes the screen down when the state is left before the load is done.
    if (autoHideLoadingScreen)
        hideLoadingScreen();
    AsyncState::OnExit();
}

LoadCityState::LoadCityState(std::string name, std::string sceneName)
    : AsyncState(
          std::move(name), [sceneName] { return World::Current().LoadScene(sceneName); }, true)
{
}
