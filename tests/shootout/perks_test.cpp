/*
 * Checks the perks in running fights: how energy grows, when a perk may go off, what it does, and
 * what the screen and the reports say of it. Most tests change the ShootoutInfo inside Begin,
 * because that is where perks and bosses are given to people before the fight. Then they step the
 * program, or fill the energy at once with AddMaxEnergyPercent. Players' perks are fired by a
 * click, while rivals fire theirs by themselves. The last tests watch what a fight leaves in
 * memory, and how often its lights flash.
 */
#include "game/family/things/belongings.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/records/game_events.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/fight_reports.h"
#include "game/shootout/fsm_shootout.h"
#include "game/shootout/panels/hud_shootout.h"
#include "tests/shootout/fake_lessons.h"
#include "tests/shootout/fight_test.h"

#include "engine/draw/particle_effect.h"
#include "engine/loop/time.h"
#include "engine/ui/image.h"
#include "engine/ui/screen.h"

class PerkTest : public FightTest
{
protected:
    void SetUp() override {} // each test brings its own people

    // The first of ours carries these, and his energy grows though he does nothing else.
    void Carry(PerkId first, std::optional<PerkId> second = {})
    {
        Begin(
            [&](ShootoutInfo& info)
            {
                info.PlayerCapos[0]->EquippedPerks[0] = Capo::EquippedPerkData{first, 0};
                if (second)
                    info.PlayerCapos[0]->EquippedPerks[1] = Capo::EquippedPerkData{*second, 0};
            });
        // Can be set only after Begin, which brings the fighters, and it holds for this one fight.
        perk = &ours[0]->Perk();
    }
    ActorPerk* perk = nullptr;
};

TEST_F(PerkTest, EnergyGrowsUntilSomebodyFires)
{
    Carry(PerkId::Perk_Common_Rage);
    int told = 0;
    EventManager::Listen("PerkCharged_Player", [&] { ++told; });
    const auto& rage = perk->Perks()[0];
    ours[0]->Attributes().EnergyChargeRateMultiplier.BaseValue = 1.5;
    EXPECT_FALSE(perk->IsPerkReady());
    // Energy grows by one a second before the multiplier. If 15 were required, 1.5 would fill it
    // in 10 seconds, and this stops after 9.5.
    Run(rage.energyRequired / 1.5 - 0.5);
    EXPECT_EQ(told, 0);
    // The perk has been full for about one and a half seconds by now, and yet it was announced
    // only once.
    Run(2);
    EXPECT_TRUE(perk->IsPerkReady());
    EXPECT_EQ(told, 1);

    // The world slows down at once, and is itself again before long.
    Service::Get<TimeService>().SetShootoutTimeScale(2);
    // The fight runs at double speed here, which shows that the slowdown to 0.5 doesn't depend on
    // the speed, and that the world goes back to the 2 it had and not to 1.
    perk->UI_TriggerClicked();
    program->Step(1.0 / 60);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.5f);
    Run(0.65);
    EXPECT_FLOAT_EQ(Time::Scale(), 2);
    Service::Get<TimeService>().SetShootoutTimeScale(1);

    // It charges again when it is over.
    EXPECT_GT(ours[0]->Attributes().DamageMultiplier, 1);
    EXPECT_GT(perk->NormalisedPerkDurationRemaining(), 0.5f);
    Run(2);
    // While the perk is at work no new energy gathers. Four seconds later its effect has gone and
    // the charge is growing again.
    EXPECT_EQ(perk->NormalisedPerkCharge(), 0);
    Run(4);
    EXPECT_EQ(ours[0]->Attributes().DamageMultiplier, 1);
    EXPECT_GT(perk->NormalisedPerkCharge(), 0);
}

TEST_F(PerkTest, ItDoesWhatItsCardSays)
{
    const ThingRef regenerate = PerkService::TryGet(PerkId::Perk_Common_Regenerate);
    // The perk must be in the inventory before it can be equipped, so it is crafted ahead of the
    // fight.
    Service::Get<InventoryService>().Craft<PerkData>(PerkId::Perk_Common_Regenerate, 0);
    Begin([&](ShootoutInfo& info) { Belongings::Equip(*info.PlayerCapos[0], *regenerate); });
    // Compares the numbers with which the effect works in the fight with those that the card shows
    // at the same level.
    EXPECT_EQ(ours[0]->Perk().Perks().at(0).effect->ParameterSubstrings(),
              Belongings::DescriptionValues(*regenerate, Belongings::LevelOf(*regenerate)));
}

