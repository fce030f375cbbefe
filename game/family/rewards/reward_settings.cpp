#include "game/family/rewards/reward_settings.h"

#include "engine/core/value_types.h"
#include "engine/ui/picture_index.h"
#include "game/framework/helpers/collections.h"
#include "game/ui/texts/loc_struct.h"

DESCRIBE(RarityRewardProbability)
{
    c.Field("probability", &RarityRewardProbability::probability);
    c.Field("rarity", &RarityRewardProbability::rarity);
    c.Field("quantity", &RarityRewardProbability::quantity);
}

DESCRIBE(RarityRewardTypeProbability)
{
    c.Extends<RarityRewardProbability>();
    c.Field("type", &RarityRewardTypeProbability::type);
}

DESCRIBE(BriefcaseSetting)
{
    c.Field("BriefcaseType", &BriefcaseSetting::BriefcaseType);
    c.Field("nameLocId", &BriefcaseSetting::nameLocId);
    c.Field("BriefcaseImage", &BriefcaseSetting::BriefcaseImage, pictureName);
    c.Field("BriefcaseImage_AnimClosed", &BriefcaseSetting::BriefcaseImage_AnimClosed, pictureName);
    c.Field("BriefcaseImage_AnimHalfOpen_Back", &BriefcaseSetting::BriefcaseImage_AnimHalfOpen_Back, pictureName);
    c.Field("BriefcaseImage_AnimFullOpen_Back", &BriefcaseSetting::BriefcaseImage_AnimFullOpen_Back, pictureName);
    c.Field("BriefcaseImage_AnimHalfOpen_Front", &BriefcaseSetting::BriefcaseImage_AnimHalfOpen_Front, pictureName);
    c.Field("BriefcaseImage_AnimFullOpen_Front", &BriefcaseSetting::BriefcaseImage_AnimFullOpen_Front, pictureName);
    c.Field("minsCashGranted", &BriefcaseSetting::minsCashGranted);
    c.Field("cardRewards", &BriefcaseSetting::cardRewards);
    c.Field("tokenRewards", &BriefcaseSetting::tokenRewards);
    c.Field("tokenRewardsIndividuallyRolled", &BriefcaseSetting::tokenRewardsIndividuallyRolled);
}

DESCRIBE(RewardSettings)
{
    c.Extends<RemoteSettingsAsset>();
    c.Field("BriefcaseSettings", &RewardSettings::BriefcaseSettings);
    c.Field("rewardQueues", &RewardSettings::rewardQueues);
    c.Field("CashIncomeLevelCoefficient", &RewardSettings::CashIncomeLevelCoefficient);
    c.Field("CashIncomeRewardBaseAmount", &RewardSettings::CashIncomeRewardBaseAmount);
}

const BriefcaseSetting* RewardSettings::GetBriefcaseSetting(EBriefcaseType type) const
{
    return UvUtils::Find(BriefcaseSettings,
                         [type](const BriefcaseSetting& setting) { return setting.BriefcaseType == type; });
}

std::vector<float> RewardSettings::GetRarityProbabilities(const std::vector<RarityRewardProbability>& candidates)
{
    std::vector<float> shares(size_t(Rarity::Legendary) + 1);
    float sum = 0;
    for (const RarityRewardProbability& candidate : candidates)
    {
        shares[size_t(candidate.rarity)] += candidate.probability;
        sum += candidate.probability;
    }
    if (sum != 0)
        for (float& share : shares)
            share /= sum;
    return shares;
}
