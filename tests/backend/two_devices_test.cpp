/*
 * Plays one account on two devices by starting the game in turn with two data folders, and checks
 * which save wins, which is kept aside and what the player is told. GoTo ends the running program
 * and starts it for a device, and Play changes the save there. Copy reads the uploaded save
 * straight from the back end's folder, while PlayElsewhere and Files::Write put another in its
 * place, as a second running game would. The area in the save is the mark by which the tests tell
 * the games apart.
 */
#include "engine/device/app_focus.h"
#include "engine/device/file_lock.h"
#include "engine/device/files.h"
#include "engine/loop/background.h"
#include "engine/ui/button.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/backend/server_service.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/missions/mission_events.h"
#include "game/missions/mission_service.h"
#include "game/records/backend_keys.h"
#include "game/records/game_events.h"
#include "game/records/play_session.h"
#include "game/state/data_manager.h"
#include "game/state/save_text.h"
#include "tests/program/game_test.h"
#include "tests/shootout/fight_player.h"

#include <set>

// One player with one account, on the device on his desk and on the one on his couch: two data folders, one back end.
class TwoDevicesTest : public GameTest
{
protected:
    static constexpr const char* desk = "";
    static constexpr const char* couch = "/Couch";

    // The old program has to end before the next one starts, and may still upload as it does. The
    // couch gets the desk's preferences on its first visit only, so the desk must have been
    // started before; otherwise there is nothing to copy and the copy throws.
    void GoTo(const std::string& device)
    {
        program.reset();
        std::filesystem::create_directories(folder + device);
        if (!std::filesystem::exists(folder + couch + "/preferences.json") && device == couch)
            std::filesystem::copy(folder + "/preferences.json", folder + "/Couch/preferences.json");
        Start(device);
        RunUntil([&] { return IsInCity(); });
    }
    void Touch()
    {
        Input::TouchDown(0, {1, 1});
        Run(0.1);
        Input::TouchUp(0);
        Run(0.1);
    }
    // The touch comes first because the game takes a change for the player's doing only after some
    // input. The added minute makes the play time of two games differ clearly, whatever the few
    // seconds of the test add.
    void Play(const std::string& area)
    {
        Touch();
        Save().cityArea = area;
        Save().TotalPlayTimeTicks += TimeSpan::ticksPerMinute;
        Run(1);
    }
    // What he does there arrives at the back end only with the next start.
    void PlayWithoutUpload(const std::string& device, const std::string& area)
    {
        GoTo(device);
        // The failures have to last until the program has ended, since it tries to upload then,
        // too. Mended any earlier, the back end would get the save after all.
        BackEnd::Break("StartUpload", {.times = 1000, .code = "ServiceUnavailable"});
        Play(area);
        program.reset();
        BackEnd::Mend();
    }

    // What another device uploads that has gone on from the copy of this one.
    void PlayElsewhere(const std::string& area)
    {
        // The new visit is added to those of the copy, so this save counts as its continuation and
        // not as a rival to it.
        UserCoreData save = Copy();
        save.cityArea = area;
        save.NoteVisit(UserCoreData::NewVisit(), 1);
        Files::Write(CopyPath(), HashedDict::StateMaker(SaveText::coreDataKey, ToJson(save))());
    }

    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    // The file is searched for by its name, so the tests needn't know the folders between. Without
    // a copy the result is the accounts folder itself.
    std::string CopyPath()
    {
        const std::string accounts = folder + "/Outside/Accounts";
        for (const auto& entry : std::filesystem::recursive_directory_iterator(accounts))
            if (entry.path().filename() == UserDataKeys::CoreDataVersioned + ".file")
                return entry.path();
        return accounts;
    }
    UserCoreData Copy()
    {
        const SaveText::Parsed copy = SaveText::Parse(*Files::Read(CopyPath()));
        return SaveText::ModelOf(copy);
    }
    std::string AreaOfCopy() { return Copy().cityArea; }
    std::vector<std::string> KeptAside(const std::string& device = desk)
    {
        return Files::FindAside(folder + device + "/SaveData/default.data", "other");
    }

