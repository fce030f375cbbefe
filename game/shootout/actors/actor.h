#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/scene_object.h"
#include "game/family/things/weapon_data.h"
#include "game/records/capo.h"
#include "game/shootout/rooms/shootout_room.h"

class Actor_Base;
class ActorApperance;
class ActorLoadout;
class ActorMovement;
class GameScene;

// A part of an actor with one concern: his health, his gun, his look. The parts stand on the actor's own object, and
// are initialised and updated in that order. What shows him comes before what plays his movements, the
// VirtualInputController after both.
class IActorComponent
{
public:
    virtual ~IActorComponent() = default;

    virtual void Init(Actor_Base& actor, Capo& capo) = 0;
    virtual bool ShouldUpdate() const { return true; }
    virtual void UpdateComponent() {}
};

// Decides what an actor does.
class ActorBrain : public Component
{
public:
    static void Describe(Class<ActorBrain>& c);

    virtual void Init(Actor_Base& newActor) = 0; // after all parts
    virtual void UpdateScript() = 0;             // before all parts

    bool BrainActivated = false; // else he only stands there
};

ENUM(AnimState, None = 0, Normal = 1, Cover = 4, Combat = 5, Stunned = 6);

// What an actor looks like he is doing. His brain and what happens to him write it, his ActorAnimation plays it.
class VirtualInputController : public Component, public IActorComponent
{
public:
    static void Describe(Class<VirtualInputController>& c);

    void Init(Actor_Base&, Capo&) override {}
    void UpdateComponent() override { Events = {}; }

    AnimState TargetState = AnimState::None;
    AttackNode::ECoverType Cover = AttackNode::ECoverType::NoCover;
    float MoveSpeed = 0; // 0 stands, 1 runs
    WeaponType Weapon = WeaponType::Handgun;
    bool CanFidget = false; // now and then

    // Parameters of the animation for what he idles with, by their hashes; 0 for none
    int IdleHash = 0;
    bool IsIdle = false;
    int BlendHash = 0;
    float BlendValue = 0;

    // For one frame
    struct TakeDamageEvent
    {
        bool Triggered = false;
        float X = 0; // where the shot went, as he sees it
        float Z = 0;
    };
    struct EventState
    {
        bool DoDamage = false;
        TakeDamageEvent TakeDamage;
    };
    EventState Events;
};

// Somebody of the family, or a rival, as he stands in a scene. Whoever places him calls Init, then adds UpdateActor to
// what his scene updates.
class Actor_Base : public Component
{
public:
    static void Describe(Class<Actor_Base>& c);

    virtual void Init(std::shared_ptr<Capo> capo);
    void UpdateActor(GameScene& scene);
    void ToggleBrainActivity(bool active) { Brain().BrainActivated = active; }

    Capo& CapoData() const { return *capoData; }

    // His parts. One that he lacks is an error when he is made.
    ActorBrain& Brain() const { return *brain; }
    ActorLoadout& Loadout() const { return *loadout; }
    ActorMovement& Movement() const { return *movement; }
    ActorApperance& Appearance() const { return *appearance; }
    VirtualInputController& Input() const { return *input; }

protected:
    void OnCreate() override { CacheComponents(); }
    virtual void CacheComponents();

private:
    std::shared_ptr<Capo> capoData;
    std::vector<IActorComponent*> actorComponents;
    ActorBrain* brain = nullptr;
    ActorLoadout* loadout = nullptr;
    ActorMovement* movement = nullptr;
    ActorApperance* appearance = nullptr;
    VirtualInputController* input = nullptr;
};
