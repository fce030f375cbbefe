/*
 * Counts down how long a candidate still waits, and shows his face once he is hired. Init supplies
 * the man and the object to float over; from then on OnLateUpdate decides anew each time between
 * three cases: the place is gone, he is hired, or he still waits. An active timerObj also means
 * that the hiring hasn't been shown yet, so ShowCapoAdded must switch it off.
 */
#include "game/mansion/house/ui_mansion_candidate.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/ui/image.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_text.h"
#include "game/records/capo.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_icon_element.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

DESCRIBE(UI_MansionCandidate)
{
    using T = UI_MansionCandidate;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(timerObj, timerImage, timerText, addedCapoImg);
    c.Operation("UI_OnSelected", &T::UI_OnSelected);
}

void UI_MansionCandidate::Init(std::shared_ptr<Capo> newCapo, SceneObject& overHead)
{
    capo = std::move(newCapo);
    place = &overHead;
    GetObject().Need<WorldSpaceToScreenSpace>().parent = place;
    EventManager::Listen("ftue_candidate", {this, &UI_MansionCandidate::PointAtMe});
}

// A lesson asks for somebody whom the player can pay.
void UI_MansionCandidate::PointAtMe() const
{
    // Init sets place and capo together, so testing place first also covers a bubble that has no
    // capo yet.
    const bool isWaiting = place && !capo->IsHired() && !Doorman::IsAnythingOpen();
    if (isWaiting && CurrencyService::CanAfford(CurrencyTypes::Hard, Service::Get<CapoService>().GetHireCost(*capo)))
        ILessons::Answer(&GetObject());
}

void UI_MansionCandidate::OnLateUpdate()
{
    if (!capo)
        return;
    // This comes before the hired case, so a bubble whose place vanishes goes at once, even while
    // the face is being shown.
    if (!place) // he has left
        return GetObject().Destroy();
    if (capo->IsHired())
    {
        // He stays hired on later updates too; ShowCapoAdded switches the timer off as its first
        // step, and that keeps it from being started again.
        if (timerObj->IsActive())
            Run(ShowCapoAdded());
        return;
    }
    const std::int64_t left = capo->LeavingTime - Service::Get<TimeService>().TimeUTC().ticks;
    // Runs from 1 at his arrival down to 0: of 8 hours with 2 left it is 0.25. The ticks are
    // turned into doubles first, as dividing whole numbers would give 0.
    timerImage->SetFill(float(double(left) / double(capo->LeavingTime - capo->ArrivalTime)));
    timerText->Set(MansionText::Duration(UvUtils::TicksToMinutes(left)));
}

Task<> UI_MansionCandidate::ShowCapoAdded()
{
    timerObj->SetActive(false);
    while (Doorman::IsAnythingOpen()) // his dossier covers the house
        co_await NextFrame();
    addedCapoImg->SetIconDirectly(capo->IconAddress(), capo->CardRarity(), IconDisplayType::Rounded);
    addedCapoImg->GetObject().SetActive(true);
    co_await Delay(4);
    GetObject().Destroy();
}

void UI_MansionCandidate::UI_OnSelected()
{
    // The bubble outlives the hiring for a while, and a tap on it then does nothing.
    if (!capo->IsHired())
        capo->OnSelected();
}
