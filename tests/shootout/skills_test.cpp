/*
 * Builds small skill tables as text, loads them through SkillService and checks in a staged
 * shootout who fires, on which event and with what result. A typical test sets the table, lets
 * fighters learn from it, causes a hit, a heal or a bare event, and then looks at who fired. The
 * fixture collects the owner of a triggered skill in one list, and reading the list empties it, so
 * a test sees just what happened since it last asked. The tests of targets and of effects need no
 * table: they ask SkillService or a constructed SkillEffect directly.
 */
#include "game/family/people/character_data.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/skill_service.h"
#include "game/family/things/weapon_service.h"
#include "game/records/audio_cues.h"
#include "tests/shootout/fight_test.h"

using enum SkillEffectType;
using enum SkillTarget;

class SkillTest : public FightTest
{
protected:
    // One line of the table, with defaults that make a valid skill, so a test names only the
    // fields it is about. In the value columns a slash separates the ranks and a bar the figures
    // within one rank: "[0.1|5]/[0.2|5]" is 10% for 5 seconds at the first rank and 20% for 5
    // seconds at the second.
    struct Row
    {
        std::string id = "Skill", trigger = "On_Death", triggerValues = "N/A", triggerTarget = "SelfTeam_Inclusive",
                    effect = "Raise_Damage_X_Percent_For_Y_Seconds", values = "[0.1|5]/[0.2|5]", target = "Self";
        std::string colour = "C9A052";
    };

    // Replaces the whole skill table. The figures of a row must stand in the order of the header's
    // 17 columns, and no field may hold a comma, as that would push the rest one column on.
    // InitEssentials reads the new text, so fighters have to learn after this call.
    static void SetSkills(const std::vector<Row>& rows)
    {
        std::string text = "id,triggertype,triggerparams,triggertarget,effecttype,effectparams,effecttarget,"
                           "effectcanstack,namelocid,descriptionlocid,iconaddress,messagelocid,messageiconaddress,"
                           "rarity,messageiconcolor,bufftype,audiostring\n";
        for (const Row& row : rows)
            text += Format(
                "{0},{1},{2},{3},{4},{5},{6},false,Rage,RageDescription,icon,Rage,icon,Rare,{7},Buff,UI_Purchase\n",
                row.id, row.trigger, row.triggerValues, row.triggerTarget, row.effect, row.values, row.target,
                row.colour);
        SetTable("skill_config", text);
        Service::Get<SkillService>().InitEssentials();
    }

    // Who has fired since the last question.
    std::vector<Actor_Shootout*> Fired() { return std::exchange(fired, {}); }
    // In the order of firing, with a fighter listed once for each time he fired. The tests compare
    // order and repeats too.
    std::vector<Actor_Shootout*> fired;

    SkillTest()
    {
        EventManager::Listen<ShootoutEvent_SkillTriggered>([this](const ShootoutEvent_SkillTriggered& event)
                                                           { fired.push_back(event.owner.Get()); });
    }

    // Everybody of their kind has these skills from now on, but only they have them ready.
    static void Learn(const std::vector<Actor_Shootout*>& fighters, const std::vector<std::string>& skills = {"Skill"})
    {
        for (Actor_Shootout* fighter : fighters)
        {
            // The ids lie in the character's data, which is handed out as const, hence the cast.
            // They must be in place before RegisterSkills, which readies them for this fighter.
            const_cast<CharacterData&>(fighter->CapoData().GetCharacterData()).skillIds = skills;
            fighter->Attributes().RegisterSkills();
        }
    }

    // One attack with its luck decided beforehand: in these tests a place of 0 brings the dodge or
    // the critical hit, and 1 brings neither. The luck lasts until the method returns, so it also
    // covers the bullets that land during the 0.9 seconds. The delay is reset because fighters may
    // have shot a moment ago.
    void Hit(Actor_Shootout& shooter, Actor_Shootout& target, double place)
    {
        const FixedRandom luck({place});
        shooter.Damage().ResetAttackDelay();
        shooter.Damage().RequestDoDamage(target);
        Run(0.9);
    }
};

using Fighters = std::vector<Actor_Shootout*>;

