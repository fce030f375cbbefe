/*
 * Keeps timed boosts in the save game and works out what they do to income. Each type has one
 * record with a start and a duration in ticks; GetOrAddBoost makes it on demand, so other methods
 * needn't deal with a missing one. AddBoost lengthens the duration up to a maximum. IsBoostActive
 * compares the clock with activeBoosts and fires an event when a boost has begun or run out;
 * OnUpdate repeats this for the active ones, and OnUserLoggedIn rebuilds the list from the save.
 */
#include "game/state/boost_service.h"

#include "engine/core/value_types.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <algorithm>
#include <cmath>
#include <set>

DESCRIBE(BoostSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(isEnabled, levelToStartShowing, type, minutesPerBoost, maxMinutes, amount, cooldownMinutes);
}

DESCRIBE(MultiTierBoostSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(isEnabled, type, levelToStartShowing, cooldownMinutes, goldCostToMaxOutTimer, boostTiers);
}

DESCRIBE(MultiTierBoostSettings::BoostTierSettings)
{
    FIELDS(minutesPerBoost, maxMinutes, boostMultiplier);
}

DESCRIBE(BoostService)
{
    c.Extends<Component, IServiceStandard>();
}

int MultiTierBoostSettings::MaxMinutes() const
{
    int sum = 0;
    for (const BoostTierSettings& tier : boostTiers)
        sum += tier.maxMinutes;
    return sum;
}

const MultiTierBoostSettings::BoostTierSettings*
MultiTierBoostSettings::GetBoostTierSettingsFromActiveMinutes(int minutes) const
{
    int sum = 0;
    // The sum grows as the tiers are passed, so they must be visited in order. With tiers of 60
    // and 120 minutes, 59 gives the first, 60 the second, and 180 none.
    return UvUtils::Find(boostTiers, [&](const BoostTierSettings& tier) { return (sum += tier.maxMinutes) > minutes; });
}

// Records

std::int64_t BoostService::Now() const
{
    return Service::Get<TimeService>().TimeUTC().ticks;
}

static std::int64_t End(const Boost& boost)
{
    return boost.time->start + boost.time->duration;
}

// One that lies in the future begins now: the clock has been put right since.
BoostService::BoostRef BoostService::GetOrAddBoost(BoostType type)
{
    std::vector<BoostRef>& boosts = SaveGameService::SaveData().boosts;
    const std::string name = ToText(type);
    const BoostRef* found = UvUtils::Find(boosts, [&](const BoostRef& boost) { return boost && boost->type == name; });
    // The pointer is shared with the save data, so whatever callers change in the record is
    // changed there too.
    BoostRef boost = found ? *found : boosts.emplace_back(std::make_shared<Boost>());
    boost->type = name;
    if (!boost->time)
        boost->time.emplace(Now());
    // The duration stays as it is, so an earlier start brings the end forward by as much.
    boost->time->start = std::min(boost->time->start, Now());
    return boost;
}

Boost::TimeRange BoostService::GetBoostUserData(BoostType type)
{
    return *GetOrAddBoost(type)->time;
}

TimeSpan BoostService::TimeLeft(BoostType type)
{
    // A boost that is over has zero left, never less.
    return {std::max<std::int64_t>(End(*GetOrAddBoost(type)) - Now(), 0)};
}

bool BoostService::IsBoostActive(BoostType type)
{
    BoostRef boost;
    return IsBoostActive(type, boost);
}

bool BoostService::IsBoostActive(BoostType type, BoostRef& boost)
{
    boost = GetOrAddBoost(type);
    const bool isActive = Now() < End(*boost);
    // Events mark only the change from one state to the other. The list is brought up to date
    // before they are fired, so a listener who asks again doesn't cause a second one.
    const bool wasActive = UvUtils::Contains(activeBoosts, type);
    if (isActive && !wasActive)
    {
        activeBoosts.push_back(type);
        EventManager::FireGuarded(BoostActivatedEvent{boost}, this);
    }
    if (!isActive && wasActive)
    {
        std::erase(activeBoosts, type);
        EventManager::FireGuarded(BoostDeactivatedEvent{boost}, this);
    }
    return isActive;
}

