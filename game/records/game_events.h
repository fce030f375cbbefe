#pragma once

#include "engine/core/date_time.h"
#include "engine/core/object.h"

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

class OfflineEarningsSettings;

// The calendar day of the game's clock has changed, while the player was here or before he came back.
struct OnNewDayEvent
{
};

// The developers have moved the clock forward.
struct TimeSkipEvent
{
    TimeSpan TimeSkipped;
};

// The player was away.
struct OfflineTimeEvent
{
    TimeSpan OfflineTime;
    Ref<OfflineEarningsSettings> OfflineSettings;
};

// The network was needed, and there was none.
struct ConnectionInteruptEvent
{
};

// The player is signed in, and the live model is his: whoever works for him begins.
struct UserLoggedInEvent
{
};

// The office signs him in anew: what was done for him before ends here.
struct UserLoggingOutEvent
{
};

// The program ends: the last moment to put something into the save.
struct GameEndingEvent
{
};

// Leads back to the office, from wherever the game is.
struct BootBackToLoginEvent
{
};

// Cash came in or went out, for the reports.
struct SoftCurrencyEvent
{
    std::string SoftCurrencyType;
    std::string SoftCurrencyMode; // "Source" or "Sink"
    double SoftCurrencyAmount = 0;
    std::string SoftCurrencySourceType;
    std::string SoftCurrencySourceSpecific;
};

// Gold and the like came in or went out, for the reports.
struct HardCurrencyEvent
{
    std::string HardCurrencyType;
    std::string HardCurrencyMode; // "Source" or "Sink"
    int HardCurrencyAmount = 0;
    std::string HardCurrencySourceType;
    std::string HardCurrencySourceSpecific;
};