TEST_F(SkillTest, ABrokenRowCostsOnlyItself)
{
    // Rows count from 0 without the header, so the second "Good" is row 3. NoShare fails because
    // its trigger needs a number and the default is "N/A". Two skills are left: the first Good,
    // and OneBadRank, which loses only its middle rank.
    SetSkills({{.id = "Good"},
               {.id = "NoTrigger", .trigger = "On_Holiday"},
               {.id = "NoEffect", .effect = "Rage"},
               {.id = "Good", .effect = "Heal_X_Value"},
               {.id = "NoColour", .colour = "gold"},
               {.id = "OneBadRank", .values = "[0.1|5]/[much|5]/[0.3|5]"},
               {.id = "NoShare", .trigger = "Health_Below_X_Percent"}});
    EXPECT_EQ(SkillService::AllSkills().size(), 2u);
    ASSERT_TRUE(SkillService::TryGetSkill("Good"));
    // The first row with an id wins; the later Good would have healed.
    EXPECT_EQ(SkillService::TryGetSkill("Good")->SkillEffects[0]->Type, Raise_Damage_X_Percent_For_Y_Seconds);
    EXPECT_EQ(SkillService::TryGetSkill("OneBadRank")->SkillEffects.size(), 2u);
    for (const char* fault : {"NoTrigger at row: 1", "NoEffect at row: 2", "Good again at row: 3", "NoColour at row: 4",
                              "NoShare at row: 6"})
        EXPECT_TRUE(log.Has(Severity::Error, fault)) << fault;
    EXPECT_FALSE(SkillService::TryGetSkill("Unknown"));
    EXPECT_TRUE(log.Has(Severity::Error, "Unable to find skill with id Unknown"));
}

TEST_F(SkillTest, SkillsGrowWithTheStars)
{
    SetSkills({{.trigger = "Health_Below_X_Percent", .triggerValues = "[0.3]/[0.4]/[0.5]", .triggerTarget = "Self"}});
    // The substrings for going from rank 0 to rank 1 come in the order trigger figure, effect
    // figure, seconds. 0.3 and 0.4 become 30% and 40%, 0.1 and 0.2 become 10% and 20%, and the 5
    // seconds stay alone because both ranks have the same.
    const SkillDefinition& skill = *SkillService::TryGetSkill("Skill");
    std::vector<std::string> texts;
    for (const LocSubstring& text : skill.GetDescriptionSubstrings(0, 1))
        texts.push_back(text.SubString());
    // The marks around the text are a left-to-right mark, which keeps the order in right-to-left
    // languages, and no-break spaces, which hold the arrow and its figures on one line.
    EXPECT_EQ(texts, (std::vector<std::string>{"\u200E30%\u00A0→\u00A0<color=#8BC945>40%</color>",
                                               "\u200E10%\u00A0→\u00A0<color=#8BC945>20%</color>", "5"}));

    // Beyond the last rank he has that one: the third threshold and the second effect.
    ours[0]->CapoData().rankIndex = 4;
    // Naming the fighter twice and the skill twice must not make it fire twice.
    Learn({ours[0], ours[0]}, {"Skill", "Skill"});
    // A small hit takes him from 51% to just under 50%. The thresholds of 30% and 40% would stay
    // silent here, so firing shows that the third one is used.
    ours[0]->Health().SetHealthNormalised(0.51f);
    Hit(*theirs[0], *ours[0], 1);
    EXPECT_EQ(Fired(), Fighters{ours[0]});
    // The second effect, added once, is still running after the 0.9 seconds of the hit. The figure
    // went through a float, so the expected one does too; a plain 0.2 would differ in the last
    // digits.
    EXPECT_EQ(ours[0]->Attributes().DamageMultiplier, 1 + double(0.2f));
}

