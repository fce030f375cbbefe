#pragma once

#include "game/framework/services/service_kinds.h"
#include "game/records/game_constants.h"

// What the player owns in cash, gold, roses and the like.
class CurrencyService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<CurrencyService>& c);

    double GetCurrency(CurrencyTypes type) const;
    bool CanAfford(CurrencyTypes type, double cost) const;
    // Takes it, and counts it as spent in this city. False when there isn't enough: then nothing is taken.
    bool RemoveCurrency(CurrencyTypes type, double amount);

    void InitEssentials() override {}
    void InitFinal() override {}
};
