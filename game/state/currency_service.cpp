#include "game/state/currency_service.h"

#include "engine/core/class_info.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/state/save_game_service.h"

#include <cmath>

DESCRIBE(CurrencyService)
{
    c.Extends<IServiceStandard>();
}

double CurrencyService::GetCurrency(CurrencyTypes type) const
{
    return UvUtils::GetOrDefault(SaveGameService::SaveData().Currency, type);
}

// Whoever sees "1.2K" beside a price of "1.2K" can pay it.
bool CurrencyService::CanAfford(CurrencyTypes type, double cost) const
{
    double balance = GetCurrency(type);
    return balance >= cost || UvUtils::AbbreviatedStringMatches(balance, cost);
}

bool CurrencyService::RemoveCurrency(CurrencyTypes type, double amount)
{
    if (!std::isfinite(amount) || !CanAfford(type, amount))
        return false;
    UserCoreData& save = SaveGameService::SaveData();
    save.Currency[type] = std::max(0.0, GetCurrency(type) - amount);
    save.CityData.CurrentCity().CurrencySpent[type] += amount;
    return true;
}
