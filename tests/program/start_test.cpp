/*
 * Runs the whole game inside a test and checks what a start, a restart, the loss of the focus and
 * an end do to services, scenes, save data and the log. Most tests let the game run with RunUntil
 * to a known point, such as the login or the city, change something there and look again after a
 * short Run. A test that needs other options resets the program before it makes another on the
 * same folder, because one folder admits one running game. Where a start should fail,
 * ProblemOfStart turns its exception into text. Several settings used here are static and outlive
 * a program, so tests put them back.
 */
#include "tests/program/game_test.h"

#include "engine/device/app_focus.h"
#include "engine/device/files.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"
#include "game/backend/server_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_scene.h"
#include "game/narrative/narrative_controller.h"
#include "game/records/game_events.h"
#include "game/state/time_service.h"
#include "game/ui/screens/start_screens.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/device/test_data_folder.h"

#include <cerrno>
#include <sys/wait.h>

TEST_F(GameTest, BootsThroughLoadingIntoLogin)
{
    // This is early enough to find the framework not yet initialised and to listen before the
    // services report.
    RunUntil([] { return GameFSM::Exists(); });
    EXPECT_EQ(StatePath(), "Loading");
    EXPECT_FALSE(GameFrameworkBootstrapper::FrameworkInitialised());
    std::string reports;
    // Each load event becomes one line, such as "server_service COMPLETED", so the searches below
    // match a whole name and status up to the line's end.
    EventManager::Listen<GameLoadEvent>([&](const GameLoadEvent& load)
                                        { reports += load.gameLoadName + " " + load.gameLoadStatus + "\n"; });
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    // One start and one completion are enough here; the order of the services may change without
    // breaking the test.
    for (const char* report : {"runtimeuiatlas_service STARTED\n", "server_service COMPLETED\n"})
        EXPECT_NE(reports.find(report), reports.npos) << reports;
    EXPECT_TRUE(Service::Get<ServerService>().Ready());
    EXPECT_EQ(World::Current().SceneName(), "SCN_Login");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(GameTest, AChangeOfScenesIsToldBeforeAndAfter)
{
    RunUntil([] { return GameFSM::Exists(); });
    std::vector<std::string> told;
    // One generic lambda serves both events, since both have a sceneName. It also notes which
    // scene is current at that moment, and that is what tells "before" from "after".
    auto tell = [&](const auto& event) { told.push_back(event.sceneName + " in " + World::Current().SceneName()); };
    EventManager::Listen<ChangeSceneEvent>(tell);
    EventManager::Listen<OnSceneChangedEvent>(tell);
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    // The first event still finds SCN_Start, the second already SCN_Login. Comparing the whole
    // list also shows that each was told just once.
    EXPECT_EQ(told, (std::vector<std::string>{"SCN_Login in SCN_Start", "SCN_Login in SCN_Login"}));
}

// Somebody in the scene who needs a service in every frame.
class Regular : public Component
{
    // If a restart took the services away while this scene still had updates to come, the request
    // here would notice.
    void OnUpdate() override { EXPECT_FALSE(Service::Get<ServerService>().IsDestroyed()); }
};

TEST_F(GameTest, AHardRestartIsAFreshStart)
{
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    // The Ref turns empty when its service is destroyed, so it can be tested after the restart,
    // when a plain pointer would dangle.
    Ref<ServerService> old(&Service::Get<ServerService>());
    old->SetUser({});
    // Nothing takes this pause back before the restart, and its sender goes away with the old
    // services. The second start has to reach the login all the same.
    EventManager::Fire(TimeService::PauseRequest{true}, old);
    World::Current().NewObject("Regular").Add<Regular>();
    int heard = 0;
    // This listener belongs to the first game. The restart must drop it, so heard stays 0 although
    // the second start runs as far as the login.
    EventManager::Listen<GameStartupCompleteEvent>([&] { ++heard; });
    GameScene::HardRestartGame();
    Run(0.1);
    EXPECT_FALSE(old);
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    // The emptied reference must not pass for one to the new service.
    EXPECT_FALSE(old == &Service::Get<ServerService>());
    EXPECT_FALSE(ServerService::UserLoggedIn());
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(GameTest, WithoutTheFocusItLoadsAndSavesAndThenStandsStill)
{
    // The number of the frame must not move during a whole second, which shows that no frames run
    // at all, not merely that the game is paused.
    auto expectStandstill = [&]
    {
        const int frame = Time::Frame();
        Run(1);
        EXPECT_EQ(Time::Frame(), frame);
    };
    // The focus is gone before the first frame, so the whole way from loading to the city is made
    // without it.
    AppFocus::Set(false);
    RunUntil([&] { return StatePath() == "CityOverview.Overview"; });
    Run(7); // until the city is seen, and saved
    expectStandstill();
    AppFocus::Set(true);
    RunUntil([&] { return IsInCity(); });

    // He may go on with another device.
    for (bool isAnswered : {true, false})
    {
        // The same loss of focus is played twice: first with a back end that answers, then with
        // one that is broken.
        Run(1);
        // Earlier uploads must not count among those that the loss of the focus causes.
        BackEnd::ForgetCalls();
        // With a broken back end no upload can finish. The game must still come to its standstill
        // and not wait for the answer.
        if (!isAnswered)
            BackEnd::Break("*", {.times = 1000, .seconds = -1});
        AppFocus::Set(false);
        Run(2);
        // The bool counts as a number here: exactly one finished upload when the back end answers,
        // none when it doesn't.
        EXPECT_EQ(std::ranges::count(BackEnd::Calls(), "FinishUpload"), isAnswered);
        expectStandstill();
        AppFocus::Set(true);
    }
}

TEST_F(GameTest, ASlowMachineShowsTheLoadingScreenBeforeItLoads)
{
    RunUntil([&] { return IsInCity(); });
    const std::string city = World::Current().SceneName();
    // A quarter of a second is seven and a half times 1.0 / 30, and this is the slowness the test
    // is about.
    auto showNext = [&] { program->Advance(0.25, 1.0 / 30); };
    auto isCovered = [] { return Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Loading); };
    // The request is fired from within the update of a frame, as the game itself would do it, and
    // not between two pictures.
    FrameLoop::Current().Poll(Phase::Update,
                              []
                              {
                                  EventManager::Fire(BootBackToLoginEvent{}, std::string("test"));
                                  return true;
                              });
    // After a single picture the panel must cover the screen while the city is still the current
    // scene: the cover comes first, the change of scenes after it.
    showNext();
    EXPECT_TRUE(isCovered());
    EXPECT_EQ(World::Current().SceneName(), city);
    // The limit of 100 ends the loop even if the panel stays for good. More than one covered
    // picture is expected, so the panel isn't just a flicker.
    int pictures = 0;
    for (; isCovered() && pictures < 100; ++pictures)
        showNext();
    EXPECT_GT(pictures, 1);
    EXPECT_EQ(World::Current().SceneName(), "SCN_Login");
}

TEST_F(GameTest, TheScreenStaysBrightForWhoeverPlaysOrWatches)
{
    RunUntil([&] { return IsInCity(); });
    EXPECT_TRUE(program->IsPlayerThere());
    // Without any input the player counts as gone after 121 seconds at the latest.
    Run(121);
    EXPECT_FALSE(program->IsPlayerThere());
    EventManager::Fire(NarrativeEvents::RequestNarrative{NarrativeGraph::OfLine("Tutorial_Cafe")}, std::string("test"));
    Run(0.1);
    EXPECT_TRUE(program->IsPlayerThere()) << "somebody talks to him";
    // Moving the device clock by ten minutes replaces a long run. No frame passes before the next
    // check, so the answer must be worked out from the clock when it is asked for. The old time is
    // then put back for the rest of the test.
    const std::int64_t now = Time::DeviceUtc();
    Time::SetDeviceUtc(now + TimeSpan::FromMinutes(10).ticks);
    EXPECT_FALSE(program->IsPlayerThere()) << "he has fallen asleep over it";
    Time::SetDeviceUtc(now);
    // Once the story is left, its bright time ends too, as there was no input since the start.
    NarrativeController::Instance()->UI_ExitNarrativeScene();
    Run(1);
    EXPECT_FALSE(program->IsPlayerThere());
    // Turning the wheel counts as a sign of life, even without a tap.
    Input::Wheel({5, 5}, 1);
    Run(0.1);
    EXPECT_TRUE(program->IsPlayerThere());
    // The effect of the wheel has to wear off first; otherwise the return of the focus couldn't be
    // told from it.
    Run(121);
    AppFocus::Set(false);
    Run(1);
    EXPECT_FALSE(program->IsPlayerThere());
    AppFocus::Set(true);
    Run(0.1);
    EXPECT_TRUE(program->IsPlayerThere()) << "he has come back to the window";
    Run(121);
    EXPECT_FALSE(program->IsPlayerThere());
}

// A task may hold something that it gives back to a service: the HUD that a story covers, for instance.
static Task<> HoldUntilTheEnd(std::vector<bool>& wasThere)
{
    // The destructor runs when the coroutine's frame is destroyed, whether the task ends or is cut
    // off. It asks with TryGet, so a missing service is noted as false instead of being demanded.
    struct Borrowed
    {
        ~Borrowed() { wasThere.push_back(Service::TryGet<DunmarrowUIPanelService>()); }
        std::vector<bool>& wasThere;
    } borrowed{wasThere};
    // The wait outlasts the test, so the task can only end by being cut off with the game around
    // it.
    co_await Delay(1000);
}

TEST_F(GameTest, TasksEndBeforeServices)
{
    // Tasks write here as they are destroyed, so the list has to outlive the program.
    std::vector<bool> wasThere;
    // The first round ends its task by a hard restart, the second by the end of the program. Both
    // ways must destroy tasks while the panel service still exists.
    for (int start = 0; start < 2; ++start)
    {
        RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
        HoldUntilTheEnd(wasThere).Forget();
        if (start == 0)
            GameScene::HardRestartGame();
        Run(0.1);
    }
    // The program is ended by hand, since its own end at the close of the test would come after
    // the comparison.
    program.reset();
    EXPECT_EQ(wasThere, (std::vector{true, true}));
}

TEST_F(GameTest, ARestartWhileServicesStartLeavesNothingOfTheFirst)
{
    // The first entry in the list of services marks a start that is under way but not finished,
    // which is the moment to interrupt it.
    RunUntil([] { return ServiceProvider::Instance() && !ServiceProvider::Instance()->Services().empty(); });
    GameScene::HardRestartGame();
    int starts = 0;
    // Two waits are needed: a state machine of the first start would satisfy the second one at
    // once.
    RunUntil([] { return !GameFSM::Exists(); });
    RunUntil([] { return GameFSM::Exists(); });
    EXPECT_FALSE(GameFrameworkBootstrapper::FrameworkInitialised());
    // Listening starts only now because a hard restart drops earlier listeners.
    EventManager::Listen<GameStartupCompleteEvent>([&] { ++starts; });
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    // The extra second gives leftovers of the first start time to report a second completion,
    // which would make starts 2.
    Run(1);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(GameTest, AHeadlessRunEndsWhenTheGameCannotStart)
{
    // Without templates the component based services find no scene object, so the start must fail.
    SettingsAssets::Get<GameSettings>()->ServiceTemplates.clear();
    // Run has to return by itself with 1. A headless game that went on after such an error would
    // leave its caller waiting.
    EXPECT_EQ(program->Run(), 1);
    EXPECT_TRUE(log.Has(Severity::Error, " is a component based service, but has no assigned scene object"));
}

TEST_F(GameTest, TheGameCanEndItself)
{
    RunUntil([&] { return IsInCity(); });
    // The change is made in memory just before the end, so finding it after the next start shows
    // that quitting saves.
    SaveGameService::SaveData().cityArea = "Harbour";
    FrameLoop::Current().Quit();
    EXPECT_EQ(program->Run(), 0);
    Start();
    // The save is not there at once after a start, hence the wait instead of a plain check.
    RunUntil([&] { return SaveGameService::SaveData().cityArea == "Harbour"; });
}

TEST_F(GameTest, WeakDevicesMayHaveLessToDraw)
{
    // The settings must be changed before the first frame, because the start applies them by the
    // time the state machine exists.
    Ref<GameSettings> settings = SettingsAssets::Get<GameSettings>();
    settings->ShouldDownRes = true;
    settings->DownResModifier = 2;
    settings->TargetFrameRate = 30;
    RunUntil([] { return GameFSM::Exists(); });
    EXPECT_EQ(Time::TargetFrameRate(), 30);
    EXPECT_EQ(Screen::WorldDivisor(), 2);
    // The divisor outlives this program and would coarsen the picture of later tests.
    Screen::SetWorldDivisor(1);
}

TEST_F(GameTest, SpeaksTheLanguageThatWasChosenLast)
{
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::English);
    // Thai is chosen and saved, German only chosen. After the new start Thai must be back, so the
    // saved choice decides and not the last one made.
    LocManager::SetLanguage(LocLanguages::Thai);
    LocManager::SaveLanguageSelection();
    LocManager::SetLanguage(LocLanguages::German);
    Start();
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::Thai);
}

