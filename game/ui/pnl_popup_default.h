#pragma once

#include "game/ui/dunmarrow_ui_panel.h"

class UILocLabelBase;

// Tells the player something and has one button, which may do something: buy, for a start.
class PNL_PopupDefault : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupDefault>& c);

    // A text without an id is left out.
    void Refresh(const LocStruct& header, const LocStruct& body, const LocStruct& button, Callback<void()> onAccepted);

    void UI_AcceptPopup();

private:
    Ref<UILocLabelBase> headerText;
    Ref<UILocLabelBase> bodyText;
    Ref<UILocLabelBase> buttonText;
    Callback<void()> onAccepted;
};
