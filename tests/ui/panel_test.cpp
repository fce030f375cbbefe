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
    void Note(std::string word) { steps.push_back(word); }
    bool hidesAtOnce = false;

protected:
    void OnInit() override { Note("init"); }
    void OnTurnOn() override
    {
        Note("turn on");
        if (hidesAtOnce)
            GetPanelService().Hide(PanelId());
    }
    void OnShown() override { Note("shown"); }
    void OnTurnOff() override { Note("turn off"); }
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

DESCRIBE(DiaryPanel)
{
    c.Extends<UIPanel>();
    c.Field("hidesAtOnce", &DiaryPanel::hidesAtOnce);
    c.Operation("Note", &DiaryPanel::Note);
}
DESCRIBE(SlowDoor)
{
    c.Extends<Component>();
}

TEST_F(PanelTest, HooksRunInOrderAtOnceOrAroundTheMovement)
{
    Add(R"({ "DiaryPanel": { "panelId": "Plain", "OnPanelShown": ["Note", "event shown"],
             "OnPanelHidden": ["Note", "event hidden"], "OnPanelOff": ["Note", "event off"] } })");
    Add(R"({ "DiaryPanel": { "panelId": "Slow" }, "SlowDoor": {}, "CanvasGroup": {} })");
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
    Add(R"({ "DiaryPanel": { "panelId": "Slow" }, "SlowDoor": {} })");
    Add(R"({ "DiaryPanel": { "panelId": "Shy", "hidesAtOnce": true } })");
    auto& panels = Start<UIPanelService>();
    UIPanel& slow = panels.Show("Slow");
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
    EXPECT_EQ(TakeSteps(), Steps());
    EXPECT_EQ(slow.CurrentState(), PanelState::On);

    EXPECT_TRUE(panels.Show("Shy").IsPanelClosed());
    EXPECT_EQ(TakeSteps(), (Steps{"turn on", "turn off", "hidden", "hide called", "show called"}));
}
