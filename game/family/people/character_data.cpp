/*
 * Works out what a character's own fields don't hold: the name to show, and figures from the
 * tables that are found by his id. A missing figure is logged and replaced by a number, so callers
 * needn't handle a failure.
 */
#include "game/family/people/character_data.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/family/things/upgrade_materials.h"
#include "game/state/csv_loader.h"
#include "game/ui/texts/loc_manager.h"

LocSubstring CharacterData::CharacterName() const
{
    // "Half-Price Harvey" is looked up as Name_HalfPriceHarvey. Without such a text the name from
    // the table is shown, with its spaces and hyphens.
    std::string key = "Name_" + characterName;
    std::erase_if(key, [](char letter) { return letter == ' ' || letter == '-'; }); // "Half-Price Harvey"
    if (LocManager::Knows(key))
        return LocID(key);
    return characterName.empty() ? "Unnamed Capo" : characterName;
}

DunmarrowCharacterData CharacterData::ForNarrative() const
{
    const LocSubstring name = CharacterName();
    return {id, name.userDefinedSubstringText, iconAddress, name.locHashId};
}

double CharacterData::IncomeMultiplier() const
{
    std::optional<CSVData> table = CSVLoader::TryGetCSV(id);
    // Row 0 is level 1. A missing table and a missing cell both end in the 1 below, which leaves
    // income unchanged.
    if (auto multiplier = table ? table->TryGetNumber("cashmultiplier", 0) : std::nullopt)
        return *multiplier;
    Log::Error(Format("[CharacterData] No income multiplier for capo: {0} in CSV: {1}", characterName, id));
    return 1;
}

int CharacterData::GetCardsRequiredForUpgradeAtLevel(int upgradeIndex) const
{
    const std::vector<UpgradeMaterial>& upgrades = GetUpgradeMaterials(id);
    if (upgradeIndex >= 0 && upgradeIndex < int(upgrades.size()))
        return upgrades[upgradeIndex].cards;
    Log::Error(Format("[CharacterData] No CraftCardsRequired for capo: {0} in CSV: {1} at level: {2}", characterName,
                      id, upgradeIndex));
    return 0;
}

bool CharacterData::Equals(const ICardDetails* other) const
{
    // The cast gives null for null and for other kinds of cards. Ids are compared, not addresses,
    // since a change of the tables makes new objects for the same people.
    auto character = dynamic_cast<const CharacterData*>(other);
    return character && character->id == id;
}
