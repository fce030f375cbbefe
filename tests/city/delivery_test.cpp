/*
 * Plays the real game frame by frame and watches two kinds of cars: the patrol car that fetches a
 * business's takings, and the golden car whose marker offers a reward. The fixture leaves the
 * first business bought but without people, so a patrol car comes after SendCapos has staffed it.
 * The golden cars are brought on by the next-car time in the save, which the tests set to 0 in the
 * second city. Waits follow states of the game, and fixed runs give widgets time to change.
 */
#include "engine/draw/model.h"
#include "engine/loop/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/pointer.h"
#include "game/city/block_patrol.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_building_capos.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/pnl_watch_ad_rewarded_traffic.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/city/panels/ui_patrol_car.h"
#include "game/city/roads/city_car_service.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/ui/widgets/world_space_to_screen_space.h"
#include "tests/city/crew.h"
#include "tests/program/game_test.h"

class DeliveryTest : public GameTest
{
protected:
    // The purchase needs a loaded city scene, so the wait comes first. Nobody is assigned here,
    // which lets a test check the empty business before it calls SendCapos.
    DeliveryTest()
    {
        RunUntil([&] { return IsInCity(); });
        City().PurchaseBuilding(Cafe());
    }

    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    // Looked up anew at each call. After SetCity it therefore means the first business of the new
    // city, and a reference kept from before must not be used in its place.
    static CityBuilding_Block& Cafe() { return *CityOverviewService::CityScene()->PurchasableBuildings().front(); }
    static BlockPatrol& Patrol() { return Cafe().GetObject().Need<BlockPatrol>(); }
    // Null while no courier is about, so check it before use.
    static Actor_City* Courier() { return Cafe().GetObject().FindInChildren<CityBuildingCapos>()->Courier(); }
};

TEST_F(DeliveryTest, ACapoBringsTheTakingsToTheCarThatComesWhenItPays)
{
    Run(1);
    EXPECT_FALSE(Patrol().Car()) << "nobody works here";
    SendCapos(Cafe());
    Run(0.1);
    // Held on to because Patrol().Car() moves on to the next car once this one has been served,
    // and the end of the test still follows the first.
    const Ref<PatrolCar> car = Patrol().Car();
    ASSERT_TRUE(car);
    ASSERT_TRUE(Courier());

    RunUntil([&] { return car->CurrentState() == PatrolCar::State::WaitForDelivery; });
    // Seconds into the payout cycle. The smaller distance to either end of the cycle counts, so a
    // car just before or just after the payout passes: with an interval of 10, both 9.9 and 0.1
    // give 0.1.
    const float ring = Cafe().PercentElapsed() * Cafe().PayoutInterval();
    EXPECT_LT(std::min(ring, Cafe().PayoutInterval() - ring), 0.2f);
    const SceneObject& widget = World::Current().Find<UI_PatrolCar>()->GetObject();
    RunUntil([&] { return Courier()->CurrentState() == Actor_City::State::ThrowBriefcase; });
    EXPECT_TRUE(widget.FindChild("Capos")->IsActive());
    RunUntil([&] { return car->CurrentState() == PatrolCar::State::DriveOut; });
    Run(0.1);
    EXPECT_FALSE(widget.FindChild("Capos")->IsActive());
    EXPECT_TRUE(widget.FindChild("Payout")->IsActive()) << "it is seen what the car has got";
    Run(1.5);
    EXPECT_FALSE(widget.FindChild("Payout")->IsActive());
    EXPECT_NE(Patrol().Car(), car.Get()) << "the next one is on its way";

    // An empty list takes everybody off the business. The patrol then lets go of its car and the
    // courier disappears, though the first car may still be driving.
    City().AssignCapos(Cafe(), {});
    Run(0.1);
    EXPECT_FALSE(Patrol().Car());
    EXPECT_FALSE(Courier());
    RunUntil([&] { return car->HasLeftCity() || !car->IsOnTheRoad(); });
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DeliveryTest, OnlyCarsInThePictureAreHeard)
{
    SendCapos(Cafe());
    // Counts the stopping sounds of one arrival with the camera held at the given place.
    auto countStops = [&](glm::vec3 place)
    {
        CameraController& view = CityOverviewService::CityScene()->CityCamera();
        view.SetEnabled(false); // it stays there
        view.GetObject().SetPosition(place);
        // Waits for a car that is not standing yet. If one already stood at the door, the second
        // wait would end at once and the capture would have missed its sound.
        RunUntil([] { return Patrol().Car() && Patrol().Car()->CurrentState() != PatrolCar::State::WaitForDelivery; });
        Sound::Capture sounds;
        RunUntil([] { return Patrol().Car() && Patrol().Car()->CurrentState() == PatrolCar::State::WaitForDelivery; });
        return std::ranges::count(sounds.Played(), "Cart_Stopping");
    };
    const glm::vec3 door = Cafe().GetObject().Position();
    EXPECT_EQ(countStops(door), 1);
    // The same kind of arrival, seen from 400 units away, so the silence is due to the camera and
    // not to a missing car.
    EXPECT_EQ(countStops(door + glm::vec3(400, 0, 0)), 0);
}