// Income

static int FactorAt(const Boost& boost, std::int64_t moment)
{
    const bool runs = boost.time->start <= moment && moment < End(boost);
    // Fractions are cut off and the factor never falls below 1: an amount of 2.5 counts as 2, and
    // 0.5 as 1.
    return runs ? std::max(1, int(boost.Amount(DateTime{moment}))) : 1;
}

// It changes when one of them begins, ends, or has only so much time left.
double BoostService::IncomeMultiplier(DateTime from, DateTime to)
{
    const BoostRef boosts[] = {GetOrAddBoost(BoostType::CityIncome), GetOrAddBoost(BoostType::IAP_BuildingIncome)};
    const auto factorAt = [&](std::int64_t moment)
    { return double(FactorAt(*boosts[0], moment) * FactorAt(*boosts[1], moment)); };
    // An empty or reversed span has no average, and dividing by its length would fail for zero, so
    // the factor of that moment stands in.
    if (to.ticks <= from.ticks)
        return factorAt(to.ticks);

    // The set sorts the moments and drops doubles. Those outside the span are clamped to its ends
    // and so vanish.
    std::set<std::int64_t> changes{from.ticks, to.ticks};
    const auto add = [&](std::int64_t moment) { changes.insert(std::clamp(moment, from.ticks, to.ticks)); };
    for (const BoostRef& boost : boosts)
    {
        add(boost->time->start);
        add(End(*boost));
        // Steps are counted back from the end: if a boost ends at minute 100 and a step has 60
        // minutes to trigger, the factor may change at minute 40.
        for (const auto& step : boost->amountDurationBoost.value_or(std::vector<Boost::AmountDurationBoost>()))
            add(End(*boost) - UvUtils::MinutesToTicks(step.DurationMinutesToTrigger));
    }
    double sum = 0;
    // Between two changes the factor is constant, so the middle of each piece speaks for all of
    // it. A factor of 2 for 40 of 100 ticks and 1 for the rest gives (80 + 60) / 100 = 1.4.
    for (auto change = changes.begin(), next = std::next(change); next != changes.end(); change = next++)
        sum += factorAt(*change + (*next - *change) / 2) * double(*next - *change);
    return sum / double(to.ticks - from.ticks);
}

double BoostService::AverageIncome(double plain, double favoured, DateTime from, DateTime to)
{
    const DateTime bribeEnd{SaveGameService::SaveData().PoliticianBribeEndTime_Ticks};
    // Clamping keeps the favoured part within the span: it is empty if the bribe ended before, and
    // the whole if it ends later.
    const DateTime favourEnd = std::clamp(bribeEnd, from, std::max(from, to));
    const double seconds = (to - from).TotalSeconds();
    // If the bribe ends 25 seconds into a span of 100, the share is 0.25. Without any span it is 1
    // or 0, depending on whether the bribe still runs.
    const double share = seconds > 0 ? (favourEnd - from).TotalSeconds() / seconds : bribeEnd > from;
    return share * favoured * IncomeMultiplier(from, favourEnd) + (1 - share) * plain * IncomeMultiplier(favourEnd, to);
}

// Adding time

BoostService::BoostRef BoostService::AddBoost(BoostType type, double amount, int minutes, int maxMinutes,
                                              bool fireBoostActivatedEvent)
{
    // Entered beforehand, so that IsBoostActive doesn't take the boost for a new one and announce
    // it again.
    if (!UvUtils::Contains(activeBoosts, type))
        activeBoosts.push_back(type);
    BoostRef boost = GetOrAddBoost(type);
    const std::int64_t now = Now();
    // A boost that has run out starts afresh; otherwise the new minutes would be added to a time
    // long past.
    if (End(*boost) < now)
        boost->time = {now};
    boost->minAmount = amount;
    const std::int64_t latestEnd = now + UvUtils::MinutesToTicks(double(maxMinutes));
    // The limit is on what is left from now, not on the whole duration. A boost of 60 minutes that
    // began 30 ago, given 60 more with a maximum of 80, gets 110 instead of 120, which leaves 80.
    boost->time->duration =
        std::min(boost->time->duration + UvUtils::MinutesToTicks(double(minutes)), latestEnd - boost->time->start);
    if (fireBoostActivatedEvent)
        EventManager::FireGuarded(BoostActivatedEvent{boost}, this);
    return boost;
}

