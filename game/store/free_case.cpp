/*
 * Hands out a Silver case on a timer that lives in the save. TimeLeft and Open both reach the
 * timer through Saved, which finds or makes its entry and corrects it in place. OpenForCommercial
 * leaves the timer alone, so a commercial doesn't put off the next free case.
 */
#include "game/store/free_case.h"

#include "game/ads/ad_service.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

static DateTime NextAfter(DateTime now)
{
    return now + TimeSpan::FromMinutes(AdService::Settings().freeCaseMinutes);
}

// The clock may have been ahead when it was noted: nobody waits longer than from one to the next.
static TimedAdProduct& Saved(DateTime now)
{
    static const std::string name = "Rewarded Ad Silver Briefcase";
    std::vector<TimedAdProduct>& products = SaveGameService::SaveData().timedAdProducts;
    TimedAdProduct* known = UvUtils::Find(products, [](const auto& product) { return product.name == name; });
    TimedAdProduct& product = known ? *known : products.emplace_back(TimedAdProduct{.name = name});
    // A new entry has time 0 and is due at once. With a wait of 60 minutes, a time noted 300
    // minutes ahead is cut to 60 from now, while one 20 minutes ahead stays.
    product.time = std::min(product.time, NextAfter(now).ticks);
    return product;
}

TimeSpan FreeCase::TimeLeft()
{
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    return {std::max<std::int64_t>(0, Saved(now).time - now.ticks)};
}

void FreeCase::Open()
{
    if (!IsDue())
        return;
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    // Set before the case opens, so that another call straight after it finds the wait already
    // running.
    Saved(now).time = NextAfter(now).ticks;
    CaseReveal::OpenBriefcases({RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Silver)});
}

void FreeCase::OpenForCommercial()
{
    CaseReveal::OpenBriefcases({RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Silver)}, true);
}
