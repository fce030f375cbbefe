/*
 * Keeps a shelf of discounted goods in the save and sells them for hard currency. Offers is the
 * way in: it turns each saved item into an offer, or has Draw fill the shelf anew when it is out
 * of date, belongs to another city or holds something unknown. Draw keeps the old shelf at hand so
 * that DrawFrom can prefer other products and PutOnShelf other people. Whoever is chosen for a
 * product's cards is saved beside the items, and OfferOf writes the name into a copy of the
 * bundle. A purchase is marked in the save, not in the offer.
 */
#include "game/store/timed_store.h"

#include "engine/scene/settings_assets.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/generic_save_data.h"
#include "game/state/time_service.h"
#include "game/store/timed_store_settings.h"

static UserCoreData& Save()
{
    return SaveGameService::SaveData();
}

static const TimedStoreItemSettings& Settings()
{
    return *SettingsAssets::Get<TimedStoreItemSettings>();
}

// What he can use

template <class Item>
static std::vector<std::string> WhoeverLacksCards(Rarity rarity)
{
    // Characters, weapons and perks have keys of different types, but the save keeps the chosen
    // one as text for all three.
    std::vector<std::string> ids;
    for (const auto& key : InventoryService::WhoeverLacksCards<Item>(rarity))
        ids.push_back(ToText(key));
    return ids;
}

// Nobody buys half of somebody who joins for nothing a few days later, as long as there is anybody else.
static std::vector<std::string> PeopleForSale(Rarity rarity)
{
    std::vector<std::string> all = WhoeverLacksCards<CharacterData>(rarity), others = all;
    // A promised character who already has his capo isn't held back, since his cards are of use at
    // once.
    auto willJoin = [](const std::string& id) {
        return Service::Get<CharacterDataService>().IsPromised(id) &&
               !Service::Get<CapoService>().GetCapoOfCharacter(id);
    };
    std::erase_if(others, willJoin);
    return others.empty() ? all : others;
}

// Whose cards may be meant by a bundle that has some of anybody's. None when it has no cards.
static std::vector<std::string> Candidates(const RewardBundle& bundle)
{
    // The first kind that has cards decides, and of it the first entry. This fits Name, which
    // leaves one entry of a kind.
    if (!bundle.CapoCards.empty())
        return PeopleForSale(bundle.CapoCards[0].rarity);
    if (!bundle.WeaponCards.empty())
        return WhoeverLacksCards<WeaponData>(bundle.WeaponCards[0].rarity);
    if (!bundle.PerkCards.empty())
        return WhoeverLacksCards<PerkData>(bundle.PerkCards[0].rarity);
    return {};
}

static bool CanUse(const RewardBundle& bundle)
{
    // Candidates is empty both for a bundle without cards and for one whose cards nobody needs.
    // This flag tells them apart, so that the first can still be sold.
    const bool isOfCards = !bundle.CapoCards.empty() || !bundle.WeaponCards.empty() || !bundle.PerkCards.empty();
    // Every token reward in the bundle must still be needed. A bundle without tokens passes, as
    // all_of is true for an empty list.
    auto lacksTokens = [](const RarityReward& tokens) { return InventoryService::MissingTokens(tokens.rarity) > 0; };
    return bundle.HasItsRooms() && (!isOfCards || !Candidates(bundle).empty()) &&
           std::ranges::all_of(bundle.CapoTokens, lacksTokens);
}

// Drawing

// What lay there before
struct OldShelf
{
    std::vector<TimedStoreItem> items;
    OrderedMap<std::string, std::string> specifics; // whose cards they were

    bool Had(const HardCurrencyProduct& product) const
    {
        return UvUtils::Exists(items, [&](const TimedStoreItem& item) { return item.name == product.id; });
    }
};

static void PutOnShelf(const HardCurrencyProduct& product, const OldShelf& old)
{
    // The discount is rolled once and saved, so the price stays the same however often the shelf
    // is opened.
    Save().TimedStoreItems.push_back(
        {.name = product.id,
         .active = true,
         .normalizedDiscount = Settings().RollItemDiscount_Normalized(product.isAlwaysSold)});
    std::vector<std::string> candidates = Candidates(product.rewardBundle);
    // Somebody other than last time is meant, if there is a choice. A sole candidate stays, so the
    // list can't run empty here.
    if (candidates.size() > 1)
        std::erase(candidates, UvUtils::GetOrDefault(old.specifics, product.id));
    if (!candidates.empty())
        Save().TimedStoreItems_RandomToSpecifics[product.id] = UvUtils::GetRandom(candidates);
}