    // He reads about a game that was kept aside, if there is anything to read. Returns the text.
    std::string ReadMessage()
    {
        // The message gets three seconds to appear. An empty text means that no info panel was
        // open.
        Run(3);
        auto& panels = Service::Get<DunmarrowUIPanelService>();
        if (!panels.PanelIsActive(UIPanelIds::Info))
            return "";
        SceneObject& panel = panels.GetPanel(UIPanelIds::Info).GetObject();
        std::string text;
        // The text is gathered before the tap on OK, which closes the panel. The tap also marks
        // the message as read, so a later call finds nothing.
        for (const Label* label : panel.FindAll<Label>())
            text += label->Text() + "\n";
        TapControl(*panel.FindChild("Window/Content/Buttons/OK"));
        Run(1);
        return text;
    }
};

TEST_F(TwoDevicesTest, AGameThatWasKeptAsideGoesOnWhenHePutsItBack)
{
    // In the second round the file that was put back can't be read at first.
    for (bool isReadable : {true, false})
    {
        SCOPED_TRACE(isReadable);
        GoTo(desk);
        Play("Both");
        GoTo(couch);
        EXPECT_EQ(Save().cityArea, "Both");
        // The desk goes on from "Both" unseen by the back end, and the couch then goes on from
        // "Both" as well. Neither game contains the other, so one of them has to be kept aside.
        PlayWithoutUpload(desk, "Desk");
        GoTo(couch);
        Play("Couch");
        Play("Couch");
        GoTo(desk);
        EXPECT_EQ(Save().cityArea, "Couch");
        ASSERT_EQ(KeptAside().size(), 1u);
        const std::string kept = KeptAside()[0];

        // He closes the game before he has read where his other one lies.
        GoTo(desk);
        EXPECT_NE(ReadMessage().find(kept), std::string::npos);
        GoTo(desk);
        EXPECT_EQ(ReadMessage(), "") << "he knows it";
        GoTo(couch); // and so does the other device

        program.reset();
        // This is what a player would do by hand with the game closed: the kept file takes the
        // place of the current save, and none is left aside. The one that is found aside later is
        // therefore the couch's game.
        std::filesystem::rename(kept, folder + "/SaveData/default.data");
        if (!isReadable)
        {
            // Only reads of the save itself fail. The game goes on with the back end's copy, but
            // must leave the unreadable file alone, since the next start is expected to find
            // "Desk" in it.
            Files::SetStepHook(
                [](Files::Step step, const std::string& path)
                { return step == Files::Step::Read && path.find("/default.data") != path.npos ? EACCES : 0; });
            GoTo(desk);
            EXPECT_EQ(Save().cityArea, "Couch") << "the copy";
            Files::SetStepHook(nullptr);
        }
        GoTo(desk);
        EXPECT_EQ(Save().cityArea, "Desk");
        ASSERT_EQ(KeptAside().size(), 1u);
        GoTo(couch);
        EXPECT_EQ(Save().cityArea, "Desk") << "his other devices follow, though he has done nothing else";
        // The displaced game lies in the desk's folder, so the couch has nothing to tell about it.
        EXPECT_EQ(ReadMessage(), "");
        GoTo(desk);
        const std::string message = ReadMessage();
        EXPECT_NE(message.find("put back"), std::string::npos) << message;
        EXPECT_NE(message.find(KeptAside()[0]), std::string::npos) << message;

        program.reset();
        // The next round needs a player without a past. The program ends first so that it can't
        // write into the emptied folder, and the preferences are reloaded because they outlive the
        // program in memory.
        std::filesystem::remove_all(folder);
        Preferences::Reload();
    }
}

