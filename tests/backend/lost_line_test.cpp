/*
 * Sends a running game back to its login at awkward moments and checks what the next game keeps
 * and what it drops. LoseLine makes the round trip: it fires the event, waits until the city is
 * gone and then until it is there again, and notes screens that show up on the way. The tests
 * begin something, lose the line, and then look at the panels, the save's reveal queues, the music
 * and the time scale.
 */
#include "engine/loop/time.h"
#include "engine/sound/sound.h"
#include "game/family/cases/briefcase_service.h"
#include "game/records/game_events.h"
#include "game/state/flyout_service.h"
#include "game/store/panels/case_popups.h"
#include "game/ui/screens/pnl_fade.h"
#include "tests/family/capo_test.h"

#include <set>

// The line is lost in the middle of something, and he signs in again.
class LostLineTest : public NewPlayerTest
{
protected:
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static bool IsOpen(PanelID panel) { return Panels().PanelIsActive(panel); }

    void WaitFor(PanelID panel)
    {
        SCOPED_TRACE(ToText(panel));
        RunUntil([=] { return IsOpen(panel); });
    }
    void LoseLine()
    {
        SCOPED_TRACE("the line is lost");
        EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
        std::set<std::string> overTheLogin;
        // This condition doubles as a probe: whenever RunUntil asks it, it first notes the open
        // screens other than Loading. The set keeps a screen once, however often it was seen.
        auto hasComeBack = [&]
        {
            for (PanelID open : Panels().ActivePanels())
                if (Doorman::IsScreen(open) && open != UIPanelIds::Loading)
                    overTheLogin.insert(ToText(open));
            return IsInCity();
        };
        // Right after the event the city may still be there, so waiting only for the city could
        // end at once, before the login was ever reached.
        RunUntil([&] { return !IsInCity(); });
        RunUntil(hasComeBack);
        EXPECT_EQ(overTheLogin, std::set<std::string>());
    }
};

TEST_F(LostLineTest, WhatWasUnderWayIsOver)
{
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"the city fades in", [] { PNL_Fade::FadeDown(3).Forget(); }},
        {"a popup waits",
         []
         {
             Panels().ShowInfoPopup("MaxLevel", "MaxLevel");
             Panels().ShowConfirmation("MaxLevel", "MaxLevel", [](bool) {});
         }},
        {"a case has a new level",
         []
         {
             const BriefcaseRef guns = BriefcaseService::TryGetBriefcase(EBriefcaseTypes::Weapon);
             const Callback<void()> claimed = PNL_EquipmentCaseLevelUp::WhenClaimed(guns);
             Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Weapon] += 10;
             claimed();
         }},
        {"a case isn't claimed",
         []
         {
             EventManager::Fire(
                 FlyoutService::FlyoutEvent_RequestPlay{.rewardType = FlyoutTargets::Hard, .enqueue = true},
                 std::string("test"));
         }},
    };
    Save().hudEnabled = true;
    for (const auto& [name, begin] : moments)
    {
        SCOPED_TRACE(name);
        begin();
        Run(1);
        LoseLine();
        // Fifty steps of 0.1 make about five seconds. Asking at each step also catches a popup
        // that opens and closes again in between.
        bool hasAnythingOpened = false;
        for (int i = 0; i < 50; ++i, Run(0.1))
            hasAnythingOpened |= Doorman::IsAnythingOpen();
        EXPECT_FALSE(hasAnythingOpened);
        EXPECT_TRUE(Panels().IsHUDActive(HUDElements::Currency | HUDElements::Missions | HUDElements::CityOverview));
        // A flyout that was still queued from before would start here and be found active in the
        // next line.
        Service::Get<FlyoutService>().TryRunFlyoutQueue();
        EXPECT_FALSE(FlyoutService::FlyoutsActive());
        EXPECT_EQ(Time::Scale(), 1);
    }
    EXPECT_EQ(log.Errors(), "");
}

// The mansion and the fight take theirs along.
TEST_F(LostLineTest, MusicPlaysHoweverLongTheLineIsLost)
{
    for (const char* place : {"CityOverview", "Mansion"})
    {
        SCOPED_TRACE(place);
        if (StatePath().find(place) == std::string::npos)
            GameFSM::FSM().ChangeState(place);
        RunUntil([&] { return CitySceneState::SceneActive || MansionSceneState::SceneActive; });
        Run(3);
        // So many failures keep the login from succeeding until Mend, which holds the reconnect
        // panel open while the music is counted. Exactly one means neither silence nor a second
        // piece over the first.
        BackEnd::Break("*", {.times = 1000, .code = "ServiceUnavailable"});
        EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
        RunUntil([&] { return IsOpen(UIPanelIds::Account_Reconnect); });
        Run(5);
        EXPECT_EQ(Sound::CountPlaying("Music"), 1);
        BackEnd::Mend();
        RunUntil([&] { return IsInCity(); });
    }
}

// Those whom the save still lists
TEST_F(LostLineTest, WhoeverIsNewIntroducesHimselfInTheNextGame)
{
    for (const char* id : {"CapoData_005", "CapoData_006"})
        CapoService::Introduce(*Service::Get<CapoService>().GenerateCapoFromId(id, true, true));
    Save().WeaponRevealQueue = {"dooropener"};
    WaitFor(UIPanelIds::Mansion_Dossier);
    LoseLine();
    // The first of the two has left the queue by the time the dossier is open, so only the second
    // is introduced in the next game.
    EXPECT_EQ(Save().CapoRevealQueue, std::vector<std::string>{"CapoData_006"});
    WaitFor(UIPanelIds::Mansion_NewCapo);
    Panels().Hide(UIPanelIds::Mansion_NewCapo);

    WaitFor(UIPanelIds::CardCraftMoment);
    // The weapon's reveal is cut short here as well, but it comes again from its beginning and
    // then goes on to the new item.
    LoseLine();
    WaitFor(UIPanelIds::CardCraftMoment);
    WaitFor(UIPanelIds::NewItem);
    Panels().Hide(UIPanelIds::NewItem);
    Run(3);
    EXPECT_FALSE(Doorman::IsAnythingOpen());
    EXPECT_TRUE(Save().CapoRevealQueue.empty() && Save().WeaponRevealQueue.empty());
}
