/*
 * Checks when visitors, who each want to open a panel, are let in to the player and when they must
 * wait. The fixture prepares the panels, starts the service and begins a session in the city with
 * the usual panels showing. Expect registers a visitor who is due as long as he stands in the
 * waiting list; being shown takes him off it and opens his panel. Tests run the loop in slices
 * around the pause the player is granted, which is over somewhere between 0.4 and 0.8 seconds.
 */
#include "tests/ui/panel_fixture.h"

#include "engine/ui/button.h"
#include "game/records/global_state.h"
#include "game/records/play_session.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <algorithm>

// A player in his city, and visitors who each open a panel.
class DoormanTest : public PanelTest
{
protected:
    DoormanTest()
    {
        for (const char* id : {"Popups/WhatsNew", "Vignette", "Missions/Missions"})
            Add(id);
        // The button is marked as costing something, which the test about paying by accident
        // needs.
        Add("OfflineEarnings", R"({ "UIPanel": {}, "children": { "Double": { "Button": { "costs": true } } } })");
        // The child tagged "Back" gives this panel a way to be closed for a visitor who cannot
        // wait; Missions is added without one, and a test relies on the difference.
        Add("Inventory/MainInventory", R"({ "UIPanel": {},
                 "children": { "Close": { "tag": "Back", "Button": { "click": "UI_ClosePopup_Cancel" } } } })");
        // The template has to be in the settings before the services start.
        gameSettings->ServiceTemplates = {Templates::Get("services/SVC_Doorman")};
        panels = &Start({&ClassOf<Doorman>()});
        CitySceneState::SceneActive = true;
        PlaySession::Begin();
        panels->Show(UIPanelIds::HUD);
        panels->Show(UIPanelIds::Vignette);
    }
    ~DoormanTest() override
    {
        PlaySession::End();
        // These flags outlive the fixture, so they are put back for whatever test comes next.
        CitySceneState::SceneActive = MansionSceneState::SceneActive = false;
        CitySceneState::IsCityTransitionInProgress = TutorialState::IsScreenDark = false;
        // The functions given in Expect hold a pointer to this fixture. Empty ones take their
        // place, so that nothing calls into it once it is gone.
        Doorman::Expect(Visitor::News, {});
        Doorman::Expect(Visitor::Ledger, {});
    }

    void Expect(Visitor who, PanelID opens, bool comesToMansion = false)
    {
        // Both functions look at the waiting list when they are called, not now. A test can
        // therefore make a visitor due or not by changing the list, without registering him again.
        Doorman::Expect(who, {.isDue = [this, who] { return std::ranges::count(waiting, who) > 0; },
                              .show =
                                  [this, who, opens]
                              {
                                  // Off the list before his panel opens, so he is no longer due.
                                  // Every entry of the same visitor goes at once.
                                  std::erase(waiting, who);
                                  panels->Show(opens);
                              },
                              .comesToMansion = comesToMansion});
        waiting.push_back(who);
    }
    bool IsOpen(PanelID id) const { return panels->PanelIsActive(id); }

    DunmarrowUIPanelService* panels;
    std::vector<Visitor> waiting;
};

TEST_F(DoormanTest, TheMostUrgentComesFirstAndTheNextWaitsForAnotherBreath)
{
    // The ledger is announced first and yet the news must open first: urgency decides, not the
    // order of these calls.
    Expect(Visitor::Ledger, UIPanelIds::OfflineEarnings);
    Expect(Visitor::News, UIPanelIds::WhatsNew);
    loop.Run(0.4);
    EXPECT_TRUE(Service::Get<Doorman>().PlayerIsFree());
    EXPECT_EQ(waiting.size(), 2u) << "he may be about to do something";
    loop.Run(0.4);
    EXPECT_TRUE(IsOpen(UIPanelIds::WhatsNew));
    // Far longer than the pause, to show that an open panel holds the next visitor back for as
    // long as it stays.
    loop.Run(5);
    EXPECT_FALSE(IsOpen(UIPanelIds::OfflineEarnings));
    panels->Hide(UIPanelIds::WhatsNew);
    loop.Run(0.4);
    EXPECT_FALSE(IsOpen(UIPanelIds::OfflineEarnings));
    loop.Run(0.4);
    EXPECT_TRUE(IsOpen(UIPanelIds::OfflineEarnings));
}

