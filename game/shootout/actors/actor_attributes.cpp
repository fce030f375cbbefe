/*
 * Keeps whatever changes a fighter's attributes as entries of one list, sorted by when they end,
 * and adds an attribute up anew from it when an entry for it comes or goes. AddBuff and ShowIcon
 * put entries in through Insert; UpdateComponent, UseUp and ClearAll take them out through End,
 * which also brings the icons on the canvas up to date. Init must come first, because it sets the
 * fighter that the rest relies on.
 */
#include "game/shootout/actors/actor_attributes.h"

#include "engine/core/value_types.h"
#include "game/family/people/character_data.h"
#include "game/family/things/skill_service.h"
#include "game/records/debug_canvas.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fight_clock.h"

#include <algorithm>
#include <cmath>

static constexpr double iconSeconds = 1;

DESCRIBE(ActorAttributes)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void ActorAttributes::Init(Actor_Base& actor, Capo& capo)
{
    fighter = dynamic_cast<Actor_Shootout*>(&actor);
    CapoAttributes::Init(capo);
    // Stands before AddGear and RegisterSkills, so that a change of MaxHP which these make already
    // reaches the health.
    MaxHP.OnChanged.Add([this] { fighter->Health().SetMaxHealth(MaxHP); });
    AddGear(capo);
    RegisterSkills();
}

void ActorAttributes::OnDestroy()
{
    DeregisterSkills();
}

Actor_Shootout* ActorAttributes::Fighter() const
{
    return fighter.Get();
}

void ActorAttributes::RegisterSkills()
{
    for (const std::string& id : fighter->CapoData().GetCharacterData().skillIds)
        SkillService::RegisterActor(*fighter, id);
}

void ActorAttributes::DeregisterSkills()
{
    // The fighter is unset if Init never ran. The ids are those that RegisterSkills went through.
    if (fighter.Raw())
        for (const std::string& id : fighter->CapoData().GetCharacterData().skillIds)
            SkillService::DeregisterActor(*fighter.Raw(), id);
}

bool ActorAttributes::Has(const SkillEffect& effect) const
{
    return std::ranges::any_of(buffs, [&](const BuffRemovalQueueObject& buff)
                               { return buff.Effect.get() == &effect && buff.RemovalTime != buff.never; });
}

// Changes come

void ActorAttributes::AddBuff(const SkillEffect& effect, CapoAttribute& attribute, AttributeOffsetType offsetType,
                              double offsetValue, int index)
{
    using Buff = BuffRemovalQueueObject;
    // Recount leaves the count at -1 when no change goes by actions, and max turns that into 0.
    // With a limit of 3 and 2 actions left, a stacking effect makes it 5; any other sets it to 3
    // again.
    if (effect.ActionLimitCount > 0)
        attribute.ActionLimitCount =
            effect.ActionLimitCount + (effect.CanStack ? std::max(0, attribute.ActionLimitCount) : 0);

    Buff buff{effect.shared_from_this(), &attribute, offsetType, offsetValue, index, Buff::never};
    // A limit by actions wins over one by time; an effect with neither stays for good.
    if (effect.ActionLimitCount > 0)
        buff.RemovalTime = Buff::afterActions;
    else if (effect.ActiveTime > 0)
        buff.RemovalTime = FightClock::Now() + effect.ActiveTime;

    // Only entries for this attribute go; what the same effect does to other attributes is left
    // alone.
    if (!effect.CanStack)
        std::erase_if(buffs, [&](const Buff& other)
                      { return other.Effect == buff.Effect && other.TargetBuff == buff.TargetBuff; });
    Insert(std::move(buff));
    Recount(attribute);
}

void ActorAttributes::ShowIcon(const SkillEffect& effect)
{
    if (effect.ParentSkill)
        Insert({effect.shared_from_this(), nullptr, {}, 0, 0, FightClock::Now() + iconSeconds});
}

void ActorAttributes::Insert(BuffRemovalQueueObject buff)
{
    // Read before the move, which leaves buff.Effect empty.
    const SkillDefinition* skill = buff.Effect->ParentSkill;
    // Equal times keep the order in which they came. Times on the clock sort before afterActions,
    // and that before never, so timed entries stand in front.
    auto place = std::ranges::upper_bound(buffs, buff.RemovalTime, {}, &BuffRemovalQueueObject::RemovalTime);
    buffs.insert(place, std::move(buff));
    if (skill)
        ShowStacks(*skill);
}

// And go

void ActorAttributes::UpdateComponent()
{
    if (HealthRegenPerSecond > 0 && fighter->Health().IsAlive())
        fighter->Health().Regenerate(HealthRegenPerSecond * FightClock::Delta());
    // The list is sorted, so a look at the front is enough. Two that end together go in two
    // frames.
    if (!buffs.empty() && buffs.front().RemovalTime < FightClock::Now())
        End([first = &buffs.front()](const BuffRemovalQueueObject& buff) { return &buff == first; });
}

void ActorAttributes::CountAction(CapoAttribute& attribute)
{
    // -1 stands for no count and must stay as it is. At 0 UseUp ends the changes, and Recount puts
    // the count back to -1.
    if (attribute.ActionLimitCount > 0 && --attribute.ActionLimitCount == 0)
        UseUp(attribute);
}

