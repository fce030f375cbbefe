#pragma once

#include "engine/core/callback.h"
#include "game/framework/helpers/active_interface.h"
#include "game/records/placement_id.h"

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
