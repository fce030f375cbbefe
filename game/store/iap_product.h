#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enum_names.h"
#include "engine/loop/task.h"
#include "game/framework/helpers/generic_mapping.h"
#include "game/framework/start/build_switches.h"
#include "game/records/loc_id.h"
#include "game/store/reward_bundle.h"

#include <map>
#include <memory>
#include <optional>

ENUM(ProductType, Consumable, NonConsumable, Subscription);

// What is granted here and not by the back end, such as what a subscription switches on as long as it runs.
class RewardBase : public Object
{
public:
    virtual bool CanApplyReward() const = 0;
    virtual bool CanRescindReward() const = 0;
    virtual Task<bool> ApplyReward() = 0;
    virtual Task<bool> RescindReward() = 0;
};

struct ProductMetaData
{
    static void Describe(Class<ProductMetaData>& c);

    std::string icon;
    LocID title;
    LocID description;
    std::string currencyCode;
    float price = 0;         // 4.99
    std::string priceString; // as the platform's store writes it
};

// What is sold for play money: an entry of content/settings/ProductCatalogue.json. The platform's store has its price.
struct IAPProduct
{
    static void Describe(Class<IAPProduct>& c);

    // Name and picture are ours, the price is the one that counts now.
    const ProductMetaData& GetOverridableMetaData() const { return overrideMetaData ? *overrideMetaData : metaData; }
    // With transplantOverNull, what is blank stays as it was; the price never does.
    void SetOverrideMetaData(ProductMetaData live, bool transplantOverNull);
    void ResetData() { overrideMetaData.reset(); }

    bool IsProductEnabledForPlatform(PlatformFlags platform) const;
    const std::string& GetProductIdForPlatform(PlatformFlags platform) const; // by which the platform's store knows it
    void SetProductIdForPlatform(PlatformFlags platform, std::string id);     // an empty one: the general id again

    std::string generalProductId;
    ProductType productType = ProductType::Consumable;
    ProductMetaData metaData;
    double discount = 0;                  // 0.5: it was twice as dear
    RewardBundle rewardBundle;            // what a tile promises; it comes from the back end
    std::vector<Ref<RewardBase>> rewards; // and what is granted beside it
    ReplacedProduct replaces;
    bool enabled = true;
    PlatformFlags supportedPlatforms = PlatformFlags::Everything;
    std::vector<GenericMapping<PlatformFlags, std::string>> platformProductId; // where it isn't the general one
    std::optional<ProductMetaData> overrideMetaData;                           // while the platform's store offers it
};

using ProductRef = std::shared_ptr<IAPProduct>;
std::string ToText(const IAPProduct& product); // for the log

// Its rewards, one after the other, as far as they can. False when one failed; the others are granted all the same.
Task<bool> ApplyProduct(ProductRef product);
Task<bool> RescindProduct(ProductRef product);

class ProductCatalogue : public Object
{
public:
    static void Describe(Class<ProductCatalogue>& c);

    ProductRef Find(std::string_view generalProductId) const;        // null: it has none of this id
    ProductRef FindOnShelf(std::string_view generalProductId) const; // or the one that has taken its place
    std::vector<ProductRef> GetProductsForPlatform(PlatformFlags platform) const;

    std::vector<ProductRef> products;
};

// The products that the platform's store really offers, each by its id there.
class StoreProducts
{
public:
    bool HasProduct(const IAPProduct& product) const { return !GetProductId(product).empty(); }
    std::string GetProductId(const IAPProduct& product) const; // empty: it isn't offered
    ProductRef GetProduct(const std::string& id) const;        // null: there is none
    const std::vector<std::pair<ProductRef, std::string>>& All() const { return offered; }

    void Clear() { offered.clear(); }
    void AddProduct(ProductRef product, std::string id); // in place of whatever had this id, or was this product

private:
    std::vector<std::pair<ProductRef, std::string>> offered;
};

// What the platform's store has written of a purchase.
struct StoreReceipt
{
    std::string orderId;
    std::string packageName;
    std::string productId;
    std::int64_t priceAmountMicros = 0;
    std::string priceCurrencyCode;
    DateTime orderDate;
    std::string rawReceipt;

    static const StoreReceipt Error; // in place of one that can't be read
};

struct StorePurchaseEventArgs
{
    ProductRef product;
    StoreReceipt receipt;
};

struct SubscriptionInfo
{
    bool isSubscribed = false;
    DateTime subscriptionEnd;
};
