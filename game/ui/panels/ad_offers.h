#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "game/framework/helpers/active_interface.h"

#include <glm/vec2.hpp>
#include <optional>

// What the bubbles at the edge of the city and the mansion offer: something for an advertisement, or for play money.
ENUM(OfferType, City_FreeCash, City_IncomeBoost, Mansion_FreeRoses, Mansion_FreeCoffee, Mansion_FreeComponents,
     IAP_StarterPack, IAP_NoAds, IAP_OfflineEarnings, IAP_IncomeBoost);

// When the bubble of an advertisement comes and goes.
struct AdOfferTerms
{
    int levelToStartShowing = 1;    // the number of a city
    int dailyLimit = 1;             // that he may open it
    glm::vec2 showDuration{60, 90}; // seconds, from and to; that of the income boost stays
    glm::vec2 pause{90, 150};       // then, until the next one comes
};

// Whoever has advertisements makes himself the active one. Without him none of their bubbles comes.
class IAdOffers : public ActiveInterface<IAdOffers>
{
public:
    virtual std::optional<AdOfferTerms> TermsOf(OfferType offer) const = 0; // none: it is switched off
};

// The panels that these bubbles open.
class IWatchAdPanel
{
public:
    virtual ~IWatchAdPanel() = default;
    virtual void ShowOffer(OfferType offer, Callback<void(bool hasWatched)> whenAnswered) = 0;
};
