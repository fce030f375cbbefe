/*
 * Presents the next city and, on confirmation, moves the player there. Everything is filled in
 * when the panel is shown: name and multiplier come from the next city, the reward from the
 * current one. Confirming hides the panel before it asks the injected cityService to change the
 * city.
 */
#include "game/city/panels/pnl_next_area.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(PNL_NextArea)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    c.Inject(&cityService);
    c.Field("cityNameText", &PNL_NextArea::cityNameText);
    c.Field("multiplierReward", &PNL_NextArea::multiplierReward);
    c.Field("briefcaseReward", &PNL_NextArea::briefcaseReward);
    c.Field("cashReward", &PNL_NextArea::cashReward);
    c.Field("cashText", &PNL_NextArea::cashText);
    c.Operation("UI_ConfirmNextArea", &PNL_NextArea::UI_ConfirmNextArea);
}

void PNL_NextArea::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    cityNameText->Set(cityService->NextCityData().NameLocID);
    multiplierReward->SetText(Format("x{0}", cityService->NextCityData().CashMultiplier));

    const std::vector<CityRewardCard>& rewards = cityService->CurrentCitySettings().CityReward;
    const CityRewardCard* cash =
        UvUtils::Find(rewards, [](const CityRewardCard& card) { return card.currency == CurrencyTypes::Soft; });
    // At most one of the two is seen. Soft currency anywhere in the list shows the cash and hides
    // the case, even if other cards are there too; a list without it shows the case, and an empty
    // one shows neither.
    briefcaseReward->SetActive(!rewards.empty() && !cash);
    cashReward->SetActive(cash != nullptr);
    if (cash)
        cashText->SetText(UvUtils::AbbreviatedString(cash->amount));
    EventManager::Fire(Au_CityComplete{}, this);
}

void PNL_NextArea::UI_ConfirmNextArea()
{
    EventManager::Fire(Au_NextNeighbourhoodBtn{}, this);
    GetPanelService().Hide(PanelId());
    cityService->PurchaseNextCity();
}
