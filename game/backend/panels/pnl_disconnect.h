#pragma once

#include "game/ui/panels/ui_panel.h"

// There is no network, and the game can't go on without one.
class PNL_Disconnect : public UIPanel
{
public:
    static void Describe(Class<PNL_Disconnect>& c);

    void Display(Callback<void()> newOnDismiss); // replaces a callback that still waits
    void OnContinueClick();

private:
    Callback<void()> onDismiss;
};
