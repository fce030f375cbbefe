/*
 * Holds an actor's parts together. They are gathered when he is made, Init then gives them the
 * actor and his capo, and UpdateActor runs them. The brain is initialised last, when the parts are
 * ready, but updated first, so that they act on its decisions in the same pass.
 */
#include "game/shootout/actors/actor.h"

#include "engine/core/value_types.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_loadout.h"
#include "game/shootout/actors/actor_movement.h"

DESCRIBE(ActorBrain)
{
    c.Extends<Component>();
}

DESCRIBE(VirtualInputController)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

DESCRIBE(Actor_Base)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void Actor_Base::CacheComponents()
{
    // The order of components on the object becomes the order of Init and update. The list doesn't
    // own them.
    for (const Ref<Component>& component : GetObject().Components())
        if (auto part = dynamic_cast<IActorComponent*>(component.Raw()))
            actorComponents.push_back(part);
    brain = &GetObject().Need<ActorBrain>();
    loadout = &GetObject().Need<ActorLoadout>();
    movement = &GetObject().Need<ActorMovement>();
    appearance = &GetObject().Need<ActorApperance>();
    input = &GetObject().Need<VirtualInputController>();
}

void Actor_Base::Init(std::shared_ptr<Capo> capo)
{
    // Stored before the parts are initialised, so that they can already ask the actor for
    // CapoData().
    capoData = std::move(capo);
    for (IActorComponent* part : actorComponents)
        part->Init(*this, *capoData);
    brain->Init(*this);
}

void Actor_Base::UpdateActor(GameScene&)
{
    brain->UpdateScript();
    for (IActorComponent* part : actorComponents)
        if (part->ShouldUpdate())
            part->UpdateComponent();
}
