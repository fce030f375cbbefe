/*
 * Shows the state of one room and acts on a tap according to that same state. Init ties the bubble
 * to its room; afterwards OnLateUpdate reads everything anew from MansionService, so nobody has to
 * tell the bubble about a change. Refresh picks the visible part first, then ShowAmount and
 * ShowWork fill it in. UI_BtnClicked asks for the state itself instead of trusting what is on
 * display, and unlocks, collects, opens the window or refuses.
 */
#include "game/mansion/house/ws_mansion_room_currency.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/mansion_text.h"
#include "game/records/global_state.h"
#include "game/state/currency_kind.h"
#include "game/state/save_game_service.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_icon_element.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

DESCRIBE(WS_MansionRoomCurrency)
{
    using T = WS_MansionRoomCurrency;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(lockedStateObj, unlockableStateObj, unlockedStateObj, upgradingStateObj, lockedCityLabel, currencyIcon,
           countdownFillImg, amountTag, amountTxt, upgradeFillImg, upgradeTimerTxt, notifier, collectTween);
    c.Operation("UI_BtnClicked", &T::UI_BtnClicked);
}

void WS_MansionRoomCurrency::Init(MansionRoomArt& room)
{
    mansionRoomArt = &room;
    // MansionScene::PointAtBubble looks for "Office" and "Armory" by this name.
    GetObject().name = ToText(room.Type());
    GetObject().Need<WorldSpaceToScreenSpace>().parent = &room.BubblePlace();
    const bool hasOperations = room.Settings().category == MansionRoomCategory::Operations;
    lockedCityLabel->Set(
        {hasOperations ? "Operation_FromCity" : "Mansion_OpensInCity", {ToText(room.Settings().cityLevelRequired)}});
    // A room with Invalid as its currency makes nothing, so there is no picture to look up.
    if (room.Settings().currencyType != CurrencyTypes::Invalid)
        currencyIcon->SetIconDirectly(CurrencyKind::Of(room.Settings().currencyType).picture);
    // Fills the bubble right away, so its first sight doesn't wait for OnLateUpdate.
    Refresh(room.Settings());
}

void WS_MansionRoomCurrency::OnLateUpdate()
{
    if (mansionRoomArt && IMansionScene::Active)
        Refresh(mansionRoomArt->Settings());
}

void WS_MansionRoomCurrency::Refresh(const MansionRoomSettings& settings)
{
    const MansionRoomState state = MansionService::GetRoomUnlockedState(settings);
    const bool makesSomething = settings.currencyType != CurrencyTypes::Invalid;
    const MansionRoomData* record = MansionService::GetRoomData(settings.type);
    const bool isUpgrading = record && record->IsUpgrading();
    lockedStateObj->SetActive(state == MansionRoomState::Locked);
    unlockableStateObj->SetActive(state == MansionRoomState::Unlockable);
    // An open room that makes nothing shows none of the four parts.
    unlockedStateObj->SetActive(state == MansionRoomState::Unlocked && makesSomething);
    // Reads back what the line above has just set, so the two can't change places: work is shown
    // only inside the unlocked part.
    upgradingStateObj->SetActive(unlockedStateObj->IsActive() && isUpgrading);
    if (!unlockedStateObj->IsActive())
        return;
    // ShowAmount looks at upgradingStateObj, which therefore has to be settled by now.
    ShowAmount(settings);
    if (isUpgrading)
        ShowWork(settings);
}

void WS_MansionRoomCurrency::ShowAmount(const MansionRoomSettings& settings)
{
    const float fill = Service::Get<MansionService>().GetRoomCurrencyNormalisedProgress(settings);
    const double amount = Service::Get<MansionService>().GetRoomCurrentCurrency(settings);
    countdownFillImg->SetFill(fill);
    // The amount gives way to the display of the work. A tap doesn't look at the tag, so what
    // waits can be collected during the work too.
    amountTag->SetActive(Service::Get<MansionService>().HasSomethingToCollect(settings) &&
                         !upgradingStateObj->IsActive());
    amountTxt->SetText(MansionText::Amount(amount));
    // The fill is capped at 1, so this means full. A first amount that was never collected counts
    // as full as well.
    notifier->SetActive(fill >= 1);
}

void WS_MansionRoomCurrency::ShowWork(const MansionRoomSettings& settings)
{
    const double left = Service::Get<MansionService>().GetUpgradeMinutesLeft(settings);
    const double whole = Service::Get<MansionService>().GetUpgradeTimeMinutes(settings);
    // Runs down towards 0: with 30 of 120 minutes left it is 0.25. A room without levelled
    // settings has a whole of 0, which must not be divided by.
    upgradeFillImg->SetFill(whole > 0 ? float(left / whole) : 0);
    upgradeTimerTxt->Set(MansionText::Duration(left));
}

// He doesn't know yet what roses and components are good for. The automated player finds the way by himself.
static bool LeadsOn(const MansionRoomSettings& settings)
{
    if (BalanceBot::IsBalanceBotRunning)
        return false;
    if (settings.category == MansionRoomCategory::DebtCollection)
        return !SaveGameService::SaveData().HasSeenDebtCollector;
    // Level 1 is an armory that is open but has had no furniture yet; from level 2 on a tap just
    // collects.
    return settings.type == MansionRoomType::Armory && Service::Get<MansionService>().GetRoomLevel(settings) == 1;
}

void WS_MansionRoomCurrency::Collect(const MansionRoomSettings& settings)
{
    // The place of the icon on the screen is where the flyout of the money starts.
    Service::Get<MansionService>().CollectRoomCurrency(settings,
                                                       Rect::Of(currencyIcon->GetObject())->LocalToScreen({0, 0}));
    collectTween->Play();
    // The window opens after the money has been collected, so it already shows the new sum.
    if (LeadsOn(settings))
        IMansionScene::Active->SelectRoom(settings.type);
}

void WS_MansionRoomCurrency::UI_BtnClicked()
{
    const MansionRoomSettings& settings = mansionRoomArt->Settings();
    switch (MansionService::GetRoomUnlockedState(settings))
    {
    case MansionRoomState::Unlockable:
        return Service::Get<MansionService>().UnlockRoom(settings);
    case MansionRoomState::Unlocked:
        // Less than HasSomethingToCollect asks for counts as nothing, and the tap goes on to the
        // window.
        if (Service::Get<MansionService>().HasSomethingToCollect(settings))
            return Collect(settings);
        return IMansionScene::Active->SelectRoom(settings.type);
    case MansionRoomState::Locked:
        return Pointer::Refuse(GetObject());
    }
}
