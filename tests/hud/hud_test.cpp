/*
 * Drives the HUD of a running game and compares what the player would see, hear or feel. The
 * fixture brings the game into the city; the tests then press controls by their path in the scene,
 * write into the save or fire events, let time pass with Run, and read labels, active objects,
 * volumes or recorded calls. Effects show up some frames after their cause, so the length of a Run
 * often belongs to what is tested. Start() begins the game anew within a test, to show what was
 * kept.
 */
#include "engine/device/app_focus.h"
#include "engine/device/device_info.h"
#include "engine/device/files.h"
#include "engine/device/web_browser.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "game/city/city_overview_service.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/tracking_consent.h"
#include "game/hud/haptics_service.h"
#include "game/hud/panels/pnl_settings.h"
#include "game/hud/panels/pnl_survey_popup.h"
#include "game/hud/pnl_hud.h"
#include "game/hud/ui_notification.h"
#include "game/records/audio_cues.h"
#include "game/server/web_servers.h"
#include "game/shootout/app_review_service.h"
#include "game/state/currency_kind.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

#include <limits>

class HudTest : public GameTest
{
protected:
    HudTest()
    {
        RunUntil([&] { return IsInCity(); });
        Run(0.5);
    }

    // Looked up at every call instead of being kept, so the helpers also find the panels of a game
    // begun anew with Start().
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static PNL_HUD& Hud() { return Panels().GetPanel<PNL_HUD>(); }
    static SceneObject& Part(std::string_view path) { return *Hud().GetObject().FindChild(path); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    void Press(std::string_view path) { TapControl(Part(path)); }
    // Sets both the flag in the save and the lock of the bar that already stands, so the tabs
    // react to the next press without a refresh.
    void Unlock()
    {
        Save().hudEnabled = true;
        Hud().NavigationHud().SetHUDLocked(false);
    }

    // Banner objects stay in the tree after their slide has gone, so those with an inactive slide
    // are left out. New messages come in at the top: after city 2 and then city 4 the list reads
    // 4, 2.
    static std::vector<std::string> Banners() // from the top
    {
        std::vector<std::string> texts;
        for (const Ref<SceneObject>& banner : Part("Banners").Children())
            if (SceneObject& slide = *banner->FindChild("Slide"); slide.IsActiveInTree())
                texts.push_back(slide.FindChild("Text")->Need<Label>().Text());
        return texts;
    }
    // Both comparisons are exact, so a slide that still moves or fades fails. Let the entry end
    // first; the callers give it half a second.
    static void ExpectBannersInPlace(size_t count)
    {
        EXPECT_EQ(Banners().size(), count);
        for (const Ref<SceneObject>& banner : Part("Banners").Children())
            if (const SceneObject& slide = *banner->FindChild("Slide"); slide.IsActiveInTree())
            {
                EXPECT_EQ(Rect::Of(slide)->Offset(), glm::vec2(0));
                EXPECT_EQ(slide.Need<CanvasGroup>().alpha, 1);
            }
    }
    // Joins the names of all selected tabs: two at once would give something like "CityStore" and
    // none an empty string, so a comparison with one name also proves that no other tab is lit.
    static std::string SelectedTab()
    {
        std::string names;
        for (const Ref<SceneObject>& tab : Part("Navigation").Children())
            if (auto* button = tab->Find<UI_NavButton>(); button && button->IsSelected())
                names += tab->name;
        return names;
    }
};

TEST_F(HudTest, ALockedTabTellsWhichCityOpensIt)
{
    using Texts = std::vector<std::string>;
    TutorialState::BypassFTUE = false; // else all tabs are open
    Panels().RefreshHUD();
    const Sound::Capture sounds;
    Press("Navigation/Store");
    Run(0.5);
    Press("Navigation/Mansion");
    EXPECT_EQ(Banners(), (Texts{"Opens in city 4", "Opens in city 2"}));
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Store));
    EXPECT_EQ(SelectedTab(), "City");
    EXPECT_EQ(sounds.Played(), (Texts{"UI_Refusal", "UI_Refusal"}));

    Press("Navigation/Store"); // its banner says so already
    Run(0.5);
    EXPECT_EQ(Banners(), (Texts{"Opens in city 4", "Opens in city 2"}));
    // Two banners stand. City 6 makes three, city 7 would be the fourth, so "city 2" at the bottom
    // has to go.
    for (const char* city : {"6", "7"}) // the oldest makes room
        EventManager::Fire(TextNotificationData{"Navigation_Locked_HZZ1Gt", city}, &Panels());
    Run(0.5);
    EXPECT_EQ(Banners(), (Texts{"Opens in city 7", "Opens in city 6", "Opens in city 4"}));
    Run(3.5);
    EXPECT_EQ(Banners(), Texts());
    Press("Navigation/Inventory");
    EXPECT_EQ(Banners(), Texts{"Opens in city 2"});
    Hud().ClearTextNotifications();
    EXPECT_EQ(Banners(), Texts());
    // Five banners have been shown by now: 2, 4, 6, 7 and 2 again. A new object for each would
    // make five children.
    EXPECT_LE(Part("Banners").Children().size(), 4u); // they are used again
}

