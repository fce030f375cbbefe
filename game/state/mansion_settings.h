#pragma once

#include "engine/core/enum_names.h"
#include "game/backend/remote_settings_asset.h"
#include "game/records/item_kinds.h"
#include "game/records/mansion_records.h"
#include "game/state/currency_generation.h"

// How a room behaves, and which panel it opens. A Favor and the Foyer only answer a tap.
ENUM(MansionRoomCategory, Currency_Upgradable, // for silver coins
     Currency_LevelBased,                      // its rate follows a list of levels
     Favor, Foyer, Operations, DebtCollection, Currency_Fixed);

struct MansionRoomSettings
{
    static void Describe(Class<MansionRoomSettings>& c);

    std::string GetArtAddress(int artStateIndex) const; // of its look: 0 is the closed room

    std::string name; // in addresses and reports
    MansionRoomType type = MansionRoomType::Foyer;
    MansionRoomCategory category = MansionRoomCategory::Favor;
    bool startUnlocked = false;
    bool visualUnlockOnly = false;                       // all that the city changes is its look
    int cityLevelRequired = 1;                           // a city's number
    CurrencyTypes currencyType = CurrencyTypes::Invalid; // that it makes

    // The price of the next level, in silver coins
    double upgradeCostBase = 50;
    double upgradeCostCoefficient = 1.3;

    std::vector<int> visualMilestoneLevels = {1, 4, 8}; // from each on it looks richer
};

// What holds for the whole mansion.
class MansionSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<MansionSettings>& c);

    const MansionRoomSettings* FindRoom(MansionRoomType type) const; // null when there is none
    int CityThatMakes(CurrencyTypes currency) const;                 // by the first of its rooms; 1 where there is none

    // Silver coins come out of the table "Currency_Data". What it lacks is logged: then rooms make none of them.
    void LoadCurrencySettingsFromCsv();
    // Null for a currency that no room makes, and for one whose rooms have no levels.
    const CurrencyGenerationSettings* GetCurrencySettings(CurrencyTypes currency) const;
    const CurrencyGenerationSettingsLevelled* GetCurrencySettingsLevelled(CurrencyTypes currency) const;

    struct PerkUnlockAssignment
    {
        PerkId perk = PerkId::Perk_Common_Regenerate;
        int unlockAtLevel = 0; // of the mansion

        static void Describe(Class<PerkUnlockAssignment>& c);
    };

    int mansionUnlockLevel = 4;                    // a city's number
    std::vector<MansionRoomSettings> roomSettings; // in the order in which they open, and the arrows lead through them
    std::vector<CurrencyGenerationSettingsManualProgression> currencyGenerationSettingsManual;
    int mansionLevelBaseXpCost = 10;
    std::vector<PerkUnlockAssignment> perkUnlocks;
    bool unlimitedCapos = false;     // read by nobody: there is room for all
    bool dontChargeForCapos = false; // whoever waits at the door comes for nothing

private:
    CurrencyGenerationSettingsFixed silverCoins;
};
