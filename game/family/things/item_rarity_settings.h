#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/framework/helpers/generic_mapping.h"
#include "game/records/item_kinds.h"

// How many duplicates of an item its next rank once took. Old saves are paid for those that they still hold.
class ItemRaritySettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<ItemRaritySettings>& c);

    struct RaritySetting
    {
        int startingRank = 1; // counted from 1
        std::vector<int> quantityPerRankUp;

        int GetLegacyQuantityRequiredForRankUp(int currentRankIndex) const; // 0 when there are none

        static void Describe(Class<RaritySetting>& c);
    };

    RaritySetting GetRaritySetting(Rarity rarity) const { return GenericMappingUtility::Get(raritySettings, rarity); }

private:
    std::vector<GenericMapping<Rarity, RaritySetting>> raritySettings;
};