// In a window, where parts fade.
TEST_F(HudTest, WhatNobodyAsksForIsntSeenInItsFirstFrame)
{
    isSeen = true;
    Start();
    // Stops in the very frame in which the HUD is active; a longer run would give the part time to
    // fade out unnoticed. TryGet, because the service may not exist yet while the game starts.
    RunUntil(
        []
        {
            auto panels = Service::TryGet<DunmarrowUIPanelService>();
            return panels && panels->PanelIsActive(UIPanelIds::HUD);
        });
    EXPECT_FALSE(Part("Shootout").IsActive());
}

TEST_F(HudTest, AMessageSlidesAwayAndTheNextOneStandsInItsPlace)
{
    // The third value is 1 here, and 1.15 seconds later the slide is already on its way out.
    auto tell = [](int city) {
        EventManager::Fire(TextNotificationData{"Navigation_Locked_HZZ1Gt", ToText(city), 1}, &Panels());
    };
    const SceneObject& slide = Part("Banners/Banner/Slide");
    tell(4);
    Run(1.15);
    // A slide at rest has offset 0, so more than 5 proves movement and not just a lower alpha.
    EXPECT_GT(Rect::Of(slide)->Offset().y, 5) << "it only fades";
    // Whatever offset and alpha the interrupted exit leaves behind must not stick to the banner
    // that stands in the end.
    tell(5); // while the first one leaves
    Run(0.5);
    ExpectBannersInPlace(1);
    Hud().ClearTextNotifications();

    // The messages come 0.05 seconds apart, so city 4 is only 0.15 seconds old when city 7 needs
    // its place. Cities 5, 6 and 7 remain.
    for (int city = 4; city < 8; ++city) // the first has to make room before it stands
    {
        tell(city);
        Run(0.05);
    }
    Run(0.5);
    ExpectBannersInPlace(3);
    // At the first clearing cities 5, 6 and 7 are 1.3, 1.25 and 1.2 seconds old; at the second,
    // the 9 told just before is 0.1 seconds old. The last 9 alone has to stand afterwards.
    for (const double untilCleared : {0.65, 0.1}) // while they leave, and while one comes
    {
        Run(untilCleared);
        Hud().ClearTextNotifications();
        tell(9);
    }
    Run(0.5);
    ExpectBannersInPlace(1);
}

TEST_F(HudTest, AMessageWaitsUntilTheHudIsSeenAndThenGoes)
{
    Panels().Hide(UIPanelIds::HUD);
    Run(1);
    EventManager::Fire(TextNotificationData{"Navigation_Locked_HZZ1Gt", "7"}, &Panels());
    // Longer than the four seconds after which all banners were gone in the test of the locked
    // tabs, so a message whose time ran while the HUD was hidden would be lost.
    Run(6);
    Panels().Show(UIPanelIds::HUD);
    Run(0.5);
    EXPECT_EQ(Banners(), std::vector<std::string>{"Opens in city 7"});
    Run(5);
    EXPECT_EQ(Banners(), std::vector<std::string>());
}

