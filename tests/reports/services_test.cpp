/*
 * Checks in a running game what the report services receive, when they receive it and what must
 * not reach them. ValuesOf joins one parameter of all lines with a given name, so a comparison
 * covers the number and the order of the lines as well as their values. The tests of the start
 * clear DebugAdID::HasCheckedForDebugUsers first, because it outlives a game and would let the
 * check be skipped. The last test reads the player's ID from a screen that opens only after a
 * secret gesture.
 */
#include "tests/outside/report_lines.h"
#include "tests/program/game_test.h"

#include "engine/device/app_focus.h"
#include "engine/device/device_info.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"
#include "game/ads/ad_service.h"
#include "game/backend/ad_integration_init_service.h"
#include "game/backend/analytics_manager.h"
#include "game/backend/server_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/start/tracking_consent.h"
#include "game/missions/mission_events.h"
#include "game/server/web_servers.h"
#include "game/ui/screens/hidden_screen.h"

class ReportServicesTest : public GameTest
{
protected:
    // Values are written as JSON: a text keeps its quotes, and a value that isn't there reads
    // null.
    static std::string ValuesOf(std::string_view name, std::string_view parameter)
    {
        return Join(ReportLines(name), " ", [&](const Json& line) { return line["parameters"][parameter].Dump(); });
    }
};

static Task<HttpResponse> NeverAnswer(Http::Message)
{
    const auto never = [] { return false; };
    // The condition doesn't come true, so whoever asked gets neither an answer nor an error and
    // must rely on a time limit of its own.
    co_await WaitUntil(never);
    co_return HttpResponse();
}

