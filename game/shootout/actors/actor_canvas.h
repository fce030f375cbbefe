#pragma once

#include "game/shootout/actors/actor.h"

class Actor_Shootout;
struct CalculatedDamageResult;
struct SkillDefinition;

// What floats over a fighter's head: his bars, the numbers of what hits and heals him, the icons of what his figures
// have changed by. A fight that nobody sees has none.
class ActorCanvas : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorCanvas>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    void UpdateComponent() override;

    void SetBarsActive(bool active, bool instant);
    void ShowDamageNumber(const CalculatedDamageResult& result);
    void ShowSkill(const SkillDefinition& skill, int stacks); // none: its icon goes

private:
    Ref<Actor_Shootout> fighter;
};
