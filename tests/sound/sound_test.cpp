/*
 * Checks the bookkeeping of sounds with no device open: what counts as playing, for how long, and
 * what a second request for the same thing gives. The tests ask through Sound and let the frame
 * loop move time on, so a minute of music passes in a moment. A Playback stands for one running
 * request and can be asked later, even after its sound has ended. The last test leaves the game's
 * time aside and examines the clips that the sound lists name.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_listener.h"
#include "engine/sound/sound_player.h"
#include "engine/sound/sound_source.h"

#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <set>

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
    // Half a second is skipped, so length - 0.5 remains. The first run stops 0.1 before that end
    // and the second goes 0.1 past it.
    Ref<Playback> reward = Sound::Play("PNL_PnlClaimReward", {.startTime = 0.5});
    Sound::Play("Music_City");
    // The delayed one counts already, and the music belongs to another category.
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
    // From here on it no longer counts as playing, although it is fading for 3 seconds. The new
    // start falls into that fade and must outlive it.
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
    // Each request gets a playback, but they share a single one.
    for (int i = 0; i < 22; ++i)
        EXPECT_TRUE(Sound::Play("SETTING_SwitchOn"));
    EXPECT_EQ(Sound::CountPlaying("UI"), 1);
    loop.Run(0.1);
    Sound::Play("SETTING_SwitchOn");
    Sound::Play("SETTING_SwitchOff");
    // A tenth of a second later the same sound is a new one, and the third is a different sound.
    EXPECT_EQ(Sound::CountPlaying("UI"), 3);

    // Whoever asks for it: the louder one is heard.
    Sound::StopCategory("UI");
    // Different names can lead to the same sound. The louder request ends the quieter one, and a
    // later one in the same moment is given the louder one that already runs.
    Ref<Playback> quiet = Sound::Play("BUILDING_BuildingUnselected"), loud = Sound::Play("UI_Out");
    EXPECT_FALSE(quiet->IsPlaying());
    EXPECT_EQ(Sound::Play("CANVAS_CloseCanvas"), loud);
    // A playback with no volume can't stand in for a new request.
    Sound::SetCategoryVolume("UI", 0);
    EXPECT_NE(Sound::Play("BUILDING_BuildingUnselected"), loud) << "nobody hears that one";
}

TEST_F(SoundTest, ACooldownOutlastsAShortSound)
{
    const float cooldown = Sound::Find("BUILDING_UpgradeBuilding")->cooldown;
    std::set<Playback*> stamps;
    std::vector<Ref<Playback>> kept;
    // 36 requests in 3 seconds, but within a cooldown no new playback begins. With a cooldown of
    // 0.5 that would make about 6 different ones; the 2 allows for the edges.
    for (int level = 0; level < 36; ++level) // twelve a second
    {
        kept.push_back(Sound::Play("BUILDING_UpgradeBuilding"));
        stamps.insert(kept.back().Get());
        loop.Run(1 / 12.0);
    }
    EXPECT_GT(cooldown, 0.3f);
    EXPECT_NEAR(double(stamps.size()), 3 / cooldown, 2);
}

TEST_F(SoundTest, AFanfareHushesTheMusicWhileItIsHeard)
{
    // 1 is the full level and 0 is hushed.
    auto music = [] { return SoundPlayer::Current().hushed["Music"].level; };
    const double length = SoundClip::Find("new_star")->Length();
    // In the second round its category has no volume, and a fanfare nobody hears must leave the
    // music alone.
    for (const bool isHeard : {true, false})
    {
        Sound::SetCategoryVolume("Capos", isHeard);
        Sound::Play("CAPO_UpgradeCapoStars");
        loop.Run(length - 0.5);
        EXPECT_EQ(music(), isHeard ? 0 : 1);
        // Ends 1.5 seconds after the fanfare, which gives the music time to come back.
        loop.Run(2);
        EXPECT_EQ(music(), 1);
    }
}

TEST(MusicTest, EachStartBeginsWithAnotherPiece)
{
    std::set<const SoundClip*> first;
    // A new loop each time stands for a new start of the game. If the three pieces are equally
    // likely, the chance of missing one in 50 starts is about 5 in a billion.
    for (int start = 0; start < 50; ++start)
    {
        FrameLoop loop;
        first.insert(Sound::Play("Music_City")->Clip());
    }
    EXPECT_EQ(first.size(), 3u);
}

TEST_F(SoundTest, MusicGoesOnWithAnotherPiece)
{
    Ref<Playback> music = Sound::Play("Music_City");
    const SoundClip* first = music->Clip();
    // One second before the end of the first piece; the next run goes one second past it. The
    // playback stays the same while its clip changes, so whoever holds it can still stop the
    // music.
    loop.Run(first->Length() - 1);
    EXPECT_EQ(music->Clip(), first);
    loop.Run(2);
    const SoundClip* second = music->Clip();
    EXPECT_NE(second, first);
    EXPECT_EQ(Sound::CountPlaying("Music"), 1);
    Sound::Stop("Music_City", 3); // for a fight
    EXPECT_FALSE(music->IsPlaying());
    // The piece heard last is remembered beyond the stop.
    EXPECT_NE(Sound::Play("Music_City")->Clip(), second);
}

// What rings often is never quite the same, but whatever plays a note stays in tune.
TEST_F(SoundTest, ShotsDifferAndNotesDont)
{
    // Measures how long a sound really takes in steps of a millisecond, as a share of its clip:
    // 1000 is the clip as recorded, 950 is 5% shorter. Each is played to its end before the next,
    // or equal sounds would be joined into one.
    auto lengths = [&](const char* item)
    {
        std::set<int> found; // in thousandths of the clip
        for (int i = 0; i < 8; ++i)
        {
            Ref<Playback> playback = Sound::Play(item);
            const double start = Time::Unscaled();
            while (playback->IsPlaying())
                loop.Step(0.001);
            found.insert(int(std::lround((Time::Unscaled() - start) / playback->Clip()->Length() * 1000)));
        }
        return found;
    };
    const std::set<int> shots = lengths("SHOOTOUT_Fire_Handgun_Common");
    EXPECT_GT(shots.size(), 4u);
    EXPECT_GE(*shots.begin(), 950);
    EXPECT_LE(*shots.rbegin(), 1050);
    // Notes may differ only by the rounding to whole steps; a change of speed would change their
    // pitch.
    const std::set<int> notes = lengths("BUILDING_UpgradeNote_1");
    EXPECT_LE(*notes.rbegin() - *notes.begin(), 3) << "a frame more or less";
}

TEST_F(SoundTest, UnknownNamesAreHarmless)
{
    EXPECT_FALSE(Sound::Play("SEL_NoSuchBar"));
    EXPECT_FALSE(Sound::Play("SEL_NoSuchBar"));
    // The warning comes once per name, however often it is asked for. Stopping or looking for an
    // unknown name adds no line, and an unknown category counts as full volume.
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
    // Must exist before the requests it is to write down.
    Sound::Capture sounds;
    SceneObject& bar = world.NewObject("Bar");
    Sound::Play("Music_City", {.volume = 3});
    Sound::Play("UI_In", {.delay = 0.5, .startTime = 0.25, .requester = "PNL_HUD"});
    Sound::PlayAt("NoSuchSound", &bar);
    Sound::Stop("Music_City", 3);
    Sound::Stop("UI_In");
    Sound::SetCategoryVolume("SFX", 0.5f);
    // Only what was given is written, so the options left at their defaults don't appear. An
    // unknown sound is listed too: it is the request that counts, not whether anything came of it.
    EXPECT_EQ(sounds.Requests(), (Names{"Play Music_City, volume 3", "Play UI_In, delay 0.5, start 0.25, for PNL_HUD",
                                        "Play NoSuchSound, at Bar", "Stop Music_City, fade 3", "Stop UI_In",
                                        "SetCategoryVolume SFX, 0.5"}));
    EXPECT_EQ(sounds.Played(), (Names{"Music_City", "UI_In", "NoSuchSound"}));
}

TEST_F(SoundTest, PlacedSoundsNeedAListener)
{
    // With neither a place nor a listener it can't be put anywhere; once there is a listener, it
    // needs no place.
    EXPECT_FALSE(Sound::PlayAt("UI_In", nullptr));
    SceneObject& head = world.NewObject("head");
    SoundListener& ears = head.Add<SoundListener>();
    head.SetPosition({100, 0, 0});
    EXPECT_TRUE(Sound::PlayAt("UI_In", nullptr));

    // At the listener both sides are full, and at the greatest distance, 10 of 10, both are zero.
    // Halfway to the right the right ear gets more than twice the left, and to the left the same
    // figures change sides.
    EXPECT_EQ(ears.Volumes({100, 0, 0}, 10), glm::vec2(1));
    EXPECT_EQ(ears.Volumes({100, 0, 10}, 10), glm::vec2(0));
    const glm::vec2 right = ears.Volumes({105, 0, 0}, 10), left = ears.Volumes({95, 0, 0}, 10);
    EXPECT_GT(right.y, right.x * 2);
    EXPECT_EQ(left, glm::vec2(right.y, right.x));

    SoundListener& next = world.NewObject("next scene").Add<SoundListener>();
    // While scenes change two listeners exist for a while; when the old one is switched off, the
    // new one takes over.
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
    EXPECT_TRUE(Sound::IsPlaying("Music_City"));
    gramophone.SetActive(false);
    EXPECT_FALSE(Sound::IsPlaying("Music_City"));

    // One that was only asked to play somewhere goes with the place too, but a short one is heard to its end.
    SceneObject& car = world.NewObject("car");
    // The rain goes on and on, so it would have no end without its place.
    Ref<Playback> rain = Sound::PlayAt("AMB_City_Rain", &car), horn = Sound::PlayAt("Car_Horn", &car);
    car.Destroy();
    loop.Run(0.2);
    EXPECT_FALSE(rain->IsPlaying());
    EXPECT_TRUE(horn->IsPlaying());
}

// What clicks, cracks or is missing would be heard again and again.
TEST_F(SoundTest, ShippedSoundsAreClean)
{
    // By clip, not by item: if even one item loops a clip, its ends have to meet.
    std::map<std::string, bool> loops;
    for (const std::string& file : Content::List("sounds", ".json"))
    {
        const Json content = Content::ReadJson(file);
        for (const auto& [category, items] : content.All())
            for (const auto& [name, json] : items.All())
                for (const std::string& clip : Sound::Find(name)->clips)
                    loops[clip] |= Sound::Find(name)->loop;
    }
    // An empty list would let the rest pass without checking anything.
    ASSERT_GT(loops.size(), 30u);
    for (const auto& [name, isLoop] : loops)
    {
        SCOPED_TRACE(name);
        const SoundClip* clip = SoundClip::Find(name);
        ASSERT_TRUE(clip);
        const auto frames = clip->Frames();
        // Only the first channel is examined. Steepest is the largest step between two
        // neighbouring frames, the measure for the seam of a loop: from the last frame back to the
        // first it may not jump further than the clip does by itself. A clip that isn't looped has
        // to end close to zero instead, or its end is a click.
        int loudest = 0, steepest = 0;
        for (size_t i = 1; i < frames.size(); ++i)
        {
            loudest = std::max(loudest, std::abs(frames[i][0]));
            steepest = std::max(steepest, std::abs(frames[i][0] - frames[i - 1][0]));
        }
        EXPECT_GT(loudest, 700);
        EXPECT_LT(loudest, 20000);
        if (isLoop)
            EXPECT_LE(std::abs(frames.front()[0] - frames.back()[0]), steepest);
        else
            EXPECT_LT(std::abs(frames.back()[0]), 60);
    }
    // Reading the lists and the clips must not have brought a single message.
    EXPECT_EQ(log.Text(), "");
}