TEST_F(SkillTest, EachTriggerHearsItsEvent)
{
    // The trigger target says whose event a skill listens to, seen from its owner. When ours[1]
    // uses a perk, SelfTeam_Exclusive fires for ours 0, 2 and 3, as he is a teammate of theirs but
    // not of himself. EnemyTeam fires for theirs[0], to whom he is a rival.
    struct Case
    {
        const char* trigger;
        const char* target;
        // Called twice in each case, first with the skill registered and then without, so it must
        // bear repeating and put back what it changes.
        std::function<void()> happens;
        Fighters fire; // of the four of ours and the first rival, who all have the skill
    };
    auto perk = [](Actor_Shootout* who) { EventManager::Fire(OnPerkActivated{PerkId::None, who}, who); };
    auto heal = [](Actor_Shootout* who) { EventManager::Fire(OnCapoHealed{who->Team(), who}, who); };
    const Case cases[] = {
        {"Start_Of_Shootout",
         "Self",
         [&] { EventManager::Fire(ShootoutEvent_AllActorsSituatedFirstTime{}, ours[0]); },
         {ours[0], ours[1], ours[2], ours[3], theirs[0]}},
        {"Start_Of_Shootout",
         "Enemy",
         [&] { EventManager::Fire(ShootoutEvent_AllActorsSituatedFirstTime{}, ours[0]); },
         {}},
        {"Start_Of_Shootout_Immediate",
         "SelfTeam_Inclusive",
         [&] { EventManager::Fire(Au_LoadShootoutScene{}, ours[0]); },
         {ours[0], ours[1], ours[2], ours[3], theirs[0]}},
        {"Start_Of_Shootout_Immediate_With_Weapon_Equipped",
         "Self",
         [&] { EventManager::Fire(Au_LoadShootoutScene{}, ours[0]); },
         {ours[3]}},
        {"On_Perk_Used", "SelfTeam_Exclusive", [&] { perk(ours[1]); }, {ours[0], ours[2], ours[3]}},
        {"On_Perk_Used", "EnemyTeam", [&] { perk(ours[1]); }, {theirs[0]}},
        {"On_Perk_Used", "TriggerTarget", [&] { perk(ours[1]); }, {}},
        {"On_Capo_Healed", "Self", [&] { heal(ours[2]); }, {ours[2]}},
        {"On_Dodge",
         "Self",
         [&]
         {
             // With this dodge and a luck of 0 both bullets miss. It goes back to 0 so that later
             // cases can hit him.
             theirs[0]->Attributes().Dodge.BaseValue = 100;
             Hit(*ours[0], *theirs[0], 0);
             theirs[0]->Attributes().Dodge.BaseValue = 0;
         },
         {theirs[0], theirs[0]}}, // two bullets
        {"On_Crit_Hit", "Self", [&] { Hit(*ours[0], *theirs[1], 0); }, {ours[0], ours[0]}},
        {"On_Crit_Hit", "Self", [&] { Hit(*ours[0], *theirs[1], 1); }, {}},
        {"On_Crit_Hit",
         "Self", // the first bullet wasn't his luck
         [&]
         {
             // The effect promises one critical hit whatever the luck. With a luck of 1 the first
             // bullet uses the promise up and the second is an ordinary one, so he fires once
             // where the case with a luck of 0 has him fire twice.
             SkillEffect::Construct({Fire_Crit_At_Random_Enemy, EnemyTeam_Random, false, ""}, {"1"}, "")
                 ->Trigger(*ours[0], nullptr);
             Hit(*ours[0], *theirs[1], 1);
             EXPECT_FALSE(ours[0]->Attributes().FireCritTrigger);
         },
         {ours[0]}},
        {"On_Death",
         "SelfTeam_Inclusive", // he himself can't any more
         [&]
         {
             // Nobody brings him back, so this case has to stay the last: the perk cases need him
             // alive. The short run gives the death time to be dealt with.
             Kill(*ours[1]);
             Run(0.1);
         },
         {ours[0], ours[2], ours[3]}},
    };
    // Of the fighters who learn the skill only he is given this weapon, which is why he alone
    // answers to the trigger that asks for one.
    ours[3]->CapoData().EquipWeapon(WeaponService::TryGet("The Typewriter").get(), 1, false);
    for (const Case& c : cases)
    {
        SCOPED_TRACE(std::string(c.trigger) + " " + c.target);
        SetSkills({{.trigger = c.trigger, .triggerTarget = c.target}});
        // Once per case, because each case has a table of its own and the last one ended with
        // everybody deregistered.
        Learn({ours[0], ours[1], ours[2], ours[3], theirs[0]});
        for (Actor_Shootout* fighter : Everybody())
            fighter->Health().SetHealthNormalised(1);
        // Drops whatever the preparations may have set off.
        Fired();
        c.happens();
        EXPECT_EQ(Fired(), c.fire);
        // The same event again must find nobody listening; a skill left over here would also fire
        // in the cases that follow.
        for (Actor_Shootout* fighter : Everybody())
            fighter->Attributes().DeregisterSkills();
        c.happens();
        EXPECT_EQ(Fired(), Fighters{});
        Run(0.7); // until a perk's slow motion is over
    }
}