TEST_F(DoormanTest, NobodyPaysAVisitorByAccident)
{
    auto canPay = [this]
    {
        return panels->GetPanel(UIPanelIds::OfflineEarnings)
            .GetObject()
            .FindChild("Double")
            ->Need<Button>()
            .CanBePressed();
    };
    Expect(Visitor::Ledger, UIPanelIds::OfflineEarnings);
    // Long enough for the visitor to be let in, but not for his button to come alive as well.
    loop.Run(0.8);
    ASSERT_TRUE(IsOpen(UIPanelIds::OfflineEarnings));
    EXPECT_FALSE(canPay());
    loop.Run(1);
    EXPECT_TRUE(canPay());
    panels->Hide(UIPanelIds::OfflineEarnings);
    // Shown by the test and not by the doorman, so the button works at once.
    panels->Show(UIPanelIds::OfflineEarnings);
    EXPECT_TRUE(canPay()) << "he has opened it himself";
    loop.Run(1);
    for (const bool isByHand : {true, false})
    {
        panels->Show("Missions/Missions");
        loop.Run(3);
        // The tap falls just before Missions goes away, and then the button beneath works at once.
        // Without it the last tap is over three seconds old when the panel goes: the button is
        // dead 0.1 seconds later and works again after another 0.5.
        if (isByHand)
            Pointer::Tap({5, 5});
        loop.Run(0.1);
        panels->Hide("Missions/Missions");
        loop.Run(0.1);
        EXPECT_EQ(canPay(), isByHand) << "he may have meant what lay above it";
        loop.Run(0.5);
        EXPECT_TRUE(canPay());
    }
}

TEST_F(DoormanTest, NobodyIsInterruptedAndNobodyWhoWaitedIsLost)
{
    // The victory case fills this to begin and empties it to end, since the object disturbs nobody
    // only while it exists.
    std::optional<DoNotDisturb> show;
    struct Case
    {
        const char* name;
        std::function<void(bool begins)> busy;
    };
    // Show returns something and Hide does not, so the cast to void gives both branches of the
    // conditional the same type.
    const Case cases[] = {{"a panel", [&](bool on)
                           { on ? void(panels->Show(UIPanelIds::Missions)) : panels->Hide(UIPanelIds::Missions); }},
                          {"a story", [&](bool on)
                           { on ? void(panels->Show(UIPanelIds::Narrative)) : panels->Hide(UIPanelIds::Narrative); }},
                          {"a lesson", [](bool on) { TutorialState::IsScreenDark = on; }},
                          {"a flight", [](bool on) { CitySceneState::IsCityTransitionInProgress = on; }},
                          {"another place", [](bool on) { CitySceneState::SceneActive = !on; }},
                          {"a victory", [&](bool on) { on ? void(show.emplace()) : show.reset(); }}};
    for (const Case& test : cases)
    {
        Expect(Visitor::News, UIPanelIds::WhatsNew);
        // Part of the pause has passed when the interruption begins. It must not count afterwards:
        // the visitor is still outside 0.4 seconds after the end and inside by 0.8.
        loop.Run(0.3);
        test.busy(true);
        loop.Run(3);
        EXPECT_FALSE(IsOpen(UIPanelIds::WhatsNew)) << test.name;
        test.busy(false);
        loop.Run(0.4);
        EXPECT_FALSE(IsOpen(UIPanelIds::WhatsNew)) << "right after " << test.name;
        loop.Run(0.4);
        EXPECT_TRUE(IsOpen(UIPanelIds::WhatsNew)) << "after " << test.name;
        panels->Hide(UIPanelIds::WhatsNew);
    }

    CitySceneState::SceneActive = false;
    MansionSceneState::SceneActive = true;
    // The news do not say that they come to the mansion, so they stay due and outside, though they
    // are the more urgent of the two.
    Expect(Visitor::News, UIPanelIds::WhatsNew);
    Expect(Visitor::Ledger, UIPanelIds::OfflineEarnings, true);
    loop.Run(1);
    EXPECT_FALSE(IsOpen(UIPanelIds::WhatsNew));
    EXPECT_TRUE(IsOpen(UIPanelIds::OfflineEarnings)) << "he comes to the mansion too";
}

TEST_F(DoormanTest, WhoeverCannotWaitClosesWhatCloses)
{
    auto& doorman = Service::Get<Doorman>();
    Expect(Visitor::Ledger, UIPanelIds::OfflineEarnings);
    panels->Show(UIPanelIds::Inventory);
    // The ledger stays registered but is no longer due, so letting him in must leave the inventory
    // open.
    std::erase(waiting, Visitor::Ledger);
    doorman.LetInAtOnce(Visitor::Ledger);
    EXPECT_TRUE(IsOpen(UIPanelIds::Inventory)) << "nobody comes, so nothing closes";
    waiting = {Visitor::Ledger};
    doorman.LetInAtOnce(Visitor::Ledger);
    EXPECT_FALSE(IsOpen(UIPanelIds::Inventory));
    EXPECT_TRUE(IsOpen(UIPanelIds::OfflineEarnings));

    panels->Hide(UIPanelIds::OfflineEarnings);
    panels->Show(UIPanelIds::Missions); // here it has no way back
    waiting = {Visitor::Ledger};
    // Missions cannot be closed for him, so he is turned away. He stays on the list and comes by
    // the usual way once the panel is hidden and the pause is over.
    doorman.LetInAtOnce(Visitor::Ledger);
    EXPECT_FALSE(IsOpen(UIPanelIds::OfflineEarnings));
    panels->Hide(UIPanelIds::Missions);
    loop.Run(1);
    EXPECT_TRUE(IsOpen(UIPanelIds::OfflineEarnings));
}
