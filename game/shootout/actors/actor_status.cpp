/*
 * Keeps a saturation for each status of a fighter and lets the temporary ones drain with the fight
 * clock. Doses and draining both end in SetStatusSaturation, which holds the number, the flag and
 * the icon on the canvas in step. The flags in turn drive ShouldUpdate, so a fighter without a
 * status asks for no updates.
 */
#include "game/shootout/actors/actor_status.h"

#include "engine/core/value_types.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fight_clock.h"

DESCRIBE(StatusEffect)
{
    FIELDS(icon, type, standardDosage, drainRate);
}

DESCRIBE(StatusService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(bleedingEffect, poisonedEffect, defaultEffect);
}

const StatusEffect& StatusService::GetStatusEffect(StatusType type) const
{
    return type == StatusType::Bleeding   ? bleedingEffect
           : type == StatusType::Poisoned ? poisonedEffect
                                          : defaultEffect;
}

static const StatusEffect& EffectOf(StatusType type)
{
    return Service::Get<StatusService>().GetStatusEffect(type);
}

DESCRIBE(ActorStatus)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void ActorStatus::Init(Actor_Base& actor, Capo&)
{
    fighter = dynamic_cast<Actor_Shootout*>(&actor);
}

void ActorStatus::AddStatusDose(StatusType type, float doses)
{
    // With a standardDosage of 2, three doses add 6, which GetStatusStackProgression turns back
    // into 3.
    SetStatusSaturation(type, statusSaturations[size_t(type)] + doses * EffectOf(type).standardDosage);
}

void ActorStatus::SetStatusSaturation(StatusType type, float saturation)
{
    statusSaturations[size_t(type)] = std::max(0.0f, saturation);
    // The shift needs both enums in the same order: Bleeding 0 gives flag 1, Poisoned 1 gives flag
    // 2.
    const auto flag = StatusTypeFlags(1 << int(type));
    activeEffects = saturation > 0 ? activeEffects | flag : activeEffects & ~flag;
    if (ActorCanvas* canvas = fighter->Canvas())
        canvas->ShowStatus(EffectOf(type).icon, GetStatusStackProgression(type));
}

float ActorStatus::GetStatusStackProgression(StatusType type) const
{
    return statusSaturations[size_t(type)] / EffectOf(type).standardDosage;
}

void ActorStatus::UpdateComponent()
{
    for (const StatusType type : {StatusType::Bleeding, StatusType::Poisoned})
    {
        const StatusEffect& effect = EffectOf(type);
        const float saturation = statusSaturations[size_t(type)];
        // At the default dosage of 1 and drain of 0.1, one dose is gone after ten seconds.
        if (saturation > 0 && effect.type == StatusEffect::Type::Temporary)
            SetStatusSaturation(type, saturation - effect.drainRate * FightClock::Delta());
    }
    OnStatusUpdated();
}