TEST_F(SkillTest, LowHealthCountsWhenAHitBringsIt)
{
    // A figure without brackets is a single rank.
    SetSkills({{.trigger = "Health_Below_X_Percent", .triggerValues = "0.5", .triggerTarget = "Self"}});
    Learn({ours[0]});
    // The trigger is the crossing, not the state. From 60% a small hit stays above half. From
    // exactly 50%, which isn't below yet, it crosses. From 40% he was below before. The second 50%
    // shows that the skill can fire again once he has recovered.
    for (const auto& [before, fires] : {std::pair(0.6, false), {0.5, true}, {0.4, false}, {0.5, true}})
    {
        // Setting the health directly isn't a hit, so it must not fire by itself.
        ours[0]->Health().SetHealthNormalised(float(before));
        EXPECT_EQ(Fired().size(), 0u);
        Hit(*theirs[0], *ours[0], 1); // a few of a hundred
        EXPECT_EQ(Fired().size(), size_t(fires)) << before;
    }

    const std::pair<const char*, std::function<void()>> others[] = {
        {"a perk",
         [&] {
             // The effect aims at Enemy, which is the man the owner is fighting, not the second
             // argument of Trigger.
             SkillEffect::Construct({Reduce_Enemy_Health, Enemy, false, ""}, {"0.2"}, "")->Trigger(*theirs[0], ours[0]);
         }},
        {"a grenade", [&] { Damage().DoDamageToAll(20, *theirs[0]); }},
    };
    // Must come before the loop, since the perk strikes whoever theirs[0] has as his target.
    theirs[0]->CombatBrain().TargetFighter = ours[0];
    for (const auto& [what, happens] : others)
    {
        ours[0]->Health().SetHealthNormalised(0.5f);
        happens();
        EXPECT_EQ(Fired().size(), 1u) << what;
    }

    // The share is under half before the hit, so the hit crosses nothing. The effect raises his
    // maximum by 100% for a minute, which must not make the old health count as having been above
    // the threshold.
    ours[0]->Health().SetHealthNormalised(0.45f);
    SkillEffect::Construct({Raise_Max_HP_X_Percent_For_Y_Seconds, Self, false, ""}, {"1", "60"}, "")
        ->Trigger(*ours[0], nullptr);
    Hit(*theirs[0], *ours[0], 1);
    EXPECT_EQ(Fired().size(), 0u) << "he was below already, however much he could have now";
}

TEST_F(SkillTest, AHealIsHeardOnceByEachWhateverHisStars)
{
    // Three values for three ranks, but one event: each of the two answers once, not once per
    // value, although ours[1] stands at the third rank.
    SetSkills(
        {{.trigger = "On_Capo_Healed", .effect = "Heal_X_Value", .values = "[1]/[2]/[3]", .target = "TriggerTarget"}});
    ours[1]->CapoData().rankIndex = 2;
    Learn({ours[0], ours[1]});
    EventManager::Fire(OnCapoHealed{ours[2]->Team(), ours[2]}, ours[2]);
    EXPECT_EQ(Fired(), (Fighters{ours[0], ours[1]}));
}

TEST_F(SkillTest, HealsThatFollowHealsComeToAnEnd)
{
    // If each heal were heard by all, two skills on four fighters would give 8 answers with 4
    // heals each, so 32 heals, and those would give 256 answers more. The third round would pass
    // the limit of 1000, and without an end the Fire below would not return.
    SetSkills({{.id = "One",
                .trigger = "On_Capo_Healed",
                .effect = "Heal_X_Value",
                .values = "1",
                .target = "SelfTeam_Inclusive"},
               {.id = "Two",
                .trigger = "On_Capo_Healed",
                .effect = "Heal_X_Value",
                .values = "1",
                .target = "SelfTeam_Inclusive"}});
    Learn(ours, {"One", "Two"});
    EventManager::Fire(OnCapoHealed{ours[0]->Team(), ours[0]}, ours[0]);
    EXPECT_LT(Fired().size(), 1000u);
}

