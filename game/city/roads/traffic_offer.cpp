/*
 * Turns one reward from the settings into an offer and pays it out once or twice. Draw picks a
 * reward by chance, and the constructor copies what counts from it, so the offer lives on without
 * the settings. A watched commercial and BuyDouble both end in the private Pay, which marks the
 * offer as taken.
 */
#include "game/city/roads/traffic_offer.h"

#include "engine/core/random.h"
#include "game/ads/ad_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/user_core_data.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <algorithm>

// Minutes of income are cash, whatever else stands beside them.
TrafficOffer::TrafficOffer(const Reward& reward)
    : currency(reward.CurrencyType), amount(reward.CurrencyAmount), doubleCost(reward.DoubleCost)
{
    if (reward.RewardType == AdRewardType::Briefcase)
        briefcase = reward.BriefcaseType;
    else if (reward.PayoutType == CashPayoutType::MinutesOfIncome)
    {
        currency = CurrencyTypes::Soft;
        // Reckoned once: the offer keeps this amount even if the income changes later.
        amount = reward.MinutesOfIncome * CityIncome::CurrencyPerMinute_NonZero;
    }
}

const TrafficOffer::Reward& TrafficOffer::Pick(const std::vector<Reward>& rewards, float percent)
{
    // With 50, 30 and 15, a percent of 60 becomes 10, then -20: the second is picked. 97 ends at
    // 2, so the first gets it as the most probable. The list must not be empty.
    for (const Reward& reward : rewards)
        if ((percent -= reward.Probability) <= 0)
            return reward;
    return *std::ranges::max_element(rewards, {}, &Reward::Probability);
}

std::shared_ptr<TrafficOffer> TrafficOffer::Draw()
{
    const float percent = SharedRandom().Float(0, 100);
    return std::make_shared<TrafficOffer>(Pick(AdService::Settings().trafficRewards, percent));
}

bool TrafficOffer::IsOpen() const
{
    return !isTaken && !AdService::HasRewardedVideoLimitBeenReached(PlacementId::CITY_REWARDED_TRAFFIC);
}

bool TrafficOffer::CanBeDoubled() const
{
    return briefcase || currency != CurrencyTypes::Hard;
}

BundleRevealData TrafficOffer::Contents(int times) const
{
    return briefcase ? RewardBundles::Cases(*briefcase, times) : RewardBundles::Money(currency, amount * times);
}

std::string TrafficOffer::Picture() const
{
    if (!briefcase && currency == CurrencyTypes::Soft)
        return Constants().GetSoftCurrencyBundleIconAddress(amount);
    return RewardService::Promise(Contents()).front().CardDetails->IconAddress();
}

std::string TrafficOffer::Amount() const
{
    return "+" + UvUtils::AbbreviatedString(briefcase ? 1 : amount);
}

// Whatever he takes is one of today's.
bool TrafficOffer::BuyDouble(std::optional<glm::vec2> from)
{
    // IsOpen comes first, so no gold is spent on an offer that is closed.
    if (!IsOpen() ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, doubleCost, "watch_ad_claim_with_currency"))
        return false;
    ++AdService::SaveOfToday().RewardedVideoDailyWatchCounts[PlacementId::CITY_REWARDED_TRAFFIC];
    Pay(2, from);
    return true;
}

void TrafficOffer::Pay(int times, std::optional<glm::vec2> from)
{
    // Before the payout, so that IsOpen says no while it runs. IsOpen isn't asked here: a
    // commercial that has been watched is paid even if the limit was reached meanwhile.
    isTaken = true;
    Service::Get<RewardService>().Pay(Contents(times), {.name = "RewardedTraffic", .from = from, .kind = "Ad"});
}