TEST_F(PerkTest, TwoPerksGoOffTogether)
{
    Carry(PerkId::Perk_Epic_Momentum, PerkId::Perk_Common_Rage);
    FakeLessons lessons;
    // As a lesson does when it hears that somebody can do something: it asks who.
    EventManager::Listen("PerkCharged_Player", [] { EventManager::Fire("ftue_darkenate_perk"); });
    // Counts on the first perk needing less energy than the second. It is full 0.2 seconds before
    // this ends.
    Run(perk->Perks()[0].energyRequired + 0.2);
    EXPECT_TRUE(perk->Perks()[0].IsReady());
    // One full perk isn't enough: the fighter is ready only when both are, since a single click
    // fires them together.
    EXPECT_FALSE(perk->IsPerkReady());
    // Waits for the difference alone. The 0.2 seconds from before are still in hand as a margin.
    Run(perk->Perks()[1].energyRequired - perk->Perks()[0].energyRequired);
    EXPECT_TRUE(perk->IsPerkReady());
    EXPECT_EQ(perk->NormalisedPerkCharge(), 1);
    const auto& strip =
        *Service::Get<UIPanelService>().GetPanel(UIPanelIds::HUD).GetObject().FindInChildren<HUD_Shootout>();
    EXPECT_EQ(lessons.pointedAt, (std::vector{&strip.PlayerElements()[0]->GetObject()}));

    // A gift to whoever needs none is none.
    auto gift = SkillEffect::Construct({SkillEffectType::Grant_Capo_Energy, SkillTarget::Self, false, ""}, {"0.5"}, "");
    // Trigger returns the people whom it reached. With both perks full there is nobody to give to,
    // so the list is empty.
    EXPECT_TRUE(gift->Trigger(*ours[0], nullptr).empty());
    perk->UI_TriggerClicked();
    EXPECT_EQ(gift->Trigger(*ours[0], nullptr).size(), 1u);
    // The gift has been accepted, yet it doesn't show in the energy while the perk has only just
    // gone off. It must have arrived three seconds later.
    EXPECT_EQ(perk->Perks()[0].energyCurrent, 0);
    Run(3);
    EXPECT_GT(perk->Perks()[0].energyCurrent, perk->Perks()[0].energyRequired / 2);
}

TEST_F(PerkTest, NoPerkIsFiredInVain)
{
    Begin(
        [](ShootoutInfo& info)
        {
            const PerkId kinds[] = {PerkId::Perk_Legendary_Execute, PerkId::Perk_Rare_Recovery,
                                    PerkId::Perk_Epic_SecondChance, PerkId::Perk_Legendary_Energize};
            for (size_t i = 0; i < 4; ++i)
                info.PlayerCapos[i]->EquippedPerks[0] = Capo::EquippedPerkData{kinds[i], 0};
        });
    for (Actor_Shootout* rival : theirs)
        rival->ToggleBrainActivity(true);
    RunUntil([&] { return std::ranges::all_of(theirs, [](auto* f) { return f->CombatBrain().IsSituated(); }); });
    for (Actor_Shootout* rival : theirs)
    {
        // The rivals hide once they are in place, and with their brains off they don't come up by
        // themselves. This leaves the first perk without a target.
        rival->ToggleBrainActivity(false);
        rival->CombatBrain().RequestEnterCover();
    }
    Run(23);

    const auto& faces = Service::Get<UIPanelService>()
                            .GetPanel(UIPanelIds::HUD)
                            .GetObject()
                            .FindInChildren<HUD_Shootout>()
                            ->PlayerElements();
    // Pale means that the picture of the charge is partly transparent, which tells the player that
    // a click would be wasted.
    auto isPale = [&](size_t i) { return faces[i]->GetObject().FindChild("Charge")->Need<Image>().color.a < 1; };
    // Entry i belongs to ours[i] and the perk in kinds[i]. The text names what makes the perk
    // useless, and the function ends that state: a rival comes up, somebody is hurt, somebody
    // falls, or somebody has spent his energy.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"everybody hides", [&] { theirs[2]->CombatBrain().RequestLeaveCover(); }},
        {"he is well", [&] { ours[1]->Health().SetHealthNormalised(0.5f); }},
        {"all stand", [&] { Kill(*ours[0]); }},
        {"nobody lacks energy",
         [&]
         {
             // He is hurt first because his own perk heals, and it wouldn't go off if he were
             // well. Firing it empties him, so the last perk has somebody to fill.
             ours[1]->Health().SetHealthNormalised(0.5f);
             ours[1]->Perk().UI_TriggerClicked();
         }},
    };
    for (size_t i = 0; i < 4; ++i)
    {
        SCOPED_TRACE(changes[i].first);
        ActorPerk& perk = ours[i]->Perk();
        // Everybody is filled again in each round. For the last perk this matters most, as it is
        // useless only while no friend lacks energy.
        for (Actor_Shootout* fighter : ours) // some have been fired by now
            fighter->Perk().AddMaxEnergyPercent(0, 1, 0);
        Run(0.1);
        EXPECT_FALSE(perk.IsPerkReady());
        EXPECT_TRUE(isPale(i)) << "though it is full";
        // This click must be ignored. IsCharged says that the energy is full, IsPerkReady also
        // that the perk would help, so the energy has to be there still.
        perk.UI_TriggerClicked();
        EXPECT_TRUE(perk.IsCharged());
        changes[i].second();
        Run(0.1);
        EXPECT_TRUE(perk.IsPerkReady());
        EXPECT_FALSE(isPale(i));
        perk.UI_TriggerClicked();
        EXPECT_FALSE(perk.IsCharged());
        Run(1);
    }
    // The first perk struck the rival who had left his cover.
    EXPECT_LT(theirs[2]->Health().HealthNormalised(), 1);
    EXPECT_GT(ours[1]->Perk().NormalisedPerkCharge(), 0.5f) << "of all friends, he was the one who lacked some";
}

