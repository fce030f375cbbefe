#include "game/records/bundle_reveal_data.h"

#include "engine/core/value_types.h"

DESCRIBE(BundleRevealData)
{
    FIELDS(amountCurrencies, newBriefcases, capoTokens, randomCapoCard, capoCards, perkCards, weaponCards, gearCards,
           giftCards, newSpecificCapos, newWeapons, newPerks, noInterstitials, freeRewardedAds,
           buildingIncomeMultiplier, offlineEarningsCapMultiplier);
    c.Computed("ShouldShowReveal", &BundleRevealData::ShouldShowReveal);
    c.Computed("TotalItems", &BundleRevealData::TotalItems);
    c.Computed("ShowCapoReveal", &BundleRevealData::ShowCapoReveal);
}

DESCRIBE(BundleRevealData::NamedWeapon)
{
    FIELDS(Name);
}

DESCRIBE(BundleRevealData::NamedPerk)
{
    c.Field("PerkId", &NamedPerk::id);
}

bool BundleRevealData::ShouldShowReveal() const
{
    return TotalItems() > int(amountCurrencies.size()) || !capoTokens.empty();
}

bool BundleRevealData::ShowCapoReveal() const
{
    return !newSpecificCapos.empty() || !capoCards.empty() || !randomCapoCard.empty() || !newBriefcases.empty();
}

int BundleRevealData::TotalItems() const
{
    size_t total = amountCurrencies.size() + newBriefcases.size() + newSpecificCapos.size() + newWeapons.size() +
                   newPerks.size() + capoCards.size() + randomCapoCard.size() + weaponCards.size() + perkCards.size() +
                   gearCards.size() + giftCards.size();
    for (const auto& [rarity, count] : capoTokens)
        total += count;
    return int(total);
}

DESCRIBE(BriefcaseData)
{
    c.Field("T", &BriefcaseData::Type);
    c.Field("U", &BriefcaseData::UnlockTime);
    c.Field("S", &BriefcaseData::Seed);
    c.Field("OC", &BriefcaseData::OverrideContent);
}
