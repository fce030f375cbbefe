#pragma once

// What the player's current city earns. The city writes it, and has done so when its scene becomes active.
struct CityIncome
{
    static inline double CurrencyPerMinute = 0; // with the boosts that run, as the tills fill
    static inline double CurrencyPerMinute_Unboosted = 0;
    static inline double CurrencyPerMinute_Favour = 0; // that a politician's favour adds while it runs, without boosts
    // The measure for whatever is paid, sold or asked in minutes of income: the most that he has ever earned in one
    // without boosts, in any city. So it never falls, and is never below 1.
    static inline double CurrencyPerMinute_NonZero = 1;
    static inline double StartingCash = 120; // of a player who has none yet
};

// What the city's scene tells the rest of the game. The city writes it.
struct CitySceneState
{
    static inline bool SceneActive = false;
    static inline bool HasLoadedCityAtLeastOnce = false; // since the program began
    // The camera is on its way; "CityTransitionCompleteEvent" ends it.
    static inline bool IsCityTransitionInProgress = false;
    static inline float CameraZoom = 0; // 0: the whole city is heard; 1: single houses
};

// Whether the player stands in his mansion, as above. The mansion writes it.
struct MansionSceneState
{
    static inline bool SceneActive = false;
};

// What the tutorial tells the rest of the game. It writes it.
struct TutorialState
{
    static inline bool IsScreenDark = false; // for a lesson: whatever isn't lit waits, and stays as it is
    // From the next start on there are no lessons. For whoever tries out something else; he writes it himself.
    static inline bool BypassFTUE = false;
};

// The automated player that measures the economy. His service writes these; much of the game keeps out of his way.
struct BalanceBot
{
    static inline bool IsBalanceBotRunning = false; // once set, until the program ends
    static inline bool UseExistingSave = false;     // he goes on from his own save
    static inline bool UseAutoSave = false;         // and saves after each building that he buys
    static inline bool TakesPresents = false;       // login rewards, and what play money buys
    static bool RefusesPresents() { return IsBalanceBotRunning && !TakesPresents; }
};

// What the game costs at the moment. Reports carry these figures; the statistics service writes them.
struct DebugStats
{
    static inline int AverageFrameRate = 0;
    static inline int SystemUsedMemory = 0; // in megabytes, as the others
    static inline int TotalUsedMemory = 0;
    static inline int TotalReservedMemory = 0;
};
