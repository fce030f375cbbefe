/*
 * Checks what a fighter carries over his head in a fight that is on screen: damage numbers, bars,
 * cover countdown, skill icons and status doses. The fixture turns the screen on, starts the fight
 * and waits for the bars. The tests then change a figure or call the canvas, let game time pass
 * with Run, and look up the resulting scene objects by their path. The last test does without this
 * fixture and expects no canvas at all.
 */
#include "tests/shootout/fight_test.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"
#include "game/family/things/skill_service.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/actors/actor_status.h"
#include "game/shootout/panels/hud_shootout.h"

#include <set>

// A fight that somebody looks at.
class ActorCanvasTest : public FightTest
{
protected:
    void SetUp() override
    {
        // Has to come before Begin, so that the fight starts with somebody looking. In a fight
        // nobody sees Canvas() is null, and the helpers below use it unchecked.
        Screen::SetSeen(true);
        Begin();
        fighter = ours[0];
        Run(1); // the bars have come
    }

    SceneObject& Canvas() const { return fighter->Canvas()->GetObject(); }
    // The path starts at the canvas and has to exist, for the child found is used at once.
    SceneObject& Part(std::string_view path) const { return *Canvas().FindChild(path); }
    float Fill(std::string_view path) const { return Part(path).Need<Image>().Fill(); }
    float BarsAlpha() const { return Part("Bars").Need<CanvasGroup>().alpha; }

    std::vector<Label*> Numbers() const
    {
        std::vector<Label*> seen = Part("Numbers").FindAll<Label>(false);
        return seen;
    }

    Actor_Shootout* fighter = nullptr;
};

