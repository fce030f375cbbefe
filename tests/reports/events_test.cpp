/*
 * Fires events of the game and compares the lines that the report services write for them. The
 * fixture first brings the game into the city, so the reports of the start are written and a save
 * exists. ReportOf counts the lines, fires one event and turns only the new lines into text,
 * without the long state of the player that may precede an event's own parameters. The tests then
 * check names, receivers and formats, then that state itself, and last the switches that silence
 * the reports.
 */
#include "tests/outside/report_lines.h"
#include "tests/program/game_test.h"

#include "game/backend/analytics_listener_service.h"
#include "game/backend/server_service.h"
#include "game/city/city_events.h"
#include "game/mansion/operation_service.h"
#include "game/missions/mission_events.h"
#include "game/records/card_events.h"
#include "game/records/game_events.h"
#include "game/shootout/fight_reports.h"
#include "game/tutorial/ftue_service.h"

class ReportedEventsTest : public GameTest
{
protected:
    ReportedEventsTest()
    {
        RunUntil([&] { return IsInCity(); });
    }

    // What this event makes of its fields, and who hears it with the state of the player (+) or without it.
    template <class Event>
    std::string ReportOf(const Event& event)
    {
        // The lines of the start and of earlier events are still in the list, so only those from
        // this index on belong to the event.
        const size_t before = ReportLines().size();
        EventManager::Fire(event, std::string("Test"));
        std::string text;
        const std::vector<Json> lines = ReportLines();
        // One event may write several lines, for instance when one service gets other parameters
        // than the rest.
        for (size_t i = before; i < lines.size(); ++i)
        {
            Json::Members own = lines[i]["parameters"].All();
            // The state stands before the event's own parameters and ends with
            // totalReservedMemory. Everything up to and including that name is erased, so a line
            // that ends with "cityIndex":3 after the state is left with {"cityIndex":3}. Without
            // that name nothing is erased. A new value at the end of the state would turn up in
            // the expectations below.
            const auto lastOfState = std::ranges::find(own, "totalReservedMemory", &Json::Members::value_type::first);
            // This is noted before the erasing, which makes the iterator invalid.
            const bool hasState = lastOfState != own.end();
            if (hasState)
                own.erase(own.begin(), lastOfState + 1);
            const auto& services = lines[i]["services"].Elements();
            text += Join(services, " ", [](const Json& service) { return service.AsText(); }) +
                    (hasState ? " + " : " ") + lines[i]["name"].AsText() + Json(std::move(own)).Dump() + "\n";
        }
        return text;
    }
};

TEST_F(ReportedEventsTest, EachHasItsNameItsServicesAndItsParameters)
{
    // The space at the end is the one that ReportOf puts before the name, or before the + when
    // there is a state.
    const std::string all = "EventReports AppReports CampaignReports ";
    // The line's end stands in an ordinary string, because a raw one would keep the backslash and
    // the n as they are.
    EXPECT_EQ(ReportOf(GameLoadEvent{"atlas_service", "STARTED", 1.5f}),
              all + R"(gameLoadEvent{"gameLoadName":"atlas_service","gameLoadTime":1.5,"gameLoadStatus":"STARTED"})"
                    "\n");
    EXPECT_EQ(ReportOf(BuildingEvent{2, 5, "Purchase"}),
              all + R"(+ buildingEvent{"buildingIndex":2,"buildingLevel":5,"buildingAction":"Purchase"})"
                    "\n");
    // This event makes two lines: one with the state for two services, and one with only its own
    // parameter for AppReports.
    EXPECT_EQ(ReportOf(LevelCompleteEvent{3}), R"(EventReports CampaignReports + levelComplete{"cityIndex":3})"
                                               "\n"
                                               R"(AppReports levelComplete{"cityIndex":3})"
                                               "\n");
    // Only EventReports hears of crafting.
    EXPECT_EQ(ReportOf(CraftEvent{"Perk", 30, "Rare", "P7"}),
              R"(EventReports + craftEvent{"cardType":"Perk","cardAmount":30,"rarity":"Rare","itemId":"P7"})"
              "\n");
    // The name is put together from the ID and the index: "Intro" and 2 become "Intro_2".
    EXPECT_EQ(
        ReportOf(FTUEEvent{"Intro", 2, "STARTED", 4}),
        all + R"(+ ftueEvent{"ftueID":"Intro","ftueName":"Intro_2","ftueIndex":2,"ftueStatus":"STARTED","ftueGroup":4})"
              "\n");
    // The last two numbers, 3 and 9, arrive as one text, "3|9".
    EXPECT_EQ(
        ReportOf(MissionEvent{"city1-7", 7, "Count", "CLAIMED", "Hard=5", 1, 3, 9}),
        all + R"(+ missionEvent{"missionID":"city1-7","missionLegacyID":"N/A","missionNumber":7,"missionType":"Count",)"
              R"("missionStatus":"CLAIMED","missionRewards":"Hard=5","missionFunnelProgression":"3|9",)"
              R"("missionFunnel":"lengthyCollection"})"
              "\n");
}

