/*
 * Checks the changes that skills make to a fighter's figures for some seconds or bullets. Effect
 * builds such a change, Trigger applies it to a fighter, and then game time or calculated bullets
 * use it up. The figures are compared before, during and after, mostly for exact equality, because
 * a change that has ended must leave no trace. A long random run mixes many kinds of change with
 * deaths, revivals and pauses, and the last test reads the lines shown to developers.
 */
#include "game/family/things/skill_service.h"
#include "game/records/debug_canvas.h"
#include "game/shootout/fight_clock.h"
#include "tests/shootout/fight_test.h"

using enum SkillEffectType;
using enum SkillTarget;

// The values are texts in the order of X, Y and Z in the name of the type. With stacks a repeated
// change adds to the one before, without it the time begins anew.
static std::shared_ptr<SkillEffect> Effect(SkillEffectType type, SkillTarget target, std::vector<std::string> values,
                                           bool stacks = false)
{
    return SkillEffect::Construct({type, target, stacks, ""}, values, "a test");
}

TEST_F(FightTest, ARepeatedChangeBeginsAnewOrAddsUp)
{
    ActorAttributes& figures = ours[0]->Attributes();
    const auto once = Effect(Raise_Damage_X_Percent_For_Y_Seconds, Self, {"0.5", "2"});
    const auto stacking = Effect(Raise_Dodge_X_Value_For_Y_Seconds, Self, {"10", "2"}, true);
    for (int i = 0; i < 2; ++i)
    {
        once->Trigger(*ours[0], nullptr);
        stacking->Trigger(*ours[0], nullptr);
        // Without stacking the multiplier stays at 1 + 0.5 in both rounds, while the dodge goes
        // from 10 to 20.
        EXPECT_EQ(figures.DamageMultiplier, 1.5);
        EXPECT_EQ(figures.Dodge, 10 * (i + 1));
        Run(1.5);
    }
    // 3 seconds after the first, 1.5 after the second
    EXPECT_EQ(figures.DamageMultiplier, 1.5);
    // The first ten ended at 2 seconds, and the second ten, begun at 1.5, last until 3.5. The
    // damage was renewed at 1.5 too, else it would have ended at 2.
    EXPECT_EQ(figures.Dodge, 10);
    Run(0.7);
    EXPECT_EQ(figures.DamageMultiplier, 1);
    EXPECT_EQ(figures.Dodge, 0);

    // A pause takes nothing away.
    once->Trigger(*ours[0], nullptr);
    EventManager::Fire(Shootout_PauseRequest{true}, ours[0]);
    // Longer than the whole 2 seconds of the change. It still holds 1.5 seconds after the pause
    // and ends within the next 0.7, so paused time did not count.
    Run(5);
    EventManager::Fire(Shootout_PauseRequest{false}, ours[0]);
    Run(1.5);
    EXPECT_EQ(figures.DamageMultiplier, 1.5);
    Run(0.7);
    EXPECT_EQ(figures.DamageMultiplier, 1);
}

TEST_F(FightTest, ACriticalShotWaitsForAHitWithItsBonus)
{
    // Draws come out at the unlucky end of their range, so a critical hit here can only come from
    // the trigger.
    const FixedRandom noLuck({1});
    const ActorAttributes& figures = ours[0]->Attributes();
    auto shootAt = [&](Actor_Shootout& target)
    {
        // A fighter whose pause between bursts is not over has his request dropped, so the pause
        // is cleared before each shot.
        ours[0]->Damage().ResetAttackDelay();
        ours[0]->Damage().RequestDoDamage(target);
        Run(0.9);
    };
    Effect(Fire_X_Percent_Crit_At_Effect_Target, TriggerTarget, {"0.5"})->Trigger(*ours[0], theirs[0]);
    // Begin switched the brains off. This one has to run again to reach its place before it is
    // sent into cover.
    theirs[0]->ToggleBrainActivity(true);
    RunUntil([&] { return theirs[0]->CombatBrain().IsSituated(); });
    theirs[0]->CombatBrain().RequestEnterCover();
    // A shot at somebody in cover does not hit, so both the trigger and its bonus of 0.5 stay for
    // the next target.
    shootAt(*theirs[0]);
    ASSERT_TRUE(theirs[0]->CombatBrain().IsInCover());
    EXPECT_TRUE(figures.FireCritTrigger);
    EXPECT_EQ(figures.BonusCritBuffer, 0.5);
    shootAt(*theirs[1]);
    EXPECT_FALSE(figures.FireCritTrigger);
    EXPECT_EQ(figures.BonusCritBuffer, 0);
}

TEST_F(FightTest, OneChangeEndsAFrame)
{
    const auto effect = Effect(Raise_Dodge_X_Value_For_Y_Seconds, Self, {"1", "0.5"}, true);
    for (int i = 0; i < 3; ++i)
        effect->Trigger(*ours[0], nullptr);
    // All three were triggered in the same frame and are due together, yet they go one by one:
    // this stops in the frame in which the first has gone, and one more step takes the second.
    RunUntil([&] { return ours[0]->Attributes().Dodge < 3; });
    EXPECT_EQ(ours[0]->Attributes().Dodge, 2);
    program->Step(1.0 / 60);
    EXPECT_EQ(ours[0]->Attributes().Dodge, 1);
}

