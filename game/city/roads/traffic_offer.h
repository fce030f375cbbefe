#pragma once

#include "game/records/bundle_reveal_data.h"
#include "game/state/ad_service_settings.h"

#include <glm/vec2.hpp>

// What a golden car brings: for a commercial, or twice for gold. Whoever has tapped the car keeps its offer, also when
// it has gone or others have come.
class TrafficOffer
{
public:
    using Reward = AdServiceSettings::AdRewardSettings;

    explicit TrafficOffer(const Reward& reward);
    static std::shared_ptr<TrafficOffer> Draw();
    // By its percentage; whatever is missing to a hundred goes to the most probable one.
    static const Reward& Pick(const std::vector<Reward>& rewards, float percent);

    std::string Picture() const;
    std::string Amount() const; // "+36.0K"
    bool IsOpen() const;        // he may still take it; what he has watched or paid for is his in any case
    bool CanBeDoubled() const;  // gold for gold is no offer
    double DoubleCost() const { return doubleCost; }
    void Pay(std::optional<glm::vec2> from) { Pay(1, from); } // he has watched a commercial
    bool BuyDouble(std::optional<glm::vec2> from);            // false when he can't pay

private:
    void Pay(int times, std::optional<glm::vec2> from);
    BundleRevealData Contents(int times = 1) const;

    std::optional<EBriefcaseType> briefcase; // or money:
    CurrencyTypes currency;
    double amount;
    double doubleCost;
    bool isTaken = false;
};
