#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_listener.h"
#include "engine/sound/sound_source.h"

#include <gtest/gtest.h>
#include <map>

using Names = std::vector<std::string>;

// Without a device: what is checked here holds on a machine without loudspeakers.
class SoundTest : public testing::Test
{
protected:
    FrameLoop loop;
    World world;
    Log::Capture log;
};

TEST_F(SoundTest, PlaysForItsLengthAfterItsDelay)
{
    const double length = SoundClip::Find("reward")->Length();
    Time::SetScale(0); // the game may stand still, sounds don't
    ASSERT_TRUE(Sound::Play("UI_Purchase", {.delay = 1}));
    Ref<Playback> reward = Sound::Play("PNL_PnlClaimReward", {.startTime = 0.5});
    Sound::Play("Music_City");
    EXPECT_EQ(Sound::CountPlaying("UI"), 2);
    loop.Run(length - 0.6);
    EXPECT_TRUE(reward->IsPlaying());
    loop.Run(0.2);
    EXPECT_FALSE(reward->IsPlaying());
    EXPECT_TRUE(Sound::IsPlaying("UI_Purchase"));
    loop.Run(100);
    EXPECT_FALSE(Sound::IsPlaying("UI_Purchase"));
    EXPECT_TRUE(Sound::IsPlaying("Music_City"));
}

TEST_F(SoundTest, WhatFadesOutMakesRoomForTheNext)
{
    Sound::Play("Music_City");
    loop.Run(1);
    Sound::Stop("Music_City", 3);
    EXPECT_FALSE(Sound::IsPlaying("Music_City"));
    EXPECT_EQ(Sound::CountPlaying("Music"), 0);
    Ref<Playback> again = Sound::Play("Music_City");
    loop.Run(10);
    EXPECT_TRUE(again->IsPlaying());
    Sound::StopCategory("Music");
    EXPECT_FALSE(again->IsPlaying());
}

TEST_F(SoundTest, EqualSoundsAtOneMomentAreOne)
{
    for (int i = 0; i < 22; ++i)
        EXPECT_TRUE(Sound::Play("SETTING_SwitchOn"));
    EXPECT_EQ(Sound::CountPlaying("UI"), 1);
    loop.Run(0.1);
    Sound::Play("SETTING_SwitchOn");
    Sound::Play("SETTING_SwitchOff");
    EXPECT_EQ(Sound::CountPlaying("UI"), 3);
}

TEST_F(SoundTest, UnknownNamesAreHarmless)
{
    EXPECT_FALSE(Sound::Play("SEL_NoSuchBar"));
    EXPECT_FALSE(Sound::Play("SEL_NoSuchBar"));
    EXPECT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(log.Has(Severity::Warning, "There is no sound 'SEL_NoSuchBar'"));
    Sound::Stop("SEL_NoSuchBar", 2);
    Sound::StopCategory("Nothing", 2);
    EXPECT_FALSE(Sound::IsPlaying("SEL_NoSuchBar"));
    EXPECT_FALSE(Sound::Find("SEL_NoSuchBar"));
    EXPECT_EQ(Sound::CategoryVolume("Nothing"), 1);
    EXPECT_EQ(log.Lines().size(), 1u);
}

TEST_F(SoundTest, RequestsAreWrittenDown)
{
    Sound::Capture sounds;
    SceneObject& bar = world.NewObject("Bar");
    Sound::Play("Music_City", {.volume = 3});
    Sound::Play("UI_In", {.delay = 0.5, .startTime = 0.25, .requester = "PNL_HUD"});
    Sound::PlayAt("NoSuchSound", &bar);
    Sound::Stop("Music_City", 3);
    Sound::Stop("UI_In");
    Sound::SetCategoryVolume("SFX", 0.5f);
    EXPECT_EQ(sounds.Requests(), (Names{"Play Music_City, volume 3", "Play UI_In, delay 0.5, start 0.25, for PNL_HUD",
                                        "Play NoSuchSound, at Bar", "Stop Music_City, fade 3", "Stop UI_In",
                                        "SetCategoryVolume SFX, 0.5"}));
    EXPECT_EQ(sounds.Played(), (Names{"Music_City", "UI_In", "NoSuchSound"}));
}

TEST_F(SoundTest, PlacedSoundsNeedAListener)
{
    EXPECT_FALSE(Sound::PlayAt("UI_In", nullptr));
    SceneObject& head = world.NewObject("head");
    SoundListener& ears = head.Add<SoundListener>();
    head.SetPosition({100, 0, 0});
    EXPECT_TRUE(Sound::PlayAt("UI_In", nullptr));

    EXPECT_EQ(ears.Volumes({100, 0, 0}, 10), glm::vec2(1));
    EXPECT_EQ(ears.Volumes({100, 0, 10}, 10), glm::vec2(0));
    const glm::vec2 right = ears.Volumes({105, 0, 0}, 10), left = ears.Volumes({95, 0, 0}, 10);
    EXPECT_GT(right.y, right.x * 2);
    EXPECT_EQ(left, glm::vec2(right.y, right.x));

    SoundListener& next = world.NewObject("next scene").Add<SoundListener>();
    ears.SetEnabled(false);
    EXPECT_EQ(SoundListener::Current(), &next);
}

TEST_F(SoundTest, ASourceFallsSilentWithItsObject)
{
    SceneObject& gramophone = world.NewObject("gramophone");
    SoundSource& source = gramophone.Add<SoundSource>();
    source.item = "Music_City";
    source.Play();
    loop.Run(1);
    EXPECT_TRUE(source.IsPlaying());
    gramophone.SetActive(false);
    EXPECT_FALSE(Sound::IsPlaying("Music_City"));

    // One that was only asked to play somewhere goes with the place too, but a short one is heard to its end.
    SceneObject& car = world.NewObject("car");
    Ref<Playback> rain = Sound::PlayAt("AMB_City_Rain", &car), horn = Sound::PlayAt("Car_Horn", &car);
    car.Destroy();
    loop.Run(0.2);
    EXPECT_FALSE(rain->IsPlaying());
    EXPECT_TRUE(horn->IsPlaying());
}

// What clicks, cracks or is missing would be heard again and again.
TEST_F(SoundTest, ShippedSoundsAreClean)
{
    std::map<std::string, bool> loops;
    for (const std::string& file : Content::List("sounds", ".json"))
    {
        const Json content = Content::ReadJson(file);
        for (const auto& [category, items] : content.All())
            for (const auto& [name, json] : items.All())
                for (const std::string& clip : Sound::Find(name)->clips)
                    loops[clip] |= Sound::Find(name)->loop;
    }
    ASSERT_GT(loops.size(), 30u);
    for (const auto& [name, isLoop] : loops)
    {
        SCOPED_TRACE(name);
        const SoundClip* clip = SoundClip::Find(name);
        ASSERT_TRUE(clip);
        const auto frames = clip->Frames();
        int loudest = 0, steepest = 0;
        for (size_t i = 1; i < frames.size(); ++i)
        {
            loudest = std::max(loudest, std::abs(frames[i][0]));
            steepest = std::max(steepest, std::abs(frames[i][0] - frames[i - 1][0]));
        }
        EXPECT_GT(loudest, 1000);
        EXPECT_LT(loudest, 20000);
        if (isLoop)
            EXPECT_LE(std::abs(frames.front()[0] - frames.back()[0]), steepest);
        else
            EXPECT_LT(std::abs(frames.back()[0]), 60);
    }
    EXPECT_TRUE(log.Lines().empty()) << log.Lines()[0].text;
}
