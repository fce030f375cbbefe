/*
 * Checks what a bullet does and how shots are fired, from single figures to a team leaving the
 * room. CalculateDamage works out one bullet from the figures of both fighters, while
 * RequestDoDamage sends a whole burst that lands after its flight. Most tests fix the random draws
 * so that exact numbers can be expected. The later ones cover fallen, hidden, unharmed and
 * vanished fighters, and make sure that neither an attack nor a fight stays open for good.
 */
#include "game/family/things/skill_service.h"
#include "tests/backend/remote_value.h"
#include "tests/shootout/fight_test.h"

#include <cmath>

using Type = AttributeOffsetType;

// What one bullet does. The gun adds 30 and fires 2.4 bullets a second: with an attack of 210 a bullet hits for 100.
TEST_F(FightTest, ABulletDoesWhatBothFightersFiguresSay)
{
    struct Case
    {
        const char* what;
        std::function<void(ActorAttributes& attacker, ActorAttributes& defender)> change;
        double place; // of the numbers drawn in their range: 0 is luck for whoever hopes for it
        double damage;
        bool crit = false, dodge = false;
    };
    // The plain bullet is (210 + 30) / 2.4 = 100. Parts of a point are rounded up: 210.024 gives
    // 100.01, so 101. Defence takes its share off, but at least 1 is left, and negative defence
    // counts as none. A critical hit does four times the damage.
    const Case cases[] = {
        {"plain", [](auto&, auto&) {}, 1, 100},
        {"a critical hit", [](auto&, auto&) {}, 0, 400, true},
        {"part of a point", [](auto& a, auto&) { a.Attack.BaseValue = 210.024; }, 1, 101},
        {"defence", [](auto&, auto& d) { d.Defence.BaseValue = 0.25; }, 1, 75},
        {"full defence", [](auto&, auto& d) { d.Defence.BaseValue = 1.5; }, 1, 1},
        {"bad defence", [](auto&, auto& d) { d.Defence.BaseValue = -1; }, 1, 100},
        {"no more than twice the damage", [](auto& a, auto&) { a.DamageMultiplier.BaseValue = 5; }, 1, 200},
        {"a bonus comes after it",
         [](auto& a, auto&)
         {
             // The limit of twice the damage holds for the multiplier only. The bonus is added
             // afterwards: 100 * 2 + 5 = 205.
             a.DamageMultiplier.BaseValue = 2;
             a.BonusDamagePerBullet.BaseValue = 5;
         },
         1, 205},
        {"a dodge", [](auto&, auto& d) { d.Dodge.BaseValue = 1; }, 0, 0, false, true},
        {"who aims as well as the other one ducks",
         [](auto& a, auto& d) { a.Accuracy.BaseValue = d.Dodge.BaseValue = 50; }, 0, 400, true},
        {"a dodge costs no bonus",
         [](auto& a, auto& d)
         {
             // A dodge of 100 succeeds even with the unluckiest draw. The bullet itself then does
             // nothing, but the bonus of 7 still arrives.
             d.Dodge.BaseValue = 100;
             a.BonusDamagePerBullet.BaseValue = 7;
         },
         1, 7, false, true},
        {"a forced critical hit", [](auto& a, auto&) { a.FireCritTrigger.SetTrigger(true); }, 1, 400, true},
        {"a good gun", [](auto& a, auto&) { a.WeaponRarityBonus.Modify(Type::Value, 1, 0); }, 1, 113},
        {"more than a number holds", [](auto& a, auto&) { a.Attack.BaseValue = 1e12; }, 1, 2147483647},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.what);
        ActorAttributes &attacker = ours[0]->Attributes(), &defender = theirs[0]->Attributes();
        // Set anew for each case, since some of them change the attack.
        attacker.Attack.BaseValue = 210;
        c.change(attacker, defender);
        const FixedRandom luck({c.place});
        const CalculatedDamageResult result = Damage().CalculateDamage(*ours[0], *theirs[0]);
        EXPECT_EQ(result.rawDamageDone, c.damage);
        EXPECT_EQ(result.didCrit, c.crit);
        EXPECT_EQ(result.didDodge, c.dodge);
        // The cases share the same two fighters, so whatever a case changed is put back here. A
        // new case that touches another figure has to add it to this list, or it will alter the
        // cases after it.
        for (ActorAttributes* figures : {&attacker, &defender})
        {
            figures->Defence.BaseValue = figures->Accuracy.BaseValue = figures->Dodge.BaseValue = 0;
            figures->BonusDamagePerBullet.BaseValue = 0;
            figures->DamageMultiplier.BaseValue = 1;
            figures->FireCritTrigger.Clear();
            figures->WeaponRarityBonus.Clear();
        }
    }
}

