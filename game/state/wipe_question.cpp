/*
 * Puts a yes-or-no question on the screen; only a yes starts clearing all data, and nothing here
 * waits for its end.
 */
#include "game/state/wipe_question.h"

#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

void AskToWipeGame()
{
    auto wipe = [](bool confirmed)
    {
        if (confirmed)
            SaveGameService::Debug_ClearAllDataAsync().Forget();
    };
    Service::Get<DunmarrowUIPanelService>().ShowConfirmation("Popup_YesNo_Title", "Debug_DeleteGame", wipe);
}
