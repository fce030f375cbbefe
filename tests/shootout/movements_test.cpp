/*
 * Checks that the animator's parameters lead to the right movements, and that these keep in step
 * with what happens in a fight. The first tests set parameters on a lone figure and step the frame
 * loop themselves, once with the seen figure and once with the unseen one, because both must reach
 * the same states. The later tests use a whole fight, in which falling, getting up and idling also
 * move or hide the figure.
 */
#include "game/shootout/actors/actor_animation.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_movement.h"
#include "tests/shootout/fight_test.h"

#include "engine/scene/templates.h"

// Somebody to be moved, seen or not.
class MovementsTest : public testing::TestWithParam<const char*>
{
protected:
    using Parameters = std::vector<std::pair<const char*, float>>;

    // Sets everything as a float, even numbers such as TargetState that stand for a choice.
    void Set(const Parameters& parameters)
    {
        for (const auto& [name, value] : parameters)
            anim.SetFloat(name, value);
    }
    void Run(double seconds)
    {
        // The small limit absorbs rounding: 0.3 seconds are 18 frames, and a tiny remainder
        // mustn't add a nineteenth. A real remainder does add a frame, so 0.02 seconds take two.
        for (; seconds > 1e-6; seconds -= 1.0 / 60)
            loop.Step(1.0 / 60);
    }
    bool Is(const char* state, int layer) { return anim.CurrentState(layer).Is(state); }

    FrameLoop loop;
    World world;
    // The order of these members matters: the figure needs the world to be there, and anim points
    // into the figure.
    SceneObject& figure = Instantiate(GetParam());
    Animator& anim = *figure.Need<CharacterArt>().anim;
};
// The index is 0 for the first prefab and 1 for the second, which gives the tests their readable
// endings.
INSTANTIATE_TEST_SUITE_P(SeenAndUnseen, MovementsTest, testing::Values("people/person", "people/unseen"),
                         [](const auto& info) { return std::string(info.index ? "Unseen" : "Seen"); });

TEST_P(MovementsTest, EachParameterLeadsToItsMovement)
{
    struct Case
    {
        Parameters parameters; // of somebody who stands with his gun ready
        const char* state;
        int layer;
    };
    const Case cases[] = {
        {{{"Speed", 1}}, "Run", 0},
        {{{"Speed", 1}}, "RunWithGun", 2},
        {{{"TargetState", 1}}, "Speed", 0},
        {{{"TargetState", 1}, {"Speed", 1}}, "Walk", 0},
        {{{"WeaponType", 1}}, "AimAtArmsLength", 1},
        {{{"WeaponType", 2}}, "AimAtHip", 1},
        {{{"WeaponType", 4}}, "AimAtShoulder", 1},
        {{{"WeaponType", 1}, {"DoDamage", 1}}, "FireHandgun", 2},
        {{{"WeaponType", 2}, {"DoDamage", 1}}, "FireSMG", 2},
        {{{"WeaponType", 4}, {"DoDamage", 1}}, "FireShotgun", 2},
        {{{"WeaponType", 8}, {"DoDamage", 1}}, "FireRifle", 2},
        {{{"WeaponType", 16}, {"DoDamage", 1}}, "FireSniperRifle", 2},
        {{{"WeaponType", 32}, {"DoDamage", 1}}, "FireAssaultRifle", 2},
        {{{"Cover", 1}}, "CoverLeft", 2},
        {{{"Cover", 2}}, "CoverRight", 2},
        {{{"Cover", 3}}, "CoverLow", 2},
        {{{"GetHit", 1}, {"GetHitX", -1}}, "HitLeft", 4},
        {{{"GetHit", 1}, {"GetHitX", 1}}, "HitRight", 4},
        {{{"GetHit", 1}, {"GetHitZ", 1}}, "HitForward", 4},
        {{{"GetHit", 1}, {"GetHitZ", -1}, {"GetHitType", 0}}, "HitBack", 4},
        {{{"GetHit", 1}, {"GetHitZ", -1}, {"GetHitType", 1}}, "HitHead", 4},
        {{{"TargetState", 6}, {"GetHitX", -1}}, "FallLeft", 3},
        {{{"TargetState", 6}, {"GetHitX", 1}}, "FallRight", 3},
        {{{"TargetState", 6}, {"GetHitZ", 1}}, "FallForward", 3},
        {{{"TargetState", 6}, {"GetHitZ", -1}}, "FallBack", 3},
        {{{"Revive", 1}}, "Revive", 3},
        {{{"Fidget", 1}}, "Fidget", 8},
        {{{"IsThrowing", 1}}, "Throw", 2},
        {{{"Guarding", 1}, {"WeaponType", 1}}, "Guarding", 7},
        {{{"Guarding", 1}, {"WeaponType", 8}}, "GunOnShoulder", 7},
    };
    for (const Case& one : cases)
    {
        // Starts each case afresh, or the parameters of the one before, such as a hit or a fall,
        // would carry over into it.
        anim.Rebind();
        Set({{"TargetState", 5}});
        Run(0.3);
        Set(one.parameters);
        // Waits up to half a second and stops in the first frame that shows the state. Some
        // movements are short and would be over if it looked only at the end.
        for (int frame = 0; frame < 30 && !Is(one.state, one.layer); ++frame)
            Run(1.0 / 60);
        EXPECT_TRUE(Is(one.state, one.layer)) << one.state << " isn't " << anim.CurrentState(one.layer).state->name;
    }
}

