/*
 * Plays the city through the running game: each test starts once the city is reached, acts on the
 * scene, the panels or the services, lets some time run and then looks at what the player would
 * see, hear or own. The fixture's helpers fetch the scene, its buildings and the cash afresh with
 * each call, because changing or leaving the city replaces the scene. Tests that need another
 * weather hand in a changed city table, start the game again and drop the table once the city
 * stands. Where a check follows an action without running time in between, the effect has to be
 * immediate.
 */
#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/draw/lights.h"
#include "engine/draw/model.h"
#include "engine/draw/particle_effect.h"
#include "engine/scene/animator.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/city/building_effects.h"
#include "game/city/city_building.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/fsm_city_overview.h"
#include "game/city/garage_service.h"
#include "game/city/panels/pnl_building_select.h"
#include "game/city/panels/pnl_gunsmith.h"
#include "game/city/panels/pnl_politician.h"
#include "game/city/panels/pnl_vehicle_select.h"
#include "game/city/roads/city_car.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/city/crew.h"
#include "tests/program/game_test.h"

// What happens in the city besides buying and upgrading.
class CityLifeTest : public GameTest
{
protected:
    CityLifeTest()
    {
        // Here rather than in the tests, so that each of them finds a scene and its buildings from
        // its first line on.
        RunUntil([&] { return IsInCity(); });
    }

    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    // There is no scene after Leave(), so this can't be called again until a city has been loaded.
    static const auto& Buildings() { return CityOverviewService::CityScene()->PurchasableBuildings(); }
    static double Cash() { return CurrencyService::SoftCurrency(); }
    static bool IsOpen(PanelID panel) { return Service::Get<DunmarrowUIPanelService>().PanelIsActive(panel); }

    void GoToCity(int index)
    {
        // Being in the city isn't enough: the transition has its own flag, and both waits must be
        // over before a test touches the new scene.
        City().SetCity(index);
        RunUntil([&] { return IsInCity(); });
        RunUntil([&] { return !CitySceneState::IsCityTransitionInProgress; });
    }
    static void Own(size_t count)
    {
        // Buys from the front of the list and skips what is owned, so it can be called again with
        // a larger count. The count must not exceed the number of buildings, as the index isn't
        // checked.
        for (size_t i = 0; i < count; ++i)
            if (!Buildings()[i]->IsOwned())
                City().PurchaseBuilding(*Buildings()[i]);
    }
    static Animator* FindMoving(const SceneObject& place, const char* animation)
    {
        // An animator may have no controller, so that is asked before its name. The first match
        // wins; null means there is none, and callers assert on it.
        for (Animator* animator : place.FindAll<Animator>(false))
            if (animator->Controller() && animator->Controller()->name == animation)
                return animator;
        return nullptr;
    }
    static bool IsAnyCarNear(const SceneObject& place, float distance)
    {
        // Cars that aren't on the road don't count, however close they are. The distance is
        // measured between the two origins, in a straight line and not along the street.
        return std::ranges::any_of(
            CityCar::All(), [&](const CityCar* car)
            { return car->IsOnTheRoad() && glm::distance(car->GetObject().Position(), place.Position()) < distance; });
    }

    // As the fight, the mansion or a lost connection would end the city.
    void Leave()
    {
        // The short run lets the change of state take effect; after it the city's scene is gone,
        // and references into it must not be used.
        GameFSM::FSM().ChangeState("Mansion");
        Run(0.1);
    }
};