TEST_F(FightTest, ABonusForBulletsEndsWithThem)
{
    const auto effect = Effect(Add_X_Damage_Per_Bullet_For_Y_Bullets, Self, {"5", "2"}, true);
    // Calculating a bullet is enough to use one up; no gun has to fire.
    const auto shoot = [&] { Damage().CalculateDamage(*ours[0], *theirs[0]); };
    const CapoAttribute_Double& bonus = ours[0]->Attributes().BonusDamagePerBullet;
    effect->Trigger(*ours[0], nullptr);
    shoot();
    // One of the first two bullets is left, and two more come: 1 + 2 = 3, each with 5 + 5 = 10.
    effect->Trigger(*ours[0], nullptr); // three bullets now, and twice as much
    for (int bullet = 0; bullet < 3; ++bullet)
    {
        EXPECT_EQ(bonus, 10);
        shoot();
    }
    EXPECT_EQ(bonus, 0);

    // What a fallen one had left doesn't come back to him.
    effect->Trigger(*ours[0], nullptr);
    Kill(*ours[0]);
    Run(0.1);
    ours[0]->Revive_SecondChance(100);
    effect->Trigger(*ours[0], nullptr);
    // The new change is good for two bullets. If the two from before his death had come back, a
    // bonus would remain after these shots.
    shoot();
    shoot();
    EXPECT_EQ(bonus, 0);
}

TEST_F(FightTest, HealthKeepsItsShareOfTheMaximum)
{
    ActorHealth& health = ours[0]->Health();
    const double maximum = health.MaxHealth();
    health.SetHealthNormalised(0.5f);
    Effect(Raise_Max_HP_X_Percent_For_Y_Seconds, Self, {"0.2", "1"})->Trigger(*ours[0], nullptr);
    EXPECT_EQ(health.MaxHealth(), maximum * 1.2);
    EXPECT_EQ(health.HealthNormalised(), 0.5f);
    // Called while the maximum is still raised: what is stored has to be the share of 0.5, not the
    // points, which count for more under the normal maximum.
    health.SetCapoFinalHealth();
    EXPECT_NEAR(ours[0]->CapoData().GetCurrentHealthNormalised(), 0.5, 0.001) << "he takes home what he came with";
    Run(1.2);
    EXPECT_EQ(health.MaxHealth(), maximum);
    EXPECT_EQ(health.HealthNormalised(), 0.5f);

    Effect(Raise_Max_HP_X_Value_For_Y_Seconds, Self, {"1e12", "1"})->Trigger(*ours[0], nullptr);
    // The maximum stops at the largest 32-bit signed integer.
    EXPECT_EQ(health.MaxHealth(), 2147483647);
}