TEST_F(TwoDevicesTest, WhoPlaysInTurnLosesNothing)
{
    std::string later;
    struct Return
    {
        const char* what;
        double after; // seconds, from when he left the couch
        bool isSeen = true;
    };
    for (const Return& back : {Return{"the game has noticed it", 40}, Return{"at once", 0},
                               Return{"the game lay behind another window", 40, false}})
    {
        SCOPED_TRACE(back.what);
        GoTo(desk);
        Play("Desk");
        program.reset();
        // Two states of the copy are recorded, before and after the couch played. Putting the
        // first back and starting the desk makes it seem as if the desk had been open all along;
        // the second then arrives while it runs.
        const std::string before = *Files::Read(CopyPath());
        GoTo(couch);
        Play("Couch");
        program.reset();
        later = *Files::Read(CopyPath());

        // The desk's game lay open all the time.
        Files::Write(CopyPath(), before);
        GoTo(desk);
        Run(20);
        AppFocus::Set(back.isSeen);
        Run(3);
        Files::Write(CopyPath(), later);
        Run(back.after);
        // Without frames Run doesn't move the clock, so the time away is added by hand: 40 seconds
        // are 40 / 60 of a minute.
        if (!back.isSeen) // its frames stood still
            Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromMinutes(back.after / 60).ticks);
        AppFocus::Set(true);
        // The open game has neither uploaded over the newer copy nor jumped to it by itself. It
        // changes over only when the player touches it, by way of the login.
        EXPECT_TRUE(*Files::Read(CopyPath()) == later);
        EXPECT_TRUE(IsInCity()) << "it stays as it is";
        EXPECT_EQ(Save().cityArea, "Desk");
        Touch();
        RunUntil([&] { return !IsInCity(); });
        RunUntil([&] { return IsInCity(); });
        EXPECT_EQ(Save().cityArea, "Couch");
        EXPECT_EQ(ReadMessage(), "");
        EXPECT_TRUE(KeptAside().empty());
    }

    // What he does last arrives before he is at the other device.
    Play("Desk again");
    // The program stays open here, so the upload has to come from the running game and not from
    // its end.
    Run(8);
    EXPECT_EQ(AreaOfCopy(), "Desk again");

    // A game that lies open elsewhere uploads, too, but nothing new. That keeps nobody's from arriving.
    Play("Still the desk");
    // The copy is replaced by one that differs from what this game uploaded last. Its content is
    // older than the desk's own, so the upload at the end must still go through.
    Files::Write(CopyPath(), later);
    program.reset();
    EXPECT_EQ(AreaOfCopy(), "Still the desk");
}

// Old versions didn't note who played when. One that nobody has played holds nothing that could be lost.
TEST_F(TwoDevicesTest, AnOldSaveOfThisDeviceIsKeptWhenItLoses)
{
    GoTo(desk);
    Play("Couch");
    for (bool isOld : {false, true})
    {
        program.reset();
        UserCoreData save;
        save.cityArea = "Desk";
        save.LastSavePlayTimeTicks = save.TotalPlayTimeTicks = 1;
        // Both saves have a single tick of play time and differ only in the key that is removed.
        // With it the save gives way without a trace; without it the game can't tell that nothing
        // is lost, so it keeps the save and says so.
        Json model = ToJson(save);
        if (isOld)
            model.Remove("VI");
        HashedDict::ReadState("", LoadResult::Error);
        HashedDict::SetString(SaveText::coreDataKey, model.Dump());
        SaveText::Profile()->WriteKey(SaveText::saveDataKey, HashedDict::GetState());
        SaveText::Profile()->SaveProfile();
        // The save was written past the running game. Whatever is still loaded has to go, or the
        // next start would use that instead of the file.
        DataManager::Unload();
        GoTo(desk);
        EXPECT_EQ(Save().cityArea, "Couch");
        EXPECT_EQ(KeptAside().size(), isOld ? 1u : 0u);
        EXPECT_EQ(ReadMessage() != "", isOld);
    }
}

// The disk is full when he comes back to a device on which he has played apart.
TEST_F(TwoDevicesTest, WithoutRoomForBothHeGoesOnWithTheGameOfThisDevice)
{
    GoTo(desk);
    Play("Both");
    GoTo(couch);
    PlayWithoutUpload(desk, "Desk");
    GoTo(couch);
    Play("Couch");
    Play("Couch");
    program.reset();
    // Only writes to the desk's save folder fail, so the back end and the couch keep working. As
    // the desk's game can't be put aside, it must not be replaced either.
    Files::SetStepHook([this](Files::Step step, const std::string& path)
                       { return step == Files::Step::Write && path.starts_with(folder + "/SaveData/") ? ENOSPC : 0; });
    GoTo(desk);
    EXPECT_EQ(Save().cityArea, "Desk");
    EXPECT_NE(ReadMessage().find("disk may be full"), std::string::npos);
    Files::SetStepHook(nullptr);
    // With room again the conflict is settled at the next start, and one of the two games is kept
    // aside.
    Play("Desk, with some room");

    GoTo(desk);
    ASSERT_EQ(KeptAside().size(), 1u);
    EXPECT_NE(ReadMessage().find(KeptAside()[0]), std::string::npos);
    const std::string played = Save().cityArea;
    program.reset();
    std::filesystem::rename(KeptAside()[0], folder + "/SaveData/default.data");
    GoTo(desk);
    // Either game may win, so the test compares sets. If the same game came up both times, the set
    // would have one element and the check would fail.
    EXPECT_EQ((std::set{played, Save().cityArea}), (std::set<std::string>{"Couch", "Desk, with some room"}));
}