TEST_F(DeliveryTest, GoldenCarsComeFromTheSecondCityOn)
{
    auto isOneHere = [] { return World::Current().Find<UI_RewardedTrafficCar>() != nullptr; };
    Run(10);
    EXPECT_FALSE(isOneHere());
    City().SetCity(1);
    Run(0.1);
    RunUntil([&] { return IsInCity(); });
    // A reference into the save, so after the car has come it shows the time the game has written
    // for the following one. That must lie 59 to 121 seconds ahead.
    std::int64_t& next = SaveGameService::SaveData().nextRewardedTrafficCarTime;
    next = 0; // one may have come while the city was loaded
    RunUntil(isOneHere);
    EXPECT_NEAR(TimeSpan(next - Service::Get<TimeService>().TimeUTC().ticks).TotalSeconds(), 90, 31);
    // Has a deadline in game time, so a car that fails to come or go ends in a failed check and
    // not in an endless loop.
    auto waitUntil = [&](bool isHere, double seconds)
    {
        const double end = Time::Now() + seconds;
        while (isOneHere() != isHere && Time::Now() < end)
            Step();
        EXPECT_EQ(isOneHere(), isHere);
    };
    waitUntil(false, 180); // it may have a long way, behind others

    // The clock was a year ahead when the last one came.
    next += 365 * TimeSpan::ticksPerDay;
    // A time a year ahead must not be waited for. 125 seconds is just above the 121 that the check
    // on the next car's time allows.
    waitUntil(true, 125);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DeliveryTest, AGoldenCarGleamsWhileItsOfferIsOpen)
{
    City().SetCity(1);
    Run(0.1);
    RunUntil([&] { return IsInCity(); });
    auto marker = [] { return World::Current().Find<UI_RewardedTrafficCar>(); };
    struct End
    {
        const char* name;
        std::function<void()> come;
    };
    // The mansion has to be last: it takes him out of the city, and another round would find no
    // marker there.
    for (const End& end : {End{"it is taken",
                               [&]
                               {
                                   Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 1000);
                                   marker()->UI_ShowOffer();
                                   Service::Get<DunmarrowUIPanelService>()
                                       .GetPanel<PNL_WatchAd_RewardedTraffic>()
                                       .UI_ClaimWithHardCurrency();
                               }},
                           End{"the car has left", [&] { RunUntil([&] { return !marker(); }); }},
                           End{"he has left", [] { GameFSM::FSM().ChangeState("Mansion"); }}})
    {
        SCOPED_TRACE(end.name);
        SaveGameService::SaveData().nextRewardedTrafficCarTime = 0;
        RunUntil(marker);
        // The marker knows its car through the object it follows. The Ref tells later whether that
        // car still exists, on which the plain model pointers below depend.
        const Ref<SceneObject> car = marker()->GetObject().Need<WorldSpaceToScreenSpace>().parent;
        const std::vector<Model*> models = car->FindAll<Model>();
        ASSERT_GT(models.size(), 1u);
        // Checks that the whole car shines alike, then gives the common value.
        auto gleam = [&]
        {
            for (const Model* model : models)
                EXPECT_EQ(model->highlight, models.front()->highlight) << model->GetObject().name;
            return models.front()->highlight;
        };
        float least = 1, most = 0;
        for (int frame = 0; frame < 2 * 96; ++frame) // it has come and gone twice
        {
            Step();
            least = std::min(least, gleam());
            most = std::max(most, gleam());
        }
        EXPECT_NEAR(least, 0, 0.02f);
        EXPECT_NEAR(most, 0.55f, 0.02f);
        EXPECT_LE(most, 0.55f) << "wet streets would blink";
        // Ends the offer in mid-gleam. At a low point of the pulse the highlight would be near 0
        // anyway, and the last check would prove nothing.
        RunUntil([&] { return gleam() > 0.3f; });
        end.come();
        Run(0.1);
        EXPECT_FALSE(marker());
        ASSERT_TRUE(car) << "it will come back as another one";
        EXPECT_EQ(gleam(), 0);
    }
}

TEST_F(DeliveryTest, AGoldenCarThatDrivesPastTakesNoTapOfABusiness)
{
    City().SetCity(1);
    Run(0.1);
    RunUntil([&] { return IsInCity(); });
    SaveGameService::SaveData().nextRewardedTrafficCarTime = 0;
    RunUntil([] { return World::Current().Find<UI_RewardedTrafficCar>(); });
    const SceneObject& bubble = World::Current().Find<UI_RewardedTrafficCar>()->GetObject();
    const SceneObject& widget = World::Current().Find<UICityOverviewIncomeGenerator>()->GetObject();
    // Hangs the marker on the point that the business's widget follows, so the two overlap without
    // waiting for a car to pass there.
    bubble.Need<WorldSpaceToScreenSpace>().parent = widget.Need<WorldSpaceToScreenSpace>().parent;
    RunUntil([&] { return bubble.FindChild("Bubble")->IsActive(); });
    Run(1);
    // Proves that the bubble really lies under the finger. Without this the tap could reach the
    // business simply because nothing was in its way.
    auto hits = Pointer::Raycast(Rect::Of(*widget.FindChild("Unlockable/Disc"))->ScreenArea().Middle());
    ASSERT_TRUE(std::ranges::any_of(hits, [&](const auto& hit) { return hit.object->IsDescendantOf(bubble); }));
    Pointer::Tap(*widget.FindChild("Unlockable/Disc"));
    Run(0.5);
    EXPECT_TRUE(Cafe().IsSelected());
    EXPECT_FALSE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::WatchAd_RewardedTraffic));
}
