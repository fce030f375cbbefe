#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

// The news of a version. Each player reads them once.
class PNL_WhatsNew : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_WhatsNew>& c);

    void UI_DismissPanel();
};