TEST_F(TwoDevicesTest, AGameThatLiesOpenElsewhereSendsNobodyBackToTheLogin)
{
    GoTo(desk);
    Play("Desk");
    Run(10);
    const std::string before = *Files::Read(CopyPath());
    // Nothing is touched in this minute, yet the open game uploads again. The two texts must
    // differ, or putting the later one in place would test nothing.
    Run(60);
    const std::string later = *Files::Read(CopyPath());
    ASSERT_NE(later, before) << "it has uploaded once more";
    program.reset();

    Files::Write(CopyPath(), before);
    GoTo(couch);
    EXPECT_EQ(Save().cityArea, "Desk");
    Run(12);
    Files::Write(CopyPath(), later);
    // The later copy holds the same game, so the touch may make the couch look at it but must not
    // send the player to the login.
    int beginnings = 0;
    EventManager::Listen<BootBackToLoginEvent>([&] { ++beginnings; });
    Touch();
    Run(5);
    EXPECT_EQ(beginnings, 0);
    Play("Couch");
    Run(10);
    EXPECT_EQ(AreaOfCopy(), "Couch");
}

// "Upgrade" goes on as long as it is held, and only the press is something new. He leaves the game open.
TEST_F(TwoDevicesTest, WhatHeEarnsByHoldingAButtonDownArrives)
{
    // The finger goes down once and stays there, so the press is the only input for the whole
    // time. The change comes right before the release and still has to be uploaded, even after
    // more than two minutes.
    for (const double seconds : {12.0, 130.0})
    {
        GoTo(desk);
        Input::TouchDown(0, {1, 1});
        Run(seconds);
        Save().cityArea = ToText(seconds);
        Input::TouchUp(0);
        Run(10);
        EXPECT_EQ(AreaOfCopy(), ToText(seconds));
        EXPECT_FALSE(ServerService::User().IsLooking()) << "he was there all the time";
    }
}

// Nobody answers by then, and another window takes the button from him, or the game ends.
TEST_F(TwoDevicesTest, WhatHeEarnsByHoldingAButtonDownIsKeptWhereItDoesNotArrive)
{
    for (const bool looksAway : {true, false})
    {
        SCOPED_TRACE(looksAway);
        GoTo(desk);
        auto& city = Service::Get<CityOverviewService>();
        CityBuilding_Purchasable& business = *CityOverviewService::CityScene()->PurchasableBuildings().front();
        // The finger stays down through the purchase and the upgrade. The purchase is uploaded,
        // but the upgrade falls into the time when uploads fail.
        Input::TouchDown(0, {1, 1});
        city.PurchaseBuilding(business);
        Run(9); // the save of the pause has arrived
        BackEnd::Break("StartUpload", {.times = 1000, .code = "ServiceUnavailable"});
        Save().Currency[CurrencyTypes::Soft] = 1e6;
        EXPECT_TRUE(city.BuyUpgrade(business, 1));
        if (looksAway)
        {
            // The button goes up without the player letting go, and the game loses the focus. In
            // the other round the program ends with the finger still down.
            Input::ReleaseAll();
            AppFocus::Set(false);
            Run(3);
            AppFocus::Set(true);
        }
        program.reset();
        BackEnd::Mend();
        GoTo(couch);
        Play("Couch");
        GoTo(desk);
        // The folder isn't emptied between the rounds, so the file from the first is still there
        // in the second: each round adds one.
        EXPECT_EQ(KeptAside().size(), looksAway ? 1u : 2u);
        EXPECT_NE(ReadMessage(), "");
    }
}

// The desktop ends, and nothing is sent any more.
TEST_F(TwoDevicesTest, WhatIsSavedWithoutADisplayIsNothingNew)
{
    // Equal visits here and in the copy mean that a local save hasn't begun a game which the other
    // devices don't know.
    auto saveHere = []
    {
        SaveGameService::SaveGame(SaveType::Local);
        return Save().Visits;
    };
    GoTo(desk);
    Play("Desk");
    Run(12);
    Input::KeyDown("Left Alt"); // for the desktop
    Run(0.1);
    EXPECT_EQ(saveHere(), Copy().Visits);

    // The delay keeps the game looking for newer copies when the focus goes. Without it the answer
    // could be there before the check below.
    BackEnd::Break("ListFiles", {.seconds = 0.5});
    Input::KeyDown("Tab");
    Run(0.1);
    ASSERT_TRUE(ServerService::User().IsLooking());
    AppFocus::Set(false);
    Run(3);
    EXPECT_EQ(saveHere(), Copy().Visits) << "he did it right before he looked elsewhere";
    AppFocus::Set(true);
}

