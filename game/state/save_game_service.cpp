#include "game/state/save_game_service.h"

UserCoreData& SaveGameService::SaveData()
{
    static UserCoreData saveData;
    return saveData;
}
