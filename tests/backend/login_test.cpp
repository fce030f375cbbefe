/*
 * Plays the game's login from start to city against a back end whose accounts lie in a folder, and
 * checks that no fault, restart or change of account costs a player his game. The tests start
 * programs on data folders that stand for devices, so two data folders with one accounts folder
 * are two devices of one player. They steer by panels, events and direct service calls, and inject
 * trouble through BackEnd::Break, Files::SetStepHook and Http::SetNetworkReachable. These settings
 * reach beyond a single program, so a fault may be set before a start and is often lifted while
 * the game still waits. Checks read the save, the account id and the open panels, and sometimes
 * the files on disk.
 */
#include "engine/device/files.h"
#include "game/backend/panels/account_panels.h"
#include "game/backend/server_service.h"
#include "game/framework/services/service.h"
#include "game/records/backend_keys.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/state/hashed_dict.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

#include "engine/ui/button.h"
#include "engine/ui/input.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"

// Adds to GameTest what login tests need: shortcuts to panels, the save and the account, and a
// start with another device or accounts folder. It holds no state of its own. The program and its
// folder come from the base.
class LoginTest : public GameTest
{
protected:
    DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    bool IsOpen(PanelID panel)
    {
        // Uses TryGet because tests poll this while the game starts or returns to the office, when
        // the panel service may not exist. No service counts as a closed panel.
        auto* panels = Service::TryGet<DunmarrowUIPanelService>();
        return panels && panels->PanelIsActive(panel);
    }
    void Press(PanelID panel, std::string_view path)
    {
        // The path is relative to the panel's root object. A wrong path fails the test with its
        // text, but ASSERT_TRUE only leaves this helper, so the caller goes on after it.
        SceneObject* object = Panels().GetPanel(panel).GetObject().FindChild(path);
        ASSERT_TRUE(object) << path;
        TapControl(*object);
    }
    // The path must exist in the panel and lead to an object with an InputField, as the result of
    // FindChild is used directly. The same holds for the Label in Tells.
    InputField& FieldOf(PanelID panel, std::string_view path)
    {
        return Panels().GetPanel(panel).GetObject().FindChild(path)->Need<InputField>();
    }
    void Fill(PanelID panel, std::string_view path, std::string_view text) { FieldOf(panel, path).SetText(text); }
    // Looks for a part of the text, with upper and lower case kept apart, so a test names only the
    // words that matter, such as an address or a name.
    bool Tells(PanelID panel, std::string_view path, std::string_view words)
    {
        return Panels().GetPanel(panel).GetObject().FindChild(path)->Need<Label>().Text().find(words) != words.npos;
    }
    // Only waits for the city and triggers nothing. After something that should lead back to the
    // office, a test must first wait until the city has been left. Otherwise the condition already
    // holds in the old city, and the checks that follow would read the old game.
    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
    }

    // Starts the game on chosen accounts. The device is a suffix put straight onto the folder's
    // name: "-other" gives a folder beside the test's own, which the test has to remove itself.
    void StartWith(const std::string& accounts, const std::string& device = "")
    {
        // The old program must end first, because ending it can still save and upload. Then the
        // save in memory is emptied, so that what the next program shows comes from its device or
        // its accounts and not from the one before.
        program.reset();
        SaveGameService::ReplaceSaveData({});
        program = std::make_unique<Program>(
            ProgramOptions{.headless = true, .dataFolder = folder + device, .outsideFolder = accounts});
    }
    static void AddEmail(const std::string& name, const std::string& password = "secret1")
    {
        ServerService::Server()
            .Authentication->AddUsernamePasswordAsync(name + "@family.example", password, name)
            .Forget();
    }

    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static std::string AccountId() { return ServerService::User().UserData.UserMasterId; }
};

TEST_F(LoginTest, ANewPlayerStandsInTheCityWithinFiveSeconds)
{
    // The number of passes is limited, so a login that hangs ends in the failed check of the state
    // path instead of a long wait.
    for (int frame = 0; frame < 300 && !IsInCity(); ++frame)
        Run(0.01);
    EXPECT_EQ(StatePath(), "CityOverview.Overview");
    EXPECT_EQ(log.Errors(), "");
    const std::string account = AccountId();
    EXPECT_FALSE(account.empty());
    const std::string askedForConversion = Save().SaveSyncHashedState;
    EXPECT_FALSE(askedForConversion.empty());
    Run(1);

    // The same device starts again. It must find the same account, and the hashed state must be as
    // the first start left it, so the work behind it isn't asked for twice. The first start counts
    // as login one, this one as login two.
    Start();
    EnterCity();
    EXPECT_EQ(AccountId(), account);
    EXPECT_EQ(Save().SaveSyncHashedState, askedForConversion);
    EXPECT_EQ(Save().TotalLogins, 2);
    EXPECT_EQ(log.Errors(), "");
}

// Registers an address on one device, signs in with it on a second and then returns to the first.
// On the way the login is refused three times, for empty fields, for a wrong password and for a
// full disk, and after each the same form must still work.
TEST_F(LoginTest, AnEmailLeadsToTheSameCityOnAnotherDevice)
{
    EnterCity();
    const std::string account = AccountId();
    Save().cityArea = "Harbour";
    Save().Currency[CurrencyTypes::Soft] = 1234.5;
    Panels().Show(UIPanelIds::Account_AddEmail);
    Fill(UIPanelIds::Account_AddEmail, "Window/Content/Paper/UserName", "Vito");
    Fill(UIPanelIds::Account_AddEmail, "Window/Content/Paper/Email", "vito@harbour.example");
    Fill(UIPanelIds::Account_AddEmail, "Window/Content/Paper/Password", "rosebud");
    Press(UIPanelIds::Account_AddEmail, "Window/Content/Paper/Register");
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Result); });
    Run(1);
    EXPECT_FALSE(IsOpen(UIPanelIds::Account_AddEmail));
    EXPECT_TRUE(Tells(UIPanelIds::Account_Result, "Window/Content/Text", "vito@harbour.example"));
    // The panel is closed but still there. The password must be gone from its field, while the
    // result above names the address.
    EXPECT_EQ(FieldOf(UIPanelIds::Account_AddEmail, "Window/Content/Paper/Password").Text(), "");
    Panels().Show(UIPanelIds::Account_Debug);
    Run(0.1);
    const SceneObject& menu = *Panels().GetPanel(UIPanelIds::Account_Debug).GetObject().FindChild("Window/Content");
    EXPECT_FALSE(menu.FindChild("AddEmail")->IsActive());
    EXPECT_TRUE(Tells(UIPanelIds::Account_Debug, "Window/Content/Intro", "Vito"));
    EXPECT_TRUE(Tells(UIPanelIds::Account_Debug, "Window/Content/Intro", "vito@harbour.example"));

    // A second data folder beside the first, with the same accounts. The process id keeps test
    // runs that go on side by side out of each other's folders.
    Start("/../other-" + std::to_string(getpid()));
    EnterCity();
    EXPECT_NE(AccountId(), account);
    EXPECT_EQ(Save().cityArea, "");
    Panels().Show(UIPanelIds::Account_Login);
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    EXPECT_TRUE(IsOpen(UIPanelIds::Account_Result)) << "there is nothing to send yet";
    Press(UIPanelIds::Account_Result, "Window/Content/Buttons/Continue");
    RunUntil([&] { return !IsOpen(UIPanelIds::Account_Result); });
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Email", "Vito@harbour.example ");
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Password", "wrong one");
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Result); });
    EXPECT_TRUE(IsOpen(UIPanelIds::Account_Login));
    Press(UIPanelIds::Account_Result, "Window/Content/Buttons/Continue");
    RunUntil([&] { return !IsOpen(UIPanelIds::Account_Result); });
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Password", "rosebud");
    // Only files that end in ".secret" fail to be written. The password is now right, but what he
    // signs in with can't be kept, so this attempt must end in a result and not in a change of
    // account.
    Files::SetStepHook([](Files::Step step, const std::string& path)
                       { return step == Files::Step::Write && path.ends_with(".secret") ? ENOSPC : 0; });
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Result); });
    Press(UIPanelIds::Account_Result, "Window/Content/Buttons/Continue");
    Files::SetStepHook(nullptr);
    RunUntil([&] { return !IsOpen(UIPanelIds::Account_Result); });
    // Nothing is filled in again: the form has to keep address and password after a failure that
    // wasn't his.
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Result); });
    // The login has succeeded, but the game of this device stays until he presses Continue. Only
    // then does the office load the other account's save.
    EXPECT_EQ(Save().cityArea, "");
    Press(UIPanelIds::Account_Result, "Window/Content/Buttons/Continue");
    RunUntil([&] { return !IsInCity(); });
    EnterCity();
    EXPECT_EQ(AccountId(), account);
    EXPECT_EQ(Save().cityArea, "Harbour");
    EXPECT_EQ(Save().Currency[CurrencyTypes::Soft], 1234.5);
    Save().cityArea = "Uptown";
    // Gives the second device time to upload. The first device can learn of "Uptown" only from the
    // account's copy.
    Run(20);

    Start();
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Uptown");
    std::filesystem::remove_all(folder + "/../other-" + std::to_string(getpid()));
}