TEST_F(SkillTest, TargetsAreWhoeverTheyName)
{
    // One dead on each side, to tell the living from the whole team.
    Kill(*ours[2]);
    Kill(*theirs[3]);
    Run(0.1);
    ours[0]->CombatBrain().TargetFighter = theirs[1];
    // Two with the same low share: the lowest health is a tie, and both are wanted.
    ours[1]->Health().SetHealthNormalised(0.2f);
    ours[3]->Health().SetHealthNormalised(0.2f);

    // Seen from ours[0], with theirs[0] as the one who set the skill off. With dead set, the
    // fallen are counted as well.
    auto of = [&](SkillTarget target, bool dead = false)
    { return SkillService::GetTarget(target, *ours[0], theirs[0], dead); };
    EXPECT_EQ(of(Self), Fighters{ours[0]});
    EXPECT_EQ(of(Enemy), Fighters{theirs[1]});
    EXPECT_EQ(of(TriggerTarget), Fighters{theirs[0]});
    EXPECT_EQ(of(SelfTeam_Inclusive), (Fighters{ours[0], ours[1], ours[3]}));
    EXPECT_EQ(of(SelfTeam_Exclusive), (Fighters{ours[1], ours[3]}));
    // Only the flag brings ours[2] in. SelfTeam_Random_Dead below finds him without it, because
    // that target asks for the dead itself.
    EXPECT_EQ(of(SelfTeam_Exclusive, true), (Fighters{ours[1], ours[2], ours[3]}));
    EXPECT_EQ(of(EnemyTeam), (Fighters{theirs[0], theirs[1], theirs[2]}));
    EXPECT_EQ(of(SelfTeam_LowestHealthPercent_Inclusive), (Fighters{ours[1], ours[3]}));
    EXPECT_EQ(of(SelfTeam_Random_Dead), Fighters{ours[2]});
    for (SkillTarget one : {EnemyTeam_Random, SelfTeam_Random_Exclusive, EnemyTeam_Strongest})
        EXPECT_EQ(of(one).size(), 1u);

    // Measured against the living rivals only; equals are allowed, so it doesn't matter which of
    // two equally strong ones is chosen.
    const auto strongest = of(EnemyTeam_Strongest);
    for (Actor_Shootout* rival : of(EnemyTeam))
        EXPECT_LE(rival->PowerLevel(), strongest[0]->PowerLevel());

    // With no shootout going on even Self is nobody. The scene is put back for the rest of the
    // fixture.
    const Ref<ShootoutScene> scene = std::exchange(Fights().ActiveShootoutScene, nullptr);
    EXPECT_EQ(of(Self), Fighters{});
    Fights().ActiveShootoutScene = scene;
}

