#include "game/state/first_gifts.h"

#include "game/records/global_state.h"
#include "game/state/save_game_service.h"

bool FirstGifts::IsFree(FTUEFlags gift)
{
    return !BalanceBot::IsBalanceBotRunning && (SaveGameService::SaveData().ftueFlags & gift) == FTUEFlags{};
}

void FirstGifts::Take(FTUEFlags gift)
{
    FTUEFlags& taken = SaveGameService::SaveData().ftueFlags;
    taken = taken | gift;
}