// What wasn't there before comes first.
static void DrawFrom(const std::vector<TimedStorePoolItem>& pool, int places, const OldShelf& old)
{
    // The first round draws from new products, and the second fills the places still free with old
    // ones. With 3 places and 2 usable new products, one old product returns.
    for (bool isOld : {false, true})
    {
        std::vector<TimedStorePoolItem> goods = pool;
        auto isUnwanted = [&](const TimedStorePoolItem& item)
        {
            const HardCurrencyProduct* product = HardCurrencyProduct::FindOnShelf(item.Product);
            // The test for null stands before the uses of the product, which depend on it.
            return item.PercentChance <= 0 || !product || !CanUse(product->rewardBundle) || old.Had(*product) != isOld;
        };
        std::erase_if(goods, isUnwanted);
        for (; places > 0 && !goods.empty(); --places)
        {
            const int drawn = UvUtils::GetWeightedRandomIndex(goods, &TimedStorePoolItem::PercentChance);
            PutOnShelf(*HardCurrencyProduct::FindOnShelf(goods[size_t(drawn)].Product), old);
            // Without this the same entry could be drawn twice. The other weights then share the
            // chance: of 50, 30 and 20, once the 50 is gone, the 30 has 60 percent.
            goods.erase(goods.begin() + drawn);
        }
    }
}

static const std::string cityOfShelf = "TimedStoreCity"; // for which it was drawn

static void Draw()
{
    const int city = Save().CityData.CityIndex;
    // There must be a pool for the city. Both callers, Offers and Refresh, make sure of it with
    // IsOpen.
    const TimedStorePool& pools = *Settings().GetPoolDataAtCityIndex(city);
    // Both lists leave the save here, so PutOnShelf starts with an empty shelf while the old one
    // is still known.
    const OldShelf old{std::exchange(Save().TimedStoreItems, {}),
                       std::exchange(Save().TimedStoreItems_RandomToSpecifics, {})};
    DrawFrom(pools.ItemPool_Primary, Settings().totalConcurentItems_PrimaryPool, old);
    DrawFrom(pools.ItemPool_Secondary, Settings().totalConcurentItems_SecondaryPool, old);
    DrawFrom(pools.ItemPool_Tertiary, Settings().totalConcurentItems_TertiaryPool, old);
    Save().TimedStoreItems_RefreshTime = Service::Get<TimeService>().TimeUTC().ticks;
    GenericSaveData::SetInt(cityOfShelf, city);
    SaveGameService::SaveGame();
}

// What lies there

template <class Item, class CardReward, class Key>
static bool Name(std::vector<CardReward>& cards, Key CardReward::*key, const Key& chosen)
{
    // A bundle without cards of this kind has nothing to name and counts as known, so three calls
    // in a row can check any bundle.
    if (cards.empty())
        return true;
    cards.resize(1);
    cards[0].isRandom = false;
    cards[0].*key = chosen;
    return InventoryService::FindCard<Item>(chosen) != nullptr;
}

// None when the game no longer knows the thing, or whose cards it is.
static std::optional<TimedStoreOffer> OfferOf(const TimedStoreItem& item)
{
    const HardCurrencyProduct* product = HardCurrencyProduct::Find(item.name);
    if (!product)
        return std::nullopt;
    const std::string chosen = UvUtils::GetOrDefault(Save().TimedStoreItems_RandomToSpecifics, item.name);
    // A copy, because Name changes the cards and the product must keep its random ones for later
    // draws.
    RewardBundle bundle = product->rewardBundle;
    // The text is also parsed when the bundle has no perks and it names something else; value_or
    // keeps that from throwing.
    const bool isKnown =
        Name<CharacterData>(bundle.CapoCards, &CapoCardReward::capoId, chosen) &&
        Name<WeaponData>(bundle.WeaponCards, &WeaponCardReward::weaponId, chosen) &&
        Name<PerkData>(bundle.PerkCards, &PerkCardReward::id, PerkUtils::TryParseId(chosen).value_or(PerkId::None));
    if (!isKnown)
        return std::nullopt;
    // The discount is the part of the price that remains: 50 at 0.75 is 37.5, which is rounded to
    // 38.
    return TimedStoreOffer{.product = product,
                           .bundle = std::move(bundle),
                           .discount = item.normalizedDiscount,
                           .price = std::round(product->hardCurrencyCost * item.normalizedDiscount),
                           .isSold = item.purchased};
}

