/*
 * Plays sounds through a real SDL mixer on a driver without hardware and measures the finished
 * mix. The mixer calls Listen with each buffer, which keeps the loudest sample of either side and
 * counts buffers; Hear steps the game by a frame, lets older buffers pass and reads the peaks of
 * fresh ones. Two clocks are at work: the game's time moves only when the loop is stepped, while
 * the mixer runs in real time on a thread of its own. Some tests go through Sound, others use the
 * channels of the device directly.
 */
#include "engine/core/log.h"
#include "engine/device/app_focus.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_device.h"
#include "engine/sound/sound_listener.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <atomic>
#include <gtest/gtest.h>

using Names = std::vector<std::string>;

// Listens to what would go to the loudspeakers.
class SoundDeviceTest : public testing::Test
{
protected:
    SoundDeviceTest()
    {
        // Must be set before the device opens, as SDL reads it then. The 1 overwrites what an
        // earlier test left there.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        device = SoundDevice::Open();
        Mix_SetPostMix(&SoundDeviceTest::Listen, this);
    }
    // The body runs while the members still exist, so the mixer lets go of this object before the
    // device closes. The focus is shared by the whole program and is given back for the next test.
    ~SoundDeviceTest() override
    {
        Mix_SetPostMix(nullptr, nullptr); // the mixer would keep it for the next device
        AppFocus::Set(true);
    }

    // Runs on the mixer's thread, hence the atomics. The samples are 16 bits wide with left and
    // right in turn, so size / 2 is their number and i % 2 the side.
    static void Listen(void* test, Uint8* bytes, int size)
    {
        auto& self = *static_cast<SoundDeviceTest*>(test);
        auto samples = reinterpret_cast<const std::int16_t*>(bytes);
        for (int i = 0; i < size / 2; ++i)
            if (std::abs(samples[i]) > self.loudest[i % 2])
                self.loudest[i % 2] = std::abs(samples[i]);
        ++self.buffers;
    }

    // How loud it is on the left and on the right, a moment after the next frame.
    glm::ivec2 Hear()
    {
        // Brings changes of volume, focus or place to the device. The three buffers after it clear
        // out what was mixed before, and only then do the peaks start again from zero.
        loop.Step(1.0 / 60);
        WaitForBuffers(3);
        for (std::atomic<int>& side : loudest)
            side = 0;
        WaitForBuffers(2);
        return {loudest[0].load(), loudest[1].load()};
    }

    // Waits in real time and needs an open device: without one no buffer comes and it would not
    // return.
    void WaitForBuffers(int count)
    {
        for (int last = buffers + count; buffers < last;)
            SDL_Delay(5);
    }

    const glm::ivec2 silence{0, 0};
    std::atomic<int> loudest[2]{};
    std::atomic<int> buffers = 0;
    Log::Capture log;
    // Declared before the loop and the world, so it is destroyed after them.
    std::unique_ptr<SoundDevice> device;
    FrameLoop loop;
    World world;
};

TEST_F(SoundDeviceTest, IsHeardWhileItPlaysAndThePlayerIsHere)
{
    ASSERT_TRUE(device);
    EXPECT_EQ(Hear(), silence);
    Sound::Play("Music_Splash", {.startTime = 4});
    const glm::ivec2 full = Hear();
    // Far above nothing but well below the 32767 of a full sample; how loud the piece is exactly
    // doesn't matter.
    EXPECT_GT(full.x, 500);
    EXPECT_GT(full.y, 500);

    Sound::SetCategoryVolume("Music", 0);
    EXPECT_EQ(Hear(), silence);
    Sound::SetCategoryVolume("Music", 1);
    EXPECT_NE(Hear(), silence);
    AppFocus::Set(false);
    EXPECT_EQ(Hear(), silence);
    AppFocus::Set(true);
    EXPECT_NE(Hear(), silence);
    Sound::Stop("Music_Splash");
    EXPECT_EQ(Hear(), silence);
}

// The game starts, and he looks at another window.
TEST_F(SoundDeviceTest, WhatBeginsWhileHeIsAwayWaitsForHim)
{
    AppFocus::Set(false);
    Sound::Play("Music_Splash", {.startTime = 4});
    // Its delay of one second must not run down while he is away, though the game goes on for 10
    // seconds. Half a second after his return it is still waiting, which counts as playing; 3
    // seconds later it is over.
    Ref<Playback> till = Sound::Play("UI_Purchase", {.delay = 1});
    loop.Run(10);
    EXPECT_EQ(Hear(), silence);
    AppFocus::Set(true);
    EXPECT_NE(Hear(), silence);
    loop.Run(0.5);
    EXPECT_TRUE(till->IsPlaying()) << "also what is short";
    loop.Run(3);
    EXPECT_FALSE(till->IsPlaying());
}

TEST_F(SoundDeviceTest, WhatSeveralHushComesBackWithTheLast)
{
    const SceneObject &map = world.NewObject("map"), &commercial = world.NewObject("commercial");
    // The 1.1 seconds let the change of volume finish before it is measured.
    auto hear = [&](const SceneObject& by, bool hushed)
    {
        Sound::Hush("Ambiences", by, hushed);
        loop.Run(1.1);
        return Hear();
    };
    Sound::Play("AMB_City_Rain");
    EXPECT_EQ(hear(map, true), silence);
    EXPECT_EQ(hear(commercial, true), silence);
    // The commercial has let go, but the map still holds the category down.
    EXPECT_EQ(hear(commercial, false), silence);
    EXPECT_NE(hear(map, false), silence);
}

