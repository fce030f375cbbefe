/*
 * Checks how cars find their way through a grid of streets and whether they come on time. A small
 * hand-built city pins exact paths and coordinates, then the same path calls run over the game's
 * own cities. In the long simulation TestBlock plays the business: its update orders a car from
 * the service, the arriving car calls DeliverIncome, and a later update lets it go, while CarWatch
 * keeps what was seen of each car between two looks. The tests move time on by stepping the frame
 * loop. Two short tests at the end cover turning wheels and the lines drawn for paths.
 */
#include "engine/core/log.h"
#include "engine/draw/line.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/city/block_patrol.h"
#include "game/city/city_tables.h"
#include "game/city/roads/city_car_service.h"
#include "game/city/roads/city_path_service.h"
#include "game/city/roads/patrol_car.h"
#include "game/records/global_state.h"

#include <array>
#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <set>

// Three streets by two, with ways out at the left and at the top.
class RoadsTest : public testing::Test
{
protected:
    RoadTile& Add(const char* what, float x, float z)
    {
        SceneObject& tile = Instantiate(std::string("roads/") + what, &streets);
        tile.SetLocalPosition({x, 0, z});
        return tile.Need<RoadTile>();
    }

    // Members are built in the order they stand here: the loop and the world before any object,
    // and all tiles before the grid is added to their parent. The tests ask the grid at once,
    // without a step of the loop.
    FrameLoop loop;
    World world;
    SceneObject& streets = world.NewObject("Streets");
    RoadTile& corner = Add("crossing", 0, 0);
    RoadTile& middle = Add("crossing", 70, 0);
    RoadTile& right = Add("crossing", 140, 0);
    RoadTile& top = Add("crossing", 0, 70);
    RoadTile& topMiddle = Add("crossing", 70, 70);
    RoadTile& topRight = Add("crossing", 140, 70);
    RoadTile& left = Add("edge_x", -70, 0);
    RoadTile& above = Add("edge_z", 140, 140);
    RoadGrid& grid = streets.Add<RoadGrid>();
};

TEST_F(RoadsTest, TilesKnowTheirCellsAndNeighbours)
{
    // Only crossings count towards the size, three by two; the two edge tiles lie outside of it.
    EXPECT_EQ(grid.CityWidth(), 3);
    EXPECT_EQ(grid.CityLength(), 2);
    EXPECT_EQ(topMiddle.TileX(), 1);
    EXPECT_EQ(topMiddle.TileY(), 1);
    // The comparison includes the order of the neighbours: here +x, +z, then -x.
    EXPECT_EQ(corner.adjacentRoadTiles, (RoadGrid::Path{&middle, &top, &left}));
    EXPECT_EQ(above.adjacentRoadTiles, RoadGrid::Path{&topRight});
    // The middle tile is about 36 away from this point, the one above it about 45 and the right
    // one about 58.
    EXPECT_EQ(&grid.GetNearestRoadTile({90, 0, 30}), &middle);
}

TEST_F(RoadsTest, CarsTakeTheShortestWayAndDontTurnRound)
{
    EXPECT_EQ(grid.FindPath(left, middle), (RoadGrid::Path{&left, &corner, &middle}));
    // The third argument is the tile the car comes from. It may not be the first step, so the
    // direct way of one tile turns into three.
    EXPECT_EQ(grid.FindPath(corner, middle, &middle), (RoadGrid::Path{&corner, &top, &topMiddle, &middle}))
        << "around the block";
    // The fourth argument is where the car wants to go after the target. Coming straight from the
    // left it would have to turn round at the corner, so the path circles the block and enters the
    // corner from the top.
    EXPECT_EQ(grid.FindPath(left, corner, nullptr, &left),
              (RoadGrid::Path{&left, &corner, &middle, &topMiddle, &top, &corner}))
        << "so that it can go on to where it came from";
}

