/*
 * Keeps an account's coins in its statistic "OfferWallCoins". CountCoins sends the game's figure
 * to the back end, where AnswerHowMany raises the stored one to it and returns the result.
 */
#include "game/server/offer_wall.h"

#include "game/server/back_end_operations.h"

static Json AnswerHowMany(Account& account, const Json& request)
{
    int& coins = account.statistics["OfferWallCoins"];
    // The count can't fall: with 10 stored, 5 leaves 10 and 15 makes 15, however often it is sent.
    coins = std::max(coins, int(request["watchedFor"].AsInt()));
    return coins;
}
static const BackEndOperation countCoins("CountCoins", &AnswerHowMany);

Task<int> OfferWall::CountCoins(std::string ticket, int watchedFor)
{
    Json request = Json::NewObject();
    request.Set("watchedFor", watchedFor);
    Json total = co_await BackEnd::Call("CountCoins", std::move(request), std::move(ticket));
    co_return int(total.AsInt());
}