TEST_F(HudTest, WhoeverComesToTheDoorIsToldOfOnceTheCityIsSeen)
{
    Unlock();
    Press("Navigation/Inventory");
    Run(0.5);
    // The open inventory covers the city, so the message is held back until that screen is closed.
    Service::Get<CapoService>().SpawnUnhiredCapo();
    Run(0.5);
    EXPECT_EQ(Banners(), std::vector<std::string>());
    Panels().Hide(UIPanelIds::Inventory);
    Run(1);
    EXPECT_EQ(Banners(), std::vector<std::string>{"A new capo is waiting at the door"});
}

TEST_F(HudTest, TabsLeadToTheirScreensAndWhoClosesOneIsBack)
{
    Unlock();
    auto isOpen = [](PanelID panel) { return Panels().GetPanel(panel).IsOpen(); };
    // The second round starts from what the first left behind, so a panel or selection that isn't
    // fully put back shows up.
    for (int round = 0; round < 2; ++round)
    {
        Press("Navigation/Store");
        EXPECT_TRUE(isOpen(UIPanelIds::Store));
        EXPECT_EQ(SelectedTab(), "Store");
        // Store and Bundles share one panel, so the selected tab has to follow the button pressed
        // and can't be derived from the open panel.
        Press("Navigation/Bundles"); // the same screen
        EXPECT_TRUE(isOpen(UIPanelIds::Store));
        EXPECT_EQ(SelectedTab(), "Bundles");
        Press("Navigation/Inventory");
        EXPECT_FALSE(isOpen(UIPanelIds::Store));
        EXPECT_TRUE(isOpen(UIPanelIds::Inventory));
        EXPECT_TRUE(isOpen(UIPanelIds::Vignette)) << "it belongs to every place";
        EXPECT_EQ(SelectedTab(), "Inventory");
        Panels().Hide(UIPanelIds::Inventory);
        Run(1);
        EXPECT_EQ(SelectedTab(), "City");
        EXPECT_TRUE(Panels().IsHUDActive(HUDElements::CityOverview | HUDElements::Settings));
    }
    EXPECT_EQ(StatePath(), "CityOverview.Overview");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(HudTest, EachScreenHasItsPartsAndCounters)
{
    auto counters = []
    {
        std::string names;
        for (const Ref<SceneObject>& counter : Part("Currencies").Children())
            names += counter->IsActive() ? counter->name + " " : "";
        return names;
    };
    auto parts = []
    {
        std::string names;
        for (const char* part : {"Place", "Currencies", "Menu", "Navigation"})
            names += Part(part).IsActive() ? std::string(part) + " " : "";
        return names;
    };
    EXPECT_EQ(parts(), "Place Currencies Menu Navigation ");
    EXPECT_EQ(counters(), "Soft Capo Hard ");
    EXPECT_EQ(Part("Place/Title/Name").Need<Label>().Text(), "Little Harbour");
    EXPECT_EQ(Part("Place/Earned/Income").Need<Label>().Text(), "0 / min");

    // Written past CurrencyService, so the counter has to find the amount itself when it appears.
    Save().Currency[CurrencyTypes::Mansion] = 1234; // it was there before anybody counted
    // Invalid gets no counter, while its neighbours in the list still get theirs. The empty list
    // after it leaves the counters as they are.
    Hud().CurrencyHud().ShowCurrency(
        {{CurrencyTypes::Mansion, true}, {CurrencyTypes::Invalid, true}, {CurrencyTypes::Hard, true}});
    Hud().CurrencyHud().ShowCurrency({});
    EXPECT_EQ(counters(), "Mansion Hard ");
    Run(1);
    EXPECT_EQ(Part("Currencies/Mansion/Amount").Need<Label>().Text(), "1.23K");

    Panels().Show(UIPanelIds::CapoHospital);
    EXPECT_EQ(parts(), "Currencies "); // the city is not what he looks at
    EXPECT_EQ(counters(), "Soft ");    // that heals people
    Panels().Hide(UIPanelIds::CapoHospital);
    Hud().SetHeaderObjectEnabled(HUDElements::NONE);
    EXPECT_EQ(parts(), "");
}

// Without it nobody sees what he has.
TEST_F(HudTest, EachCurrencyHasACounter)
{
    // Goes through the list of kinds itself, so a currency added to it later is tested without a
    // change here.
    for (const CurrencyKind& kind : CurrencyKind::All())
    {
        Save().Currency[kind.type] = 7;
        Hud().CurrencyHud().ShowCurrency({{kind.type, true}});
        Run(1);
        const SceneObject* counter = Part("Currencies").FindChild(ToText(kind.type));
        // ASSERT and not EXPECT, because the next lines dereference the pointer.
        ASSERT_TRUE(counter && counter->IsActive()) << "HUD.json has two places for the counter of " << kind.name;
        EXPECT_EQ(counter->FindChild("Icon")->Need<Image>().PictureName(), kind.picture);
        EXPECT_EQ(counter->FindChild("Amount")->Need<Label>().Text(), "7") << kind.name;
    }
}

// It writes its labels in each frame. What is written into the meshes of one stays until the text is laid out again.
TEST_F(HudTest, ALabelIsLaidOutOnlyWhenItsTextChanges)
{
    Run(1);
    std::vector<Ref<Label>> labels;
    // Labels without meshes are left out, since front() of an empty list is undefined, and so are
    // those that aren't active.
    for (Label* label : Hud().GetObject().FindAll<Label>())
        if (label->GetObject().IsActiveInTree() && !label->Meshes().empty())
        {
            // The mark: this 7 stays in the first position until a new layout replaces the mesh,
            // so any other value tells that the label was laid out since.
            label->Meshes().front().positions.front().z = 7;
            labels.emplace_back(label);
        }
    // Keeps the test from passing just because it found hardly any labels.
    EXPECT_GT(labels.size(), 8u);
    auto countLaidOut = [&]
    {
        return std::ranges::count_if(labels, [](const Ref<Label>& label)
                                     { return label->Meshes().front().positions.front().z != 7; });
    };
    Run(1);
    EXPECT_EQ(countLaidOut(), 0);
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 5);
    Run(0.1);
    EXPECT_EQ(countLaidOut(), 1);
}

