#pragma once

#include "game/store/iap_product.h"

// What is sold for play money besides gold: packs for a while, each once, and favours that he doesn't have now.
namespace StoreOffers
{
bool IsOnOffer(const IAPProduct& product);
std::vector<ProductRef> Packs(); // on offer now. The first has the large place in the store
std::vector<ProductRef> StarterPacks();

// Until a starter pack is no longer on offer, or a favour is over that he has. 0 for all others.
double SecondsLeft(const IAPProduct& product);

void NoteBought(const IAPProduct& product); // with the last starter pack their offer ends
} // namespace StoreOffers
