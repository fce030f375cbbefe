#pragma once

#include "engine/core/ordered_map.h"
#include "game/records/boost.h"
#include "game/records/capo.h"
#include "game/records/card_rewards.h"
#include "game/records/item_kinds.h"

#include <memory>
#include <optional>
#include <tuple>

template <class T>
class Class;
struct BundleRevealData;

// A case that the player owns or is about to get.
struct BriefcaseData
{
    EBriefcaseType Type = EBriefcaseType::Common;
    std::optional<std::int64_t> UnlockTime;
    int Seed = -1;
    std::shared_ptr<BundleRevealData> OverrideContent; // opens into this instead of a draw

    static void Describe(Class<BriefcaseData>& c);
};

using BriefcaseDataRef = std::shared_ptr<BriefcaseData>;

// A parcel of rewards: what screens promise, and RewardService::Pay pays. A case with fixed content keeps one in the
// save.
struct BundleRevealData
{
    // The catalogue has the definitions; a bundle only names them.
    struct NamedWeapon
    {
        std::string Name;

        static void Describe(Class<NamedWeapon>& c);
    };
    struct NamedPerk
    {
        PerkId id = PerkId::None;

        static void Describe(Class<NamedPerk>& c);
    };

    std::vector<CurrencyQuantity> amountCurrencies;
    std::vector<BriefcaseDataRef> newBriefcases;
    OrderedMap<Rarity, int> capoTokens;
    std::vector<RarityReward> randomCapoCard;
    std::vector<CapoCardReward> capoCards;
    std::vector<PerkCardReward> perkCards;
    std::vector<WeaponCardReward> weaponCards;
    std::vector<GearCardReward> gearCards;
    std::vector<GiftCardReward> giftCards;
    std::vector<std::shared_ptr<Capo>> newSpecificCapos; // granted as the cards that craft them,
    std::vector<NamedWeapon> newWeapons;                 // and so are these
    std::vector<NamedPerk> newPerks;
    bool noInterstitials = false;
    bool freeRewardedAds = false;
    Boost buildingIncomeMultiplier;
    Boost offlineEarningsCapMultiplier;

    bool ShouldShowReveal() const; // currencies alone need none
    bool ShowCapoReveal() const;   // there is a capo in it, or a case that may hold one
    int TotalItems() const;        // each token counts, and each entry of the other kinds

    static void Describe(Class<BundleRevealData>& c);
};

// All lists of a reward, in the order in which they are paid. Whoever adds one names it here, and says what counting,
// merging, reporting and paying make of it: until then they don't compile.
template <class Bundle>
auto ListsOf(Bundle& bundle)
{
    auto& [money, cases, tokens, anyCapoCards, capoCards, perkCards, weaponCards, gearCards, giftCards, capos, weapons,
           perks, noInterstitials, freeRewardedAds, incomeBoost, offlineBoost] = bundle;
    return std::tie(money, weapons, capos, perks, capoCards, anyCapoCards, weaponCards, perkCards, gearCards, giftCards,
                    tokens, cases);
}

// Several lambdas as one function: the kind of the entry decides which of them is called.
template <class... Function>
struct Overloaded : Function...
{
    using Function::operator()...;
};