// He presses something, and closes the game again: since nobody answers, or since he only wanted to see the time.
TEST_F(TwoDevicesTest, NothingThatHeDoesBeforeHeIsLetInCounts)
{
    auto touchIn = [&](const char* state)
    {
        RunUntil([&] { return StatePath() == state; });
        Touch();
    };
    auto touchWhileNobodyAnswers = [&]
    {
        // The number of failures is large enough to outlast the repeated tries of the start; only
        // Mend ends them.
        BackEnd::Break("*", {.times = 100000, .code = "ServiceUnavailable"});
        RunUntil(
            []
            {
                // The condition is already asked while the program starts, when the panel service
                // may not exist yet.
                return Service::TryGet<DunmarrowUIPanelService>() &&
                       Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Account_Reconnect);
            });
        const std::int64_t played = Save().TotalPlayTimeTicks;
        Touch();
        Run(20);
        Touch();
        // Touches and waiting at the reconnect panel add no play time, so this save doesn't look
        // as if it had been played.
        EXPECT_EQ(Save().TotalPlayTimeTicks, played);
    };
    const std::pair<const char*, std::function<void()>> starts[] = {
        {"at once", [&] { Touch(); }},
        {"before he is signed in", [&] { touchIn("Login.Login_LoggingIn"); }},
        {"while he is welcomed", [&] { touchIn("Login.Login_Result"); }},
        {"while nobody answers", touchWhileNobodyAnswers}};
    GoTo(desk);
    for (const auto& [when, touch] : starts)
    {
        SCOPED_TRACE(when);
        GoTo(couch);
        Play(when);
        program.reset();
        // Start is used because GoTo would wait for the city, and the touch has to come before
        // that.
        Start(desk);
        touch();
        program.reset();
        BackEnd::Mend();

        GoTo(couch);
        Play("Couch");
        GoTo(desk);
        // A touch before the city leaves no mark in the desk's save, so the couch's game replaces
        // it without a conflict or a message.
        EXPECT_EQ(Save().cityArea, "Couch");
        EXPECT_EQ(ReadMessage(), "");
        EXPECT_TRUE(KeptAside().empty());
    }
}

TEST_F(TwoDevicesTest, MissionsThatHeHasClaimedElsewhereAreNotMetOnceMore)
{
    GoTo(desk);
    Play("Desk");
    program.reset();
    const std::string before = *Files::Read(CopyPath());

    GoTo(couch);
    Touch();
    // Three purchases fulfil some missions. The check on the number claimed makes sure that there
    // is something which could be met twice.
    for (int i = 0; i < 3; ++i)
        Service::Get<CityOverviewService>().PurchaseBuilding(
            *CityOverviewService::CityScene()->PurchasableBuildings()[size_t(i)]);
    Run(1);
    auto& missions = Service::Get<MissionService>();
    int claimed = 0;
    for (const MissionRef& mission : missions.GetActiveMissions())
        claimed += missions.ClaimMission(*mission);
    ASSERT_GT(claimed, 0);
    Run(1);
    // What is still unclaimed when the couch's game ends is exactly what the desk should show
    // afterwards.
    const std::set<std::string> waiting = Save().CityData.CurrentCity().completedMissionUnclaimed;
    program.reset();
    const std::string later = *Files::Read(CopyPath());

    Files::Write(CopyPath(), before);
    GoTo(desk);
    Run(20);
    Files::Write(CopyPath(), later);
    int met = 0;
    // The listener is added while the desk still shows the old save. It would count the missions
    // if the change to the newer save, where they are fulfilled, announced them again.
    EventManager::Listen<Missions::Events::Complete>([&] { ++met; });
    Touch();
    RunUntil([&] { return !IsInCity(); });
    RunUntil([&] { return IsInCity(); });
    Run(1);
    EXPECT_EQ(Save().CityData.CurrentCity().completedMissionUnclaimed, waiting);
    EXPECT_EQ(met, 0);
}

