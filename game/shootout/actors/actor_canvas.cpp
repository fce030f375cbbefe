/*
 * Draws what is to be seen of a fighter's condition: health and perk bars, countdowns of his
 * cover, icons, and numbers for damage and healing. Health reports its changes through signals,
 * while OnUpdate reads cover, perk and fading anew each frame; ActorAttributes calls for the skill
 * icons. Skill icons and numbers are made from templates only when no idle one can be used again.
 * Init has to come before the first update, for without a fighter the canvas destroys itself.
 */
#include "game/shootout/actors/actor_canvas.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/family/things/skill_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/shootout/actors/actor_canvas_parts.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/actors/health_bar.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <algorithm>
#include <cmath>

DESCRIBE(ActorCanvas)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(barsGroup, barsTransitionTime, healthBar, perkSign, perkIcon, perkCharge, perkAtWork, attributeImage,
           coverContainer, coverTimerText, coverTweenAnimator, coverCooldownContainer, coverCooldownTimerText,
           skillsParent, skillTemplate, statusTemplate, skillText, skillTextAnimator, numbersParent, numberTemplate,
           xOffsetPerPosition, yOffsetOfNeighbours, roomAboveNumbers);
}

void ActorCanvas::Init(Actor_Shootout& newFighter)
{
    fighter = &newFighter;
    if (const Capo::Stats unitClass = fighter->CapoData().UnitClass(); unitClass != Capo::Stats::None)
        attributeImage->SetPicture(Constants().attributes[size_t(unitClass)].diamondIcon);
    const std::vector<ActorPerk::PerkInstance>& perks = fighter->Perk().Perks();
    if (perkSign)
        perkSign->SetActive(!perks.empty());
    if (perkIcon && !perks.empty())
        perkIcon->SetPicture(perks.front().perk->iconAddress);
    // Fills the bars now, without waiting for the first HealthBarChanged.
    ShowHealth();
    fighter->Health().HealthBarChanged.Add(this, &ActorCanvas::ShowHealth);
    fighter->Health().Healed.Add(this, &ActorCanvas::ShowHeal);
}

void ActorCanvas::OnUpdate()
{
    if (!fighter)
        return GetObject().Destroy();
    // A time of 0 fades in one step and must not reach the division. With 0.5 s and a frame of
    // 0.02 s the step is 0.04, so the whole way takes 25 frames.
    FadeBars(barsTransitionTime > 0 ? Time::Delta() / barsTransitionTime : 1);
    ShowCoverTimers();
    if (perkCharge)
        ShowPerk();
}

// Bars

void ActorCanvas::SetBarsActive(bool active, bool instant)
{
    areBarsActive = active;
    if (instant)
        FadeBars(1);
}

void ActorCanvas::FadeBars(float step)
{
    const float wanted = areBarsActive && !fighter->IsDead() && fighter->GetObject().IsActive() ? 1 : 0;
    // Never goes past the goal: from 0.9 to 1, a step of 0.25 adds only 0.1.
    barsGroup->alpha += std::clamp(wanted - barsGroup->alpha, -step, step);
}

void ActorCanvas::ShowHealth()
{
    healthBar->SetMaxHealth(fighter->Health().MaxHealth());
    healthBar->SetHealth(fighter->Health().CurrentHealth());
}

void ActorCanvas::ShowPerk()
{
    const float atWork = fighter->Perk().NormalisedPerkDurationRemaining();
    perkAtWork->SetFill(atWork);
    // While the perk is at work its charge is empty, so the two are never filled together.
    perkCharge->SetFill(atWork > 0 ? 0 : fighter->Perk().NormalisedPerkCharge());
}

// True only if the text has changed, so a tween that hangs on it plays once a second. Seconds are
// rounded up: 2.1 shows 3, and 0 comes only when the time is up.
static bool ShowSeconds(Label& label, float seconds)
{
    std::string text = ToText(int(std::ceil(std::max(0.0f, seconds))));
    if (label.Text() == text)
        return false;
    label.SetText(std::move(text));
    return true;
}

