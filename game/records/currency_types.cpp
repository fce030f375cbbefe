/*
 * Picks the HUD target for a currency with a plain switch, keeping no state.
 */
#include "game/records/currency_types.h"

FlyoutTargets GetCurrencyFlyoutTarget(CurrencyTypes currencyType)
{
    switch (currencyType)
    {
    case CurrencyTypes::Soft:
        return FlyoutTargets::Soft;
    case CurrencyTypes::Hard:
        return FlyoutTargets::Hard;
    case CurrencyTypes::Capo:
        return FlyoutTargets::Capo;
    case CurrencyTypes::Weapon:
        return FlyoutTargets::Weapon;
    case CurrencyTypes::Perk:
        return FlyoutTargets::Perk;
    case CurrencyTypes::Mansion:
        return FlyoutTargets::Mansion;
    // Invalid and Other end here, as would a currency added to the enum without a case.
    default:
        return FlyoutTargets::Store;
    }
}