TEST_F(CityLifeTest, AllTillsAreEmptiedAndPaidInOneStep)
{
    Own(3);
    // Read after the buying, so that whatever the houses cost is already off.
    double expected = Cash();
    // The assignment yields the stored value, so one line fills the till and adds it up: 100 + 200
    // + 300 = 600 more than before.
    for (size_t i = 0; i < 3; ++i)
        expected += Buildings()[i]->Record()->StoredPayout = 100 * double(i + 1);
    // No time runs between this call and the check of the cash, so the money can't arrive with a
    // later frame or at the end of an animation.
    CityOverviewService::CityScene()->CollectBuildingIncome_All();
    EXPECT_EQ(Cash(), expected) << "whoever leaves now has his money";
    for (size_t i = 0; i < 3; ++i)
        EXPECT_EQ(Buildings()[i]->Payout(), 0);
    // Leaving must not pay the same tills a second time.
    Leave();
    EXPECT_EQ(Cash(), expected);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(CityLifeTest, ASkyThatIsMissingTakesNothingElseAway)
{
    std::string cities = *Content::ReadText("tables/City_List.csv");
    // Changes the first row that has this pair: the weather becomes rain, and the time of day one
    // that has no sky. The eight characters are exactly "N/A,Dusk".
    cities.replace(cities.find("N/A,Dusk"), 8, "effects/rain,None");
    CSVLoader::AssignRemoteCSVs("City_List", cities);
    // The table has to be in place before the game starts again, since the fixture has already
    // built a city from the shipped one.
    Start();
    RunUntil([&] { return IsInCity(); });
    // Dropped as soon as the city stands, so that the changed row doesn't reach whatever reads the
    // table next.
    CSVLoader::DropRemoteCSV("City_List");
    EXPECT_TRUE(log.Has(Severity::Warning, "goes without city/City_None_World"));
    EXPECT_TRUE(Sound::IsPlaying("AMB_City_Rain")) << "it rains all the same";
    EXPECT_TRUE(Sound::IsPlaying("AMB_City_Harbour"));
    // The sounds of the first city must end with it, the rain as well as the harbour.
    GoToCity(1);
    EXPECT_FALSE(Sound::IsPlaying("AMB_City_Rain"));
    EXPECT_FALSE(Sound::IsPlaying("AMB_City_Harbour"));
    EXPECT_TRUE(Sound::IsPlaying("AMB_City_Square")) << "each city has its own";
}

// Snow and sparks fall as well, but only rain sounds like rain, and lays the litter in the streets.
TEST_F(CityLifeTest, OnlyRainIsWet)
{
    const std::string cities = *Content::ReadText("tables/City_List.csv");
    for (const char* weather : {"effects/snow", "effects/sparks", "effects/rain"})
    {
        std::string changed = cities;
        // Only the three characters of "N/A" go; the dusk stays, so the weather is all that
        // differs between the rounds.
        changed.replace(changed.find("N/A,Dusk"), 3, weather);
        CSVLoader::AssignRemoteCSVs("City_List", changed);
        Start();
        RunUntil([&] { return IsInCity(); });
        CSVLoader::DropRemoteCSV("City_List");
        const bool isRain = std::string_view(weather) == "effects/rain";
        EXPECT_EQ(Sound::IsPlaying("AMB_City_Rain"), isRain) << weather;
        const SceneObject& roads = *CityOverviewService::CityScene()->GetObject().FindChild("Roads");
        // Empty means that no litter is blown about: the roads keep their particle effects in snow
        // and sparks, and lose them in rain.
        EXPECT_EQ(roads.FindAll<ParticleEffect>(false).empty(), isRain) << weather;
    }
}

TEST_F(CityLifeTest, TheLightKnowsHowLargeACityIsAndWhetherItSleeps)
{
    // Both lambdas ask for the scene when they are called, so the same ones serve for the first
    // city and for the one that replaces it.
    auto sight = [] { return CityOverviewService::CityScene()->GetObject().FindInChildren<Atmosphere>()->fogEnd; };
    auto townGlow = []
    { return CityOverviewService::CityScene()->GetObject().FindChild("Town")->FindInChildren<Model>()->glow; };
    const float sightInSmallCity = sight();
    EXPECT_EQ(townGlow(), 0);
    // This is the city whose table row names the night, hence the glow of 1 where the first has 0.
    GoToCity(2);
    EXPECT_GT(sight(), sightInSmallCity);
    EXPECT_EQ(townGlow(), 1);
}

TEST_F(CityLifeTest, ScreensFollowOneAnotherAndGoWithTheCity)
{
    using namespace UIPanelIds;
    Own(2);
    CityOverviewScene& scene = *CityOverviewService::CityScene();
    StateMachine& city = FSM_CityOverview::FSM();
    scene.SelectBuilding(*Buildings()[0]);
    scene.SelectBuilding(*Buildings()[1]);
    EXPECT_TRUE(IsOpen(CityOverview_BuildingSelect));
    EXPECT_EQ(scene.SelectedBuilding(), Buildings()[1].Get()) << "from one to the next, the panel stays";
    // The machine refuses a state that can't follow this one by throwing, and the next change
    // shows that it still works afterwards.
    EXPECT_THROW(city.ChangeState("Settings"), InvalidOperationError);

    city.ChangeState("PreShootout");
    EXPECT_FALSE(IsOpen(CityOverview_BuildingSelect));
    EXPECT_TRUE(scene.SelectedBuilding()) << "it is what is fought for";
    city.ChangeState("SelectBuilding");
    // The state is entered, but without a politician its panel stays shut, and the building chosen
    // before is let go.
    city.ChangeState("SelectPolitician"); // but nobody was named
    EXPECT_FALSE(scene.SelectedBuilding());
    EXPECT_FALSE(IsOpen(CityOverview_Politician));
    EXPECT_EQ(StatePath(), "CityOverview.SelectPolitician");

    city.ChangeState("Overview");
    scene.SelectBuilding(*World::Current().Find<CityBuilding_GunSmith>());
    EXPECT_TRUE(IsOpen(CityOverview_Gunsmith));
    scene.SelectBuilding(*Buildings()[0]);
    EXPECT_FALSE(IsOpen(CityOverview_Gunsmith));
    EXPECT_EQ(scene.SelectedBuilding(), Buildings()[0].Get());
    // From here on the scene and its state are gone, so the lines below use Buildings() and no
    // longer the reference taken above.
    Leave();
    EXPECT_FALSE(IsOpen(CityOverview_BuildingSelect));
    EXPECT_FALSE(CityOverviewService::CityScene());
    EventManager::Fire(LoadCityEvent{}, std::string("the mansion's door"));
    RunUntil([&] { return IsInCity(); });
    // The buildings are new objects after the return; what was bought must have come back from the
    // saved game.
    EXPECT_TRUE(Buildings()[1]->IsOwned());
}

TEST_F(CityLifeTest, TheGunsmithHasASignThatTellsWhenHeCanHelp)
{
    Own(1);
    ClaimCases();
    // The sign needs both a card to upgrade with and the cash for it. The card is given once, so
    // the loop below varies the cash alone.
    Service::Get<InventoryService>().AddCards<WeaponData>("Long-Distance Call", 1);
    SceneObject& sign = World::Current().Find<UI_GunSmithSign>()->GetObject();
    const SceneObject& arrow = *sign.FindChild("Disc/Upgrade");
    for (const double cash : {0.0, 1e6})
    {
        Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, cash);
        // The sign needs some time to notice the new cash; a check right after setting it would
        // see the old arrow.
        Run(0.5);
        EXPECT_EQ(arrow.IsActive(), cash > 0);
    }
    Pointer::Tap(sign);
    Run(1);
    EXPECT_TRUE(IsOpen(UIPanelIds::CityOverview_Gunsmith));
    const SceneObject& window =
        Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::CityOverview_Gunsmith).GetObject();
    SceneObject& upgrade = *window.FindChild("Window/Content/Guns/LongDistanceCall/Upgrade");
    // Presses until the button goes away, eight times at most, so a button that never vanishes
    // can't hold the test forever. The run after each press lets the panel catch up before the
    // button is looked at again.
    for (int level = 1; level < 9 && upgrade.IsActive(); ++level, Run(0.1))
        upgrade.Need<Button>().Click();
    EXPECT_FALSE(arrow.IsActive()) << "it is at its best here";

    CityOverviewScene& scene = *CityOverviewService::CityScene();
    // Now the sign is pressed while another house is selected: its panel has to give way, and the
    // gunsmith becomes the selected building.
    scene.SelectBuilding(*Buildings()[0]);
    Run(0.5);
    sign.Need<Button>().Click();
    Run(1);
    EXPECT_TRUE(IsOpen(UIPanelIds::CityOverview_Gunsmith));
    EXPECT_FALSE(IsOpen(UIPanelIds::CityOverview_BuildingSelect));
    EXPECT_EQ(scene.SelectedBuilding(), World::Current().Find<CityBuilding_GunSmith>());
    scene.ClearSelection();
    EXPECT_EQ(StatePath(), "CityOverview.Overview");
}

