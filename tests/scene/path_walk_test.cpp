#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/path_walk.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <gtest/gtest.h>

static void ExpectNear(glm::vec3 found, glm::vec3 expected)
{
    EXPECT_NEAR(glm::distance(found, expected), 0, 0.001f) << found.x << ", " << found.y << ", " << found.z;
}

TEST(PolylineTest, TellsPlacesByTheirDistance)
{
    const Polyline lane({{0, 0, 0}, {4, 0, 0}, {4, 0, 0}, {4, 0, 6}});
    EXPECT_FLOAT_EQ(lane.Length(), 10);
    ExpectNear(lane.PointAt(5), {4, 0, 1});
    ExpectNear(lane.PointAt(-3), {0, 0, 0});
    ExpectNear(lane.PointAt(11), {4, 0, 6});
    ExpectNear(lane.DirectionAt(3.9f), {1, 0, 0});
    ExpectNear(lane.DirectionAt(4), {0, 0, 1});
    ExpectNear(lane.DirectionAt(10), {0, 0, 1});
    EXPECT_FLOAT_EQ(lane.Nearest({3, 2, 2}), 6); // one away from (4, 0, 2), two from (3, 0, 0)
    EXPECT_FLOAT_EQ(lane.Nearest({9, 0, 99}), 10);
}

TEST(PolylineTest, ClosedOnesGoRound)
{
    const Polyline block({{0, 0, 0}, {4, 0, 0}, {4, 0, 3}}, true);
    EXPECT_FLOAT_EQ(block.Length(), 12);
    ExpectNear(block.PointAt(13), {1, 0, 0});
    ExpectNear(block.PointAt(-5), {4, 0, 3});
    EXPECT_FLOAT_EQ(block.NextPoint(12.5f), 4);
}

TEST(PolylineTest, RoundedCornersKeepTheEnds)
{
    const Polyline lane = Polyline::Rounded({{0, 0, 0}, {10, 0, 0}, {10, 0, 10}}, 4);
    ExpectNear(lane.PointAt(0), {0, 0, 0});
    ExpectNear(lane.PointAt(99), {10, 0, 10});
    ExpectNear(lane.PointAt(lane.Length() / 2), {9, 0, 1});
}

TEST(PolylineTest, WithoutLengthThereIsOnePlace)
{
    for (const Polyline& path : {Polyline(), Polyline({{1, 2, 3}}), Polyline({{1, 2, 3}, {1, 2, 3}}, true)})
    {
        EXPECT_EQ(path.Length(), 0);
        ExpectNear(path.PointAt(5), path.Points().empty() ? glm::vec3(0) : glm::vec3(1, 2, 3));
        ExpectNear(path.DirectionAt(5), {0, 0, 1});
        EXPECT_EQ(path.Nearest({9, 9, 9}), 0);
    }
}

class PathWalkTest : public testing::Test
{
protected:
    SceneObject& Add(const char* json) { return Instantiate(*Templates::Build(Json::Parse(json), "walker")); }
    static void ExpectAt(const SceneObject& object, glm::vec3 place)
    {
        EXPECT_NEAR(glm::distance(object.Position(), place), 0, 0.05f)
            << object.Position().x << ", " << object.Position().z;
    }

    FrameLoop loop;
    World world;
};

TEST_F(PathWalkTest, GoesRoundAndRoundAndLooksAhead)
{
    SceneObject& car = Add(R"({"PathWalk": {"points": [[0, 0, 0], [4, 0, 0], [4, 0, 4], [0, 0, 4]], "speed": 2}})");
    loop.Run(1);
    ExpectAt(car, {2, 0, 0});
    EXPECT_NEAR(car.Forward().x, 1, 0.01f);
    loop.Run(2);
    ExpectAt(car, {4, 0, 2});
    EXPECT_NEAR(car.Forward().z, 1, 0.01f);
    loop.Run(8);
    ExpectAt(car, {4, 0, 2});
    loop.Step(8 * 1000 + 1); // a long pause changes nothing
    ExpectAt(car, {4, 0, 4});
}

TEST_F(PathWalkTest, CutsCornersByARound)
{
    SceneObject& car =
        Add(R"({"PathWalk": {"points": [[0, 0, 0], [8, 0, 0], [8, 0, 8], [0, 0, 8]], "speed": 4, "corner": 2}})");
    float nearest = 100;
    for (int i = 0; i < 600; ++i)
    {
        loop.Step(1.0 / 60);
        nearest = std::min(nearest, glm::distance(car.Position(), glm::vec3(8, 0, 0)));
    }
    EXPECT_NEAR(nearest, 2 * 0.25f * std::sqrt(2.0f) * 1, 0.15f);
}

TEST_F(PathWalkTest, RestsAtItsPointsAndTurnsBeforeItGoesOn)
{
    SceneObject& walker =
        Add(R"({"PathWalk": {"points": [[0, 0, 0], [2, 0, 0]], "speed": 1, "rest": 3, "turnSpeed": 180}})");
    loop.Run(4.5);
    ExpectAt(walker, {1.5f, 0, 0});
    loop.Run(2);
    ExpectAt(walker, {2, 0, 0});
    loop.Run(2.4); // it turns round
    ExpectAt(walker, {2, 0, 0});
    loop.Run(1.6);
    EXPECT_LT(walker.Position().x, 1.9f);
    EXPECT_NEAR(walker.Forward().x, -1, 0.01f);
}

TEST_F(PathWalkTest, PathsWithoutLengthStandStill)
{
    Log::Capture log;
    for (const char* points : {"[]", "[[1, 0, 0]]", "[[1, 0, 0], [1, 0, 0]]"})
    {
        SceneObject& object =
            Add((R"({"position": [5, 0, 3], "PathWalk": {"points": )" + std::string(points) + "}}").c_str());
        loop.Run(0.2);
        ExpectAt(object, {5, 0, 3});
        object.DestroyNow();
    }
    EXPECT_EQ(log.Text(), "");
}
