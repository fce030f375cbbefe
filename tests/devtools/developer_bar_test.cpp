/*
 * Runs the whole game headless with its developer tools on and works them as a tester would: keys,
 * fingers and clicks go in, and the bar, debug lines, statistics and pictures are checked. The
 * fixture starts the program, waits for the city and finds the bar inside the city settings panel.
 * The tests let frames pass after their input so that the interface can answer. Input, time scale
 * and statistics are static and shared by whatever runs in the process.
 */
#include "engine/loop/time.h"
#include "engine/scene/templates.h"
#include "engine/ui/input.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/overlay/debug_overlay.h"
#include "game/devtools/overlay/debug_stats_service.h"
#include "game/devtools/overlay/pnl_city_settings.h"
#include "game/records/debug_canvas.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

#include <fstream>

class DeveloperBarTest : public GameTest
{
protected:
    DeveloperBarTest() { StartWithTools(); }
    // ShowStats is static, so without this reset a test that turned it on would hand it to the
    // next one.
    ~DeveloperBarTest() override { DebugStatsService::ShowStats = false; }

    // Can be called again within a test: the data folder stays the same, so the new program takes
    // up what the former one saved there.
    void StartWithTools(const std::string& picture = "")
    {
        // The old program must be gone before the next is built; assigning to the pointer alone
        // would have both alive at once.
        program.reset();
        SaveGameService::ReplaceSaveData({});
        program = std::make_unique<Program>(
            ProgramOptions{.headless = true, .dataFolder = folder, .screenshot = picture, .tools = true});
        RunUntil([&] { return IsInCity(); });
        Run(0.5);
    }

    void PressKey(const char* key)
    {
        Input::KeyDown(key);
        Run(0.05);
        Input::KeyUp(key);
        Run(0.05);
    }
    // All fingers go down before a frame runs, so the game meets the full number at once and
    // Touch(5) never looks like four on the way.
    void Touch(int fingers)
    {
        for (int finger = 0; finger < fingers; ++finger)
            Input::TouchDown(finger, {5.0f + float(finger), 500});
        Run(0.1);
        Input::ReleaseAll();
        Run(0.1);
    }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static SceneObject& Bar() { return *Panels().GetPanel<PNL_CitySettings>().GetObject().FindChild("Bar"); }
    static bool IsSeen() { return Bar().IsActiveInTree(); }
    void Press(const char* button)
    {
        Bar().FindChild(button)->Need<Button>().Click();
        Run(0.05);
    }
};

TEST_F(DeveloperBarTest, ComesByAKeyOrFourFingersAndStaysUntilThen)
{
    EXPECT_FALSE(IsSeen());
    for (const bool isKey : {true, false})
    {
        auto toggle = [&] { isKey ? PressKey("D") : Touch(4); };
        toggle();
        EXPECT_TRUE(IsSeen());
        Panels().ShowOnly(UIPanelIds::Account_Settings);
        Panels().GoBackFromAll();
        Panels().HideAll();
        Run(0.5);
        EXPECT_TRUE(IsSeen());
        toggle(); // also while there is no HUD, as in a story
        EXPECT_FALSE(IsSeen());
        Panels().Show(UIPanelIds::HUD);
        Run(0.5);
    }
    Touch(3);
    Touch(5);
    EXPECT_FALSE(IsSeen());

    // Letters for a field stay letters.
    SceneObject& name = Instantiate("widgets/input_field", &Panels().GetPanel(UIPanelIds::HUD).GetObject());
    Pointer::Select(&name.FindInChildren<InputField>()->GetObject());
    ASSERT_TRUE(Pointer::WantsText());
    PressKey("D");
    EXPECT_FALSE(IsSeen());
}

TEST_F(DeveloperBarTest, IsAirToTheAutomatedPlayersFinger)
{
    PressKey("D");
    // The button lies at the lower left under the open bar, so the two ways of tapping must
    // differ: the automated player's finger goes through the bar, the pointer's tap ends on it.
    SceneObject& below =
        Instantiate("widgets/button", {{"rect", Json::Parse(R"({ "at": "bottom left", "offset": [0, 130] })")}},
                    &Panels().GetPanel(UIPanelIds::HUD).GetObject());
    int presses = 0;
    below.Need<Button>().clicked.Add(Callback<void()>([&] { ++presses; }));
    Run(0.1);
    EXPECT_TRUE(Finger::CanReach(below));
    Finger::TapAtOnce(below);
    Run(1);
    EXPECT_EQ(presses, 1);
    Pointer::Tap(below);
    Run(1);
    EXPECT_EQ(presses, 1) << "a developer meets the bar";
    EXPECT_FALSE(Errands::UppermostPanel());
    Panels().Show(UIPanelIds::CityOverview_DebugSettings);
    Run(1);
    EXPECT_FALSE(Errands::UppermostPanel()) << "he would close it";
}

