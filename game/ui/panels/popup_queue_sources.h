#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/helpers/active_interface.h"

#include <string_view>

// What an offer may hold besides things: better terms, for good.
ENUM(MiscRewards, None, NoInterstitials, BuildingIncomeMultiplier, OfflineEarningsCapMultiplier, FreeRewardedAds);

// What the popup queue asks of the panels that it opens, and of the store.

class IPopupOffer // the three panels of offers
{
public:
    virtual ~IPopupOffer() = default;
    virtual void ShowStarterPacks() = 0;
    virtual void ShowCityPacks() = 0;
    virtual void ShowMiscPack(MiscRewards kind) = 0;
};

class IStarterPacks : public ActiveInterface<IStarterPacks> // the store
{
public:
    virtual bool IsOpen() const = 0; // and sells for play money
    virtual bool StarterPackAvailable() const = 0;
    // Whether his purse is enough for one that is on offer, and whose id begins like this: "starter_"
    virtual bool CanPayFor(std::string_view products) const = 0;
};
