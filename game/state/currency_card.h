#pragma once

#include "game/records/card_details.h"

template <class T>
class Class;

// A currency as a card, for screens that show what was won.
class CurrencyCard : public ICardDetails
{
public:
    static void Describe(Class<CurrencyCard>& c);

    std::string IconAddress() const override;
    LocID NameLocId() const override { return locTitle; }
    LocID DescriptionLocId() const override { return locDescription; }
    Rarity CardRarity() const override { return Rarity::Common; }
    int SortingPriority() const override { return 6; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Invalid; }
    FlyoutTargets FlyoutTarget() const override { return GetCurrencyFlyoutTarget(currencyType); }
    bool Equals(const ICardDetails* other) const override;

    CurrencyTypes CurrencyType() const { return currencyType; }

private:
    CurrencyTypes currencyType = CurrencyTypes::Soft;
    LocID locTitle;
    LocID locDescription; // what it is good for
};

// So much of it as the city earns in some minutes.
class CurrencyCard_MinutesOf : public CurrencyCard
{
public:
    CurrencyCard_MinutesOf(const CurrencyCard& card, float minutes) : CurrencyCard(card), MinutesOfCurrency(minutes) {}

    const float MinutesOfCurrency;
};
