#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/store/reward_bundle.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>
#include <span>

ENUM(RewardType, None, Currency, Briefcase, CapoCard, Capo, Weapon, Perk, GearCard, GiftCard);

// What a calendar gives on one day, as designers write it. The till pays what Contents returns.
struct LoginReward
{
    static void Describe(Class<LoginReward>& c);

    BundleRevealData Contents() const; // somebody new is drawn with each call
    double Payout() const;             // of money

    // On its tile
    std::string IconAddress() const;
    LocSubstring AmountText() const; // "40", "8H", "×1"

    RewardType rewardType = RewardType::None;

    CurrencyTypes currencyType = CurrencyTypes::Hard;
    PayoutType currencyPayoutType = PayoutType::Amount; // of gold it is always the amount
    double currencyToAward = 0;
    double minutesOfCurrency = 0;  // of what he earns now,
    double currencyFallback = 500; // or this where he earns nothing

    RewardBundle::BriefcaseReward briefcases; // he gets one, whatever its tile says
    RarityReward capoCards;                   // tokens
    std::string specificCapoCharacterId;      // as many cards as make him. Empty: somebody new
    RarityReward random;                      // of this rarity
    WeaponCardReward weapons;
    PerkCardReward perks;
    GearCardReward gearCards;
    GiftCardReward giftCards;

private:
    bool IsPaidByTime() const
    {
        return currencyType != CurrencyTypes::Hard && currencyPayoutType == PayoutType::EarningsPerMinute;
    }
    CapoCardReward CardsOfPerson() const;
};

// What a calendar gives.
class LoginRewardsSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<LoginRewardsSettings>& c);

    // One of these is the reward of a day, from 0.
    virtual std::span<const LoginReward> GetRewardPoolAtDayIndex(int dayIndex) const = 0;
};

ENUM(LoginRewardTier, Tier0, Tier1, Tier2, Tier3);

// One of a pool each day: the tier of the day tells which.
class MonthlyLoginRewardsSettings : public LoginRewardsSettings
{
public:
    static void Describe(Class<MonthlyLoginRewardsSettings>& c);

    static constexpr int daysPerWeek = 7, weeks = 4;
    std::span<const LoginReward> GetRewardPoolAtDayIndex(int dayIndex) const override;

private:
    std::vector<LoginReward> tier0Rewards;
    std::vector<LoginReward> tier1Rewards;
    std::vector<LoginReward> tier2Rewards;
    std::vector<LoginReward> tier3Rewards;
    std::array<std::array<LoginRewardTier, weeks>, daysPerWeek> loginRewards{}; // a row a day of the week
};

// The same for everybody, each once. There are seven envelopes: what is listed behind them is for nobody.
class StaticLoginRewardsSettings : public LoginRewardsSettings
{
public:
    static void Describe(Class<StaticLoginRewardsSettings>& c);

    static constexpr int envelopes = 7;
    std::span<const LoginReward> GetRewardPoolAtDayIndex(int dayIndex) const override;
    int DayCount() const { return std::min(int(loginRewards.size()), envelopes); }

private:
    std::vector<LoginReward> loginRewards;
};
