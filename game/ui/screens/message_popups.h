#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/ui_panel_popup.h"

class Image;
class Label;
class UILocLabelBase;

// What somebody is about to buy.
struct GoodsInQuestion
{
    std::string icon;
    std::string amount;  // "+36.0K"
    int cards = 0;       // that he will have,
    int cardsNeeded = 0; // and that the next step takes; 0: it has none
    LocStruct note;
};

// Tells the player something and has one button, which may do something: buy, for a start.
class PNL_PopupDefault : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupDefault>& c);

    // A text without an id is left out.
    void Refresh(const LocStruct& header, const LocStruct& body, const LocStruct& button, Callback<void()> onAccepted);
    void ShowGoods(const GoodsInQuestion& goods); // around the body, where there are places for them

    void UI_AcceptPopup();

private:
    Ref<UILocLabelBase> headerText;
    Ref<UILocLabelBase> bodyText;
    Ref<UILocLabelBase> noteText;
    Ref<Image> goodsIcon;
    Ref<Label> goodsAmount;
    Ref<Image> goodsProgress;
    Ref<Label> goodsProgressText;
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
