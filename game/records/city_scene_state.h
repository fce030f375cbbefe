#pragma once

// What the city's scene tells the rest of the game. The city writes it.
struct CitySceneState
{
    static inline bool SceneActive = false;
    static inline bool HasLoadedCityAtLeastOnce = false; // since the login
    static inline bool IsCityTransitionInProgress =
        false; // the camera is on its way; "CityTransitionCompleteEvent" ends it
};
