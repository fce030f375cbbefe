/*
 * Checks the order in which a panel's hooks, scene events and movements run while UIPanelService
 * shows and hides it, also when a later request or an error comes in between. DiaryPanel's hooks
 * and the events wired in the JSON both end in Note, which appends to one static list; TakeSteps
 * empties that list for the comparison. SlowDoor and StuckDoor sit beside a panel and make its
 * movement last or fail. Panels are added before Start, and time passes in loop.Run.
 */
#include "tests/ui/panel_fixture.h"

#include "engine/loop/waits.h"
#include "engine/ui/canvas_group.h"
#include "game/ui/panels/panel_animation.h"

using Steps = std::vector<std::string>;
static Steps steps;

static Steps TakeSteps()
{
    return std::exchange(steps, {});
}

// Writes down its hooks.
class DiaryPanel : public UIPanel
{
public:
    static void Describe(Class<DiaryPanel>& c);
    // The word is written down before the error is thrown, so a failing hook still leaves its
    // trace. The events in the JSON call this by name, with a word of their own.
    void Note(std::string word)
    {
        steps.push_back(word);
        if (word == failsAt)
            throw Error("ink spilled");
    }
    bool hidesAtOnce = false;
    std::string failsAt; // one of the words

protected:
    void OnInit() override { Note("init"); }
    void OnTurnOn() override
    {
        Note("turn on");
        // Hides the panel from within its own opening, while Show has not yet returned.
        if (hidesAtOnce)
            GetPanelService().Hide(PanelId());
    }
    void OnShown() override { Note("shown"); }
    void OnTurnOff() override { Note("turn off"); }
    // The object must already be inactive here; the other word would break the comparison of the
    // steps.
    void OnHidden() override { Note(GetObject().IsActive() ? "hidden too early" : "hidden"); }
    void OnShowCalled() override { Note("show called"); }
    void OnHideCalled() override { Note("hide called"); }
};

// Takes a second each way.
class SlowDoor : public Component, public IPanelAnimationHandler
{
public:
    static void Describe(Class<SlowDoor>& c);
    Task<> TurnOn() override { return Delay(1); }
    Task<> TurnOff() override { return Delay(1); }
};

class StuckDoor : public Component, public IPanelAnimationHandler
{
public:
    static void Describe(Class<StuckDoor>& c);
    // No coroutine, so the error leaves the call itself. TurnOff awaits first, and its error comes
    // out of the task 0.1 seconds later.
    Task<> TurnOn() override { throw Error("no key"); }
    Task<> TurnOff() override
    {
        co_await Delay(0.1);
        throw Error("no hinge");
    }
};

DESCRIBE(DiaryPanel)
{
    c.Extends<UIPanel>();
    FIELDS(hidesAtOnce);
    c.Operation("Note", &DiaryPanel::Note);
}
DESCRIBE(SlowDoor)
{
    c.Extends<Component>();
}
DESCRIBE(StuckDoor)
{
    c.Extends<Component>();
}

TEST_F(PanelTest, HooksRunInOrderAtOnceOrAroundTheMovement)
{
    Add("Plain", R"({ "DiaryPanel": { "OnPanelShown": ["Note", "event shown"],
             "OnPanelHidden": ["Note", "event hidden"], "OnPanelOff": ["Note", "event off"] } })");
    Add("Slow", R"({ "DiaryPanel": {}, "SlowDoor": {}, "CanvasGroup": {} })");
    auto& panels = Start<UIPanelService>();
    EXPECT_EQ(TakeSteps(), (Steps{"init", "init"}));

    panels.Show("Plain");
    EXPECT_EQ(TakeSteps(), (Steps{"turn on", "shown", "event shown", "show called"}));
    panels.Hide("Plain");
    EXPECT_EQ(TakeSteps(), (Steps{"turn off", "hidden", "event off", "event hidden", "hide called"}));
    panels.Hide("Plain");
    EXPECT_EQ(TakeSteps(), (Steps{"hide called"}));

    UIPanel& slow = panels.Show("Slow");
    auto takesTaps = [&] { return slow.GetObject().Find<CanvasGroup>()->interactable; };
    // Show returns while the door still moves, so "show called" comes before "shown", the reverse
    // of the panel without a movement.
    EXPECT_EQ(TakeSteps(), (Steps{"turn on", "show called"}));
    EXPECT_FALSE(takesTaps());
    EXPECT_TRUE(panels.PanelIsActive("Slow") && panels.PanelsAnimating());
    loop.Run(1.1);
    EXPECT_EQ(TakeSteps(), (Steps{"shown"}));
    EXPECT_TRUE(takesTaps());
    panels.Hide("Slow");
    EXPECT_EQ(TakeSteps(), (Steps{"turn off", "hide called"}));
    EXPECT_FALSE(panels.PanelIsActive("Slow")); // one that is closing is not active
    Task<> closed = slow.WaitClosed();
    EXPECT_FALSE(closed.IsDone());
    loop.Run(1.1);
    EXPECT_EQ(TakeSteps(), (Steps{"hidden"}));
    EXPECT_TRUE(closed.IsDone());
}

