/*
 * Holds the fixed table of what sets one currency apart from another, and finds rows in it by
 * type. Code that needs a name, a picture, a sound or a place on the HUD goes through Of, which
 * always returns a row.
 */
#include "game/state/currency_kind.h"

#include "game/framework/helpers/collections.h"
#include "game/records/audio_cues.h"

std::span<const CurrencyKind> CurrencyKind::All()
{
    using enum CurrencyTypes;
    using To = FlyoutTargets;
    // Static, because the returned span points into it. The values follow the order of the
    // struct's fields, and the order of rows is the one that lists show.
    static constexpr CurrencyKind kinds[] = {
        {Soft, "Currency_Soft", "Currency_Soft_Use", "S_Icn_Currency_Soft", Rarity::Common, To::Soft,
         FireCue<Au_RemoveSoftCurrency>, FireCue<Au_AddSoftCurrencyTick>, "CURRENCY_SoftCurrencyHitsHud"},
        {Hard, "Currency_Hard", "Currency_Hard_Use", "S_Icn_Currency_Hard", Rarity::Legendary, To::Hard,
         FireCue<Au_RemoveHardCurrency>, FireCue<Au_AddHardCurrency>, "CURRENCY_HardCurrencyHitsHud"},
        {Capo, "Currency_Capo", "Currency_Capo_Use", "S_Icn_Currency_Capo", Rarity::Epic, To::Capo,
         FireCue<Au_RemoveUpgradeCurrency>, FireCue<Au_AddCapoCurrency>, "CURRENCY_CapoHitsHud"},
        {Perk, "Currency_Perks", "Currency_Perks_Use", "S_Icn_Currency_Perk", Rarity::Rare, To::Perk, Silence, Silence,
         "CURRENCY_PerkHitsHud"},
        {Weapon, "Currency_Weapons", "Currency_Weapons_Use", "S_Icn_Currency_Weapon", Rarity::Rare, To::Weapon, Silence,
         FireCue<Au_AddWeaponHittingHud>, "CURRENCY_WeaponHitsHud"},
        {Mansion, "Currency_Mansion", "Currency_Mansion_Use", "S_Icn_Currency_Mansion", Rarity::Common, To::Mansion,
         Silence, Silence, "CURRENCY_MansionHitsHud"},
    };
    return kinds;
}

const CurrencyKind& CurrencyKind::Of(CurrencyTypes type)
{
    // Kept out of All, so that going through the currencies of a player does not meet it. Its
    // sounds are left at their silent defaults.
    static constexpr CurrencyKind valuables = {CurrencyTypes::Other,   "Currency_Other", "Currency_Other_Use",
                                               "S_Icn_Currency_Other", Rarity::Common,   FlyoutTargets::Store};
    static constexpr CurrencyKind nothing = {CurrencyTypes::Invalid, "", "", "", Rarity::Common, FlyoutTargets::Store};
    const auto all = All();
    if (const CurrencyKind* kind = UvUtils::Find(all, [type](const CurrencyKind& kind) { return kind.type == type; }))
        return *kind;
    // A type without a row gets the empty one too, so callers need no check for null.
    return type == CurrencyTypes::Other ? valuables : nothing;
}

FlyoutTargets GetCurrencyFlyoutTarget(CurrencyTypes currencyType)
{
    // Other and Invalid have no place of their own on the HUD and lead to the store.
    return CurrencyKind::Of(currencyType).lands;
}