// What isn't only a change of a figure.
TEST_F(SkillTest, EffectsDoWhatTheySay)
{
    // The owner is ours[0] and the one who set it off is ours[1], so TriggerTarget means ours[1].
    // The result lists the fighters reached. The values must fit the effect, since Construct gives
    // nothing to trigger otherwise.
    auto apply = [&](SkillEffectType type, SkillTarget target, std::vector<std::string> values) {
        return SkillEffect::Construct({type, target, false, ""}, values, "")->Trigger(*ours[0], ours[1]);
    };
    ActorHealth& health = ours[1]->Health();
    const double maximum = health.MaxHealth();

    health.SetHealthNormalised(0.5f);
    EXPECT_EQ(apply(Heal_X_Percent, TriggerTarget, {"0.1"}), Fighters{ours[1]});
    EXPECT_NEAR(health.CurrentHealth(), maximum * 0.6, 1);
    apply(Heal_X_Value, TriggerTarget, {"5"});
    EXPECT_NEAR(health.CurrentHealth(), maximum * 0.6 + 5, 1);
    // 10 a second for 2 seconds is 20, which with the 5 before makes 25. Running for 3 seconds
    // also shows that it stops.
    apply(Heal_X_Per_Second_For_Y_Seconds, TriggerTarget, {"10", "2"});
    Run(3);
    EXPECT_NEAR(health.CurrentHealth(), maximum * 0.6 + 25, 2);

    // Takes a fifth of their maximum from all living rivals. The check of healing per bullet
    // further down counts on theirs[2] having 80% left.
    apply(Reduce_Enemy_Health, EnemyTeam, {"0.2"});
    EXPECT_EQ(theirs[1]->Health().CurrentHealth(), std::floor(theirs[1]->Health().MaxHealth() * 0.8));

    // He gets up with what he is given, however hard the last hit was.
    for (double tooMuch : {20.0, 1e6})
    {
        // Once by 20 and once by a million more than he has. A debt carried below zero would eat
        // up the 80 he is given. The fraction of 80.9 is dropped.
        Damage().DoDamageDirect(ours[3]->Health().CurrentHealth() + tooMuch, *ours[3]);
        Run(0.1);
        EXPECT_EQ(apply(Revive_With_X_Health, SelfTeam_Random_Dead, {"80.9"}), Fighters{ours[3]});
        EXPECT_EQ(ours[3]->Health().CurrentHealth(), 80);
    }
    // He is up again and nobody else has fallen, so there is no one to reach.
    EXPECT_EQ(apply(Revive_With_X_Health, SelfTeam_Random_Dead, {"80"}), Fighters{});

    // Only for those who carry such a gun.
    EXPECT_EQ(apply(Raise_X_Rarity_Weapon_Damage_Y_Percent_For_Z_Seconds, Self, {"Epic", "0.5", "3"}), Fighters{});
    EXPECT_EQ(apply(Raise_X_Rarity_Weapon_Damage_Y_Percent_For_Z_Seconds, Self, {"Common", "0.5", "3"}),
              Fighters{ours[0]});
    // The bonus of 0.5 comes on top of the usual 1.
    EXPECT_EQ(ours[0]->Attributes().GetWeaponRarityMultiplier(Rarity::Common), 1.5);

    // Part of what he does comes back to him.
    ours[0]->Health().SetHealthNormalised(0.5f);
    // At half health there is room for the healing, which a full bar would cut off.
    const double wounded = ours[0]->Health().CurrentHealth();
    // No extra damage, all of the damage back as health, for 3 seconds, which outlasts the hit.
    apply(Raise_Damage_X_Percent_Heal_Y_Percent_Per_Bullet_Z_Seconds, Self, {"0", "1", "3"});
    Hit(*ours[0], *theirs[2], 1);
    EXPECT_NEAR(ours[0]->Health().CurrentHealth() - wounded,
                theirs[2]->Health().MaxHealth() * 0.8 - theirs[2]->Health().CurrentHealth(), 1e-6);

    // One shot at somebody else, then back to his man.
    ours[0]->CombatBrain().TargetFighter = theirs[0];
    apply(Fire_X_Percent_Crit_At_Effect_Target, EnemyTeam_Strongest, {"0.5"});
    // The effect has already turned him to the strongest rival, so his target is read only now.
    Actor_Shootout* marked = ours[0]->CombatBrain().TargetFighter.Get();
    marked->Health().SetHealthNormalised(1);
    EXPECT_TRUE(ours[0]->Attributes().FireCritTrigger);
    EXPECT_EQ(ours[0]->Attributes().BonusCritBuffer, 0.5);
    // The shot uses up the bonus and gives him his former target back.
    Hit(*ours[0], *marked, 1);
    EXPECT_EQ(ours[0]->Attributes().BonusCritBuffer, 0);
    EXPECT_EQ(ours[0]->CombatBrain().TargetFighter, theirs[0]);

    // Three ways to be wrong: not a number, a figure too few, and an effect for zero bullets. None
    // of them yields an effect.
    for (const auto& [type, values] : {std::pair(Heal_X_Value, std::vector<std::string>{"much"}),
                                       {Heal_X_Per_Second_For_Y_Seconds, {"1"}},
                                       {Add_X_Damage_Per_Bullet_For_Y_Bullets, {"1", "0"}}})
        EXPECT_FALSE(SkillEffect::Construct({type, Self, false, ""}, values, "Trial"));
    // The name given to Construct leads the message, so the faulty row can be found.
    EXPECT_TRUE(log.Has(Severity::Error, "Trial: Mismatching parameters for skill effect Heal_X_Value"));
}
