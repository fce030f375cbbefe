/*
 * Checks which sounds the game asks for and which are playing after clicks, audio events, changes
 * of place, volume settings, shots and particle effects. The fixture builds the audio service from
 * its template and steps a frame loop by hand, while a capture keeps a list of plays and stops. A
 * test acts, runs the loop where the effect needs time, and then compares that list or asks Sound
 * what is playing. Clearing the capture between steps limits a comparison to what came after it.
 * The final test loads a whole street scene and does without the fixture.
 */
#include "game/ui/music/audio_service.h"

#include "engine/core/content.h"
#include "engine/device/preferences.h"
#include "engine/draw/particle_effect.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/animator.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_listener.h"
#include "engine/ui/button.h"
#include "game/family/things/weapon_data.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/audio_components.h"
#include "game/records/audio_cues.h"
#include "game/records/card_events.h"
#include "game/records/global_state.h"
#include "game/state/currency_kind.h"
#include "game/ui/widgets/ui_button_audio_trigger.h"
#include "tests/device/test_data_folder.h"

#include <algorithm>
#include <gtest/gtest.h>

using Names = std::vector<std::string>;

class AudioServiceTest : public testing::Test
{
protected:
    AudioServiceTest()
    {
        // Listeners are shared by all tests in the process, so they are dropped before the service
        // adds its own, and once more in the destructor, so that the next test starts without
        // them.
        EventManager::Init();
        service = &Instantiate("services/SVC_AudioService").Need<AudioService>();
        service->InitEssentials();
    }
    ~AudioServiceTest() override { EventManager::Init(); }

    // Passes through Pause first, because changing to the state that already holds does nothing.
    // Going to City from City is thus a real departure and arrival. Both halves get frames of
    // their own, so what a state does over time has begun before the test looks.
    void GoTo(const char* place)
    {
        AudioService::FSM().ChangeState("Pause");
        loop.Run(1);
        AudioService::FSM().ChangeState(place);
        loop.Run(1);
    }

    // Names come back in the order of this list and not in the order in which they began, so
    // expectations must keep that order too. A track that isn't listed here, such as
    // Music_Mansion, goes unnoticed.
    static Names Music()
    {
        Names playing;
        for (const char* item : {"Music_City", "Music_Shootout", "Music_PostShootout", "SHOOTOUT_ShootoutResultsWin",
                                 "AMB_City", "AMB_ShootOut"})
            if (Sound::IsPlaying(item))
                playing.emplace_back(item);
        return playing;
    }

    // All members exist before the constructor body runs, so the service is instantiated when the
    // world is there and the capture is already listening.
    FrameLoop loop;
    World world;
    Ref<AudioService> service;
    Sound::Capture sounds;
};

// The expected four are one from each button and two from the combined flags, which play UI_In
// before UI_Out however the expression is written. A value without flags plays nothing.
TEST_F(AudioServiceTest, ButtonsAreHeard)
{
    Instantiate("widgets/button").Need<Button>().Click();
    Instantiate("widgets/close_button").Need<Button>().Click();
    EventManager::Fire(UISoundType::UI_Out | UISoundType::UI_In, "both");
    EventManager::Fire(UISoundType(), "none");
    EXPECT_EQ(sounds.Played(), (Names{"UI_In", "UI_Out", "UI_In", "UI_Out"}));

    sounds.Clear();
    // The kinds are fired one by one and the total must come to eleven, so this number has to
    // change along with the sounds of the enum. Every name played must also be known to Sound,
    // which catches a kind whose item doesn't exist.
    for (const EnumTable::Member& kind : EnumTableOf(UISoundType()).Members())
        EventManager::Fire(UISoundType(kind.value), "each");
    EXPECT_EQ(sounds.Played().size(), 11u);
    EXPECT_TRUE(std::ranges::all_of(sounds.Played(), [](const std::string& name) { return Sound::Find(name); }));
}

