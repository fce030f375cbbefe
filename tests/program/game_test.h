#pragma once

#include "engine/core/log.h"
#include "engine/device/http.h"
#include "engine/device/preferences.h"
#include "engine/loop/time.h"
#include "engine/ui/button.h"
#include "engine/ui/screen.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/narrative/narrative_service.h"
#include "game/program/program.h"
#include "game/records/global_state.h"
#include "game/server/back_end.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <array>
#include <filesystem>
#include <gtest/gtest.h>

// The real game without a window, on a clock of the test's own and in a data folder of its own.
class GameTest : public testing::Test
{
protected:
    GameTest()
    {
        setenv("LC_ALL", "en", 1);        // whatever the machine speaks
        TutorialState::BypassFTUE = true; // who wants lessons asks for them before the first frame
        Screen::SetSize({1920, 1080});    // not the window of the test before
        std::filesystem::remove_all(folder);
        Preferences::Reload();
        BackEnd::Mend();
        Http::SetNetworkReachable(true);
        Start();
    }
    ~GameTest() override
    {
        program.reset();
        std::filesystem::remove_all(folder);
    }

    // As if the player had quit and come back, to this device or to another one with the same back end.
    void Start(const std::string& device = "")
    {
        program.reset();
        SaveGameService::ReplaceSaveData({}); // what only the memory knows is gone
        program = std::make_unique<Program>(ProgramOptions{.headless = true,
                                                           .dataFolder = folder + device,
                                                           .outsideFolder = folder + "/Outside",
                                                           .screenshot = isSeen ? "unnamed.png" : ""});
        // Each test begins at noon: no midnight comes where none is meant.
        if (!untilNoon)
            untilNoon = TimeSpan::ticksPerDay / 2 - Time::DeviceUtc() % TimeSpan::ticksPerDay;
        Time::SetDeviceUtc(Time::DeviceUtc() + *untilNoon);
    }

    void Run(double seconds)
    {
        const double frame = seconds > 10 ? 1.0 / 30 : 1.0 / 60; // whoever waits for long needs fewer
        for (double passed = 0; passed < seconds; passed += frame)
            Step(frame);
    }
    void Step(double seconds = 1.0 / 60)
    {
        if (!hearsStories)
            KnowAllStories();
        if (!getsPresents)
            HaveAllPresents();
        program->Step(seconds);
    }

    // Else they would lie over whatever a test looks at.
    static void HaveAllPresents()
    {
        SaveGameService::SaveData().loginRewards_FirstWeekClaimed.resize(7);
        SaveGameService::SaveData().loginRewards_Claimed.resize(28);
        Doorman::Expect(Visitor::Offer, {.isDue = [] { return false; }});
    }
    static void KnowAllStories()
    {
        std::vector<int>& told = SaveGameService::SaveData().viewedNarrativeHashList;
        for (int city = 0; told.size() < 8 * NarrativeChapter::Moments().size(); ++city)
            for (const auto& [moment, _] : NarrativeChapter::Moments())
                told.push_back(NarrativeService::IdOf(city, moment));
    }

    // Steps frames until it holds; fails after two minutes of game time. A golden car may need more than one to leave.
    void RunUntil(const std::function<bool()>& condition)
    {
        for (int frame = 0; frame < 7200 && !condition(); ++frame)
        {
            GoPastGreeting();
            Step();
        }
        EXPECT_TRUE(condition()) << StatePath() << "\n" << log.Text();
    }

    // As a player does it: scrolled into sight, and not through something that lies over it.
    void TapControl(SceneObject& control)
    {
        const double usual = std::exchange(Finger::secondsBetweenTaps, 0);
        const Task<> tap = Finger::Tap(&control);
        while (!tap.IsDone()) // he loses his patience after ten seconds
            Step();
        Finger::secondsBetweenTaps = usual;
        tap.Result();
    }

    // A new city greets the player until he has tapped through it.
    static void GoPastGreeting()
    {
        auto panels = Service::TryGet<DunmarrowUIPanelService>();
        if (panels && panels->PanelIsActive(UIPanelIds::ClaimReward))
            panels->GetPanel(UIPanelIds::ClaimReward).GetObject().Need<Button>().Click();
    }

    // In the first city cases open by themselves: looks at all that wait, as fast as one can tap.
    void ClaimCases()
    {
        auto& panels = Service::Get<DunmarrowUIPanelService>();
        const UserCoreData& save = SaveGameService::SaveData();
        auto isAnyLeft = [&]
        {
            return !save.briefcases.empty() || !save.CapoRevealQueue.empty() ||
                   std::ranges::any_of(
                       std::array{UIPanelIds::ItemOpening, UIPanelIds::Mansion_Dossier, UIPanelIds::Mansion_NewCapo},
                       [&](PanelID id) { return panels.PanelIsActive(id); });
        };
        for (int frame = 0; frame < 3600 && isAnyLeft(); ++frame)
        {
            if (panels.PanelIsActive(UIPanelIds::Mansion_NewCapo)) // whoever was in it has introduced himself
                panels.Hide(UIPanelIds::Mansion_NewCapo);
            else if (panels.PanelIsActive(UIPanelIds::ItemOpening))
                panels.GetPanel(UIPanelIds::ItemOpening).GetObject().Need<Button>().Click();
            program->Step(1.0 / 60);
        }
        EXPECT_FALSE(isAnyLeft());
        Run(0.5);
    }

    // The save as it lies on the disk at this moment, and a start with it: as if the game had been killed here.
    std::string KeepSave()
    {
        const std::string copy = folder + "-killed" + std::to_string(copies++);
        std::filesystem::copy(folder + "/SaveData", copy, std::filesystem::copy_options::recursive);
        return copy;
    }
    void StartFrom(const std::string& copy)
    {
        program.reset();
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        std::filesystem::rename(copy, folder + "/SaveData");
        Start();
        RunUntil([&] { return IsInCity(); });
    }

    // The game is killed in each of the next frames, and started with what was saved by then. `holdsIt` checks such a
    // game, and says whether it has what was just done: some must. Returns how many have.
    int KillAtEachFrame(const std::function<bool()>& holdsIt)
    {
        std::vector<std::string> kept;
        for (int frame = 0; frame < 8; ++frame)
        {
            kept.push_back(KeepSave());
            Run(0.01);
        }
        int times = 0;
        for (const std::string& copy : kept)
        {
            StartFrom(copy);
            times += holdsIt();
        }
        EXPECT_GT(times, 0) << "each was killed too early";
        return times;
    }

    std::string StatePath() const { return GameFSM::Exists() ? GameFSM::FSM().CurrentStatePath() : "<None>"; }

    // And he may begin there.
    bool IsInCity() const
    {
        return StatePath() == "CityOverview.Overview" && !CitySceneState::IsCityTransitionInProgress;
    }

    bool hearsStories = false;
    bool getsPresents = false; // each morning from the third city on, and offers
    bool isSeen = false;       // from the next start on pictures can be taken
    const std::string folder = testing::TempDir() + "dunmarrow-" + std::to_string(getpid());
    int copies = 0;
    std::optional<std::int64_t> untilNoon; // ticks, from when the test began
    Log::Capture log;
    std::unique_ptr<Program> program;
};
