/*
 * Puts what capos, skills, gifts, cars and boosts do on top of the plain numbers of CityEconomy.
 * GetUnboostedPayout multiplies everything but the boosts; the other incomes start from it, either
 * for this moment, averaged over a past span, or per minute for a whole city. Reductions reach
 * upgrade prices and intervals as shares with a lower limit.
 */
#include "game/backend/remote_config_service.h"
#include "game/city/city_overview_service.h"
#include "game/city/corrupt_politician.h"
#include "game/city/garage_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/idle_skills.h"
#include "game/family/things/gift_service.h"
#include "game/framework/services/service.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <algorithm>
#include <cmath>

// Without this limit enough reductions could bring an interval to 0, and PassTime pays nothing for
// an interval of 0 or less. A 60-second interval can't fall below 6.
static constexpr double leastShare = 0.1; // that reductions leave over

// Bonuses add up: one of x1.1 and one of x1.2 make x1.3.
BuildingSkillEffects CityOverviewService::GetSkillEffects(const BuildingMetadata& building)
{
    using enum IdlePassiveCitySkillEffectTypes;
    BuildingSkillEffects effects;
    // An income skill holds a factor, of which only the part above 1 is added. The others hold a
    // share to take off, whatever its sign; any type that is neither income nor production time
    // lowers the price.
    for (const IdlePassiveCitySkill& skill : IdlePassiveCitySkillsService::GetSkillsThatAffectBuilding(building))
        if (skill.Type == Increased_Income)
            effects.income += skill.ModValue - 1;
        else
            (skill.Type == Reduced_Production_Time ? effects.interval : effects.price) -= std::abs(skill.ModValue);
    return effects;
}

// Gifts do the same things.
static BuildingSkillEffects GetGiftEffects(const BuildingMetadata& building)
{
    using enum CityEffectType;
    BuildingSkillEffects effects;
    for (const auto& capo : CapoService::GetCaposAt(building.Guid))
    {
        if (!capo->HasGiftEquipped())
            continue;
        std::shared_ptr<const GiftData> gift = capo->TryGetGiftData();
        // Unlike a skill's factor, a gift's value is added as it stands: 0.2 raises the income by
        // 0.2. A capo whose gift has no data counts as one without effects.
        for (const CityEffect& effect : gift ? gift->Effects() : std::vector<CityEffect>())
            if (effect.Type == Raise_Profit_By_X)
                effects.income += effect.ModValue;
            else
                (effect.Type == Raise_Profit_Speed_By_X ? effects.interval : effects.price) -= effect.ModValue;
    }
    return effects;
}

static double GetPriceShare(const BuildingMetadata& building)
{
    // Within skills and within gifts the reductions add up, but the two sums multiply: 0.7 and 0.8
    // leave 0.56 of the price.
    return std::max(leastShare, CityOverviewService::GetSkillEffects(building).price * GetGiftEffects(building).price);
}

bool CityOverviewService::IsFavoured()
{
    return SaveGameService::SaveData().HasPoliticianModifierApplied(Service::Get<TimeService>().TimeUTC());
}

double CityOverviewService::GetCapoStatMultiplier(const BuildingMetadata& building, bool isFavoured)
{
    // Starts at 1, so a business without capos earns its plain payout; multipliers of 0.5 and 0.25
    // make 1.75. Favour changes what each capo adds, not the 1.
    double multiplier = 1;
    for (const auto& capo : CapoService::GetCaposAt(building.Guid))
        multiplier += capo->IncomeMultiplier() * (isFavoured ? CorruptPolitician::GetIncomeFactor(*capo) : 1);
    return multiplier;
}

// A car comes where the business runs by itself.
double CityOverviewService::GetVehicleMultiplier(const BuildingMetadata& building)
{
    const std::shared_ptr<CarData> car = GarageService::GetCarOf(building.Guid);
    const bool comes = car && CapoService::RunsByItself(building);
    return comes ? 1 + Service::Get<GarageService>().GetIncomeBoostPct(car->Level) : 1;
}