// Enforcers beat hustlers, these negotiators, and those enforcers: for the player, and unless he was lucky.
TEST_F(FightTest, ClassesCountForThePlayer)
{
    // Rows are attackers and columns defenders, both in the order in which the first three
    // fighters of each side stand: enforcer, hustler, negotiator.
    const float expected[3][3] = {{1, 1.25f, 0.8f}, {0.8f, 1, 1.25f}, {1.25f, 0.8f, 1}};
    const FixedRandom noLuck({1});
    for (int attacker = 0; attacker < 3; ++attacker)
        for (int defender = 0; defender < 3; ++defender)
        {
            ours[attacker]->Attributes().Attack.BaseValue = theirs[attacker]->Attributes().Attack.BaseValue = 210;
            const auto hit = Damage().CalculateDamage(*ours[attacker], *theirs[defender]);
            EXPECT_EQ(hit.attributeMultiplier, expected[attacker][defender]);
            EXPECT_EQ(hit.rawDamageDone, 100 * expected[attacker][defender]);
            // Rivals get neither the gain nor the loss: whatever the classes, their bullet does
            // 100.
            EXPECT_EQ(Damage().CalculateDamage(*theirs[attacker], *ours[defender]).rawDamageDone, 100);
        }
    const FixedRandom luck({0});
    // An enforcer against a hustler would have 1.25, but a critical hit leaves the class out: 400
    // and not 500.
    EXPECT_EQ(Damage().CalculateDamage(*ours[0], *theirs[1]).rawDamageDone, 400);
    EXPECT_EQ(Damage().GetCounterAttribute(Capo::Stats::Hustler), Capo::Stats::Enforcer);
    EXPECT_EQ(Damage().GetCounterAttribute(Capo::Stats::Negotiator), Capo::Stats::Hustler);
    EXPECT_EQ(Damage().GetCounterAttribute(Capo::Stats::Enforcer), Capo::Stats::Negotiator);
}

TEST_F(FightTest, TheTeamCanMakeRivalsShotsWeaker)
{
    const FixedRandom noLuck({1});
    // Whatever the name says, the value scales what the rivals' bullets do: 100 becomes 50, while
    // the player's stay at 100.
    const RemoteValue half("difficulty_shootout_enemy_health_multiplier", "0.5");
    ours[0]->Attributes().Attack.BaseValue = theirs[0]->Attributes().Attack.BaseValue = 210;
    EXPECT_EQ(Damage().CalculateDamage(*ours[0], *theirs[0]).rawDamageDone, 100);
    EXPECT_EQ(Damage().CalculateDamage(*theirs[0], *ours[0]).rawDamageDone, 50);
}

// Two bullets leave 0.16 seconds apart and fly 20 units a second. Nobody else shoots before the last one has landed.
TEST_F(FightTest, OnlyOneFiresAtATime)
{
    const FixedRandom noLuck({1});
    int hits = 0, bursts = 0;
    EventManager::Listen<Event_DamageDone>([&] { ++hits; });
    EventManager::Listen<Event_DamageCycleComplete>([&] { ++bursts; });
    ours[0]->Damage().ResetAttackDelay();
    ours[1]->Damage().ResetAttackDelay();
    const float flight =
        glm::distance(ours[0]->GetObject().Position(), theirs[0]->GetObject().Position()) / Damage().BulletSpeed();

    ours[0]->Damage().RequestDoDamage(*theirs[0]);
    ours[1]->Damage().RequestDoDamage(*theirs[0]);
    EXPECT_TRUE(Damage().AttackPending());
    // Ends just before the first bullet lands. The next step goes to 0.05 seconds after it, and
    // 0.16 more take in the second bullet, with which the burst is complete.
    Run(flight - 0.05);
    EXPECT_EQ(hits, 0);
    Run(0.1);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(bursts, 0);
    Run(0.16);
    EXPECT_EQ(hits, 2);
    EXPECT_EQ(bursts, 1);
    // The request of the second fighter was dropped and not put in a queue, else his attack would
    // be pending now.
    EXPECT_FALSE(Damage().AttackPending());

    ours[0]->Damage().RequestDoDamage(*theirs[0]); // his own pause isn't over
    EXPECT_FALSE(Damage().AttackPending());
    // He has not fired yet, so no pause of his own holds him back once the first burst is over.
    ours[1]->Damage().RequestDoDamage(*theirs[0]);
    EXPECT_TRUE(Damage().AttackPending());
}

// Of a burst, only the bullet that fells him counts: he is heard once.
TEST_F(FightTest, WhoHasFallenIsHitNoMore)
{
    const FixedRandom noLuck({1});
    int hits = 0;
    EventManager::Listen<Event_DamageDone>([&] { ++hits; });
    // So little health is left that the first bullet of the burst fells him while the second is
    // still to come.
    theirs[0]->Health().SetHealthNormalised(0.001f);
    ours[0]->Damage().ResetAttackDelay();
    ours[0]->Damage().RequestDoDamage(*theirs[0]);
    Run(1.5);
    EXPECT_TRUE(theirs[0]->IsDead());
    EXPECT_EQ(hits, 1);
}