TEST_F(CityLifeTest, CarsAreNoticed)
{
    // The garage opens for who fetches its takings, and closes behind him.
    Own(4);
    CityBuilding_Block& garage = *Buildings()[3];
    // Sends whoever is there first, and only if that isn't enough hires one more and sends again.
    // It ends when the garage's requirement is met, however many that takes.
    for (SendCapos(garage); !garage.IsCapoLevelRequirementMet(); SendCapos(garage)) // chance decides who comes
        Service::Get<CapoService>().HireCapo(Service::Get<CapoService>().MakeCapo(Rarity::Common, 20));
    Run(1); // the house has risen
    Animator* shutter = FindMoving(garage.GetObject(), "shutter");
    ASSERT_TRUE(shutter);
    EXPECT_TRUE(shutter->CurrentState().Is("Closed"));
    RunUntil([&] { return shutter->CurrentState().Is("Open"); });
    Run(2); // it stops
    // The car must still be near while the shutter is open; otherwise the door would have opened
    // for nobody.
    EXPECT_TRUE(IsAnyCarNear(garage.GetObject(), 40));
    RunUntil([&] { return shutter->CurrentState().Is("Closed"); });

    // Pigeons don't wait for the next city's.
    GoToCity(1);
    Animator* pigeon = nullptr;
    RunUntil(
        [&]
        {
            // The search doesn't stop at the first hit: with several startled pigeons the last one
            // is kept. The pointer stays null while no car is within 22 of one.
            for (Animator* animator : CityOverviewService::CityScene()->GetObject().FindAll<Animator>(false))
                if (animator->Controller() && animator->Controller()->name == "pigeon" &&
                    IsAnyCarNear(animator->GetObject(), 22))
                    pigeon = animator;
            return !!pigeon;
        });
    ASSERT_TRUE(pigeon);
    // The pigeon gets a moment to react. Later the reverse is checked: when it pecks again, no car
    // may be within the same distance.
    Run(0.1);
    EXPECT_FALSE(pigeon->CurrentState().Is("Peck"));
    RunUntil([&] { return pigeon->CurrentState().Is("Peck"); });
    EXPECT_FALSE(IsAnyCarNear(pigeon->GetObject(), 22));
    EXPECT_EQ(log.Text(Severity::Warning), "") << "nothing that moves is missing";
}

