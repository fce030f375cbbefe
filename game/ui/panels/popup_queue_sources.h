#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enum_names.h"
#include "game/records/boost.h"

// What an offer may hold besides things: better terms, for good.
ENUM(MiscRewards, None, NoInterstitials, BuildingIncomeMultiplier, OfflineEarningsCapMultiplier, FreeRewardedAds);

// What the popup queue asks of the panels that it opens, and of the services that know whether there is a reason to.

class ILoginRewards // both panels of login rewards
{
public:
    virtual ~ILoginRewards() = default;
    virtual bool HasRewardsLeftToAttain() const = 0;
    virtual bool IsRewardNowClaimable() const = 0;
};

class IPopupOffer // the three panels of offers
{
public:
    virtual ~IPopupOffer() = default;
    virtual void ShowStarterPacks() = 0;
    virtual void ShowCityPacks() = 0;
    virtual void ShowMiscPack(MiscRewards kind) = 0;
};

class IStarterPacks // the store
{
public:
    virtual ~IStarterPacks() = default;
    virtual bool StarterPackAvailable() const = 0;
};

class IBoosts
{
public:
    virtual ~IBoosts() = default;
    virtual bool IsBoostActive(BoostType type) = 0;
};

class IOfflineEarnings // the clock
{
public:
    virtual ~IOfflineEarnings() = default;
    virtual bool QueryOfflineEarningsTime(TimeSpan& offlineTime) = 0; // false: there is nothing to tell
};