TEST_F(AudioServiceTest, WhoeverIsRefusedHearsNothingElse)
{
    Button& button = Instantiate("widgets/button").Need<Button>();
    // The third round shows that a button sounds as usual again once the grey is taken off. The
    // run at the end of a round keeps its press apart from the next, which matters because
    // refusals close together count as one.
    for (const bool isGrey : {false, true, false})
    {
        sounds.Clear();
        button.SetGrey(isGrey);
        button.OnClick({});
        EXPECT_EQ(sounds.Played(), Names{isGrey ? "UI_Refusal" : "UI_In"});
        loop.Run(0.1);
    }
    sounds.Clear();
    // No frame passes between these five, so they belong to the same press.
    for (int i = 0; i < 5; ++i)
        Pointer::Refuse(button.GetObject());
    EXPECT_EQ(sounds.Played(), Names{"UI_Refusal"}) << "one press is heard once, however many refuse it";
}

TEST_F(AudioServiceTest, CuesAreHeardOnceThePlayerIsSomewhere)
{
    EventManager::Fire(Au_UpgradeWeaponCard{}, service);
    EXPECT_EQ(sounds.Played(), Names());
    GoTo("City");
    // Arriving in the city makes sounds of its own, which would stand in front of the expected
    // list.
    sounds.Clear();
    EventManager::Fire(Au_UpgradeWeaponCard{}, service);
    EventManager::Fire(Au_BuildingSelect{"Harbour"}, "a text");
    EventManager::Fire(Au_PopupDetail{AudioCategory::Building, PopupAction::Purchase, "Offer_MiscPack"}, service);
    EventManager::Fire(Au_ReleaseCapoFromHospital{}, service);
    EventManager::Fire(Au_MapNode_Loop_Play{}, service);
    EventManager::Fire(Au_MapNode_Loop_Stop{}, service);
    EventManager::Fire(Au_MapNode_Loop_Stop{}, service);
    EventManager::Fire(Au_ShootoutSpeedChanged{2}, service);
    const std::string requester = ", for Dunmarrow.Audio.AudioService";
    // Eight events give seven requests. The upgrade is worth two, the release from hospital none,
    // and the second stop none because the loop has ended by then. Names can be put together from
    // the event: category Building, the text Offer_MiscPack and action Purchase become
    // BUILDING_Offer_MiscPack_Purchase, and speed 2 ends in _2.
    EXPECT_EQ(sounds.Requests(),
              (Names{"Play PERKS_UpgradeWeaponCard" + requester, "Play PERKS_UpgradeWeaponCard_Underlayer" + requester,
                     "Play BUILDING_BuildingSelect", "Play BUILDING_Offer_MiscPack_Purchase",
                     "Play BUILDING_CityMap_Loop" + requester, "Stop BUILDING_CityMap_Loop",
                     "Play SHOOTOUT_SpeedMultiplier_2"}));
}

TEST_F(AudioServiceTest, MusicFollowsThePlayer)
{
    GoTo("City");
    EXPECT_EQ(Music(), (Names{"Music_City", "AMB_City"}));
    // The mansion keeps the city's music and drops the street's ambience. A fight replaces both.
    GoTo("Mansion");
    EXPECT_EQ(Music(), (Names{"Music_City"}));
    GoTo("Shootout");
    EXPECT_EQ(Music(), (Names{"Music_Shootout", "AMB_ShootOut"}));

    // The results bring their own.
    Sound::Stop("Music_Shootout", 3);
    // These two stand for what the results leave playing when the player goes home.
    Sound::Play("Music_PostShootout");
    Sound::Play("SHOOTOUT_ShootoutResultsWin");
    sounds.Clear();
    GoTo("City");
    EXPECT_EQ(Music(), (Names{"Music_City", "AMB_City"}));
    // Requests are counted here instead of compared as a whole, since the way home asks for more
    // than these two. Exactly one of each means that a track is neither stopped nor started twice
    // on the way through Pause.
    EXPECT_EQ(std::ranges::count(sounds.Requests(), "Stop Music_PostShootout, fade 3"), 1);
    EXPECT_EQ(std::ranges::count(sounds.Requests(), "Play Music_City, volume 2"), 1);

    // Back from a panel the same car goes on down the street.
    sounds.Clear();
    AudioService::FSM().ChangeState("City");
    EXPECT_EQ(sounds.Requests(), Names());
    AudioService::FSM().ChangeState("Pause");
    // No frame has run since the change, so the ambience must stop within ChangeState itself.
    EXPECT_FALSE(Sound::IsPlaying("AMB_City_Close"));
    AudioService::FSM().ChangeState("City");
    EXPECT_EQ(sounds.Played(), (Names{"AMB_City_Close", "AMB_City_Far"})) << "another city, for all he knows";
    sounds.Clear();
    GoTo("Mansion");
    // Music_City is not among the plays, so it isn't started again on the way through Pause to the
    // mansion.
    EXPECT_EQ(sounds.Played(), (Names{"MANSION_OnEnterMansion"}));
}

