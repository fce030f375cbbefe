/*
 * Closes the offer panels that appear outside the store once they have served their purpose. The
 * offer panel and the small gold store listen for a payment; the offer panel also checks on each
 * update whether any visible tile is still on offer. The panel before an advertisement watches the
 * save data for the purchased favour instead, and records when it was last shown.
 */
#include "game/store/panels/pnl_popup_offer.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/store/panels/store_front.h"
#include "game/store/store_manager.h"
#include "game/store/store_offers.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// Call it once per panel, from OnInit. The listener stays registered while the panel is closed,
// hence the IsOpen test, and payments that nobody awaits are ignored.
static void CloseWhenPaid(DunmarrowUIPanel& panel)
{
    auto close = [&panel](const PurchaseStageEvent& event)
    {
        if (panel.IsOpen() && event.isAwaited && event.stage == PurchaseStage::Paid)
            panel.UI_ClosePopup_Confirm();
    };
    EventManager::Listen<PurchaseStageEvent>({&panel, close});
}

DESCRIBE(PNL_PopupOffer)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(storeFront, offlineEarningsObject, doubleIncomeObject);
}

void PNL_PopupOffer::OnInit()
{
    CloseWhenPaid(*this);
}

void PNL_PopupOffer::ShowMiscPack(MiscRewards kind)
{
    // At most one of the two objects is shown. They are switched before CloseWhenOver, because
    // IsOver goes by what is active.
    offlineEarningsObject->SetActive(kind == MiscRewards::OfflineEarningsCapMultiplier);
    doubleIncomeObject->SetActive(kind == MiscRewards::BuildingIncomeMultiplier);
    CloseWhenOver();
}

bool PNL_PopupOffer::IsOver() const
{
    // A tile counts only while its parent is active, so a hidden product cannot keep the panel
    // open. With no tiles at all the offer is over.
    auto isOnOffer = [](const Ref<StoreFrontItem>& tile)
    {
        const ProductRef product = SettingsAssets::Get<ProductCatalogue>()->Find(tile->ProductId());
        return tile->GetObject().Parent()->IsActive() && StoreOffers::IsOnOffer(*product);
    };
    return std::ranges::none_of(storeFront->Tiles(), isOnOffer);
}

void PNL_PopupOffer::CloseWhenOver()
{
    if (!IsOpen() || !IsOver())
        return;
    // The contents of a pack may still be open from here, and would offer something that has just
    // ended.
    GetPanelService().Hide(UIPanelIds::PackContents);
    UI_ClosePopup_Confirm();
}

// Before an advertisement

DESCRIBE(PNL_PopupOffer_NoAds)
{
    c.Extends<DunmarrowUIPanel>();
}

void PNL_PopupOffer_NoAds::OnShown()
{
    // The time is saved in UTC under the panel's own id.
    SaveGameService::SaveData().SetPopupLastShownTime(ToText(PanelId()), Service::Get<TimeService>().TimeUTC());
}

// Not before the bill has gone: what the commercial would have paid is seen then.
void PNL_PopupOffer_NoAds::OnUpdate()
{
    if (IsOpen() && SaveGameService::SaveData().IAP_FreeRewardedAds && !DoNotDisturb::IsWished())
        UI_ClosePopup_Confirm();
}

// Gold

DESCRIBE(PNL_MiniStore)
{
    c.Extends<DunmarrowUIPanel>();
}

void PNL_MiniStore::OnInit()
{
    CloseWhenPaid(*this);
}