TEST(Options, SayWhatIsWrong)
{
    // The first entry stands for the program's name, as in main, and is no option. "german" in
    // small letters is accepted for German.
    const char* good[] = {"dunmarrow", "--headless", "--size", "640x480",    "--run-seconds",
                          "2.5",       "--log",      "error",  "--language", "german"};
    ProgramOptions options = ReadOptions(std::size(good), good);
    EXPECT_TRUE(options.headless);
    EXPECT_EQ(options.size, glm::ivec2(640, 480));
    EXPECT_EQ(options.runSeconds, 2.5);
    EXPECT_EQ(options.language, LocLanguages::German);
    EXPECT_EQ(options.log, Severity::Error);
    // Each line is wrong in one way: an unknown option, a missing value, a size without a height,
    // a word for a number, a negative speed, an unknown language.
    for (std::vector<const char*> bad : std::vector<std::vector<const char*>>{{"", "--sise", "1x1"},
                                                                              {"", "--size"},
                                                                              {"", "--size", "640"},
                                                                              {"", "--run-seconds", "soon"},
                                                                              {"", "--speed", "-1"},
                                                                              {"", "--language", "Latin"}})
        EXPECT_THROW(ReadOptions(int(bad.size()), bad.data()), ArgumentError);
}

TEST_F(GameTest, ADataFolderHasOneGameAtATime)
{
    Run(1);
    constexpr int begun = 0, refused = 2;
    auto secondStart = [&]
    {
        // A real second process is started, as two programs in this one would not show how
        // processes keep each other out. A start that succeeds ends after a second by itself.
        const std::string command =
            Format("\"{0}\" --headless --run-seconds 1 --data {1} >/dev/null 2>&1", PROGRAM, folder);
        // std::system returns a wait status, from which the exit code has to be taken before it
        // can be compared.
        return WEXITSTATUS(std::system(command.c_str()));
    };
    const std::string mark = folder + "/automated-player.txt"; // he plays, and a person wants to see it
    Files::Write(mark, "");
    // The refused start must leave the folder as it was: the mark is still there, and the only log
    // is that of the running game.
    EXPECT_EQ(secondStart(), refused);
    EXPECT_TRUE(Files::Exists(mark));
    EXPECT_EQ(Files::List(folder + "/Logs", "log").size(), 1u);
    // The end of the first game frees the folder. The same command now succeeds, and that start
    // removes the mark.
    program.reset();
    EXPECT_EQ(secondStart(), begun);
    EXPECT_FALSE(Files::Exists(mark));
}