TEST_F(AudioServiceTest, ARestartBeginsInSilence)
{
    GoTo("City");
    // No change of state asks for silence here. The end of the service's object alone has to stop
    // both categories.
    service->GetObject().Destroy();
    loop.Run(0.1);
    EXPECT_EQ(Sound::CountPlaying("Music") + Sound::CountPlaying("Ambiences"), 0);
}

TEST_F(AudioServiceTest, TheStreetIsHeardFromNearby)
{
    GoTo("City");
    CitySceneState::CameraZoom = 0.25f;
    loop.Run(0.1);
    // The camera's zoom is shared out between the two street sounds: the close one gets 0.25 and
    // the far one the rest, 1 - 0.25 = 0.75.
    EXPECT_EQ(Sound::Find("AMB_City_Close")->volume, 0.25f);
    EXPECT_EQ(Sound::Find("AMB_City_Far")->volume, 0.75f);
    // The zoom is static and outlives the fixture, so a later test would otherwise start with it.
    CitySceneState::CameraZoom = 0;
}

TEST_F(AudioServiceTest, SwitchesTurnFightersOffToo)
{
    AudioService::ChangeVolume(VolumeSoundTypes::Music, 100);
    AudioService::ChangeVolume(VolumeSoundTypes::SFX, 0.5f);
    AudioService::ChangeVolume(VolumeSoundTypes::ShootoutSFX, 0);
    // 100 is cut down to 1 and sounds as switching on. 0.5 already sounds as switching off, the
    // same as 0, though its category keeps the 0.5.
    EXPECT_EQ(sounds.Played(), (Names{"SETTING_SwitchOn", "SETTING_SwitchOff", "SETTING_SwitchOff"}));
    EXPECT_EQ(Sound::CategoryVolume("Music"), 1);
    EXPECT_EQ(Sound::CategoryVolume("SFX"), 0.5f);
    // The single ShootoutSFX setting governs these three categories.
    for (const char* silent : {"ShootoutSFX", "ShootoutVO", "EnemyShootoutVO"})
        EXPECT_EQ(Sound::CategoryVolume(silent), 0) << silent;
}

// A category that no switch knows would go on when all is silent.
TEST_F(AudioServiceTest, SwitchesReachEverySound)
{
    for (const EnumTable::Member& type : EnumTableOf(VolumeSoundTypes()).Members())
        AudioService::SetVolume(VolumeSoundTypes(type.value), 0);
    for (const std::string& file : Content::List("sounds", ".json"))
    {
        // The keys at the top of a sound file are the category names, so a category added to the
        // data without a setting that governs it fails here, with no change to the test.
        const Json content = Content::ReadJson(file);
        for (const auto& [category, items] : content.All())
            EXPECT_EQ(Sound::CategoryVolume(category), 0) << category;
    }
}