// One unreadable item makes the whole shelf invalid, so it is drawn anew rather than shown with a
// gap. An empty shelf is valid and gives an empty list.
static std::optional<std::vector<TimedStoreOffer>> ReadOffers()
{
    std::vector<TimedStoreOffer> offers;
    for (const TimedStoreItem& item : Save().TimedStoreItems)
        if (auto offer = OfferOf(item))
            offers.push_back(std::move(*offer));
        else
            return std::nullopt;
    return offers;
}

bool TimedStore::IsOpen()
{
    return Settings().GetPoolDataAtCityIndex(Save().CityData.CityIndex);
}

std::vector<TimedStoreOffer> TimedStore::Offers()
{
    if (!IsOpen())
        return {};
    // The time isn't compared with today's date. It counts as valid until StartNewDay sets it to
    // 0.
    const bool isOfToday = Save().TimedStoreItems_RefreshTime != 0 &&
                           GenericSaveData::GetInt(cityOfShelf, -1) == Save().CityData.CityIndex;
    std::optional<std::vector<TimedStoreOffer>> offers;
    if (isOfToday)
        offers = ReadOffers();
    // A new draw replaces everything, along with the discounts and the marks of what was sold. The
    // shelf is then read a second time.
    if (!offers)
        Draw();
    return offers ? std::move(*offers) : ReadOffers().value();
}

// Buying

RewardObject TimedStoreOffer::Promise() const
{
    // The first reward stands for the whole bundle. An empty bundle would make at() throw.
    return RewardService::Promise(bundle.Contents()).at(0);
}

LocStruct TimedStoreOffer::Title() const
{
    const RewardObject promise = Promise();
    if (!promise.IsCard)
        return product->Title();
    return {product->titleLocId, {ToText(promise.Quantity), NameOf(*promise.CardDetails)}};
}

void TimedStoreOffer::Buy() const
{
    // The id is copied because the offer may be gone when the payment is through. The item is
    // looked up in the save then, and if it has left the shelf, nothing is marked.
    auto markAsSold = [name = product->id]
    {
        auto isIt = [&](const TimedStoreItem& item) { return item.name == name; };
        if (TimedStoreItem* item = UvUtils::Find(Save().TimedStoreItems, isIt))
            item->purchased = true;
    };
    if (CurrencyService::CanAfford(CurrencyTypes::Hard, price, true))
        product->Purchase(
            {.cost = price, .bundle = bundle, .title = Title(), .isTimedStorePurchase = true, .whenPaid = markAsSold});
}

// Other goods

int TimedStore::RefreshesPerDay()
{
    return Settings().totalRefreshesPerDay;
}

int TimedStore::RefreshesLeft()
{
    // If the limit is set to 3 after he has refreshed 5 times, this gives 0 and not -2.
    return std::max(RefreshesPerDay() - Save().TimedStoreItems_ManualRefreshesToday, 0);
}

double TimedStore::RefreshCost()
{
    // The first refresh of a day is free. With a base of 10 the next ones cost 10, 20 and 30.
    return Settings().baseRefreshCost * Save().TimedStoreItems_ManualRefreshesToday;
}

bool TimedStore::Refresh()
{
    // Spend comes last because it takes the gold, so nothing is paid when the shelf is closed or
    // no refresh is left. The count goes up afterwards, as the cost depends on it.
    if (!IsOpen() || RefreshesLeft() == 0 ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, RefreshCost(), "timed_store_refresh"))
        return false;
    ++Save().TimedStoreItems_ManualRefreshesToday;
    Draw();
    return true;
}

void TimedStore::StartNewDay()
{
    // The shelf isn't drawn here but when Offers is next called. Until then the old items stay in
    // the save, and that draw uses them to prefer something else.
    Save().TimedStoreItems_ManualRefreshesToday = 0;
    Save().TimedStoreItems_RefreshTime = 0;
    SaveGameService::SaveGame();
}
