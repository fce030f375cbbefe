#include "game/state/ad_service_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"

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
    FIELDS(RewardType, BriefcaseType, CurrencyType, PayoutType, CurrencyAmount, MinutesOfIncome, Probability);
}
