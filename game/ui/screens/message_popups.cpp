/*
 * Fills and closes two popups, one with a message and a single button and one with a yes-or-no
 * question. Refresh gives the first its texts and callback and clears its goods, so ShowGoods has
 * to come after it. In both, a button closes the popup before the callback runs.
 */
#include "game/ui/screens/message_popups.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_PopupDefault)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(headerText, bodyText, noteText, goodsIcon, goodsAmount, goodsProgress, goodsProgressText, buttonText);
    c.Operation("UI_AcceptPopup", &PNL_PopupDefault::UI_AcceptPopup);
}

static void ShowOrHide(const Ref<UILocLabelBase>& label, const LocStruct& text)
{
    // A popup may lack a label; its text is then dropped.
    if (!label)
        return;
    label->GetObject().SetActive(text.locId != LocID());
    label->Set(text);
}

void PNL_PopupDefault::Refresh(const LocStruct& header, const LocStruct& body, const LocStruct& button,
                               Callback<void()> newOnAccepted)
{
    onAccepted = std::move(newOnAccepted);
    ShowOrHide(headerText, header);
    ShowOrHide(bodyText, body);
    ShowOrHide(buttonText, button);
    ShowGoods({});
}

void PNL_PopupDefault::ShowGoods(const GoodsInQuestion& goods)
{
    ShowOrHide(noteText, goods.note);
    // The icon stands for the whole group: where it is set, the amount and both progress parts
    // must be set too, since they are not checked.
    if (!goodsIcon)
        return;
    goodsIcon->GetObject().SetActive(!goods.icon.empty());
    goodsIcon->SetPicture(goods.icon);
    goodsAmount->GetObject().SetActive(!goods.amount.empty());
    goodsAmount->SetText(goods.amount);
    goodsProgress->GetObject().Parent()->SetActive(goods.cardsNeeded > 0);
    // 12 of 50 cards fill the bar to 0.24. With 0 needed the divisor becomes 1, so nothing is
    // divided by zero.
    goodsProgress->SetFill(float(goods.cards) / float(std::max(goods.cardsNeeded, 1)));
    goodsProgressText->SetText(Format("{0} / {1}", goods.cards, goods.cardsNeeded));
}

// Closed first, so that what is accepted may open the next popup. A second tap accepts nothing more.
void PNL_PopupDefault::UI_AcceptPopup()
{
    Callback<void()> accepted = std::exchange(onAccepted, {});
    UI_ClosePopup_Confirm();
    accepted();
}

DESCRIBE(PNL_Confirmation)
{
    c.Extends<UIPanel_Popup>();
    c.Operation("UI_Confirm", &PNL_Confirmation::UI_Confirm);
    c.Operation("UI_Decline", &PNL_Confirmation::UI_Decline);
}

// Closed first, so that the answer may lead to the next question.
void PNL_Confirmation::Answer(bool confirmed)
{
    // A copy, since the callback may give the field its next value while it is still running.
    Callback<void(bool)> answered = callback;
    UI_ClosePopup_Custom(confirmed ? PopupResult_Confirm : PopupResult_Cancel);
    answered(confirmed);
}