TEST_F(PanelTest, TheLaterRequestWins)
{
    Add("Slow", R"({ "DiaryPanel": {}, "SlowDoor": {} })");
    Add("Shy", R"({ "DiaryPanel": { "hidesAtOnce": true } })");
    auto& panels = Start<UIPanelService>();
    UIPanel& slow = panels.Show("Slow");
    // Counted from the first Show: hidden at 0.5, so the closing would end at 1.5; shown again at
    // 1.2, so the opening ends at 2.2. The checks at 1.2 and 1.9 lie past the end of the movement
    // that was replaced, the one at 2.4 past the last.
    loop.Run(0.5);
    panels.Hide("Slow");
    loop.Run(0.7); // by now the opening would have ended
    EXPECT_EQ(slow.CurrentState(), PanelState::TurningOff);
    panels.Show("Slow");
    loop.Run(0.7); // and the closing
    EXPECT_EQ(slow.CurrentState(), PanelState::TurningOn);
    loop.Run(0.5);
    EXPECT_EQ(slow.CurrentState(), PanelState::On);

    slow.Locked = true;
    TakeSteps();
    panels.Hide("Slow");
    // A locked panel ignores Hide altogether; not even OnHideCalled runs.
    EXPECT_EQ(TakeSteps(), Steps());
    EXPECT_EQ(slow.CurrentState(), PanelState::On);

    EXPECT_TRUE(panels.Show("Shy").IsPanelClosed());
    // The whole closing runs inside OnTurnOn, so "shown" never comes and "show called" is last.
    EXPECT_EQ(TakeSteps(), (Steps{"turn on", "turn off", "hidden", "hide called", "show called"}));
}

TEST_F(PanelTest, AnErrorLeavesNobodyBeforeADeadScreen)
{
    Add("Faulty", R"({ "DiaryPanel": { "OnPanelShown": ["Note", "event shown"],
             "OnPanelHidden": ["Note", "event hidden"], "OnPanelOff": ["Note", "event off"] } })");
    Add("Stuck", R"({ "UIPanel": {}, "StuckDoor": {} })");
    Add("Next");
    auto& panels = Start<UIPanelService>();
    auto& faulty = panels.GetPanel<DiaryPanel>("Faulty");
    // Each word but "init", which is written during Start, fails once.
    for (const char* word : {"turn on", "shown", "event shown", "show called", "turn off", "hidden", "event off",
                             "event hidden", "hide called"})
    {
        faulty.failsAt = word;
        Task<std::string> answer = faulty.ShowPopupAsync();
        // Waits behind the faulty popup, and gets its turn only if that one's closing comes
        // through despite the error.
        panels.GetPanel("Next").ShowPopup();
        loop.Run(0.1);
        EXPECT_TRUE(faulty.IsOpen() && faulty.GetObject().Find<CanvasGroup>()->interactable) << word;
        faulty.UI_ClosePopup_Confirm();
        loop.Run(0.1);
        EXPECT_TRUE(faulty.IsPanelClosed()) << word;
        EXPECT_EQ(answer.Result(), "Confirm") << word;
        EXPECT_TRUE(panels.PanelIsActive("Next")) << word;
        panels.HideAll();
        loop.Run(0.1);
    }
    EXPECT_TRUE(log.Has(Severity::Error, "Unhandled error in OnTurnOff of "));

    UIPanel& stuck = panels.Show("Stuck");
    // TurnOn has thrown, and the panel counts as open without its movement.
    EXPECT_EQ(stuck.CurrentState(), PanelState::On);
    panels.Hide("Stuck");
    loop.Run(0.2);
    EXPECT_TRUE(stuck.IsPanelClosed());
}
