/*
 * Works the developers' panel and checks what its rows do to the save, the city and the open
 * panels. A test opens a tab, presses a row by name and reads the result from the services. Where
 * the city changes, RunUntil() waits for the journey to end, because the press only sets it going.
 * Wrong input is tried as well: words, negative and huge numbers. The last test does without the
 * panel and shows that keys and touches change nothing until DeveloperTools exist.
 */
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/templates.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/start/tracking_consent.h"
#include "game/hud/pnl_hud.h"
#include "game/program/developer_tools.h"
#include "game/shootout/actors/health_bar.h"
#include "game/state/currency_service.h"
#include "game/tutorial/ftue_service.h"
#include "game/ui/screens/hidden_screen.h"
#include "tests/devtools/debug_panel.h"

TEST_F(DebugPanelTest, Money)
{
    OpenTab("Money");
    const double before = CurrencyService::GetCurrency(CurrencyTypes::Hard);
    Press("Give", {"Hard", "250"});
    EXPECT_EQ(CurrencyService::GetCurrency(CurrencyTypes::Hard), before + 250);
    // Neither words nor a negative sum may count, so both leave the purse as it is.
    Press("Give", {"Hard", "a lot"});
    Press("Give", {"Hard", "-5"});
    EXPECT_EQ(CurrencyService::GetCurrency(CurrencyTypes::Hard), before + 250);
    // This is more than he has: the purse stops at 0 and does not go below.
    Press("Take", {"Hard", "1e12"});
    EXPECT_EQ(CurrencyService::GetCurrency(CurrencyTypes::Hard), 0);
}

static UserCoreData& Save()
{
    return SaveGameService::SaveData();
}

// Levels are the nearest that exist, and whoever has gone works nowhere any more.
TEST_F(DebugPanelTest, PeopleAndThings)
{
    OpenTab("People");
    Press("Everything", {"3"});
    ASSERT_GT(Save().hiredCapos.size(), 20);
    EXPECT_TRUE(std::ranges::all_of(Save().hiredCapos, [](const auto& capo) { return capo->Level == 3; }));
    // Guns count their levels from 0 and capos from 1, so index 2 is level 3.
    EXPECT_TRUE(std::ranges::all_of(Save().weapons, [](const auto& gun) { return gun->levelIndex == 2; }));

    const std::shared_ptr<Capo> capo = Save().hiredCapos.front();
    const int highest = Service::Get<CapoService>().Settings().GetMaxLevel(capo->rankIndex);
    // The order matters: -1 gives the lowest level, the next two are cut to the highest, and words
    // change nothing, so the level stays where 1e300 left it. That number would not fit into an
    // int either.
    for (const auto& [typed, level] : {std::pair("-1", 1), {"500", highest}, {"1e300", highest}, {"words", highest}})
    {
        Press("Level", {ToText(*capo->InstanceGUID), typed});
        EXPECT_EQ(capo->Level, level) << typed;
    }

    // He gets work first, so that losing it can be seen. The pointer held here keeps him alive
    // after the save has dropped him.
    capo->AssignPatrolBuilding(1);
    Press("Nothing");
    EXPECT_TRUE(Save().hiredCapos.empty() && Save().weapons.empty() && Save().gear.empty());
    EXPECT_FALSE(capo->AssignedBuildingGUID);

    OpenTab("Things");
    // Level 5000 ends at the gun's highest, and the largest int in the last field still gives a
    // single gun.
    Press("Gun", {Row("Gun").Choices(0).front(), "5000", "2147483647"});
    ASSERT_EQ(Save().weapons.size(), 1);
    EXPECT_EQ(Save().weapons.front()->levelIndex + 1,
              WeaponService::TryGet(Save().weapons.front()->name)->GetMaxLevel());
}

TEST_F(DebugPanelTest, AnotherCityWithWhatTheOthersWouldHavePaid)
{
    auto& lessons = Service::Get<FTUEService>();
    lessons.SetLessons(FTUE_Data::ReadAll());
    OpenTab("City");
    Press("Jump", {"3"});
    RunUntil([this] { return IsInCity() && CityOverviewService::CityIndex() == 3; });
    EXPECT_GT(Save().hiredCapos.size(), 5);
    EXPECT_GT(CurrencyService::CapoCurrency(), 0);
    EXPECT_TRUE(lessons.HasCompletedFTUE("3_01_guns"));
    EXPECT_FALSE(lessons.HasCompletedFTUE("4_02_house"));
    EXPECT_EQ(log.Errors(), "");
}

