#pragma once

#include "engine/core/callback.h"
#include "game/records/loc_id.h"
#include "game/store/reward_bundle.h"
#include "game/ui/texts/loc_struct.h"

// What is sold for gold: an entry of content/settings/HardCurrencyProducts.json.
struct HardCurrencyProduct
{
    static void Describe(Class<HardCurrencyProduct>& c);

    static const HardCurrencyProduct* Find(std::string_view id);        // null: there is none
    static const HardCurrencyProduct* FindOnShelf(std::string_view id); // or the one that has taken its place

    LocStruct Title() const;                            // "4 hours of cash"
    std::string Amount() const;                         // in its title: hours, or silver coins
    std::string IconOf(const RewardBundle& sold) const; // cards show their own
    bool IsUnlocked() const;                            // in the player's city

    // What a shelf that changes its goods and prices sells in place of the usual
    struct Terms
    {
        std::optional<double> cost;
        std::optional<RewardBundle> bundle;
        std::optional<LocStruct> title;
        bool isTimedStorePurchase = false;
        Callback<void()> whenPaid;
    };
    // Asks once. Then the price is paid, the things are his, and both are saved, before he sees them.
    void Purchase() const { Purchase(Terms()); }
    void Purchase(const Terms& terms) const;

    std::string id;
    RewardBundle rewardBundle;
    std::string icon;
    glm::vec4 halo{0}; // the light behind it while it is there today only
    LocID titleLocId;
    LocID descriptionLocId;
    int hardCurrencyCost = 0;
    int unlocksAtLevel = 1;    // a city's number
    bool isAlwaysSold = false; // at this rate: there is nothing special about it today unless it is cheaper
    ReplacedProduct replaces;
};

class HardCurrencyProducts : public Object
{
public:
    static void Describe(Class<HardCurrencyProducts>& c);

    std::vector<HardCurrencyProduct> products;
};
