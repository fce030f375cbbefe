/*
 * Keeps each gift as a bit of ftueFlags in the save data: IsFree looks whether it is missing, and
 * Take sets it.
 */
#include "game/state/first_gifts.h"

#include "game/records/global_state.h"
#include "game/state/save_game_service.h"

static bool Has(FTUEFlags flag)
{
    return (SaveGameService::SaveData().ftueFlags & flag) != FTUEFlags{};
}

bool FirstGifts::IsFree(FTUEFlags gift)
{
    // Healing has to wait for the first wound; the other gifts are due at once.
    const bool isDue = gift != FTUEFlags::freeHealing || Has(FTUEFlags::hasBeenWounded);
    return isDue && !BalanceBot::IsBalanceBotRunning && !Has(gift);
}

void FirstGifts::Take(FTUEFlags gift)
{
    FTUEFlags& taken = SaveGameService::SaveData().ftueFlags;
    taken = taken | gift;
}
