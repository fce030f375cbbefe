/*
 * Puts a marker over a politician's business and runs the panel where he is bribed. A tap on the
 * marker hands the politician to the "SelectPolitician" state of the city's state machine; the
 * panel gets hers from the "OnPolicePolitician" event. From then on, while open, it shows either
 * the price or the time left. A successful bribe and the close button both lead back to
 * "Overview".
 */
#include "game/city/panels/pnl_politician.h"

#include "engine/core/date_time.h"
#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/city/city_building.h"
#include "game/city/city_overview_service.h"
#include "game/city/fsm_city_overview.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

// The marker

DESCRIBE(UI_Politician)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(content, politicianNameText, politicianIcon);
    c.Operation("UI_PoliticianClicked", &UI_Politician::UI_PoliticianClicked);
}

void UI_Politician::Init(CorruptPolitician& newPolitician)
{
    politician = &newPolitician;
    GetObject().Need<WorldSpaceToScreenSpace>().parent = politician->AssignedBuilding()->GetObject().FindChild("Roof");
    politicianNameText->Set(politician->Data().Name);
    politicianIcon->SetPicture(politician->Data().Icon);
}

// Ownership is checked each frame, so the marker appears as soon as the business is bought. Before
// Init there is no politician and the content stays hidden.
void UI_Politician::OnLateUpdate()
{
    content->SetActive(politician && politician->AssignedBuilding()->IsOwned());
}

void UI_Politician::UI_PoliticianClicked()
{
    FSM_CityOverview::FSM().ChangeState("SelectPolitician", politician);
}

// The panel

DESCRIBE(PNL_Politician)
{
    using T = PNL_Politician;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(politicianNameText, modifierNameText, modifierDescriptionText, politicianIcon, purchasableContent,
           softCurrencyCostText, purchaseButton, purchasedContent, timeLeftText);
    c.Operation("UI_CloseClicked", &T::UI_CloseClicked);
    c.Operation("UI_PurchaseSoftCurrencyClicked", &T::UI_PurchaseSoftCurrencyClicked);
}

void PNL_Politician::OnInit()
{
    // Listening from the start lets a selection arrive while the panel is still closed.
    EventManager::Listen("OnPolicePolitician", {this, &PNL_Politician::OnPoliticianSelected});
}

void PNL_Politician::OnPoliticianSelected(const AnyValue& payload)
{
    // A payload of another type gives null, and the politician chosen before stays.
    auto* selected = payload.As<CorruptPolitician>();
    if (!selected)
        return;
    politician = selected;
    const PoliticianData& data = politician->Data();
    politicianNameText->Set(data.Name);
    modifierNameText->Set(data.ModifierName);
    // The data holds whole percents and the text helper gets a fraction: 25 is passed as 0.25.
    modifierDescriptionText->Set({data.ModifierDescription, {UvUtils::ToPercentString(data.PercentIncrease / 100)}});
    politicianIcon->SetPicture(data.Icon);
    // OnUpdate refreshes only an open panel, so the new politician's price is set here already.
    RefreshUI();
}

// Time runs out, and money comes in.
void PNL_Politician::OnUpdate()
{
    if (IsOpen() && politician)
        RefreshUI();
}

// The bribe is looked up for the city as a whole, so the time left is the same whichever
// politician is selected. The price does depend on him, so one must have been selected.
void PNL_Politician::RefreshUI()
{
    const bool isBribed = CityOverviewService::IsFavoured();
    purchasableContent->SetActive(!isBribed);
    purchasedContent->SetActive(isBribed);
    if (isBribed)
    {
        const DateTime end{SaveGameService::SaveData().PoliticianBribeEndTime_Ticks};
        const TimeSpan left = end - Service::Get<TimeService>().TimeUTC();
        // Counts the minute that has begun as a full one: 4 minutes 30 seconds become 5 minutes,
        // or 300 seconds, and the last seconds still read as 1 minute instead of 0.
        return timeLeftText->Set(DurationText((std::floor(left.TotalMinutes()) + 1) * 60));
    }
    purchaseButton->SetInteractable(softCurrencyCostText->Show(CurrencyTypes::Soft, politician->GetBribeCost()));
}

// If Bribe returns false the panel stays as it is, so he can try again or close it.
void PNL_Politician::UI_PurchaseSoftCurrencyClicked()
{
    if (politician->Bribe())
        FSM_CityOverview::FSM().ChangeState("Overview");
}

void PNL_Politician::UI_CloseClicked()
{
    FSM_CityOverview::FSM().ChangeState("Overview");
}
