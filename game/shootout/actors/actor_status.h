#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "game/framework/services/service_kinds.h"
#include "game/shootout/actors/actor.h"

class Actor_Shootout;

ENUM(StatusType, Bleeding, Poisoned, TOTAL);
ENUM(StatusTypeFlags, None = 0, Bleeding = 1, Poisoned = 2);
FLAGS(StatusTypeFlags);

// How a status builds up and wears off.
struct StatusEffect
{
    static void Describe(Class<StatusEffect>& c);
    MEMBER_ENUM(Type, Temporary, Permanent);

    std::string icon;
    StatusEffect::Type type = Type::Temporary;
    float standardDosage = 1; // the saturation of one dose
    float drainRate = 0.1f;   // that a temporary one loses a second
};

class StatusService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<StatusService>& c);

    const StatusEffect& GetStatusEffect(StatusType type) const; // the default one for what is no status

    void InitEssentials() override {}
    void InitFinal() override {}

private:
    StatusEffect bleedingEffect;
    StatusEffect poisonedEffect;
    StatusEffect defaultEffect;
};

// What has got into a fighter, dose by dose.
class ActorStatus : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorStatus>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    bool ShouldUpdate() const override { return activeEffects != StatusTypeFlags::None; }
    void UpdateComponent() override;

    void AddStatusDose(StatusType type, float doses = 1);
    void SetStatusSaturation(StatusType type, float saturation);
    float GetStatusStackProgression(StatusType type) const; // in doses
    bool HasAnyStatus(StatusTypeFlags flags) const { return (activeEffects & flags) != StatusTypeFlags::None; }
    bool HasAllStatus(StatusTypeFlags flags) const { return (activeEffects & flags) == flags; }
    Signal<> OnStatusUpdated;

private:
    Ref<Actor_Shootout> fighter;
    std::array<float, size_t(StatusType::TOTAL)> statusSaturations{};
    StatusTypeFlags activeEffects = StatusTypeFlags::None;
};
