#pragma once

#include "game/ui/ui_panel_popup.h"

// Asks a question that is answered by yes or no.
class PNL_Confirmation : public UIPanel_Popup
{
public:
    static void Describe(Class<PNL_Confirmation>& c);

    Callback<void(bool confirmed)> callback;

    void UI_Confirm() { Answer(true); }
    void UI_Decline() { Answer(false); }

private:
    void Answer(bool confirmed);
};
