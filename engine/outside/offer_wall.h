#pragma once

#include "engine/loop/task.h"

#include <string>

// Stands for an outside service that pays players for their attention. Its one offer is a commercial, and brings five
// coins. The service keeps count of them: whoever asks knows how many he has had.
namespace OfferWall
{
// Both answer how many coins the account has earned there so far, or throw a BackEndError when no answer comes.
Task<int> CompleteOffer(std::string ticket); // the commercial was watched
Task<int> CountCoins(std::string ticket);
} // namespace OfferWall
