#include "engine/scene/navigation.h"

#include "engine/loop/frame_loop.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <gtest/gtest.h>

// A box that stands on its object's place.
class Block : public Component, public SolidBody
{
public:
    static void Describe(Class<Block>& c);

    void AddTriangles(std::vector<glm::vec3>& corners) const override
    {
        const auto corner = [this](int i)
        {
            const glm::vec3 at(i & 1 ? 0.5f : -0.5f, i & 2 ? 1 : 0, i & 4 ? 0.5f : -0.5f);
            return glm::vec3(GetObject().WorldMatrix() * glm::vec4(at * size, 1));
        };
        for (int i : {2, 6, 7, 2, 7, 3, 0, 1, 5, 0, 5, 4, 0, 2, 3, 0, 3, 1,
                      4, 5, 7, 4, 7, 6, 0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5})
            corners.push_back(corner(i));
    }

    glm::vec3 size{1};
};

DESCRIBE(Block)
{
    c.Extends<Component>();
    FIELDS(size);
}

// A room of 12 by 12 with a low wall across it, which leaves a gap of 2 at its right end.
class NavigationTest : public testing::Test
{
protected:
    SceneObject& Add(const char* json) { return Instantiate(*Templates::Build(Json::Parse(json), "thing")); }
    SceneObject& AddRoom()
    {
        SceneObject& room = Add(R"({"NavigationSurface": {}, "children": {
            "Floor": {"position": [0, -1, 0], "Block": {"size": [12, 1, 12]}},
            "Wall": {"position": [-1, 0, 0], "Block": {"size": [10, 1, 1]}},
            "Carpet": {"position": [-3, 0, -3], "Block": {"size": [3, 0.1, 3]}},
            "Lamp": {"position": [3, 2.5, -3], "Block": {"size": [3, 0.5, 3]}}}})");
        room.Need<NavigationSurface>().Build();
        return room;
    }
    NavigationAgent& AddWalker(glm::vec3 place)
    {
        SceneObject& object = world.NewObject("Walker");
        object.SetPosition(place);
        return object.Add<NavigationAgent>();
    }
    static bool IsInWall(const NavigationAgent& walker)
    {
        const glm::vec3 at = walker.GetObject().Position();
        return at.x < 4.2f && std::abs(at.z) < 0.7f;
    }
    static void ExpectAt(const NavigationAgent& walker, glm::vec3 place)
    {
        const glm::vec3 at = walker.GetObject().Position();
        EXPECT_NEAR(glm::distance(at, place), 0, 0.1f) << at.x << ", " << at.y << ", " << at.z;
    }

    FrameLoop loop;
    World world;
};

TEST_F(NavigationTest, GoesAroundWhatStandsInTheWayAtAnyPace)
{
    AddRoom();
    for (const double frame : {1.0 / 60, 0.1, 0.4})
    {
        NavigationAgent& walker = AddWalker({-4, 0, -4});
        walker.speed = 4;
        ASSERT_TRUE(walker.SetDestination({-4, 0, 4}));
        double seconds = 0;
        float fastest = 0;
        while (seconds < 0.5 || (glm::length(walker.Velocity()) > 0 && seconds < 20))
        {
            loop.Step(frame);
            seconds += frame;
            fastest = std::max(fastest, glm::length(walker.Velocity()));
            EXPECT_FALSE(IsInWall(walker));
        }
        ExpectAt(walker, {-4, 0, 4});
        EXPECT_LE(fastest, 4.1f);
        EXPECT_NEAR(seconds, 20 / 4.0 + 0.5, 1) << "in frames of " << frame; // the way is some 20 long
        walker.GetObject().DestroyNow();
    }
}

TEST_F(NavigationTest, KnowsWhereThereIsNoWay)
{
    SceneObject& room = AddRoom();
    NavigationAgent& walker = AddWalker({-4, 0, -4});
    EXPECT_TRUE(walker.IsOnMesh());
    EXPECT_FALSE(walker.SetDestination({20, 0, 0}));
    EXPECT_TRUE(walker.FindPointNear({3, 0, -3}, 0.1f)) << "below the lamp";
    EXPECT_FALSE(walker.FindPointNear({0, 0, 0}, 0.5f)) << "in the wall";
    EXPECT_TRUE(walker.FindPointNear({0, 0, 0}, 1));

    room.FindChild("Wall")->SetPosition({0, 0, 0});
    room.FindChild("Wall")->Need<Block>().size.x = 12; // from side to side
    room.Need<NavigationSurface>().Build();
    EXPECT_FALSE(walker.SetDestination({-4, 0, 4}));
    EXPECT_TRUE(walker.SetDestination({4, 0, -4}));

    room.SetActive(false);
    EXPECT_FALSE(walker.IsOnMesh());
    EXPECT_FALSE(walker.SetDestination({4, 0, -4}));
    loop.Run(0.5);
    ExpectAt(walker, {-4, 0, -4});
    AddRoom(); // the next one, at the same place
    EXPECT_TRUE(walker.SetDestination({-4, 0, 4}));
}