// Coins are in the air while he spends what they bring.
TEST_F(HudTest, HoweverFastThePlayerBuysTheCounterEndsAtHisBalance)
{
    auto& money = Service::Get<CurrencyService>();
    // The balance peaks at 380 in this test, so the label holds a plain number. A shortened text
    // such as "1.23K" would be read as 1.23.
    auto shown = [] { return std::stod(Part("Currencies/Soft/Amount").Need<Label>().Text()); };
    auto balance = [] { return CurrencyService::GetCurrency(CurrencyTypes::Soft); };
    money.SetCurrency(CurrencyTypes::Soft, 300);
    Run(2);
    EXPECT_EQ(shown(), 300);
    money.RemoveCurrency(CurrencyTypes::Soft, 100);
    Run(0.05);
    EXPECT_EQ(shown(), 200) << "it is gone at once";

    // Even rounds bring 90 and cost 110, odd ones cost 40, so the balance goes 200, 180, 230, 210,
    // 260, 240, 290, 270, 320. Each round lasts 0.2 seconds, and the counter may lag behind the
    // balance but not run ahead of it.
    for (int purchase = 0; purchase < 8; ++purchase)
    {
        money.AddCurrencyQuick(CurrencyTypes::Soft, 90);
        EventManager::Fire(FlyoutService::FlyoutEvent_RequestPlay{FlyoutTargets::Soft, 5}, &money);
        for (int frame = 0; frame < 20; ++frame)
        {
            Run(0.01);
            EXPECT_LE(shown(), balance());
        }
        money.RemoveCurrency(CurrencyTypes::Soft, purchase % 2 ? 40 : 110);
    }
    // The counter still lags here, otherwise the wait below would prove nothing.
    EXPECT_LT(shown(), balance());
    Run(3);
    EXPECT_EQ(shown(), balance());
}