TEST_F(RoadsTest, ADriveIsOneUnbrokenLineAtTheRightOfTheStreet)
{
    const Polyline drive = grid.GetDrive(grid.FindPath(left, above));
    // The line starts 135 outside of the edge tile's middle at -70. Driving towards +x the
    // right-hand lane lies at -z, driving towards +z it lies at +x, hence -5.4 here and 140 + 5.4
    // at the end.
    EXPECT_EQ(drive.PointAt(0), glm::vec3(-205, 0, -5.4f));
    // A distance past the end gives the last point.
    EXPECT_EQ(drive.PointAt(9999), glm::vec3(145.4f, 0, 275));
    // With square corners the way is 350.4 + 280.4 = 630.8; the tolerance leaves room for how the
    // turns are rounded.
    EXPECT_NEAR(drive.Length(), 630, 30);
    // Two directions one unit apart may differ by some 25 degrees at most, so a kink where two
    // tiles meet would fail.
    for (float at = 1; at < drive.Length(); at += 1)
        EXPECT_GT(glm::dot(drive.DirectionAt(at), drive.DirectionAt(at - 1)), 0.9f) << at;
}

TEST(CitiesTest, CarsReachEveryDoorFromEachEdgeAndLeaveByAnyOther)
{
    FrameLoop loop;
    World world;
    // Capturing starts before the first city is loaded, so that an error from any of them shows up
    // in the last check.
    Log::Capture log;
    for (const CitySettings& settings : CityTables::Load())
    {
        const std::string& name = settings.TemplateAddress;
        const Ref<SceneObject> city = Templates::Get(name);
        SceneObject& place = world.NewObject(name);
        // The doors are read from the template while only the roads are instantiated. With the
        // template's own transform on the parent, both lie in the same coordinates and their
        // distances mean something.
        place.SetLocal(city->Local());
        const RoadGrid& streets = Instantiate(*city->FindChild("Roads"), &place).Need<RoadGrid>();
        // A hole in the grid or a tile too many breaks this product.
        EXPECT_EQ(int(streets.RoadTiles().size()), streets.CityWidth() * streets.CityLength()) << name;
        for (const BlockPatrol* patrol : city->FindAll<BlockPatrol>())
        {
            const SceneObject& business = patrol->GetObject();
            const SceneObject& door = *business.FindChild("Stand/Door");
            // Both loops run over all edges, so a car also has to leave by the edge it came in by.
            for (RoadTile* from : streets.EdgeRoadTiles())
                for (RoadTile* to : streets.EdgeRoadTiles())
                {
                    const Polyline drive = RoadGrid::GetDrive(streets.FindPathPast(*from, *to, door));
                    // Stops the test at once, as the checks below need a line with a length.
                    ASSERT_GT(drive.Length(), 0)
                        << business.Path() << " from " << from->GetObject().name << " to " << to->GetObject().name;
                    EXPECT_LT(glm::distance(drive.PointAt(drive.Nearest(door.Position())), door.Position()), 8)
                        << business.Path();
                    // A right angle within ten units is already too sharp; an ordinary bend stays
                    // below it.
                    for (float at = 10; at < drive.Length(); at += 10)
                        ASSERT_GT(glm::dot(drive.DirectionAt(at), drive.DirectionAt(at - 10)), 0)
                            << business.Path() << ": a car turns on the spot";
                }
        }
    }
    EXPECT_EQ(log.Errors(), "");
}

// A business whose ring goes round, now and then faster or slower than before.
class TestBlock : public Component, public IPatrolBlock
{
public:
    float interval = 4;
    float changesAfter = 1e9f; // seconds
    bool hasCourier = true;
    // Has to be set before the first update, which calls it without a check.
    CityCarService* service = nullptr;
    Ref<PatrolCar> car;
    int deliveries = 0;
    float worstDelay = 0;

