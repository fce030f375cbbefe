/*
 * Decides a round of debts first and enters it afterwards. DecideRound lets the ladder fight from
 * the saved index on and adds up the rewards; EnterRound moves that index, pays and fires the
 * event that carries the round. A round for gold takes its price between the two, so a failed
 * payment drops it before it is entered.
 */
#include "game/debts/instant_fights.h"

#include "game/debts/debt_collector_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/shootout/settled_fight.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"

#include <algorithm>

static UserCoreData& Save()
{
    return SaveGameService::SaveData();
}

// What a round comes to. Nothing has changed yet.
static OnInstantFightComplete DecideRound(int fights, int minutesOfRoses)
{
    const auto& ladder = Service::Get<DebtCollectorService>();
    const double roses = RewardService::GetShootoutRewards_Roses_DC() * minutesOfRoses;
    OnInstantFightComplete round{.firstDebt = Save().DebtCollectorIndex,
                                 .TotalFights = fights,
                                 .Wins = ladder.RunInstantFight(fights),
                                 .BaseReward = RewardBundles::Money(CurrencyTypes::Capo, roses)};
    double rosesOfDebts = 0;
    for (int debt = round.firstDebt; debt < round.firstDebt + round.Wins; ++debt)
    {
        // This is the same fight that RunInstantFight decided, as GetShootout depends on the index
        // and not on shared luck. Its currencies are taken out before the merge and end as one
        // Capo sum: 100 and 110 give a single 210.
        BundleRevealData reward = ladder.GetShootout(debt).DebtReward();
        for (const CurrencyQuantity& money : std::exchange(reward.amountCurrencies, {}))
            rosesOfDebts += money.value;
        RewardBundles::Merge(round.WinReward, reward);
    }
    if (rosesOfDebts > 0)
        round.WinReward.amountCurrencies = {{CurrencyTypes::Capo, rosesOfDebts}};
    return round;
}

static void EnterRound(const OnInstantFightComplete& round)
{
    // The roses of BaseReward were counted at the rate before this move, and they are paid after a
    // defeat too.
    Save().DebtCollectorIndex += round.Wins;
    auto& till = Service::Get<RewardService>();
    const RewardSource source{.name = "Shootout", .item = "Instant fights", .countersWait = true};
    till.Pay(round.BaseReward, source);
    if (round.Wins > 0)
        till.Pay(round.WinReward, source);
    EventManager::FireGuarded(round, std::string("InstantFights"));
}

int InstantFights::HardCurrencyCost()
{
    static constexpr int costs[] = {40, 80, 120};
    // With 0, 1 and 2 rounds behind him today he pays 40, 80 and 120; from there on it stays 120.
    return costs[std::clamp(Save().DebtCollectorInstantFightPremiumToday, 0, int(std::size(costs)) - 1)];
}

bool InstantFights::RunHardCurrencyFights()
{
    const int cost = HardCurrencyCost();
    if (!CurrencyService::CanAfford(CurrencyTypes::Hard, cost, true))
        return false;
    const OnInstantFightComplete round = DecideRound(HARD_CURRENCY_FIGHTS_TOTAL, HARD_CURRENCY_ROSE_REWARD_MINUTES);
    if (!Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, cost, "instant_fight"))
        return false;
    // Counted after the payment and before the event, so whoever hears of the round already finds
    // the next price.
    ++Save().DebtCollectorInstantFightPremiumToday;
    EnterRound(round);
    return true;
}

void InstantFights::RunRewardedAdFights()
{
    EnterRound(DecideRound(REWARDED_AD_FIGHTS_TOTAL, REWARDED_AD_ROSE_REWARD_MINUTES));
}

void InstantFights::StartNewDay()
{
    Save().DebtCollectorInstantFightPremiumToday = 0;
    SaveGameService::SaveGame();
}