// Covers a missing line at the start and in the middle of play. Continue must not let him pass
// while the line is away. In the second half, saving without a line leads to the panel, and the
// way back through the office must keep what he did just before.
TEST_F(LoginTest, WithoutALineTheGameWaitsForThePlayer)
{
    Http::SetNetworkReachable(false);
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Disconnect); });
    Press(UIPanelIds::Account_Disconnect, "Window/Content/Buttons/Continue");
    Run(5);
    EXPECT_TRUE(IsOpen(UIPanelIds::Account_Disconnect));
    Http::SetNetworkReachable(true);
    Press(UIPanelIds::Account_Disconnect, "Window/Content/Buttons/Continue");
    EnterCity();

    Save().cityArea = "Harbour";
    Http::SetNetworkReachable(false);
    SaveGameService::SaveGame();
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Disconnect); });
    Http::SetNetworkReachable(true);
    Press(UIPanelIds::Account_Disconnect, "Window/Content/Buttons/Continue");
    RunUntil([&] { return !IsInCity(); });
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
}

// The back end can't send his copies, neither now nor perhaps when he came.
TEST_F(LoginTest, ANewPlayerWhoLosesTheLineGoesOnWithHisSave)
{
    // In the first round the copies could be listed at the start, and the listing fails only
    // later. In the second it fails from the beginning, so the game never learns whether copies
    // exist. Both must let a new player in and keep his save.
    for (bool hadCopies : {true, false})
    {
        program.reset();
        std::filesystem::remove_all(folder);
        if (!hadCopies)
            BackEnd::Break("ListFiles", {.times = 1000, .code = "ServiceUnavailable"});
        Start();
        EnterCity();
        Save().cityArea = "Harbour";
        SaveGameService::SaveGame();
        Run(0.1);
        // A thousand failures are meant to outlast each retry of the round, so only Mend ends the
        // fault. Other tests use the same number in the same way.
        BackEnd::Break("ListFiles", {.times = 1000, .code = "ServiceUnavailable"});
        Panels().Show(UIPanelIds::Account_Settings);
        EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
        // Checked without running a frame: the event itself has to close open panels, or they
        // would still stand over the office.
        EXPECT_FALSE(IsOpen(UIPanelIds::Account_Settings));
        RunUntil([&] { return !IsInCity(); });
        EnterCity();
        EXPECT_EQ(Save().cityArea, "Harbour");
        BackEnd::Mend();
    }
}

// The office dials again and again. Meanwhile he returns to the account of this device, and the game begins anew.
TEST_F(LoginTest, ANewStartEndsTheOldLogin)
{
    EnterCity();
    BackEnd::Break("*", {.times = 1000, .code = "ServiceUnavailable"});
    EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Reconnect); });
    Run(4); // by now it waits for seconds between two attempts
    BackEnd::Mend();
    Panels().GetPanel<LoginPanel>().OnAppleClick();
    Run(0.1);
    // Forgets the attempts of the old login, so that only calls after the new start are counted.
    // The ten seconds in the city are for a leftover loop that still waits between two attempts.
    // If it lived on, it would dial now and the count would be two.
    BackEnd::ForgetCalls();
    EnterCity();
    Run(10);
    EXPECT_EQ(std::ranges::count(BackEnd::Calls(), "SignInWithCustomId"), 1) << "nobody else dials";
    EXPECT_TRUE(IsInCity());
}

TEST_F(LoginTest, ATouchEndsTheWelcome)
{
    // Measures from the moment the login's result is shown until the city. The tenth of a second
    // lies before the measurement with and without a touch, so the two times can be compared.
    auto secondsUntilCity = [this](bool touches)
    {
        RunUntil([this] { return StatePath() == "Login.Login_Result"; });
        Run(0.1);
        if (touches)
            Pointer::Tap(glm::vec2(300, 300));
        const double begin = Time::Now();
        EnterCity();
        return Time::Now() - begin;
    };
    const double usual = secondsUntilCity(false);
    Start();
    // The touch must save more than two seconds. If the usual way took four, this one would have
    // to take less than two.
    EXPECT_LT(secondsUntilCity(true), usual - 2);
    EXPECT_TRUE(Panels().GetPanel(UIPanelIds::Splash).IsPanelClosed()) << "he would see it again over the city";
}

// Four ways to fail: an error code, no answer at all (seconds of -1), JSON of the wrong shape, and
// something that isn't JSON. Each must end in the panel with a problem named, and once the back
// end is mended the game must let him in by itself, without a new start.
TEST_F(LoginTest, WhateverTheBackEndDoesThePlayerReadsItAndIsLetInLater)
{
    EnterCity();
    Save().cityArea = "Harbour";
    for (BackEnd::Fault fault :
         {BackEnd::Fault{.times = 1000, .code = "TitleDisabled"}, BackEnd::Fault{.times = 1000, .seconds = -1},
          BackEnd::Fault{.times = 1000, .text = "[]"}, BackEnd::Fault{.times = 1000, .text = "<html>"}})
    {
        Start();
        BackEnd::Break("*", fault);
        // Asks once a second and stops as soon as the panel is open. A fault without any answer
        // shows only when the game's own patience ends, which must be within 15 seconds.
        for (int second = 0; second < 15 && !IsOpen(UIPanelIds::Account_Reconnect); ++second)
            Run(1);
        EXPECT_TRUE(IsOpen(UIPanelIds::Account_Reconnect));
        EXPECT_NE(Service::Get<ServerService>().Problem(), LocID());
        BackEnd::Mend();
        EnterCity();
        EXPECT_FALSE(IsOpen(UIPanelIds::Account_Reconnect));
        EXPECT_EQ(Save().cityArea, "Harbour");
    }
}

