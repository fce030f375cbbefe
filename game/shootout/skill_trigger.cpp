/*
 * Turns fight events into skills going off. Construct builds the trigger for a type, and the
 * subclasses decide which event is heard and whom it concerns. They hand over to Fire, which runs
 * the skill for the registered owners whose target includes that fighter. A trigger listens only
 * while somebody is registered, so RegisterActor and DeregisterActor switch the listener as well.
 * Construct leaves the skill pointer alone; it has to be set before an event arrives, as Fire
 * dereferences it.
 */
#include "game/family/things/skill_trigger.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/loop/guard.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/skill_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/records/audio_cues.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fight_events.h"

// Registering

void SkillTrigger::RegisterActor(Actor_Shootout& fighter)
{
    // A second entry would make the skill go off twice for one event.
    if (UvUtils::Contains(registeredActors, &fighter))
        return;
    registeredActors.push_back(&fighter);
    // A size of 1 means that he is the first; for those who follow, the listener is already there.
    if (registeredActors.size() == 1)
        AddEventListener();
}

void SkillTrigger::DeregisterActor(Actor_Shootout& fighter)
{
    // He may be on his way out already, and then no reference finds him any more.
    const size_t gone =
        std::erase_if(registeredActors, [&](const Ref<Actor_Shootout>& other) { return other.Raw() == &fighter; });
    // SkillService deregisters a fighter from the triggers of every rank, so often he isn't here.
    // Without the check on gone, an empty trigger would then remove a listener that it doesn't
    // have.
    if (gone > 0 && registeredActors.empty())
        RemoveEventListener();
}

// Firing

template <class Condition>
void SkillTrigger::Fire(Actor_Shootout* subject, Condition alsoNeeded) const
{
    // A skill may cause the very event that its trigger hears, as when a heal sets off a heal.
    // Such an event is dropped, not put off; otherwise the skill could set itself off without end.
    if (isFiring)
        return;
    isFiring = true;
    const std::vector<Ref<Actor_Shootout>> owners = registeredActors; // some may fall meanwhile
    for (const Ref<Actor_Shootout>& owner : owners)
    {
        // An earlier skill of this round may have removed or deregistered this owner, while the
        // copy still lists him.
        if (!owner || !UvUtils::Contains(registeredActors, owner.Get()))
            continue;
        // Without a subject, each owner is tested against his own target: Self and
        // SelfTeam_Inclusive can hold him, SelfTeam_Exclusive never does.
        Actor_Shootout* about = subject ? subject : owner.Get();
        if (UvUtils::Contains(SkillService::GetTarget(target, *owner, nullptr, includesDead), about) &&
            alsoNeeded(*owner))
            RunGuarded("a skill", *owner, [&] { skill->Trigger(*owner, *about); });
    }
    isFiring = false;
}

// What the events say

static bool Always(const Actor_Shootout&)
{
    return true;
}

// Hears one kind of event. Subject tells whom it is about, or null when it doesn't count.
template <class Event, Actor_Shootout* (*Subject)(const Event&)>
class SkillTriggerOn : public SkillTrigger
{
    void AddEventListener() override { EventManager::Listen<Event>({this, &SkillTriggerOn::TriggerSkill}); }
    void RemoveEventListener() override { EventManager::RemoveListener<Event>({this, &SkillTriggerOn::TriggerSkill}); }
    void TriggerSkill(const Event& event)
    {
        // Null has to stop here, because Fire takes a null subject to mean that the event concerns
        // every owner.
        if (Actor_Shootout* subject = Subject(event))
            Fire(subject, Always);
    }
};

static Actor_Shootout* PerkOwner(const OnPerkActivated& event)
{
    return event.OwnerActor.Get();
}
static Actor_Shootout* Fallen(const OnCapoDeath& event)
{
    return event.Target.Get();
}
static Actor_Shootout* Healed(const OnCapoHealed& event)
{
    return event.Target.Get();
}
static Actor_Shootout* Dodger(const Event_DamageDone& event)
{
    return event.CalculatedDamageDone.didDodge ? event.DamageReceiver.Get() : nullptr;
}
// A shot that a skill has made critical sets off no other.
static Actor_Shootout* LuckyShooter(const Event_DamageDone& event)
{
    // isFiring doesn't help once Fire has returned, so such a shot is known by the FireCritTrigger
    // that FireCritical sets on the shooter.
    Actor_Shootout* shooter = event.DamageSender.Get();
    return shooter && event.CalculatedDamageDone.didCrit && !shooter->Attributes().FireCritTrigger ? shooter : nullptr;
}