// Whenever it is worth it, however it was filled.
TEST_F(PerkTest, RivalsFireAsSoonAsItHelps)
{
    Begin(
        [](ShootoutInfo& info)
        {
            std::vector<std::shared_ptr<Capo>>& rivals = info.RivalCapos.RivalData[0];
            rivals[0]->EquippedPerks[0] = Capo::EquippedPerkData{PerkId::Perk_Rare_Recovery, 0};
            rivals[1]->EquippedPerks[0] = Capo::EquippedPerkData{PerkId::Perk_Common_Rage, 0};
        });
    // Fills him at a stroke instead of by waiting. He has to notice that as well, and fire within
    // 0.2 seconds.
    theirs[1]->Perk().AddMaxEnergyPercent(0, 1, 0);
    Run(0.2);
    EXPECT_GT(theirs[1]->Attributes().DamageMultiplier, 1);
    Run(20);
    // His perk heals and he is well, so he keeps it although it is full. Once he is down to half
    // his health it must go off by itself.
    EXPECT_TRUE(theirs[0]->Perk().IsCharged());
    theirs[0]->Health().SetHealthNormalised(0.5f);
    Run(0.2);
    EXPECT_GT(theirs[0]->Health().HealthNormalised(), 0.6f);
}

TEST_F(PerkTest, ARivalsPerkIsSeenBeforeItGoesOff)
{
    Screen::SetSeen(true);
    Begin(
        [](ShootoutInfo& info)
        {
            std::vector<std::shared_ptr<Capo>>& rivals = info.RivalCapos.RivalData[0];
            // This makes three kinds of rival: index 0 has no perk, 1 has one, and 2 has the same
            // but is a boss, whose energy is shown in a bar of its own.
            for (int i : {1, 2})
                rivals[size_t(i)]->EquippedPerks[0] = Capo::EquippedPerkData{PerkId::Perk_Common_Rage, 0};
            rivals[2]->IsBoss = true;
        });
    // Finds a piece of a rival's canvas by its path below Bars. The path must exist, because the
    // result is dereferenced unchecked.
    auto part = [&](size_t rival, const std::string& path) -> const SceneObject&
    { return *theirs[rival]->Canvas()->GetObject().FindChild("Bars/" + path); };
    auto fill = [&](size_t rival, const std::string& path) { return part(rival, path).Need<Image>().Fill(); };
    EXPECT_FALSE(part(0, "Skills/Perk").IsActive()) << "he has none";
    EXPECT_TRUE(part(1, "Skills/Perk").IsActive());
    EXPECT_FALSE(part(2, "Skills/Perk").IsActive()) << "a boss has a bar";
    EXPECT_EQ(part(1, "Skills/Perk/Icon").Need<Image>().PictureName(),
              PerkService::TryGet(PerkId::Perk_Common_Rage)->iconAddress);

    RunUntil([&] { return fill(2, "Charge/Filled") > 0; });
    // Half of the energy is given now and half below, so the sign can be seen filling before he
    // fires. It may show more than 0.5, as time adds its own share.
    theirs[1]->Perk().AddMaxEnergyPercent(0, 0.5f, 0);
    Run(0.1);
    EXPECT_GE(fill(1, "Skills/Perk/Charge"), 0.5f);
    EXPECT_EQ(fill(1, "Skills/Perk/AtWork"), 0);
    theirs[1]->Perk().AddMaxEnergyPercent(0, 0.5f, 0);
    Run(0.2); // he fires it
    // From here on AtWork runs down while Charge stays empty. When the perk is over they change
    // places: AtWork is 0 and Charge grows.
    const float atFirst = fill(1, "Skills/Perk/AtWork");
    EXPECT_GT(atFirst, 0.5f);
    EXPECT_EQ(fill(1, "Skills/Perk/Charge"), 0);
    Run(1.5);
    EXPECT_LT(fill(1, "Skills/Perk/AtWork"), atFirst);
    Run(6);
    EXPECT_EQ(fill(1, "Skills/Perk/AtWork"), 0);
    EXPECT_GT(fill(1, "Skills/Perk/Charge"), 0);
}

