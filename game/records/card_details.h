#pragma once

#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"
#include "game/records/loc_id.h"

#include <memory>
#include <string>

// Whatever can be collected or granted, as its card shows it. Entries of catalogues are shared and never change.
class ICardDetails
{
public:
    virtual ~ICardDetails() = default;

    virtual std::string IconAddress() const = 0; // the name of a picture
    virtual LocID NameLocId() const = 0;
    virtual LocID DescriptionLocId() const = 0;
    virtual Rarity CardRarity() const = 0;
    virtual int SortingPriority() const = 0;                  // among cards of several kinds; the lowest first
    virtual CurrencyTypes UpgradeCurrency() const = 0;        // that pays its levels; Invalid where it has none
    virtual FlyoutTargets FlyoutTarget() const = 0;           // of the HUD, when it is granted
    virtual bool Equals(const ICardDetails* other) const = 0; // the same thing, whatever its level or quantity
};

using CardRef = std::shared_ptr<const ICardDetails>;

// One thing that was granted, for whoever shows it.
struct RewardObject
{
    CardRef CardDetails;
    double Quantity = 0;
    bool IsCard = false;
    bool IsNew = false; // he had none before
};