TEST_F(ReportServicesTest, WhoeverIsSilentHoldsNobodyUp)
{
    DebugAdID::HasCheckedForDebugUsers = false; // by another test
    // AnswerHere hands back the answer it replaces, which is restored below for later tests.
    const auto list = Http::AnswerHere(DebugDeviceList::address, &NeverAnswer);
    // The game begins again so that its start meets the silent address and the cleared flag.
    Start();
    RunUntil([&] { return IsInCity(); });
    Http::AnswerHere(DebugDeviceList::address, list);
    EXPECT_TRUE(log.Has(Severity::Warning, "The list of debug devices didn't answer in time"));
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(ReportServicesTest, AnEventThatComesTooEarlyIsHeldBack)
{
    DebugAdID::HasCheckedForDebugUsers = false; // by another test
    // The flag may still be true from an earlier game, so the test waits until this start has
    // cleared it.
    RunUntil([] { return !AnalyticsManager::InitialisationComplete; });
    // false means that the event was not sent yet, but it isn't lost: both turn up in the list
    // below.
    EXPECT_FALSE(AnalyticsManager::SendAnalyticEvent("without"));
    EXPECT_FALSE(AnalyticsManager::SendAnalyticEvent("with", {{"a", 1}}));
    // The campaign service takes events at this point already, so what goes to it alone is not
    // held back.
    EXPECT_TRUE(AnalyticsManager::SendAnalyticEvent("others", {}, AnalyticsServices::Campaign));
    RunUntil([] { return AnalyticsManager::InitialisationComplete; });
    EXPECT_TRUE(AnalyticsManager::SendAnalyticEvent("later"));
    // Only what AppReports received is gathered, in the order of arrival.
    std::string received;
    for (const Json& line : ReportLines())
        for (const Json& service : line["services"].Elements())
            if (service.AsText() == "AppReports")
                received += line["name"].AsText() + " ";
    // The held events arrive in the order they were sent, and before the one sent after the
    // initialisation.
    EXPECT_TRUE(received.starts_with("property without with ")) << received;
    EXPECT_TRUE(received.ends_with("later ")) << received;
}

TEST_F(ReportServicesTest, TheyKnowTheAccountTheBreaksAndTheErrors)
{
    RunUntil([&] { return IsInCity(); });
    const std::string id = Json(ServerService::User().UserData.UserMasterId).Dump();
    // Three lines tell the user, and each must carry the same account.
    EXPECT_EQ(ValuesOf("user", "playerId"), id + " " + id + " " + id);
    EXPECT_EQ(ValuesOf("start", "debug"), "null null null null false") << "Players have this version";
    EXPECT_EQ(ValuesOf("cardEvent", "cardAmount"), "-20 20") << "His first capo";
    // The same error twice in a row makes one report, so a fault that returns in every frame
    // doesn't flood the services.
    for (int i = 0; i < 2; ++i)
        Log::Error("The vault is empty");
    EXPECT_EQ(ValuesOf("error", "text"), R"("The vault is empty")");
    // Going away and coming back counts as one suspended session, told once.
    AppFocus::Set(false);
    AppFocus::Set(true);
    EXPECT_EQ(ReportLines("appSessionSuspended").size(), 1u);
    // The event counts cities from zero and the report from one, so 1 becomes "city02".
    EventManager::Fire(CityCompletedEvent{1}, std::string("Test"));
    EXPECT_EQ(ReportLines("city02").size(), 1u);
    Service::Get<RewardService>().Pay(RewardBundles::Money(CurrencyTypes::Hard, 5), {.name = "NewCity"});
    EXPECT_EQ(ValuesOf("hcEvent", "hcSourceSpecific"), R"("NewCity" "NewCity")");
    // The game has to end in its regular way, through Run, for the end of the session to be
    // reported.
    FrameLoop::Current().Quit();
    program->Run();
    EXPECT_EQ(ReportLines("appSessionClosed").size(), 1u);
}

TEST_F(ReportServicesTest, TheyHoldNothingThatIsNobodysBusiness)
{
    RunUntil([&] { return IsInCity(); });
    // The sign-in fails, and an error message is where an address or a password could slip into a
    // report.
    Service::Get<ServerService>().SignInWithEmail("boss@example.org", "olive oil").Forget();
    Run(2);
    // The text begins at 1 because the JSON opens with a quote at 0. It also shows that the error
    // was reported, so the search below has something to go through.
    EXPECT_EQ(ValuesOf("error", "text").find("Unhandled error"), 1u) << "He has no such account";
    const std::string secrets[] = {"boss@example.org", "olive oil", DeviceId(),
                                   AdIntegrationInitService::AttributionId()};
    // The whole line is searched, with names and nested values, not just the parameters that are
    // known to hold text.
    for (const Json& line : ReportLines())
        for (const std::string& secret : secrets)
            EXPECT_EQ(line.Dump().find(secret), std::string::npos) << line.Dump();
}

TEST_F(ReportServicesTest, ACommercialIsToldFromItsStartToItsEnd)
{
    RunUntil([&] { return IsInCity(); });
    auto& ads = Service::Get<AdService>();
    RunUntil([&] { return ads.IsRewardedVideoReady(); });
    bool isPaid = false;
    // The callback comes with the reward, so once isPaid is true all three states of the
    // commercial have been reported.
    ads.ShowRewardedVideo("FreeCash", PlacementId::CITY_FREE_CASH, [&] { isPaid = true; });
    RunUntil([&] { return isPaid; });
    EXPECT_EQ(ValuesOf("adEvent", "adStatus"), R"("STARTED" "ENDED" "REWARDED")");
    EXPECT_EQ(ValuesOf("adView", "adPlacement"), R"("FreeCash" "FreeCash")");
}

// Taps on the halves of the screen; the last finger stays.
TEST_F(ReportServicesTest, AHiddenScreenOpensForWhoKnowsItsGesture)
{
    // This has to be set before the new start, which the rest of the test then uses.
    isSeen = true;
    Start();
    RunUntil([&] { return IsInCity(); });
    auto* screen = World::Current().Find<HiddenScreen>();
    ASSERT_TRUE(screen);
    // Each letter is one touch at 0.3 or 0.7 of the width and half the height. All touches last
    // 0.05 seconds except the last, which is held for the given time; a pause follows each. The
    // result is asked for after the last finger is up, so an open screen must stay open.
    auto tap = [&](std::string_view halves, double pause, double seconds)
    {
        for (size_t i = 0; i < halves.size(); ++i)
        {
            const float x = halves[i] == 'L' ? 0.3f : 0.7f;
            Input::TouchDown(Input::mouse, Screen::Size() * glm::vec2(x, 0.5f));
            Run(i + 1 == halves.size() ? seconds : 0.05);
            Input::TouchUp(Input::mouse);
            Run(pause);
        }
        return screen->IsOpen();
    };
    // The right order held for 2.5 seconds fails and held for 3.5 opens the screen, so the limit
    // lies between the two.
    EXPECT_FALSE(tap("LRRLLRLR", 0.1, 2.5)) << "He let go too early";
    EXPECT_FALSE(tap("LRRLLRLL", 0.1, 3.5)) << "Another order";
    // A pause of 0.7 seconds is already too slow, so a whole second makes sure that the taps so
    // far don't count for the next try.
    Run(1);
    EXPECT_FALSE(tap("LRRLLRLR", 0.7, 3.5)) << "Too slow";
    Run(1);
    EXPECT_TRUE(tap("LRRLLRLR", 0.1, 3.5));
    std::string text;
    for (const Label* label : screen->GetObject().FindAll<Label>())
        text += label->Text() + "\n";
    EXPECT_NE(text.find("Event Reports ID: " + ServerService::User().UserData.UserMasterId), text.npos) << text;
    // The picture is taken only when the variable names a file; getenv gives null otherwise.
    if (const char* file = getenv("HIDDEN_SCREEN_PICTURE"))
        program->SaveScreenshot(file);
    screen->GetObject().FindInChildren<Button>()->Click();
    EXPECT_FALSE(screen->IsOpen());
}
