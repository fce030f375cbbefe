#pragma once

#include "engine/core/enum_names.h"
#include "game/backend/remote_settings_asset.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/card_events.h"
#include "game/records/loc_id.h"

ENUM(OperationQuestType, Investigation, Protection, Conflict, Production);

// Somebody or something that a quest can't do without.
struct OperationRequirement
{
    static void Describe(Class<OperationRequirement>& c);

    CardRewardType kind = CardRewardType::Capo;    // or a weapon, or a perk
    ::Rarity Rarity = ::Rarity::Common;            // this one and no other
    int Level = 1;                                 // at least
    ::Capo::Stats capoStats = ::Capo::Stats::None; // the unit class of a capo; None: any
};

struct OperationRewards
{
    static void Describe(Class<OperationRewards>& c);

    BundleRevealData Bundle() const; // of weapons and perks by rarity, those that he lacks

    int NewRoomLevel = 0; // of the war room; 0: it stays
    std::vector<CapoCardReward> capoCards;
    std::vector<WeaponCardReward> weaponCards;
    std::vector<PerkCardReward> perkCards;
    std::vector<RarityReward> capoTokens;
};

struct MansionOperationQuest
{
    static void Describe(Class<MansionOperationQuest>& c);

    std::string PanelIcon; // a face
    LocID QuestName;
    LocID QuestDescription;
    OperationQuestType QuestType = OperationQuestType::Investigation;
    double QuestDuration = 60;                           // minutes
    std::vector<OperationRequirement> QuestRequirements; // a place each
    OperationRewards QuestReward;                        // of a main quest
};

template <class Reward>
struct OperationRewardProbability
{
    static void Describe(Class<OperationRewardProbability>& c)
    {
        FIELDS(Probability);
        c.Field("Reward", &OperationRewardProbability::reward);
    }

    float Probability = 0;
    Reward reward;
};

// What a repeating quest may pay: one entry of each list, by weight. Of the tokens' weights 100 make sure that there
// are some.
struct OperationRepeatingRewards
{
    static void Describe(Class<OperationRepeatingRewards>& c);

    std::vector<OperationRewardProbability<CapoCardReward>> capoCards;
    std::vector<OperationRewardProbability<WeaponCardReward>> weaponCards;
    std::vector<OperationRewardProbability<PerkCardReward>> perkCards;
    std::vector<OperationRewardProbability<RarityReward>> capoTokens;
};

// A chain of quests: the main ones in their order, then repeating ones for ever.
struct MansionOperation
{
    static void Describe(Class<MansionOperation>& c);

    LocID OperationName;
    int CityLevel = 1; // the number of the city that opens it
    std::vector<MansionOperationQuest> MainQuestData;
    std::vector<MansionOperationQuest> RepeatingQuestData;
    std::vector<OperationRepeatingRewards> RepeatingRewardData;
};

// What it costs to have somebody back at once.
struct OperationQuestSkipCost
{
    static void Describe(Class<OperationQuestSkipCost>& c);

    double GetFullCost(double totalMinutes) const { return discountInterval_Minutes * costPerInterval * totalMinutes; }
    int GetCostAtTime(double totalMinutes, double minutesRemaining) const; // rounded up, and never below 0

    float adSkipDuration_Minutes = 60;
    double discountInterval_Minutes = 1; // multiplies the whole length
    double costPerInterval = 0.1;        // gold a minute
};

class MansionOperationSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<MansionOperationSettings>& c);

    std::vector<MansionOperation> mansionOperations;
    OperationQuestSkipCost OperationSkipData;
};
