/*
 * Checks which popup opens by itself when the player comes to the city, in what turn and after
 * what wait. The fixture lays down the clock, the preferences and the save, then starts the
 * services. Check moves the clock, closes what is open, fires OnCityChanged and names the panel
 * that has opened. StartQueue may be called again within a test, to start the services anew over
 * the same save and preferences.
 */
#include "tests/ui/panel_fixture.h"

#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "engine/loop/time.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/quillton_behaviour_service.h"
#include "game/hud/popup_queue_service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/global_state.h"
#include "game/records/play_session.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/popup_queue_sources.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <filesystem>
#include <set>

// A store that always has something to offer.
struct EagerStore : IStarterPacks
{
    // Registers itself as the store in use. As a member of the fixture it exists before the
    // constructor's body starts the services.
    EagerStore() { Active = this; }
    bool IsOpen() const override { return isOpen; }
    bool StarterPackAvailable() const override { return true; }
    bool CanPayFor(std::string_view products) const override { return !tooDear.contains(products); }
    bool isOpen = true;
    std::set<std::string, std::less<>> tooDear;
};

// Opens under the three offer names. Its methods do nothing, as the tests ask only which panel is
// open.
class OfferPanel : public UIPanel, public IPopupOffer
{
public:
    static void Describe(Class<OfferPanel>& c);
    void ShowStarterPacks() override {}
    void ShowCityPacks() override {}
    void ShowMiscPack(MiscRewards) override {}
};

DESCRIBE(OfferPanel)
{
    c.Extends<UIPanel>();
}

class PopupQueueTest : public PanelTest
{
protected:
    PopupQueueTest()
    {
        Time::SetDeviceUtc(DateTime::From(2030, 6, 15, 12).ticks);
        Files::SetDataFolder(folder);
        Preferences::Reload();
        SaveGameService::ReplaceSaveData({});
        // Far enough for offers: with index 1 the first test gets none.
        SaveGameService::SaveData().CityData.CityIndex = 5;
        SaveGameService::SaveData().WhatsNewSeenVersions = {std::string(CurrentBundleVersion::Version)};
        SetPresentDue(false);
        for (const char* id : {"LoginRewards", "LoginRewardsFirstWeek", "Popups/WhatsNew", "OfflineEarnings"})
            Add(id);
        for (const char* id : {"Popups/Offer_StarterPack", "Popups/Offer_MiscPack", "Popups/Offer_CityPack"})
            Add(id, R"({ "OfferPanel": {} })");
        StartQueue();
    }
    ~PopupQueueTest() override
    {
        CitySceneState::SceneActive = false;
        SaveGameService::ReplaceSaveData({});
        std::filesystem::remove_all(folder);
    }

    // The first week is over.
    static void SetPresentDue(bool isDue)
    {
        UserCoreData& save = SaveGameService::SaveData();
        save.loginRewards_FirstWeekClaimed = {0, 1, 2, 3, 4, 5, 6};
        // When nothing is due, 28 elements of value 0; when a present is due, an empty list.
        save.loginRewards_Claimed = std::vector<int>(isDue ? 0 : 28);
    }

    void StartQueue()
    {
        EventManager::Init();
        // The city counts as inactive while the services start, and becomes active only once they
        // are up.
        CitySceneState::SceneActive = false;
        gameSettings->ServiceTemplates = {Templates::Get("services/SVC_QuilltonBehaviourService"),
                                          Templates::Get("services/SVC_TimeService"),
                                          Templates::Get("services/SVC_Doorman")};
        Start({&ClassOf<QuilltonBehaviourService>(), &ClassOf<TimeService>(), &ClassOf<Doorman>(),
               &ClassOf<PopupQueueService>()});
        CitySceneState::SceneActive = true;
        PlaySession::Begin();
    }

    // What opens for somebody who comes to the city so many minutes after the last time.
    std::string Check(double minutesLater = 0)
    {
        auto& panels = Service::Get<DunmarrowUIPanelService>();
        Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(minutesLater), false);
        // Comes before the event, so that a popup left from the previous call can't be taken for a
        // new one.
        panels.HideAll();
        EventManager::Fire("OnCityChanged");
        loop.Run(1);
        EXPECT_LE(panels.ActivePanels().size(), 1u);
        return panels.ActivePanels().size() ? ToText(*panels.ActivePanels().begin()) : "nothing";
    }

    EagerStore store;
    // The process number keeps test programs that run side by side out of each other's folder.
    const std::string folder = testing::TempDir() + "popup-queue-" + std::to_string(getpid());
};