int CityOverviewService::GetPayoutStacks()
{
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    return int(Service::Get<BoostService>().IncomeMultiplier(now, now));
}

double CityOverviewService::GetPayoutPerInterval(const BuildingMetadata& building, int level) const
{
    return GetUnboostedPayout(building, level, IsFavoured()) * GetPayoutStacks();
}

double CityOverviewService::GetPayouts(const BuildingMetadata& building, int level, double count, DateTime from,
                                       DateTime to) const
{
    // Hands over the payout both without and with the politician's favour, as it may have held for
    // only a part of the span. GetPayoutPerInterval, by contrast, goes by favour and boost as they
    // are now.
    return count * Service::Get<BoostService>().AverageIncome(GetUnboostedPayout(building, level, false),
                                                              GetUnboostedPayout(building, level, true), from, to);
}

double CityOverviewService::GetUnboostedPayout(const BuildingMetadata& building, int level, bool isFavoured) const
{
    // The kinds of bonus multiply each other: a payout of 100 with capos at 1.5, skills at 1.3,
    // gifts at 1.2 and no car makes 234.
    return CityEconomy::Payout(building, level) * GetCapoStatMultiplier(building, isFavoured) *
           GetSkillEffects(building).income * GetGiftEffects(building).income * GetVehicleMultiplier(building);
}

float CityOverviewService::GetPayoutInterval(const BuildingMetadata& building) const
{
    const double share = GetSkillEffects(building).interval * GetGiftEffects(building).interval;
    // The limit is put on the product of both shares: 0.3 from skills and 0.2 from gifts make
    // 0.06, which is raised to 0.1.
    return float(building.PayoutInterval * std::max(leastShare, share));
}

double CityOverviewService::GetUnlockCost(const BuildingMetadata& building) const
{
    // Skills and gifts don't lower this price, unlike that of an upgrade.
    return building.PurchaseCost *
           RemoteConfigService::Multiplier("economy_change_city_first_building_unlock_multiplier");
}

double CityOverviewService::GetStartingCash(const CitySettings& city) const
{
    // Never less than the first building costs, or a new city couldn't be started. The city needs
    // at least one building in its table.
    return std::max(city.StartingCash, GetUnlockCost(city.Buildings.front()));
}

double CityOverviewService::GetUpgradeCost(const BuildingMetadata& building, int level) const
{
    return CityEconomy::UpgradeCost(building, level) * GetPriceShare(building);
}

CityEconomy::Upgrade CityOverviewService::GetAffordableUpgrade(const BuildingMetadata& building, int level,
                                                               int wanted) const
{
    const auto canAfford = [](double cost) { return CurrencyService::CanAfford(CurrencyTypes::Soft, cost); };
    // The same share as in GetUpgradeCost, so that the number of levels offered fits the price
    // shown for one.
    return CityEconomy::Affordable(building, level, wanted, canAfford, GetPriceShare(building));
}

// The whole city

double CityOverviewService::GetPayoutPerMinute(const BuildingMetadata& building, int level, bool isFavoured) const
{
    const double interval = GetPayoutInterval(building);
    // An interval of 20 seconds counts three payouts a minute. Boosts are left out.
    return interval > 0 ? GetUnboostedPayout(building, level, isFavoured) * (60 / interval) : 0;
}

double CityOverviewService::GetCityIncome(int cityIndex, bool isFavoured) const
{
    const auto& all = SaveGameService::SaveData().CityData.Data;
    auto city = all.find(cityIndex);
    // A city without an entry in the save earns nothing, and its table isn't looked up.
    if (city == all.end())
        return 0;
    double income = 0;
    for (const BuildingMetadata& building : cities.at(size_t(cityIndex)).Buildings)
    {
        auto record = city->second.BuildingData.find(building.Guid);
        // Unowned, rival and challenged buildings add nothing. An owned one without a level counts
        // as level 0, for which CityEconomy still pays the base.
        if (record != city->second.BuildingData.end() && record->second.State == BuildingStates::Owned)
            income += GetPayoutPerMinute(building, record->second.Level.value_or(0), isFavoured);
    }
    return income;
}