// The fight begins, and that concerns everybody.
template <class Event, bool (*Counts)(const Actor_Shootout&)>
class SkillTriggerAtStart : public SkillTrigger
{
    void AddEventListener() override { EventManager::Listen<Event>({this, &SkillTriggerAtStart::TriggerSkill}); }
    void RemoveEventListener() override
    {
        EventManager::RemoveListener<Event>({this, &SkillTriggerAtStart::TriggerSkill});
    }
    void TriggerSkill() { Fire(nullptr, Counts); }
};

static bool HasWeapon(const Actor_Shootout& owner)
{
    return !owner.CapoData().HasDefaultWeapon();
}

class SkillTrigger_HealthBelowPercent : public SkillTrigger
{
    void AddEventListener() override
    {
        EventManager::Listen<Event_HealthLost>({this, &SkillTrigger_HealthBelowPercent::TriggerSkill});
    }
    void RemoveEventListener() override
    {
        EventManager::RemoveListener<Event_HealthLost>({this, &SkillTrigger_HealthBelowPercent::TriggerSkill});
    }

    // Only what takes him below the share.
    void TriggerSkill(const Event_HealthLost& event)
    {
        const ActorHealth& health = event.Fighter->Health();
        // With a share of 0.3 and 200 health at most, a fall from 70 to 50 goes from 0.35 to 0.25
        // and fires; a further fall to 40 doesn't, as 0.25 was below already. Someone who stood
        // exactly on the share counts as coming from above.
        if (health.HealthNormalised() < healthShare && healthShare <= float(event.HealthBefore / health.MaxHealth()))
            Fire(event.Fighter.Get(), Always);
    }
};

// Making one

static std::unique_ptr<SkillTrigger> Make(SkillTriggerType type)
{
    using enum SkillTriggerType;
    switch (type)
    {
    case Start_Of_Shootout:
        return std::make_unique<SkillTriggerAtStart<ShootoutEvent_AllActorsSituatedFirstTime, Always>>();
    case Start_Of_Shootout_Immediate:
        return std::make_unique<SkillTriggerAtStart<Au_LoadShootoutScene, Always>>();
    case Start_Of_Shootout_Immediate_With_Weapon_Equipped:
        return std::make_unique<SkillTriggerAtStart<Au_LoadShootoutScene, HasWeapon>>();
    case Health_Below_X_Percent:
        return std::make_unique<SkillTrigger_HealthBelowPercent>();
    case On_Perk_Used:
        return std::make_unique<SkillTriggerOn<OnPerkActivated, PerkOwner>>();
    case On_Death:
        return std::make_unique<SkillTriggerOn<OnCapoDeath, Fallen>>();
    case On_Capo_Healed:
        return std::make_unique<SkillTriggerOn<OnCapoHealed, Healed>>();
    case On_Dodge:
        return std::make_unique<SkillTriggerOn<Event_DamageDone, Dodger>>();
    case On_Crit_Hit:
        return std::make_unique<SkillTriggerOn<Event_DamageDone, LuckyShooter>>();
    case None:
        break;
    }
    return nullptr;
}

std::unique_ptr<SkillTrigger> SkillTrigger::Construct(SkillTriggerType type, SkillTarget target,
                                                      const std::vector<std::string>& values, std::string_view owner)
{
    std::unique_ptr<SkillTrigger> trigger = Make(type);
    const bool needsShare = type == SkillTriggerType::Health_Below_X_Percent;
    // None gets nothing from Make and ends here too. The share is parsed straight into the trigger
    // and is a fraction, so "0.3" stands for 30 percent.
    if (!trigger ||
        (needsShare && (values.empty() || !TryParseInvariantCulture::Float(values[0], trigger->healthShare))))
    {
        Log::Error(Format("{0}: Mismatching parameters for skill trigger {1}", owner, type));
        return nullptr;
    }
    trigger->target = target;
    // GetTarget leaves out the dead by default, and the subject of On_Death would then never be
    // found among the targets.
    trigger->includesDead = type == SkillTriggerType::On_Death;
    return trigger;
}

std::vector<LocSubstring> SkillTrigger::ParameterSubstrings() const
{
    // Construct reads a share only for Health_Below_X_Percent, so zero means that there is no
    // number to show.
    if (healthShare == 0)
        return {};
    return {FormatValue(healthShare, ModValueStringFormat::NormalisedPercentage)};
}
