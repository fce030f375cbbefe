#pragma once

#include "engine/loop/task.h"
#include "game/records/card_details.h"
#include "game/records/card_events.h"
#include "game/ui/texts/loc_struct.h"

// What a text calls it. People have names of their own.
LocSubstring NameOf(const ICardDetails& card);

// Tokens of a rarity: with cards they buy a capo his stars.
class CapoToken : public ICardDetails
{
public:
    explicit CapoToken(Rarity rarity) : rarity(rarity) {}

    int Quantity = 1; // that the picture shows

    std::string IconAddress() const override;
    LocID NameLocId() const override { return "CapoToken"; }
    LocID DescriptionLocId() const override { return NameLocId(); }
    Rarity CardRarity() const override { return rarity; }
    int SortingPriority() const override { return 2; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Invalid; }
    FlyoutTargets FlyoutTarget() const override { return FlyoutTargets::Inventory; }
    bool Equals(const ICardDetails* other) const override;

private:
    Rarity rarity;
};

// A card of any thing or person of a rarity, as long as luck hasn't decided which.
class AnyCard : public ICardDetails
{
public:
    AnyCard(CardRewardType type, Rarity rarity) : type(type), rarity(rarity) {}

    std::string IconAddress() const override;
    LocID NameLocId() const override { return {}; }
    LocID DescriptionLocId() const override { return {}; }
    Rarity CardRarity() const override { return rarity; }
    int SortingPriority() const override { return 4; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Invalid; }
    FlyoutTargets FlyoutTarget() const override { return FlyoutTargets::Inventory; }
    bool Equals(const ICardDetails* other) const override;

private:
    CardRewardType type;
    Rarity rarity;
};

// A case that is granted, still closed.
class BriefcaseRewardData : public ICardDetails
{
public:
    explicit BriefcaseRewardData(EBriefcaseType type) : briefcaseType(type) {}

    const EBriefcaseType briefcaseType;

    std::string IconAddress() const override;
    LocID NameLocId() const override;
    LocID DescriptionLocId() const override { return "Case_Description"; }
    Rarity CardRarity() const override { return Rarity(int(briefcaseType)); } // the grades go along with the rarities
    int SortingPriority() const override { return 5; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Other; }
    FlyoutTargets FlyoutTarget() const override { return FlyoutTargets::Store; }
    bool Equals(const ICardDetails* other) const override;

    Task<> RevealBriefcase() const; // until the player has looked at it (pnl_item_overview.cpp)
};