TEST_F(AudioServiceTest, TheMansionHasMusicOfItsOwn)
{
    for (const char* place : {"Mansion", "Pause"}) // the second time it can't be shown
    {
        SCOPED_TRACE(place);
        GoTo("City");
        // The grounds bring their music by being active in the world, whether the state is Mansion
        // or Pause. Destroying them leaves silence, because the city's music returns with the city
        // state and not by itself.
        SceneObject& mansion = Instantiate("mansion/grounds");
        mansion.SetActive(true);
        GoTo(place);
        loop.Run(3);
        EXPECT_TRUE(Sound::IsPlaying("Music_Mansion"));
        EXPECT_TRUE(Sound::IsPlaying("AMB_Mansion")) << "the fire in its hearth";
        EXPECT_FALSE(Sound::IsPlaying("Music_City"));
        mansion.Destroy();
        loop.Run(3);
        EXPECT_EQ(Sound::CountPlaying("Music"), 0) << "he may be on his way into a fight";
        GoTo("City");
        EXPECT_TRUE(Sound::IsPlaying("Music_City"));
    }
}

TEST_F(AudioServiceTest, TheStartHasMusicUnlessItIsOff)
{
    TestDataFolder data;
    for (bool isOff : {false, true})
    {
        // The preference holds 1 for off and 0 for on, so the flag can be stored as it is.
        Preferences::SetInt("PlayerPrefKey_Sound", isOff);
        SceneObject& splash = world.NewObject("SplashMusic");
        splash.Add<Au_SplashMusic>();
        loop.Run(0.1);
        EXPECT_EQ(Sound::IsPlaying("Music_Splash"), !isOff);
        // The fade comes from another object than the one that began the music, and neither is
        // given a reference to the other.
        world.NewObject("the next scene").Add<Au_FadeSplash>();
        loop.Run(0.1);
        EXPECT_FALSE(Sound::IsPlaying("Music_Splash"));
    }
}

TEST_F(AudioServiceTest, GunsAndVoicesHaveTheirSide)
{
    WeaponData gun;
    gun.WeaponType = WeaponType::Handgun;
    gun.rarity = Rarity::Rare;
    // The two are bare objects that differ in name alone, so the service has to tell the sides
    // apart by name. A rare handgun gives SHOOTOUT_Fire_Handgun_Rare, and the enemy's shot gets
    // _Enemy at the end.
    SceneObject& capo = world.NewObject("Capo_1");
    SceneObject& enemy = world.NewObject("Actor_Enemy_1");
    service->ShootoutFireWeapon(gun, capo);
    service->ShootoutFireWeapon(gun, enemy);
    EXPECT_EQ(sounds.Played(), (Names{"SHOOTOUT_Fire_Handgun_Rare", "SHOOTOUT_Fire_Handgun_Rare_Enemy"}));

    sounds.Clear();
    for (bool isWoman : {false, true})
        for (const SceneObject* fighter : {&enemy, &capo})
            service->ShootoutDamage(*fighter, isWoman, 0);
    Names cries = sounds.Played();
    std::erase(cries, "SHOOTOUTCapoKnockdown");
    // Four calls give six plays: four cries, and two knockdowns that were erased above.
    EXPECT_EQ(cries.size() + 2, sounds.Played().size()) << "only his own people fall heavily";
    // The full name has to be looked up before its last character is cut. A cry ends in a number
    // that varies, so MaleDeath_02, say, is compared as MaleDeath_0.
    for (std::string& cry : cries)
    {
        EXPECT_TRUE(Sound::Find(cry)) << cry;
        cry.pop_back(); // there are several of each
    }
    EXPECT_EQ(cries, (Names{"EnemyMaleDeath_0", "MaleDeath_0", "EnemyFemaleDeath_0", "FemaleDeath_0"}));

    // Who is hit again and again is heard now and then.
    sounds.Clear();
    // Here the last argument is 50 and not 0, and many hits pass in silence. More than 40 and
    // fewer than 130 plays are accepted for 400 hits, roughly a tenth to a third, so the test
    // doesn't depend on an exact number.
    for (int i = 0; i < 400; ++i)
    {
        loop.Run(3);
        service->ShootoutDamage(capo, false, 50);
    }
    EXPECT_GT(sounds.Played().size(), 40u);
    EXPECT_LT(sounds.Played().size(), 130u);
}

