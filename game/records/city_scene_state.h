#pragma once

// What the city's scene tells the rest of the game. The city writes it.
struct CitySceneState
{
    static inline bool SceneActive = false;
    static inline bool HasLoadedCityAtLeastOnce = false; // since the login
    // The camera is on its way; "CityTransitionCompleteEvent" ends it.
    static inline bool IsCityTransitionInProgress = false;
};
