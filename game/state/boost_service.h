#pragma once

#include "engine/scene/component.h"
#include "game/backend/remote_settings_asset.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/boost.h"

#include <climits>

// A boost that is offered at one strength.
class BoostSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<BoostSettings>& c);

    BoostType type = BoostType::HealthRegen;
    int minutesPerBoost = 3;
    int maxMinutes = 9; // that can be left
    double amount = 1;
    bool isEnabled = true;
    int levelToStartShowing = 2;
    float cooldownMinutes = 2;
};

// One that grows stronger the more time it has left.
class MultiTierBoostSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<MultiTierBoostSettings>& c);

    struct BoostTierSettings
    {
        static void Describe(Class<BoostTierSettings>& c);

        int minutesPerBoost = 60; // that are added while it is this strong
        int maxMinutes = 480;     // of this tier alone
        float boostMultiplier = 2;
    };

    int MaxMinutes() const; // of all tiers
    float MinAmount() const { return boostTiers.front().boostMultiplier; }
    // The tier that a boost is in with so many minutes left; null when it is full.
    const BoostTierSettings* GetBoostTierSettingsFromActiveMinutes(int minutes) const;

    BoostType type = BoostType::CityIncome;
    bool isEnabled = true;
    int levelToStartShowing = 4; // the number of a city
    float cooldownMinutes = 2;
    int goldCostToMaxOutTimer = 80; // when it is empty
    std::vector<BoostTierSettings> boostTiers{{}};
};

// Keeps the boosts of the economy, which lie in the save: each multiplies something for a while.
class BoostService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<BoostService>& c);

    using BoostRef = std::shared_ptr<Boost>;
    struct BoostActivatedEvent
    {
        BoostRef Boost;
    };
    struct BoostDeactivatedEvent
    {
        BoostRef Boost;
    };

    bool IsBoostActive(BoostType type);
    bool IsBoostActive(BoostType type, BoostRef& boost);

    // Adds time, up to so many minutes from now on. The last amount counts.
    static constexpr int noLimit = INT_MAX;
    BoostRef AddBoost(BoostType type, double amount, int minutes, int maxMinutes, bool fireBoostActivatedEvent = true);
    BoostRef AddBoost(const BoostSettings& offer);
    BoostRef AddBoost(const MultiTierBoostSettings& offer, std::optional<int> minutesToApply = {});

    // Gold fills one up to its last minute.
    bool IsFull(const MultiTierBoostSettings& offer); // gold would buy nothing
    int GetGoldCostToMaxTimer(const MultiTierBoostSettings& offer);
    bool BuyMaxTimer(const MultiTierBoostSettings& offer); // false when he can't pay, or needn't

    Boost::TimeRange GetBoostUserData(BoostType type);
    TimeSpan TimeLeft(BoostType type); // nothing once it has run out

    // What boosts multiply all income by, on average between two moments. One that has run out counts for as long as
    // it ran.
    double IncomeMultiplier(DateTime from, DateTime to);
    // What an income was on average between two moments. Without boosts it is so much, or so much while a politician's
    // favour runs. Tills and ledger both pay by this.
    double AverageIncome(double plain, double favoured, DateTime from, DateTime to);

    void InitEssentials() override {}
    void InitFinal() override;

protected:
    void OnUpdate() override;

private:
    BoostRef GetOrAddBoost(BoostType type);
    void OnUserLoggedIn();
    std::int64_t Now() const;

    std::vector<BoostType> activeBoosts; // that have been announced
};