TEST_F(CityLifeTest, TheJudgeHelpsWhoeverPays)
{
    GoToCity(1);
    auto* marker = World::Current().Find<UI_Politician>();
    auto* judge = World::Current().Find<CorruptPolitician>();
    ASSERT_TRUE(marker && judge);
    auto markerIsSeen = [&] { return marker->GetObject().FindChild("Content")->IsActive(); };
    Run(0.1);
    EXPECT_FALSE(markerIsSeen()) << "the courthouse isn't the player's";
    // All but the last: that is enough for the judge to show himself, and leaves one house that
    // can still be fought for.
    Own(Buildings().size() - 1);
    Run(0.1);
    EXPECT_TRUE(markerIsSeen());
    // Twice on purpose: the second click must leave the panel open.
    marker->UI_PoliticianClicked();
    marker->UI_PoliticianClicked();
    EXPECT_TRUE(IsOpen(UIPanelIds::CityOverview_Politician));
    CityOverviewService::CityScene()->SelectBuilding(*Buildings().back());
    EXPECT_EQ(StatePath(), "CityOverview.PreShootout") << "while he speaks, the player picks a fight";
    CityOverviewService::CityScene()->ClearSelection();

    // An enforcer earns half as much again, nobody else does.
    std::shared_ptr<Capo> enforcer = SaveGameService::SaveData().hiredCapos.front();
    ASSERT_EQ(enforcer->UnitClass(), Capo::Stats::Enforcer);
    enforcer->AssignPatrolBuilding(Buildings()[0]->InstanceGUID());
    // The part above 1, because the bribe raises the bonus and not the whole income: a multiplier
    // of 1.2 would become 1.3, not 1.8.
    auto share = [&] { return CityOverviewService::GetCapoStatMultiplier(Buildings()[0]->Metadata()) - 1; };
    const double before = share();
    // With no bonus to begin with, half as much again would still be nothing, and the later checks
    // would prove nothing.
    ASSERT_GT(before, 0);

    // Ten minutes of income, taken once so that the amounts below are all multiples of the same
    // price.
    const double price = 10 * CityIncome::CurrencyPerMinute_NonZero;
    // The whole way of a bribe: open the panel from the marker, let it appear, press the button,
    // let the outcome settle. The panel is fetched inside, after it has been opened.
    auto press = [&]
    {
        marker->UI_PoliticianClicked();
        Run(0.1);
        auto& panel = Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Politician>();
        panel.UI_PurchaseSoftCurrencyClicked();
        Run(0.1);
    };
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, price / 2);
    press();
    EXPECT_TRUE(IsOpen(UIPanelIds::CityOverview_Politician)) << "too little";
    EXPECT_DOUBLE_EQ(share(), before);

    // The failed attempt left the panel open, so it is closed first and the next attempt starts
    // from the overview.
    FSM_CityOverview::FSM().ChangeState("Overview");
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, price * 3);
    press();
    EXPECT_DOUBLE_EQ(Cash(), price * 2);
    EXPECT_EQ(StatePath(), "CityOverview.Overview");
    EXPECT_NEAR(share(), before * 1.5, 1e-9);
    // The cash stays at two prices, so the press neither extended the bribe nor paid for it again.
    press(); // one bribe at a time
    EXPECT_DOUBLE_EQ(Cash(), price * 2);
    const SceneObject& content =
        *Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Politician>().GetObject().FindChild("Window/Content");
    EXPECT_FALSE(content.FindChild("Bribe")->IsActive());
    EXPECT_TRUE(content.FindChild("Bribed")->IsActive());
    EXPECT_EQ(content.FindChild("Bribed/Left/Time")->Need<Label>().Text(), "4 h");

    // Only the device's clock jumps. The game takes the time over while it runs, so the bonus
    // holds until the next run and is gone after it.
    Time::SetDeviceUtc(Time::DeviceUtc() + 4 * TimeSpan::ticksPerHour);
    EXPECT_NEAR(share(), before * 1.5, 1e-9) << "the game's clock hasn't followed yet";
    Run(0.5);
    EXPECT_DOUBLE_EQ(share(), before) << "the four hours are over";
}

