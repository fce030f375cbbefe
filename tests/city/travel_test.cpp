/*
 * Follows the journey between cities through panels, sound, save and restarts. PurchaseNextCity
 * sets out over the map, while SetCity moves him without that purchase. The city index changes
 * before the new city is ready for play, so tests wait for the index first and for IsInCity after
 * it. Several tests break the journey off or make its listeners fail, then check that he is wholly
 * in one city and gets its reward once. Hooks and tables that a test replaces have to be put back
 * before the next one.
 */
#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/scene/animator.h"
#include "engine/sound/sound_player.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/city/city_events.h"
#include "game/city/city_missions.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/city_stories.h"
#include "game/city/travel/pnl_city_saga_map.h"
#include "game/city/travel/pnl_city_select.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/interstitials.h"
#include "tests/city/crew.h"
#include "tests/program/game_test.h"

using namespace UIPanelIds;

// On the way from one city to the next.
class TravelTest : public GameTest
{
protected:
    TravelTest()
    {
        RunUntil([&] { return IsInCity(); });
    }
    // Replaced tables belong to CSVLoader and not to the fixture, so without this a test that cuts
    // a row would leave it missing for those after it.
    ~TravelTest() override { CSVLoader::ResetLoadedCSVs(); }

    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    static int Index() { return CityOverviewService::CityIndex(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    // The panel has to have a child at this path, since the result is dereferenced at once.
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }
    // Takes 1.1 seconds of game time in all, which counts wherever a test measures how long
    // something lasts. The short run afterwards lets the tap take effect but doesn't wait for
    // slides to end.
    void Tap(PanelID panel, std::string_view path)
    {
        Run(1); // whatever moves has arrived
        Pointer::Tap(Part(panel, path));
        Run(0.1);
    }
    // Empty when the count is hidden, itself or through a parent, so an empty text means that no
    // count is seen.
    static std::string WayIn(const UI_CitySelectElement& card) // beside its padlock
    {
        const SceneObject& count = *card.GetObject().FindChild("Unavailable/Way/Missions");
        return count.IsActiveInTree() ? count.Need<Label>().Text() : "";
    }
    static std::string Text(PanelID panel, std::string_view path) { return Part(panel, path).Need<Label>().Text(); }

    // Both conditions are needed: just after SetCity he may still count as being in the old city.
    void GoTo(int index)
    {
        City().SetCity(index);
        RunUntil([&] { return IsInCity() && Index() == index; });
    }
    // Call it right after setting out, while the index is still the old one. Called later, it
    // would wait for yet another journey.
    void Arrive()
    {
        const int left = Index();
        RunUntil([&] { return Index() != left; });
        RunUntil([&] { return IsInCity(); });
    }
    // Somebody and a car at work in the first business
    void PutToWork()
    {
        CityBuilding_Block& block = *CityOverviewService::CityScene()->PurchasableBuildings().front();
        City().PurchaseBuilding(block);
        SendCapos(block);
        // The car has to be in the save, because IsAnybodyAtWork looks for it there.
        Save().collectedCars.push_back(std::make_shared<CarData>());
        City().AssignVehicle(block, Save().collectedCars.back());
    }
    // Asks just whether a building is noted down, not whether that building exists. The test with
    // the torn-down house relies on this.
    static bool IsAnybodyAtWork()
    {
        auto works = [](const auto& each) { return each->AssignedBuildingGUID.has_value(); };
        return std::ranges::any_of(CapoService::HiredCapos(), works) ||
               std::ranges::any_of(Save().collectedCars, works);
    }
    // Also checks at each call that ambience and cars are hushed by the same askers, so one can't
    // come back without the other.
    static bool HearsTheCity() // its rain and its cars, too
    {
        auto& hushed = SoundPlayer::Current().hushed;
        EXPECT_EQ(hushed["Ambiences"].wantedBy, hushed["Cars"].wantedBy);
        return Sound::IsPlaying("AMB_City") && hushed["Ambiences"].wantedBy.empty();
    }
    // Looks through all animators for one that hangs directly under an object named Car and has
    // some speed. An animator without a parent is passed over.
    static bool HisWheelsTurn() // on the map
    {
        return std::ranges::any_of(Animator::All(),
                                   [](Animator* car)
                                   {
                                       const SceneObject* holder = car->GetObject().Parent();
                                       return holder && holder->name == "Car" && car->Get("Speed") > 0;
                                   });
    }
    // The signs come in the order in which they are found, and callers take the position for the
    // city's index.
    static std::vector<NodeStatuses> OnTheMap()
    {
        std::vector<NodeStatuses> shown;
        for (const UI_CitySagaMapNode* node : Part(CityOverview_SagaMap, "Signs").FindAll<UI_CitySagaMapNode>())
            shown.push_back(node->VisibleNodeStatus());
        return shown;
    }
};

TEST_F(TravelTest, SixSecondsAfterMoveOnHeLooksDownAtTheNextCity)
{
    const int last = int(City().AllCitySettings().size()) - 1;
    for (int city = 0; city < last; ++city)
    {
        Panels().Show(CityOverview_NextArea);
        Tap(CityOverview_NextArea, "Window/Content/Confirm");
        EXPECT_EQ(Index(), city) << "he isn't there before the line is";
        // Gathered while waiting, because the wheels needn't be turning any more at the moment the
        // index changes.
        bool hasDriven = false;
        RunUntil(
            [&]
            {
                hasDriven |= HisWheelsTurn();
                return Index() != city;
            });
        EXPECT_TRUE(hasDriven);
        // The map and the loading screen must be gone by now, even if the city isn't ready for
        // play yet; that is waited for afterwards.
        Run(1.6);
        EXPECT_FALSE(Panels().PanelIsActive(Loading));
        EXPECT_FALSE(Panels().PanelIsActive(CityOverview_SagaMap));
        RunUntil([&] { return IsInCity(); });
        EXPECT_EQ(Index(), city + 1);
    }
    // In the last city this must change nothing.
    City().PurchaseNextCity();
    Run(5);
    EXPECT_EQ(Index(), last) << "there is none after it";
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TravelTest, OnTheWayNothingThatHePressesMatters)
{
    PutToWork();
    // Both panels are open before he sets out, so the journey has to cope with a map that is
    // already there and close the list by itself.
    for (PanelID open : {CityOverview_CitySelect, CityOverview_SagaMap})
        Panels().Show(open);
    City().PurchaseNextCity();
    // Taken after setting out. People are at work, so the sum would grow if the old city still
    // paid.
    const double cash = CurrencyService::SoftCurrency();
    // At most 100 rounds of 0.1 seconds, so a journey that hangs ends in a failed check. While it
    // lasts, each round presses everything again.
    for (int i = 0; Index() == 0 && i < 100; ++i)
    {
        City().PurchaseNextCity(); // the button again, or the card of the list
        for (const char* key : {"Escape", "Return", "Tab"})
        {
            Input::KeyDown(key);
            Input::KeyUp(key);
        }
        Pointer::Tap(Part(CityOverview_SagaMap, "Desk"));
        EXPECT_FALSE(Part(CityOverview_SagaMap, "Window/Close").IsActiveInTree());
        EXPECT_EQ(CurrencyService::SoftCurrency(), cash) << "the old city stands still";
        Run(0.1);
    }
    EXPECT_EQ(Index(), 1);
    // Time for a press that was kept back to do harm: a second journey would show as index 2 or
    // another briefcase.
    Run(5);
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(Index(), 1);
    EXPECT_EQ(Save().briefcases.size(), 1u);
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_CitySelect));
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TravelTest, WhoLosesTheLineOverTheMapStaysAndSetsOutAnew)
{
    // Three moments of the ride, counted from when the map opens: at its very start, after one
    // second and after two.
    for (double seconds : {0.1, 1.0, 2.0})
    {
        City().PurchaseNextCity();
        RunUntil([&] { return Panels().PanelIsActive(CityOverview_SagaMap); });
        Run(seconds);
        EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
        // First he has to be seen leaving the city; otherwise the next wait could end at once,
        // before the restart has begun.
        RunUntil([&] { return !IsInCity(); });
        RunUntil([&] { return IsInCity(); });
        Run(1);
        EXPECT_EQ(Index(), 0);
    }
    EXPECT_EQ(log.Errors(), "");
    // The broken journeys must leave nothing behind that blocks a new one.
    City().PurchaseNextCity();
    Arrive();
    EXPECT_EQ(Index(), 1);
}

