/*
 * Decides which products of the catalogue can be bought at the moment, judging by the start of
 * their ids, their rewards and the save. IsOnOffer holds the whole test, and Packs and
 * StarterPacks run the catalogue through it. NoteBought writes a bought pack into the save and
 * then asks StarterPacks again, so it has to come after the purchase. Nothing here writes the save
 * to disk; that is left to the caller.
 */
#include "game/store/store_offers.h"

#include "engine/scene/settings_assets.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/state/boost_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

static bool IsStarterPack(const IAPProduct& product)
{
    return product.generalProductId.starts_with("starter_");
}

static bool IsCityPack(const IAPProduct& product)
{
    return product.generalProductId.starts_with("city_pack_");
}

// None: it is no boost.
static BoostType BoostOf(const IAPProduct& product)
{
    const MiscRewards favour = product.rewardBundle.miscRewards;
    return favour == MiscRewards::BuildingIncomeMultiplier       ? BoostType::IAP_BuildingIncome
           : favour == MiscRewards::OfflineEarningsCapMultiplier ? BoostType::IAP_OfflineEarningsCap
                                                                 : BoostType::None;
}

// Two that replace each other are one offer.
static const std::string& OfferOf(const IAPProduct& product)
{
    return product.replaces.product.empty() ? product.generalProductId : product.replaces.product;
}

// Of several products that share an offer, the one that the catalogue names passes. If it names
// none, the product isn't held back here.
static bool IsOnShelf(const IAPProduct& product)
{
    const ProductRef onShelf = SettingsAssets::Get<ProductCatalogue>()->FindOnShelf(OfferOf(product));
    return !onShelf || onShelf->generalProductId == product.generalProductId;
}

bool StoreOffers::IsOnOffer(const IAPProduct& product)
{
    if (!IsOnShelf(product))
        return false;
    const UserCoreData& save = SaveGameService::SaveData();
    const RewardBundle& bundle = product.rewardBundle;
    // The save is asked about the offer's id and not the product's, since that is what NoteBought
    // stores.
    if (IsStarterPack(product))
        return save.StarterPackAvailable({&OfferOf(product), 1},
                                         [&bundle](const std::string&) { return bundle.IsAvailable(); });
    if (IsCityPack(product))
        return save.CityPackAvailable() && bundle.IsAvailable();
    if (bundle.miscRewards == MiscRewards::FreeRewardedAds)
        return !save.IAP_FreeRewardedAds;
    // A boost can't be bought again while it runs. A product that is neither pack nor boost has 0
    // seconds left and so is on offer.
    return SecondsLeft(product) == 0;
}

static std::vector<ProductRef> FindOffers(bool (*isWanted)(const IAPProduct&))
{
    // This is a copy, so erasing from it leaves the catalogue as it is.
    std::vector<ProductRef> found = SettingsAssets::Get<ProductCatalogue>()->products;
    std::erase_if(found, [isWanted](const ProductRef& product)
                  { return !isWanted(*product) || !StoreOffers::IsOnOffer(*product); });
    return found;
}

std::vector<ProductRef> StoreOffers::Packs()
{
    return FindOffers([](const IAPProduct& product) { return IsCityPack(product) || IsStarterPack(product); });
}

std::vector<ProductRef> StoreOffers::StarterPacks()
{
    return FindOffers(&IsStarterPack);
}

double StoreOffers::SecondsLeft(const IAPProduct& product)
{
    // An end that has passed, or one of 0, would give a negative number and counts as 0.
    if (IsStarterPack(product))
        return std::max(0.0, UvUtils::TicksToSeconds(SaveGameService::SaveData().starterPackOfferEndTime_Ticks -
                                                     Service::Get<TimeService>().TimeUTC().ticks));
    const BoostType type = BoostOf(product);
    return type == BoostType::None ? 0 : Service::Get<BoostService>().TimeLeft(type).TotalSeconds();
}

void StoreOffers::NoteBought(const IAPProduct& product)
{
    UserCoreData& save = SaveGameService::SaveData();
    if (!IsStarterPack(product) && !IsCityPack(product))
        return;
    // It must be a reference, or the new entry would go into a copy and not into the save.
    std::vector<std::string>& bought =
        IsStarterPack(product) ? save.purchasedStarterPacks : save.IAP_PurchasedCityPacks;
    // If "starter_b" replaces "starter_a", buying either stores "starter_a", and buying the other
    // adds no second entry.
    if (!UvUtils::Contains(bought, OfferOf(product)))
        bought.push_back(OfferOf(product));
    // This has to follow the entry above, which the availability check may need to see.
    if (StarterPacks().empty())
        save.starterPackOfferEndTime_Ticks = 0;
}
