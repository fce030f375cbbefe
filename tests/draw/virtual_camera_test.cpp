/*
 * Checks how virtual cameras move the real one, which is the eye of these tests. A test adds
 * virtual cameras, and people or groups to follow, lets the frame loop run for a while and then
 * looks where the eye stands, how large its size is or where it sees things. The screen size is
 * shared state that framing depends on, so the fixture sets it before a test and puts it back
 * afterwards.
 */
#include "engine/draw/virtual_camera.h"

#include "engine/loop/frame_loop.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/screen.h"

#include <gtest/gtest.h>

class VirtualCameraTest : public testing::Test
{
protected:
    VirtualCameraTest()
    {
        Screen::SetSize({1280, 720});
        eye = &world.NewObject("Eye").Add<Camera>();
        eye->GetObject().tag = "MainCamera";
        eye->orthographic = true;
    }
    ~VirtualCameraTest() override { Screen::SetSize({1280, 720}); }

    VirtualCamera& AddCamera(int priority, glm::vec3 place)
    {
        SceneObject& object = world.NewObject("Virtual");
        object.SetPosition(place);
        auto& camera = object.Add<VirtualCamera>();
        camera.priority = priority;
        return camera;
    }
    SceneObject& AddSomebody(glm::vec3 place)
    {
        SceneObject& object = world.NewObject("Somebody");
        object.SetPosition(place);
        return object;
    }
    void ExpectEyeAt(glm::vec3 place, float tolerance = 0.001f)
    {
        const glm::vec3 at = eye->GetObject().Position();
        EXPECT_NEAR(glm::distance(at, place), 0, tolerance) << at.x << ", " << at.y << ", " << at.z;
    }

    FrameLoop loop;
    World world;
    Camera* eye;
};

TEST_F(VirtualCameraTest, TheHighestPriorityTakesOverWithinHalfASecond)
{
    AddCamera(0, {10, 0, 0}).size = 4;
    loop.Run(0.02);
    ExpectEyeAt({10, 0, 0}); // the first one is there at once
    VirtualCamera& other = AddCamera(-1, {0, 0, 10});
    loop.Run(1);
    ExpectEyeAt({10, 0, 0});

    // After 0.25 of the 0.5 seconds the eye is halfway: between (10, 0, 0) and (0, 0, 10) that is
    // (5, 0, 5), and between the sizes 4 and 8 it is 6.
    other.priority = 10;
    other.size = 8;
    loop.Run(0.25);
    ExpectEyeAt({5, 0, 5}, 0.5f);
    EXPECT_NEAR(eye->size, 6, 0.3f);
    loop.Run(0.3);
    ExpectEyeAt({0, 0, 10});
    EXPECT_FLOAT_EQ(eye->size, 8);

    other.GetObject().SetActive(false); // soft as well
    // The move starts slowly: a fifth of the time at even speed would lead to (2, 0, 8), which is
    // farther from (1, 0, 9) than the tolerance allows.
    loop.Run(0.1);
    ExpectEyeAt({1, 0, 9}, 0.5f);
    loop.Run(0.5);
    ExpectEyeAt({10, 0, 0});
}

// Whoever is in the group is in the free part of the picture, on any screen and with either kind of camera.
TEST_F(VirtualCameraTest, AGroupIsFramedBesideTheBars)
{
    std::vector<SceneObject*> people;
    for (const glm::vec3 place : {glm::vec3(-4, 0, -6), {4, 0, -6}, {-4, 0, 6}, {5, 0, 5}, {0, 0, 0}})
        people.push_back(&AddSomebody(place));
    auto& group = world.NewObject("Group").Add<CameraTargetGroup>();
    for (SceneObject* one : people)
        group.AddMember(*one, 1, 0.5f);
    VirtualCamera& camera = AddCamera(0, {0, 0, 0});
    camera.GetObject().SetRotation(FromEuler({35, -45, 0}));
    camera.follow = &group.GetObject();
    camera.size = 3;
    camera.paddingTop = 0.1f;
    camera.paddingBottom = 0.25f;
    camera.paddingSides = 0.05f;

    for (const bool orthographic : {true, false})
        for (const glm::vec2 screen : {glm::vec2(1280, 720), {960, 720}, {1680, 720}, {500, 900}})
        {
            SCOPED_TRACE(screen.x);
            Screen::SetSize(screen);
            eye->orthographic = orthographic;
            loop.Run(3);
            glm::vec2 low(1), high(0);
            for (const SceneObject* one : people)
            {
                const glm::vec3 seen = eye->WorldToViewport(one->Position());
                EXPECT_GT(seen.z, eye->near);
                low = glm::min(low, glm::vec2(seen));
                high = glm::max(high, glm::vec2(seen));
            }
            EXPECT_GT(low.x, 0.05f);
            EXPECT_LT(high.x, 0.95f);
            EXPECT_GT(low.y, 0.25f);
            EXPECT_LT(high.y, 0.9f);
            // The bars leave 1 - 2 * 0.05 = 0.9 of the width and 1 - 0.1 - 0.25 = 0.65 of the
            // height. The group has to fill more than 55% of one of them, or a camera that is
            // simply far off would pass.
            EXPECT_GT(std::max((high.x - low.x) / 0.9f, (high.y - low.y) / 0.65f), 0.55f) << "too far away";
        }
}

TEST_F(VirtualCameraTest, FollowsSoftlyAndNeverTooNear)
{
    SceneObject& one = AddSomebody({0, 0, 0});
    SceneObject& other = AddSomebody({20, 0, 0});
    auto& group = world.NewObject("Group").Add<CameraTargetGroup>();
    group.AddMember(one, 1, 0);
    group.AddMember(other, 1, 0);
    VirtualCamera& camera = AddCamera(0, {0, 0, 0});
    camera.follow = &group.GetObject();
    camera.distance = 10;
    camera.size = 2;
    loop.Run(0.02);
    ExpectEyeAt({10, 0, -10});
    // Half the group's width is 10, and size is half the height of the picture, so 16:9 makes it
    // 10 / 1.78 = 5.6. The camera's own size of 2 is the lower limit.
    EXPECT_NEAR(eye->size, 10 / (1280 / 720.0f), 0.01f);

    other.SetActive(false);
    loop.Run(0.1);
    EXPECT_GT(eye->GetObject().Position().x, 5);
    EXPECT_LT(eye->GetObject().Position().x, 9);
    loop.Run(3);
    ExpectEyeAt({0, 0, -10}, 0.01f);
    EXPECT_NEAR(eye->size, 2, 0.01f);

    // An average over nobody would be a division by zero, and its NaN would reach the eye's
    // position.
    one.DestroyNow(); // nobody is left
    loop.Run(1);
    EXPECT_FALSE(glm::any(glm::isnan(eye->GetObject().Position())));
}

TEST_F(VirtualCameraTest, TremblesByAFewPixels)
{
    VirtualCamera& camera = AddCamera(0, {0, 0, -10});
    float farthest = 0;
    auto tremble = [&](float noise)
    {
        camera.noise = noise;
        farthest = 0;
        for (int i = 0; i < 60; i++)
        {
            loop.Step(1 / 60.0);
            farthest = std::max(farthest, glm::distance(*eye->WorldToScreen({0, 0, 0}), glm::vec2(640, 360)));
        }
        return farthest;
    };
    EXPECT_EQ(tremble(0), 0);
    EXPECT_NEAR(tremble(1), 4.5f, 2);
    EXPECT_LT(tremble(0), 0.01f);
}
