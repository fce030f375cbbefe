/*
 * Describes a parcel of rewards for storage, and derives from its lists how much is in it and
 * whether a reveal is due. The counts rest on ListsOf, so the two flags and two boosts never add
 * to them.
 */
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
    // The total includes the currency entries, so only other kinds can exceed their number: two
    // currencies and one perk card make 3 > 2.
    return TotalItems() > int(amountCurrencies.size()) || !capoTokens.empty();
}

bool BundleRevealData::ShowCapoReveal() const
{
    return !newSpecificCapos.empty() || !capoCards.empty() || !randomCapoCard.empty() || !newBriefcases.empty();
}

static size_t CountOf(const auto& list)
{
    return list.size();
}

// Overload resolution prefers this to the generic count: two rarities with 3 and 2 tokens give 5,
// not 2.
static size_t CountOf(const OrderedMap<Rarity, int>& tokens)
{
    size_t total = 0;
    for (const auto& [rarity, count] : tokens)
        total += size_t(count);
    return total;
}

int BundleRevealData::TotalItems() const
{
    return std::apply([](const auto&... list) { return int((CountOf(list) + ...)); }, ListsOf(*this));
}

DESCRIBE(BriefcaseData)
{
    c.Field("T", &BriefcaseData::Type);
    c.Field("U", &BriefcaseData::UnlockTime);
    c.Field("S", &BriefcaseData::Seed);
    c.Field("OC", &BriefcaseData::OverrideContent);
}
