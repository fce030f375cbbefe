/*
 * Keeps the coins as a statistic of the back end's account: two operations, introduced at program
 * start, raise or read it, and the coroutines below call them by the same names with the player's
 * ticket.
 */
#include "engine/outside/offer_wall.h"

#include "engine/outside/back_end_operations.h"

static constexpr const char* coins = "OfferWallCoins";

// A missing statistic starts at 0, so the first call answers 5 and the second 10.
static const BackEndOperation completeOffer("CompleteOffer", [](Account& account, const Json&)
                                            { return Json(account.statistics[coins] += 5); });
static const BackEndOperation countCoins("CountCoins",
                                         [](Account& account, const Json&) { return Json(account.statistics[coins]); });

Task<int> OfferWall::CompleteOffer(std::string ticket)
{
    Json total = co_await BackEnd::Call("CompleteOffer", Json::NewObject(), std::move(ticket));
    co_return int(total.AsInt());
}

Task<int> OfferWall::CountCoins(std::string ticket)
{
    Json total = co_await BackEnd::Call("CountCoins", Json::NewObject(), std::move(ticket));
    co_return int(total.AsInt());
}
