/*
 * Gives a panel a title and a body text per request. The setters write into the request being
 * prepared, and ApplyPopupSettings puts it on the labels when its turn comes.
 */
#include "game/ui/panels/ui_panel_popup.h"

#include "engine/core/value_types.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(UIPanel_Popup)
{
    c.Extends<UIPanel>();
    FIELDS(popupTitle, popupBodyText);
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

void UIPanel_Popup::Init()
{
    UIPanel::Init();
    // Read before any request overwrites the labels, or the template's own texts would be lost.
    if (popupTitle)
        defaultPopupTitleLocId = popupTitle->AssignedLocID();
    if (popupBodyText)
        defaultPopupBodyTextLocId = popupBodyText->AssignedLocID();
}

void UIPanel_Popup::ApplyPopupSettings(const PopupSettings& request)
{
    auto say = [this](const Ref<UILocLabelBase>& label, const char* field, const auto& wanted, LocID otherwise)
    {
        // A text with an empty id counts as not given.
        bool isWanted = wanted && wanted->locId != LocID();
        // Sets the label in either case: after a request with a title, one without gets the
        // template's title back instead of the previous one.
        if (label)
            label->Set(isWanted ? *wanted : LocStruct(otherwise));
        else if (isWanted)
            throw InvalidOperationError(
                Format("Field '{0}' has not been assigned on popup '{1}'", field, GetObject().name));
    };
    say(popupTitle, "popupTitle", request.TitleLocStruct, defaultPopupTitleLocId);
    say(popupBodyText, "popupBodyText", request.BodyTextLocStruct, defaultPopupBodyTextLocId);
}
