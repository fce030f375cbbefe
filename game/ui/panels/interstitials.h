#pragma once

#include "engine/core/callback.h"
#include "game/records/game_constants.h"

// A commercial between two screens:
//     IInterstitials::Show(PlacementId::CITY_TRANSITION_INVENTORY, [this] { Close(); });
// Whoever shows them makes himself the active one, and knows who has to see any. Without him each is over at once.
class IInterstitials
{
public:
    virtual ~IInterstitials() = default;

    static void Show(PlacementId placement, Callback<void()> whenOver)
    {
        Active ? Active->ShowInterstitial(placement, std::move(whenOver)) : whenOver();
    }

    static inline IInterstitials* Active = nullptr;

protected:
    virtual void ShowInterstitial(PlacementId placement, Callback<void()> whenOver) = 0;
};