TEST_F(HudTest, TheSettingsHoldFromTheNextStartOn)
{
    auto part = [](std::string_view path) -> SceneObject&
    { return *Panels().GetPanel(UIPanelIds::Account_Settings).GetObject().FindChild(path); };
    auto volumes = [] { return std::pair(Sound::CategoryVolume("Music"), Sound::CategoryVolume("UI")); };
    Press("Menu");
    EXPECT_TRUE(Panels().GetPanel(UIPanelIds::Account_Settings).IsOpen());
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::HUD));
    EXPECT_EQ(volumes(), std::pair(1.0f, 1.0f));
    part("Window/Content/Music/Switch").Need<Toggle>().Set(false);
    EXPECT_EQ(volumes(), std::pair(0.0f, 1.0f));
    // Leaves the switches in opposite states, music on and sounds off, so a value that is lost or
    // swapped by the new start is noticed.
    part("Window/Content/Sounds/Switch").Need<Toggle>().Set(false);
    part("Window/Content/Music/Switch").Need<Toggle>().Set(true);

    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(volumes(), std::pair(1.0f, 0.0f));
    EXPECT_TRUE(part("Window/Content/Music/Switch").Need<Toggle>().IsOn());
    EXPECT_FALSE(part("Window/Content/Sounds/Switch").Need<Toggle>().IsOn());
}

TEST_F(HudTest, OnlyDevelopersCanDeleteTheirGameWithAKeyAndAreAskedFirst)
{
    // Holds both keys for a tenth of a second and reports a second later whether the question has
    // opened. ReleaseAll keeps them from counting as held in the next try.
    auto pressKeys = [&]
    {
        Input::KeyDown("Left Shift");
        Input::KeyDown("D");
        Run(0.1);
        Input::ReleaseAll();
        Run(1);
        return Panels().GetPanel(UIPanelIds::YesNo).IsOpen();
    };
    EXPECT_FALSE(pressKeys());
    // Answers like the server, with a list that has the id of this device as its sole entry. The
    // source is set before its task is returned, so nobody has to wait for it.
    auto answer = [](Http::Message) -> Task<HttpResponse>
    {
        CompletionSource<HttpResponse> source;
        HttpResponse response;
        response.text = R"({"identifiers": [")" + DeviceId() + "\"]}";
        source.TrySet(response);
        return source.GetTask();
    };
    // AnswerHere hands back the answer used so far, which is needed at the end to restore it.
    const Http::LocalAnswer usual = Http::AnswerHere(DebugDeviceList::address, answer);
    DebugAdID::HasCheckedForDebugUsers = false;
    DebugAdID::SearchDebugUser().Forget();
    Run(0.1);
    EXPECT_TRUE(pressKeys());
    Panels().Hide(UIPanelIds::YesNo);
    Run(1);
    EXPECT_FALSE(SaveGameService::wipingData);

    // What is set here is static and outlives the test. Searching once more with the usual answer
    // makes the device an ordinary one again for whatever runs next.
    Http::AnswerHere(DebugDeviceList::address, usual);
    DebugAdID::HasCheckedForDebugUsers = false;
    DebugAdID::SearchDebugUser().Forget();
    Run(0.1);
}

TEST_F(HudTest, TheVolumeIsKeptAndMovesWithoutAClick)
{
    auto part = [](const char* path) -> SceneObject&
    { return *Panels().GetPanel(UIPanelIds::Account_Settings).GetObject().FindChild(path); };
    auto slider = [&](const char* row) -> Slider&
    { return part((std::string("Window/Content/") + row + "/Volume").c_str()).Need<Slider>(); };
    {
        const Sound::Capture sounds;
        // 0.5 and 0.25 are exact in binary, so they can be compared without a tolerance, even
        // after a new start.
        slider("Music").Set(0.5f);
        slider("Sounds").Set(0.25f);
        EXPECT_TRUE(sounds.Played().empty());
    }
    auto expectVolumes = [](float music, float others)
    {
        EXPECT_EQ(Sound::CategoryVolume("Music"), music);
        EXPECT_EQ(Sound::CategoryVolume("SFX"), others);
        EXPECT_EQ(Sound::CategoryVolume("EnemyShootoutVO"), others);
    };
    expectVolumes(0.5f, 0.25f);
    // The switch mutes the music without losing the slider's 0.5, which comes back at the end
    // although the game was started anew in between.
    part("Window/Content/Music/Switch").Need<Toggle>().Set(false);
    expectVolumes(0, 0.25f);
    EXPECT_FALSE(slider("Music").IsInteractable());

    Start();
    RunUntil([&] { return IsInCity(); });
    expectVolumes(0, 0.25f);
    part("Window/Content/Music/Switch").Need<Toggle>().Set(true);
    expectVolumes(0.5f, 0.25f);
}