TEST_F(LoginTest, AFullDiskAtTheFirstStartIsNamedUntilThereIsRoom)
{
    // Every write fails, so not even a first account can be kept. The hook is lifted while the
    // game runs, and it must get on without a new start.
    Files::SetStepHook([](Files::Step step, const std::string&) { return step == Files::Step::Write ? ENOSPC : 0; });
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Reconnect); });
    EXPECT_EQ(Service::Get<ServerService>().Problem(), LocStruct("Account_NoRoom"));
    Files::SetStepHook(nullptr);
    EnterCity();
}

// They lie in build/pictures, to be looked at.
TEST_F(LoginTest, WhateverGoesWrongHasAPicture)
{
    isSeen = true;
    std::filesystem::create_directories("build/pictures");
    auto takePicture = [this](PanelID panel, const std::string& name)
    {
        RunUntil([&] { return IsOpen(panel); });
        Run(2);
        const std::string file = "build/pictures/" + name + ".png";
        // Removes the picture of an earlier run. Otherwise the check of the size could pass on an
        // old file though nothing was saved now.
        std::filesystem::remove(file);
        program->SaveScreenshot(file);
        // A PNG of an empty or single-coloured screen compresses to far less than this, so the
        // size tells whether something was drawn. A missing file throws and fails the test as
        // well.
        EXPECT_GT(std::filesystem::file_size(file), 50'000u) << file;
    };
    Http::SetNetworkReachable(false);
    Start();
    takePicture(UIPanelIds::Account_Disconnect, "no_line");
    Http::SetNetworkReachable(true);

    BackEnd::Break("*", {.times = 1000, .code = "TitleDisabled"});
    Start();
    takePicture(UIPanelIds::Account_Reconnect, "closed_title");
    BackEnd::Mend();
    EnterCity();

    Panels().Show(UIPanelIds::Account_Login);
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Email", "vito@harbour.example");
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Password", "wrong one");
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    takePicture(UIPanelIds::Account_Result, "refused_login");
}

// As long as the device has no save and can't learn whether copies exist, it must not begin a new
// game, since the upload of that game could replace the good copy. So the test expects him to stay
// outside the city, even after he has quit in the midst of asking.
TEST_F(LoginTest, AGoodRemoteCopyIsNeverReplacedUnread)
{
    EnterCity();
    Save().CityData.CityIndex = 1;
    Save().cityArea = "Harbour";
    Run(1);
    Start(); // uploads

    // The device has lost its save, and the copies can't be fetched.
    program.reset();
    std::filesystem::remove_all(folder + "/SaveData");
    BackEnd::Break("ListFiles", {.times = 1000, .seconds = -1});
    Start();
    Run(2); // he quits while the game still asks for them
    BackEnd::Mend();
    // The fault changes from no answer to a clear error. The second start follows a quit in the
    // office, which must not leave behind anything that the next start takes for his game.
    BackEnd::Break("ListFiles", {.times = 1000, .code = "ServiceUnavailable"});
    for (const char* start : {"the first", "after he has quit in the office"})
    {
        Start();
        Run(20);
        EXPECT_FALSE(IsInCity()) << start;
    }
    BackEnd::Mend();
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
}

// As if the game had been killed before it had written all of what he signs in with.
TEST_F(LoginTest, ASignInThatIsCutShortLeavesTheOneBefore)
{
    EnterCity();
    AddEmail("Ann");
    Run(1);
    StartWith(folder + "/Outside", "-other");
    EnterCity();
    AddEmail("Ben");
    Run(1);
    auto signIn = [&](const char* email)
    {
        Service::Get<ServerService>().SignInWithEmail(email, "secret1").Forget();
        Run(1);
    };
    signIn("ann@family.example");
    std::string first;
    // Lets the first file with this path be written, again if need be, and fails each other one.
    // The sign-in thus stops with one part on disk and the rest missing, as after a kill. The next
    // start must still sign in as Ann.
    Files::SetStepHook(
        [&](Files::Step step, const std::string& path)
        {
            if (step != Files::Step::Write || path.find("/Secrets/PREVIOUS") == path.npos)
                return 0;
            first = first.empty() ? path : first;
            return path == first ? 0 : EIO;
        });
    signIn("ben@family.example");
    Files::SetStepHook(nullptr);
    // Shows that the hook saw such a file at all. If the files were named otherwise, nothing would
    // be cut short and the test would prove nothing.
    EXPECT_NE(first, "");
    StartWith(folder + "/Outside", "-other");
    EnterCity();
    EXPECT_EQ(Service::Get<ServerService>().EmailOfSignIn(), "ann@family.example");
    program.reset();
    std::filesystem::remove_all(folder + "-other");
}

TEST_F(LoginTest, AClockThatIsSetBackDoesntStopUploads)
{
    EnterCity();
    Run(1);
    // The last upload seems to lie a day in the future, as after setting the clock back. A plain
    // wait until enough time has passed since then would hold back uploads for more than a day.
    Save().LastUploadTimeTicks = Service::Get<TimeService>().TimeUTC().ticks + TimeSpan::ticksPerDay;
    BackEnd::ForgetCalls();
    SaveGameService::SaveGame();
    RunUntil([] { return std::ranges::count(BackEnd::Calls(), "FinishUpload") > 0; });
}

TEST_F(LoginTest, NoGarbledAnswerCostsAGoodRemoteCopy)
{
    EnterCity();
    Save().CityData.CityIndex = 1;
    Save().cityArea = "Harbour";
    Run(1);
    Start(); // uploads
    // One operation at a time answers with valid JSON of a shape that isn't expected. The game
    // runs with the fault, then without it, then starts anew. Wherever the garbled answer came in,
    // the save must still be the remote one, as the device's own was removed.
    for (const char* operation : {"SignInWithCustomId", "AccountInfo", "TitleData", "Time", "Inventory", "ListFiles",
                                  "GetFile", "Statistics", "StartUpload", "PutFile", "FinishUpload"})
    {
        program.reset();
        std::filesystem::remove_all(folder + "/SaveData"); // and this device has nothing to fall back on
        BackEnd::Break(operation, {.times = 1000, .text = "[{}]"});
        Start();
        Run(20);
        BackEnd::Mend();
        Run(20);
        Start();
        EnterCity();
        EXPECT_EQ(Save().cityArea, "Harbour") << operation;
    }
}

// Without the save of this device, the copy is played. Without one, he reads where his game lies; and a folder that
// can't be read at all is like a full disk.
TEST_F(LoginTest, ASaveThatCannotBeReadCostsNeitherItselfNorItsCopy)
{
    EnterCity();
    Save().CityData.CityIndex = 1;
    Save().cityArea = "Harbour";
    Run(1);
    program.reset(); // uploads
    std::string refused = "/SaveData/default.data";
    // Works in two ways, chosen by the text in refused, which it reads by reference on each call.
    // With the file's name only reading that file fails, and writing it succeeds. With
    // "/SaveData/" each step on a path below it fails, except creating the folder. So a test
    // changes the fault by assigning the text.
    auto refuse = [&](Files::Step step, const std::string& path)
    {
        const bool isClosed = refused == "/SaveData/" && step != Files::Step::CreateFolder;
        return (isClosed || step == Files::Step::Read) && path.find(refused) != path.npos ? EACCES : 0;
    };
    Files::SetStepHook(refuse);
    Start();
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
    EXPECT_FALSE(IsOpen(UIPanelIds::Info));

    // Now nothing in the folder can be read or written. The copy is played again, but this time he
    // is told. The uploads must go on, because the copy is the only place where his game is kept.
    refused = "/SaveData/";
    Start();
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
    RunUntil([&] { return IsOpen(UIPanelIds::Info); });
    BackEnd::ForgetCalls();
    RunUntil([] { return std::ranges::count(BackEnd::Calls(), "FinishUpload") > 0; });

    // The path is built while the program runs, since the account id comes from its services.
    const std::string copies = folder + "/Outside/Accounts/" + AccountId() + "/Files";
    program.reset();
    std::filesystem::remove_all(copies);
    refused = "/SaveData/default.data";
    Start();
    EnterCity();
    // With neither a readable save nor a copy a new game begins. It must not take the place of the
    // unreadable file: once reading works again, the old game is back.
    EXPECT_EQ(Save().cityArea, "");
    RunUntil([&] { return IsOpen(UIPanelIds::Info); });
    Files::SetStepHook(nullptr);
    Start();
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
}

// The game lies open here while he plays on another device. Both have the same account.
TEST_F(LoginTest, AGameThatIsLeftAloneGivesWayToTheOneThatIsPlayed)
{
    // A short touch in the corner. It stands for somebody playing, in contrast to the long runs
    // without input, in which the game counts as left alone.
    auto touch = [&]
    {
        Input::TouchDown(0, {1, 1});
        Run(0.1);
        Input::TouchUp(0);
        Run(0.1);
    };
    EnterCity();
    touch();
    Run(20);
    const std::string copy =
        folder + "/Outside/Accounts/" + AccountId() + "/Files/" + UserDataKeys::CoreDataVersioned + ".file";
    program.reset();
    // Keeps the remote copy and the device's save as they were before the other device played.
    // Each round below puts both back.
    const std::string before = *Files::Read(copy), disk = KeepSave();

    Start();
    EnterCity();
    touch();
    Save().cityArea = "Elsewhere";
    // The hour puts the game played elsewhere clearly ahead of the one that lies open here.
    Save().TotalPlayTimeTicks += TimeSpan::ticksPerHour;
    program.reset();
    const std::string elsewhere = *Files::Read(copy);

    // In the first round this device was only left open, so it may simply take over the other
    // game. In the second he has also played here, and the uploads failed, so two different games
    // exist. The one from here must then be put aside in a file, and he must be told.
    for (bool playsHereToo : {false, true})
    {
        SCOPED_TRACE(playsHereToo);
        program.reset();
        Files::Write(copy, before);
        std::filesystem::remove_all(folder + "/SaveData");
        std::filesystem::copy(disk, folder + "/SaveData");
        Start();
        EnterCity();
        if (playsHereToo)
        {
            BackEnd::Break("StartUpload", {.times = 1000, .code = "ServiceUnavailable"});
            Run(1);
            touch();
            Save().cityArea = "Here";
        }
        Run(150);
        BackEnd::Mend();
        // Plays the other device: its copy appears in the account while the game here lies idle.
        Files::Write(copy, elsewhere);
        const std::int64_t played = Save().TotalPlayTimeTicks;
        Run(100);
        EXPECT_EQ(Save().TotalPlayTimeTicks, played) << "nobody plays";
        // Compares within EXPECT_TRUE, so a failure doesn't print two whole saves. The idle game
        // must not upload over the newer copy.
        EXPECT_TRUE(*Files::Read(copy) == elsewhere);
        // Only this touch makes the game look for the other copy. It must leave the city and load
        // that copy instead of going on with its own.
        touch();
        RunUntil([&] { return !IsInCity(); });
        EnterCity();
        EXPECT_EQ(Save().cityArea, "Elsewhere");
        Run(3);
        EXPECT_EQ(IsOpen(UIPanelIds::Info), playsHereToo) << "he reads where it lies";
        EXPECT_EQ(Files::FindAside(folder + "/SaveData/default.data", "other").size(), playsHereToo ? 1u : 0u);

        // His own upload whose answer got lost is no other device.
        touch();
        // The upload arrives, but its answer doesn't. The remote copy is then newer than the game
        // knows of, and it must recognise the copy as its own and not send him to the office.
        BackEnd::Break("FinishUpload", {.times = 1, .losesAnswer = true});
        Run(200);
        touch();
        Run(5);
        EXPECT_TRUE(IsInCity());
    }
    std::filesystem::remove_all(disk);
}

TEST_F(LoginTest, OddNamesOfRemoteCopiesHarmNothing)
{
    EnterCity();
    Save().cityArea = "Harbour";
    Run(1);
    Start(); // uploads
    EnterCity();
    const std::string files = folder + "/Outside/Accounts/" + AccountId() + "/Files/";
    program.reset();
    // Copies a good save under names with a part that isn't a number, without a version, with a
    // part too many, and under a foreign name, next to plain ones. None may stop the reading of
    // the copies or log an error.
    for (const char* name : {"CoreData_1.x.0", "CoreData_", "CoreData_1.2.3.4", "Diary", "CoreData_1.1.0", "CoreData"})
        std::filesystem::copy(files + UserDataKeys::CoreDataVersioned + ".file", files + name + ".file");
    std::filesystem::remove_all(folder + "/SaveData");
    Start();
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
    EXPECT_TRUE(ServerService::User().RemoteCopiesAreRead());
    EXPECT_EQ(log.Errors(), "");
}

// Two accounts on one device. The device has to keep a save for each, because Ben's last progress
// never gets uploaded: after Ann has played in between, his city index of 2 can come only from
// here.
TEST_F(LoginTest, SisterAndBrotherKeepTheirGames)
{
    auto signIn = [&](const std::string& email)
    {
        Service::Get<ServerService>().SignInWithEmail(email, "secret1").Forget();
        Run(1);
        Start();
        EnterCity();
    };
    auto begin = [&](const std::string& name)
    {
        AddEmail(name);
        Save().cityArea = name + "'s";
        Run(20);
    };
    EnterCity();
    begin("Ann");
    Service::Get<ServerService>().ReturnToDevice();
    Preferences::DeleteKey("DeviceId"); // the brother's is another account
    Start();
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Ann's"); // without copies of its own it takes over what is here
    begin("Ben");
    Save().CityData.CityIndex = 2; // and he is further, which only this device knows
    BackEnd::Break("StartUpload", {.times = 1000, .code = "ServiceUnavailable"});

    signIn("ann@family.example");
    EXPECT_EQ(Save().cityArea, "Ann's");
    EXPECT_EQ(Save().CityData.CityIndex, 0);
    signIn("ben@family.example");
    EXPECT_EQ(Save().cityArea, "Ben's");
    EXPECT_EQ(Save().CityData.CityIndex, 2);
}

// Vito signs in on a second device, plays a moment, and gives it back in one way or the other. At home he goes on with
// what he did last, and nobody speaks of two games.
TEST_F(LoginTest, WhoeverChangesAccountsTakesHisLastSecondsAlong)
{
    // Signs in through the panels, as a player does. It waits until the city is left before it
    // waits for the city, so the checks after it see the new account.
    auto signIn = [&](const std::string& name)
    {
        Panels().Show(UIPanelIds::Account_Login);
        Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Email", name + "@family.example");
        Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Password", "secret1");
        Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
        RunUntil([&] { return IsOpen(UIPanelIds::Account_Result); });
        Press(UIPanelIds::Account_Result, "Window/Content/Buttons/Continue");
        RunUntil([&] { return !IsInCity(); });
        EnterCity();
    };
    const std::string otherDevice = "/../other-" + std::to_string(getpid());
    EnterCity();
    const std::string vito = AccountId();
    AddEmail("Vito");
    Run(20);
    Start(otherDevice);
    EnterCity();
    const std::string owner = AccountId();
    AddEmail("Ann");
    Run(1);
    Start(otherDevice);
    EnterCity();
    Panels().Show(UIPanelIds::Account_Login);
    Panels().GetPanel<LoginPanel>().OnAppleClick(); // her address belongs to the account of this device
    RunUntil([&] { return !IsInCity(); });
    EnterCity();
    EXPECT_EQ(AccountId(), owner);
    // Round one gives the device back by signing in with the owner's address, round two by the
    // button for this device. The deed differs, so round two can't pass with what round one left
    // behind.
    for (const bool byEmail : {true, false})
    {
        SCOPED_TRACE(byEmail);
        const std::string deed = byEmail ? "Harbour" : "Uptown";
        if (!byEmail)
            Start(otherDevice);
        EnterCity();
        signIn("Vito");
        EXPECT_EQ(AccountId(), vito);
        Run(1);
        // He leaves right after this, with no time for a regular upload. The change of account
        // itself must send it.
        Save().cityArea = deed;
        if (byEmail)
            signIn("Ann");
        else
        {
            Panels().Show(UIPanelIds::Account_Login);
            Press(UIPanelIds::Account_Login, "Window/Content/Paper/Device");
            RunUntil([&] { return IsOpen(UIPanelIds::YesNo); });
            EXPECT_TRUE(Tells(UIPanelIds::YesNo, "Window/Content/Text", "vito@family.example"));
            // A no changes nothing: the account stays, and the form is open for a second try.
            Press(UIPanelIds::YesNo, "Window/Content/Buttons/No");
            Run(1);
            EXPECT_EQ(AccountId(), vito);
            Press(UIPanelIds::Account_Login, "Window/Content/Paper/Device");
            RunUntil([&] { return IsOpen(UIPanelIds::YesNo); });
            SceneObject& question = Panels().GetPanel(UIPanelIds::YesNo).GetObject();
            question.FindChild("Window/Content/Buttons/Yes")->Need<Button>().Click(); // a finger ends with the game
            RunUntil([&] { return !IsInCity(); });
            EnterCity();
        }
        EXPECT_EQ(AccountId(), owner);

        Start();
        EnterCity();
        EXPECT_EQ(AccountId(), vito);
        EXPECT_EQ(Save().cityArea, deed);
        // Vito goes on at home, so the save that he left on the other device is now old. On his
        // return it must count as an earlier state of the same game and not as a second one.
        Save().TotalPlayTimeTicks += TimeSpan::ticksPerHour;
        Run(1);
        Start(otherDevice);
        EnterCity();
        signIn("Vito");
        Run(3);
        EXPECT_FALSE(IsOpen(UIPanelIds::Info)) << "he has played one game";
        signIn("Ann");
    }
    std::filesystem::remove_all(folder + otherDevice);
}

// Nobody answers, and something else leads him back to the office.
TEST_F(LoginTest, AFormThatWentAwayWhileItWaitedCanBeUsedAgain)
{
    EnterCity();
    // The request never gets an answer, and the event takes the form away while it still waits. If
    // the form only became free with the answer, the later press of Login would do nothing.
    BackEnd::Break("SignInWithEmail", {.seconds = -1});
    Panels().Show(UIPanelIds::Account_Login);
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Email", "vito@harbour.example");
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Password", "rosebud");
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
    RunUntil([&] { return !IsInCity(); });
    BackEnd::Mend();
    EnterCity();
    Panels().Show(UIPanelIds::Account_Login);
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Result); });
    EXPECT_TRUE(Tells(UIPanelIds::Account_Result, "Window/Content/Text", "Fill in")) << "his password is forgotten";
}