// Its particles fly on for a second, which is still the same time that it plays.
TEST_F(AudioServiceTest, AParticleEffectIsHeardOnceEachTimeItPlays)
{
    const Json steam = Json::Parse(R"({
        "ParticleEffect": { "playsAtOnce": false, "loops": false, "delay": 0.5, "duration": 0.2 },
        "AudioParticleEvent": { "item": "Car_Horn", "automaticStartDelay": true }
    })");
    auto& effect = Instantiate(*Templates::Build(steam, "steam")).Need<ParticleEffect>();
    world.NewObject("ears").Add<SoundListener>();
    for (int times = 1; times <= 2; ++times)
    {
        // Nothing is cleared between rounds, so the count grows. In the first round it is 0 after
        // 0.4, as the delay of 0.5 holds the sound back too, and 1 after 3.4; in the second it
        // goes from 1 to 2. The long run lets the particles of one round die before the next
        // begins.
        effect.Play();
        loop.Run(0.4);
        EXPECT_EQ(sounds.Played().size(), size_t(times - 1)) << "nothing is seen of it yet";
        loop.Run(3);
        EXPECT_EQ(sounds.Played().size(), size_t(times));
    }
}

// Fights have no listener, and nobody knows how far away a screen is.
TEST_F(AudioServiceTest, WhatFliesAndBurstsIsHeardTwiceWhereverItIs)
{
    const std::pair<const char*, Names> effects[] = {
        {"FX_Dynamite_AOE", {"SHOOTOUT_Dynamite_Thrown", "SHOOTOUT_Dynamite_Bursts"}},
        {"effects/rocket", {"ROCKETS_Rise", "ROCKET_Bursts"}},
    };
    for (const auto& [effect, heard] : effects)
    {
        sounds.Clear();
        auto& particles = Instantiate(effect).Need<ParticleEffect>();
        // The delay sets the two sounds apart: the first is heard before the 0.4 is over, and the
        // second follows once the 0.5 has passed, within the next 0.4.
        particles.delay = 0.5f;
        particles.Play();
        loop.Run(0.4);
        EXPECT_EQ(sounds.Played(), Names{heard[0]});
        loop.Run(0.4);
        EXPECT_EQ(sounds.Played(), heard);
        for (const std::string& item : heard)
            EXPECT_EQ(Sound::Find(item)->maxDistance, 0) << item;
    }
}

// Ten cases fill a counter with twelve of a kind a second, and their cards turn as fast.
TEST_F(AudioServiceTest, NothingRattles)
{
    // Items that repeat this often need some detune, or the same note would rattle on. Currencies
    // add their landing sounds from their own table, so a new one is covered without a change
    // here.
    Names often{
        "CURRENCY_InventoryHitsHud",     "VEHICLES_PickUpPFX", "SHOOTOUT_Ricochet", "SHOOTOUT_Crit", "SHOOTOUT_Strong",
        "BRIEFCASE_BriefcaseItemReveal", "CASE_Card_Common",   "CASE_Card_Rare",    "CASE_Card_Epic"};
    for (const CurrencyKind& kind : CurrencyKind::All())
        often.emplace_back(kind.landed);
    for (const std::string& item : often)
        EXPECT_GT(Sound::Find(item)->detune, 0) << item;
}

TEST(CornerSounds, TheStreetCornerIsHeard)
{
    FrameLoop loop;
    World world;
    Sound::Capture sounds;
    // The load isn't waited for, and the run after it gives it the frames to finish. The capture
    // was made before, so the ambience that starts with the scene is in the list.
    world.LoadSceneFile(SOURCE_FOLDER "/tests/scenes/corner.json").Forget();
    loop.Run(1);
    EXPECT_TRUE(Sound::IsPlaying("AMB_City"));
    // The test doesn't play the horn itself: the trigger on the car's animator has to lead to it.
    world.FindObject("Car")->Need<Animator>().Trigger("Honk");
    loop.Run(0.2);
    EXPECT_EQ(sounds.Played(), (std::vector<std::string>{"AMB_City", "Car_Horn"}));
}