    float PayoutInterval() const override { return interval; }
    float PayoutInterval_TimeRemaining() const override { return interval - progress; }
    void DeliverIncome(PatrolCar& arrived) override
    {
        waiting = &arrived;
        ++deliveries;
        // The remainder is the signed distance to the nearest full round, so early and late count
        // alike: with an interval of 4, both 3.9 and 0.1 give 0.1.
        worstDelay = std::max(worstDelay, std::abs(std::remainder(progress, interval)));
        // The courier needs a second and a half to reach the car.
        deliveredAt = Time::Now() + 1.5;
    }

private:
    void OnUpdate() override
    {
        if (Time::Now() > changesAt)
        {
            // The first change shortens the ring and the next one undoes it: 4 becomes 2.4, then 4
            // again.
            interval *= std::exchange(isFaster, !isFaster) ? 1 / 0.6f : 0.6f;
            changesAt = Time::Now() + changesAfter;
        }
        // What goes beyond a full round is kept, so rounds don't drift. After a change the ring
        // may jump: 3.5 + 0.1 on a ring shortened to 2.4 goes on at 1.2.
        progress = std::fmod(progress + Time::Delta(), interval);
        // A new car is ordered as soon as the last one is gone or no longer on its way in. The
        // block is compared too, since the same car object may by then be driving for another one.
        if (!car || !car->IsDrivingIn() || car->Block() != this)
            car = service->SendPatrolCar(*this, GetObject(), deliveries);
        // The exchange clears the reference first, so one delivery is taken once. Without a
        // courier nobody calls TakeIncome, and the car has to get away without it.
        if (hasCourier && waiting && Time::Now() >= deliveredAt)
            std::exchange(waiting, nullptr)->TakeIncome();
    }

    float progress = 0; // of the ring, in seconds
    bool isFaster = false;
    double changesAt = 500;
    Ref<PatrolCar> waiting;
    double deliveredAt = 0;
};

// What a player would see of a car that is in trouble.
struct CarWatch
{
    // So large that the first look at a car finds a smaller distance and starts both clocks.
    float travelled = 1e9f;
    double movedAt = 0;
    double cameAt = 0;
};

TEST(CarsTest, InTenHoursAllArriveInTimeAndLeaveAgain)
{
    FrameLoop loop;
    World world;
    SceneObject& streets = world.NewObject("Streets");
    auto add = [&](const char* what, int x, int z) {
        Instantiate(std::string("roads/") + what, &streets).SetLocalPosition({70 * x, 0, 70 * z});
    };
    for (int i = 0; i < 4; ++i)
    {
        for (int k = 0; k < 4; ++k)
            add("crossing", i, k);
        // The rows have their ways out at x = -70 and the columns at z = 280, eight in all.
        add("edge_x", -1, i);
        add("edge_z", i, 4);
    }
    streets.Add<RoadGrid>().maxTrafficCars = 6;
    // A static flag that outlives the test, so it is put back at the end.
    CitySceneState::SceneActive = true;
    auto& service = Instantiate("services/SVC_CityCarService").Need<CityCarService>();
    loop.Step(0.1);

    std::vector<TestBlock*> blocks;
    for (int i = 0; i < 6; ++i)
    {
        SceneObject& door = world.NewObject("Door");
        const bool looksRight = i % 2;
        // Each door stands 11 from the street it looks at: the first at (39, 59) faces the street
        // at z = 70, the second at (129, 39) the one at x = 140.
        door.SetPosition(glm::vec3(35 + 70 * (i % 3), 0, 35 + 70 * (i / 3)) +
                         (looksRight ? glm::vec3(24, 0, 4) : glm::vec3(4, 0, 24)));
        door.SetRotation(FromEuler({0, looksRight ? 90 : 0, 0}));
        auto& block = door.Add<TestBlock>();
        block.interval = std::array{4.0f, 6.0f, 15.0f, 30.0f, 60.0f, 600.0f}[size_t(i)];
        block.hasCourier = i != 3;
        // No whole number of rounds, so that changes meet the ring at different places: every 89.2
        // seconds for the ring of 4.
        block.changesAfter = 60 + 7.3f * block.interval;
        block.service = &service;
        blocks.push_back(&block);
    }

    std::map<CityCar*, CarWatch> watched;
    while (Time::Now() < 36000 && !HasFailure())
    {
        // Cars are looked at once a second, after ten frames.
        for (int i = 0; i < 10; ++i)
            loop.Step(0.1);
        for (CityCar* car : CityCar::All())
        {
            auto [entry, isNew] = watched.try_emplace(car);
            for (Animator* wheels : isNew ? car->GetObject().FindAll<Animator>() : std::vector<Animator*>())
                wheels->SetEnabled(false); // nobody looks
            CarWatch& watch = entry->second;
            // A car off the road or with a shorter distance than before has begun anew, so the
            // limits below hold for a single drive.
            if (!car->IsOnTheRoad() || car->DistanceTravelled() < watch.travelled)
                watch.cameAt = watch.movedAt = Time::Now();
            if (car->DistanceTravelled() != watch.travelled)
                watch.movedAt = Time::Now();
            watch.travelled = car->DistanceTravelled();
            const glm::vec3 place = car->GetObject().Local().position;
            EXPECT_LT(Time::Now() - watch.movedAt, 30) << "stands still"; // it may wait for others
            EXPECT_LT(Time::Now() - watch.cameAt, 120) << "is lost";
            // A street runs along every multiple of 70 on both axes, and being near one is enough:
            // (75.4, 30) is 5.4 from a street, the middle of a block 35 from both.
            EXPECT_LT(std::min(std::abs(std::remainder(place.x, 70.0f)), std::abs(std::remainder(place.z, 70.0f))),
                      8.5f)
                << "is off the street at " << place.x << ", " << place.z;
        }
    }
    for (const TestBlock* block : blocks)
    {
        // Allows 45 seconds on top of each round: at least 735 deliveries for the ring of 4 and 56
        // for the one of 600.
        EXPECT_GT(block->deliveries, 36000 / (block->interval + 45)) << block->interval;
        // Two frames of 0.1 are the most that a delivery may miss the end of the ring by.
        EXPECT_LE(block->worstDelay, 0.2) << block->interval;
    }
    CitySceneState::SceneActive = false;
}