// Whichever way he comes, four hours of income buy the first house there, and not the whole city.
TEST_F(DebugPanelTest, AnotherCityHasAnEconomyOfItsOwn)
{
    // Forwards, back and forwards again, so that an income left over from the city before would
    // show.
    for (const int city : {4, 1, 7})
    {
        OpenTab("City");
        Press("Jump", {ToText(city)});
        RunUntil([&] { return IsInCity() && CityOverviewService::CityIndex() == city; });
        double first = 0, all = 0;
        for (const BuildingMetadata& house : Service::Get<CityOverviewService>().CurrentCitySettings().Buildings)
        {
            // Keeps the first price that is not 0, so a house that costs nothing is passed over.
            first = first ? first : house.PurchaseCost;
            all += house.PurchaseCost;
        }
        // This is 240 minutes of income, which must buy the first house and yet stay under a
        // hundredth of all prices together.
        const double fourHours = 4 * 60 * CityIncome::CurrencyPerMinute_NonZero;
        EXPECT_GT(fourHours, first) << city;
        EXPECT_LT(fourHours, all / 100) << city;
    }
}

// One press is no reason to lose a game.
TEST_F(DebugPanelTest, ATabFollowsWhatThePlayerDoes)
{
    OpenTab("City");
    EXPECT_TRUE(Row("Level").Choices(0).empty());
    auto& cities = Service::Get<CityOverviewService>();
    cities.PurchaseBuilding(*CityOverviewService::CityScene()->PurchasableBuildings().front());
    Run(0.1);
    EXPECT_EQ(Row("Level").Choices(0).size(), 1u);
    cities.SetCity(1);
    RunUntil([this] { return IsInCity() && CityOverviewService::CityIndex() == 1; });
    EXPECT_TRUE(Row("Level").Choices(0).empty());
    // The list starts with the city after his own, which is 1 here, though the test above also
    // jumps back from 4 to 1.
    EXPECT_EQ(Row("Jump").Choices(0).front(), "2");
}

// It is no screen of the game. Only a fight that it starts closes it.
TEST_F(DebugPanelTest, ItStaysOpenWhereverTheTabsLead)
{
    const auto& panels = Service::Get<DunmarrowUIPanelService>();
    const auto& tabs = panels.GetPanel<PNL_HUD>().NavigationHud();
    auto press = [&](const char* tab)
    {
        TapControl(*tabs.GetObject().FindChild(tab));
        Run(0.5);
        // Asked half a second after the tap, when whatever the tab opens has had time to push this
        // panel away.
        return panels.PanelIsActive(UIPanelIds::CityOverview_DebugSettings);
    };
    Service::Get<CityOverviewService>().SetCity(4);
    RunUntil([this] { return IsInCity() && CityOverviewService::CityIndex() == 4; });
    OpenTab("Money");
    EXPECT_TRUE(press("Store"));
    EXPECT_TRUE(press("Inventory"));
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Inventory);
    EXPECT_TRUE(press("Mansion"));
    RunUntil([this] { return StatePath() == "Mansion.Mansion"; });
    EXPECT_TRUE(press("City"));
    RunUntil([this] { return IsInCity(); });
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::CityOverview_DebugSettings));
}

TEST_F(DebugPanelTest, WithoutLessonsTheTabsAreOpen)
{
    const auto& tabs = Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_HUD>().NavigationHud();
    auto locked = [&]
    {
        // A space follows each name, hence the one behind Mansion below.
        std::string names;
        for (const UI_NavButton* tab : tabs.GetObject().FindAll<UI_NavButton>())
            names += tab->IsLocked() ? tab->GetObject().name + " " : "";
        return names;
    };
    OpenTab("Missions");
    Press("NoLessons", {"0"});
    const std::string all = locked();
    EXPECT_NE(all.find("Store"), all.npos);
    Press("NoLessons", {"1"});
    EXPECT_EQ(locked(), "Mansion ") << "it has a city of its own";
}

TEST_F(DebugPanelTest, TheWipeAsksFirst)
{
    OpenTab("Switches");
    Press("Wipe");
    EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::YesNo));
    // The press brings up the question, but the wiping itself must not have begun.
    EXPECT_FALSE(SaveGameService::wipingData);
}

TEST_F(DebugPanelTest, ALostLineLeadsBackToTheLogin)
{
    OpenTab("Switches");
    Press("Line");
    EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Account_Disconnect));
}

