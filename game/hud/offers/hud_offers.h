#pragma once

#include "game/hud/offers/ui_hud_offer.h"
#include "game/state/ad_service_settings.h"
#include "game/ui/panels/interstitials.h"

// What stands behind the bubbles: one row of a table for each kind.
namespace HudOffers
{
bool IsAvailable(OfferType offer);                                   // to him, today, where he is
const AdServiceSettings::FreeCashSettings& TimesOf(OfferType offer); // when the bubble of free money comes and goes
PlacementId PlacementOf(OfferType offer);                            // of its commercial; NONE: it costs play money
void Open(OfferType offer, Callback<void(bool hasWatched)> whenAnswered = {});
} // namespace HudOffers