TEST_F(GameTest, AStartThatGoesNoFurtherSaysWhyAndEnds)
{
    program.reset();
    // The text of the obstacle is static and is set before the program loads the scene that shows
    // it.
    StartObstacleMessage::body = "Start_AlreadyRunning_Body";
    program = std::make_unique<Program>(ProgramOptions{
        .headless = true, .dataFolder = folder, .scene = SOURCE_FOLDER "/content/scenes/SCN_StartObstacle.json"});
    Run(0.5);
    std::string texts;
    for (Label* label : World::Current().FindAll<Label>())
        texts += label->Text();
    EXPECT_NE(texts.find("already running"), texts.npos) << texts;
    // The button has to end the program, since this scene leads nowhere else.
    World::Current().Find<Button>()->Click();
    EXPECT_TRUE(FrameLoop::Current().IsQuitting());
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(GameTest, TheSceneOfTheCitiesStartsTheGame)
{
    // The program starts with the city's scene instead of the usual first one, and must still go
    // through a full start into a playable city.
    program.reset();
    program = std::make_unique<Program>(
        ProgramOptions{.headless = true, .dataFolder = folder, .scene = SOURCE_FOLDER "/content/scenes/SCN_City.json"});
    RunUntil([this] { return IsInCity(); });
    EXPECT_EQ(log.Errors(), "");
}

// Tries a start and returns its problem, or nothing when it succeeds. The Program is a temporary
// that ends at once, so a successful try leaves the folder free for the next one. Exceptions of
// other types pass through and fail the test.
static std::string ProblemOfStart(const std::string& data, const std::string& outside = "")
{
    try
    {
        Program({.headless = true, .dataFolder = data, .outsideFolder = outside});
        return "";
    }
    catch (const InvalidOperationError& error)
    {
        return error.what();
    }
}

// It lies on a card that isn't there, or on a full disk.
TEST_F(GameTest, AMissingDataFolderIsMadeOrNamed)
{
    program.reset();
    // The hook lets the creation of a folder fail with ENOSPC and all other steps pass with 0,
    // which plays a full disk without filling one.
    Files::SetStepHook([](Files::Step step, const std::string&)
                       { return step == Files::Step::CreateFolder ? ENOSPC : 0; });
    EXPECT_NE(ProblemOfStart(folder + "/new").find("the disk is full"), std::string::npos);
    EXPECT_EQ(StartObstacleMessage::body, LocStruct("Start_FullDisk_Body", {folder + "/new"}));
    // The hook is static and would spoil the starts below.
    Files::SetStepHook(nullptr);
    // The link points to a folder that doesn't exist yet, like one to a card that was taken out. A
    // start through it must fail and must not create the target. A start at the target itself
    // creates it with its parents, and after that the link works too, so the order of these tries
    // matters.
    const std::string link = folder + "/link", card = folder + "/card/dunmarrow";
    std::filesystem::create_symlink(card, link);
    EXPECT_NE(ProblemOfStart(link).find("no data folder " + link), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists(folder + "/card"));
    EXPECT_EQ(ProblemOfStart(card), "");
    EXPECT_EQ(ProblemOfStart(link), "");
}

// What root writes among a player's files is lost to him.
TEST_F(GameTest, NobodyStartsAmongFilesOfAnother)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "only root can give files away";
    program.reset();
    std::filesystem::create_directories(folder + "/Outside");
    auto problemOfStart = [&] { return ProblemOfStart(folder, folder + "/Outside"); };
    {
        // The process is an ordinary user only while this object lives. The block ends before the
        // calls of chown, which need root again.
        const OrdinaryUser player;
        EXPECT_NE(problemOfStart().find("belongs to root"), std::string::npos);
    }
    // One folder at a time is given to the player and then taken back, so the message must name
    // the very folder that is his.
    for (const std::string& his : {folder, folder + "/Outside"})
    {
        ASSERT_EQ(chown(his.c_str(), OrdinaryUser::id, 0), 0);
        EXPECT_NE(problemOfStart().find("doesn't run as root where " + his + " belongs to"), std::string::npos);
        ASSERT_EQ(chown(his.c_str(), 0, 0), 0);
    }
    // When everything belongs to root again, root may start: it is the mixture of owners that is
    // refused.
    EXPECT_EQ(problemOfStart(), "");
}
