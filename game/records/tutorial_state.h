#pragma once

// What the tutorials tell the rest of the game. Their service writes it.
struct TutorialState
{
    static inline bool FTUERunning = false;
};
