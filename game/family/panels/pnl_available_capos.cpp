/*
 * Shows the people who wait to be hired and counts down the time that is left to them. The panel
 * makes its elements once, as many as the settings allow, and then hands them the unhired capos by
 * index in each update. An element keeps the capo it was given, and a click is passed on to him.
 */
#include "game/family/panels/pnl_available_capos.h"

#include "engine/core/date_time.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "game/family/people/capo_service.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"

DESCRIBE(UI_AvailableCapo)
{
    using T = UI_AvailableCapo;
    c.Extends<UI_IconElement>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(timerText, notifierObj, hiddenGroup, revealedGroup);
    c.Operation("UI_OnClick", &T::UI_OnClick);
}

void UI_AvailableCapo::Refresh(std::shared_ptr<Capo> capo)
{
    GetObject().SetActive(capo != nullptr);
    // This runs once a frame, so the picture is set when another capo takes the place, and not
    // again while he stays.
    if (CurrentCapo != capo && capo)
        SetIconDirectly(capo->IconAddress(), capo->CardRarity());
    CurrentCapo = std::move(capo);
    if (!CurrentCapo)
        return;
    // Held at zero, so that somebody whose time is over shows 00:00:00 and not a negative time.
    // With 90 minutes left it reads 01:30:00.
    const TimeSpan left{
        std::max<std::int64_t>(0, CurrentCapo->LeavingTime - Service::Get<TimeService>().TimeUTC().ticks)};
    timerText->SetText(
        Format("{0}:{1}:{2}", ToText(left.Hours(), "00"), ToText(left.Minutes(), "00"), ToText(left.Seconds(), "00")));
    const int hireCost = Service::Get<CapoService>().GetHireCost(*CurrentCapo);
    hiddenGroup->SetActive(!CurrentCapo->IsRevealed);
    revealedGroup->SetActive(CurrentCapo->IsRevealed);
    notifierObj->SetActive(CurrentCapo->IsRevealed && CurrencyService::HardCurrency() >= hireCost);
}

void UI_AvailableCapo::UI_OnClick()
{
    CurrentCapo->OnSelected();
}

DESCRIBE(PNL_AvailableCapos)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(capoElements);
}

void PNL_AvailableCapos::OnInit()
{
    UvUtils::SetInstanceGroupToCount(capoElements, Service::Get<CapoService>().Settings().maxUnhiredCapos);
}

void PNL_AvailableCapos::OnUpdate()
{
    const auto& capos = CapoService::UnhiredCapos();
    // With three elements and two capos the third gets null and hides itself.
    for (size_t i = 0; i < capoElements.size(); ++i)
        capoElements[i]->Refresh(i < capos.size() ? capos[i] : nullptr);
}