BoostService::BoostRef BoostService::AddBoost(const BoostSettings& offer)
{
    return AddBoost(offer.type, offer.amount, offer.minutesPerBoost, offer.maxMinutes);
}

BoostService::BoostRef BoostService::AddBoost(const MultiTierBoostSettings& offer, std::optional<int> minutesToApply)
{
    // The tier depends on the time left before anything is added, and it sets how many minutes one
    // boost brings. When all tiers are filled, the boost is returned unchanged and no event is
    // fired.
    const auto* tier = offer.GetBoostTierSettingsFromActiveMinutes(int(TimeLeft(offer.type).TotalMinutes()));
    if (!tier)
        return GetOrAddBoost(offer.type);
    BoostRef boost = AddBoost(offer.type, offer.MinAmount(), minutesToApply.value_or(tier->minutesPerBoost),
                              offer.MaxMinutes(), false);
    auto& steps = boost->amountDurationBoost.emplace();
    float minutesBelow = 0;
    for (size_t i = 1; i < offer.boostTiers.size(); ++i)
    {
        // A tier holds while more time is left than the tiers below it take up together. With 60,
        // 120 and 180 minutes, the second gets 60 and the third 180.
        minutesBelow += float(offer.boostTiers[i - 1].maxMinutes);
        steps.push_back({offer.boostTiers[i].boostMultiplier, minutesBelow});
    }
    // Held back until now, so that listeners find the steps already in place.
    EventManager::FireGuarded(BoostActivatedEvent{boost}, this);
    return boost;
}

bool BoostService::IsFull(const MultiTierBoostSettings& offer)
{
    return offer.MaxMinutes() - TimeLeft(offer.type).TotalMinutes() < 1;
}

int BoostService::GetGoldCostToMaxTimer(const MultiTierBoostSettings& offer)
{
    // With 60 of 240 minutes left and a full price of 100, three quarters are missing and cost 75.
    // Parts of a gold piece are rounded up, and the least is 1.
    const double missing = 1 - TimeLeft(offer.type).TotalMinutes() / offer.MaxMinutes();
    return std::max(1, int(std::ceil(missing * offer.goldCostToMaxOutTimer)));
}

bool BoostService::BuyMaxTimer(const MultiTierBoostSettings& offer)
{
    // IsFull comes first, so nothing is spent on a full timer. It also makes sure that AddBoost
    // still finds a tier after the payment.
    if (IsFull(offer) ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, GetGoldCostToMaxTimer(offer), ToText(offer.type)))
        return false;
    // Asks for the full maximum whatever is left; AddBoost cuts it down to what fits.
    AddBoost(offer, offer.MaxMinutes());
    SaveGameService::SaveGame();
    return true;
}

// From the login on

void BoostService::InitFinal()
{
    EventManager::Listen<UserLoggedInEvent>({this, &BoostService::OnUserLoggedIn});
    // If the login came before this service was ready, its event won't be heard any more, so the
    // work is done at once.
    if (ServerService::UserLoggedIn())
        OnUserLoggedIn();
}

void BoostService::OnUserLoggedIn()
{
    // Records that are null or whose type has no known name are dropped from the save.
    std::erase_if(SaveGameService::SaveData().boosts,
                  [](const BoostRef& boost) { return !boost || !EnumFromText<BoostType>(boost->type); });
    activeBoosts.clear();
    // With the list empty, each boost that still runs is entered and announced anew. Asking also
    // creates the records that the save lacks.
    for (const EnumTable::Member& member : EnumTableOf(BoostType()).Members())
        if (BoostType(member.value) != BoostType::None)
            IsBoostActive(BoostType(member.value));
}

void BoostService::OnUpdate()
{
    // Goes by index, because IsBoostActive may erase the entry or a listener may add one. The
    // entry that moves up into a gap has its turn at the next update.
    for (size_t i = 0; i < activeBoosts.size(); ++i)
        IsBoostActive(activeBoosts[i]);
}