// Each of the other screens for developers is there, and none lies below the panel that led to it.
TEST_F(DebugPanelTest, OtherScreens)
{
    const auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto screens = []
    {
        // The names run together without a space, so the long text expected below means two
        // screens open at once.
        std::string open;
        for (HiddenScreen* screen : World::Current().FindAll<HiddenScreen>())
            open += screen->IsOpen() ? screen->GetObject().name : "";
        return open;
    };
    OpenTab("Time");
    Press("Calendar");
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::LoginRewards));
    EXPECT_FALSE(panels.PanelIsActive(UIPanelIds::CityOverview_DebugSettings));
    OpenTab("Switches");
    Press("Menu");
    EXPECT_FALSE(panels.PanelIsActive(UIPanelIds::CityOverview_DebugSettings));
    auto button = [&](const char* name) -> Button&
    {
        return panels.GetPanel(UIPanelIds::DebugMenu)
            .GetObject()
            .FindChild("Window/Content")
            ->FindChild(name)
            ->Need<Button>();
    };
    button("Reports").Click();
    EXPECT_EQ(screens(), "AnalyticsDebugMenu");
    button("Values").Click();
    EXPECT_EQ(screens(), "AnalyticsDebugMenuRemoteConfigDebugMenu");
    button("Settings").Click();
    Run(0.1);
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::DebugSettings));
}

TEST_F(DebugPanelTest, TheSameCityFromItsBeginning)
{
    OpenTab("City");
    Press("BuyAll");
    ASSERT_GT(CityOverviewService::cityData().PurchasedBuildingsCount(), 3);
    Press("Again");
    // The city's index stays the same here, so it can't tell when he has arrived. The end of the
    // journey has to be asked for instead.
    RunUntil([this] { return IsInCity() && !Service::Get<CityOverviewService>().IsTravelling(); });
    EXPECT_EQ(CityOverviewService::cityData().PurchasedBuildingsCount(), 0);
    EXPECT_EQ(log.Errors(), "");
}

// The tools are for developers: whatever a player presses, he never meets them.
TEST_F(GameTest, APlayerFindsNoTools)
{
    RunUntil([this] { return IsInCity(); });
    Run(2);
    const auto& panels = Service::Get<DunmarrowUIPanelService>();
    SceneObject& health = Instantiate("fight/health_bar"); // as in a fight
    health.Need<HealthBar>().SetMaxHealth(100);
    health.Need<HealthBar>().SetHealth(100);
    // Puts what a tool could change into one text: open panels, money, the number of capos, the
    // speed of time and the health bar. The bar was put up above so that a key that hurts or heals
    // would show.
    auto state = [&]
    {
        const UserCoreData& save = SaveGameService::SaveData();
        return Format("{0} {1} {2} {3} {4}",
                      Join(panels.OpenPanels(), ",", [](UIPanel* panel) { return ToText(panel->PanelId()); }),
                      ToJson(save.Currency).Dump(), save.hiredCapos.size(), Time::Scale(),
                      health.FindChild("Health")->Need<Image>().Fill());
    };
    const std::string before = state();
    // '@' stands just before 'A' in ASCII and plays the space bar, which makes 27 keys, tried
    // without a shift and with either one. For the empty text *shift is 0, so no shift goes down.
    for (const char* shift : {"", "Left Shift", "Right Shift"})
        for (char letter = '@'; letter <= 'Z'; ++letter)
        {
            if (*shift)
                Input::KeyDown(shift);
            Input::KeyDown(letter == '@' ? "Space" : std::string(1, letter));
            Run(0.05);
            Input::ReleaseAll();
            Run(0.05);
            EXPECT_EQ(state(), before) << shift << letter;
        }
    for (int fingers : {4, 5})
    {
        for (int finger = 1; finger <= fingers; ++finger)
            Input::TouchDown(finger, {600 + 30 * finger, 30}); // where the city has nothing to tap
        Run(0.5);
        Input::ReleaseAll();
        Run(1);
        EXPECT_EQ(state(), before) << fingers;
    }

    // With the tools the same keys do something.
    auto lookUp = [&]
    {
        DebugAdID::SearchDebugUser().Forget();
        Run(0.1);
    };
    {
        // The tools last as long as this block and are gone at its closing bracket.
        const DeveloperTools tools(folder);
        lookUp();
        for (const char* key : {"Space", "D"})
        {
            // Taken anew for each key, since the one before has already changed something.
            const std::string last = state();
            Input::KeyDown(key);
            Run(0.5);
            Input::ReleaseAll();
            EXPECT_NE(state(), last) << key;
        }
    }
    // Once more after the tools are gone. Nothing is compared: the look-up only has to get by
    // without them.
    lookUp();
}
