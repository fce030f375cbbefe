/*
 * Answers for each kind of offer whether it can be had now, and opens its panel. Offers for a
 * commercial and offers for play money have a table each, and a lookup tries the first before the
 * second. The rows for commercials share one set of rules, built from their money and room, while
 * each purchase row brings its own test and its own way to fill the panel. A new offer therefore
 * needs a row in one of the tables.
 */
#include "game/hud/offers/hud_offers.h"

#include "engine/scene/settings_assets.h"
#include "game/ads/ad_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/hud/panels/pnl_watch_ad.h"
#include "game/mansion/mansion_service.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_sources.h"

// For a commercial, as many a day as there are. More income is also sold for gold, so that bubble stays.
struct AdOffer
{
    OfferType type;
    PanelID panel;
    PlacementId placement;
    std::optional<CurrencyTypes> money;  // none: the income boost
    std::optional<MansionRoomType> room; // that makes it; without one it belongs to the city
};

static const AdOffer adOffers[] = {
    {OfferType::City_FreeCash, UIPanelIds::WatchAd_FreeCash, PlacementId::CITY_FREE_CASH, CurrencyTypes::Soft, {}},
    {OfferType::City_IncomeBoost, UIPanelIds::WatchAd_BoostCityIncome, PlacementId::CITY_INCOME_BOOST, {}, {}},
    {OfferType::Mansion_FreeRoses, UIPanelIds::FreeRoses, PlacementId::MANSION_FREE_ROSES, CurrencyTypes::Capo,
     MansionRoomType::Garden},
    {OfferType::Mansion_FreeCoffee, UIPanelIds::FreeCoffee, PlacementId::MANSION_FREE_COFFEE, CurrencyTypes::Perk,
     MansionRoomType::Library},
    {OfferType::Mansion_FreeComponents, UIPanelIds::FreeTools, PlacementId::MANSION_FREE_TOOLS, CurrencyTypes::Weapon,
     MansionRoomType::Armory},
};

// For play money
struct PurchaseOffer
{
    OfferType type;
    PanelID panel;
    // Plain function pointers, so the lambdas in the table can't capture anything.
    bool (*isAvailable)();
    void (*show)(IPopupOffer&);
};

// It isn't sold again while it runs.
static bool IsBoostForSale(BoostType boost)
{
    return Openings::IsOpen(Feature::IncomeForPlayMoney) && !Service::Get<BoostService>().IsBoostActive(boost);
}

// The store may have them for longer.
static bool IsStarterPackShown()
{
    const AdServiceSettings::StarterPackSettings& settings = SettingsAssets::Get<AdServiceSettings>()->starterPack;
    // The save holds when the pack was last shown, and the setting is in minutes: shown at 12:00
    // with a duration of 60, the bubble is there until just before 13:00.
    const std::int64_t end =
        SaveGameService::SaveData().starterPackHUDOfferLastShowTime_Ticks + UvUtils::MinutesToTicks(settings.Duration);
    // Active is tested before it is asked, as there may be no starter packs at all.
    return settings.IsEnabled && Service::Get<TimeService>().TimeUTC().ticks < end && IStarterPacks::Active &&
           IStarterPacks::Active->StarterPackAvailable();
}

static const PurchaseOffer purchaseOffers[] = {
    {OfferType::IAP_StarterPack, UIPanelIds::Offer_StarterPack, &IsStarterPackShown,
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
    // Gives null if the table has no such row, which is how the callers tell the two kinds apart.
    return UvUtils::Find(table, [offer](const Row& row) { return row.type == offer; });
}

// Whether it is on, and from which city on.
static std::pair<bool, int> TermsOf(const AdOffer& ad)
{
    // A row without money is the income boost, whose settings lie apart from those of free money.
    if (!ad.money)
        return {AdService::CityIncomeBoostSettings().isEnabled, Openings::CityOf(Feature::IncomeBoost)};
    const auto& money = AdService::Settings().FreeMoney(*ad.money);
    return {money.IsEnabled, money.levelToStartShowing};
}

static bool IsAvailable(const AdOffer& ad)
{
    // A row with a room counts only in the mansion, one without only in the city.
    const bool isHere = ad.room ? MansionSceneState::SceneActive : CitySceneState::SceneActive;
    const auto [isOn, firstCity] = TermsOf(ad);
    if (!isHere || !isOn)
        return false;
    // Comes before the check of the city reached, so a boost that is already running keeps its
    // bubble in any case.
    if (!ad.money && Service::Get<BoostService>().IsBoostActive(BoostType::CityIncome))
        return true; // its panel tells how long it runs
    const MansionRoomData* room = ad.room ? MansionService::GetRoomData(*ad.room) : nullptr;
    // The daily limit holds for free money only. An offer with a room also needs that room built:
    // no data or level 0 means it isn't there yet.
    return Openings::HasReached(firstCity) &&
           (!ad.money || !AdService::HasRewardedVideoLimitBeenReached(ad.placement)) &&
           (!ad.room || (room && room->level > 0));
}

bool HudOffers::IsAvailable(OfferType offer)
{
    // The leading colons are needed: inside HudOffers the bare name would find only the function
    // that takes an OfferType.
    if (const AdOffer* ad = Find(adOffers, offer))
        return ::IsAvailable(*ad);
    const PurchaseOffer* purchase = Find(purchaseOffers, offer);
    return purchase && purchase->isAvailable();
}

const AdServiceSettings::FreeCashSettings& HudOffers::TimesOf(OfferType offer)
{
    // Only for offers of free money. A purchase has no row here, and for the income boost value()
    // throws, so neither may be among the bubbles that take turns.
    return AdService::Settings().FreeMoney(Find(adOffers, offer)->money.value());
}

PlacementId HudOffers::PlacementOf(OfferType offer)
{
    const AdOffer* ad = Find(adOffers, offer);
    return ad ? ad->placement : PlacementId::NONE;
}

void HudOffers::Open(OfferType offer, Callback<void(bool hasWatched)> whenAnswered)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // The callback goes to the panel of a commercial. A purchase doesn't report back, so
    // whenAnswered isn't called for it.
    if (const AdOffer* ad = Find(adOffers, offer))
        panels.Show(ad->panel).GetObject().Need<WatchAdPanel>().SetInteractionCallback(std::move(whenAnswered));
    else if (const PurchaseOffer* purchase = Find(purchaseOffers, offer))
    {
        // Two purchase offers share the same panel, so it has to be told after opening which pack
        // to show.
        if (auto* panel = panels.Show(purchase->panel).GetObject().Find<IPopupOffer>())
            purchase->show(*panel);
    }
}
