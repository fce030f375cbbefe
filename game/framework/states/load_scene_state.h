#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/states/async_state.h"

// What the loading screen shows.
ENUM(ScreenType, None = -1, Default, Mansion, CityBrooklyn, CityVegas, DebtCollection, LittleItaly);

// Loads a scene in place of the current one, behind the loading screen. The game tells what showing and hiding mean.
class LoadSceneState : public AsyncState
{
public:
    LoadSceneState(std::string name, std::string sceneName, ScreenType loadingScreenToShow = ScreenType::Default,
                   bool autoHideLoadingScreen = true);

    ScreenType (*chooseLoadingScreen)(const AnyValue& payload) = nullptr; // where it depends on what comes

    static inline Callback<void(ScreenType)> showLoadingScreen;
    static inline Callback<void()> hideLoadingScreen;

protected:
    void OnEnter(const AnyValue& payload) override;
    void OnExit() override;

private:
    ScreenType loadingScreenToShow;
    bool autoHideLoadingScreen;
};

// Only loads its scene: the city brings its own curtain.
class LoadCityState : public AsyncState
{
public:
    LoadCityState(std::string name, std::string sceneName);
};
