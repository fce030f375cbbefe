/*
 * Loads the street corner scene into a bare world and loop, waits for its city ambience, honks the
 * car and expects exactly these two sounds in order.
 */
#include "engine/loop/frame_loop.h"
#include "engine/scene/animator.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"

#include <gtest/gtest.h>

TEST(CornerSounds, TheStreetCornerIsHeard)
{
    FrameLoop loop;
    World world;
    Sound::Capture sounds;
    world.LoadSceneFile(SOURCE_FOLDER "/tests/scenes/corner.json").Forget();
    loop.Run(1);
    EXPECT_TRUE(Sound::IsPlaying("AMB_City"));
    world.FindObject("Car")->Need<Animator>().Trigger("Honk");
    loop.Run(0.2);
    EXPECT_EQ(sounds.Played(), (std::vector<std::string>{"AMB_City", "Car_Horn"}));
}
