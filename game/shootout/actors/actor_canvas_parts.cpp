/*
 * Fills the small displays over a fighter's head: flying numbers, skill icons and status icons. A
 * number is picked by type from a row of animators, stays active while its tween runs and is
 * switched off by the next OnUpdate after that, which makes the display free again. Skill and
 * status icons have no update here and change only when a caller hands them new stacks or doses.
 */
#include "game/shootout/actors/actor_canvas_parts.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/things/skill_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/records/capo_events.h"
#include "game/ui/motion/tween_animator.h"

#include <cmath>

// Numbers

DESCRIBE(UI_DamageNumber)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(damageNumbers);
}

// The order of the questions decides: a dodge outranks a crit, and a crit outranks the attribute.
// A dodged hit that still does 12 damage is Weak, even with a multiplier of 1.5.
static UI_DamageNumber::DamageNumberType TypeOf(const CalculatedDamageResult& hit)
{
    using enum UI_DamageNumber::DamageNumberType;
    if (hit.didDodge)
        return hit.rawDamageDone > 0 ? Weak : Miss; // a bonus hurts all the same
    if (hit.didCrit)
        return Crit;
    return hit.attributeMultiplier > 1 ? Strong : hit.attributeMultiplier < 1 ? Weak : Normal;
}

void UI_DamageNumber::Show(const CalculatedDamageResult& hit)
{
    const DamageNumberType type = TypeOf(hit);
    if (type == DamageNumberType::Crit)
        EventManager::FireGuarded(Au_Crit{}, this);
    // Asks the multiplier and not the type, so a crit with a multiplier of 1.5 fires both events,
    // though its number flies as Crit.
    if (hit.attributeMultiplier > 1)
        EventManager::FireGuarded(Au_Strong{}, this);
    Show(type, UvUtils::AbbreviatedString(hit.rawDamageDone));
}

void UI_DamageNumber::ShowHeal(double amount)
{
    Show(DamageNumberType::Heal, "+" + UvUtils::AbbreviatedString(amount));
}

void UI_DamageNumber::Show(DamageNumberType type, std::string text)
{
    // The list needs an entry for each type, in the order of the enum. An empty entry shows
    // nothing, and IsShowing stays false.
    shown = damageNumbers[size_t(type)];
    if (!shown)
        return;
    if (type != DamageNumberType::Miss) // which is a word
        shown->GetObject().Need<Label>().SetText(std::move(text));
    shown->GetObject().SetActive(true);
}

void UI_DamageNumber::OnUpdate()
{
    if (!shown || shown->IsAnimating())
        return;
    shown->GetObject().SetActive(false);
    shown = nullptr;
}

// Skills

DESCRIBE(UI_SkillIcon)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(iconImage, buffIcon, debuffIcon);
}

void UI_SkillIcon::Init(const SkillDefinition& newSkill)
{
    skill = &newSkill;
    stacks = 0;
    iconImage->SetPicture(skill->MessageIconAddress);
    iconImage->color = skill->IconColor;
    buffIcon->SetActive(skill->BuffType == SkillBuffType::Buff);
    debuffIcon->SetActive(skill->BuffType == SkillBuffType::Debuff);
}

// Compares with the stacks of the last call: from 2 to 3 the icon plays its entry again and the
// answer is true, from 3 to 2 only the count is kept, and 0 hides it.
bool UI_SkillIcon::SetStacks(int newStacks)
{
    auto& animator = GetObject().Need<ShowHideTweenAnimator>();
    const bool grows = newStacks > stacks;
    if (grows)
        animator.Show();
    else if (newStacks == 0)
        animator.Hide();
    stacks = newStacks;
    return grows;
}

// False until Init has given the icon a skill. Skills with the same message count as one.
bool UI_SkillIcon::Shows(const SkillDefinition& other) const
{
    return skill && skill->HasSameMessage(other);
}

// Statuses

DESCRIBE(UI_StatusDisplay)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(statusIconDisplay, progressionFillDisplay, progressionCountDisplay, compoundStatusTints);
}

void UI_StatusDisplay::SetProgression(const std::string& icon, float doses)
{
    GetObject().SetActive(doses > 0);
    statusIconDisplay->SetPicture(icon);
    // With 2.3 doses the count reads 3, the fill is 0.3 and the tint is the one at index 2, or the
    // last one if the list is shorter.
    progressionCountDisplay->SetText(ToText(int(std::ceil(doses))));
    progressionFillDisplay->SetFill(doses - std::floor(doses));
    if (!compoundStatusTints.empty())
        progressionFillDisplay->color = compoundStatusTints[std::min(size_t(doses), compoundStatusTints.size() - 1)];
}
