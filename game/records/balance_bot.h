#pragma once

// The automated player that measures the economy. His service writes these; much of the game keeps out of his way.
struct BalanceBot
{
    static inline bool IsBalanceBotRunning = false; // once set, until the program ends
    static inline bool UseExistingSave = false;     // he goes on from his own save
    static inline bool UseAutoSave = false;         // and saves after each building that he buys
};
