/*
 * Plays a small scene whose figures go through numbered animator states, and checks that a shake
 * or a button starts it again from the first. The second test paints a colour ramp, compares its
 * bytes and saves it to a file.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/input.h"
#include "game/devtools/previs/previs.h"
#include "game/devtools/previs/ramp_asset.h"

#include <functional>
#include <gtest/gtest.h>

TEST(PrevisTest, EverybodyDoesHisPartAndBeginsAgain)
{
    FrameLoop loop;
    World world;
    // Stands before the loading, so that warnings from the scene file count too.
    Log::Capture log;
    world.LoadSceneFile("tests/scenes/previs.json").Forget();
    loop.Run(0.1);
    Animator& waiter = world.FindObject("Waiter")->Need<Animator>();
    auto part = [&] { return waiter.CurrentState().state->name; };
    EXPECT_EQ(part(), "0");
    EXPECT_EQ(waiter.GetObject().Need<PrevisSettings>().GetKeyframe(0).clip, "Walk");
    loop.Run(20);
    EXPECT_EQ(part(), "3") << "he stays in the last one";

    const auto shake = [&] { Input::Accelerate({2, 1.1f, 0}); };
    const auto press = [&] { world.FindObject("Again")->Need<Button>().Click(); };
    for (const std::function<void()>& begin : {std::function<void()>(shake), std::function<void()>(press)})
    {
        begin();
        loop.Run(0.1);
        // Puts the device back to rest with gravity alone; otherwise the shake would still be
        // there while the parts run.
        Input::Accelerate({0, -1, 0});
        EXPECT_EQ(part(), "0");
        loop.Run(20);
        EXPECT_EQ(part(), "3");
    }
    EXPECT_EQ(log.Text(Severity::Warning), "");
}

TEST(RampAssetTest, TheGradientRunsUpOrToTheRight)
{
    RampAsset ramp;
    ramp.gradient = {.colors = {{0, {1, 0, 0}}, {1, {0, 0, 1}}}, .alphas = {}};
    ramp.size = 3;
    // Four bytes a pixel. The middle one is half red and half blue, 127.5 rounded up to 128.
    const std::vector<std::uint8_t> toTheRight = {255, 0, 0, 255, 128, 0, 128, 255, 0, 0, 255, 255};
    EXPECT_EQ(ramp.Paint().size, glm::ivec2(3, 1));
    EXPECT_EQ(ramp.Paint().bytes, toTheRight);
    ramp.up = true;
    EXPECT_EQ(ramp.Paint().size, glm::ivec2(1, 3));
    EXPECT_EQ(ramp.Paint().At(0, 2)[0], 255) << "it begins at the lower end";

    const std::string file = testing::TempDir() + "ramp.png";
    EXPECT_TRUE(ramp.Save(file));
    // Another size makes an overwritten file show: it would be 8 pixels high, while the kept one
    // has 3.
    ramp.size = 8;
    ramp.overwriteExisting = false;
    EXPECT_FALSE(ramp.Save(file));
    EXPECT_EQ(LoadPng(file).size, glm::ivec2(1, 3));
}