// Whoever hides doesn't shoot, so he must get out of his cover whatever happens.
TEST_P(MovementsTest, HeDucksAndRisesInTime)
{
    Set({{"TargetState", 5}});
    Run(0.3);
    for (int cover : {1, 2, 3})
    {
        Set({{"Cover", cover}});
        Run(0.2);
        EXPECT_TRUE(anim.CurrentState().HasTag("Cover"));
        Set({{"Cover", 0}});
        // Leaving the cover must begin within 0.05 seconds and be over after 0.3 in all, with the
        // gun ready again.
        Run(0.05);
        EXPECT_TRUE(anim.CurrentState().HasTag("CoverExit"));
        Run(0.25);
        EXPECT_TRUE(Is("Ready", 0));
    }
    // Called back at once, or killed meanwhile.
    Set({{"Cover", 3}});
    // Two frames are too few to finish ducking, so the cover is called off in the middle of the
    // movement while he is also killed. Layer 0 has to find its way back to Ready while layer 3
    // lets him fall.
    Run(0.02);
    Set({{"Cover", 0}, {"TargetState", 6}});
    Run(0.5);
    EXPECT_TRUE(Is("Ready", 0));
    EXPECT_TRUE(Is("FallBack", 3));
    // Layer 0 is in Ready by now. It is put elsewhere first, so that finding it there at the end
    // proves that TargetState 5 leads back to it.
    anim.Play("Speed");
    Set({{"TargetState", 5}, {"Revive", 1}});
    Run(2);
    EXPECT_TRUE(Is("Ready", 0));
    EXPECT_TRUE(Is("Upright", 3));
}

// At the speed at which fighters run.
TEST(RunningTest, AFootOnTheGroundStaysThere)
{
    FrameLoop loop;
    World world;
    SceneObject& figure = Instantiate("people/person");
    Animator& anim = figure.Need<Animator>();
    anim.SetInt("TargetState", 5);
    anim.SetFloat("Speed", 1);
    for (int frame = 0; frame < 60; ++frame)
        loop.Step(1.0 / 60);
    const SceneObject& shin = *figure.FindChild("Body/LeftLeg/Shin");
    float last = 0, furthestSlide = 0;
    int framesOnGround = 0, allFramesOnGround = 0;
    for (int frame = 0; frame < 120; ++frame)
    {
        loop.Step(1.0 / 60);
        // The figure moves on by 4 units a second. The foot can stay in its place only if the
        // animation carries it back just as fast.
        figure.SetPosition(figure.Position() + glm::vec3(0, 0, 4.0f / 60));
        // The sole lies 0.37 below the origin of the shin, along the shin's own axis, so it has to
        // turn with it.
        const glm::vec3 sole = shin.Position() + shin.Rotation() * glm::vec3(0, -0.37f, 0);
        framesOnGround = sole.y < 0.01f ? framesOnGround + 1 : 0;
        // The first two frames near the ground are left out, because the foot is still landing.
        // From the third on, each is compared with the frame before.
        if (framesOnGround > 2) // it has come down
        {
            furthestSlide = std::max(furthestSlide, std::abs(sole.z - last));
            ++allFramesOnGround;
        }
        last = sole.z;
    }
    EXPECT_LT(furthestSlide, 0.01f);
    // A foot that never touched the ground would show no slide at all. More than 30 of the 120
    // frames on the ground rule that out.
    EXPECT_GT(allFramesOnGround, 30);
}