// The next key that he presses replaces what was refused, and nothing else.
TEST_F(LoginTest, WhatIsRefusedIsSelected)
{
    EnterCity();
    auto path = [](const std::string& field) { return "Window/Content/Paper/" + field; };
    auto open = [&]
    {
        Panels().Show(UIPanelIds::Account_AddEmail);
        RunUntil([&] { return !Panels().PanelsAnimating(); });
    };
    auto sendRefused = [&](const char* refusal)
    {
        Fill(UIPanelIds::Account_AddEmail, path("UserName"), "Vito");
        Fill(UIPanelIds::Account_AddEmail, path("Email"), "vito@harbour.example");
        Fill(UIPanelIds::Account_AddEmail, path("Password"), "rosebud");
        BackEnd::Break("AddEmail", {.code = refusal});
        Press(UIPanelIds::Account_AddEmail, path("Register"));
        RunUntil([&] { return IsOpen(UIPanelIds::Account_Result); });
    };
    open();
    // Pairs each refusal with the field that it concerns. "UsernameNotAvailable", for instance,
    // must leave UserName selected, so that typing replaces only the name.
    for (const auto& [refusal, field] : {std::pair("InvalidEmailAddress", "Email"),
                                         {"InvalidUsername", "UserName"},
                                         {"InvalidPassword", "Password"},
                                         {"EmailAddressNotAvailable", "Email"},
                                         {"UsernameNotAvailable", "UserName"},
                                         {"AccountAlreadyLinked", "Password"}})
    {
        sendRefused(refusal);
        Press(UIPanelIds::Account_Result, "Window/Content/Buttons/Continue");
        RunUntil([&] { return !IsOpen(UIPanelIds::Account_Result); });
        EXPECT_EQ(Pointer::Selected(), &FieldOf(UIPanelIds::Account_AddEmail, path(field)).GetObject()) << refusal;
    }
    // The last refusal pointed to Email. After closing and opening the form, Password is expected
    // to be selected, so a leftover choice from before would show here.
    sendRefused("InvalidEmailAddress");
    Panels().HideAll();
    RunUntil([&] { return !Panels().PanelsAnimating(); });
    open();
    EXPECT_EQ(Pointer::Selected(), &FieldOf(UIPanelIds::Account_AddEmail, path("Password")).GetObject())
        << "it begins anew";
}

