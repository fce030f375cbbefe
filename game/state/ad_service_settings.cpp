/*
 * Lists by name the fields of the advertisement settings and of their nested groups, and finds the
 * offer that belongs to a currency. The defaults stand with the members in the class.
 */
#include "game/state/ad_service_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "game/framework/helpers/game_exception.h"

DESCRIBE(AdServiceSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(rewardedVideoCurrencyMultiplier, freeCash, freeRoses, freeCoffee, freeTools, starterPack, freeCaseMinutes,
           minCityToShowInterstitials, trafficRewards);
}

DESCRIBE(AdServiceSettings::FreeCashSettings)
{
    FIELDS(IsEnabled, levelToStartShowing, minutesOfIncome, ShowDuration, IntialTimeBetweenOffer);
}

DESCRIBE(AdServiceSettings::StarterPackSettings)
{
    FIELDS(IsEnabled, Duration);
}

DESCRIBE(AdServiceSettings::AdRewardSettings)
{
    FIELDS(RewardType, BriefcaseType, CurrencyType, PayoutType, CurrencyAmount, MinutesOfIncome, DoubleCost,
           Probability);
}

// The reference points into these settings and mustn't outlive them. CurrencyTypes::Hard has no
// offer, so callers have to keep it away from here or catch the exception.
const AdServiceSettings::FreeCashSettings& AdServiceSettings::FreeMoney(CurrencyTypes currency) const
{
    switch (currency)
    {
    case CurrencyTypes::Soft:
        return freeCash;
    case CurrencyTypes::Capo:
        return freeRoses;
    case CurrencyTypes::Perk:
        return freeCoffee;
    case CurrencyTypes::Weapon:
        return freeTools;
    default:
        throw GameException("No commercial pays " + ToText(currency));
    }
}