TEST_F(ReportedEventsTest, FightsAndOperationsAreToldWhole)
{
    // Fields that are not set are reported as empty text, 0 or false and are not left out, so the
    // report has the same names for each fight.
    DebtCollectorsEvent fight;
    fight.ShootoutStatus = "WIN";
    fight.ShootoutPlayerCapoStats = {"a", "b", "c", "d"};
    // The fields are counted from one in the report: index 3 becomes shootoutEnemyCapoStats4, and
    // the three before it stay empty.
    fight.ShootoutEnemyCapoStats[3] = "boss";
    fight.DebtCollectorLevel = 12;
    fight.DebtCollectorBoss = true;
    EXPECT_EQ(ReportOf(fight),
              "EventReports AppReports CampaignReports + debtCollectorsEvent"
              R"({"debtCollectorLevel":12,"debtCollectorBoss":true,"shootoutStatus":"WIN","shootoutRoom":0,)"
              R"("shootoutPerksBrought":"","shootoutPerksUsed":"","shootoutPlayerPowerLevel":"",)"
              R"("shootoutPlayerCapoStats1":"a","shootoutPlayerCapoStats2":"b","shootoutPlayerCapoStats3":"c",)"
              R"("shootoutPlayerCapoStats4":"d","shootoutEnemyPowerLevel":"","shootoutEnemyCapoStats1":"",)"
              R"("shootoutEnemyCapoStats2":"","shootoutEnemyCapoStats3":"","shootoutEnemyCapoStats4":"boss"})"
              "\n");

    OperationEvent operation{.ActionType = OperationEvent::Action::Claimed, .QuestNumber = 4};
    // The requirements are given in one list, but the report splits them by type. With no perk
    // among them, that parameter is an empty text and not an empty list. Only the capo has a Stat.
    operation.Requirements = {{CardRewardType::Weapon, Rarity::Epic, 3},
                              {CardRewardType::Capo, Rarity::Rare, 2, Capo::Stats::Hustler}};
    operation.Reward.capoTokens[Rarity::Rare] = 6;
    // The weapon card with true loses its name and reports null as its SpecificItem, while the
    // capo card with false reports "Tino".
    operation.Reward.weaponCards.push_back({{{5}, true, Rarity::Epic}, "ignored"});
    operation.Reward.capoCards.push_back({{{7}, false, Rarity::Common}, "Tino"});
    const std::string report = ReportOf(operation);
    // Each part is looked for by itself, so their order is free. The lists are JSON inside a text,
    // hence the escaped quotes, and rarities are numbers there: Common 0, Rare 1, Epic 2.
    for (const char* part :
         {R"("operationAction":"Claimed")", R"("operationQuestNumber":4)",
          R"("operationCapoRequirements":"[{\"Level\":2,\"Rarity\":1,\"Stat\":1}]")",
          R"("operationWeaponRequirements":"[{\"Level\":3,\"Rarity\":2}]")", R"("operationPerkRequirements":"")",
          R"("operationTokenReward":"[{\"Quantity\":6,\"Rarity\":1,\"SpecificItem\":null}]")",
          R"("operationCapoCardReward":"[{\"Quantity\":7,\"Rarity\":0,\"SpecificItem\":\"Tino\"}]")",
          R"("operationWeaponCardReward":"[{\"Quantity\":5,\"Rarity\":2,\"SpecificItem\":null}]")"})
        EXPECT_NE(report.find(part), report.npos) << part << " is missing in " << report;
}

TEST_F(ReportedEventsTest, TheStateOfThePlayerIsWholeOnceHeHasHadEverything)
{
    UserCoreData& save = SaveGameService::SaveData();
    // The values are chosen to show the formats: a perk count of 1234.56 is reported as the text
    // "1.234560E+003", the gold count as a plain number, and 1e300 must not overflow on its way.
    for (CurrencyTypes type :
         {CurrencyTypes::Soft, CurrencyTypes::Hard, CurrencyTypes::Capo, CurrencyTypes::Perk, CurrencyTypes::Weapon})
    {
        save.Currency[type] = 1234.56;
        save.CurrencyTotal[type] = 1e300;
        save.CityData.CurrentCity().CurrencySpent[type] = 0.5;
    }
    // Set after the loop, which would overwrite it. The report says 99, so the total of gold is
    // cut off and not rounded to 100.
    save.CurrencyTotal[CurrencyTypes::Hard] = 99.9;
    save.weaponsTotal[Rarity::Epic] = 3;
    save.CityData.CurrentCity().briefcasesOpened[EBriefcaseType::Gold] = 2;
    // front() of an empty list would be undefined, so the test has to stop here instead of going
    // on.
    ASSERT_FALSE(save.hiredCapos.empty());
    // A capo with a job counts as assigned, which gives caposCommonAssignedCount its 1.
    save.hiredCapos.front()->Job = Capo::JobType::Patrol;
    EventManager::Fire(LevelCompleteEvent{}, std::string("Test"));
    // The event writes two lines, and the first is the one that carries the state.
    const Json state = ReportLines("levelComplete").front()["parameters"];
    // The state has 82 parameters, and the event adds its cityIndex. A new parameter of the state
    // has to be counted here.
    EXPECT_EQ(state.All().size(), 82u + 1);
    const std::pair<const char*, Json> expected[] = {{"cashCurrencyTotal", "1.000000E+300"},
                                                     {"goldTotal", 99},
                                                     {"mansionLevel", 1},
                                                     {"weaponsEpicTotal", 3},
                                                     {"cityNumber", 1},
                                                     {"perkCurrencyCount", "1.234560E+003"},
                                                     {"goldCount", 1234.56},
                                                     {"goldSpent", 0.5},
                                                     {"briefcaseGoldOpened", 2},
                                                     {"caposCommonAssignedCount", 1},
                                                     {"splitTestName", "Unavailable"},
                                                     {"playerId", ServerService::User().UserData.UserMasterId},
                                                     {"systemLanguage", "English"}};
    for (const auto& [name, value] : expected)
        EXPECT_EQ(state[name], value) << name << " is " << state[name].Dump();
}

TEST_F(ReportedEventsTest, CanBeSwitchedOff)
{
    // Each of the three switches must silence the reports alone, so each is put back before the
    // next is tried; otherwise one could hide that another does nothing. They are static, and a
    // forgotten one would silence later tests as well.
    AnalyticsManager::Overrides().sendAnalyticsEvents = false;
    EXPECT_EQ(ReportOf(LevelCompleteEvent{}), "");
    AnalyticsManager::Overrides().sendAnalyticsEvents = true;
    AnalyticsListenerService::SetCanPushAnalyticsEnabled(false);
    EXPECT_EQ(ReportOf(LevelCompleteEvent{}), "");
    AnalyticsListenerService::SetCanPushAnalyticsEnabled(true);
    BalanceBot::IsBalanceBotRunning = true;
    EXPECT_EQ(ReportOf(LevelCompleteEvent{}), "");
    BalanceBot::IsBalanceBotRunning = false;
    // The same event is reported again now, so the silence above came from the switches.
    EXPECT_NE(ReportOf(LevelCompleteEvent{}), "");
}