TEST_F(TravelTest, HeArrivesThoughWhoeverHearsOfItFails)
{
    // Thrown from four listeners, three by type and one by name. Each failure is logged, which
    // makes the four errors below, and none may stop the journey.
    auto fail = [] { throw std::runtime_error("The pencil is broken"); };
    EventManager::Listen<Au_CityMap_Open>(fail);
    EventManager::Listen<LevelCompleteEvent>(fail);
    EventManager::Listen<Au_OnCityPurchased>(fail);
    EventManager::Listen("OnCityPurchased", fail);
    City().PurchaseNextCity();
    Arrive();
    EXPECT_EQ(Index(), 1);
    EXPECT_EQ(Save().briefcases.size(), 1u);
    EXPECT_EQ(log.Count(Severity::Error), 4);
}

TEST_F(TravelTest, WheneverTheGameIsKilledHeIsInOneOfTheTwoCities)
{
    PutToWork();
    Run(1);
    City().PurchaseNextCity();
    Run(2);
    // A save from the middle of the ride, kept for the second half of the test.
    const std::string onTheWay = KeepSave();
    RunUntil([&] { return Index() == 1; });
    // Each save left by a kill must lie wholly before or wholly after the move. Index,
    // assignments, cash and reward have to change together, or he could keep his people or be paid
    // twice.
    KillAtEachFrame(
        [&]
        {
            const bool hasMoved = Index() == 1;
            EXPECT_EQ(IsAnybodyAtWork(), !hasMoved);
            // Compares two truths: after the move the cash equals the starting cash of the city he
            // is in, and before it must differ.
            EXPECT_EQ(CurrencyService::SoftCurrency() == City().CurrentCitySettings().StartingCash, hasMoved);
            EXPECT_EQ(Save().briefcases.size(), size_t(hasMoved)) << "its reward, once";
            return hasMoved;
        });
    EXPECT_EQ(Index(), 1);
    // The game doesn't go on with the ride by itself. He is back in the old city with his people
    // at work, and can set out again.
    StartFrom(onTheWay);
    EXPECT_EQ(Index(), 0);
    EXPECT_TRUE(IsAnybodyAtWork());
    City().PurchaseNextCity();
    Arrive();
    EXPECT_EQ(Index(), 1);
}

