/*
 * Shows the stock, rate, level and furniture work of one room, and starts or skips that work.
 * Refresh stores the room's type and draws the three parts. While the panel is open, OnUpdate
 * looks the room up again and calls Refresh in each frame, so amounts and times run along. The
 * upgrade and skip buttons only call MansionService and leave the redraw to that loop. They need a
 * stored room, so Refresh must have run before the first tap.
 */
#include "game/mansion/panels/pnl_mansion_room_currency.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/mansion_text.h"
#include "game/state/currency_kind.h"
#include "game/state/currency_service.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_icon_element.h"

DESCRIBE(PNL_MansionRoomCurrency)
{
    using T = PNL_MansionRoomCurrency;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(nameLabel, currencyIcon, amountTxt, fullInLabel, progressImage, currentRateLabel, levelLabel, nextLevelObj,
           nextLevelLabel, nextRateLabel, nextRateIncreaseLabel, capacityObj, totalCaposLabel, maxGenerationTimeLabel,
           useObj, useIcon, useLabel, upgradeTimeObj, upgradeTimeLabel, upgradeTimerTxt, upgradeButton, upgradeCostTxt,
           skipButton, skipCostTxt);
    c.Operation("UI_UpgradeBtn", &T::UI_UpgradeBtn);
    c.Operation("UI_SkipBtn", &T::UI_SkipBtn);
    c.Operation("UI_CloseBtn", &T::UI_CloseBtn);
}

void PNL_MansionRoomCurrency::OnInit()
{
    EventManager::Listen("ftue_first_furniture", {this, &PNL_MansionRoomCurrency::PointAtFirstFurniture});
}

// A lesson asks for the Armory's: only there the first skip is free.
void PNL_MansionRoomCurrency::PointAtFirstFurniture() const
{
    // While work can be skipped, the skip button is the next step; otherwise it is the upgrade
    // button. The check below then wants it active and open to taps, or the lesson gets no answer.
    const Button& next = skipButton->GetObject().IsActive() ? *skipButton : *upgradeButton;
    if (room == MansionRoomType::Armory && next.GetObject().IsActive() && next.IsInteractable())
        ILessons::Answer(&next.GetObject(), EPointerPosition::Left);
}

void PNL_MansionRoomCurrency::Refresh(const MansionRoomSettings& shown)
{
    // Refresh runs in each frame, but the event fires only when the room differs from the stored
    // one. On the first call nothing is stored yet, which counts as a change as well.
    if (std::exchange(room, shown.type) != shown.type)
        EventManager::FireGuarded("OnChoiceChanged", this);
    nameLabel->Set(MansionService::GetRoomName(shown.type));
    currencyIcon->SetIconDirectly(CurrencyKind::Of(shown.currencyType).picture);
    ShowAmounts(shown);
    ShowLevel(shown);
    ShowWork(shown);
}

void PNL_MansionRoomCurrency::OnUpdate()
{
    // Before the first Refresh there is no room to look up, so nothing is drawn.
    if (IsOpen() && room)
        Refresh(*Service::Get<MansionService>().FindRoomById(*room));
}

void PNL_MansionRoomCurrency::ShowAmounts(const MansionRoomSettings& shown)
{
    // Usually reads like "120 / 400". While the first collection is still to come, only the first
    // number is shown.
    std::string amount = MansionText::Amount(Service::Get<MansionService>().GetRoomCurrentCurrency(shown));
    if (!Service::Get<MansionService>().IsRoomAwaitingFirstCollection(
            shown.type)) // that is a gift, whatever the room holds
        amount += " / " + MansionText::Amount(Service::Get<MansionService>().GetRoomMaxCurrency(shown));
    amountTxt->SetText(amount);
    progressImage->SetFill(Service::Get<MansionService>().GetRoomCurrencyNormalisedProgress(shown));
    fullInLabel->Set(Service::Get<MansionService>().WhenIsFull(shown));
    // The service reckons per minute and the panel shows an hour: 2 a minute appear as 120.
    currentRateLabel->SetText(
        MansionText::Rate(Service::Get<MansionService>().GetCurrencyPerMinuteForRoom(shown) * 60));
}

