#pragma once

#include "game/family/people/capo_attributes.h"
#include "game/shootout/actors/actor.h"

#include <limits>

struct SkillDefinition;

// A fighter's figures, with all that skills, perks and gear change about them while it lasts.
class ActorAttributes : public Component, public IActorComponent, public CapoAttributes
{
public:
    static void Describe(Class<ActorAttributes>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    void UpdateComponent() override; // heals, and ends at most one change a frame

    void RegisterSkills();
    void DeregisterSkills();

    // The same effect again adds to the first if it stacks, else it begins the first anew.
    void AddBuff(const SkillEffect& effect, CapoAttribute& attribute, AttributeOffsetType offsetType,
                 double offsetValue, int index = 0) override;
    Actor_Shootout* Fighter() const override;

    void ShowIcon(const SkillEffect& effect); // for a second: what it did is over at once

    // One action more of those after which changes of this attribute end.
    void CountAction(CapoAttribute& attribute);
    void ClearAll(); // what was to end one day ends now

    void DebugOnScreen(SceneObject& owner) const; // all figures and what changes them, for developers

    // A change that an effect has made.
    struct BuffRemovalQueueObject
    {
        std::shared_ptr<const SkillEffect> Effect;
        CapoAttribute* TargetBuff = nullptr; // none: only its icon is shown
        AttributeOffsetType OffsetType{};
        double Value = 0;
        int Index = 0;
        double RemovalTime = 0; // by the fight's clock

        static constexpr double afterActions = std::numeric_limits<float>::max();
        static constexpr double never = std::numeric_limits<double>::infinity();
    };
    const std::vector<BuffRemovalQueueObject>& Buffs() const { return buffs; } // the first to end comes first
    bool Has(const SkillEffect& effect) const;                                 // it changes him, and will end one day

    using Spent = std::vector<BuffRemovalQueueObject>;
    Spent UseUp(CapoAttribute& attribute); // that was the last action
    void GiveBack(const Spent& spent);     // it was in vain

protected:
    void OnDestroy() override;

private:
    void Insert(BuffRemovalQueueObject buff);
    template <class Condition>
    Spent End(Condition ends);
    void Recount(CapoAttribute& attribute);
    void ShowStacks(const SkillDefinition& skill);

    Ref<Actor_Shootout> fighter;
    std::vector<BuffRemovalQueueObject> buffs;
};
