/*
 * Fills a panel with a row for each hired capo whose Job matches the panel's own, so the same code
 * serves both jail and hospital. The rows are built once per opening; after that each one
 * recomputes its time left and its buttons every frame from the capo it holds. Paying bail leaves
 * the panel open, picking somebody up closes it. The panel itself watches the hired capos and
 * closes when nobody with its Job is left.
 */
#include "game/family/panels/pnl_capo_jail.h"

#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/price_label.h"
#include "game/state/time_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_icon_element.h"

DESCRIBE(UI_CapoJailElement)
{
    using T = UI_CapoJailElement;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(capoIcon, levelText, capoNameText, arrestReasonText, timeRemainingText, payBailButton, bailOutCostText,
           bailRefusal, pickUpButton);
    c.Operation("UI_BailCapo", &T::UI_BailCapo);
    c.Operation("UI_PickUpCapo", &T::UI_PickUpCapo);
}

// Sets once what the row doesn't recompute later: icon, level, name and reason. Refresh does the
// rest, here and then from OnUpdate.
void UI_CapoJailElement::InitCapo(std::shared_ptr<Capo> capo)
{
    capoData = std::move(capo);
    capoIcon->SetIconDirectly(capoData->IconAddress(), capoData->CardRarity());
    levelText->SetText(ToText(capoData->Level));
    capoNameText->Set(NameOf(*capoData));
    // Patients share one text, while a prisoner's key is "Jail_" followed by his reason.
    arrestReasonText->Set(LocID(capoData->Job == Capo::JobType::Hospitalised ? "Hospital_Reason"
                                                                             : "Jail_" + ToText(capoData->JailReason)));
    Refresh();
}

void UI_CapoJailElement::OnUpdate()
{
    // Refresh dereferences capoData, so a row that hasn't been given anybody yet must be skipped.
    if (capoData)
        Refresh();
}

void UI_CapoJailElement::Refresh()
{
    const bool isPatient = capoData->Job == Capo::JobType::Hospitalised;
    const std::int64_t end = isPatient ? capoData->HospitalisedEndTime : capoData->ArrestedEndTime;
    // An end that has passed counts as zero: with end 500 and now 700 the difference of -200
    // becomes 0, which is what frees a prisoner below.
    const TimeSpan left{std::max<std::int64_t>(0, end - Service::Get<TimeService>().TimeUTC().ticks)};
    // For a patient CapoService decides, not the clock, so his row can stand at zero and still not
    // let him go.
    const bool mayGo = isPatient ? Service::Get<CapoService>().IsCapoFreeInHospital(*capoData) : left.ticks == 0;
    pickUpButton->SetActive(mayGo);
    const bool mayPay = !CurrencyService::IsCashForFirstBusiness();
    // At most one of pick-up, bail and refusal is visible. A patient who can't go yet sees none of
    // them, only his time.
    payBailButton->SetActive(!mayGo && !isPatient && mayPay);
    bailRefusal->SetActive(!mayGo && !isPatient && !mayPay);
    if (mayGo)
        return timeRemainingText->Set(LocID("Jail_Free"));
    // Two digits each: one hour, two minutes and five seconds left read 01:02:05.
    timeRemainingText->SetTextDirectly(
        Format("{0}:{1}:{2}", ToText(left.Hours(), "00"), ToText(left.Minutes(), "00"), ToText(left.Seconds(), "00")));
    bailOutCostText->Show(CurrencyTypes::Soft, CapoService::GetBailCost(*capoData));
}

void UI_CapoJailElement::UI_BailCapo()
{
    if (!Service::Get<CapoService>().PayBail(*capoData))
        Log::Warning(
            Format("[UI_CapoJailElement] Failed to bail out capo. Not enough currency. Cost: {0} | Currency: {1}",
                   CapoService::GetBailCost(*capoData), CurrencyService::SoftCurrency()));
    // Runs whether or not the payment went through, so the buttons show the outcome without
    // waiting for the next frame.
    Refresh();
}

void UI_CapoJailElement::UI_PickUpCapo()
{
    Service::Get<CapoService>().PickUp(capoData);
    GetObject().FindInParents<PNL_CapoJail>()->UI_ClosePopup_Cancel();
}

DESCRIBE(PNL_CapoJail)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(job, capoTemplate, capoRoot);
}

void PNL_CapoJail::OnInit()
{
    capoPool = SceneObjectRecycler(capoTemplate, *capoRoot);
}

void PNL_CapoJail::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    // Rows of the last opening go back to the pool first, or the same people would be listed
    // twice.
    capoPool.ReleaseAll();
    // Stays false if no row is made, and then OnUpdate never closes the panel: opened empty, it
    // remains open.
    isOccupied = false;
    for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
        if (capo->Job == job)
        {
            capoPool.GetNew()->Need<UI_CapoJailElement>().InitCapo(capo);
            isOccupied = true;
        }
    GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
}

// Patients come back by themselves.
void PNL_CapoJail::OnUpdate()
{
    auto isHere = [this](const auto& capo) { return capo->Job == job; };
    if (isOccupied && !UvUtils::Exists(CapoService::HiredCapos(), isHere))
    {
        // Cleared before closing, so that the close is asked for once and not again on each
        // following frame.
        isOccupied = false;
        UI_ClosePopup_Cancel();
    }
}
