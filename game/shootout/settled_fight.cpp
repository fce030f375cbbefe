#include "game/shootout/settled_fight.h"

#include "engine/core/value_types.h"
#include "game/city/city_overview_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"

#include <algorithm>

static void CountFight(bool isDebt, bool won)
{
    UserCoreData& save = SaveGameService::SaveData();
    CityData& city = save.CityData.CurrentCity();
    ++(isDebt ? save.debtCollectorTotal : save.shootoutTotal);
    ++(isDebt ? city.debtCollectorCount : city.shootoutCount);
    if (!won)
        return;
    ++(isDebt ? save.debtCollectorWinsTotal : save.shootoutWinsTotal);
    ++(isDebt ? city.debtCollectorWinsCount : city.shootoutWinsCount);
    (isDebt ? save.SendDebtCollectorOpenAnalyticEvent : save.SendShootoutOpenAnalyticEvent) = true;
}

// What a victory pays.
static ShootoutResult MakeResult(const ShootoutInfo& fight, bool won)
{
    ShootoutResult result{.BuildingGUID = fight.BuildingGUID, .Result = won, .Currencies = fight.currencies};
    if (!fight.IsDebtCollection())
        return result;
    if (const double roses = RewardService::GetRosesForDebt(fight.ladderIndex); roses >= 1)
        result.Currencies.push_back({CurrencyTypes::Capo, roses});
    if (fight.DebtCollectionType == DebtCollectionType::Thug)
        result.Briefcases.push_back(RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Gold));
    if (fight.DebtCollectionType == DebtCollectionType::Hard_Thug)
        result.Briefcases.push_back(RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Diamond));
    return result;
}

static std::vector<RewardObject> Grant(const ShootoutResult& result, const std::string& source)
{
    const std::string sender = "ShootOut";
    std::vector<std::string> received;
    std::vector<RewardObject> winnings;
    for (const CurrencyQuantity& currency : result.Currencies)
    {
        winnings.push_back(Service::Get<CurrencyService>().AddCurrencyUnseen(currency.key, currency.value));
        received.push_back(Format("{0}={1}", currency.key, currency.value));
        if (currency.key == CurrencyTypes::Hard)
            EventManager::FireGuarded(HardCurrencyEvent{"Hard", "Source", int(currency.value), "Gameplay", source},
                                      sender);
        else
            EventManager::FireGuarded(
                SoftCurrencyEvent{ToText(currency.key), "Source", currency.value, "Gameplay", source}, sender);
    }
    if (!result.Briefcases.empty())
        std::ranges::move(Service::Get<InventoryService>().AddBriefcase(result.Briefcases),
                          std::back_inserter(winnings));
    for (const std::shared_ptr<BriefcaseData>& briefcase : result.Briefcases)
        received.push_back(Format("briefcase={0}", briefcase->Type));
    EventManager::FireGuarded(RewardEvent{"Shootout", Join(received, ",", std::identity())}, sender);
    return winnings;
}

SettledFight SettledFight::Settle(const ShootoutInfo& fight, bool won)
{
    SettledFight settled{.result = MakeResult(fight, won), .winnings = {}};
    if (fight.IsTrial())
        return settled;
    CountFight(fight.IsDebtCollection(), won);
    if (won)
        settled.winnings = Grant(settled.result, fight.IsDebtCollection() ? "Debt Collector Shootout" : "Shootout");
    if (won && fight.IsDebtCollection())
        ++SaveGameService::SaveData().DebtCollectorIndex;
    else if (won)
        Service::Get<CityOverviewService>().WinBlock(fight.BuildingGUID);
    EventManager::FireGuarded(ShootoutResultEvent{settled.result}, std::string("ShootOut"));
    SaveGameService::SaveGame(SaveType::Local); // also when the line was cut meanwhile
    return settled;
}