TEST_F(TravelTest, ANewCityGreetsHimOnceThoughHeLeavesDuringFlightOrGreeting)
{
    // The panel service is asked for with TryGet because this also runs while the game starts,
    // when the service may not be there yet.
    auto isGreeting = []
    {
        auto panels = Service::TryGet<DunmarrowUIPanelService>();
        return panels && panels->PanelIsActive(ClaimReward);
    };
    // Starts the game again and watches on the way into the city, since the greeting may be over
    // by the time he is in it.
    auto comesBack = [&]
    {
        Start();
        bool wasGreeted = false;
        auto hasArrived = [&]
        {
            wasGreeted |= isGreeting();
            return IsInCity();
        };
        RunUntil(hasArrived);
        return wasGreeted;
    };
    City().SetCity(1);
    RunUntil([] { return CitySceneState::IsCityTransitionInProgress; });
    Run(2);
    // He leaves during the flight, before any greeting, so the next start still owes him one.
    ASSERT_FALSE(isGreeting());
    Start();
    // Stops at the first frame of the greeting, so that the next start interrupts it. The limit of
    // 7200 frames keeps a missing greeting from looping for ever.
    for (int frame = 0; frame < 7200 && !isGreeting(); ++frame)
        Step();
    EXPECT_TRUE(isGreeting());
    // The interrupted greeting comes again. This time he gets as far as the city, so the start
    // after it must show none.
    EXPECT_TRUE(comesBack());
    EXPECT_FALSE(comesBack());
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TravelTest, WithoutAPlaceOnTheMapHeArrivesAllTheSame)
{
    std::string places = *Content::ReadText("tables/City_Places.csv");
    const size_t row = places.find("City_02");
    // Cuts the row with its line break: from 100 to a break at 140 that is 41 characters, and the
    // next row moves up whole.
    places.erase(row, places.find('\n', row) + 1 - row);
    CSVLoader::AssignRemoteCSVs("City_Places", places);
    // The game is started again with the changed table in place.
    Start();
    RunUntil([&] { return IsInCity(); });
    City().PurchaseNextCity();
    Run(0.1);
    // With no place to drive to, the move happens almost at once. The log counts cities from 1, so
    // index 1 is its city 2.
    EXPECT_EQ(Index(), 1);
    RunUntil([&] { return IsInCity(); });
    EXPECT_TRUE(log.Has(Severity::Error, "No map has a place for city 2"));
}

