#pragma once

#include "engine/core/enum_names.h"
#include "game/family/things/skill_effect.h"

ENUM(SkillTriggerType, None, Start_Of_Shootout, Start_Of_Shootout_Immediate, Health_Below_X_Percent, On_Perk_Used,
     On_Death, On_Capo_Healed, On_Dodge, On_Crit_Hit, Start_Of_Shootout_Immediate_With_Weapon_Equipped);

// When one rank of a skill goes off: something happens to somebody whom its target names, as seen by each fighter who
// has the skill. It listens only while there are such fighters.
// Defined where the fighters are: in game/shootout/skill_trigger.cpp.
class SkillTrigger
{
public:
    virtual ~SkillTrigger() = default;

    // Null when the values don't fit the type; the log hears for whom.
    static std::unique_ptr<SkillTrigger> Construct(SkillTriggerType type, SkillTarget target,
                                                   const std::vector<std::string>& values, std::string_view owner);

    void Init(const SkillDefinition& newSkill) { skill = &newSkill; }
    void RegisterActor(Actor_Shootout& fighter);
    void DeregisterActor(Actor_Shootout& fighter);

    std::vector<LocSubstring> ParameterSubstrings() const; // for the description of the skill

protected:
    virtual void AddEventListener() = 0;
    virtual void RemoveEventListener() = 0;

    // Fires the skill for each owner to whom it matters what happened to this fighter. None: to the owner himself.
    template <class Condition>
    void Fire(Actor_Shootout* subject, Condition alsoNeeded) const;

    float healthShare = 0; // of Health_Below_X_Percent

private:
    SkillTarget target{};
    bool includesDead = false;
    const SkillDefinition* skill = nullptr;
    mutable bool isFiring = false; // a heal that follows a heal must not go on for ever
    std::vector<Ref<Actor_Shootout>> registeredActors;
};