TEST_F(LoginTest, ADataFolderRemembersWhereItsAccountsLie)
{
    const std::string otherDevice = folder + "/../other-" + std::to_string(getpid());
    EnterCity();
    Start("/../other-" + std::to_string(getpid()));
    EnterCity();
    const std::string account = AccountId();
    program.reset();
    // No accounts folder is given this time. The account can be the same only if the data folder
    // has kept where its accounts lie.
    program = std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = otherDevice});
    EnterCity();
    EXPECT_EQ(AccountId(), account);
    std::filesystem::remove_all(otherDevice);
}

// They lie on a drive that comes and goes.
TEST_F(LoginTest, WhileTheAccountsAreAwayHeWaitsAndLosesNothing)
{
    const std::string drive = folder + "/Outside", away = folder + "/away", another = folder + "/Another";
    // True if the game names the absent folder and hasn't created it. An empty folder in its place
    // would look like accounts in which nobody is known, and would be in the way when the real one
    // returns.
    auto waits = [&]
    {
        RunUntil([&] { return IsOpen(UIPanelIds::Account_Reconnect); });
        Run(5);
        return Service::Get<ServerService>().Problem() == LocStruct("Login_NoFolder", {drive + "/Accounts"}) &&
               !std::filesystem::exists(drive);
    };
    EnterCity();
    const std::string device = AccountId();
    StartWith(another);
    EnterCity();
    std::filesystem::rename(drive, away);
    StartWith(drive);
    EXPECT_TRUE(waits()) << "he has named it before the other one";
    // The folder comes back while the game waits, and it must go on without a new start.
    std::filesystem::rename(away, drive);
    EnterCity();
    EXPECT_EQ(AccountId(), device);

    AddEmail("Ann");
    Run(1);
    Service::Get<ServerService>().SignInWithEmail("ann@family.example", "secret1").Forget();
    Run(20);
    std::filesystem::rename(drive, away);
    Save().cityArea = "Harbour";
    SaveGameService::SaveGame();
    Run(30);
    EXPECT_TRUE(IsInCity()) << "he plays on";
    // Not named, named, and named with a slash at the end: in all three cases the problem must
    // give the same path.
    for (const std::string& named : {std::string(), drive, drive + "/"})
    {
        StartWith(named);
        EXPECT_TRUE(waits()) << named;
    }
    std::filesystem::rename(away, drive);
    EnterCity();
    // The address was added to the device's own account, so signing in by e-mail leads to the same
    // id. SignedInByEmail shows that this way of signing in has outlasted the absence too.
    EXPECT_EQ(AccountId(), device);
    EXPECT_TRUE(Service::Get<ServerService>().SignedInByEmail());
    EXPECT_EQ(Save().cityArea, "Harbour");
    Run(3);
    EXPECT_FALSE(IsOpen(UIPanelIds::Info));
}