ActorAttributes::Spent ActorAttributes::UseUp(CapoAttribute& attribute)
{
    return End([&](const BuffRemovalQueueObject& buff)
               { return buff.TargetBuff == &attribute && buff.RemovalTime == BuffRemovalQueueObject::afterActions; });
}

void ActorAttributes::GiveBack(const Spent& spent)
{
    // AddBuff counts from the full limits again: two stacked entries with a limit of 3 each come
    // back as 6 actions.
    for (const BuffRemovalQueueObject& buff : spent)
        AddBuff(*buff.Effect, *buff.TargetBuff, buff.OffsetType, buff.Value, buff.Index);
}

void ActorAttributes::ClearAll()
{
    End([](const BuffRemovalQueueObject& buff) { return buff.RemovalTime != BuffRemovalQueueObject::never; });
}

template <class Condition>
ActorAttributes::Spent ActorAttributes::End(Condition ends)
{
    // What is left goes back into buffs before anything is recounted, because Recount and
    // ShowStacks read it. Entries are copied, not moved, so a condition that goes by an address,
    // as in UpdateComponent, still finds them in place.
    std::vector<BuffRemovalQueueObject> left;
    Spent ended;
    for (BuffRemovalQueueObject& buff : buffs)
        (ends(buff) ? ended : left).push_back(buff);
    buffs = std::move(left);
    for (const BuffRemovalQueueObject& buff : ended)
    {
        if (buff.TargetBuff)
            Recount(*buff.TargetBuff);
        if (buff.Effect->ParentSkill)
            ShowStacks(*buff.Effect->ParentSkill);
    }
    return ended;
}

// Adds up anew what changes the attribute. So it is exactly what it was, once all of them are over.
void ActorAttributes::Recount(CapoAttribute& attribute)
{
    attribute.Clear();
    bool countsActions = false;
    for (const BuffRemovalQueueObject& buff : buffs)
        if (buff.TargetBuff == &attribute)
        {
            attribute.AddOffset(buff.OffsetType, buff.Value, buff.Index);
            countsActions |= buff.RemovalTime == BuffRemovalQueueObject::afterActions;
        }
    // The last change that went by actions is gone, so CountAction must find nothing to count.
    if (!countsActions)
        attribute.ActionLimitCount = -1;
    // Has to follow the sums, since listeners read the new value, as the one for MaxHP does.
    attribute.OnChanged();
}

// Skills with the same icon and words share one.
void ActorAttributes::ShowStacks(const SkillDefinition& skill)
{
    ActorCanvas* canvas = fighter->Canvas();
    if (!canvas)
        return;
    // Counts entries, those of ShowIcon too, but no permanent ones. At 0 the canvas learns that
    // the last one is over.
    const auto stacks = std::ranges::count_if(buffs,
                                              [&](const BuffRemovalQueueObject& buff)
                                              {
                                                  const SkillDefinition* other = buff.Effect->ParentSkill;
                                                  return buff.RemovalTime != BuffRemovalQueueObject::never && other &&
                                                         other->HasSameMessage(skill);
                                              });
    canvas->ShowSkill(skill, int(stacks));
}

// For developers

static std::string TimeLeft(const ActorAttributes::BuffRemovalQueueObject& buff)
{
    if (buff.RemovalTime == buff.never)
        return "for good";
    return buff.RemovalTime == buff.afterActions ? "bullets" : ToText(std::ceil(buff.RemovalTime - FightClock::Now()));
}

static std::string TextOf(const ActorAttributes::BuffRemovalQueueObject& buff)
{
    const bool isPercentage = buff.OffsetType == AttributeOffsetType::PercentageOfBase;
    const bool isOneOfList = dynamic_cast<const CapoAttribute_DoubleArray*>(buff.TargetBuff);
    return Format("\n{0}{1} ({2}{3})(t: {4})", buff.TargetBuff->DebugName,
                  isOneOfList ? Format("[{0}]", buff.Index) : "", buff.Value * (isPercentage ? 100 : 1),
                  isPercentage ? "%" : "", TimeLeft(buff));
}

void ActorAttributes::DebugOnScreen(SceneObject& owner) const
{
    std::vector<const CapoAttribute*> shown{
        &MaxHP,   &Defence,           &Attack,           &AttackSpeed, &Accuracy,
        &Dodge,   &CrtRateNormalised, &CrtDmgMultiplier, &CrtDmgFlat,  &DmgReductionPercent,
        &FireRate};
    if (DamageMultiplier != 0)
        shown.push_back(&DamageMultiplier);
    if (EnergyChargeRateMultiplier != 1)
        shown.push_back(&EnergyChargeRateMultiplier);
    DebugCanvas::DebugOnScreen(
        "Attributes", "\n" + Join(shown, "\n", [](const CapoAttribute* figure) { return figure->DebugString(); }),
        &owner);

    std::string running;
    // TextOf reads the target, which an entry made only for its icon doesn't have.
    for (const BuffRemovalQueueObject& buff : buffs)
        if (buff.TargetBuff)
            running += TextOf(buff);
    DebugCanvas::DebugOnScreen("Buffs", running, &owner);
}