// They can't be read at the login, but a moment later.
TEST_F(TwoDevicesTest, WhoeverIsLetInBeforeHisCopiesArriveBeginsWithThem)
{
    GoTo(desk);
    for (const double delay : {0.1, 0.5, 1.0, 1.5, 2.0, 3.0})
    {
        SCOPED_TRACE(delay);
        GoTo(couch);
        Play(ToText(delay));
        program.reset();
        // The calls of earlier starts are forgotten, or the wait below would be over at once.
        BackEnd::ForgetCalls();
        BackEnd::Break("ListFiles", {.code = "ServiceUnavailable"});
        Start(desk);
        RunUntil([] { return std::ranges::count(BackEnd::Calls(), "ListFiles") > 0; });
        int served = -1; // the save for which all services have begun
        EventManager::Listen<UserLoggedInEvent>([&] { served = SaveGameService::number; });
        Run(0.1);
        // The first look has failed, so he is let in with the desk's old save. The next look
        // answers after the delay, which puts the arrival of the newer save at different points on
        // the way to the city and behind it.
        BackEnd::Break("ListFiles", {.seconds = delay});
        RunUntil([&] { return IsInCity() && Save().cityArea == ToText(delay); });
        Run(1);
        RunUntil([&] { return IsInCity(); });
        // The number was noted at the last login event. If the save were exchanged later without a
        // new login, the services would still be working with the old one and the numbers would
        // differ.
        EXPECT_EQ(served, SaveGameService::number);
        EXPECT_TRUE(PlaySession::IsRunning());
    }
}

// His computer falls asleep between the sign-in and the city. He touches the game as soon as it is awake.
TEST_F(TwoDevicesTest, WhoeverPlaysElsewhereWhileHeIsLetInGoesOnWithThat)
{
    GoTo(desk);
    Play("Desk");
    for (const double delay : {0.0, 1.0, 4.0}) // of the answer
    {
        SCOPED_TRACE(delay);
        const std::string area = Format("Couch {0}", delay);
        Start(desk);
        RunUntil([&] { return StatePath() == "Login.Login_Result"; });
        Run(0.1);
        PlayElsewhere(area);
        // The clock jumps by an hour without any frames, as it does for a sleeping computer.
        Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::ticksPerHour);
        BackEnd::Break("ListFiles", {.seconds = delay});
        int oldCities = 0;
        EventManager::Listen("OnCityChanged", [&] { oldCities += Save().cityArea != area; });
        Touch();
        RunUntil([&] { return IsInCity() && Save().cityArea == area; });
        // The game holds the city back for a short answer but not for a long one. With 0 and 1
        // second he sees only the new city; with 4 the old one comes first, once, and is then
        // replaced.
        EXPECT_EQ(oldCities, delay > 2 ? 1 : 0);
        Play(area + "!");
        Run(10);
        EXPECT_EQ(AreaOfCopy(), area + "!");
        EXPECT_EQ(ReadMessage(), "");
        EXPECT_TRUE(KeptAside().empty());
    }
}

// It began before his computer fell asleep, and its drive has forgotten the lock since.
TEST_F(TwoDevicesTest, AnUploadThatWasInterruptedReplacesNothingThatCameMeanwhile)
{
    GoTo(desk);
    Play("Desk");
    Run(10);
    // The upload takes three seconds, which leaves time to change the copy while it is under way.
    // The check of the last call makes sure that it has really begun.
    BackEnd::Break("PutFile", {.seconds = 3});
    Play("Desk again");
    Run(8);
    ASSERT_EQ(BackEnd::Calls().back(), "PutFile");
    PlayElsewhere("Couch");
    // Four seconds are longer than the whole upload, so it has ended by now and must have noticed
    // the other save instead of replacing it. The desk's game is kept aside after the next touch.
    Run(4);
    EXPECT_EQ(AreaOfCopy(), "Couch");
    Touch();
    RunUntil([&] { return !KeptAside().empty(); });
    EXPECT_EQ(AreaOfCopy(), "Couch");
}

