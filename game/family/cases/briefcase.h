#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/ordered_map.h"
#include "game/records/card_details.h"

#include <array>
#include <optional>
#include <vector>

// What one draw from a case can be, as its tables name it.
ENUM(EBriefcaseItemTypes, Invalid = -1, Cash, Capos, Tokens, Perks, Weapons, Gifts, Gears);

// One way to buy a case. For a commercial it costs nothing.
struct BriefcasePurchaseData
{
    int PurchaseCost = 0;
    int TotalBriefcaseRolls = 0; // 0: it isn't sold this way
};

// Something that can be drawn.
struct BriefcaseItem
{
    EBriefcaseItemTypes ItemType{};
    CardRef RewardItem;
    float UnlockItemWeight = 0;  // against the others that he lacks
    float UpgradeItemWeight = 0; // against the others that he has
    int UnlockAmount = 1;        // cards or tokens
    int CityLevelUnlock = 0;     // the first city, from 0
};

// A row of odds: those of a level, or of one kind of things.
struct BriefcasePool
{
    struct Range
    {
        float MinLimit = 0;
        float MaxLimit = 0;
    };

    EBriefcaseItemTypes Pool{};
    int Level = 0;
    int UnlockAmount = 0;                          // things to the next level
    std::array<float, 4> RarityChances_Obtained{}; // by rarity, as weights
    std::array<Range, 4> RarityChances_Unlock{};   // that it is something new; the more he lacks, the likelier
};

// A case, whatever is in it. Cases of people hold cards of one person and tokens; those of equipment hold one kind of
// things, and get better the more of them were drawn.
class Briefcase
{
public:
    EBriefcaseTypes BriefcaseType{};
    LocID NameLocId;
    std::string IconAddress;
    OrderedMap<Rarity, std::vector<BriefcaseItem>> ItemPool;
    std::vector<BriefcasePool> PoolData; // a row a level, or a kind of things
    BriefcasePurchaseData AdWatchPurchaseData;
    BriefcasePurchaseData SmallBundlePurchaseData;
    BriefcasePurchaseData LargeBundlePurchaseData;

    bool HoldsEquipment() const { return (BriefcaseType & EBriefcaseTypes::Equipment) != EBriefcaseTypes::None; }
    bool IsValid() const { return !ItemPool.empty() && !PoolData.empty(); }

    struct Progress
    {
        const BriefcasePool* level; // the last one is never left
        int opened;                 // things at this level
    };
    Progress CurrentLevel() const;
    int Level() const { return HoldsEquipment() ? CurrentLevel().level->Level : 0; }

    // Draws so many times, and grants it at once. What was made of the cards of one draw counts in the next.
    std::vector<RewardObject> RollItems(int totalRolls, std::optional<EBriefcaseItemTypes> only = {}) const;

private:
    const BriefcaseItem* RollItem(const BriefcasePool& odds) const;
    float ChanceOfNew(const BriefcasePool& odds, Rarity rarity, const std::vector<BriefcaseItem>& items) const;
};

using BriefcaseRef = std::shared_ptr<const Briefcase>;