TEST_F(HudTest, BadgesCountWhatWaits)
{
    // The wait is longer than the tenth of a second between two counts, so a fresh count is in
    // before the mark is read. A hidden mark reads as an empty string.
    auto badge = [&](const char* tab)
    {
        Run(0.15); // it counts ten times a second
        SceneObject& mark = Part(std::string("Navigation/") + tab + "/Badge/Mark");
        return mark.IsActive() ? mark.FindChild("Text")->Need<Label>().Text() : "";
    };
    Save().CityData.CityIndex = 1; // in the first one the cases would open by themselves
    Save().briefcases.assign(2, std::make_shared<BriefcaseData>());
    EXPECT_EQ(badge("Store"), ""); // nothing begs as long as the tabs are locked
    Unlock();
    EXPECT_EQ(badge("Store"), "3") << "the free case is due, too";
    Save().briefcases.clear();
    Save().timedAdProducts.front().time = std::numeric_limits<std::int64_t>::max();
    EXPECT_EQ(badge("Store"), "");
    // A waiting reward counts as one, whatever its amount.
    Save().Offerwall_Rewards_Queue = 50;
    EXPECT_EQ(badge("Store"), "1");
    Save().Offerwall_Rewards_Queue = 0;

    EXPECT_EQ(badge("Inventory"), "");
    auto& capos = Service::Get<CapoService>();
    Ref<SceneObject> hospital = &Part("Navigation/Hospital");
    auto capo = capos.MakeCapo(Rarity::Common);
    capos.HireCapo(capo);
    Save().characterShards[Rarity::Common] = 100000;
    Save().CapoCards[capo->characterDataId] = 100000;
    EXPECT_EQ(badge("Inventory"), "1");
    // Without cards the upgrade no longer counts, so the lines below show the effect of the jail
    // alone.
    Save().CapoCards.clear();
    capo->Job = Capo::JobType::Jail;
    // The end lies as far ahead as possible, so he is still held; the 0 below lies in the past, so
    // he can be picked up.
    capo->ArrestedEndTime = std::numeric_limits<std::int64_t>::max();
    EXPECT_EQ(badge("Inventory"), "");
    capo->ArrestedEndTime = 0;
    EXPECT_EQ(badge("Inventory"), "1") << "he waits to be picked up";
    capos.PickUp(capo);
    EXPECT_EQ(badge("Inventory"), "");
    EXPECT_FALSE(hospital->IsActive());
    capo->Job = Capo::JobType::Hospitalised;
    capo->HospitalisedEndTime = std::numeric_limits<std::int64_t>::max();
    Run(0.05);
    EXPECT_TRUE(hospital->IsActive());
}

TEST_F(HudTest, SomeOfWhatIsHeardCanBeFelt)
{
    // Writes all calls into one string, so their order is tested along with their number.
    struct : IVibration
    {
        void Play(HapticPreset preset) override { felt += ToText(preset) + " "; }
        void SetEnabled(bool on) override { felt += on ? "on " : "off "; }
        std::string felt;
    } device;
    IVibration::Active = &device;
    EventManager::Fire(Au_UpgradeCapo{}, &Hud());
    EventManager::Fire(Au_PerkActivation{}, &Hud());
    // This cue adds nothing to the expected string: it is heard but not felt.
    EventManager::Fire(Au_AddHardCurrency{}, &Hud());
    EXPECT_EQ(device.felt, "MediumImpact HeavyImpact ");

    device.felt.clear();
    auto& settings = Panels().GetPanel<PNL_Settings>(UIPanelIds::Account_Settings);
    settings.UI_ToggleHaptics(false);
    settings.UI_ToggleHaptics(true);
    EXPECT_EQ(device.felt, "off Success on ");
}

