#pragma once

#include "engine/core/enum_names.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/card_details.h"
#include "game/ui/panels/popup_queue_sources.h"

#include <optional>
#include <vector>

ENUM(PayoutType, Amount, EarningsPerMinute);

// What a product or an offer brings, as designers write it. Screens promise what Contents returns, and the till pays
// it.
struct RewardBundle
{
    static void Describe(Class<RewardBundle>& c);

    // Cash, or what a room of the mansion makes
    struct Earnings
    {
        static void Describe(Class<Earnings>& c);
        double Payout(CurrencyTypes type) const;

        PayoutType payoutType = PayoutType::Amount;
        double amount = 0;
        double minutes = 0;    // of what he earns now,
        double minimum = 0;    // at least this,
        double fallback = 500; // or this where he earns nothing
    };
    struct BriefcaseReward
    {
        static void Describe(Class<BriefcaseReward>& c);

        EBriefcaseType type = EBriefcaseType::Gold;
        int quantity = 1;
    };

    BundleRevealData Contents() const;
    double Payout(CurrencyTypes type) const; // of Contents
    double Hours(CurrencyTypes type) const;  // that Payout is worth; 0 for a fixed amount

    // The first time he also gets this. It is due until the save notes that he has had it.
    bool HasFirstTimeBonus() const
    {
        return FirstTimeBonus(CurrencyTypes::Hard) + FirstTimeBonus(CurrencyTypes::Mansion) > 0;
    }
    double FirstTimeBonus(CurrencyTypes type) const;
    bool IsFirstTimeBonusDue(CurrencyTypes type) const;
    void AddFirstTimeBonus(BundleRevealData& contents) const; // what is due of it
    void NoteFirstTimeBonus() const;                          // he has it, and it is due no more

    // What the till would pay now, with this bonus. None when that is more than one thing, or none at all.
    std::optional<RewardObject> Promise() const;

    double Quantity() const;  // its one headline amount
    bool IsAvailable() const; // may be offered now
    bool HasItsRooms() const; // he has opened the rooms that make what is in it

    std::string name; // in saves and reports

    Earnings cash;
    double goldToAward = 0;
    double FirstTimeBonusGold = 0;
    double silverToAward = 0;
    double FirstTimeBonusSilver = 0;
    Earnings capoCurrency;
    Earnings perkCurrency;
    Earnings weaponCurrency;

    std::vector<BriefcaseReward> briefcases;
    std::vector<RarityReward> CapoTokens;
    std::vector<CapoCardReward> CapoCards;
    std::vector<WeaponCardReward> WeaponCards;
    std::vector<PerkCardReward> PerkCards;

    // When it may be offered
    bool hasLimitedTime = false;   // until the offer of starter packs ends,
    float limitedTime_Minutes = 0; // which takes as long as the longest of them says
    bool hasLimitedProgress = false;
    int limitedProgress_CityIndex_Min = 0;
    int limitedProgress_CityIndex_Max = 0;

    MiscRewards miscRewards = MiscRewards::None;
    double BuildingIncomeMultiplier = 1;
    float BuildingIncomeMultiplierDuration = 4320; // minutes
    double OfflineEarningsCapAddedHours = 1;
    float OfflineEarningsCapMultiplierDuration = 10080;
};

// Whose place a product takes on the shelf: for good, or while a remote value is 1.
//     "replaces": { "product": "piano", "abTestingTarget": "iap_price_gold_ultra" }
struct ReplacedProduct
{
    static void Describe(Class<ReplacedProduct>& c);

    bool IsNow(std::string_view id) const;

    std::string product; // empty: it has a place of its own
    std::string abTestingTarget;
};
