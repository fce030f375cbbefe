#include "game/shootout/actors/actor_canvas.h"

#include "engine/core/value_types.h"
#include "game/shootout/actors/actor_shootout.h"

DESCRIBE(ActorCanvas)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void ActorCanvas::Init(Actor_Base& actor, Capo&)
{
    fighter = dynamic_cast<Actor_Shootout*>(&actor);
}

void ActorCanvas::UpdateComponent() {}

void ActorCanvas::SetBarsActive(bool, bool) {}

void ActorCanvas::ShowDamageNumber(const CalculatedDamageResult&) {}

void ActorCanvas::ShowSkill(const SkillDefinition&, int) {}
