/*
 * Reads and writes what stories remember straight through GenericSaveData, and holds nothing
 * itself. Clothing has one fixed key, items and events a prefix with their id behind it; an item
 * that was never set counts 0, and such an event hasn't happened.
 */
#include "game/narrative/story_state.h"

#include "game/state/generic_save_data.h"

#include <algorithm>

static constexpr const char* clothingKey = "narPlayerClothing";

std::string DmNarrativeItemsController::GetCurrentClothingItem()
{
    return GenericSaveData::GetString(clothingKey, "");
}

void DmNarrativeItemsController::SetCurrentClothingItem(const std::string& clothingItemId)
{
    GenericSaveData::SetString(clothingKey, clothingItemId);
}

int DmNarrativeItemsController::GetItemsCount(const std::string& itemId)
{
    return GenericSaveData::GetInt("narItem_" + itemId, 0);
}

void DmNarrativeItemsController::SetItemsCount(const std::string& itemId, int count)
{
    GenericSaveData::SetInt("narItem_" + itemId, count);
}

void DmNarrativeItemsController::AddItem(const std::string& itemId, int countToAdd)
{
    // RemoveItem comes through here too: taking 5 of 2 gives max(-3, 0), so 0.
    SetItemsCount(itemId, std::max(GetItemsCount(itemId) + countToAdd, 0));
}

bool DmNarrativeEventController::GetEventStatus(const std::string& eventId)
{
    return GenericSaveData::GetBool("EvFlag_" + eventId, false);
}

void DmNarrativeEventController::SetEventStatus(const std::string& eventId, bool happened)
{
    GenericSaveData::SetBool("EvFlag_" + eventId, happened);
}