// It takes longer than the game goes on behind another window, or its end never comes.
TEST_F(TwoDevicesTest, AnUploadOfAGameThatNobodySeesKeepsNobodyElseFromTheirs)
{
    GoTo(desk);
    for (const bool arrives : {true, false})
    {
        SCOPED_TRACE(arrives);
        const std::string area = arrives ? "Desk" : "Desk again";
        Play(area);
        Run(10);
        Play(area + "!");
        // With three seconds the upload can end although the game is no longer seen; with -1 it
        // never does. So the copy has the area with "!" only in the first case.
        BackEnd::Break("PutFile", {.times = 100, .seconds = arrives ? 3.0 : -1.0});
        AppFocus::Set(false);
        Run(30);
        Background::Finish(Background::Drive::Others);
        EXPECT_EQ(AreaOfCopy(), arrives ? area + "!" : area);
        // The lock has to be free in both cases. If an upload without an end kept it, the other
        // device could not upload.
        EXPECT_TRUE(FileLock::TryTake(CopyPath() + ".upload"));
        // The frame number doesn't change, which shows that the game really stands still behind
        // the other window.
        const int frame = Time::Frame();
        Run(1);
        EXPECT_EQ(Time::Frame(), frame);
        AppFocus::Set(true);
        BackEnd::Mend();
    }
}

// Begins things whose reward comes later without another touch: a fight, a commercial and a
// journey. The tests place an upload, a loss of focus or the end of the program between the
// beginning and the reward.
class UntouchedDeviceTest : public FightPlayer<TwoDevicesTest>
{
protected:
    // Three buildings are bought and a capo is hired first, so that there is somebody to send to
    // the fourth building, which is the one fought over.
    void BeginFight()
    {
        const auto& blocks = CityOverviewService::CityScene()->PurchasableBuildings();
        for (size_t i = 0; i < 3; ++i)
            Service::Get<CityOverviewService>().PurchaseBuilding(*blocks[i]);
        auto& capos = Service::Get<CapoService>();
        capos.HireCapo(capos.MakeCapo(Rarity::Common, 1, "CapoData_002"));
        CityOverviewService::CityScene()->SelectBuilding(*blocks[3]);
        Run(0.5);
        SendStrongest(UIPanelIds::CityOverview_PreShootout);
    }
    void BeginCommercial()
    {
        RunUntil([] { return Service::Get<AdService>().IsRewardedVideoReady(); });
        Touch();
        Service::Get<AdService>().ShowRewardedVideo("Test", PlacementId::CITY_FREE_CASH, [] {});
    }
    void BeginJourney()
    {
        Touch();
        Service::Get<CityOverviewService>().PurchaseNextCity();
    }
};

// He only begins it, and goes to the other device before or after this one has uploaded how it ended.
TEST_F(UntouchedDeviceTest, WhatHeEarnsThereIsNotLost)
{
    struct Deed
    {
        const char* what;
        std::function<void()> begin;
        // The same question can be put to the running save and to the uploaded copy, so it depends
        // on nothing but its argument.
        bool (*isIn)(const UserCoreData& save);
    };
    const Deed deeds[] = {
        {"a fight", [&] { BeginFight(); }, [](const UserCoreData& save) { return save.shootoutWinsTotal == 1; }},
        {"a commercial", [&] { BeginCommercial(); },
         [](const UserCoreData& save) { return !save.RewardedVideoDailyWatchCounts.empty(); }},
        {"a journey", [&] { BeginJourney(); }, [](const UserCoreData& save) { return save.CityData.CityIndex == 1; }}};
    for (const Deed& deed : deeds)
        for (bool arrives : {true, false})
        {
            SCOPED_TRACE(Format("{0}, {1}", deed.what, arrives));
            GoTo(desk);
            deed.begin();
            Run(1);
            // The save is uploaded once after the beginning. What is still open then is only the
            // end, and whether that arrives is decided by the failures that follow.
            const Task<> uploaded = Service::Get<SaveGameService>().SaveForOtherDevices();
            Run(1);
            ASSERT_TRUE(uploaded.IsDone());
            if (!arrives)
                BackEnd::Break("StartUpload", {.times = 1000, .code = "ServiceUnavailable"});
            KnockOut(ShootoutTeam::EnemyTeam_1);
            RunUntil([&] { return deed.isIn(Save()); });
            // Twelve seconds without a touch have to be enough for the reward to be uploaded by
            // itself.
            Run(12);
            EXPECT_EQ(deed.isIn(Copy()), arrives);
            program.reset();
            BackEnd::Mend();

            GoTo(couch);
            EXPECT_EQ(deed.isIn(Save()), arrives);
            Play("Couch");
            GoTo(desk);
            // If the end arrived, the couch went on from it and there is one game. If not, the
            // couch went on from the middle, and the desk's ending is a second game to be kept
            // aside.
            EXPECT_EQ(KeptAside().size(), arrives ? 0u : 1u);
            EXPECT_EQ(ReadMessage().empty(), arrives);

            program.reset();
            std::filesystem::remove_all(folder);
            Preferences::Reload();
        }
}

