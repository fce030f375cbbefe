#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"
#include "engine/core/ordered_map.h"
#include "game/family/things/skill_trigger.h"
#include "game/framework/services/service_kinds.h"

#include <glm/vec4.hpp>

ENUM(SkillBuffType, Buff, Debuff);

// What somebody can do in a fight without being asked: one thing sets it off, another one happens. Both grow with his
// stars.
// It goes off in game/shootout/skills_in_fight.cpp.
struct SkillDefinition
{
    std::string Id;
    ::Rarity Rarity = ::Rarity::Common;
    LocID NameLocId;
    LocID DescriptionLocId;
    std::string IconAddress;
    glm::vec4 IconColor{1};
    LocID MessageLocId; // what is read over a fighter whom it has reached
    std::string MessageIconAddress;
    SkillBuffType BuffType{};
    std::string AudioString;
    std::string PfxAddress;                                   // what is seen of it
    std::vector<std::unique_ptr<SkillTrigger>> SkillTriggers; // by rank, at least one
    std::vector<std::shared_ptr<SkillEffect>> SkillEffects;   // the same

    void Trigger(Actor_Shootout& owner, Actor_Shootout& triggerTarget) const; // in a fight

    bool HasSameMessage(const SkillDefinition& other) const;

    // With another rank to come: "30%>40%", the new value in green.
    std::vector<LocSubstring> GetDescriptionSubstrings(int currentRankIndex, int nextRankIndex = -1) const;
};

// A skill has gone off.
struct ShootoutEvent_SkillTriggered
{
    Ref<Actor_Shootout> owner;
    Ref<Actor_Shootout> triggerTarget;
    std::vector<Actor_Shootout*> receivingTargets; // whom it reached
    const SkillDefinition* skillDefinition = nullptr;
};

class SkillService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<SkillService>& c);

    // Null when there is no such skill, which the log hears of. "N/A" is none on purpose.
    static const SkillDefinition* TryGetSkill(const std::string& id);
    static const OrderedMap<std::string, SkillDefinition>& AllSkills() { return skills; }

    // In a fight

    // Arms a fighter's skill, at his rank.
    static void RegisterActor(Actor_Shootout& fighter, const std::string& id);
    static void DeregisterActor(Actor_Shootout& fighter, const std::string& id);

    // Whom a target means for a fighter. Nobody between fights.
    static std::vector<Actor_Shootout*> GetTarget(SkillTarget target, Actor_Shootout& owner,
                                                  Actor_Shootout* triggerTarget, bool includeDead = false);

    void InitEssentials() override;
    void InitFinal() override {}

private:
    static inline OrderedMap<std::string, SkillDefinition> skills; // read once: fighters and icons refer to them
};
