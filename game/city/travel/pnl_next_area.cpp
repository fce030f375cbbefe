#include "game/city/travel/pnl_next_area.h"

#include "engine/core/value_types.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/family/cards/reward_widgets.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(PNL_NextArea)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(cityNameText, completeText, multiplierReward, currencyRewardElements, briefcaseReward);
    c.Operation("UI_ConfirmNextArea", &PNL_NextArea::UI_ConfirmNextArea);
}

void PNL_NextArea::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    cityNameText->Set(Service::Get<CityOverviewService>().NextCityData().NameLocID);
    completeText->Set({"NextArea_Complete", {Service::Get<CityOverviewService>().CurrentCitySettings().NameLocID}});
    multiplierReward->InitMultiplier(Service::Get<CityOverviewService>().NextCityData().CashMultiplier, true);

    const BundleRevealData& reward = Service::Get<CityOverviewService>().CurrentCitySettings().Reward;
    for (const auto& [currency, row] : currencyRewardElements)
    {
        auto* money = UvUtils::Find(reward.amountCurrencies, [&](const auto& entry) { return entry.key == currency; });
        row->GetObject().SetActive(money != nullptr);
        if (money)
            row->InitCash(currency, money->value, true);
    }
    briefcaseReward->GetObject().SetActive(!reward.newBriefcases.empty());
    if (!reward.newBriefcases.empty())
    {
        const BriefcaseRewardData card(reward.newBriefcases.front()->Type);
        briefcaseReward->InitCapo(card.IconAddress(), LocManager::GetTextViaLocHashID(card.NameLocId()), true,
                                  Rarity::Common);
    }
    EventManager::FireGuarded(Au_CityComplete{}, this);
}

void PNL_NextArea::UI_ConfirmNextArea()
{
    EventManager::FireGuarded(Au_NextNeighbourhoodBtn{}, this);
    GetPanelService().Hide(PanelId());
    Service::Get<CityOverviewService>().PurchaseNextCity();
}