TEST_F(TravelTest, ASaveFromAGameWithMoreCitiesLeadsIntoTheLastOne)
{
    const int last = int(City().AllCitySettings().size()) - 1;
    GoTo(last);
    PutToWork();
    Save().CityData.CityIndex = last + 3;
    Start();
    // Counted after the start, so that errors about the unknown city don't spoil the comparison at
    // the end.
    const int errors = log.Count(Severity::Error); // the game that he left knew no such city
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(Index(), last);
    EXPECT_TRUE(CityOverviewService::CityScene()->PurchasableBuildings().front()->IsOwned());
    // He begins the last city afresh, with its starting cash and nobody at work, but without the
    // briefcase of a real arrival.
    EXPECT_EQ(CurrencyService::SoftCurrency(), City().CurrentCitySettings().StartingCash);
    EXPECT_FALSE(IsAnybodyAtWork());
    EXPECT_TRUE(Save().briefcases.empty()) << "no second reward";

    // And whoever worked in a house that was torn down is free.
    PutToWork();
    ASSERT_TRUE(IsAnybodyAtWork());
    // Points everybody at a building that the city doesn't have. The next start must free them,
    // and without logging an error.
    for (const auto& capo : CapoService::HiredCapos())
        if (capo->AssignedBuildingGUID)
            capo->AssignedBuildingGUID = 12345;
    Save().collectedCars.back()->AssignedBuildingGUID = 12345;
    SaveGameService::SaveGame();
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_FALSE(IsAnybodyAtWork());
    EXPECT_EQ(log.Count(Severity::Error), errors);
}