// He has tried other accounts, in a folder that is gone when the computer starts again.
TEST_F(LoginTest, WhoseAccountsAreGoneGoesOnWithWhatHePlayedLast)
{
    EnterCity();
    const std::string account = AccountId();
    Save().cityArea = "Before";
    Run(20);
    StartWith(folder + "/Tried");
    EnterCity();
    EXPECT_NE(AccountId(), account);
    Save().cityArea = "Tried";
    // The hour puts the game among the tried accounts ahead of the copy in the first ones. When
    // those are gone, the device returns to its old account and must carry on with the later game,
    // without asking about two.
    Save().TotalPlayTimeTicks += TimeSpan::ticksPerHour;
    program.reset();
    std::filesystem::remove_all(folder + "/Tried");
    Start();
    EnterCity();
    EXPECT_EQ(AccountId(), account);
    EXPECT_EQ(Save().cityArea, "Tried");
    Run(3);
    EXPECT_FALSE(IsOpen(UIPanelIds::Info)) << "it was one game all along";
}

// She has signed in by e-mail on her brother's device. Its accounts lie elsewhere for an evening, where nobody knows
// her.
TEST_F(LoginTest, AnEveningWithOtherAccountsGivesNobodyElsesGame)
{
    const std::string elsewhere = folder + "/Elsewhere";
    // Touches the screen, so the game counts as played, sets the area that later checks look for,
    // adds an hour so that this state is ahead, and leaves time for saving and uploading.
    auto play = [&](const std::string& area)
    {
        Input::TouchDown(0, {1, 1});
        Run(0.1);
        Input::TouchUp(0);
        Save().cityArea = area;
        Save().TotalPlayTimeTicks += TimeSpan::ticksPerHour;
        Run(20);
    };
    auto signIn = [&]
    {
        Service::Get<ServerService>().SignInWithEmail("ann@family.example", "secret1").Forget();
        Run(1);
        Start();
        EnterCity();
    };
    auto returnToDevice = [&](std::string_view warning)
    {
        Panels().Show(UIPanelIds::Account_Login);
        Press(UIPanelIds::Account_Login, "Window/Content/Paper/Device");
        RunUntil([&] { return IsOpen(UIPanelIds::YesNo); });
        EXPECT_TRUE(Tells(UIPanelIds::YesNo, "Window/Content/Text", warning));
        SceneObject& question = Panels().GetPanel(UIPanelIds::YesNo).GetObject();
        question.FindChild("Window/Content/Buttons/Yes")->Need<Button>().Click(); // a finger ends with the game
        RunUntil([&] { return !IsInCity(); });
        EnterCity();
    };
    // She can't sign in there to get it back: it also lies in a file.
    auto chooseDeviceWhileSheIsUnknown = [&]
    {
        returnToDevice("ann@family.example isn't known here");
        RunUntil([&] { return IsOpen(UIPanelIds::Info); });
        EXPECT_TRUE(Tells(UIPanelIds::Info, "Window/Content/Text", "This device's own game continues"));
        Press(UIPanelIds::Info, "Window/Content/Buttons/OK");
    };
    // Which game goes on. Nobody has played two, so nobody reads of that.
    auto played = [&]
    {
        EnterCity();
        Run(3);
        EXPECT_FALSE(IsOpen(UIPanelIds::Info));
        return Save().cityArea;
    };
    EnterCity();
    AddEmail("Ann");
    play("Ann's");
    Preferences::DeleteKey("DeviceId"); // as if she had come from another device
    Start();
    EnterCity();
    play("Ben's");
    signIn();
    EXPECT_EQ(played(), "Ann's");
    play("Ann's afternoon");
    const std::string ann = AccountId();

    // The device is signed in as Ann, but these accounts don't know her. He is told, and her game
    // goes on. What is played here must go home with the device, as the next starts show.
    StartWith(elsewhere);
    EnterCity();
    RunUntil([&] { return IsOpen(UIPanelIds::Info); });
    EXPECT_TRUE(Tells(UIPanelIds::Info, "Window/Content/Text", "aren't known here"));
    Press(UIPanelIds::Info, "Window/Content/Buttons/OK");
    EXPECT_EQ(Save().cityArea, "Ann's afternoon");
    play("Ann's evening");
    StartWith(elsewhere);
    EXPECT_EQ(played(), "Ann's evening");
    Start();
    EXPECT_EQ(played(), "Ann's evening");
    EXPECT_EQ(AccountId(), ann);

    // Back to the device's account. Ben's game must return although hers has more hours: which
    // game is played depends on the account and not on which one is further.
    returnToDevice("Only ann@family.example and your password lead back");
    EXPECT_EQ(played(), "Ben's");
    StartWith(elsewhere);
    EXPECT_EQ(played(), "Ben's") << "though hers is there, and further";
    play("Ben's night");
    Start();
    EXPECT_EQ(played(), "Ben's night");

    // And now he chooses it while she is unknown.
    signIn();
    EXPECT_EQ(played(), "Ann's evening");
    StartWith(elsewhere);
    EXPECT_EQ(played(), "Ann's evening");
    play("Ann's night");
    // "Ann's night" was played only among accounts that don't know her, so her own account has no
    // copy of it. When she signs in at home again, it must come from what the device has kept.
    chooseDeviceWhileSheIsUnknown();
    EXPECT_EQ(played(), "Ben's night");
    Start();
    EXPECT_EQ(played(), "Ben's night");
    signIn();
    EXPECT_EQ(played(), "Ann's night");

    // He has never played among these.
    StartWith(folder + "/Third");
    EnterCity();
    RunUntil([&] { return IsOpen(UIPanelIds::Info); });
    Press(UIPanelIds::Info, "Window/Content/Buttons/OK");
    chooseDeviceWhileSheIsUnknown();
    EXPECT_EQ(played(), "Ben's night");
    play("Ben's weekend");
    StartWith(folder + "/Third");
    EXPECT_EQ(played(), "Ben's weekend");
    Start();
    EXPECT_EQ(played(), "Ben's weekend");
    signIn();
    EXPECT_EQ(played(), "Ann's night");

    // At home she may be unknown, too, until her account is mended.
    BackEnd::Break("SignInWithEmail", {.code = "InvalidEmailOrPassword"});
    Start();
    EnterCity();
    EXPECT_NE(AccountId(), ann);
    play("Ann's morning");
    Start();
    EXPECT_EQ(played(), "Ann's morning");
    EXPECT_EQ(AccountId(), ann);
}

