#pragma once

#include "engine/core/enum_names.h"
#include "game/backend/remote_settings_asset.h"
#include "game/records/card_events.h"
#include "game/records/item_kinds.h"
#include "game/records/loc_id.h"

#include <vector>

// One thing that can be drawn.
struct RarityRewardProbability
{
    static void Describe(Class<RarityRewardProbability>& c);

    float probability = 0; // a weight among others, or percent where each is drawn for itself
    Rarity rarity = Rarity::Common;
    int quantity = 0;
};

struct RarityRewardTypeProbability : RarityRewardProbability
{
    static void Describe(Class<RarityRewardTypeProbability>& c);

    CardRewardType type = CardRewardType::Capo;
};

// A grade of cases: how it looks, and what is drawn when one is opened.
struct BriefcaseSetting
{
    static void Describe(Class<BriefcaseSetting>& c);

    EBriefcaseType BriefcaseType = EBriefcaseType::Common;
    LocID nameLocId;

    float minsCashGranted = 10;                                          // of the city's income
    std::vector<RarityRewardTypeProbability> cardRewards;                // one of these,
    std::vector<RarityRewardProbability> tokenRewards;                   // one of these,
    std::vector<RarityRewardProbability> tokenRewardsIndividuallyRolled; // and whichever of these have luck
};

ENUM(RewardQueueType, Capo, Weapon, Perk);

// What fights, cases and debt collection pay.
class RewardSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<RewardSettings>& c);

    const BriefcaseSetting* GetBriefcaseSetting(EBriefcaseType type) const; // null when there is none
    // The share of each rarity, for screens that tell the odds.
    static std::vector<float> GetRarityProbabilities(const std::vector<RarityRewardProbability>& candidates);

    std::vector<BriefcaseSetting> BriefcaseSettings;
    std::vector<RewardQueueType> rewardQueues; // the order in which what is new is revealed

    // What a fight in the city pays beside the minutes of its income
    float CashIncomeLevelCoefficient = 1.1f;
    int CashIncomeRewardBaseAmount = 0;
};