TEST_F(CityLifeTest, ACarRaisesWhatItsBusinessBringsIn)
{
    Own(2);
    UserCoreData& save = SaveGameService::SaveData();
    // Replaces whatever cars there were: with a single one, the first item in the vehicle panel is
    // sure to be this car.
    save.collectedCars = {std::make_shared<CarData>()};
    CarData& car = *save.collectedCars.front();
    CityBuilding_Block& cafe = *Buildings()[0];
    CityBuilding_Block& pasta = *Buildings()[1];
    const double alone = cafe.PayoutPerInterval();
    City().AssignVehicle(cafe, save.collectedCars.front());
    EXPECT_DOUBLE_EQ(cafe.PayoutPerInterval(), alone) << "nobody hands it the takings";
    SendCapos(cafe);
    ASSERT_TRUE(cafe.IsCapoLevelRequirementMet());
    // Holds the capos' share as well as the car's 5% at level 1, which is why the later check
    // divides by 1.05 before it multiplies by 1.2.
    const double withCar = cafe.PayoutPerInterval();

    // 5% for each level, for as many minutes of income as the car has levels.
    auto& garage = Service::Get<GarageService>();
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 200 + 200 + 300);
    // Set by hand so that the prices come out round. At levels 1, 2 and 3 they are 2, 2 and 3
    // minutes of income, so the first upgrade costs no less than the second; together they use up
    // the 700.
    CityIncome::CurrencyPerMinute_NonZero = 100;
    for (double price : {200, 200, 300})
    {
        EXPECT_DOUBLE_EQ(garage.GetCarUpgradeCost(car), price);
        EXPECT_TRUE(garage.Upgrade(car));
    }
    EXPECT_FALSE(garage.Upgrade(car)) << "he is broke";
    EXPECT_EQ(car.Level, 4);
    EXPECT_NEAR(cafe.PayoutPerInterval(), withCar / 1.05 * 1.2, 1e-4);
    // Compares addresses, so it asks whether the same model is meant: levels 1 and 9 share one,
    // level 10 has another, and beyond 50 nothing new comes.
    EXPECT_EQ(&garage.FindModel(9), &garage.FindModel(1));
    EXPECT_NE(&garage.FindModel(10), &garage.FindModel(9));
    EXPECT_EQ(&garage.FindModel(95), &garage.FindModel(50));

    // The player sends it to another business, and takes it away there.
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // Goes through the panels as a player would, with time for each to open. The hint that the car
    // helps later must show exactly when the building lacks its capos, hence the unequal pair.
    auto tapCar = [&](CityBuilding_Block& building)
    {
        CityOverviewService::CityScene()->SelectBuilding(building);
        Run(0.1);
        panels.GetPanel<PNL_BuildingSelect>().UI_ShowVehicle();
        Run(0.1);
        const SceneObject& panel = panels.GetPanel<PNL_VehicleSelect>().GetObject();
        EXPECT_NE(panel.FindChild("Window/Content/HelpsLater")->IsActive(), building.IsCapoLevelRequirementMet());
        panels.GetPanel<PNL_VehicleSelect>().GetObject().FindInChildren<UI_CarItem>()->UI_VehicleOnClicked();
        Run(0.5);
    };
    tapCar(pasta);
    EXPECT_EQ(car.AssignedBuildingGUID, cafe.InstanceGUID()) << "it is asked whether he means it";
    panels.GetPanel(UIPanelIds::YesNo).GetObject().FindChild("Window/Content/Buttons/Yes")->Need<Button>().Click();
    Run(0.5);
    EXPECT_EQ(car.AssignedBuildingGUID, pasta.InstanceGUID());
    EXPECT_FALSE(IsOpen(UIPanelIds::VehicleSelect));
    // The same tap where the car already stands takes it away, and this time without a question.
    tapCar(pasta);
    EXPECT_FALSE(car.AssignedBuildingGUID);

    // The pasta house is still selected from the last tap, so the panel offers the free car to it.
    panels.GetPanel<PNL_BuildingSelect>().UI_ShowVehicle();
    Run(0.5);
    const SceneObject& card =
        panels.GetPanel<PNL_VehicleSelect>().GetObject().FindInChildren<UI_CarItem>()->GetObject();
    auto text = [&](const char* path)
    {
        const SceneObject& part = *card.FindChild(path);
        // A hidden label may keep its old words, so one that isn't active anywhere up its tree
        // counts as empty.
        return part.IsActiveInTree() ? part.Need<Label>().Text() : "";
    };
    EXPECT_EQ(text("Place"), "Send it here?");
    // Level 4 gives 4 × 5% = 20%, the next level 25%. At the last level 250% means 50 levels, and
    // the next amount is hidden.
    EXPECT_EQ(text("Boost/Amount") + text("Boost/Next/Amount"), "+20%+25%");
    car.Level = garage.MaxCarLevel() - 1;
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 1e9);
    Run(0.1);
    TapControl(*card.FindChild("Upgrade"));
    EXPECT_EQ(text("Boost/Amount") + text("Boost/Next/Amount"), "+250%") << "it won't get better";
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(CityLifeTest, ABonusStandsOnlyBesideTheHouseThatHasIt)
{
    Own(1);
    const auto& people = Service::Get<CharacterDataService>().GetAllCharacters();
    const auto barista =
        std::ranges::find_if(people, [](const CharacterRef& person)
                             { return UvUtils::Contains(person->idleCitySkillIds, "IdleSkill_Cafe"); });
    ASSERT_NE(barista, people.end());
    auto capo = std::make_shared<Capo>();
    capo->characterDataId = (*barista)->id;
    // The bonus depends on where the capo patrols, so he is tied to the first house and then added
    // to the saved crew.
    capo->AssignPatrolBuilding(Buildings()[0]->InstanceGUID());
    SaveGameService::SaveData().hiredCapos.push_back(capo);

    const SceneObject& panel =
        Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::CityOverview_BuildingSelect).GetObject();
    // The house with the bonus comes first, so that the second round also proves the label is
    // emptied when the selection moves on.
    for (const auto& [house, bonus] : {std::pair(0, "×1.1"), {1, ""}})
    {
        CityOverviewService::CityScene()->SelectBuilding(*Buildings()[size_t(house)]);
        Run(0.5);
        EXPECT_EQ(panel.FindChild("Window/Content/Income/IncomeSkills")->Need<Label>().Text(), bonus);
    }
}

