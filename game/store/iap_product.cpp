/*
 * Finds products in a catalogue, matches them to platforms, lays live store data over their own
 * and gives or takes back their rewards. Platforms are bit flags, and one matches a set only when
 * all its bits are in it. ProductCatalogue searches by general id, while StoreProducts pairs each
 * offered product with one store id and looks up either from the other. ApplyProduct and
 * RescindProduct share one coroutine and differ in the reward methods they hand to it.
 */
#include "game/store/iap_product.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/ui/picture_index.h"
#include "game/framework/helpers/collections.h"
#include "game/ui/texts/loc_struct.h"

DESCRIBE(ProductMetaData)
{
    c.Field("icon", &ProductMetaData::icon, pictureName);
    FIELDS(title, description, currencyCode, price, priceString);
}

DESCRIBE(IAPProduct)
{
    FIELDS(generalProductId, productType, metaData, discount, rewardBundle, replaces, enabled, supportedPlatforms,
           platformProductId);
}

DESCRIBE(ProductCatalogue)
{
    FIELDS(products);
}

const StoreReceipt StoreReceipt::Error{"ERROR", "ERROR", "ERROR", -1, "ERROR", {}, "ERROR"};

std::string ToText(const IAPProduct& product)
{
    return product.GetProductIdForPlatform(runningPlatform);
}

void IAPProduct::SetOverrideMetaData(ProductMetaData live, bool transplantOverNull)
{
    // Read before the override is replaced at the end, as the old texts are needed to fill the
    // gaps.
    const ProductMetaData before = GetOverridableMetaData();
    auto keepIfBlank = [](std::string& text, const std::string& old)
    {
        // A text of nothing but spaces counts as blank, too.
        if (Trim(text).empty())
            text = old;
    };
    // Without this flag the live data is taken as it is, blanks included.
    if (transplantOverNull)
    {
        keepIfBlank(live.icon, before.icon);
        keepIfBlank(live.currencyCode, before.currencyCode);
        keepIfBlank(live.priceString, before.priceString);
        if (live.title == LocID())
            live.title = before.title;
        if (live.description == LocID())
            live.description = before.description;
    }
    overrideMetaData = std::move(live);
}

bool IAPProduct::IsProductEnabledForPlatform(PlatformFlags platform) const
{
    // With supported bits 011, platform 001 passes and 101 doesn't, because its upper bit is
    // lacking.
    return enabled && (supportedPlatforms & platform) == platform;
}

const std::string& IAPProduct::GetProductIdForPlatform(PlatformFlags platform) const
{
    // One mapping may serve several platforms. The first that covers the platform wins, and
    // without one the general id is used.
    const auto* own = UvUtils::Find(platformProductId,
                                    [platform](const auto& mapping) { return (mapping.key & platform) == platform; });
    return own ? own->value : generalProductId;
}

void IAPProduct::SetProductIdForPlatform(PlatformFlags platform, std::string id)
{
    // Takes the platform out of every mapping, so that the new one can't be hidden by an older
    // one. A key of 011 that loses 001 stays as 010 and keeps its id for the other platform.
    for (auto& mapping : platformProductId)
        mapping.key = mapping.key & ~platform;
    // Mappings that served no other platform are left with an empty key and go.
    std::erase_if(platformProductId, [](const auto& mapping) { return mapping.key == PlatformFlags::Empty; });
    // An empty id only removes the mapping, and the platform falls back to the general id.
    if (!id.empty())
        platformProductId.push_back({platform, std::move(id)});
}

// One that fails doesn't stop the others; one that throws does.
static Task<bool> ForRewards(ProductRef product, bool (RewardBase::*can)() const, Task<bool> (RewardBase::*run)(),
                             const char* problem)
{
    // Stays true when no reward can be run: a skipped slot is no failure. If the first of three
    // fails, the other two still run and the result is false.
    bool allDone = true;
    for (size_t slot = 0; slot < product->rewards.size(); ++slot)
    {
        // Takes its own reference, which keeps the reward alive while the coroutine is suspended.
        const Ref<RewardBase> reward = product->rewards[slot];
        if (!reward || !(*reward.*can)())
            continue;
        const bool isDone = co_await (*reward.*run)();
        if (!isDone)
            Log::Error(Format(problem, *product, reward->NameForLog(), slot));
        allDone = allDone && isDone;
    }
    co_return allDone;
}

Task<bool> ApplyProduct(ProductRef product)
{
    return ForRewards(std::move(product), &RewardBase::CanApplyReward, &RewardBase::ApplyReward,
                      "{0} was unable to apply the reward {1} (Slot: {2}) to the player");
}

Task<bool> RescindProduct(ProductRef product)
{
    return ForRewards(std::move(product), &RewardBase::CanRescindReward, &RewardBase::RescindReward,
                      "{0} was unable to rescind the reward {1} (Slot: {2}) from the player");
}

// Catalogues

ProductRef ProductCatalogue::Find(std::string_view generalProductId) const
{
    // The search looks into the entries without checking them, so the list must not hold null
    // ones.
    const ProductRef* found = UvUtils::Find(products, [generalProductId](const ProductRef& product)
                                            { return product->generalProductId == generalProductId; });
    return found ? *found : nullptr;
}

ProductRef ProductCatalogue::FindOnShelf(std::string_view generalProductId) const
{
    // The replacement goes before the product itself; the result is null when neither is there.
    const ProductRef* other = UvUtils::Find(products, [generalProductId](const ProductRef& product)
                                            { return product->replaces.IsNow(generalProductId); });
    return other ? *other : Find(generalProductId);
}

std::vector<ProductRef> ProductCatalogue::GetProductsForPlatform(PlatformFlags platform) const
{
    // Works on a copy, so the catalogue stays whole and its order is kept.
    std::vector<ProductRef> offered = products;
    std::erase_if(offered,
                  [platform](const ProductRef& product) { return !product->IsProductEnabledForPlatform(platform); });
    return offered;
}

std::string StoreProducts::GetProductId(const IAPProduct& product) const
{
    // Compares addresses, not ids: an equal copy of an offered product isn't found and gives an
    // empty text.
    const auto* entry = UvUtils::Find(offered, [&](const auto& entry) { return entry.first.get() == &product; });
    return entry ? entry->second : "";
}

ProductRef StoreProducts::GetProduct(const std::string& id) const
{
    const auto* entry = UvUtils::Find(offered, [&](const auto& entry) { return entry.second == id; });
    return entry ? entry->first : nullptr;
}

void StoreProducts::AddProduct(ProductRef product, std::string id)
{
    // Drops pairs that share either side, so that both lookups have one answer. With A sold as "x"
    // and B as "y", adding A as "y" removes both pairs and leaves just the new one.
    std::erase_if(offered, [&](const auto& entry) { return entry.first == product || entry.second == id; });
    offered.emplace_back(std::move(product), std::move(id));
}