// A player's level stands in his save from 1, a rival's in the fight from 0.
TEST_F(PerkTest, AReportGivesEachPerkTheLevelOfItsCard)
{
    SetTable("Fights", "id,healthmult,attackmult,capoamount,capo1_id,capo1_level,perk1_id,perk1_level\n"
                       "A,1,1,[1],CapoData_001,1,Perk_Common_Rage,3\n");
    const ShootoutRivalData rivals(ShootoutData::Read("Fights", 0));
    const auto player = Save().hiredCapos.front();
    const ThingRef rage = PerkService::TryGet(PerkId::Perk_Common_Rage);
    Service::Get<InventoryService>().Craft<PerkData>(PerkId::Perk_Common_Rage, 0);
    // Index 2 is the third level, since the index counts from 0. The rival gets the same level
    // from the 3 in the table, so both reports must say 3.
    FindInstance<PerkData>(PerkId::Perk_Common_Rage)->levelIndex = 2;
    Belongings::Equip(*player, *rage);
    for (const std::shared_ptr<Capo>& capo : {player, rivals.RivalData[0][0]})
        EXPECT_EQ(Json::Parse(FightReports::GetCapoAnalyticStats(capo.get(), 1))["perk"]["level"].AsInt(), 3);
}

TEST_F(PerkTest, AReportTellsWhatThePlayerHasFired)
{
    Begin(
        [](ShootoutInfo& info)
        {
            // The two sides carry different perks, so the report shows whose was counted.
            info.PlayerCapos[0]->EquippedPerks[0] = Capo::EquippedPerkData{PerkId::Perk_Epic_Momentum, 0};
            info.RivalCapos.RivalData[0][0]->EquippedPerks[0] = Capo::EquippedPerkData{PerkId::Perk_Common_Rage, 0};
        });
    for (Actor_Shootout* fighter : {ours[0], theirs[0]})
        fighter->Perk().AddMaxEnergyPercent(0, 1, 0);
    Run(0.2);
    ours[0]->Perk().UI_TriggerClicked();
    Run(0.2);
    // Makes sure that the rival has fired too. Otherwise his perk would be missing from the report
    // for no better reason than that it never went off.
    EXPECT_GT(theirs[0]->Attributes().DamageMultiplier, 1);
    std::string fired;
    // Has to listen before the end of the fight is announced, because that is what brings the
    // report.
    EventManager::Listen<ShootoutEvent>([&](const ShootoutEvent& event) { fired = event.ShootoutPerksUsed; });
    EventManager::FireGuarded(ShootoutStatusEvent{"WIN"}, std::string("test"));
    EXPECT_EQ(fired, ToText(PerkId::Perk_Epic_Momentum));
}

TEST_F(PerkTest, EveryPerkDoesSomething)
{
    for (const auto& item : PerkService::All())
    {
        SCOPED_TRACE(item->csvId);
        // Stops the test at a perk without a definition, since the lines below build its effect
        // from it.
        ASSERT_TRUE(item->effectDefinition);
        for (int level : {0, 9})
        {
            const auto perk = PerkService::TryGetAtLevel(item->PerkId, level);
            EXPECT_TRUE(perk->Effect());
            EXPECT_GT(perk->Fill(), 0);
        }
    }
}