void ActorCanvas::ShowCoverTimers()
{
    const ActorBrain_Shootout& brain = fighter->CombatBrain();
    const bool recovers = brain.CoverCooldownTimer > 0;
    const bool hides = !recovers && brain.CoverTimer > 0;
    // Whether the container is on tells how the last frame stood, so both events have to be fired
    // before SetActive changes it.
    if (hides && !coverContainer->IsActive())
        EventManager::FireGuarded(Au_EnterCover{}, this);
    if (!hides && coverContainer->IsActive())
        EventManager::FireGuarded(Au_ExitCover{}, this);
    coverContainer->SetActive(hides);
    coverCooldownContainer->SetActive(recovers);
    attributeImage->GetObject().SetActive(!hides);
    if (hides && ShowSeconds(*coverTimerText, brain.CoverTimer))
        coverTweenAnimator->Play();
    if (recovers)
        ShowSeconds(*coverCooldownTimerText, brain.CoverCooldownTimer);
}

// A countdown says why, as long as there is one.
void ActorCanvas::Refuse()
{
    for (const Ref<SceneObject>& countdown : {coverCooldownContainer, coverContainer})
        if (countdown->IsActive())
            return Pointer::Refuse(*countdown);
    Pointer::Refuse(attributeImage->GetObject());
}

// Skills

void ActorCanvas::ShowSkill(const SkillDefinition& skill, int stacks)
{
    auto icon = std::ranges::find_if(skillIcons, [&](const auto& other) { return other->Shows(skill); });
    if (icon == skillIcons.end())
    {
        if (stacks == 0)
            return;
        icon = std::ranges::find_if(skillIcons, [](const auto& other) { return !other->GetObject().IsActive(); });
        if (icon == skillIcons.end())
            icon = skillIcons.insert(icon, &Instantiate(skillTemplate, skillsParent.Get()));
        (*icon)->Init(skill);
    }
    if (!(*icon)->SetStacks(stacks))
        return;
    skillText->Set({skill.MessageLocId});
    skillText->GetLabel().color = skill.IconColor;
    skillTextAnimator->Play();
}

void ActorCanvas::ShowStatus(const std::string& icon, float doses)
{
    // The first call for an icon makes an empty entry, which is filled below; later calls find the
    // same display.
    Ref<UI_StatusDisplay>& display = statusDisplays[icon];
    if (!display)
        display = &Instantiate(statusTemplate, skillsParent.Get());
    display->SetProgression(icon, doses);
}

// Numbers

void ActorCanvas::ShowDamageNumber(const CalculatedDamageResult& result)
{
    PlaceNumber().Show(result);
}

void ActorCanvas::ShowHeal(double amount)
{
    PlaceNumber().ShowHeal(amount);
}

UI_DamageNumber& ActorCanvas::PlaceNumber()
{
    // The first free position is taken, so numbers gather around the middle.
    auto number = std::ranges::find_if_not(numbers, [](const auto& other) { return other->IsShowing(); });
    if (number == numbers.end())
        number = numbers.insert(number, &Instantiate(numberTemplate, numbersParent.Get()));
    const int position = int(number - numbers.begin());
    // Positions 0 to 4 give steps 0, 1, 1, 2, 2 and, with an xOffsetPerPosition of 40, x of 0, 40,
    // -40, 80, -80.
    const int steps = (position + 1) / 2; // to the side
    const float x = xOffsetPerPosition * float(steps) * (position % 2 ? 1 : -1);
    const float highest = Rect::Of(GetObject())->Parent()->LocalArea().high.y - roomAboveNumbers;
    const float room = highest - GetObject().Local().position.y;
    // Above the highest line room is negative, and the numbers go down by it: with the line at 300
    // and the canvas at 320, y is -20.
    float y = std::min(0.0f, room);
    // Odd steps are positions 1, 2, 5, 6 and so on. With room of 10 and an offset of 30 they don't
    // fit above, and y becomes -30.
    if (steps % 2) // in a line of their own, below the others where there is no room above them
        y += room >= yOffsetOfNeighbours ? yOffsetOfNeighbours : -yOffsetOfNeighbours;
    Rect::Of((*number)->GetObject())->SetOffset({x, y});
    return **number;
}
