#pragma once

#include <string>

// What stories remember of the player. It lies in the live save, and is written with the next save of the game.

// Things that only stories know, and what the player's man wears.
class DmNarrativeItemsController
{
public:
    static std::string GetCurrentClothingItem();
    static void SetCurrentClothingItem(const std::string& clothingItemId);

    static bool HasItem(const std::string& itemId) { return GetItemsCount(itemId) > 0; }
    static int GetItemsCount(const std::string& itemId);
    static void SetItemsCount(const std::string& itemId, int count);
    static void AddItem(const std::string& itemId, int countToAdd); // never below 0
    static void RemoveItem(const std::string& itemId, int countToRemove) { AddItem(itemId, -countToRemove); }
};

// Whether something has happened.
class DmNarrativeEventController
{
public:
    static bool GetEventStatus(const std::string& eventId);
    static void SetEventStatus(const std::string& eventId, bool happened);
};