// Both have the same mouse.
TEST_F(DeveloperBarTest, WhileADeveloperPressesSomethingTheAutomatedPlayerWaits)
{
    SceneObject& button = Instantiate("widgets/button", &Panels().GetPanel(UIPanelIds::HUD).GetObject());
    int presses = 0;
    button.Need<Button>().clicked.Add(Callback<void()>([&] { ++presses; }));
    // The mouse stays down for the first three seconds, so the tap can't finish. Once it is up,
    // the same task goes on and presses exactly once.
    Input::TouchDown(Input::mouse, {5, 500});
    Run(0.1);
    const Task<> tap = Finger::Tap(Ref<SceneObject>(&button));
    Run(3);
    EXPECT_FALSE(tap.IsDone());
    Input::TouchUp(Input::mouse);
    Run(3);
    EXPECT_TRUE(tap.IsDone());
    EXPECT_EQ(presses, 1);
}

TEST_F(DeveloperBarTest, ShiftAndSSaveAPicture)
{
    StartWithTools("unnamed.png");
    auto pictures = [this]
    {
        return std::ranges::count_if(std::filesystem::directory_iterator(folder), [](const auto& entry)
                                     { return entry.path().filename().string().starts_with("Screenshot_"); });
    };
    PressKey("S");
    EXPECT_EQ(pictures(), 0);
    Input::KeyDown("Left Shift");
    PressKey("S");
    Input::KeyUp("Left Shift");
    EXPECT_EQ(pictures(), 1);
}

TEST_F(DeveloperBarTest, SetsTheSpeedOfTheWholeGame)
{
    PressKey("D");
    auto speed = [] { return Bar().FindChild("Speed")->Need<Label>().Text(); };
    // Each row is one press on top of the rows before it. From 1, Faster gives 2, Pause gives 0
    // while the label keeps ×2, and a second Pause returns to 2. Quarter goes from 1 to 0.25 and
    // back in the same way. These scales are exact as floats, so they can be compared with
    // EXPECT_EQ.
    struct
    {
        const char* button;
        float scale;
        const char* text;
    } steps[] = {{"Faster", 2, "×2"},        {"Pause", 0, "×2"},   {"Pause", 2, "×2"},     {"Slower", 1, "×1"},
                 {"Quarter", 0.25, "×0.25"}, {"Quarter", 1, "×1"}, {"Slower", 0.5, "×0.5"}};
    for (const auto& [button, scale, text] : steps)
    {
        Press(button);
        EXPECT_EQ(Time::Scale(), scale) << button;
        EXPECT_EQ(speed(), text) << button;
    }
    // The rows end at 0.5, so seven presses reach 64 and the other thirteen must change nothing.
    for (int i = 0; i < 20; ++i)
        Press("Faster");
    EXPECT_EQ(Time::Scale(), 64);
}

TEST_F(DeveloperBarTest, LinesFollowTheirObjectsWhileTheOverlayIsOn)
{
    SceneObject& fighter = World::Current().NewObject("Fighter");
    auto label = []() -> SceneObject*
    {
        auto* shown = World::Current().Find<DebugTransform>();
        return shown ? &shown->GetObject() : nullptr;
    };
    auto text = [&] { return label()->FindChild("Text")->Need<Label>().Text(); };

    DebugCanvas::DebugOnScreen("Health", 3, &fighter);
    EXPECT_FALSE(World::Current().Find<DebugOverlay>(true)) << "nobody has asked for it";
    PressKey("D");
    Press("Overlay");
    EXPECT_FALSE(label());
    // Lines are kept by name, so the second Health replaces the first and the text holds Health:2
    // alone.
    for (const int health : {3, 2})
        DebugCanvas::DebugOnScreen("Health", health, &fighter);
    DebugCanvas::DebugOnScreen("Crit", false, &fighter);
    Run(0.1);
    EXPECT_EQ(text(), "i");
    label()->Need<Button>().Click();
    Run(0.1);
    EXPECT_EQ(text(), "Health:2\nCrit:False\n");

    // A registered component is read without further calls to DebugOnScreen. Its speed comes
    // before its steps, although they are asked for the other way round.
    DebugCanvas::RegisterComponent(fighter.Add<Spinner>(), {"steps", "speed"});
    Run(0.1);
    EXPECT_EQ(text(), "Health:2\nCrit:False\nspeed:-360.0\nsteps:10\n");

    fighter.SetActive(false);
    Run(0.1);
    EXPECT_FALSE(label());
    fighter.SetActive(true);
    DebugCanvas::DebugOnScreen("Health", 1, &fighter);
    Run(0.1);
    EXPECT_EQ(text(), "i");
    // Closing the bar puts the overlay to rest, and opening it brings the overlay back without
    // another press on its button.
    PressKey("D");
    EXPECT_FALSE(DebugCanvas::IsActive());
    PressKey("D");
    EXPECT_TRUE(DebugCanvas::IsActive());
}

