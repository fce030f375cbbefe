/*
 * Fills a popup's settings step by step and writes a request's texts into the two labels. The
 * setters store into CurrentPopupSettings and return the panel, so that calls can be chained up to
 * the one that shows it.
 */
#include "game/ui/ui_panel_popup.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/ui/loc_label_text.h"

DESCRIBE(UIPanel_Popup)
{
    c.Extends<UIPanel>();
    c.Field("popupTitle", &UIPanel_Popup::popupTitle);
    c.Field("popupBodyText", &UIPanel_Popup::popupBodyText);
}

UIPanel_Popup& UIPanel_Popup::SetTitle(LocStruct title)
{
    CurrentPopupSettings.TitleLocStruct = std::move(title);
    return *this;
}

UIPanel_Popup& UIPanel_Popup::SetBodyText(LocStruct text)
{
    CurrentPopupSettings.BodyTextLocStruct = std::move(text);
    return *this;
}

void UIPanel_Popup::ShowPopup(LocStruct title, LocStruct text, Callback<void(const std::string&)> onClosed,
                              bool clearQueue)
{
    SetTitle(std::move(title)).SetBodyText(std::move(text)).ShowPopup(std::move(onClosed), clearQueue);
}

void UIPanel_Popup::ApplyPopupSettings(const PopupSettings& request)
{
    // A request without a title or body text leaves that label as it was, even with the words of
    // an earlier popup.
    if (request.TitleLocStruct)
        popupTitle->SetText(ResolveLabelText(*request.TitleLocStruct, "x", true).text);
    if (request.BodyTextLocStruct)
        popupBodyText->SetText(ResolveLabelText(*request.BodyTextLocStruct, "x", true).text);
}
