/*
 * Checks the queue in which popups take turns, with their texts, answers and failures. A request
 * normally waits until the popup before it has closed, and its answer goes to a callback or a
 * task. Note collects the callbacks' answers in results, and Text reads what an open popup says.
 * Closing and the step to the next popup take time, so the tests run the loop before they look.
 */
#include "tests/ui/panel_fixture.h"

#include "engine/loop/waits.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/ui/panels/panel_animation.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/screens/message_popups.h"
#include "game/ui/screens/tutorial_pages.h"
#include "game/ui/texts/ui_loc_label_base.h"

// Takes half a second to close.
class SlowLid : public Component, public IPanelAnimationHandler
{
public:
    static void Describe(Class<SlowLid>& c);
    Task<> TurnOn() override { return {}; }
    Task<> TurnOff() override { return Delay(0.5); }
};

DESCRIBE(SlowLid)
{
    c.Extends<Component>();
}

// The popups with which the game talks to the player.
class PopupTest : public PanelTest
{
protected:
    PopupTest()
    {
        for (const char* popup :
             {"Popups/Info", "Popups/YesNo", "Popups/Default", "Popups/Purchase", "Popups/TutorialImages"})
            AddFromGame(popup);
        Add("Slow", R"({ "UIPanel_Popup": {}, "SlowLid": {} })");
    }

    // The text of the popup that is open.
    static LocID Text(PanelID popup)
    {
        auto& panel = Service::Get<UIPanelService>().GetPanel(popup);
        // A closed popup gives an empty LocID. An open one without a text gives the same, so
        // PanelIsActive is needed to tell them apart.
        return panel.IsOpen()
                   ? panel.GetObject().FindChild("Window/Content/Text")->Need<UILocLabelBase>().AssignedLocID()
                   : LocID();
    }
    Callback<void(const std::string&)> Note(std::string who)
    {
        // The copy of who lets each callback name its request; the captured this ties it to the
        // fixture, which must outlive it.
        return [this, who](const std::string& result) { results.push_back(who + " " + result); };
    }

    std::vector<std::string> results;
};

TEST_F(PopupTest, RequestsAreShownInTurnWithTheirOwnTextsAndAnswers)
{
    auto& panels = Start();
    UIPanel_Popup& info = panels.GetPopup(UIPanelIds::Info);
    info.ShowPopup("Rare", "Buy", Note("first"));
    info.ShowPopup("Rare", "Owned", Note("second"));
    panels.GetPopup("Slow").ShowPopup(Note("third"));
    info.ShowPopup(Note("fourth"));
    EXPECT_EQ(Text(UIPanelIds::Info), "Buy");
    info.UI_ClosePopup_Confirm();
    EXPECT_EQ(Text(UIPanelIds::Info), LocID()); // it closes before it opens again
    loop.Run(0.5);
    EXPECT_EQ(Text(UIPanelIds::Info), "Owned");
    EXPECT_FALSE(panels.PanelIsActive("Slow"));
    // Closes the second one, which gets the answer Cancel; the requests still waiting stay in the
    // queue.
    panels.HideAll();
    loop.Run(0.5);
    EXPECT_TRUE(panels.PanelIsActive("Slow"));
    panels.GetPanel("Slow").UI_ClosePopup_Custom("Later");
    // Covers the half second that the lid takes, after which the fourth request opens.
    loop.Run(1);
    EXPECT_EQ(results, (std::vector<std::string>{"first Confirm", "second Cancel", "third Later"}));
    EXPECT_EQ(Text(UIPanelIds::Info), LocID()); // it was given no text, and has none of its own
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::Info));
}

