/*
 * Pins down small rules of the game's records: which boost amount or quest applies at a given
 * moment, when a city's record comes into being, how old type tags and names are read, and what
 * counts as an item of a bundle. Times are passed in as arguments and counted from one fixed
 * moment, so no result hangs on the real clock. Several tests change one record step by step, so
 * the order of their checks matters.
 */
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "game/records/boost.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/city_data.h"
#include "game/records/mansion_records.h"

#include <gtest/gtest.h>

static constexpr DateTime now{638'000'000'000'000'000};

static DateTime Minutes(double minutes)
{
    return now + TimeSpan::FromMinutes(minutes);
}

TEST(Boost, ItsAmountFallsWithTheTimeLeft)
{
    Boost boost;
    boost.minAmount = 2;
    EXPECT_EQ(boost.Amount(now), 2);

    boost.time = {now.ticks, 60 * TimeSpan::ticksPerMinute};
    boost.amountDurationBoost = {{4, 10}, {8, 30}};
    // A tier is an amount and a number of minutes, and it applies only while more than that is
    // left of the 60. At minute 29 there are 31 left and the amount is 8; at minute 30 exactly 30
    // are left, so it falls to 4, and from minute 50 on to minAmount.
    std::pair<double, double> amounts[] = {{0, 8}, {29, 8}, {30, 4}, {49, 4}, {50, 2}, {60, 2}, {90, 2}};
    for (auto [minutes, amount] : amounts)
        EXPECT_EQ(boost.Amount(Minutes(minutes)), amount) << minutes;

    // A limit of -1 keeps its tier beyond the end: minute 90 is 30 minutes too late, and the
    // amount is still 4.
    boost.amountDurationBoost = {{4, -1}};
    EXPECT_EQ(boost.Amount(Minutes(90)), 4);
}

TEST(MansionOperation, QuestsRunUntilTheirEndIsHandled)
{
    MansionOperationQuestProgress quest;
    EXPECT_FALSE(quest.questInProgress(now));
    EXPECT_FALSE(quest.questCompleted(now));
    quest.questEndTime_Ticks = Minutes(5).ticks;
    EXPECT_TRUE(quest.questInProgress(now));
    EXPECT_FALSE(quest.questCompleted(Minutes(4)));
    EXPECT_TRUE(quest.questCompleted(Minutes(5)));
    // Reaching the end time doesn't finish a quest. It stays in progress, with a negative
    // remaining time, until completeFlagged is set.
    EXPECT_TRUE(quest.questInProgress(Minutes(6)));
    EXPECT_EQ(quest.questRemainingTime(Minutes(6)), TimeSpan::FromMinutes(-1));
    quest.completeFlagged = true;
    EXPECT_FALSE(quest.questInProgress(Minutes(6)));
}

TEST(MansionOperation, MainQuestsComeInOrderAndThenRandomOnes)
{
    MansionOperationData operation;
    EXPECT_TRUE(operation.AllMainQuestsComplete());
    EXPECT_EQ(operation.activeQuest(), nullptr);

    operation.mainQuests.emplace(2);
    operation.repeatingQuests.emplace(4);
    EXPECT_EQ(operation.activeQuest(), &operation.mainQuests->at(0));
    operation.mainQuests->at(0).questClaimed = true;
    EXPECT_EQ(operation.activeQuest(), &operation.mainQuests->at(1));
    EXPECT_EQ(operation.repeatingQuestIndex, -1);
    operation.mainQuests->at(1).questClaimed = true;

    // The first draw, 0.6 of four quests, gives index 2, and asking again must not draw again. The
    // second draw is needed only when the list has shrunk to one quest and index 2 no longer
    // exists.
    FixedRandom draws({0.6, 0});
    EXPECT_EQ(operation.activeQuest(), &operation.repeatingQuests->at(2));
    EXPECT_EQ(operation.activeQuest(), &operation.repeatingQuests->at(2));
    EXPECT_FALSE(operation.isQuestActive(now));
    operation.activeQuest()->questEndTime_Ticks = Minutes(1).ticks;
    EXPECT_TRUE(operation.isQuestActive(now));

    // An operation that has lost quests since the last save.
    operation.repeatingQuests->resize(1);
    EXPECT_EQ(operation.activeQuest(), &operation.repeatingQuests->at(0));
}

TEST(UserCityData, MakesTheCurrentCitysRecordAtItsFirstUse)
{
    UserCityData cities;
    cities.CityIndex = 3;
    EXPECT_EQ(cities.PreviousCity(), nullptr);
    EXPECT_FALSE(cities.CurrentCity().HasSeenCity_Value());
    cities.CurrentCity().shootoutCount = 2;
    cities.CityIndex = 4;
    EXPECT_EQ(cities.CurrentCity().shootoutCount, 0);
    EXPECT_EQ(cities.PreviousCity()->shootoutCount, 2);
    // Had PreviousCity made a record when it was asked at the start, there would be three by now.
    EXPECT_EQ(cities.Data.size(), 2u);
}

static std::shared_ptr<MissionProgress> ReadProgress(const std::string& tag)
{
    Json json = Json::Parse(R"({"D":{"$type":")" + tag + R"(","CurrencySpent":4.5}})");
    return FromJson<CityData::ActiveMission>(json).conditionInstanceData;
}

TEST(MissionProgress, KeepsItsKindByItsTag)
{
    // The namespace before the class and the assembly after the comma may differ; the part between
    // them decides.
    for (const char* tag : {"Missions.CoinSpend+Data, Dunmarrow.PlayMode", "CoinSpend+Data, Some.Old.Place"})
    {
        auto progress = std::dynamic_pointer_cast<CoinSpendProgress>(ReadProgress(tag));
        ASSERT_TRUE(progress) << tag;
        EXPECT_EQ(progress->CurrencySpent, 4.5);
    }

    // The tag of a static condition gives null quietly, whereas the tag of an unrelated type gives
    // null and an error that quotes it.
    Log::Capture log;
    EXPECT_FALSE(ReadProgress("Missions.Mission+StaticConditionBase`1+Data[[Missions.RoomCollect]]"));
    EXPECT_EQ(log.Errors(), "");
    EXPECT_FALSE(ReadProgress("Capo, Dunmarrow.PlayMode"));
    EXPECT_TRUE(log.Has(Severity::Error, "'Capo, Dunmarrow.PlayMode' is no known progress of a mission"));
}

TEST(Capo, UnitClassesAreReadByTheirOldNamesToo)
{
    std::pair<const char*, Capo::Stats> names[] = {{"Strength", Capo::Stats::Enforcer},
                                                   {"HUSTLER", Capo::Stats::Hustler},
                                                   {"intelligence", Capo::Stats::Hustler},
                                                   {"charisma", Capo::Stats::Negotiator},
                                                   {"", Capo::Stats::None}};
    for (auto [name, unitClass] : names)
        EXPECT_EQ(FromJson<Capo::Stats>(Json(name)), unitClass) << name;
    EXPECT_EQ(ToJson(Capo::Stats::Negotiator), Json("Negotiator"));
}

TEST(BundleRevealData, CountsTokensOneByOneAndCardsByKind)
{
    BundleRevealData bundle;
    EXPECT_FALSE(bundle.ShouldShowReveal());
    bundle.amountCurrencies = {{CurrencyTypes::Hard, 50}};
    EXPECT_FALSE(bundle.ShouldShowReveal());
    EXPECT_EQ(bundle.TotalItems(), 1);
    bundle.capoTokens = {{Rarity::Common, 5}, {Rarity::Rare, 2}};
    bundle.weaponCards.emplace_back().quantity = 10;
    EXPECT_TRUE(bundle.ShouldShowReveal());
    EXPECT_FALSE(bundle.ShowCapoReveal());
    // One currency whatever its amount, 5 + 2 tokens, and one card entry whatever its quantity: 1
    // + 7 + 1 = 9.
    EXPECT_EQ(bundle.TotalItems(), 9);
    bundle.newBriefcases.push_back(std::make_shared<BriefcaseData>());
    EXPECT_TRUE(bundle.ShowCapoReveal());
}
