#pragma once

#include "game/ui/panels/ad_offers.h"

// What stands behind the bubbles: one row of a table for each kind.
namespace HudOffers
{
bool IsAvailable(OfferType offer); // to him, today, where he is
void Open(OfferType offer, Callback<void(bool hasWatched)> whenAnswered);
} // namespace HudOffers