TEST_F(PopupTest, PicturesAreSeenForAWhileAndUntilThePlayerGoesOn)
{
    auto& panels = Start();
    auto& pictures = dynamic_cast<PNL_FTUE_Images&>(panels.Show("Popups/TutorialImages"));
    const SceneObject& next = *pictures.GetObject().FindChild("Window/Content/Next");
    const Label& page = pictures.GetObject().FindChild("Window/Content/Page")->Need<Label>();
    // The leading number is how many seconds a picture must be seen. The early click doesn't cut
    // the first one short, but isn't lost either: page 1 at 0.9 seconds, page 2 at 1.1. The second
    // picture, with 0, still waits for a click.
    Task<> shown = pictures.ShowImages({{1, "icon_gun", "Rare", "Buy"}, {0, "icon_gun", "Rare", "Owned"}});
    EXPECT_EQ(Text("Popups/TutorialImages"), "Buy");
    next.Need<Button>().Click();
    loop.Run(0.9);
    EXPECT_EQ(page.Text(), "1 / 2");
    loop.Run(0.2);
    EXPECT_EQ(page.Text(), "2 / 2");
    loop.Run(5);
    EXPECT_FALSE(shown.IsDone());
    next.Need<Button>().Click();
    loop.Run(0.1);
    EXPECT_TRUE(shown.IsDone());
    EXPECT_TRUE(pictures.IsOpen()) << "whoever has opened it closes it";

    shown = pictures.ShowImages({{0, "icon_gun", "Rare", "Buy"}, {0, "icon_gun", "Rare", "Owned"}});
    pictures.UI_ClosePopup_Cancel();
    loop.Run(0.1);
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(PopupTest, TheQueueGoesOnWhateverHappens)
{
    auto& panels = Start();
    UIPanel_Popup& info = panels.GetPopup(UIPanelIds::Info);
    UIPanel_Popup& slow = panels.GetPopup("Slow");

    // Asked for again while it closes.
    slow.ShowPopup(Note("slow"));
    slow.UI_ClosePopup_Cancel();
    // The lid needs 0.5 seconds, so this request meets a popup that is still closing and has to
    // open it again afterwards.
    slow.ShowPopup(Note("slow again"));
    loop.Run(1);
    EXPECT_TRUE(slow.IsOpen());

    // Taken out of the queue, its request is gone with it.
    info.ShowPopup("Rare", "Buy", Note("never"));
    // Drops the callback too: "never" is missing from the results at the end.
    panels.RemovePanelFromPopupQueue(UIPanelIds::Info);
    info.ShowPopup("Rare", "Owned", Note("info"));
    slow.UI_ClosePopup_Cancel();
    loop.Run(1);
    EXPECT_EQ(Text(UIPanelIds::Info), "Owned");

    // A popup without a place for the text fails, and the next one follows.
    Task<std::string> failing = slow.SetTitle("Rare").ShowPopupAsync();
    panels.ShowConfirmation("Rare", "Max", {});
    info.UI_ClosePopup_Confirm();
    loop.Run(1);
    EXPECT_TRUE(log.Has(Severity::Error, "Field 'popupTitle' has not been assigned on popup 'Slow'"));
    slow.UI_ClosePopup_Cancel();
    loop.Run(1);
    EXPECT_EQ(Text(UIPanelIds::YesNo), "Max");

    // Nobody waits for a popup that can't be shown.
    slow.Locked = true;
    Task<std::string> locked = slow.ShowPopupAsync();
    info.ShowPopup("Rare", "Full");
    panels.Hide(UIPanelIds::YesNo);
    loop.Run(1);
    EXPECT_EQ(locked.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(Text(UIPanelIds::Info), "Full");
    EXPECT_EQ(results, (std::vector<std::string>{"slow Cancel", "slow again Cancel", "info Confirm"}));
}

TEST_F(PopupTest, OneThatClearsTheQueueComesAtOnce)
{
    auto& panels = Start();
    UIPanel_Popup& info = panels.GetPopup(UIPanelIds::Info);
    info.ShowPopup("Rare", "Buy", Note("visible"));
    Task<std::string> waiting = info.SetBodyText("Owned").ShowPopupAsync();
    // The last argument clears the queue: the waiting task is cancelled, while the popup already
    // open isn't closed but covered.
    panels.ShowConfirmation("Rare", "Max", {}, true);
    EXPECT_EQ(waiting.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(Text(UIPanelIds::Info), "Buy"); // stays below
    EXPECT_EQ(Text(UIPanelIds::YesNo), "Max");
    // The first hit in the middle of the screen must belong to the question, which shows that it
    // lies above the info popup.
    std::vector<Pointer::Hit> hits = Pointer::Raycast(Screen::Size() / 2.0f);
    ASSERT_FALSE(hits.empty());
    EXPECT_TRUE(hits.front().object->IsDescendantOf(panels.GetPanel(UIPanelIds::YesNo).GetObject()));
    info.ShowPopup("Rare", "Full", Note("instead"), true); // the same popup says something else now
    EXPECT_EQ(Text(UIPanelIds::Info), "Full");
    panels.HideAll();
    // The callback "visible" was replaced together with the popup's text and is never answered.
    EXPECT_EQ(results, std::vector<std::string>{"instead Cancel"});
}

TEST_F(PopupTest, QuestionsAndOffersAreAnsweredOnce)
{
    auto& panels = Start();
    std::vector<std::string> answers;
    auto press = [&](PanelID popup, const char* button)
    {
        // The first half second lets the popup open, the second lets it close and the next one
        // follow.
        loop.Run(0.5);
        Pointer::Tap(*panels.GetPanel(popup).GetObject().FindChild(std::string("Window/Content/Buttons/") + button));
        loop.Run(0.5);
    };
    auto answer = [&](bool yes) { answers.push_back(yes ? "yes" : "no"); };

    // Two questions wait behind another popup: each keeps its own answer.
    panels.ShowInfoPopup("Rare", "Buy");
    // True tells that the question was accepted, though it has to wait. The one asked while a
    // question is open gets false, and its callback never runs: three were asked, two are
    // answered.
    EXPECT_TRUE(panels.ShowConfirmation("Rare", "Max", [&](bool) { answers.push_back("first"); }));
    EXPECT_TRUE(panels.ShowConfirmation("Rare", "Full", answer));
    press(UIPanelIds::Info, "OK");
    EXPECT_FALSE(panels.ShowConfirmation("Rare", "Own", answer)); // while one is asked
    press(UIPanelIds::YesNo, "Yes");
    press(UIPanelIds::YesNo, "No");
    EXPECT_EQ(answers, (std::vector<std::string>{"first", "no"}));

    // What is accepted may lead to the next message on the same popup.
    auto buy = [&] { panels.ShowDefaultPopup("Rare", "Owned"); };
    // On acceptance buy asks for the same popup again. That must not be refused like the request
    // on the next line, which finds the popup still in use.
    EXPECT_TRUE(panels.ShowDefaultPopup("Rare", "Buy", "Button_OK", buy));
    EXPECT_FALSE(panels.ShowDefaultPopup("Rare", "Full"));
    press(UIPanelIds::Default, "Accept");
    EXPECT_EQ(Text(UIPanelIds::Default), "Owned");
    // "Owned" was asked for without a button text, so there is nothing to accept.
    EXPECT_FALSE(
        panels.GetPanel(UIPanelIds::Default).GetObject().FindChild("Window/Content/Buttons/Accept")->IsActive());

    int bought = 0;
    EXPECT_TRUE(panels.ShowPurchasePopup_HardCurrency("Rare", {}, 12500, [&] { ++bought; }));
    press(UIPanelIds::Purchase, "Accept");
    EXPECT_EQ(bought, 1);
    EXPECT_FALSE(panels.PanelIsActive(UIPanelIds::Purchase));
}
