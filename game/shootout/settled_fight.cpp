/*
 * Turns the end of a fight into lasting progress. Settle counts the fight, pays a victory, moves
 * the ladder or the city on, tells the listeners and saves last, so that the save holds all of it.
 * PayAgain repeats only the payment, from the reward kept in the result.
 */
#include "game/shootout/settled_fight.h"

#include "game/city/city_overview_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"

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

static std::vector<RewardObject> Pay(const ShootoutResult& result)
{
    return Service::Get<RewardService>().Pay(
        result.Reward,
        {.name = "Shootout", .item = result.IsDebtCollection() ? "Debt Collector Shootout" : "", .countersWait = true});
}

void SettledFight::PayAgain()
{
    for (RewardObject& more : Pay(result))
    {
        // Winnings of an equal card are added to the entry that is there: 5 and another 5 show as
        // one reward of 10. Only unmatched ones get an entry of their own.
        auto isSame = [&](const RewardObject& reward) { return reward.CardDetails->Equals(more.CardDetails.get()); };
        if (RewardObject* reward = UvUtils::Find(winnings, isSame))
            reward->Quantity += more.Quantity;
        else
            winnings.push_back(std::move(more));
    }
}

SettledFight SettledFight::Settle(const ShootoutInfo& fight, bool won)
{
    SettledFight settled{
        .result = {.BuildingGUID = fight.BuildingGUID, .Result = won}, .winnings = {}, .places = fight.places};
    // A trial leaves before anything is counted, paid or saved.
    if (fight.IsTrial())
        return settled;
    CountFight(fight.IsDebtCollection(), won);
    if (won)
    {
        // The reward enters the result only after a victory, so that Pay, now or in PayAgain, has
        // nothing from this fight to give for a defeat.
        settled.result.Reward = fight.Reward;
        settled.winnings = Pay(settled.result);
    }
    if (won && fight.IsDebtCollection())
        ++SaveGameService::SaveData().DebtCollectorIndex;
    else if (won)
        Service::Get<CityOverviewService>().WinBlock(fight.BuildingGUID);
    EventManager::FireGuarded(ShootoutResultEvent{settled.result}, std::string("ShootOut"));
    SaveGameService::NoteDeed();
    SaveGameService::SaveGame(SaveType::Local); // also when the line was cut meanwhile
    return settled;
}
