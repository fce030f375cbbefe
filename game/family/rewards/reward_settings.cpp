/*
 * Describes the fields of the reward settings by name, looks up the briefcase setting of a type,
 * and turns drawing weights into shares per rarity. The last needs no settings object, only a list
 * of candidates.
 */
#include "game/family/rewards/reward_settings.h"

#include "engine/core/value_types.h"
#include "game/framework/helpers/collections.h"
#include "game/ui/texts/loc_struct.h"

DESCRIBE(RarityRewardProbability)
{
    FIELDS(probability, rarity, quantity);
}

DESCRIBE(RarityRewardTypeProbability)
{
    c.Extends<RarityRewardProbability>();
    FIELDS(type);
}

DESCRIBE(BriefcaseSetting)
{
    FIELDS(BriefcaseType, nameLocId, minsCashGranted, cardRewards, tokenRewards, tokenRewardsIndividuallyRolled);
}

DESCRIBE(RewardSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(BriefcaseSettings, rewardQueues, CashIncomeLevelCoefficient, CashIncomeRewardBaseAmount);
}

const BriefcaseSetting* RewardSettings::GetBriefcaseSetting(EBriefcaseType type) const
{
    return UvUtils::Find(BriefcaseSettings,
                         [type](const BriefcaseSetting& setting) { return setting.BriefcaseType == type; });
}

std::vector<float> RewardSettings::GetRarityProbabilities(const std::vector<RarityRewardProbability>& candidates)
{
    // Indexed by rarity, so no candidate may have one above Legendary. Rarities without a
    // candidate stay at 0.
    std::vector<float> shares(size_t(Rarity::Legendary) + 1);
    float sum = 0;
    for (const RarityRewardProbability& candidate : candidates)
    {
        shares[size_t(candidate.rarity)] += candidate.probability;
        sum += candidate.probability;
    }
    // Weights need not add up to 100: 3 and 1 give 0.75 and 0.25. A sum of 0, as from an empty
    // list, would divide by zero.
    if (sum != 0)
        for (float& share : shares)
            share /= sum;
    return shares;
}
