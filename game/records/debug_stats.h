#pragma once

// What the game costs at the moment. Reports carry these figures; the statistics service writes them.
struct DebugStats
{
    static inline int AverageFrameRate = 0;
    static inline int SystemUsedMemory = 0; // in megabytes, as the others
    static inline int TotalUsedMemory = 0;
    static inline int TotalReservedMemory = 0;
};
