/*
 * Lays out a small net of street tiles, 70 units apart, and checks what RoadGrid makes of it:
 * cells and neighbours, then routes, then the line a car drives. The tiles must stand before the
 * grid is added, which the order of the fixture's fields ensures.
 */
#include "engine/loop/frame_loop.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/city/roads/road_grid.h"

#include <gtest/gtest.h>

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
    // The two edge tiles count as neighbours but not towards the size: the crossings alone make 3
    // by 2.
    EXPECT_EQ(grid.CityWidth(), 3);
    EXPECT_EQ(grid.CityLength(), 2);
    EXPECT_EQ(topMiddle.TileX(), 1);
    EXPECT_EQ(topMiddle.TileY(), 1);
    EXPECT_EQ(grid.GetAdjacentRoadTiles(corner), (RoadGrid::Path{&middle, &top, &left}));
    EXPECT_EQ(grid.GetAdjacentRoadTiles(above), RoadGrid::Path{&topRight});
    // About 36 units from middle, 45 from topMiddle and 58 from right.
    EXPECT_EQ(&grid.GetNearestRoadTile({90, 0, 30}), &middle);
}

TEST_F(RoadsTest, CarsTakeTheShortestWayAndDontTurnRound)
{
    EXPECT_EQ(grid.FindPath(left, middle), (RoadGrid::Path{&left, &corner, &middle}));
    // The third tile is where the car comes from, so it can't be the first step. Here it is also
    // the goal, which leaves no way; below, the car goes round the block.
    EXPECT_EQ(grid.FindPath(corner, middle, &middle), RoadGrid::Path{});
    EXPECT_EQ(grid.FindPath(corner, right, &middle), (RoadGrid::Path{&corner, &top, &topMiddle, &topRight, &right}));
}

TEST_F(RoadsTest, ADriveIsOneUnbrokenLineAtTheRightOfTheStreet)
{
    const Polyline drive = grid.GetDrive(grid.FindPath(left, above));
    // Half a tile beyond the centre of the edge, -70 - 35, and 5.4 to the side. A distance past
    // the end gives the last point, 140 + 35.
    EXPECT_EQ(drive.PointAt(0), glm::vec3(-105, 0, -5.4f));
    EXPECT_EQ(drive.PointAt(9999), glm::vec3(145.4f, 0, 175));
    EXPECT_NEAR(drive.Length(), 430, 30);
    // 0.9 allows a turn of about 26 degrees per unit, so a sharp corner or a jump back would fail.
    for (float at = 1; at < drive.Length(); at += 1)
        EXPECT_GT(glm::dot(drive.DirectionAt(at), drive.DirectionAt(at - 1)), 0.9f) << at;
}