TEST_F(PerkTest, ABossThrowsSomethingAtEverybody)
{
    Begin(
        [](ShootoutInfo& info)
        {
            Capo& boss = *info.RivalCapos.RivalData[0][0];
            boss.IsBoss = true;
            boss.BossAoeRate = 3;
            boss.BossAoeDamage = 40;
        });
    RunUntil([&] { return theirs[0]->Perk().NormalisedPerkCharge() > 0; }); // he has been introduced
    // He throws every 3 seconds, but what he throws needs time to land. After 3.2 seconds nobody
    // is hurt yet, and after 3.8 everybody has lost 40.
    Run(3.2);
    for (Actor_Shootout* fighter : ours)
        EXPECT_EQ(fighter->Health().CurrentHealth(), fighter->Health().MaxHealth());
    Run(0.6);
    for (Actor_Shootout* fighter : ours)
        EXPECT_EQ(fighter->Health().CurrentHealth(), fighter->Health().MaxHealth() - 40);
    // That makes 6.4 seconds, so the second throw was due at 6 and he dies before it lands. It
    // mustn't hurt anybody in the second that follows.
    Run(2.6);
    Kill(*theirs[0]);
    Run(1);
    for (Actor_Shootout* fighter : ours)
        EXPECT_EQ(fighter->Health().CurrentHealth(), fighter->Health().MaxHealth() - 40);
}

TEST_F(PerkTest, NobodyStaysInMemoryWhenABossIsGone)
{
    Begin([](ShootoutInfo& info) { info.RivalCapos.RivalData[0][0]->IsBoss = true; });
    // Gives the fighters places and opponents, so that they refer to one another. Such references
    // could keep them alive after the fight.
    for (Actor_Shootout* fighter : ours)
        Fights().RequestTargetNode(*fighter);
    ASSERT_TRUE(theirs[0]->CombatBrain().TargetNode());
    ASSERT_TRUE(Fights().RequestTargetFighter(*theirs[0])) << "the others are next";
    // Weak references watch the fighters without keeping them. Once the fight has been left, each
    // must find nothing.
    const std::vector<WeakRef> fighters(ours.begin(), ours.end());
    EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
    RunUntil([&] { return IsInCity(); });
    for (const WeakRef& fighter : fighters)
        EXPECT_FALSE(fighter.Raw());
}

// Light that comes and goes all the time can hurt who looks at it.
class PerkLightTest : public FightTest
{
protected:
    void SetUp() override
    {
        Screen::SetSeen(true);
        Begin();
    }
    void TearDown() override { Screen::SetSeen(false); }

    // How many of these lights have begun on him in this second, in which ten perks reach everybody of ours.
    std::vector<int> CountLights(const std::string& name)
    {
        const auto warCry = PerkService::TryGetAtLevel(PerkId::Perk_Legendary_WarCry, 0);
        std::vector<int> begun(ours.size()), seen(ours.size());
        for (int frame = 0; frame < 60; ++frame)
        {
            // Every sixth of 60 frames makes ten perks, and they are fired by each of ours in
            // turn: frame 0 by the first, 6 by the second, 24 by the first again.
            if (frame % 6 == 0)
                warCry->Trigger(*ours[size_t(frame) / 6 % ours.size()], *warCry->Effect());
            program->Step(1.0 / 60);
            for (size_t i = 0; i < ours.size(); ++i)
            {
                int now = 0;
                for (const ParticleEffect* light : ours[i]->GetObject().FindAll<ParticleEffect>())
                    now += light->GetObject().name == name ? light->Count() : 0;
                // Only a rise since the last frame counts as a beginning. Counts of 0, 1, 1, 0, 1
                // give two lights, while one that goes out takes nothing away.
                begun[i] += std::max(0, now - std::exchange(seen[i], now));
            }
        }
        return begun;
    }
};

TEST_F(PerkLightTest, ManyPerksSendOneWaveAndOneFlashASecondAtAnySpeed)
{
    for (float speed : {1.0f, 2.0f})
    {
        SCOPED_TRACE(speed);
        Service::Get<TimeService>().SetShootoutTimeScale(speed);
        // Ten perks reached each of them, and still each has flashed once. The 60 steps are one
        // second for whoever watches, so doubling the speed of the fight mustn't bring more.
        EXPECT_EQ(CountLights("Flash"), (std::vector{1, 1, 1, 1}));
        // Longer than the second for which the lights are held back, so the next count begins
        // afresh.
        Run(1.5);
        // The wave starts from whoever fired first, which is ours[0]. The nine perks after his
        // send none.
        EXPECT_EQ(CountLights("Second"), (std::vector{1, 0, 0, 0})) << "of a wave";
        Run(1.5);
    }
    Service::Get<TimeService>().SetShootoutTimeScale(1);
}