TEST_F(TravelTest, MapAndListOpenFromTheSecondCityOn)
{
    EXPECT_FALSE(Part(HUD, "Navigation/Map").IsActiveInTree());
    Tap(HUD, "Place");
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_CitySelect));

    const int last = int(City().AllCitySettings().size()) - 1;
    for (int city = 1; city <= last; ++city)
    {
        GoTo(city);
        Tap(HUD, "Navigation/Map");
        ASSERT_TRUE(Panels().PanelIsActive(CityOverview_SagaMap));
        const std::vector<NodeStatuses> shown = OnTheMap();
        // One sign for each city, on whichever map it lies.
        ASSERT_EQ(shown.size(), size_t(last + 1));
        EXPECT_FALSE(HisWheelsTurn());
        // In city 1, for example, sign 0 is completed, sign 1 active and the rest upcoming.
        for (int i = 0; i <= last; ++i)
            EXPECT_EQ(shown[size_t(i)], i < city    ? NodeStatuses::Completed
                                        : i == city ? NodeStatuses::Active
                                                    : NodeStatuses::Upcoming);
        EXPECT_FALSE(HearsTheCity()) << "he bends over the map";
        Tap(CityOverview_SagaMap, "Window/Close");
        EXPECT_FALSE(Panels().PanelIsActive(CityOverview_SagaMap));

        Tap(HUD, "Place");
        ASSERT_TRUE(Panels().PanelIsActive(CityOverview_CitySelect));
        const auto cards = Part(CityOverview_CitySelect, "Window/Strip").FindAll<UI_CitySelectElement>(false);
        // The list goes as far as the next city: three cards in city 1, and in the last city no
        // more than there are.
        EXPECT_EQ(int(cards.size()), std::min(city + 2, last + 1));
        // Presses each card, the next city's too. Its missions aren't done, so none may take him
        // away; the index after the loop would show it.
        for (UI_CitySelectElement* card : cards)
            card->UI_PurchaseCity(); // the way isn't open
        if (city < last)
        {
            EXPECT_EQ(WayIn(*cards.back()), ICityMissions::Active->GetTally().Text());
        }
        Tap(CityOverview_CitySelect, "Window/Close");
        EXPECT_FALSE(Panels().PanelIsActive(CityOverview_CitySelect));
        // The sound is given a second to come back after the panel has closed.
        Run(1);
        EXPECT_TRUE(HearsTheCity());
    }
    EXPECT_EQ(Index(), last);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TravelTest, TheListTellsWhatStaysBehindBeforeHeLeaves)
{
    GoTo(1);
    // A sum that no city is likely to start with, so that any change is seen.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 123456789);
    // Marks missions as done, from 201 upwards, until the required ones are among them. Ids that
    // no mission has do no harm here.
    for (int id = 201; !ICityMissions::Active->HasCompletedRequiredMissions(); ++id)
        City().cityData().completeMissions.insert(ToText(id));
    Tap(HUD, "Place");
    Run(1);
    const auto cards = Part(CityOverview_CitySelect, "Window/Strip").FindAll<UI_CitySelectElement>(false);
    // The last card is that of the next city. Its button must open the panel that asks him first,
    // while index and cash stay as they are.
    Pointer::Tap(*cards.back()->GetObject().FindChild("Next"));
    Run(5);
    EXPECT_EQ(Index(), 1);
    EXPECT_EQ(CurrencyService::SoftCurrency(), 123456789);
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_CitySelect));
    ASSERT_TRUE(Panels().PanelIsActive(CityOverview_NextArea));
    Tap(CityOverview_NextArea, "Window/Content/Confirm");
    Arrive();
    EXPECT_EQ(Index(), 2);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TravelTest, TheWayCanBeginInTheMansion)
{
    EventManager::Fire(LoadMansionEvent{}, &City());
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    Panels().Show(CityOverview_SagaMap);
    Run(1);
    // Closing the map ends its hush on the city's sounds, but that must not start them while he is
    // in the mansion.
    Panels().Hide(CityOverview_SagaMap);
    Run(1);
    EXPECT_FALSE(Sound::IsPlaying("AMB_City")) << "he is still at home";
    City().PurchaseNextCity();
    Arrive();
    EXPECT_EQ(Index(), 1);
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_SagaMap));
    EXPECT_TRUE(Sound::IsPlaying("AMB_City"));
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TravelTest, HeLeafsThroughTheMaps)
{
    // City 3 lies on the middle one of three maps, so he can leaf both ways from here.
    GoTo(3);
    Tap(HUD, "Navigation/Map");
    EXPECT_EQ(Text(CityOverview_SagaMap, "Window/Title/Text"), "Sand, soot and snow");
    Tap(CityOverview_SagaMap, "Window/Next");
    Run(1);
    EXPECT_EQ(Text(CityOverview_SagaMap, "Window/Title/Text"), "End of the line");
    EXPECT_FALSE(Part(CityOverview_SagaMap, "Window/Next").IsActive()) << "there is no other";
    Tap(CityOverview_SagaMap, "Window/Previous");
    // Tap returns 0.1 seconds after the press, while the maps are still moving, and the button has
    // to stay hidden until they rest.
    EXPECT_FALSE(Part(CityOverview_SagaMap, "Window/Next").IsActive()) << "not while they slide";
    Run(1);
    Tap(CityOverview_SagaMap, "Window/Previous");
    Run(1);
    EXPECT_EQ(Text(CityOverview_SagaMap, "Window/Title/Text"), "The old coast");
    // The title follows the map that is shown; this line follows the city he is in.
    EXPECT_EQ(Text(CityOverview_SagaMap, "Window/Here/Text"), "Magnolia Bay") << "he is still there";
    EXPECT_FALSE(Part(CityOverview_SagaMap, "Window/Previous").IsActive());
    Tap(CityOverview_SagaMap, "Window/Next");
    Run(1);
    EXPECT_EQ(Text(CityOverview_SagaMap, "Window/Title/Text"), "Sand, soot and snow");
    Input::KeyDown("Escape");
    Input::KeyUp("Escape");
    Run(0.5);
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_SagaMap));
}