TEST_F(PopupQueueTest, OffersTakeTurnsAndEachComesOnceADayToWhoCanPayIt)
{
    constexpr double day = 24 * 60;
    EXPECT_EQ(Check(), "Popups/Offer_StarterPack");
    // Ten minutes after the last popup is too soon, 10 + 11 = 21 is enough. A check that opens
    // nothing doesn't start the wait again.
    EXPECT_EQ(Check(10), "nothing");
    EXPECT_EQ(Check(11), "Popups/Offer_MiscPack");
    EXPECT_EQ(Check(21), "Popups/Offer_CityPack");
    EXPECT_EQ(Check(21), "nothing") << "he has seen them all today";
    EXPECT_TRUE(
        SaveGameService::SaveData().PopupLastShownTimes.contains("Popups/Offer_MiscPack_BuildingIncomeMultiplier"));
    EXPECT_EQ(Check(day), "Popups/Offer_MiscPack") << "the starter pack never comes again";
    // 15 + 10 = 25 minutes since the misc pack would be enough; the story visitor in between
    // starts the wait again.
    Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(15), false);
    EventManager::Fire(VisitorEvent{Visitor::Story}, "a story");
    EXPECT_EQ(Check(10), "nothing") << "whatever comes by itself";
    EXPECT_EQ(Check(21), "Popups/Offer_CityPack");

    store.isOpen = false;
    EXPECT_EQ(Check(day), "nothing") << "nobody could buy it";
    store.isOpen = true;
    store.tooDear = {"double_income"};
    EXPECT_EQ(Check(), "Popups/Offer_CityPack");
    store.tooDear.clear();
    // Going back two days puts the last popup's time in the future; that must not hold back the
    // next one.
    EXPECT_EQ(Check(-2 * day), "Popups/Offer_MiscPack") << "the clock was ahead";

    SaveGameService::SaveData().CityData.CityIndex = 1;
    EXPECT_EQ(Check(day), "nothing");
    SaveGameService::SaveData().CityData.CityIndex = 5;
    Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(day), false);
    // A day has passed, but OnCityChanged isn't fired, so nothing opens during these five seconds.
    loop.Run(5);
    EXPECT_EQ(Service::Get<DunmarrowUIPanelService>().ActivePanels().size(), 0u) << "whoever is busy is left alone";
}

TEST_F(PopupQueueTest, WhatMustNotBeMissedComesFirst)
{
    SetPresentDue(true);
    SaveGameService::SaveData().WhatsNewSeenVersions.clear();
    EXPECT_EQ(Check(), "LoginRewards");
    SetPresentDue(false);
    EXPECT_EQ(Check(), "Popups/WhatsNew");
    SaveGameService::SaveData().WhatsNewSeenVersions = {std::string(CurrentBundleVersion::Version)};
    EXPECT_EQ(Check(), "nothing"); // the offers wait after these as well

    SetPresentDue(true);
    TutorialState::IsScreenDark = true;
    EXPECT_EQ(Check(), "nothing");
    TutorialState::IsScreenDark = false;
    Service::Get<PopupQueueService>().TogglePopupsEnabled(false);
    EXPECT_EQ(Check(), "nothing");
}

TEST_F(PopupQueueTest, TimeAndTurnsAreTakenUpAgain)
{
    EXPECT_EQ(Check(), "Popups/Offer_StarterPack");
    StartQueue();
    // The time of the last popup outlives the restart: one minute later it is still too soon.
    EXPECT_EQ(Check(1), "nothing");

    struct Case
    {
        const char* time;
        const char* order;
        int errors;
    };
    // Half an hour back, so the wait after the last popup is already over when Check runs.
    std::string now = ToText(Service::Get<TimeService>().TimeUTC().ticks - TimeSpan::FromMinutes(30).ticks);
    std::string aMonthAgo = ToText(Service::Get<TimeService>().TimeUTC().ticks - 31 * TimeSpan::ticksPerDay);
    // A time or an order that can't be read is logged as one error. A time far ahead, an order of
    // unknown numbers and one that is a month old cause none. The misc pack opens in each case, so
    // none of these values blocks the queue.
    for (const Case& c :
         {Case{"soon", "[0,1,2]", 1}, Case{"9000000000000000000", "[0,1,2]", 0}, Case{now.c_str(), "[7,8,9]", 0},
          Case{now.c_str(), "[0,1", 1}, Case{aMonthAgo.c_str(), "[2,1,0]", 0}})
    {
        Preferences::SetText("PopupQueueLastTime", c.time);
        Preferences::SetText("PopupQueueLastOrder", c.order);
        int before = log.Count(Severity::Error);
        // Each round opens the misc pack; without this the once-a-day rule would hold it back in
        // the next.
        SaveGameService::SaveData().PopupLastShownTimes.erase("Popups/Offer_MiscPack_BuildingIncomeMultiplier");
        StartQueue();
        EXPECT_EQ(log.Count(Severity::Error) - before, c.errors) << c.time << c.order;
        EXPECT_EQ(Check(), "Popups/Offer_MiscPack") << c.time << c.order;
    }
    Preferences::SetText("PopupQueueLastTime", now);
    Preferences::SetText("PopupQueueLastOrder", "[2,1,0]");
    StartQueue();
    EXPECT_EQ(Check(), "Popups/Offer_CityPack");
}