// Her brother is signed in by e-mail, and starts among her accounts, where nobody knows him.
TEST_F(LoginTest, ASisterWhoSignsInOnHisDeviceHasHerOwnGame)
{
    const std::string hisAccounts = folder + "-brother/Accounts", herAccounts = folder + "/Outside";
    // His device stays the same and only the accounts change, so a wrong game could come only from
    // what the device has kept.
    auto startHis = [&](const std::string& accounts)
    {
        StartWith(accounts, "-brother");
        EnterCity();
    };
    auto begin = [&](const std::string& name, double hours)
    {
        AddEmail(name);
        Save().cityArea = name + "'s";
        Save().TotalPlayTimeTicks += TimeSpan::FromHours(hours).ticks;
        Run(20);
    };
    auto signIn = [&](const std::string& name, const std::string& accounts)
    {
        Service::Get<ServerService>().SignInWithEmail(name + "@family.example", "secret1").Forget();
        Run(1);
        startHis(accounts);
        return Save().cityArea;
    };
    EnterCity();
    // Ann has played one hour, Ben two. When she signs in on his device, her game must win
    // although his is further and lies on the disk.
    begin("Ann", 1);
    startHis(hisAccounts);
    begin("Ben", 2);
    EXPECT_EQ(signIn("Ben", hisAccounts), "Ben's");
    startHis(herAccounts);
    EXPECT_EQ(Save().cityArea, "Ben's");
    EXPECT_EQ(signIn("Ann", herAccounts), "Ann's");
    Service::Get<ServerService>().ReturnToDevice();
    startHis(herAccounts);
    EXPECT_EQ(Save().cityArea, "Ben's");
    program.reset();
    std::filesystem::remove_all(folder + "-brother");
}

// She adds it anew, with a password that this device doesn't know.
TEST_F(LoginTest, AnAddressWhoseAccountsAreGoneLeadsToHerGameAgain)
{
    const std::string accounts = folder + "/New";
    auto signIn = [&](const std::string& password)
    {
        // Lets an address that has just been added arrive before it is used, as AddEmail doesn't
        // wait.
        Run(1);
        Service::Get<ServerService>().SignInWithEmail("ann@family.example", password).Forget();
        Run(1);
    };
    EnterCity();
    AddEmail("Ann");
    signIn("secret1");
    program.reset();
    std::filesystem::remove_all(folder + "/Outside");
    // The device still holds her old password, while the new accounts know her address only with
    // "secret2". The restart below must lead to the game played here all the same.
    StartWith(accounts);
    EnterCity();
    AddEmail("Ann", "secret2");
    Save().cityArea = "Harbour";
    Run(20);
    StartWith(accounts);
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
    program.reset();

    // Without save, secrets and preferences the folder is as good as new. The game starts empty,
    // and only the new password brings hers back.
    for (const char* path : {"/SaveData", "/Secrets", "/preferences.json"}) // another device
        std::filesystem::remove_all(folder + path);
    StartWith(accounts);
    EnterCity();
    EXPECT_EQ(Save().cityArea, "");
    signIn("secret2");
    StartWith(accounts);
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
}

TEST_F(LoginTest, NoLostFileSignsAnybodyOutUnnoticed)
{
    EnterCity();
    AddEmail("Ann");
    Run(1);
    const std::string ann = AccountId();
    Preferences::DeleteKey("DeviceId"); // as if she had come from another device
    Start();
    EnterCity();
    const std::string guest = AccountId();
    EXPECT_NE(guest, ann);

    // Writes preferences that break off after the colon, as if writing had been cut short, and
    // expects the given account after the start. So who is signed in must not depend on this file
    // alone.
    auto damagePreferences = [&](const std::string& account)
    {
        program.reset();
        Files::Write(folder + "/preferences.json", "{\"DeviceId\":");
        Start();
        EnterCity();
        EXPECT_EQ(AccountId(), account);
    };
    damagePreferences(guest);
    Service::Get<ServerService>().SignInWithEmail("ann@family.example", "secret1").Forget();
    Run(1);
    program.reset();
    std::filesystem::remove(folder + "/Secrets/account.json"); // she has signed in before there was one
    Start();
    EnterCity();
    damagePreferences(ann);

    program.reset();
    std::filesystem::remove(folder + "/Secrets/device.secret");
    // A folder in place of the file makes reading it fail, while the path still exists. The game
    // can thus tell that something was lost and has to say so, instead of quietly going on as the
    // guest.
    std::filesystem::create_directory(folder + "/Secrets/device.secret"); // can't be read
    Start();
    EnterCity();
    EXPECT_EQ(AccountId(), guest);
    // Stops the test here if he wasn't told, as the presses below need the open panel. Its OK must
    // lead straight to the login form.
    ASSERT_TRUE(IsOpen(UIPanelIds::Info));
    Press(UIPanelIds::Info, "Window/Content/Buttons/OK");
    RunUntil([&] { return IsOpen(UIPanelIds::Account_Login); });
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Email", "ann@family.example");
    Fill(UIPanelIds::Account_Login, "Window/Content/Paper/Password", "secret1");
    Press(UIPanelIds::Account_Login, "Window/Content/Paper/Login");
    Run(2);
    Start();
    EnterCity();
    EXPECT_EQ(AccountId(), ann);
}

