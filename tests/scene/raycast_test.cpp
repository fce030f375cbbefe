/*
 * Checks which box a ray meets first and where, with results that can be worked out by hand. The
 * fixture places named boxes in a world and turns points between 0 and 1 into rays through its
 * camera. Other tests shoot rays from a given origin, or through a flat projection onto the
 * ground.
 */
#include "engine/loop/frame_loop.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"

#include <glm/gtc/matrix_transform.hpp>
#include <gtest/gtest.h>

class RaycastTest : public testing::Test
{
protected:
    BoxCollider& Box(const char* name, glm::vec3 position)
    {
        SceneObject& object = world.NewObject(name);
        object.SetPosition(position);
        return object.Add<BoxCollider>();
    }
    std::string Hit(glm::vec2 point, int mask = Layers::everything) const
    {
        std::optional<RayHit> pick = Raycast(Ray::Through(camera, point), mask);
        return pick ? pick->object->name : "";
    }

    FrameLoop loop;
    World world;
    // At (0, 0, -10), looking along z.
    glm::mat4 view = glm::translate(glm::mat4(1), glm::vec3(0, 0, 10));
    // Reads view, so it must be declared after it. Changing view later leaves this matrix as it
    // is. At z = 0, 10 ahead, the picture reaches 10 up and 20 sideways.
    glm::mat4 camera = glm::perspectiveLH_NO(glm::radians(90.0f), 2.0f, 0.1f, 100.0f) * view;
};

TEST_F(RaycastTest, TheNearestOnTheLayersCounts)
{
    BoxCollider& far = Box("far", {0, 0, 5});
    BoxCollider& near = Box("near", {0, 0, 0});
    Box("side", {10, 5, 0});
    EXPECT_EQ(Hit({0.5f, 0.5f}), "near");
    // Halfway from the centre to the edges: 10 to the right and 5 up at z = 0, where "side"
    // stands.
    EXPECT_EQ(Hit({0.75f, 0.75f}), "side");
    EXPECT_EQ(Hit({0.25f, 0.75f}), "");
    near.GetObject().SetLayer(Layers::Number("Building"));
    EXPECT_EQ(Hit({0.5f, 0.5f}, ~Layers::Mask("Building")), "far");
    near.SetEnabled(false);
    EXPECT_EQ(Hit({0.5f, 0.5f}), "far");
    far.GetObject().DestroyNow();
    EXPECT_EQ(Hit({0.5f, 0.5f}), "");
}

TEST_F(RaycastTest, BoxesFollowTheirObjects)
{
    BoxCollider& box = Box("box", {0, 0, 0});
    box.center = {0, 1, 0};
    box.size = {2, 2, 4};
    box.GetObject().SetLocalScale(glm::vec3(2));
    box.GetObject().SetLocalRotation(FromEuler({0, 90, 0}));
    // The centre (0, 1, 0) doubles to (0, 2, 0). The size doubles to (4, 4, 8), and the quarter
    // turn swaps x and z. The near face is then at z = -2, 8 away from a ray starting at z = -10.
    Bounds bounds = box.WorldBounds();
    EXPECT_NEAR(glm::distance(bounds.Center(), glm::vec3(0, 2, 0)), 0, 1e-5);
    EXPECT_NEAR(glm::distance(bounds.Size(), glm::vec3(8, 4, 4)), 0, 1e-5);
    std::optional<RayHit> pick = Raycast({{3, 1, -10}, {0, 0, 1}});
    ASSERT_TRUE(pick);
    EXPECT_NEAR(pick->distance, 8, 1e-5);
    EXPECT_NEAR(pick->point.z, -2, 1e-5);
    EXPECT_FALSE(Raycast({{3, 1, 0}, {0, 0, 1}})); // it starts inside
    EXPECT_FALSE(Raycast({{3, 1, 10}, {0, 0, 1}}));
}

TEST_F(RaycastTest, FlatCamerasSeeAlongParallelRays)
{
    view = glm::lookAtLH(glm::vec3(0, 10, -10), glm::vec3(0), glm::vec3(0, 1, 0));
    glm::mat4 flat = glm::orthoLH_NO(-8.0f, 8.0f, -4.0f, 4.0f, 0.0f, 100.0f) * view;
    // The picture is 16 wide, so 0.75 lies 4 to the right of its middle.
    std::optional<glm::vec3> ground = Ray::Through(flat, {0.75f, 0.5f}).IntersectGround();
    ASSERT_TRUE(ground);
    EXPECT_NEAR(glm::distance(*ground, glm::vec3(4, 0, 0)), 0, 1e-4);
    EXPECT_FALSE(Ray::Through(camera, {0.5f, 0.5f}).IntersectGround(-1)); // runs along it
    EXPECT_FALSE(Ray::Through(camera, {0.5f, 0.9f}).IntersectGround(-1)); // looks up
}
