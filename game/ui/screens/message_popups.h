#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/ui_panel_popup.h"

class Image;
class UILocLabelBase;

// Tells the player something and has one button, which may do something: buy, for a start.
class PNL_PopupDefault : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupDefault>& c);

    // A text without an id is left out.
    void Refresh(const LocStruct& header, const LocStruct& body, const LocStruct& button, Callback<void()> onAccepted);
    void ShowGoods(const std::string& icon, const LocStruct& note); // around the body, where there are places for them

    void UI_AcceptPopup();

private:
    Ref<UILocLabelBase> headerText;
    Ref<UILocLabelBase> bodyText;
    Ref<UILocLabelBase> noteText;
    Ref<Image> goodsIcon;
    Ref<UILocLabelBase> buttonText;
    Callback<void()> onAccepted;
};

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
