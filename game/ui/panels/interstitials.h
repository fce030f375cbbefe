#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "game/framework/helpers/active_interface.h"

// Where in the game an ad is shown. Daily limits and watch counts go by it.
ENUM(PlacementId, NONE, STORE_SILVER_BRIEFCASE, EOR_REWARD_MULTIPLIER, IDLE_EARNINGS_MULTIPLIER, STORE_OFFERWALL,
     CITY_COMPLETE, CITY_REWARDED_TRAFFIC, CITY_TRANSITION_SHOOTOUT_WIN, CITY_TRANSITION_INVENTORY,
     CITY_TRANSITION_CITY_MAP, CITY_TRANSITION_PRE_SHOOTOUT, CITY_FREE_CASH, CITY_INCOME_BOOST, MANSION_FREE_ROSES,
     MANSION_FREE_COFFEE, MANSION_FREE_TOOLS, MANSION_OPERATION_SKIP, DEBT_COLLECTOR_INSTANT_FIGHT,
     EQUIPMENT_CASE_PERKS, EQUIPMENT_CASE_WEAPONS, EQUIPMENT_CASE_GEAR, EQUIPMENT_CASE_GIFTS);

// A commercial between two screens:
//     IInterstitials::Show(PlacementId::CITY_TRANSITION_INVENTORY, [this] { Close(); });
// Whoever shows them makes himself the active one, and knows who has to see any. Without him each is over at once.
class IInterstitials : public ActiveInterface<IInterstitials>
{
public:
    static void Show(PlacementId placement, Callback<void()> whenOver)
    {
        Active ? Active->ShowInterstitial(placement, std::move(whenOver)) : whenOver();
    }

protected:
    virtual void ShowInterstitial(PlacementId placement, Callback<void()> whenOver) = 0;
};