TEST_F(HudTest, WhatHeHasSetOutlivesAnyEndAndHoldsFromTheFirstSoundOn)
{
    // Reads the file anew at each call, so it shows what would survive if the game ended now, not
    // what is in memory.
    auto kept = [&](std::string_view key) { return Json::Parse(*Files::Read(folder + "/preferences.json"))[key]; };
    auto& settings = Panels().GetPanel<PNL_Settings>(UIPanelIds::Account_Settings);
    Panels().Show(UIPanelIds::Account_Settings);
    Run(0.5);
    const Label& amount = settings.GetObject().FindChild("Window/Content/Music/Volume/Amount")->Need<Label>();
    EXPECT_EQ(amount.Text(), "100");
    settings.UI_ToggleMusic(false);
    EXPECT_EQ(amount.Text(), "0");
    Panels().Hide(UIPanelIds::Account_Settings);
    EXPECT_EQ(kept("PlayerPrefKey_Sound").AsInt(), 1);

    auto& volume = *settings.GetObject().FindInChildren<Slider>();
    // SetSilently leaves out the callback, which is then called by hand. The panel is already
    // closed, so no closing can store the new value.
    volume.SetSilently(0.25f);
    volume.changed(volume.Value());
    // A phone may end a game in the background without notice, so the file has to be written as
    // soon as the focus is lost.
    AppFocus::Set(false);
    EXPECT_EQ(kept("Volume_Music").AsDouble(), 0.25);
    AppFocus::Set(true);
    settings.UI_ToggleMusic(true);
    EXPECT_EQ(amount.Text(), "25");
    Start();
    // Checked right after Start(), before the test runs a frame: the stored volume must already
    // hold.
    EXPECT_EQ(Sound::CategoryVolume("Music"), 0.25f);
}

// A Gold case for two answers, whatever he does with it.
TEST_F(HudTest, TheSurveyPaysOnceAndItsCaseOpensOnce)
{
    std::vector<std::string> opened;
    WebBrowser::SetOpener([&](const std::string& address) { opened.push_back(address); });
    Service::Get<CityOverviewService>().SetCity(1); // from here on cases wait until he opens them
    RunUntil([&] { return IsInCity(); });
    GoPastGreeting();
    Run(1);
    auto& survey = Panels().GetPanel<PNL_SurveyPopup>(UIPanelIds::Survey);
    survey.surveyUrl = "https://example.com/two-questions";
    // A case may wait in either of two places, so both are added up and moving from one to the
    // other changes nothing.
    auto countCases = []
    { return CaseReveal::Waiting(EBriefcaseType::Gold).size() + Save().pendingBriefcasesToOpen.size(); };
    const size_t before = countCases();
    // Two visits with two taps each make four taps, for which one case and one opened address are
    // expected.
    for (int visit = 0; visit < 2; ++visit)
    {
        Panels().Show(UIPanelIds::Survey);
        Run(0.5);
        for (int tap = 0; tap < 2; ++tap)
            survey.GetObject().FindChild("Window/Content/Open")->Need<Button>().Click();
        Run(0.5);
        EXPECT_EQ(countCases(), before + 1);
        Panels().GoBackFromAll();
        Run(0.5);
    }
    EXPECT_EQ(opened, std::vector<std::string>{survey.surveyUrl});
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_TRUE(Save().surveyDone_1_5_0);
    EXPECT_EQ(countCases(), before + 1);
}

TEST_F(HudTest, AReviewIsAskedForOnceEvenInVain)
{
    BackEnd::ForgetCalls();
    // A failed request must use up the one chance as well, otherwise the second fight would ask
    // again.
    BackEnd::Break("AskForReview", {.code = "ServiceUnavailable"});
    for (int fight = 0; fight < 2; ++fight)
    {
        AppReviewService::PromptAppReview();
        Run(0.5);
    }
    EXPECT_EQ(std::ranges::count(BackEnd::Calls(), "AskForReview"), 1);
    EXPECT_TRUE(AppReviewService::PromptReviewSeen());
    EXPECT_EQ(log.Count(Severity::Error), 1);
}