TEST(CarsTest, WheelsTurnFromTheFirstYardOfEachDrive)
{
    FrameLoop loop;
    World world;
    auto& car = Instantiate("cars/traffic_taxi").Need<CityCar>();
    Animator& wheels = *car.GetObject().FindInChildren<Animator>();
    // The second round uses the car again after it has left, so nothing left over from the first
    // drive may keep its wheels still.
    for (int drive = 1; drive <= 2; ++drive)
    {
        car.SetDrive(Polyline({{0, 0, 0}, {0, 0, 40}}));
        loop.Step(0.1);
        EXPECT_TRUE(car.IsOnTheRoad());
        EXPECT_GT(wheels.Get("Speed"), 0) << "drive " << drive;
        while (!car.HasLeftCity())
            loop.Step(0.1);
    }
}

TEST(CityPathsTest, TheOwnLineGoesBeforeTheRivalsOne)
{
    FrameLoop loop;
    World world;
    auto& paths = Instantiate("services/SVC_CityPathService").Need<CityPathService>();
    paths.InitEssentials();
    constexpr float own = 1, rivals = 2, police = 3; // how far they go
    auto shown = [&]
    {
        // The x of its last point tells whose line it is. A multiset keeps doubles, so a path
        // drawn twice would be noticed.
        std::multiset<float> ends;
        for (const Line* line : world.FindAll<Line>())
            if (!line->points.empty())
                ends.insert(line->points.back().x);
        return ends;
    };
    // The third call repeats the own path, which has to replace the first one and not add a line.
    for (bool rivalOwned : {false, true, false})
        paths.ShowBuildingPath(7, {{0, 0, 0}, {rivalOwned ? rivals : own, 0, 0}}, rivalOwned);
    // A path without points shows nothing.
    paths.ShowBuildingPath(8, {}, false);
    paths.ShowPolicePath(7, {{0, 0, 0}, {police, 0, 0}});
    EXPECT_EQ(shown(), (std::multiset{own, rivals, police}));
    // Each call takes away one line of the building: first the own one, then the rival's. A third
    // call finds none, and the police line of the same number stays until all are cleaned.
    paths.RemoveBuildingPath(7);
    EXPECT_EQ(shown(), (std::multiset{rivals, police}));
    paths.RemoveBuildingPath(7);
    EXPECT_EQ(shown(), std::multiset{police});
    paths.RemoveBuildingPath(7);
    paths.CleanAllPaths();
    EXPECT_TRUE(shown().empty());
}
