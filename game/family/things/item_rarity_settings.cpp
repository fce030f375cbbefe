/*
 * Describes the rank-up quantities as settings fields and finds the one for a given rank.
 */
#include "game/family/things/item_rarity_settings.h"

#include <algorithm>

DESCRIBE(ItemRaritySettings::RaritySetting)
{
    c.Field("startingRank", &RaritySetting::startingRank);
    c.Field("quantityPerRankUp", &RaritySetting::quantityPerRankUp);
}

DESCRIBE(ItemRaritySettings)
{
    c.Extends<RemoteSettingsAsset>();
    c.Field("raritySettings", &ItemRaritySettings::raritySettings);
}

int ItemRaritySettings::RaritySetting::GetLegacyQuantityRequiredForRankUp(int currentRankIndex) const
{
    if (quantityPerRankUp.empty())
        return 0;
    // The index counts from 0, startingRank from 1: with a start of 3, index 2 takes the first
    // quantity. Ranks outside the list take its nearest end.
    return quantityPerRankUp[std::clamp(currentRankIndex + 1 - startingRank, 0, int(quantityPerRankUp.size()) - 1)];
}