void PNL_MansionRoomCurrency::ShowLevel(const MansionRoomSettings& shown)
{
    const int highest = Service::Get<MansionService>().GetMaxLevelForRoom(shown);
    const int level = Service::Get<MansionService>().GetRoomLevel(shown);
    levelLabel->GetObject().SetActive(highest > 0);
    // At level 3 of 5 the next level is shown; at 5 of 5 it is hidden, while the rest stays. The
    // texts for it are still filled in below, unseen.
    nextLevelObj->SetActive(level < highest);
    capacityObj->SetActive(highest > 0);
    useObj->SetActive(highest > 0);
    // A highest level of 0 means that the room has no levels. Its blocks are already off, so there
    // is nothing to fill in.
    if (highest == 0)
        return;
    levelLabel->Set({"Level_TD4pbY", {ToText(level)}});
    const size_t capos = SaveGameService::SaveData().hiredCapos.size();
    totalCaposLabel->Set(capos == 1 ? LocStruct("Room_HoldsForOne") : LocStruct("Room_HoldsFor", {ToText(capos)}));
    maxGenerationTimeLabel->Set(MansionText::Duration(Service::Get<MansionService>().GetMaxGenerationTimeMins(shown)));

    const CurrencyKind& made = CurrencyKind::Of(shown.currencyType);
    useIcon->SetPicture(made.picture);
    useLabel->Set(LocID(made.use));

    const double now = Service::Get<MansionService>().GetCurrencyPerMinuteForRoom(shown) * 60;
    const double next = Service::Get<MansionService>().GetNextCurrencyPerMinuteForRoom(shown) * 60;
    nextLevelLabel->Set(
        {"Room_WithLevel", {ToText(Service::Get<MansionService>().GetNextLevelRequirementForRoom(shown))}});
    nextRateLabel->SetText(MansionText::Rate(next));
    // The gain is the difference of two hourly rates: from 2 to 2.5 a minute is 120 to 150 an
    // hour, a gain of 30.
    nextRateIncreaseLabel->SetText("+" + MansionText::Rate(next - now));
}

void PNL_MansionRoomCurrency::ShowWork(const MansionRoomSettings& shown)
{
    const MansionRoomData* record = MansionService::GetRoomData(shown.type);
    // A room may have no record yet; it then counts as one where no work is going on.
    const bool isUpgrading = record && record->IsUpgrading();
    const double left = Service::Get<MansionService>().GetUpgradeMinutesLeft(shown);
    const bool canUpgrade = Service::Get<MansionService>().CanUpgrade(shown);
    // One block serves two cases: the time left while work goes on, or the full length of the work
    // that could be started.
    upgradeTimeObj->SetActive(canUpgrade || isUpgrading);
    upgradeTimeLabel->Set(isUpgrading ? "Room_ReadyIn" : "Room_WorkTakes");
    upgradeTimerTxt->Set(
        MansionText::Duration(isUpgrading ? left : Service::Get<MansionService>().GetUpgradeTimeMinutes(shown)));

    upgradeButton->GetObject().SetActive(canUpgrade);
    // Whether the button is seen depends on CanUpgrade, whether it can be pressed on what Show
    // returns for the cost. So a button can be in sight and still not react.
    upgradeButton->SetInteractable(
        upgradeCostTxt->Show(CurrencyTypes::Mansion, Service::Get<MansionService>().GetUpgradeCost(shown)));

    // Both conditions are needed: the record can still say that work goes on when no time is left,
    // and then there is nothing to skip.
    skipButton->GetObject().SetActive(isUpgrading && left > 0);
    skipCostTxt->Show(CurrencyTypes::Hard, Service::Get<MansionService>().GetUpgradeSkipCost(shown));
}

void PNL_MansionRoomCurrency::UI_UpgradeBtn()
{
    // value() throws if no room was ever shown. The new state appears with the next OnUpdate.
    Service::Get<MansionService>().StartUpgrade(*Service::Get<MansionService>().FindRoomById(room.value()));
}

void PNL_MansionRoomCurrency::UI_SkipBtn()
{
    // The window closes only if the skip went through; otherwise it stays open and unchanged.
    if (Service::Get<MansionService>().SkipUpgrade(*Service::Get<MansionService>().FindRoomById(room.value())))
        UI_CloseBtn();
}

// The house closes the window of a room that it has left.
void PNL_MansionRoomCurrency::UI_CloseBtn()
{
    // The focus goes first. This may already close the window, which is why IsOpen is asked only
    // afterwards.
    Service::Get<MansionService>().ClearCameraFocus();
    if (IsOpen())
        UI_ClosePopup_Confirm();
}