TEST_F(CityLifeTest, ABusinessIsHeardWhileThePlayerLooksAtIt)
{
    // Each has its two sounds; the log would name a missing one.
    for (const CitySettings& city : City().AllCitySettings())
        for (const BuildingMetadata& row : city.Buildings)
            if (row.PayoutInterval > 0)
            {
                // English whatever the player's language, because the sounds are named after the
                // English name without its spaces and apostrophes.
                const std::string name = LocManager::GetTextViaLocHashID(row.NameLocId, LocLanguages::English);
                EXPECT_TRUE(Sound::Find("SEL_" + BuildingEffects::CleanUpAmbienceName(name))) << name;
                EXPECT_TRUE(Sound::Find("AMB_" + BuildingEffects::CleanUpAmbienceName(name))) << name;
            }
    EXPECT_EQ(BuildingEffects::CleanUpAmbienceName("Red Rock's Bar"), "RedRocksBar");

    CityOverviewService::CityScene()->SelectBuilding(*Buildings()[0]);
    EXPECT_TRUE(Sound::IsPlaying("AMB_DocksideCafe"));
    // The sound must end with the selection itself, as no time runs before the check.
    CityOverviewService::CityScene()->ClearSelection();
    EXPECT_FALSE(Sound::IsPlaying("AMB_DocksideCafe"));
}
