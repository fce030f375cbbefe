/*
 * Tells him what moving on brings, and moves him on when he confirms. Each time it is shown it is
 * filled anew from CityOverviewService: name, multiplier and starting cash come from the next
 * city, the reward from the one he leaves. Only the confirmation changes anything, by having the
 * service purchase the next city.
 */
#include "game/city/travel/pnl_next_area.h"

#include "engine/core/value_types.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/family/cards/reward_widgets.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(PNL_NextArea)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(cityNameText, completeText, multiplierReward, multiplierText, cashText, currencyRewardElements,
           briefcaseReward);
    c.Operation("UI_ConfirmNextArea", &PNL_NextArea::UI_ConfirmNextArea);
}

void PNL_NextArea::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    const auto& cities = Service::Get<CityOverviewService>();
    const CitySettings& next = cities.NextCityData();
    cityNameText->Set(next.NameLocID);
    completeText->Set({"NextArea_Complete", {cities.CurrentCitySettings().NameLocID}});
    // front() needs the next city to have at least one building; its icon stands for the
    // multiplier.
    multiplierReward->InitMultiplier(next.CashMultiplier, next.Buildings.front().BuildingTypeIconAddress);
    multiplierText->Set({"City_Multiplier", {ToText(next.CashMultiplier)}});
    cashText->Set({"NextArea_Cash", {UvUtils::AbbreviatedString(cities.GetStartingCash(next))}});

    const BundleRevealData& reward = cities.CurrentCitySettings().Reward;
    // Goes through the rows of the panel and not through the reward, so a currency is shown only
    // if it has a row here. Rows without money are hidden, and come back when a later reward has
    // their currency.
    for (const auto& [currency, row] : currencyRewardElements)
    {
        auto* money = UvUtils::Find(reward.amountCurrencies, [&](const auto& entry) { return entry.key == currency; });
        row->GetObject().SetActive(money != nullptr);
        if (money)
            row->InitCash(currency, money->value, true);
    }
    briefcaseReward->GetObject().SetActive(!reward.newBriefcases.empty());
    // The check also guards front() on an empty list. Of several briefcases the first is shown.
    if (!reward.newBriefcases.empty())
    {
        const BriefcaseRewardData card(reward.newBriefcases.front()->Type);
        briefcaseReward->InitCapo(card.IconAddress(), card.NameLocId(), true, Rarity::Common);
    }
    EventManager::FireGuarded(Au_CityComplete{}, this);
}

void PNL_NextArea::UI_ConfirmNextArea()
{
    EventManager::FireGuarded(Au_NextNeighbourhoodBtn{}, this);
    // The panel is told to hide before the purchase starts, so it isn't filled again for the city
    // after.
    GetPanelService().Hide(PanelId());
    Service::Get<CityOverviewService>().PurchaseNextCity();
}
