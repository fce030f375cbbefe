/*
 * Rolls many cases from a fixed random seed and compares what comes out with the chances told to
 * the player, then checks levels, unlocking, payment and broken tables. Tests write into the save
 * directly, and the cases answer from what it holds at that moment. What was opened decides the
 * level, the level decides the chances of equipment, and the people already hired decide who may
 * still come.
 */
#include "benchmarks/cases/rarity_shares.h"
#include "engine/core/value_types.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/weapon_service.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "tests/family/capo_test.h"

class BriefcaseTest : public CapoTest
{
protected:
    BriefcaseTest() { SharedRandom().Seed(1); } // chances are counted, with some tolerance

    using enum EBriefcaseTypes;
    static BriefcaseService& Cases() { return Service::Get<BriefcaseService>(); }
    static const Briefcase& Case(EBriefcaseTypes type) { return *BriefcaseService::TryGetBriefcase(type); }
    static CurrencyService& Money() { return Service::Get<CurrencyService>(); }
};

TEST_F(BriefcaseTest, WhatIsDrawnIsWhatTheScreenTells)
{
    for (auto [grade, make] : {std::pair(EBriefcaseType::Silver, Leather),
                               {EBriefcaseType::Gold, Gold},
                               {EBriefcaseType::Diamond, Platinum}})
    {
        const BriefcaseSetting& told = Service::Get<RewardService>().GetBriefcaseSettings(grade);
        const std::vector<RewardObject> rewards = Cases().OpenBriefcase(make, 30'000);
        // Each opened case gives two rewards, hence 60,000. So many keep the shares, in percent,
        // within 1.2 of the chances told.
        ASSERT_EQ(rewards.size(), 60'000u);
        const RarityShares cards = SharesOf(rewards, true), tokens = SharesOf(rewards, false);
        for (const RarityRewardTypeProbability& card : told.cardRewards)
            EXPECT_NEAR(cards[int(card.rarity)], card.probability, 1.2) << ToText(grade);
        for (const RarityRewardProbability& token : told.tokenRewards)
            EXPECT_NEAR(tokens[int(token.rarity)], token.probability, 1.2) << ToText(grade);
    }
    Save().CityData.CityIndex = 7;
    for (EBriefcaseTypes type : {Weapon, Perk, Gear, Gift})
        for (const BriefcasePool& level : Case(type).PoolData)
        {
            const RarityShares shares = SharesOf(Case(type).RollItems(2000), true);
            for (int rarity = 0; rarity < 4; ++rarity)
                EXPECT_NEAR(shares[rarity], level.RarityChances_Obtained[rarity] * 100, 4.5)
                    << ToText(type) << level.Level;
            // Moves the save on to the next level, whose chances the next round of the loop
            // expects from the same case.
            Save().EquipmentCaseOpenedItems[type] += level.UnlockAmount;
        }
}

TEST_F(BriefcaseTest, WhatACaseDoesntHoldIsNeverDrawn)
{
    // A copy, so that the service's own case keeps its chances. 10 is far above a full chance of
    // 1, yet the 50 cases must still give two items each.
    Briefcase silver = Case(Leather);
    for (BriefcasePool& odds : silver.PoolData)
        odds.RarityChances_Obtained[int(Rarity::Legendary)] = 10;
    EXPECT_EQ(silver.RollItems(50).size(), 100u);
}

TEST_F(BriefcaseTest, NewPeopleComeByTheirChanceAndACompleteFamilyGetsCards)
{
    // Silver: nobody common yet, one, all of them but one, everybody
    for (auto [hired, chance] : {std::pair(0, 1.0), {1, 0.91}, {7, 0.3871}, {8, 0.0}})
    {
        int newPeople = 0, all = 0;
        for (int i = 0; i < 800; ++i)
        {
            // Starts from an empty save in each round. Otherwise people hired by earlier cases
            // would stay and lower the chance for the next.
            SaveGameService::ReplaceSaveData({});
            for (int person = 1; person <= hired; ++person)
                Hire(Format("CapoData_00{0}", person));
            for (const RewardObject& reward : Cases().OpenBriefcase(Leather, 1))
                if (reward.IsCard && reward.CardDetails->CardRarity() == Rarity::Common)
                {
                    ++all;
                    newPeople += int(Save().hiredCapos.size()) > hired;
                }
        }
        EXPECT_NEAR(double(newPeople) / all, chance, 0.08) << hired;
    }
}

TEST_F(BriefcaseTest, CardsGoToWhoeverStillLacksThem)
{
    // Leaves the third as the one common person below rank index 9, so the cards for common people
    // must be his.
    for (int person = 1; person <= 8; ++person)
        Hire(Format("CapoData_00{0}", person))->rankIndex = person == 3 ? 0 : 9;
    for (const RewardObject& reward : Case(Leather).RollItems(5))
        if (reward.IsCard && reward.CardDetails->CardRarity() == Rarity::Common)
        {
            EXPECT_EQ(dynamic_cast<const CharacterData&>(*reward.CardDetails).id, "CapoData_003");
        }
}

TEST_F(BriefcaseTest, LevelsCountWhatWasOpened)
{
    // Level 1 takes 10 items and level 2 takes 20: with 29 opened, 29 - 10 = 19 count for level 2.
    // Level 10 is the last and goes on counting; the nine before it take 9999 - 9489 = 510.
    for (auto [opened, level, rest] :
         {std::tuple(0, 1, 0), {9, 1, 9}, {10, 2, 0}, {29, 2, 19}, {30, 3, 0}, {9999, 10, 9489}})
    {
        Save().EquipmentCaseOpenedItems[Weapon] = opened;
        EXPECT_EQ(Case(Weapon).Level(), level) << opened;
        EXPECT_EQ(Case(Weapon).CurrentLevel().opened, rest) << opened;
    }
}

TEST_F(BriefcaseTest, EquipmentIsSoldFromItsCityOn)
{
    EXPECT_FALSE(BriefcaseService::AreEquipmentCasesUnlocked());
    Save().CityData.CityIndex = 4;
    // What waits for its animation is what the city has unlocked minus what was already seen. Perk
    // comes with city index 4 itself, Weapon with an earlier one.
    EXPECT_EQ(BriefcaseService::GetBriefcasesAwaitingUnlockAnimation(), Weapon | Perk);
    EXPECT_EQ(BriefcaseService::GetBriefcasesUnlockedAtCityIndex(4), Perk);
    EXPECT_EQ(BriefcaseService::GetBriefcasesUnlockedAtCityIndex(3), None);
    Save().EquipmentCasesSeenUnlocked = Weapon | Gold;
    EXPECT_EQ(BriefcaseService::GetBriefcasesAwaitingUnlockAnimation(), Perk);
    EXPECT_EQ(BriefcaseService::GetUnlockedBriefcases(), Weapon);
    EXPECT_EQ(BriefcaseService::GetBriefcasesAwaitingFirstPurchase(), Weapon);

    std::string told;
    EventManager::Listen<HardCurrencyEvent>(
        [&](const HardCurrencyEvent& payment)
        { told += Format("{0} for {1}, ", payment.HardCurrencySourceSpecific, payment.HardCurrencyAmount); });
    EventManager::Listen<BriefcaseOpenEvent>(
        [&](const BriefcaseOpenEvent& opened)
        { told += Format("{0} {1}; ", opened.TotalBriefcasesOpened, opened.BriefcaseType); });
    const Briefcase& guns = Case(Weapon);
    EXPECT_EQ(Cases().PurchaseBriefcase(Weapon, guns.SmallBundlePurchaseData).size(), 0u) << "he has no coins";
    EXPECT_EQ(Cases().PurchaseBriefcase(Weapon, guns.LargeBundlePurchaseData).size(), 10u) << "the first is free";
    EXPECT_EQ(BriefcaseService::GetBriefcasesAwaitingFirstPurchase(), None);
    // 200 - 120 = 80 remain after the paid bundle. The free one, the paid one and the ad bring 10
    // + 10 + 1 = 21 items in three openings, and 21 is past the 10 that level 2 needs but short of
    // the 30 for level 3.
    Money().SetCurrency(CurrencyTypes::Mansion, 200);
    EXPECT_EQ(Cases().PurchaseBriefcase(Weapon, guns.LargeBundlePurchaseData).size(), 10u);
    EXPECT_EQ(CurrencyService::MansionCurrency(), 80);
    EXPECT_EQ(Cases().PurchaseBriefcase(Weapon, guns.AdWatchPurchaseData).size(), 1u);
    EXPECT_EQ(told, "Weapon|1 for 0, 1 Weapon; Weapon|2 for 120, 1 Weapon; Weapon|2 for 0, 1 Weapon; ");
    EXPECT_EQ(guns.Level(), 2);
    EXPECT_EQ(Save().TotalCasesOpened[Weapon], 3);
    EXPECT_EQ(Save().EquipmentCaseOpenedItems[Weapon], 21);
}

TEST_F(BriefcaseTest, ACaseWithBadTablesIsMissingAndCostsNothing)
{
    SetTable("Gold_Briefcase_Items",
             "itemid,rarity,poolid,unlockitemweighting,upgradeitemweighting,unlockamount,citylevelunlock\n"
             "CapoData_001,Common,Capos,1,1,20,0\n");
    SetTable("Gift_Case_Levels", "level\n");
    SetTable("Perk_Case_Items", "itemid,rarity,unlockitemweighting,upgradeitemweighting,citylevelunlock\n"
                                "Perk_Nonsense,Common,1,1,0\nPerk_Common_Rage,Common,3,1,N/A\n");
    // Reads the tables anew. The row with the unknown id is reported and skipped; the one with N/A
    // as its city stays, so one item with weight 3 is left.
    Cases().InitEssentials();
    EXPECT_TRUE(log.Has(Severity::Error, "CSV: Perk_Case_Items is missing itemid at row: 0"));
    EXPECT_FALSE(BriefcaseService::TryGetBriefcase(Gift));
    EXPECT_EQ(Case(Perk).ItemPool.begin()->second.size(), 1u);
    EXPECT_EQ(Case(Perk).ItemPool.begin()->second[0].UnlockItemWeight, 3);

    // There is nobody rare or better in this one.
    Money().SetCurrency(CurrencyTypes::Hard, 100);
    // The draw can't be filled, so the purchase gives nothing and must leave the 100 coins alone.
    EXPECT_TRUE(Cases().PurchaseBriefcase(Gold, Case(Gold).SmallBundlePurchaseData).empty());
    EXPECT_EQ(CurrencyService::HardCurrency(), 100);
}
