#pragma once

#include "game/ui/panels/ui_panel.h"

class UILocLabelBase;

// A panel with a title and a text that whoever shows it may set:
//     popup.SetTitle("Popup_Title").SetBodyText({"Popup_Body", {"3"}}).ShowPopup();
class UIPanel_Popup : public UIPanel
{
public:
    static void Describe(Class<UIPanel_Popup>& c);

    UIPanel_Popup& SetTitle(LocStruct title);
    UIPanel_Popup& SetBodyText(LocStruct text);
    using UIPanel::ShowPopup;
    void ShowPopup(LocStruct title, LocStruct text, Callback<void(const std::string& closeResult)> onClosed = {},
                   bool clearQueue = false);

protected:
    void Init() override;
    void ApplyPopupSettings(const PopupSettings& request) override;

private:
    Ref<UILocLabelBase> popupTitle;
    Ref<UILocLabelBase> popupBodyText;
    LocID defaultPopupTitleLocId; // of the template: for requests that have none of their own
    LocID defaultPopupBodyTextLocId;
};