TEST_F(NavigationTest, WalkersMakeWayAndThoseWhoStandStay)
{
    AddRoom();
    // Four go each way along the same lanes, and somebody stands in their midst.
    std::vector<std::pair<NavigationAgent*, glm::vec3>> walkers;
    for (int i = 0; i < 4; i++)
        for (const float side : {-1.0f, 1.0f})
        {
            const float z = -1.5f - float(i);
            walkers.emplace_back(&AddWalker({side * 5, 0, z}), glm::vec3(-side * 5, 0, z));
            EXPECT_TRUE(walkers.back().first->SetDestination(walkers.back().second));
        }
    NavigationAgent& standing = AddWalker({0, 0, -3});
    float nearest = 100;
    for (int i = 0; i < 400; i++)
    {
        loop.Step(1 / 60.0);
        for (const auto& [one, goal] : walkers)
            for (const auto& [other, otherGoal] : walkers)
                if (one != other)
                    nearest =
                        std::min(nearest, glm::distance(one->GetObject().Position(), other->GetObject().Position()));
        ExpectAt(standing, {0, 0, -3});
    }
    EXPECT_GT(nearest, 0.4f); // shoulders may touch
    for (const auto& [walker, goal] : walkers)
        ExpectAt(*walker, goal);
}

TEST_F(NavigationTest, AllStopAroundAPlaceThatIsTaken)
{
    AddRoom();
    std::vector<NavigationAgent*> walkers;
    for (int i = 0; i < 4; i++)
        walkers.push_back(&AddWalker({float(i) * 1.5f - 4, 0, -4}));
    for (NavigationAgent* walker : walkers)
        EXPECT_TRUE(walker->SetDestination({3, 0, 3}));
    loop.Run(8);
    for (const NavigationAgent* walker : walkers)
    {
        EXPECT_EQ(glm::length(walker->Velocity()), 0);
        EXPECT_LT(glm::distance(walker->GetObject().Position(), glm::vec3(3, 0, 3)), 1.5f);
    }
}

// However the next one stands behind him.
TEST_F(NavigationTest, TheLastStepIsMadeAsWell)
{
    AddRoom();
    const glm::vec3 goal(2, 0, 5.6f); // close to the edge
    const auto beside = [goal](int direction, float distance)
    {
        const float angle = glm::radians(30.0f * float(direction));
        return goal + distance * glm::vec3(std::cos(angle), 0, std::sin(angle));
    };
    for (int from = 6; from <= 12; from++) // where there is floor
        for (int behind = 0; behind < 12; behind++)
        {
            NavigationAgent& first = AddWalker(beside(from, 0.23f));
            NavigationAgent& next = AddWalker(beside(behind, 1.2f));
            first.SetDestination(goal);
            next.SetDestination(goal);
            loop.Run(1);
            ExpectAt(first, goal);
            first.GetObject().DestroyNow();
            next.GetObject().DestroyNow();
        }
}

TEST_F(NavigationTest, OneAfterTheOtherGoesThroughADoor)
{
    AddRoom();
    std::vector<NavigationAgent*> walkers;
    for (int i = 0; i < 4; i++)
        walkers.push_back(&AddWalker({float(i) - 2, 0, 3 + float(i % 2)}));
    const glm::vec3 door(5, 0, 5);
    for (NavigationAgent* walker : walkers)
        EXPECT_TRUE(walker->SetDestination(door));
    double seconds = 0;
    for (; !walkers.empty() && seconds < 20; seconds += 1 / 60.0)
    {
        loop.Step(1 / 60.0);
        std::erase_if(walkers,
                      [&](NavigationAgent* walker)
                      {
                          const bool isOut = glm::distance(walker->GetObject().Position(), door) < 0.2f;
                          if (isOut)
                              walker->GetObject().SetActive(false);
                          return isOut;
                      });
    }
    EXPECT_LT(seconds, 5);
}

TEST_F(NavigationTest, StopsWarpsAndLooksAhead)
{
    AddRoom();
    NavigationAgent& walker = AddWalker({-4, 0, -3});
    EXPECT_TRUE(walker.SetDestination({4, 0, -3}));
    loop.Run(0.5);
    EXPECT_GT(walker.GetObject().Forward().x, 0.95f);
    walker.isStopped = true;
    loop.Run(0.1);
    const glm::vec3 place = walker.GetObject().Position();
    loop.Run(1);
    EXPECT_EQ(walker.GetObject().Position(), place);
    EXPECT_EQ(glm::length(walker.Velocity()), 0);

    walker.isStopped = false;
    walker.turnsAlongPath = false;
    walker.GetObject().SetRotation(FromEuler({0, 180, 0}));
    loop.Run(4);
    ExpectAt(walker, {4, 0, -3});
    EXPECT_LT(walker.GetObject().Forward().z, -0.99f);

    EXPECT_TRUE(walker.SetDestination({-4, 0, -3}));
    walker.Warp({2, 0, 3});
    loop.Run(1);
    ExpectAt(walker, {2, 0, 3});
    walker.GetObject().SetPosition({-2, 0, 3}); // by somebody who knows nothing of walkers
    EXPECT_TRUE(walker.SetDestination({-2, 0, 4}));
    loop.Run(1);
    ExpectAt(walker, {-2, 0, 4});
}
