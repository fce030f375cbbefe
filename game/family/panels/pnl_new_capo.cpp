/*
 * Runs a short look at somebody's file and the panel on which he can be hired. Both Show methods
 * fetch their panel and fill it before they open it. The dossier hands back a task that ends by
 * time, by a tap or when the panel closes. The hiring panel checks in each update that its man is
 * still unhired and closes itself if he isn't; a successful hiring closes it too and opens his
 * details.
 */
#include "game/family/panels/pnl_new_capo.h"

#include "engine/core/date_time.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/details/capo_popups.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/state/price_label.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"

// The first look

DESCRIBE(PNL_Dossier)
{
    using T = PNL_Dossier;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(photograph, nameTxt, lineTxt, rarityStamp, stampFrame, dossierMomentDetailDelay);
    c.Operation("UI_Skip", &T::UI_Skip);
}

Task<> PNL_Dossier::Show(const Capo& capo)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& panel = panels.GetPanel<PNL_Dossier>(UIPanelIds::Mansion_Dossier);
    const UI_ConstantSettings::RarityConstants& look = Constants().rarities.at(size_t(capo.CardRarity()));
    panel.photograph->SetPicture(capo.IconAddress());
    panel.nameTxt->Set(NameOf(capo));
    panel.lineTxt->Set(LocID(capo.characterDataId + "_File"));
    panel.rarityStamp->Set(look.locId);
    panel.rarityStamp->GetObject().Need<Label>().color = look.pipColor;
    panel.stampFrame->color = look.pipColor;
    // Clears a tap left over from an earlier look at the same panel, which would end this one at
    // once.
    panel.isOver = false;
    // Has to come before the wait, whose loop ends as soon as the panel isn't open.
    panels.Show(UIPanelIds::Mansion_Dossier);
    return panel.WaitForEnd();
}

Task<> PNL_Dossier::WaitForEnd()
{
    // Adds up unscaled time, so slowed or halted game time doesn't prolong the look. With a delay
    // of 4 it ends in the first frame that brings the sum to 4 seconds or more.
    for (float passed = 0; passed < dossierMomentDetailDelay && !isOver && IsOpen(); passed += Time::UnscaledDelta())
        co_await NextFrame();
}

// At the door

DESCRIBE(PNL_NewCapo)
{
    using T = PNL_NewCapo;
    c.Extends<CapoPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(timeRemainingTxt, hireCostText, navigation);
    c.Operation("BtnHire", &T::BtnHire);
    c.Operation("UI_NavigateItems", &T::UI_NavigateItems);
    c.Operation("UI_ShowCapoInfo", &T::UI_ShowCapoInfo);
}

PNL_NewCapo& PNL_NewCapo::Show(CapoRef capo)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& panel = panels.GetPanel<PNL_NewCapo>(UIPanelIds::Mansion_CapoHired);
    panel.Refresh(std::move(capo));
    panels.Show(UIPanelIds::Mansion_CapoHired);
    return panel;
}

void PNL_NewCapo::Refresh(CapoRef capo)
{
    // The parameter is moved away here, so the price below has to be read through CurrentCapo().
    CapoPanel::Refresh(std::move(capo));
    // The list includes the man on show, so it takes a second one before the arrows lead anywhere.
    navigation->SetActive(CapoService::UnhiredCapos().size() > 1);
    hireCostText->Show(CurrencyTypes::Hard, Service::Get<CapoService>().GetHireCost(*CurrentCapo()));
}

void PNL_NewCapo::OnUpdate()
{
    CapoPanel::OnUpdate();
    if (!CurrentCapo() || !IsOpen())
        return;
    if (!UvUtils::Contains(CapoService::UnhiredCapos(), CurrentCapo())) // he has left, or joined by a case
        return UI_ClosePopup_Cancel();
    // LeavingTime is in UTC ticks like the clock it is compared with. Both parts are padded to two
    // digits: 4 minutes and 7 seconds read 04:07.
    const TimeSpan left{CurrentCapo()->LeavingTime - Service::Get<TimeService>().TimeUTC().ticks};
    timeRemainingTxt->Set(
        {"Capo_LeavesIn", {Format("{0}:{1}", ToText(left.Minutes(), "00"), ToText(left.Seconds(), "00"))}});
}

// One price, one man: whatever is tapped while the panel closes. He is in the family before anything else can happen,
// and shows what he has with him.
void PNL_NewCapo::BtnHire()
{
    const CapoRef capo = CurrentCapo();
    // IsOpen() must be asked first: on a closed panel the call that pays is then never reached. If
    // the hiring fails, the panel stays open and unchanged.
    if (!IsOpen() || !Service::Get<CapoService>().HireForGold(capo))
        return;
    UI_ClosePopup_Cancel();
    PNL_CapoDetails::Show(UIPanelIds::Mansion_NewCapo, capo);
}

void PNL_NewCapo::UI_NavigateItems(int direction)
{
    const CapoRef* next = UvUtils::Neighbour(CapoService::UnhiredCapos(), CurrentCapo(), direction);
    if (!next)
        return;
    EventManager::FireGuarded(Au_NextCapo{}, this);
    // Somebody already revealed is drawn in this panel at once. For anybody else the panel service
    // runs his reveal, and this panel isn't refreshed here.
    if ((*next)->IsRevealed)
        Refresh(*next);
    else
        GetPanelService().Run((*next)->RevealCapo(true));
}

void PNL_NewCapo::UI_ShowCapoInfo()
{
    PNL_PopupCapoInfo::ShowCapoInfo(*CurrentCapo());
}