TEST_F(DeveloperBarTest, TheBlockOfGlobalLinesIsThereOnlyWhileItHasOne)
{
    PressKey("D");
    Press("Overlay");
    // Sends a line that belongs to no object and reads the block a moment later. An empty value
    // takes the line away, and the block goes with its last line.
    auto shown = [this](const std::string& line) -> std::string
    {
        DebugCanvas::DebugOnScreen("Weather", line);
        Run(0.05);
        const SceneObject& block = *World::Current().Find<DebugOverlay>()->GetObject().FindChild("AboutEverything");
        return block.IsActive() ? block.FindChild("Text")->Need<Label>().Text() : "nothing";
    };
    EXPECT_EQ(shown(""), "nothing");
    EXPECT_EQ(shown("rain"), "Weather:rain\n");
    EXPECT_EQ(shown(""), "nothing");
}

TEST_F(DeveloperBarTest, StatisticsAgreeWithTheSystem)
{
    PressKey("D");
    Press("Figures");
    // Equal frames leave one length in the average. 1 / 0.0167 is 59.88 but shows as 59.0, so the
    // rate is cut to a whole number, not rounded.
    for (int frame = 0; frame < 70; ++frame)
        Step(0.0167);
    std::string text;
    for (Label* label : World::Current().FindAll<Label>())
        if (label->Text().starts_with("Frame Time"))
            text = label->Text();
    EXPECT_EQ(text.substr(0, text.find('\n')), "Frame Time: 16.7 ms (59.0 FPS)");

    // VmRSS is the resident memory in kB, hence the division to get MB; substr(6) drops the label
    // and stoi skips the blanks. The 20 MB of tolerance are for memory that changes between the
    // two readings. Where the file can't be opened, the loop checks nothing.
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:"))
        {
            EXPECT_NEAR(DebugStats::SystemUsedMemory, std::stoi(line.substr(6)) / 1024, 20);
        }
    EXPECT_GT(DebugStats::TotalUsedMemory, 10);
    EXPECT_LT(DebugStats::TotalUsedMemory, DebugStats::SystemUsedMemory);
    EXPECT_GT(DebugStats::TotalReservedMemory, DebugStats::TotalUsedMemory);
}

TEST(DebugStatsTest, WithoutAFrameThereIsNoRate)
{
    FrameLoop loop;
    World world;
    world.NewObject("Statistics").Add<DebugStatsService>();
    loop.Step(0);
    EXPECT_EQ(DebugStats::AverageFrameRate, 0);
    // 1000 fits a mean over fifteen frames of which just this one has a length: 0.015 / 15 = 0.001
    // s.
    loop.Step(0.015);
    EXPECT_EQ(DebugStats::AverageFrameRate, 1000) << "frames that are still to come count as 0";
}

TEST_F(DeveloperBarTest, LShowsTheLogAndHowFastTheGameRuns)
{
    auto texts = []
    {
        std::string all;
        for (Label* label : World::Current().FindAll<Label>())
            if (const std::string& text = label->Text(); text.ends_with(" FPS") || text.starts_with("<color="))
                all += text + "\n";
        return all;
    };
    EXPECT_EQ(texts(), "");
    Log::Warning("The till is jammed\nby a coin\nof brass\nfrom\n1921");
    PressKey("L");
    for (const auto& [frame, rate] : {std::pair(0.04, "25.00 FPS"), {0.02, "50.00 FPS"}})
    {
        // Runs for more than a second at each rate, so that the figure can turn to the new one
        // before it is read.
        for (double passed = 0; passed < 1.2; passed += frame)
            Step(frame);
        EXPECT_TRUE(texts().starts_with(rate)) << texts();
    }
    // Of the five lines in the message the first four are kept, so 1921 is missing.
    EXPECT_NE(texts().find("<color=#FFEB04>warning: The till is jammed\nby a coin\nof brass\nfrom</color>"),
              std::string::npos)
        << texts();
    PressKey("L");
    EXPECT_EQ(texts(), "");
}

TEST_F(DeveloperBarTest, TheClockGoesOnWhereTheSaveEnded)
{
    auto now = [] { return Service::Get<TimeService>().TimeUTC(); };
    // Forty days are far more than the 30 seconds allowed below, so a clock that fell back to the
    // real time would be caught.
    Service::Get<TimeService>().SkipTime(TimeSpan::FromHours(40 * 24), false);
    Run(1);
    const DateTime end = now();
    StartWithTools();
    EXPECT_NEAR((now() - end).TotalSeconds(), 0, 30);
    EXPECT_EQ(now().ticks, Time::DeviceUtc());
}
