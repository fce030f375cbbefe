#include "tests/program/game_test.h"

#include "engine/scene/world.h"
#include "game/backend/server_service.h"
#include "game/framework/game_scene.h"
#include "game/framework/service.h"
#include "game/records/framework_events.h"
#include "game/ui/loc_manager.h"

TEST_F(GameTest, BootsThroughLoadingIntoLogin)
{
    RunUntil([] { return GameFSM::Exists(); });
    EXPECT_EQ(StatePath(), "Loading");
    EXPECT_FALSE(GameFrameworkBootstrapper::FrameworkInitialised());
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    EXPECT_TRUE(Service::Get<ServerService>().Ready());
    EXPECT_EQ(World::Current().SceneName(), "SCN_Login");
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(GameTest, AHardRestartIsAFreshStart)
{
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    Ref<ServerService> old(&Service::Get<ServerService>());
    int heard = 0;
    EventManager::Listen<GameStartupCompleteEvent>([&] { ++heard; });
    GameScene::HardRestartGame();
    Run(0.1);
    EXPECT_FALSE(old);
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    EXPECT_FALSE(old == &Service::Get<ServerService>());
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(GameTest, SpeaksTheLanguageThatWasChosenLast)
{
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::English);
    LocManager::SetLanguage(LocLanguages::Thai);
    LocManager::SaveLanguageSelection();
    LocManager::SetLanguage(LocLanguages::German);
    Start();
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::Thai);
}

TEST(Options, SayWhatIsWrong)
{
    const char* good[] = {"dunmarrow", "--headless", "--size", "640x480",    "--run-seconds",
                          "2.5",       "--log",      "error",  "--language", "german"};
    ProgramOptions options = ReadOptions(std::size(good), good);
    EXPECT_TRUE(options.headless);
    EXPECT_EQ(options.size, glm::ivec2(640, 480));
    EXPECT_EQ(options.runSeconds, 2.5);
    EXPECT_EQ(options.language, LocLanguages::German);
    EXPECT_EQ(options.log, Severity::Error);
    for (std::vector<const char*> bad : std::vector<std::vector<const char*>>{{"", "--sise", "1x1"},
                                                                              {"", "--size"},
                                                                              {"", "--size", "640"},
                                                                              {"", "--run-seconds", "soon"},
                                                                              {"", "--speed", "-1"},
                                                                              {"", "--language", "Latin"}})
        EXPECT_THROW(ReadOptions(int(bad.size()), bad.data()), ArgumentError);
}