TEST_F(FightTest, ShotsGoOnWhateverGoesWrong)
{
    const FixedRandom noLuck({1});
    // Throws at every hit. The attack has to be closed all the same, because a pending one would
    // keep everybody else from shooting.
    EventManager::Listen<Event_DamageDone>([] { throw InvalidOperationError("a listener with a bad day"); });
    for (Actor_Shootout* target : {theirs[0], theirs[1]})
    {
        ours[0]->Damage().ResetAttackDelay();
        ours[0]->Damage().RequestDoDamage(*target);
        EXPECT_TRUE(Damage().AttackPending());
        // In the second round the target disappears after the shot was requested and before it can
        // land.
        if (target == theirs[1])
            target->GetObject().Destroy();
        Run(1.5);
        EXPECT_FALSE(Damage().AttackPending());
    }

    // Who has gone meanwhile hits all the same.
    const double before = theirs[2]->Health().CurrentHealth();
    ours[1]->Damage().ResetAttackDelay();
    ours[1]->Damage().RequestDoDamage(*theirs[2]);
    Run(0.05);
    ours[1]->GetObject().Destroy();
    Run(1.5);
    EXPECT_LT(theirs[2]->Health().CurrentHealth(), before);
    EXPECT_FALSE(Damage().AttackPending());
}

TEST_F(FightTest, DevelopersKeepAFighterFromAllHarm)
{
    const double before = theirs[0]->Health().CurrentHealth();
    theirs[0]->Health().GodMode = true;
    ours[0]->Damage().RequestDoDamage(*theirs[0]);
    Damage().DoDamageToAll(20, *ours[0]);
    Run(2);
    EXPECT_EQ(theirs[0]->Health().CurrentHealth(), before);
    // The one beside him did lose health, so the blow to all was really dealt.
    EXPECT_LT(theirs[1]->Health().CurrentHealth(), before);
}

TEST_F(FightTest, NothingHitsWhoeverHides)
{
    theirs[0]->ToggleBrainActivity(true);
    RunUntil([&] { return theirs[0]->CombatBrain().IsSituated(); });
    theirs[0]->CombatBrain().RequestEnterCover();
    ASSERT_TRUE(theirs[0]->CombatBrain().IsInCover());
    // The target is drawn at random among four rivals. If the hidden one could be chosen, 40 draws
    // would miss him only about once in 100,000 runs.
    for (int i = 0; i < 40; ++i)
        EXPECT_NE(SkillService::GetTarget(SkillTarget::EnemyTeam_Random, *ours[0], nullptr).at(0), theirs[0]);
    const double before = theirs[0]->Health().CurrentHealth();
    // Life steal at its full share would turn any damage done into health. Starting from half, the
    // shooter has room to gain, so an unchanged 0.5 shows that he got nothing.
    ours[0]->Attributes().LifeStealNormalised.BaseValue = 1;
    ours[0]->Health().SetHealthNormalised(0.5f);
    ours[0]->Damage().ResetAttackDelay();
    ours[0]->Damage().RequestDoDamage(*theirs[0]);
    Damage().DoDamageToAll(20, *ours[0]);
    Run(0.8);
    EXPECT_EQ(ours[0]->Health().HealthNormalised(), 0.5f) << "nobody gets well by shooting at crates";
    EXPECT_EQ(theirs[0]->Health().CurrentHealth(), before);
    // The blow to all passes over the hidden one only; the next rival loses exactly 20.
    EXPECT_EQ(theirs[1]->Health().CurrentHealth(), theirs[1]->Health().MaxHealth() - 20);
}

// Whoever is left after a victory reaches the door, and nobody blocks it for good.
TEST_F(FightTest, WinnersLeaveTheRoom)
{
    ShootoutScene& scene = *Fights().ActiveShootoutScene;
    // A copy, so that the room can be changed before the scene is set up with it again.
    ShootoutInfo info = scene.Info();
    info.ShootoutRooms[0].layoutTemplate = "rooms/duel";
    // Each round another of the four falls, so that the three who are left start from different
    // places.
    for (size_t fallen = 0; fallen < 4; ++fallen)
    {
        bool isOver = false;
        // The flag belongs to this round and the callback refers to it, so it has to be set again
        // in each.
        scene.OnDecided = [&](bool) { isOver = true; };
        scene.Init(info).Forget();
        Run(0.5);
        // The teams are asked for again, because ours and theirs were filled before this Init.
        Kill(*Fights().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam)[fallen]);
        for (Actor_Shootout* rival : Fights().GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1))
            Kill(*rival);
        RunUntil([&] { return isOver; });
    }
}

TEST_F(FightTest, APauseDuringTheLastShotKeepsNobodyInTheRoom)
{
    for (Actor_Shootout* player : ours)
        player->ToggleBrainActivity(true);
    // Lets the fight get going, so that the rivals fall and the pause comes in the middle of the
    // shooting.
    Run(3);
    for (Actor_Shootout* rival : theirs)
        Kill(*rival);
    EventManager::Fire(Shootout_PauseRequest{true}, ours[0]);
    Run(0.5);
    // Taken half a second into the pause and compared after another half, so any walking on would
    // show.
    const glm::vec3 place = ours[0]->GetObject().Position();
    Run(0.5);
    EXPECT_EQ(ours[0]->GetObject().Position(), place);
    EventManager::Fire(Shootout_PauseRequest{false}, ours[0]);
    RunUntil([this] { return StatePath() != "ShootOut.Gameplay_Main"; });
}
