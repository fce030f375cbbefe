#pragma once

#include "game/records/card_details.h"

#include <optional>
#include <vector>

// An item that is made of cards and takes more of them for each level: a weapon, a perk, gear or a gift. Its own table
// has a row a level; the column "upgradematerial" holds the cards, N/A where nobody gets any further.
class CraftableObject
{
public:
    virtual ~CraftableObject() = default;

    virtual const std::string& CSVId() const = 0; // the name of its table
    virtual int LevelIndex() const = 0;           // of a copy made for a level, else of the one that the player owns
    int Level() const { return LevelIndex() + 1; }

    int GetMaxLevel() const;
    int InitialCraftCost() const { return LevelUpCostAtLevelIndex(0); }
    int LevelUpCostAtLevelIndex(int levelIndex) const; // the cards that lead to this level; 0 past the last one
    int CurrentLevelUpCost() const { return LevelUpCostAtLevelIndex(LevelIndex()); }

    std::optional<int> InstanceLevelIndex; // of a copy that was made for a level

protected:
    const std::vector<int>& CardList() const; // read once a table
};
