#pragma once

#include "game/records/bundle_reveal_data.h"

// What the back end has for a save: the things of one order.
struct HashedSaveSync_1_4_0
{
    static void Describe(Class<HashedSaveSync_1_4_0>& c);

    struct MinutesOfCurrency
    {
        static void Describe(Class<MinutesOfCurrency>& c);

        CurrencyTypes type = CurrencyTypes::Soft;
        double minutes = 0; // of what the player earns now,
        double atLeast = 0; // or this, if it is more
    };
    struct CurrencyBoost
    {
        static void Describe(Class<CurrencyBoost>& c);

        double amount = 0;
        float minsDuration = 0;
    };

    std::vector<std::pair<CurrencyTypes, double>> amountCurrencies;
    std::vector<MinutesOfCurrency> instantCurrencies;
    std::vector<std::pair<EBriefcaseType, int>> briefcases;
    std::vector<std::string> specificCapos;
    std::vector<std::string> weapons;
    std::vector<PerkId> perks;
    std::vector<std::pair<Rarity, double>> capoTokens;
    std::vector<std::pair<std::string, double>> capoCards;
    std::vector<std::pair<Rarity, double>> randomisedCapoCards;
    bool noInterstitials = false;
    bool freeRewardedAds = false;
    std::optional<CurrencyBoost> buildingIncomeMultiplier;
    std::optional<CurrencyBoost> offlineEarningsMultiplier;
};

// Parcels of rewards, for RewardService to grant.
namespace RewardBundles
{
BundleRevealData Make(const HashedSaveSync_1_4_0& purchases);

BundleRevealData Money(CurrencyTypes type, double amount);
BundleRevealData Cases(EBriefcaseType type, int count = 1);
BundleRevealData FixedCase(EBriefcaseType type, BundleRevealData content);

bool HasCardsOf(const BundleRevealData& bundle, const std::string& capoId); // also in a case with fixed content

// For the reports: "Hard=5.000000E+000,briefcase=Gold".
std::string Describe(const BundleRevealData& bundle);

// Adds what is in the other one. Where both have such a boost, the first one's stays.
void Merge(BundleRevealData& bundle, const BundleRevealData& other);

BriefcaseDataRef MakeBriefcase(EBriefcaseType type);
int ToCount(double amount); // without its fraction, and within the range of an int
} // namespace RewardBundles