// First the secret can't be read from the very beginning, but nobody was signed in, so there is
// nothing to tell him. Then the device's disk takes nothing, while the accounts can still be
// written. He must get into the city and read of it there.
TEST_F(LoginTest, WhoeverCannotBeRemindedPlaysAllTheSame)
{
    program.reset();
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/Secrets/device.secret"); // can't be read
    Start();
    EnterCity();
    Run(1);
    EXPECT_FALSE(IsOpen(UIPanelIds::Info));

    program.reset();
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/Outside"); // it isn't on the same disk
    Files::SetStepHook([this](Files::Step, const std::string& path)
                       { return path.starts_with(folder + "/Outside") ? 0 : ENOSPC; });
    Start();
    EnterCity();
    RunUntil([&] { return IsOpen(UIPanelIds::Info); });
    Files::SetStepHook(nullptr);
}

TEST_F(LoginTest, ADiskThatCanOnlyBeReadLetsHimPlayOn)
{
    EnterCity();
    Save().cityArea = "Harbour";
    const std::string account = AccountId();
    program.reset();
    // Each step but reading fails as on a read-only disk. The account and the save of the run
    // before can still be read, and must suffice to enter the city.
    Files::SetStepHook([](Files::Step step, const std::string&) { return step == Files::Step::Read ? 0 : EROFS; });
    Start();
    EnterCity();
    EXPECT_EQ(AccountId(), account);
    EXPECT_EQ(Save().cityArea, "Harbour");
    RunUntil([&] { return IsOpen(UIPanelIds::Info); }); // nothing can be saved
    Files::SetStepHook(nullptr);
}

TEST_F(LoginTest, CopiesOfOldVersionsBecomeCurrentAndNewerOnesStay)
{
    EnterCity();
    const std::string files = folder + "/Outside/Accounts/" + AccountId() + "/Files/";
    program.reset();
    // Writes a remote copy of a given version. The area carries the version's name, so a check can
    // see which copy was loaded. Play time follows the city: city 1 gets 2 ticks, city 3 gets 4,
    // so a later version is also further.
    auto copy = [&](const std::string& name, const std::string& version, int city)
    {
        UserCoreData save;
        save.version = version;
        save.CityData.CityIndex = city;
        save.LastSavePlayTimeTicks = save.TotalPlayTimeTicks = city + 1;
        save.cityArea = version;
        HashedDict::ReadState("", LoadResult::Error);
        HashedDict::SetString("CoreData", save.ToSaveText());
        Files::Write(files + name + ".file", HashedDict::GetState());
    };
    struct
    {
        const char* name;
        const char* version;
        int city;
    } saves[] = {{"CoreData", "1.0.0", 1}, {"CoreData_1.3.0", "1.3.0", 2}, {"CoreData_1.4.5", "1.4.5", 3}};
    // The copy of a newer version is the furthest of all, with city 9. It lies there during each
    // round, yet it must neither be loaded nor changed, because an older game can't be sure to
    // understand it.
    copy("CoreData_99.0.0", "99.0.0", 9);
    const std::string newer = *Files::Read(files + "CoreData_99.0.0.file");
    for (const auto& save : saves)
    {
        copy(save.name, save.version, save.city);
        // Without the device's save each round has to choose among the copies, which now include
        // those of the rounds before.
        std::filesystem::remove_all(folder + "/SaveData");
        Start();
        EnterCity();
        EXPECT_EQ(Save().cityArea, save.version);
        EXPECT_EQ(Save().version, CurrentBundleVersion::Version);
        EXPECT_EQ(Save().CityData.CityIndex, save.city);
    }
    Run(20);
    EXPECT_EQ(*Files::Read(files + "CoreData_99.0.0.file"), newer);
}

TEST_F(LoginTest, AFullDiskIsToldOnceAndTriedAgain)
{
    EnterCity();
    Panels().HideAll();
    Run(1);
    bool isFull = true;
    // Only the save itself fails to be written, and isFull is read on each call, so the disk gets
    // room again by a plain assignment further down.
    Files::SetStepHook([&](Files::Step step, const std::string& path)
                       { return isFull && step == Files::Step::Write && path.ends_with("default.data") ? ENOSPC : 0; });
    SaveGameService::SaveGame();
    RunUntil([&] { return IsOpen(UIPanelIds::Info); });
    Press(UIPanelIds::Info, "Window/Content/Buttons/OK");
    Save().cityArea = "Harbour";
    // A second failure while the disk is still full. He has already read of it, so the panel must
    // stay closed, and the save must stay waiting in memory.
    SaveGameService::SaveGame();
    Run(3);
    EXPECT_FALSE(IsOpen(UIPanelIds::Info));
    EXPECT_TRUE(IsInCity());
    isFull = false;
    SaveGameService::SaveGame();
    Run(1);
    SaveGameService::SetSaveGameToDiskEnabled(false); // only that save counts
    // Takes the remote copies away as well, so that an older one can't supply the area in place of
    // the file on disk.
    std::filesystem::remove_all(folder + "/Outside/Accounts/" + AccountId());
    Start();
    SaveGameService::SetSaveGameToDiskEnabled(true);
    Files::SetStepHook(nullptr);
    EnterCity();
    EXPECT_EQ(Save().cityArea, "Harbour");
}

// Listeners that throw are added for the events along the way to the city. Each error must be
// logged and nothing more: the login goes on.
TEST_F(LoginTest, AFailingListenerKeepsNobodyInTheOffice)
{
    RunUntil([&] { return StatePath().starts_with("Loading"); });
    EventManager::Listen<GameStartupCompleteEvent>([] { throw Error("the start is ill"); });
    EventManager::Listen<ChangeSceneEvent>([] { throw Error("the old scene is ill"); });
    EventManager::Listen<OnSceneChangedEvent>([] { throw Error("the new scene is ill"); });
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    EventManager::Listen<UserLoggedInEvent>([] { throw Error("a service is ill"); });
    int heard = 0;
    // Added after the listener that throws, to show that the others are still called, and only
    // once.
    EventManager::Listen<UserLoggedInEvent>([&] { ++heard; });
    EnterCity();
    EXPECT_EQ(heard, 1);
    for (const char* who : {"the start", "the old scene", "the new scene", "a service"})
        EXPECT_TRUE(log.Has(Severity::Error, Format("{0} is ill", who))) << who;
}
