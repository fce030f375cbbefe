/*
 * Checks how a canvas is placed by a camera: filling its view in Camera mode, or standing in the
 * scene as a signboard in World mode. The fixture makes a camera ten units before the origin,
 * hands it to the canvas and adds a panel near the upper right corner. The tests then change the
 * mode, the camera or the parent, and ask Seen for the pixels that the panel covers and
 * Pointer::Raycast for what a finger would meet there.
 */
#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "tests/ui_engine/canvas_fixture.h"

#include <glm/ext/matrix_clip_space.hpp>

// Looks from (0, 0, -10) along z.
class TestCamera : public Component, public CanvasCamera
{
public:
    static void Describe(Class<TestCamera>& c);

    glm::mat4 ViewProjection() const override
    {
        // The aspect of 2 matches the fixture's screen of 1000 x 500, so a canvas of that size
        // fills the view without distortion.
        return glm::perspectiveLH(glm::radians(60.0f), 2.0f, 1.0f, 100.0f) * glm::inverse(GetObject().WorldMatrix());
    }
    int LayerMask() const override { return -1; }
    float Order() const override { return 0; }
};

DESCRIBE(TestCamera)
{
    c.Extends<Component>();
}

class CameraTest : public CanvasTest
{
protected:
    CameraTest()
    {
        camera = &world.NewObject("camera").Add<TestCamera>();
        camera->GetObject().SetPosition({0, 0, -10});
        canvas->camera = camera;
        Add(R"({"rect": {"at": "top right", "size": [100, 50], "offset": [-10, -20]}, "Image": {}})");
    }
    TestCamera* camera;
};

TEST_F(CameraTest, ACanvasFillsTheViewOfItsCameraWhereverThatLooks)
{
    canvas->mode = CanvasMode::Camera;
    EXPECT_EQ(Seen("panel"), (std::vector{890, 430, 100, 50}));
    camera->GetObject().SetRotation(FromEuler({30, 70, 10}));
    EXPECT_EQ(Seen("panel"), (std::vector{890, 430, 100, 50}));
    EXPECT_EQ(Pointer::Raycast({895, 435}).size(), 1u);
    EXPECT_EQ(Pointer::Raycast({885, 435}).size(), 0u);
    // The camera's near plane is one unit away, so the canvas has to lie more than that ahead of
    // it, measured along its own direction after the turn.
    glm::vec3 onScreen = canvas->GetObject().Position();
    EXPECT_GT(glm::dot(onScreen - camera->GetObject().Position(), camera->GetObject().Forward()), 1);
}

TEST_F(CameraTest, WhatFilledTheViewOfACameraGoesWithIt)
{
    canvas->mode = CanvasMode::Camera;
    EXPECT_EQ(Pointer::Raycast({895, 435}).size(), 1u);
    camera->GetObject().DestroyNow();
    loop.Run(0.1);
    EXPECT_EQ(Pointer::Raycast({895, 435}).size(), 0u);
}

TEST_F(CameraTest, ASignboardStandsInTheWorld)
{
    canvas->mode = CanvasMode::World;
    canvas->GetRect().SetSize({200, 100});
    canvas->GetObject().SetLocal({.position = {0, 0, 0}, .scale = glm::vec3(0.02f)}); // four units wide
    std::vector<int> seen = Seen("panel");
    // The panel is 100 * 0.02 = 2 units wide and 10 units away. Half the screen, 250 pixels, spans
    // 30 degrees, so it is seen 2 / 10 * 250 / tan(30°), or about 87 pixels, wide.
    EXPECT_NEAR(seen[2], 100 * 0.02f / 10 * 250 / std::tan(glm::radians(30.0f)), 1);
    EXPECT_EQ(Pointer::Raycast({seen[0] + 5, seen[1] + 5}).size(), 1u);
    EXPECT_EQ(Pointer::Raycast({seen[0] - 5, seen[1] + 5}).size(), 0u);

    // What lies over the whole screen is nearer, whatever its order.
    Canvas& front = world.NewObject("front").Add<Canvas>();
    front.order = -5;
    front.GetObject().Add<Image>();
    EXPECT_EQ(Pointer::Raycast({seen[0] + 5, seen[1] + 5})[0].canvas, &front);
}

TEST_F(CameraTest, ACanvasFillsTheViewWhateverItsParentIs)
{
    canvas->mode = CanvasMode::Camera;
    SceneObject& room = world.NewObject("room");
    // Moved, turned, scaled and mirrored at once: if any of this reached the canvas, the panel
    // would leave its place.
    room.SetLocal({.position = {3, 1, 2}, .rotation = FromEuler({10, 50, 0}), .scale = {-2, 2, 2}}); // mirrored
    canvas->GetObject().SetParent(&room);
    EXPECT_EQ(Seen("panel"), (std::vector{890, 430, 100, 50}));
    canvas->mode = CanvasMode::Screen;
    EXPECT_EQ(Seen("panel"), (std::vector{890, 430, 100, 50}));
}

TEST_F(CameraTest, TheNearestSignboardIsTouchedFirst)
{
    canvas->GetObject().SetActive(false);
    // Made in an order that is neither that of their distance nor its reverse. From the camera at
    // z = -10 they are 12, 7 and 15 units away.
    for (float z : {2.0f, -3.0f, 5.0f})
    {
        Canvas& board = world.NewObject(std::to_string(int(z))).Add<Canvas>();
        board.mode = CanvasMode::World;
        board.camera = camera;
        board.GetObject().Add<Image>();
        board.GetRect().SetSize({10, 10});
        board.GetObject().SetPosition({0, 0, z});
    }
    std::string touched;
    for (const Pointer::Hit& hit : Pointer::Raycast({500, 250}))
        touched += hit.object->name + " ";
    EXPECT_EQ(touched, "-3 2 5 ");
    // Between signboards the order counts before the distance, so the farthest one now comes
    // first.
    world.FindObject("5")->Need<Canvas>().order = 1;
    EXPECT_EQ(Pointer::Raycast({500, 250})[0].object->name, "5");
}

TEST_F(CameraTest, ASignboardThatNobodyCanTouchIsAnError)
{
    Log::Capture log;
    canvas->mode = CanvasMode::World;
    canvas->camera = nullptr;
    loop.Run(0.1);
    EXPECT_EQ(log.Count(Severity::Error), 1);
    EXPECT_TRUE(log.Has(Severity::Error, "canvas 'canvas'"));
}
