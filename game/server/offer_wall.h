#pragma once

#include "engine/loop/task.h"

#include <string>

// Stands for an outside service that pays players for their attention. Its one offer is a commercial, and brings five
// coins. The service keeps count of them: whoever asks knows how many he has had.
namespace OfferWall
{
inline constexpr int coinsPerOffer = 5;

// How many coins the account has earned there so far: as many as the game says that he has watched for, or more when it
// doesn't know of all. So nothing is lost, or counted twice, when a question has to be asked again. Throws a
// BackEndError when no answer comes.
Task<int> CountCoins(std::string ticket, int watchedFor);
} // namespace OfferWall
