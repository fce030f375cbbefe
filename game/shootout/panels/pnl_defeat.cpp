/*
 * Offers to revive a beaten team for hard currency, and gives up for the player when time runs
 * out. OnShowCalled() starts the clock, and OnUpdate() runs it until a button or the clock itself
 * decides. Giving up moves the fight on to its results, while a revival just hides the panel. A
 * second, simpler panel introduces an opponent by name.
 */
#include "game/shootout/panels/pnl_defeat.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/records/capo.h"
#include "game/shootout/fsm_shootout.h"
#include "game/state/price_label.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <algorithm>
#include <cmath>

DESCRIBE(PNL_Defeat)
{
    using T = PNL_Defeat;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(closeScreenButton, hardReviveButton, priceText, timerText, timeToShowCloseButton, timeToTurnOff);
    c.Operation("ReviveTeam_HardCurrency", &T::ReviveTeam_HardCurrency);
    c.Operation("CloseScreen", &T::CloseScreen);
}

static constexpr float secondsBeforePaying = 1; // he may still be tapping in the fight

void PNL_Defeat::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    ComeByItself(secondsBeforePaying);
    secondsOpen = 0;
    isDecided = false;
    hardReviveButton->SetInteractable(priceText->Show(CurrencyTypes::Hard, FSM_Shootout::RevivalCost()));
    EventManager::FireGuarded(Au_PanelDefeatUp{}, this);
}

void PNL_Defeat::OnUpdate()
{
    if (isDecided)
        return;
    secondsOpen += Time::Delta();
    const bool canPay = hardReviveButton->IsInteractable();
    // Who can pay sees the way out later, by default after 2 seconds; who can't gets it after 1.
    closeScreenButton->SetActive(secondsOpen >= (canPay ? timeToShowCloseButton : secondsBeforePaying));
    // The extra second isn't shown. With 10 seconds to decide, the text reads 10 at 0.4 seconds
    // (10.6 left, capped), 7 at 3.5, and the panel closes at 11.
    const float secondsToDecide = timeToTurnOff + secondsBeforePaying - secondsOpen;
    timerText->SetText(ToText(int(std::min(secondsToDecide, timeToTurnOff))));
    if (secondsToDecide <= 0)
        CloseScreen();
}

void PNL_Defeat::CloseScreen()
{
    // Sets the flag and tells whether it was set before, so a tap and the clock can't both change
    // the state.
    if (std::exchange(isDecided, true))
        return;
    GetPanelService().Hide(PanelId());
    FSM_Shootout::FSM().ChangeState("Gameplay_PostCombatResults", false);
}

void PNL_Defeat::ReviveTeam_HardCurrency()
{
    // A purchase that fails leaves isDecided false, so the question stays open and the clock runs
    // on.
    if (isDecided || !FSM_Shootout::BuyRevival())
        return;
    isDecided = true;
    GetPanelService().Hide(PanelId());
}

// A boss, or a debtor

DESCRIBE(PNL_BossEncounter)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(line, bossName);
}

void PNL_BossEncounter::Introduce(const Capo& who)
{
    // Whoever isn't a boss is introduced as a debtor.
    line->Set(who.IsBoss ? "Shootout_BossEncounter" : "Shootout_DebtorEncounter");
    bossName->Set(NameOf(who));
}
