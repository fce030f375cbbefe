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
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(PNL_PopupOffer)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(storeFront, offlineEarningsObject, doubleIncomeObject);
}

void PNL_PopupOffer::OnInit()
{
    EventManager::Listen<IAPEvent>({this, &PNL_PopupOffer::OnPurchase});
}

void PNL_PopupOffer::ShowMiscPack(MiscRewards kind)
{
    offlineEarningsObject->SetActive(kind == MiscRewards::OfflineEarningsCapMultiplier);
    doubleIncomeObject->SetActive(kind == MiscRewards::BuildingIncomeMultiplier);
    CloseWhenOver();
}

// Whoever buys a starter pack here has chosen among them. In the store he can have them all.
void PNL_PopupOffer::OnPurchase(const AnyValue& sender, const IAPEvent& event)
{
    if (PanelId() == UIPanelIds::Offer_StarterPack && event.IAPStatus == 1 &&
        sender.As<UI_VirtualStoreFront>() == storeFront.Get())
        StoreOffers::EndStarterPacks();
}

bool PNL_PopupOffer::IsOver() const
{
    auto isOnOffer = [](const Ref<StoreFrontItem>& tile)
    {
        const ProductRef product = SettingsAssets::Get<ProductCatalogue>()->Find(tile->ProductId());
        return tile->GetObject().Parent()->IsActive() && StoreOffers::IsOnOffer(*product);
    };
    return std::ranges::none_of(storeFront->Tiles(), isOnOffer);
}

void PNL_PopupOffer::CloseWhenOver()
{
    DunmarrowUIPanelService& panels = GetPanelService();
    static constexpr PanelID reveals[] = {UIPanelIds::ItemOpening, UIPanelIds::ItemOpening_Equipment,
                                          UIPanelIds::Mansion_NewCapo, UIPanelIds::Mansion_Dossier};
    if (!IsOpen() || !IsOver() || std::ranges::any_of(reveals, [&](PanelID id) { return panels.PanelIsActive(id); }))
        return;
    panels.Hide(UIPanelIds::PackContents);
    UI_ClosePopup_Confirm();
}

// Before an advertisement

DESCRIBE(PNL_PopupOffer_NoAds)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(availableContent, purchasedContent);
}

void PNL_PopupOffer_NoAds::OnInit()
{
    EventManager::Listen<IAPEvent>([this] { RefreshAvailable(); });
}

void PNL_PopupOffer_NoAds::OnShown()
{
    SaveGameService::SaveData().SetPopupLastShownTime(ToText(PanelId()), Service::Get<TimeService>().TimeUTC());
    RefreshAvailable();
}

void PNL_PopupOffer_NoAds::RefreshAvailable()
{
    const bool isBought = SaveGameService::SaveData().IAP_FreeRewardedAds;
    for (const auto& object : availableContent)
        object->SetActive(!isBought);
    for (const auto& object : purchasedContent)
        object->SetActive(isBought);
}

// Gold

DESCRIBE(PNL_MiniStore)
{
    c.Extends<DunmarrowUIPanel>();
}

void PNL_MiniStore::OnInit()
{
    auto close = [this]
    {
        if (IsOpen())
            UI_ClosePopup_Confirm();
    };
    EventManager::Listen<IAPEvent>(close);
}
