#include "game/hud/offers/hud_offers.h"

#include "engine/scene/settings_assets.h"
#include "game/ads/ad_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/records/global_state.h"
#include "game/state/ad_service_settings.h"
#include "game/state/boost_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_sources.h"

// For an advertisement. Each tap counts for the day, whether he watches it or not.
struct AdOffer
{
    OfferType type;
    PanelID panel;
    int UserCoreData::*openedToday;
    std::optional<MansionRoomType> room; // that makes what it brings; without one it belongs to the city
};

static const AdOffer adOffers[] = {
    {OfferType::City_FreeCash, UIPanelIds::WatchAd_FreeCash, &UserCoreData::HUDOffersSeenToday_FreeCash, {}},
    {OfferType::City_IncomeBoost,
     UIPanelIds::WatchAd_BoostCityIncome,
     &UserCoreData::HUDOffersSeenToday_IncomeBoost,
     {}},
    {OfferType::Mansion_FreeRoses, UIPanelIds::FreeRoses, &UserCoreData::HUDOffersSeenToday_FreeRoses,
     MansionRoomType::Garden},
    {OfferType::Mansion_FreeCoffee, UIPanelIds::FreeCoffee, &UserCoreData::HUDOffersSeenToday_FreeCoffee,
     MansionRoomType::Library},
    {OfferType::Mansion_FreeComponents, UIPanelIds::FreeTools, &UserCoreData::HUDOffersSeenToday_FreeComponents,
     MansionRoomType::Armory},
};

// For play money
struct PurchaseOffer
{
    OfferType type;
    PanelID panel;
    bool (*isAvailable)();
    void (*show)(IPopupOffer&);
};

// It isn't sold again while it runs.
static bool IsBoostForSale(BoostType boost)
{
    return SaveGameService::SaveData().CityData.CityIndex > 0 && !Service::Get<BoostService>().IsBoostActive(boost);
}

static const PurchaseOffer purchaseOffers[] = {
    {OfferType::IAP_StarterPack, UIPanelIds::Offer_StarterPack,
     []
     {
         return SettingsAssets::Get<AdServiceSettings>()->starterPack.IsEnabled && IStarterPacks::Active &&
                IStarterPacks::Active->StarterPackAvailable();
     },
     [](IPopupOffer& panel) { panel.ShowStarterPacks(); }},
    {OfferType::IAP_OfflineEarnings, UIPanelIds::Offer_MiscPack,
     [] { return IsBoostForSale(BoostType::IAP_OfflineEarningsCap); },
     [](IPopupOffer& panel) { panel.ShowMiscPack(MiscRewards::OfflineEarningsCapMultiplier); }},
    {OfferType::IAP_IncomeBoost, UIPanelIds::Offer_MiscPack,
     [] { return IsBoostForSale(BoostType::IAP_BuildingIncome); },
     [](IPopupOffer& panel) { panel.ShowMiscPack(MiscRewards::BuildingIncomeMultiplier); }},
};

template <class Row, size_t count>
static const Row* Find(const Row (&table)[count], OfferType offer)
{
    return UvUtils::Find(table, [offer](const Row& row) { return row.type == offer; });
}

static bool IsAvailable(const AdOffer& ad)
{
    const bool isHere = ad.room ? MansionSceneState::SceneActive : CitySceneState::SceneActive;
    const auto terms = isHere && IAdOffers::Active ? IAdOffers::Active->TermsOf(ad.type) : std::nullopt;
    if (!terms)
        return false;
    if (ad.type == OfferType::City_IncomeBoost && Service::Get<BoostService>().IsBoostActive(BoostType::CityIncome))
        return true; // its panel tells how long it runs
    const UserCoreData& save = AdService::SaveOfToday();
    const MansionRoomData* room = ad.room ? MansionService::GetRoomData(*ad.room) : nullptr;
    return save.CityData.CityIndex + 1 >= terms->levelToStartShowing && save.*ad.openedToday < terms->dailyLimit &&
           (!ad.room || (room && room->level > 0));
}

bool HudOffers::IsAvailable(OfferType offer)
{
    if (const AdOffer* ad = Find(adOffers, offer))
        return ::IsAvailable(*ad);
    const PurchaseOffer* purchase = Find(purchaseOffers, offer);
    return purchase && purchase->isAvailable();
}

void HudOffers::Open(OfferType offer, Callback<void(bool hasWatched)> whenAnswered)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    if (const AdOffer* ad = Find(adOffers, offer))
    {
        ++(AdService::SaveOfToday().*ad->openedToday);
        if (auto* panel = panels.Show(ad->panel).GetObject().Find<IWatchAdPanel>())
            panel->ShowOffer(offer, std::move(whenAnswered));
    }
    else if (const PurchaseOffer* purchase = Find(purchaseOffers, offer))
    {
        if (auto* panel = panels.Show(purchase->panel).GetObject().Find<IPopupOffer>())
            purchase->show(*panel);
    }
}
