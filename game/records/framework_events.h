#pragma once

#include <string>

// Every service has started.
struct GameStartupCompleteEvent
{
};

// A step of the way into the game, for the reports.
struct GameLoadEvent
{
    std::string gameLoadName;
    std::string gameLoadStatus; // "STARTED" or "COMPLETED"
    float gameLoadTime = 0;     // seconds since the program started
};

// A scene is about to be loaded.
struct ChangeSceneEvent
{
    std::string sceneName;
};

// A scene has been loaded.
struct OnSceneChangedEvent
{
    std::string sceneName;
};