// Whatever comes between: when all changes are over, every figure is exactly what it was.
TEST_F(FightTest, NothingIsLeftOfTenThousandChanges)
{
    // Pointers to members, so that one list reads the same figures from every fighter. A figure
    // left out here is not compared at the end.
    static constexpr CapoAttribute_Double CapoAttributes::*figures[] = {
        &CapoAttributes::MaxHP,
        &CapoAttributes::Defence,
        &CapoAttributes::Accuracy,
        &CapoAttributes::Dodge,
        &CapoAttributes::CrtRateNormalised,
        &CapoAttributes::CrtDmgMultiplier,
        &CapoAttributes::CrtDmgFlat,
        &CapoAttributes::FireRate,
        &CapoAttributes::DamageMultiplier,
        &CapoAttributes::BonusDamagePerBullet,
        &CapoAttributes::EnergyChargeRateMultiplier,
        &CapoAttributes::HealthRegenPerSecond,
        &CapoAttributes::LifeStealNormalised,
        &CapoAttributes::BonusCritBuffer,
    };
    auto figuresOfAll = [&]
    {
        std::vector<double> values;
        for (Actor_Shootout* fighter : Everybody())
        {
            for (auto figure : figures)
                values.push_back(fighter->Attributes().*figure);
            for (double rarity : fighter->Attributes().WeaponRarityBonus.GetModifiedValue())
                values.push_back(rarity);
            values.push_back(fighter->Health().MaxHealth());
        }
        return values;
    };
    const std::vector<double> before = figuresOfAll();

    // The fixed seed makes each run draw the same numbers, so a failure can be repeated.
    Random random(7);
    std::vector<std::shared_ptr<SkillEffect>> effects;
    for (const auto& member : EnumTableOf(SkillEffectType()).Members())
    {
        const auto type = SkillEffectType(member.value);
        if (type == None || type == Stack_Damage || type == Reduce_Enemy_Health)
            continue; // the second one is for good
        for (SkillTarget target : {Self, SelfTeam_Inclusive, EnemyTeam, EnemyTeam_Random, SelfTeam_Random_Dead})
            for (bool stacks : {false, true})
            {
                // The upper bound is exclusive, as the use for indices below shows: this gives 1
                // to 3 seconds.
                const std::string seconds = ToText(random.Int(1, 4));
                // The time stands in second and in third place, because some types take it as Y
                // and others as Z.
                std::vector<std::string> values = {ToText(random.Float(0.1f, 0.7f)), seconds, seconds};
                if (type == Raise_X_Rarity_Weapon_Damage_Y_Percent_For_Z_Seconds)
                    values[0] = "Common";
                effects.push_back(Effect(type, target, values, stacks));
                ASSERT_TRUE(effects.back());
            }
    }

    // The first of each side stays on his feet, else the fight would be over.
    for (int step = 0; step < 10000; ++step)
    {
        const std::vector<Actor_Shootout*> all = Everybody();
        Actor_Shootout& one = *all[random.Int(0, int(all.size()))];
        // Draws 0 to 9: the cases 0 to 5 have one chance in ten each, and the remaining four in
        // ten trigger an effect.
        switch (random.Int(0, 10))
        {
        case 0:
            program->Step(1.0 / 60);
            break;
        case 1:
            program->Step(0.2);
            break;
        case 2:
            if (random.Int(0, 20) == 0 && &one != ours[0] && &one != theirs[0])
                Kill(one);
            break;
        case 3:
            if (one.IsDead())
                one.Revive_SecondChance(random.Int(1, 300));
            break;
        case 4:
            // Only one request in four asks for a pause, so that time goes on often enough for
            // changes to end.
            EventManager::Fire(Shootout_PauseRequest{random.Int(0, 4) == 0}, &one);
            break;
        case 5:
            Damage().CalculateDamage(one, *all[random.Int(0, int(all.size()))]);
            break;
        default:
            if (!one.IsDead())
                effects[random.Int(0, int(effects.size()))]->Trigger(one, theirs[0]);
        }
    }
    // Guards the comparison at the end, which would mean nothing if the effects had changed no
    // figure.
    EXPECT_NE(figuresOfAll(), before);

    // The last request may have been a pause, under which the time of the changes would stand
    // still.
    EventManager::Fire(Shootout_PauseRequest{false}, ours[0]);
    const FixedRandom nobodyDodges({1});
    // Changes counted in bullets do not end with time, so they are shot away here. The limit of
    // 5000 ends the loop even if a count never falls.
    for (Actor_Shootout* fighter : Everybody())
        for (int bullet = 0; bullet < 5000 && fighter->Attributes().BonusDamagePerBullet.ActionLimitCount > 0; ++bullet)
            Damage().CalculateDamage(*fighter, *fighter);
    for (Actor_Shootout* fighter : Everybody())
    {
        fighter->Attributes().FireCritTrigger.SetTrigger(true); // which spends the bonus for it
        Damage().CalculateDamage(*fighter, *fighter);
    }
    RunUntil(
        [&]
        {
            return std::ranges::all_of(Everybody(),
                                       [](Actor_Shootout* fighter) { return fighter->Attributes().Buffs().empty(); });
        });
    // Doubles are compared exactly. Undoing a change by subtraction would not pass: 0.1 + 0.2 -
    // 0.2 is not quite 0.1.
    EXPECT_EQ(figuresOfAll(), before);
}

TEST_F(FightTest, DevelopersReadWhatAFighterHasAndWhatHisLastBulletDid)
{
    // Static, so that the lambda below can use it without a capture.
    static std::map<std::pair<SceneObject*, std::string>, std::string> lines;
    DebugCanvas::showLine = [](std::string_view key, std::string value, SceneObject* owner) {
        lines[{owner, std::string(key)}] = std::move(value);
    };
    auto read = [&](const char* key) { return lines[{&ours[0]->PlaceOverHead(), key}]; };

    Effect(Raise_Dodge_X_Value_For_Y_Seconds, Self, {"10", "1.9"})->Trigger(*ours[0], nullptr);
    Effect(Add_X_Damage_Per_Bullet_For_Y_Bullets, Self, {"5", "99"})->Trigger(*ours[0], nullptr);
    EventManager::Fire(Shootout_PauseRequest{true}, ours[0]); // he has time to read
    Run(0.1);
    EXPECT_EQ(read("Health"), ToText(ours[0]->Health().CurrentHealth()));
    EXPECT_EQ(read("Attributes").substr(0, 4), "\nHP:");
    // Time is shown in whole seconds, so 1.9 reads 2, and the pause keeps it from running down. A
    // change counted in bullets shows that word in place of a time.
    EXPECT_EQ(read("Buffs"), "\nDODGE (10)(t: 2)\nDMG_INCR_VAL (5)(t: bullets)");
    // No bullet has been calculated yet; a line that was never shown reads as an empty text.
    EXPECT_EQ(read("RawDMG"), "");
    EventManager::Fire(Shootout_PauseRequest{false}, ours[0]);
    Damage().RequestBurst(*ours[0], *theirs[0]);
    Run(1);
    EXPECT_GT(std::stod(read("RawDMG")), 5);
    EXPECT_EQ(read("PerkDMG"), "5");
    // The hook is static and outlives this test, so later fights would go on writing to the map.
    DebugCanvas::showLine = nullptr;
}
