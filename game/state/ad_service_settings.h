#pragma once

#include "engine/core/enum_names.h"
#include "game/backend/remote_settings_asset.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

#include <glm/vec2.hpp>
#include <vector>

ENUM(AdRewardType, Briefcase, Currency);
ENUM(CashPayoutType, Amount, MinutesOfIncome);

// What the game's advertisements and offers go by. How many there are a day stands in the table "Ad_List".
class AdServiceSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<AdServiceSettings>& c);

    // Money for a commercial, and the bubble that offers it
    struct FreeCashSettings
    {
        static void Describe(Class<FreeCashSettings>& c);

        bool IsEnabled = true;
        int levelToStartShowing = 2; // the number of a city
        float minutesOfIncome = 10;
        glm::vec2 ShowDuration{60, 90}; // seconds, from and to
        glm::vec2 IntialTimeBetweenOffer{90, 150};
    };

    struct StarterPackSettings
    {
        static void Describe(Class<StarterPackSettings>& c);

        bool IsEnabled = true; // its bubble at the city's edge
        float Duration = 10;   // minutes that it stays, from the beginning of their offer on
    };

    // What the golden car may bring
    struct AdRewardSettings
    {
        static void Describe(Class<AdRewardSettings>& c);

        AdRewardType RewardType = AdRewardType::Briefcase;
        EBriefcaseType BriefcaseType = EBriefcaseType::Common;
        CurrencyTypes CurrencyType = CurrencyTypes::Soft;
        CashPayoutType PayoutType = CashPayoutType::Amount;
        double CurrencyAmount = 0;
        double MinutesOfIncome = 0;
        double DoubleCost = 30; // gold, for twice as much
        float Probability = 0;  // percent
    };

    float rewardedVideoCurrencyMultiplier = 2; // of a won fight's money and cases
    FreeCashSettings freeCash, freeRoses, freeCoffee, freeTools;
    const FreeCashSettings& FreeMoney(CurrencyTypes currency) const; // of these; throws for any other currency
    StarterPackSettings starterPack;
    float freeCaseMinutes = 480;        // from one free case to the next
    int minCityToShowInterstitials = 3; // the number of a city
    std::vector<AdRewardSettings> trafficRewards;
};
