#pragma once

#include "game/records/currency_types.h"
#include "game/records/current_bundle_version.h"

#include <string>

namespace UserDataKeys
{
// The remote copy of the save: each version of the app has one of its own.
inline const std::string CoreDataVersioned = "CoreData_" + std::string(CurrentBundleVersion::Version);
} // namespace UserDataKeys

namespace VirtualCurrencyKeys
{
// The back end's code of a currency; empty where it keeps none.
constexpr std::string_view Lookup(CurrencyTypes currency)
{
    switch (currency)
    {
    case CurrencyTypes::Hard:
        return "GD";
    case CurrencyTypes::Capo:
        return "CU";
    case CurrencyTypes::Weapon:
        return "WU";
    case CurrencyTypes::Perk:
        return "PU";
    default:
        return "";
    }
}
} // namespace VirtualCurrencyKeys