TEST_F(SoundDeviceTest, VolumesFollowButNeverMakeLouder)
{
    Sound::Play("AMB_City_Rain", {.volume = 3});
    // The peaks come from different stretches of the rain, so the comparisons below leave a wide
    // margin.
    const int full = Hear().x;
    Sound::SetCategoryVolume("Ambiences", 0.4f);
    EXPECT_LT(Hear().x, full * 0.7f);
    // A hundred must count as no more than full volume.
    Sound::SetCategoryVolume("Ambiences", 100);
    EXPECT_LT(Hear().x, full * 1.5f);
    Sound::Find("AMB_City_Rain")->volume = 0.1f;
    EXPECT_LT(Hear().x, full * 0.6f);
}

TEST_F(SoundDeviceTest, OneMayLeadOverToTheNext)
{
    // The start is measured early in a rise of one second, when little of it is there; a second
    // later it is complete.
    Sound::Find("AMB_City_Rain")->rise = 1;
    Sound::Play("AMB_City_Rain");
    const int first = Hear().x;
    loop.Run(1);
    EXPECT_GT(Hear().x, first * 4);
}

TEST_F(SoundDeviceTest, IsHeardWhereItIs)
{
    Sound::Find("AMB_City_Rain")->maxDistance = 10;
    SceneObject& gutter = world.NewObject("gutter");
    gutter.SetPosition({-4, 0, 0});
    // It plays without a listener but isn't heard. The one added next hears it without its being
    // started again, and the move to the other side is followed as well.
    Sound::PlayAt("AMB_City_Rain", &gutter);
    EXPECT_EQ(Hear(), silence);
    world.NewObject("head").Add<SoundListener>();
    const glm::ivec2 left = Hear();
    EXPECT_GT(left.x, left.y * 3 / 2);
    gutter.SetPosition({4, 0, 0});
    const glm::ivec2 right = Hear();
    EXPECT_GT(right.y, right.x * 3 / 2);
}

TEST_F(SoundDeviceTest, ALoopGoesRoundWhereverItStarts)
{
    const SoundClip& rain = *SoundClip::Find("rain");
    // Starts 0.05 seconds before the end, so the rest is over before Hear begins to measure. Only
    // a loop has anything left to give then.
    const int once = device->Start(rain, rain.Length() - 0.05, false, 1, 1);
    EXPECT_EQ(Hear(), silence);
    device->Stop(once);
    device->Start(rain, rain.Length() - 0.05, true, 1, 1);
    EXPECT_NE(Hear(), silence);
}

TEST_F(SoundDeviceTest, WhatHasANextPieceDoesntBeginAgainBeforeIt)
{
    SoundItem& item = *Sound::Find("UI_In");
    item.loop = true;
    // With one clip the device may repeat it on its own. With two the game has to choose the next,
    // and as its time hardly moves here, the device must fall silent after the first rather than
    // repeat it.
    for (const Names& clips : {Names{"tap1"}, {"tap1", "tap2"}})
    {
        item.clips = clips;
        Ref<Playback> playback = Sound::Play("UI_In");
        loop.Step(0.001);
        SDL_Delay(Uint32(playback->Clip()->Length() * 1000) + 100); // the game's time stands still
        EXPECT_EQ(Hear() == silence, clips.size() > 1);
        playback->Stop();
        loop.Run(1);
    }
}

TEST_F(SoundDeviceTest, TooManySoundsLeaveTheOthersAlone)
{
    const SoundClip& tap = *SoundClip::Find("tap1");
    int started = 0;
    // A negative channel means that none is free. The 1000 only keeps the test from running on if
    // there were no limit.
    while (started < 1000 && device->Start(tap, 0, true, 0.1f, 0.1f) >= 0)
        ++started;
    EXPECT_LT(started, 1000);
    // The game still treats it as playing, for as long as it would have lasted.
    Ref<Playback> unheard = Sound::Play("UI_In");
    loop.Run(0.1);
    EXPECT_TRUE(unheard->IsPlaying());
}

TEST_F(SoundDeviceTest, WhatHasFadedOutMakesRoom)
{
    for (int i = 0; i < 200; ++i)
    {
        const int channel = device->Start(*SoundClip::Find("rain"), 0, true, 1, 1);
        // Already silent when stopped, so its channel must be free at once; channels held any
        // longer would pile up over the rounds.
        ASSERT_GE(channel, 0) << i;
        device->SetVolume(channel, 0, 0);
        device->Stop(channel);
    }
}

TEST_F(SoundDeviceTest, AMachineWithoutLoudspeakersIsNoProblem)
{
    // The dummy device has to be closed before another driver can be tried.
    device.reset();
    setenv("SDL_AUDIODRIVER", "alsa", 1);
    setenv("ALSA_CONFIG_PATH", "/dev/null", 1); // no card, whatever this machine has
    testing::internal::CaptureStderr();
    EXPECT_FALSE(SoundDevice::Open());
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    // One line of information and nothing else: no warning, and nothing from the libraries on
    // stderr.
    EXPECT_EQ(log.Count(Severity::Info), 1);
    EXPECT_EQ(log.Lines().size(), 1u);
    // Sounds still keep their time without a device. Hear can't be used here, as no buffers come.
    Sound::Play("UI_In");
    loop.Run(0.1);
    EXPECT_TRUE(Sound::IsPlaying("UI_In"));
}
