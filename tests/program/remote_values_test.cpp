/*
 * Sets single remote values by key and checks what the player then meets: prices and rewards,
 * skipped lessons, the offer to remove ads, and ads between screens. Each RemoteValue is a local
 * object that is kept for as long as its checks need it. The tests start in the city and write
 * straight into the save to make the player they need.
 */
#include "engine/core/value_types.h"
#include "game/ads/ad_service.h"
#include "game/city/city_overview_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/missions/mission.h"
#include "game/tutorial/ftue_data.h"
#include "tests/backend/remote_value.h"
#include "tests/program/full_purse.h"
#include "tests/program/game_test.h"

// What the team can change from outside, as the player meets it.
class RemoteValuesTest : public GameTest
{
protected:
    RemoteValuesTest()
    {
        RunUntil([&] { return IsInCity(); });
    }
};

TEST_F(RemoteValuesTest, FiguresFollowTheirMultipliers)
{
    auto& city = Service::Get<CityOverviewService>();
    const auto& buildings = city.CurrentCitySettings().Buildings;
    const BuildingMetadata& dearest = *std::ranges::max_element(buildings, {}, &BuildingMetadata::PurchaseCost);
    const Mission cash{
        .ConditionType = MissionCondition::Collect_X_Currency_Y, .count = 10, .Description = {"Mission_Earn", {"10"}}};
    // The same mission in another currency: the cash multiplier must leave it alone.
    Mission roses = cash;
    roses.currency = CurrencyTypes::Capo;
    CityIncome::CurrencyPerMinute_NonZero = 1000;
    Mission::Saved earned, picked;
    cash.Begin(earned);
    roses.Begin(picked);
    const std::int64_t week = 7 * 10;

    const std::pair<const char*, std::function<double()>> figures[] = {
        {"economy_change_city_first_building_unlock_multiplier", [&] { return city.GetUnlockCost(dearest); }},
        {"economy_change_mansion_roses_multiplier", [&] { return RewardService::GetShootoutRewards_Roses_DC(week); }},
        {"difficulty_mission_cash_multiplier", [&] { return cash.GetProgress(earned).max; }},
    };
    for (const auto& [key, figure] : figures)
    {
        // Taken before the value is set, as the measure for what follows. It must be above 0,
        // because the next check divides by it; a half may come out between 0.48 and 0.52, which
        // leaves room for rounding.
        const double shipped = figure();
        EXPECT_GT(shipped, 0) << key;
        const RemoteValue half(key, "0.5");
        EXPECT_NEAR(figure() / shipped, 0.5, 0.02) << key;
    }

    // Read while no multiplier is set, to be compared under the one below.
    const double ofRoses = roses.GetProgress(picked).max;
    const RemoteValue less("difficulty_mission_cash_multiplier", "0.8");
    // The mission asks for 10 minutes of income, and 10 × 0.8 = 8. The text must follow the
    // target, or the player would read the old figure.
    EXPECT_EQ(cash.Request().locSubstrings.front().SubString(), "8 min") << "and he is told so";
    EXPECT_EQ(roses.GetProgress(picked).max, ofRoses);
    EXPECT_EQ(roses.Request(), roses.Description);
}

// Neither a lesson without a key nor a key without a value skips anything, and "yes" doesn't count
// as "1".
TEST_F(RemoteValuesTest, ALessonIsLeftOutForOneValueAlone)
{
    FTUE_Data lesson;
    EXPECT_FALSE(lesson.ShouldSkip());
    lesson.skipBasedOnRemoteConfigKey = "skip_the_gunsmith";
    EXPECT_FALSE(lesson.ShouldSkip());
    for (const auto& [text, skips] : {std::pair("1", true), std::pair("0", false), std::pair("yes", false)})
    {
        const RemoteValue value("skip_the_gunsmith", text);
        EXPECT_EQ(lesson.ShouldSkip(), skips) << text;
    }
}

TEST_F(RemoteValuesTest, TheTeamSaysWhoIsAskedToBuyCommercialsAwayAndWhoSeesThemBetweenScreens)
{
    auto& ads = Service::Get<AdService>();
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    UserCoreData& save = SaveGameService::SaveData();
    RunUntil([&] { return ads.IsRewardedVideoReady(); });
    // For each rule but the first, one player just misses the threshold while his other figures
    // are high, and one just meets it while they are low. So only the figure that the rule names
    // can decide. Cities count from 0: index 2 is the third and not enough for "CityFourOnwards",
    // index 3 is.
    struct
    {
        const char* behaviour;
        int logins, city, cases;
        bool isAsked;
    } players[] = {
        {"AnyAd", 1, 0, 0, true},
        {"SecondLoginOnwards", 1, 7, 9, false},
        {"SecondLoginOnwards", 2, 0, 0, true},
        {"CityFourOnwards", 9, 2, 9, false},
        {"CityFourOnwards", 1, 3, 0, true},
        {"SecondLeatherBriefcaseOnwards", 9, 7, 1, false},
        {"SecondLeatherBriefcaseOnwards", 1, 0, 2, true},
        {"ThirdLeatherBriefcaseOnwards", 9, 7, 2, false},
        {"ThirdLeatherBriefcaseOnwards", 1, 0, 3, true},
    };
    // Lets the player pay for whatever is offered and reports no starter pack, for as long as it
    // exists.
    const FullPurse purse;
    for (const auto& [behaviour, logins, city, cases, isAsked] : players)
    {
        const RemoteValue value("no_ads_popup_behaviour", behaviour);
        // Popups shown and videos watched for the row before would otherwise still count in this
        // one.
        save.PopupLastShownTimes.clear();
        save.RewardedVideoDailyWatchCounts.clear();
        save.TotalLogins = logins;
        save.CityData.CityIndex = city;
        save.TotalCasesOpened[EBriefcaseTypes::Leather] = cases;
        ads.ShowRewardedVideo("Test", PlacementId::CITY_FREE_CASH, [] {});
        // The city matters only for the call above; the frames that follow run in the first city,
        // where the player really is.
        save.CityData.CityIndex = 0;
        Run(0.5);
        EXPECT_EQ(panels.PanelIsActive(UIPanelIds::Offer_NoAds), isAsked)
            << behaviour << " " << logins << city << cases;
        panels.GoBackFromAll();
        Run(10);
    }

    ads.ToggleInterstitialAds();
    for (const char* on : {"0", "1"})
    {
        const RemoteValue value("ads_interstitials_enabled", on);
        bool isOver = false;
        save.CityData.CityIndex = 2;
        // The videos above have just been watched; clearing their time keeps them from bearing on
        // this ad.
        save.lastRewardedAdTimeStamp = 0;
        IInterstitials::Show(PlacementId::CITY_COMPLETE, [&] { isOver = true; });
        save.CityData.CityIndex = 0;
        // Switched off, Show must call back before it returns. Switched on, the callback is still
        // due here and must come within the 12 seconds below.
        EXPECT_EQ(isOver, std::string_view(on) == "0");
        Run(12);
        EXPECT_TRUE(isOver);
    }
}