TEST_F(ActorCanvasTest, EachHitHasTheLookOfWhatItDid)
{
    struct Case
    {
        CalculatedDamageResult hit;
        std::string look, text;
    };
    // A multiplier below 1 looks weak and one above 1 strong. A dodge without damage reads "Miss"
    // even if the hit was critical, but a dodge that still lets 16 through shows that number in
    // the weak look.
    const Case cases[] = {
        {{.rawDamageDone = 74}, "Normal", "74"},
        {{.rawDamageDone = 31, .attributeMultiplier = 0.8f}, "Weak", "31"},
        {{.rawDamageDone = 1234, .attributeMultiplier = 1.25f}, "Strong", "1.23K"},
        {{.rawDamageDone = 528, .didCrit = true}, "Crit", "528"},
        {{.didCrit = true, .didDodge = true}, "Miss", "Miss"},
        {{.rawDamageDone = 16, .didDodge = true}, "Weak", "16"},
    };
    for (const Case& c : cases)
    {
        fighter->Canvas()->ShowDamageNumber(c.hit);
        ASSERT_EQ(Numbers().size(), 1u) << c.look;
        EXPECT_EQ(Numbers()[0]->GetObject().name, c.look);
        EXPECT_EQ(Numbers()[0]->Text(), c.text);
        // Long enough for the number to vanish, so that the next case again finds exactly one.
        Run(1.5);
        EXPECT_TRUE(Numbers().empty()) << c.look;
    }
    fighter->Health().AddHealth(50);
    ASSERT_EQ(Numbers().size(), 1u);
    EXPECT_EQ(Numbers()[0]->GetObject().name, "Heal");
    EXPECT_EQ(Numbers()[0]->Text(), "+50");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(ActorCanvasTest, TheNumbersOfABurstStandSideBySideAndTheirPlacesAreUsedAgain)
{
    for (int burst = 0; burst < 2; ++burst)
    {
        std::set<int> places;
        for (int bullet = 0; bullet < 6; ++bullet)
        {
            // Six bullets 0.08 seconds apart span about half a second, so the first number still
            // stands when the last one comes.
            fighter->Canvas()->ShowDamageNumber({.rawDamageDone = 74});
            Run(0.08);
        }
        for (const Label* number : Numbers())
            places.insert(int(Rect::Of(*number->GetObject().Parent())->Offset().x));
        EXPECT_EQ(places.size(), 6u);
        // The set is sorted, so this is the place farthest to the right: 225. In the second burst
        // it would lie farther out if the first six places had not been given free.
        EXPECT_EQ(*places.rbegin(), 3 * 75);
        Run(1.5);
        EXPECT_TRUE(Numbers().empty());
    }
}

TEST_F(ActorCanvasTest, WhatWasJustLostStaysToBeSeenForAMoment)
{
    fighter->Health().SetHealthNormalised(0.9f);
    // Lets the bar of lost health catch up with 0.9, so that the next loss starts from a known
    // place.
    Run(1);
    fighter->Health().SetHealthNormalised(0.5f);
    // The filled part drops at once. The lost part still stands at 0.9 after 0.2 seconds, is on
    // its way after 0.35 and has arrived at 0.5 after 0.55.
    EXPECT_FLOAT_EQ(Fill("Bars/Health/Filled"), 0.5f);
    Run(0.2);
    EXPECT_FLOAT_EQ(Fill("Bars/Health/Lost"), 0.9f);
    Run(0.15);
    EXPECT_LT(Fill("Bars/Health/Lost"), 0.9f);
    EXPECT_GT(Fill("Bars/Health/Lost"), 0.5f);
    Run(0.2);
    EXPECT_FLOAT_EQ(Fill("Bars/Health/Lost"), 0.5f);

    fighter->Health().SetMaxHealth(fighter->Health().MaxHealth() * 2); // he keeps his share
    EXPECT_NEAR(Fill("Bars/Health/Lost"), 0.5f, 0.01f);
}

TEST_F(ActorCanvasTest, NothingHidesBehindTheStripAtTheTop)
{
    fighter->GetObject().SetPosition({-30, 0, 30}); // far beyond the room
    Run(0.05);
    const Area strip = Rect::Of(*World::Current().Find<HUD_Shootout>()->GetObject().FindChild("Top"))->ScreenArea();
    // Screen y grows upwards: the upper edge of the bar may touch the lower edge of the strip but
    // not pass it.
    EXPECT_LE(Rect::Of(Part("Bars/Health"))->ScreenArea().high.y, strip.low.y);
    fighter->Canvas()->ShowDamageNumber({.rawDamageDone = 528, .didCrit = true});
    Run(1);
    const Rect& number = *Rect::Of(Numbers()[0]->GetObject());
    // Measures a point 32 units above the number's origin, not the origin itself, since the text
    // reaches higher than that.
    EXPECT_LE(number.LocalToScreen({0, 32})->y, strip.low.y);
}

TEST_F(ActorCanvasTest, CoverCountsDownInWholeSecondsThenItsPause)
{
    ActorBrain_Shootout& brain = fighter->CombatBrain();
    // Seconds are rounded up: 2.3, or slightly less after the step, reads 3. While cover lasts,
    // its sign stands in place of the class.
    brain.CoverTimer = 2.3f;
    Run(0.05);
    EXPECT_EQ(Part("Bars/Cover/Seconds").Need<Label>().Text(), "3");
    EXPECT_TRUE(Part("Bars/Cover").IsActive());
    EXPECT_FALSE(Part("Bars/Class").IsActive());

    // The test leaves CoverTimer alone here, so a running pause has to win over cover time that
    // may be left.
    brain.CoverCooldownTimer = 4;
    Run(0.05);
    EXPECT_FALSE(Part("Bars/Cover").IsActive());
    EXPECT_TRUE(Part("Bars/Class").IsActive());
    EXPECT_EQ(Part("Bars/Cooldown/Seconds").Need<Label>().Text(), "4");

    brain.CoverTimer = brain.CoverCooldownTimer = 0;
    Run(0.05);
    EXPECT_FALSE(Part("Bars/Cooldown").IsActive());
}

TEST_F(ActorCanvasTest, ASkillHasItsIconForAsLongAsItLasts)
{
    SkillDefinition damage{.MessageLocId = LocID("Power"), .MessageIconAddress = "icon_attack"};
    // A separate definition with the same message and icon as the first. The two have to share one
    // icon, which is why three calls below give only two.
    SkillDefinition alike{.MessageLocId = LocID("Power"), .MessageIconAddress = "icon_attack"};
    SkillDefinition luck{.MessageLocId = LocID("Common"), .MessageIconAddress = "icon_dice"};
    ActorCanvas& canvas = *fighter->Canvas();
    auto icons = [this]
    {
        std::vector<std::string> names;
        for (const Ref<SceneObject>& icon : Part("Bars/Skills").Children())
            if (icon->IsActive())
                names.push_back(icon->FindChild("Icon")->Need<Image>().PictureName());
        return names;
    };
    using Names = std::vector<std::string>;

    canvas.ShowSkill(damage, 1);
    canvas.ShowSkill(alike, 2);
    canvas.ShowSkill(luck, 1);
    EXPECT_EQ(icons(), (Names{"icon_attack", "icon_dice"}));
    canvas.ShowSkill(damage, 1);
    canvas.ShowSkill(luck, 0);
    Run(0.5);
    EXPECT_EQ(icons(), Names{"icon_attack"});

    // A count of 0 for the one definition also ends the icon that the other one showed. After 0.1
    // seconds it has not gone yet, and showing it again has to stop it from vanishing later.
    canvas.ShowSkill(alike, 0);
    Run(0.1);
    canvas.ShowSkill(damage, 1); // while the icon was about to go
    Run(0.5);
    EXPECT_EQ(icons(), Names{"icon_attack"});
    canvas.ShowSkill(damage, 0);
    Run(0.5);
    canvas.ShowSkill(luck, 1);
    EXPECT_EQ(icons(), Names{"icon_dice"});
    EXPECT_EQ(Part("Bars/Skills").Children().size(), 2u) << "old icons are used again";
}

TEST_F(ActorCanvasTest, AStatusBuildsUpByDosesAndWearsOff)
{
    auto& status = fighter->GetObject().Need<ActorStatus>();
    using enum StatusTypeFlags;
    // Doses are shown rounded up, so 2.05 reads 3. Bleeding loses 0.1 a second: after one second
    // 1.95 are left, which reads 2.
    status.AddStatusDose(StatusType::Bleeding, 2.05f);
    status.AddStatusDose(StatusType::Poisoned);
    EXPECT_TRUE(status.HasAllStatus(Bleeding | Poisoned));
    // Bleeding was added first, so its icon is the first child. The reference is kept to look at
    // the same icon after it has been switched off.
    const Ref<SceneObject> bleeding = Part("Bars/Skills").Children().front();
    EXPECT_EQ(bleeding->FindChild("Doses")->Need<Label>().Text(), "3");
    Run(1);
    EXPECT_NEAR(status.GetStatusStackProgression(StatusType::Bleeding), 1.95f, 0.01f);
    EXPECT_EQ(bleeding->FindChild("Doses")->Need<Label>().Text(), "2");

    // Taking away more than there is stops at 0 and does not go negative.
    status.AddStatusDose(StatusType::Poisoned, -5);
    EXPECT_EQ(status.GetStatusStackProgression(StatusType::Poisoned), 0);
    EXPECT_FALSE(status.HasAllStatus(Bleeding | Poisoned));
    EXPECT_TRUE(status.HasAnyStatus(Bleeding | Poisoned));
    // At 0.1 a second, 0.05 is gone after half a second, within the 0.6 that follow.
    status.SetStatusSaturation(StatusType::Bleeding, 0.05f);
    Run(0.6);
    EXPECT_FALSE(status.HasAnyStatus(Bleeding | Poisoned));
    EXPECT_FALSE(bleeding->IsActive());
}

TEST_F(ActorCanvasTest, TheDeadHaveNoBarButTheLastNumberIsRead)
{
    EXPECT_EQ(BarsAlpha(), 1);
    // With true as the second argument the bars change at once. With false they fade, and are
    // about half visible after 0.25 seconds.
    fighter->Canvas()->SetBarsActive(false, true);
    EXPECT_EQ(BarsAlpha(), 0);
    fighter->Canvas()->SetBarsActive(true, false);
    Run(0.25);
    EXPECT_NEAR(BarsAlpha(), 0.5f, 0.1f);
    Run(0.3);

    Kill(*fighter);
    Run(0.6);
    EXPECT_EQ(BarsAlpha(), 0);
    // The number of the deadly blow outlives the bars, which have already faded out.
    EXPECT_EQ(Numbers().size(), 1u);
    fighter->Revive_SecondChance(100);
    Run(0.6);
    EXPECT_EQ(BarsAlpha(), 1);

    // This reference turns false once the object is gone, which shows that the canvas does not
    // outlive its fighter.
    const Ref<SceneObject> canvas = &Canvas();
    fighter->GetObject().Destroy();
    Run(0.1);
    EXPECT_FALSE(canvas);
}

TEST_F(FightTest, NothingFloatsOverAFightThatNobodySees)
{
    for (Actor_Shootout* fighter : Everybody())
        EXPECT_FALSE(fighter->Canvas());
}