// He looks at another window, plays elsewhere, comes back, and only watches.
TEST_F(UntouchedDeviceTest, WhatEndsWhenHeComesBackIsNoSecondGame)
{
    const std::pair<const char*, std::function<void()>> deeds[] = {{"a fight", [&] { BeginFight(); }},
                                                                   {"a commercial", [&] { BeginCommercial(); }},
                                                                   {"a journey", [&] { BeginJourney(); }}};
    // The delays let the thing end at once, shortly after he is back, or some seconds later.
    for (const auto& [what, begin] : deeds)
        for (const double after : {0.0, 1.0, 5.0}) // he has come back
        {
            SCOPED_TRACE(Format("{0}, {1}", what, after));
            GoTo(desk);
            begin();
            Run(1);
            AppFocus::Set(false);
            Run(3);
            // The other device goes on from the copy while this game stands still. The reward that
            // comes afterwards belongs to the older game and is dropped with it, without a
            // message.
            PlayElsewhere("Couch");
            Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::ticksPerMinute);
            AppFocus::Set(true);
            Run(after);
            KnockOut(ShootoutTeam::EnemyTeam_1);
            RunUntil([&] { return IsInCity() && Save().cityArea == "Couch"; });
            EXPECT_EQ(ReadMessage(), "");
            EXPECT_TRUE(KeptAside().empty());

            program.reset();
            std::filesystem::remove_all(folder);
            Preferences::Reload();
        }
}

// Whatever is saved here alone would be another game for his other devices.
TEST_F(UntouchedDeviceTest, TheyHaveAllThatIsSavedWhenHeQuits)
{
    // The key counts as new input and makes the game look for newer copies. The tiny step lets it
    // handle the key but leaves the search unfinished.
    auto pressWhileLooking = [&]
    {
        Input::KeyDown("F3");
        Run(0.01);
        EXPECT_TRUE(ServerService::User().IsLooking());
    };
    int taps = 0, visitors = 0;
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"a key", [] { Input::KeyDown("F4"); }},
        {"a key while the game looks for them", pressWhileLooking},
        {"a key while their drive awakes",
         [&]
         {
             BackEnd::Break("ListFiles", {.seconds = 4});
             pressWhileLooking();
         }},
        {"a tap",
         [&]
         {
             // The tap is complete, but no frame follows before the program ends. The counter
             // shows whether the click was still carried out then, when it could change what is
             // already saved.
             auto& menu = *Panel(UIPanelIds::HUD).GetObject().FindChild("Menu");
             menu.Need<Button>().clicked.Add([&] { ++taps; });
             Input::TouchDown(0, menu.Need<Rect>().ScreenArea().Middle());
             Input::TouchUp(0);
         }},
        {"a fight that he has won", [&]
         {
             BeginFight();
             KnockOut(ShootoutTeam::EnemyTeam_1);
         }}};
    for (const auto& [what, end] : ends)
    {
        SCOPED_TRACE(what);
        GoTo(desk);
        Play("Desk");
        Run(12);
        end();
        // With an upload of 1.5 seconds the program can't end properly unless it waits. If it
        // didn't, the couch would start from an older copy and there would be two games.
        BackEnd::Break("StartUpload", {.seconds = 1.5});
        // This visitor is due at any moment, so he would be shown if ending the program still let
        // anyone in.
        Doorman::Expect(Visitor::News, {.isDue = [] { return true; }, .show = [&] { ++visitors; }});
        program.reset();
        BackEnd::Mend();
        GoTo(couch);
        EXPECT_EQ(ReadMessage(), "");
        Play("Couch");
        GoTo(desk);
        EXPECT_EQ(Save().cityArea, "Couch");
        EXPECT_EQ(ReadMessage(), "");
        EXPECT_TRUE(KeptAside().empty());
    }
    EXPECT_EQ(taps, 0) << "it came after the save";
    EXPECT_EQ(visitors, 0) << "nobody is there";
    // The win was the last thing before the desk's game ended. It is still in the save that has
    // gone to the couch and come back.
    EXPECT_EQ(Save().shootoutWinsTotal, 1);
}
