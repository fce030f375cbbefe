#include "game/ui/pnl_confirmation.h"

#include "engine/core/value_types.h"

DESCRIBE(PNL_Confirmation)
{
    c.Extends<UIPanel_Popup>();
    c.Operation("UI_Confirm", &PNL_Confirmation::UI_Confirm);
    c.Operation("UI_Decline", &PNL_Confirmation::UI_Decline);
}

// Closed first, so that the answer may lead to the next question.
void PNL_Confirmation::Answer(bool confirmed)
{
    Callback<void(bool)> answered = callback;
    UI_ClosePopup_Custom(confirmed ? PopupResult_Confirm : PopupResult_Cancel);
    answered(confirmed);
}
