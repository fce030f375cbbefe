/*
 * Checks which effects a shot shows and for how long, and how the camera answers requests to
 * shake. Shoot tells the first shooter's damage code directly that a shot was fired, so no brain
 * has to aim; Seen and SecondsUntilItLands then read the active children of the EffectPool's
 * object.
 */
#include "engine/draw/lights.h"
#include "engine/draw/virtual_camera.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/framework/events/event_manager.h"
#include "game/shootout/effects/ec_exploding_projectile.h"
#include "game/shootout/effects/effect_pool.h"
#include "tests/shootout/fight_test.h"

// What is seen of shots.
class ShotsTest : public FightTest
{
protected:
    void SetUp() override
    {
        Screen::SetSeen(true);
        Begin();
        shots = &World::Current().Find<EffectPool>()->GetObject();
    }
    // Whether the screen is seen is static state, so it must be put back for the tests that
    // follow.
    void TearDown() override { Screen::SetSeen(false); }
    void Shoot(Actor_Shootout& target, bool didCrit = false, bool didDodge = false)
    {
        ours[0]->Damage().OnShotFired({.didCrit = didCrit, .didDodge = didDodge, .targetActor = &target});
    }
    std::vector<std::string> Seen() const
    {
        std::vector<std::string> names;
        for (const Ref<SceneObject>& effect : shots->Children())
            if (effect->IsActive())
                names.push_back(effect->name.substr(12)); // without "fight/shots/"
        std::ranges::sort(names);
        return names;
    }
    double SecondsUntilItLands() // the bullet that is in the air
    {
        // Steps by a sixtieth of a second until no name holds "bullet", critical ones included.
        // The limit of 5 seconds ends the loop if one never lands, and with none in the air the
        // result is 0.
        double seconds = 0;
        auto flies = [](const std::string& name) { return name.find("bullet") != name.npos; };
        for (; std::ranges::any_of(Seen(), flies) && seconds < 5; seconds += 1 / 60.0)
            Run(1 / 60.0);
        return seconds;
    }

    SceneObject* shots = nullptr;
};

TEST_F(ShotsTest, AreAFlashAShellAndABulletThatBursts)
{
    Shoot(*theirs[0]);
    EXPECT_EQ(Seen(), (std::vector<std::string>{"bullet", "flash", "shell"}));
    Run(1 / 60.0);
    const auto lights = ours[0]->GetObject().FindAll<Lamp>(false);
    ASSERT_EQ(lights.size(), 1u);
    EXPECT_GT(lights[0]->strength, 1);

    const float distance = glm::distance(ours[0]->GetObject().Position(), theirs[0]->GetObject().Position());
    EXPECT_NEAR(SecondsUntilItLands(), distance / Damage().BulletSpeed(), 0.06) << "when its number comes";
    EXPECT_EQ(Seen(), (std::vector<std::string>{"hit", "shell"}));
    EXPECT_TRUE(ours[0]->GetObject().FindAll<Lamp>(false).empty());

    Shoot(*theirs[0], true);
    EXPECT_TRUE(std::ranges::count(Seen(), "critical_bullet") == 1 &&
                std::ranges::count(Seen(), "critical_flash") == 1);
}

TEST_F(ShotsTest, BulletsPassWhoeverDucksOrDodges)
{
    theirs[0]->ToggleBrainActivity(true);
    Run(4); // until all have their places
    Shoot(*theirs[0]);
    const double straight = SecondsUntilItLands();
    Shoot(*theirs[0], false, true);
    // The bullet flies on for as long again as it took to reach him, which shows a miss.
    EXPECT_NEAR(SecondsUntilItLands(), 2 * straight, 0.05);

    theirs[0]->CombatBrain().RequestEnterCover();
    ASSERT_TRUE(theirs[0]->CombatBrain().IsInCover());
    Shoot(*theirs[0]);
    EXPECT_NEAR(SecondsUntilItLands(), 2 * straight, 0.05);
}

TEST_F(ShotsTest, EffectsComeAgainAndLiveAsLong)
{
    for (int i = 0; i < 100; ++i)
    {
        Shoot(*theirs[i % 4]);
        Run(0.05);
    }
    // A hundred shots call for at least 300 effects, a flash, a shell and a bullet each, so fewer
    // than 50 objects prove that they are used again.
    EXPECT_LT(shots->Children().size(), 50u);
    Run(3);
    EXPECT_TRUE(Seen().empty());
    const auto made = shots->Children().size();
    Shoot(*theirs[0]);
    Run(0.2);
    EXPECT_EQ(std::ranges::count(Seen(), "flash"), 1);
    EXPECT_EQ(shots->Children().size(), made);
}

TEST_F(ShotsTest, TheLastOneWhoAsksShakesTheCamera)
{
    using Shake = CameraController::Event_RequestCameraShake;
    const VirtualCamera& camera = *VirtualCamera::Live();
    EventManager::Fire(Shake{2, 1}, ours[0]);
    EXPECT_EQ(camera.noise, 1);
    Run(1);
    // Asked for at second 1, this one replaces the first, which would have lasted until 2: the
    // noise is 0.3 at 1.4 and already 0 at 1.6.
    EventManager::Fire(Shake{0.5f, 0.3f}, ours[0]);
    Run(0.4);
    EXPECT_EQ(camera.noise, 0.3f);
    Run(0.2);
    EXPECT_EQ(camera.noise, 0);
}
