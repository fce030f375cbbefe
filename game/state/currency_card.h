/*
 * Wraps a currency type so that it can be shown among other cards. Picture and texts are looked up
 * in the currency's row at each call, and the card itself holds just the type.
 */
#pragma once

#include "game/records/card_details.h"
#include "game/state/currency_kind.h"

// A currency as a card, for screens that show what was won.
class CurrencyCard : public ICardDetails
{
public:
    explicit CurrencyCard(CurrencyTypes type) : currencyType(type) {}

    std::string IconAddress() const override { return CurrencyKind::Of(currencyType).picture; }
    LocID NameLocId() const override { return CurrencyKind::Of(currencyType).name; }
    LocID DescriptionLocId() const override { return CurrencyKind::Of(currencyType).use; }
    Rarity CardRarity() const override { return Rarity::Common; }
    int SortingPriority() const override { return 6; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Invalid; }
    FlyoutTargets FlyoutTarget() const override { return GetCurrencyFlyoutTarget(currencyType); }
    bool Equals(const ICardDetails* other) const override
    {
        // Null or another kind of card fails the cast and is unequal. A card for some minutes of
        // the same currency passes it, and its minutes are not compared.
        auto card = dynamic_cast<const CurrencyCard*>(other);
        return card && card->currencyType == currencyType;
    }

    CurrencyTypes CurrencyType() const { return currencyType; }

private:
    CurrencyTypes currencyType;
};

// So much of it as the city earns in some minutes.
class CurrencyCard_MinutesOf : public CurrencyCard
{
public:
    CurrencyCard_MinutesOf(const CurrencyCard& card, float minutes) : CurrencyCard(card), MinutesOfCurrency(minutes) {}

    // Being const, it is fixed when the card is made, and one such card can't be assigned to
    // another.
    const float MinutesOfCurrency;
};