TEST_F(TravelTest, StoriesAndCommercialsAreWaitedFor)
{
    struct Stories : ICityStories
    {
        // Notes the moment and hands out a task that stays open until the test ends it. The last
        // entry of ends belongs to the last one of told, and the moment must name a city event.
        Task<> Tell(StoryMoment moment) override
        {
            told.push_back(*moment.inCity);
            ends.emplace_back();
            return ends.back().GetTask();
        }
        std::vector<CityEvents> told;
        std::vector<CompletionSource<>> ends;
    } stories;
    struct Commercials : IInterstitials
    {
        // Keeps the callback and doesn't call it, so the commercial lasts until the test says so.
        void ShowInterstitial(PlacementId placement, Callback<void()> whenOver) override
        {
            EXPECT_EQ(placement, PlacementId::CITY_TRANSITION_CITY_MAP);
            end = std::move(whenOver);
        }
        Callback<void()> end;
    } commercials;
    // A plain pointer to a local object, so it has to be set back to null before the test ends.
    ICityStories::Active = &stories;
    City().PurchaseNextCity();
    Run(5);
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_SagaMap)) << "first he says goodbye";
    stories.ends.back().TrySet();
    Run(6);
    EXPECT_EQ(Index(), 0);
    EXPECT_TRUE(Panels().PanelIsActive(CityOverview_SagaMap));
    // A story that fails counts as over, and the journey goes on.
    stories.ends.back().TryFail("He has lost his voice");
    Run(12);
    EXPECT_EQ(Index(), 1);
    // The reward is held back until the story of the arrival has ended.
    EXPECT_FALSE(Panels().PanelIsActive(ClaimReward));
    stories.ends.back().TrySet();
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(stories.told, (std::vector{CityEvents::Exit, CityEvents::ProgressionMap, CityEvents::Enter}));
    ICityStories::Active = nullptr;

    Tap(HUD, "Place");
    IInterstitials::Active = &commercials;
    Tap(CityOverview_CitySelect, "Window/Close");
    // The commercial under way still has its callback in end, so taking the hook away doesn't cut
    // it short. The list stays open until that is called.
    IInterstitials::Active = nullptr;
    EXPECT_TRUE(Panels().PanelIsActive(CityOverview_CitySelect));
    commercials.end();
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_CitySelect));
}

TEST_F(TravelTest, TheListCanShowTheWayAsWell)
{
    GoTo(2);
    // Going back puts him in city 1 although he has already been in city 2.
    City().SetPreviousCity();
    RunUntil([&] { return Index() == 1 && IsInCity(); });
    // The cast is to a reference, so a panel of another type throws here and can't be used by
    // mistake.
    auto& list = dynamic_cast<PNL_CitySelect&>(Panels().Show(CityOverview_CitySelect));
    Run(1);
    bool isOver = false;
    for (int id = 201; !ICityMissions::Active->HasCompletedRequiredMissions(); ++id)
        City().cityData().completeMissions.insert(ToText(id));
    list.RunProgressionTransition([&] { isOver = true; });
    // The showing takes between 2.6 and 3.6 seconds. At the first mark the padlock is still there
    // though the count beside it has gone; at the second the callback has run and the list has
    // closed itself.
    Run(2.6);
    EXPECT_FALSE(isOver);
    const auto cards = list.GetObject().FindAll<UI_CitySelectElement>(false);
    EXPECT_TRUE(cards.back()->GetObject().FindChild("Unavailable")->IsActive()) << "he isn't there yet";
    EXPECT_EQ(WayIn(*cards.back()), "");
    Run(1);
    EXPECT_TRUE(isOver);
    EXPECT_FALSE(Panels().PanelIsActive(CityOverview_CitySelect));
}