TEST_F(FightTest, TheFallenVanishAfterAWhileUnlessTheyGetUp)
{
    const SceneObject& art = ours[0]->Appearance().Art();
    Kill(*ours[0]);
    Run(1);
    // The three paused seconds mustn't count. He vanishes between 1 and 1.6 seconds of fight time
    // after his fall.
    EventManager::Fire(Shootout_PauseRequest{true}, ours[0]);
    Run(3);
    EXPECT_TRUE(art.IsActive());
    EventManager::Fire(Shootout_PauseRequest{false}, ours[0]);
    Run(0.6);
    EXPECT_FALSE(art.IsActive());

    // The first round brings back somebody who has vanished already. The second revives him one
    // second after a fall, while he is still to vanish, and the 2.1 seconds that follow show that
    // the old countdown no longer hides him.
    for (int i = 0; i < 2; ++i)
    {
        ours[0]->Revive();
        Run(0.1);
        EXPECT_TRUE(art.IsActive());
        EXPECT_TRUE(ours[0]->Appearance().Anim()->CurrentState(3).Is("Revive"));
        Run(2);
        EXPECT_TRUE(art.IsActive());
        Kill(*ours[0]);
        Run(1);
    }
}

TEST_F(FightTest, WhoeverGetsUpRunsBackToHisPlaceOnceHeStands)
{
    const auto where = [](const Actor_Shootout* fighter) { return fighter->GetObject().Position(); };
    for (Actor_Shootout* player : ours)
        player->ToggleBrainActivity(true);
    RunUntil([&]
             { return std::ranges::all_of(ours, [](auto* player) { return player->CombatBrain().IsSituated(); }); });
    const std::vector<glm::vec3> places{where(ours[0]), where(ours[1])};
    for (int i : {0, 1})
        Kill(*ours[i]);
    Run(0.1);
    // Now ours[1] has two units to go while ours[0] fell in his place, so both ways of getting
    // back are covered. Where they lie is noted only after this.
    ours[1]->Movement().Warp(places[1] - glm::vec3(0, 0, 2)); // as if he had been on his way
    const std::vector<glm::vec3> fellAt{where(ours[0]), where(ours[1])};
    for (int i : {0, 1})
        ours[i]->Revive_SecondChance(100);
    // 72 frames are 1.2 seconds, just short of the movement's end. Until then neither may shift,
    // nor even ask for speed.
    for (int frame = 0; frame < 72; ++frame) // the movement takes 1.25 seconds
    {
        program->Step(1.0 / 60);
        for (int i : {0, 1})
        {
            ASSERT_EQ(where(ours[i]), fellAt[i]);
            ASSERT_EQ(ours[i]->Input().MoveSpeed, 0);
        }
    }
    RunUntil([&] { return ours[0]->CombatBrain().IsSituated() && ours[1]->CombatBrain().IsSituated(); });
    for (int i : {0, 1})
        EXPECT_LT(glm::distance(where(ours[i]), places[i]), 0.3f);
}

TEST_F(FightTest, AFigureSlidesToWhereItIdlesAndFidgetsThere)
{
    auto& animation = ours[0]->GetObject().Need<ActorAnimation>();
    Animator& anim = *ours[0]->Appearance().Anim();
    ours[0]->Movement().Stop();
    const glm::vec3 home = anim.GetObject().Position(), chair = home + glm::vec3(1, 0, 0);
    animation.AdjustArtToPosition(chair);
    // 43 frames are about 0.72 seconds, and he isn't quite there. The next frame, at about 0.73,
    // must bring him exactly to the chair.
    for (int frame = 0; frame < 43; ++frame)
        program->Step(1.0 / 60);
    EXPECT_GT(glm::distance(anim.GetObject().Position(), chair), 0.01f);
    program->Step(1.0 / 60);
    EXPECT_LT(glm::distance(anim.GetObject().Position(), chair), 0.0001f);
    animation.ReturnArtToInitialPosition();
    // The later call wins: the slide back that began just before mustn't pull him off the chair
    // afterwards.
    animation.AdjustArtToPosition(chair); // he sits down again at once
    Run(1);
    EXPECT_LT(glm::distance(anim.GetObject().Position(), chair), 0.0001f);
    animation.ReturnArtToInitialPosition();
    Run(1);
    EXPECT_LT(glm::distance(anim.GetObject().Position(), home), 0.0001f);

    ours[0]->Input().CanFidget = true;
    RunUntil([&] { return anim.CurrentState(8).Is("Fidget"); });
}
