#include "game/records/bundle_reveal_data.h"

#include "engine/core/value_types.h"

DESCRIBE(BundleRevealData)
{
    c.Field("amountCurrencies", &BundleRevealData::amountCurrencies);
    c.Field("newBriefcases", &BundleRevealData::newBriefcases);
    c.Field("capoTokens", &BundleRevealData::capoTokens);
    c.Field("randomCapoCard", &BundleRevealData::randomCapoCard);
    c.Field("capoCards", &BundleRevealData::capoCards);
    c.Field("perkCards", &BundleRevealData::perkCards);
    c.Field("weaponCards", &BundleRevealData::weaponCards);
    c.Field("gearCards", &BundleRevealData::gearCards);
    c.Field("giftCards", &BundleRevealData::giftCards);
    c.Field("newSpecificCapos", &BundleRevealData::newSpecificCapos);
    c.Field("newWeapons", &BundleRevealData::newWeapons);
    c.Field("newPerks", &BundleRevealData::newPerks);
    c.Field("noInterstitials", &BundleRevealData::noInterstitials);
    c.Field("freeRewardedAds", &BundleRevealData::freeRewardedAds);
    c.Field("buildingIncomeMultiplier", &BundleRevealData::buildingIncomeMultiplier);
    c.Field("offlineEarningsCapMultiplier", &BundleRevealData::offlineEarningsCapMultiplier);
    c.Computed("ShouldShowReveal", &BundleRevealData::ShouldShowReveal);
    c.Computed("TotalItems", &BundleRevealData::TotalItems);
    c.Computed("ShowCapoReveal", &BundleRevealData::ShowCapoReveal);
}

DESCRIBE(BundleRevealData::NamedWeapon)
{
    c.Field("Name", &NamedWeapon::Name);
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
