/*
 * Gathers the rewards of cities, missions, shootouts, debts and mansion operations into one map,
 * then sends each through Promise and Pay and compares the two lists entry by entry. The balances
 * and the number of briefcases expected afterwards are worked out from the reward itself just
 * before it is paid, because all the payments go into the same save. A second test pays a
 * hand-made reward with an unknown gear id in it.
 */
#include "game/city/city_overview_service.h"
#include "game/debts/debt_collector_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/mansion/operation_service.h"
#include "game/missions/mission_tables.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "tests/family/capo_test.h"

// Screens show what RewardService::Promise makes of a reward, and Pay pays it. Here everybody who pays anything is
// asked for his rewards, and each is compared.
class PromisesTest : public NewPlayerTest
{
protected:
    // The keys serve as labels in failure messages, and a repeated key replaces the earlier
    // reward, so a new source needs keys of its own.
    static std::map<std::string, BundleRevealData> AllRewards()
    {
        std::map<std::string, BundleRevealData> rewards;
        const std::vector<CitySettings>& cities = Service::Get<CityOverviewService>().AllCitySettings();
        for (size_t i = 0; i < cities.size(); ++i)
        {
            rewards[cities[i].Id] = cities[i].Reward;
            for (const MissionRef& mission : MissionTables::Read(int(i), cities[i]).missions)
                rewards["mission " + mission->Id] = mission->Reward.Reward();
            for (const BuildingMetadata& building : cities[i].Buildings)
                if (building.HasShootout())
                    rewards[cities[i].Id + building.ShootoutCsvId] =
                        ShootoutInfo::ForBlock(cities[i], int(i), building.Guid).Reward;
        }
        for (int debt = 0; debt < 20; ++debt)
            rewards[Format("debt {0}", debt)] = Service::Get<DebtCollectorService>().GetShootout(debt).DebtReward();
        // The number is the size of the map before the insertion, which grows with each quest and
        // so keeps the keys apart: after 300 entries come "operation 300" and "operation 301".
        for (const MansionOperation& operation : Service::Get<OperationService>().Operations())
            for (const MansionOperationQuest& quest : operation.MainQuestData)
                rewards[Format("operation {0}", rewards.size())] = quest.QuestReward.Bundle();
        return rewards;
    }
};

TEST_F(PromisesTest, EverybodyPaysWhatHePromises)
{
    const std::map<std::string, BundleRevealData> rewards = AllRewards();
    // Without this, tables that failed to load would leave the loop little or nothing to compare,
    // and the test would pass.
    EXPECT_GT(rewards.size(), 400u);
    for (const auto& [who, reward] : rewards)
    {
        std::map<CurrencyTypes, double> balances;
        for (const CurrencyQuantity& money : reward.amountCurrencies)
            balances[money.key] = CurrencyService::GetCurrency(money.key) + money.value;
        const size_t cases = Save().briefcases.size() + reward.newBriefcases.size();

        const RewardService::Rewards promised = RewardService::Promise(reward);
        const RewardService::Rewards paid = Service::Get<RewardService>().Pay(reward, {.name = "Test"});
        // The loop below indexes both lists by the same i, so a difference in length has to end
        // the test here.
        ASSERT_EQ(promised.size(), paid.size()) << who;
        for (size_t i = 0; i < paid.size(); ++i)
        {
            EXPECT_EQ(promised[i].Quantity, paid[i].Quantity) << who;
            EXPECT_EQ(promised[i].CardDetails->CardRarity(), paid[i].CardDetails->CardRarity()) << who;
            // A promised AnyCard doesn't say which card it will be, so only its quantity and
            // rarity can be held against what was paid.
            if (!dynamic_cast<const AnyCard*>(promised[i].CardDetails.get()))
            {
                EXPECT_TRUE(promised[i].CardDetails->Equals(paid[i].CardDetails.get())) << who;
            }
        }
        for (const auto& [currency, balance] : balances)
            EXPECT_DOUBLE_EQ(CurrencyService::GetCurrency(currency), balance) << who;
        EXPECT_EQ(Save().briefcases.size(), cases) << who;
    }
}

TEST_F(PromisesTest, WhatNobodyKnowsIsNamedAndTheRestIsPaid)
{
    BundleRevealData reward = RewardBundles::Money(CurrencyTypes::Hard, 5);
    reward.gearCards = {GearCardReward{{{3}}, "Gear_Nobody"}, GearCardReward{{{3}}, "Gear_HipFlask"}};
    int reports = 0;
    EventManager::Listen<HardCurrencyEvent>([&] { ++reports; });
    // Three things are asked for and two are paid: the unknown gear is left out without stopping
    // the flask listed after it.
    EXPECT_EQ(Service::Get<RewardService>().Pay(reward, {.name = "Test"}).size(), 2u);
    EXPECT_EQ(CurrencyService::HardCurrency(), 5);
    EXPECT_EQ(reports, 1);
    EXPECT_TRUE(log.Has(Severity::Error, "Gear_Nobody"));
}
