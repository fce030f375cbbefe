/*
 * Keeps two priority lists of behaviours, one for the late update and one for the fixed step, and
 * calls their members on each pass. Registration sets a bit in the behaviour and puts an entry in
 * the list. The two must change together, as the bit both blocks a second entry and decides during
 * a pass whether the call is still due. A behaviour takes itself off both lists when it is
 * destroyed.
 */
#include "game/framework/services/quillton_behaviour_service.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_object.h"
#include "game/framework/services/service.h"

#include <algorithm>

DESCRIBE(QuilltonBehaviour)
{
    c.Extends<Component>();
    c.Namespace("Quillton.GameFramework");
}

DESCRIBE(QuilltonBehaviourService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Quillton.GameFramework");
}

void QuilltonBehaviour::OnDestroy()
{
    auto* behaviours = Service::TryGet<QuilltonBehaviourService>();
    if (!behaviours)
        return; // gone before the services came, or after them
    behaviours->RemoveUpdate(*this);
    behaviours->RemoveFixedUpdate(*this);
}

void QuilltonBehaviourService::InitEssentials()
{
    behavioursUpdate.clear();
    behavioursFixedUpdate.clear();
}

void QuilltonBehaviourService::Insert(PriorityList& list, QuilltonBehaviour& behaviour, int priority)
{
    // Stored highest first and walked from the end, so a newcomer goes before its equals to be
    // called after them. The exception: with 1000, 500 in the list, a new 500 goes to the very end
    // and is called first; with 500 alone it goes to the front and is called second.
    auto place = std::find_if(list.begin(), list.end(), [=](const Entry& entry) { return entry.priority <= priority; });
    if (!list.empty() && list.front().priority > priority && list.back().priority >= priority)
        place = list.end();
    list.insert(place, {Ref<QuilltonBehaviour>(&behaviour), priority});
}

void QuilltonBehaviourService::Remove(PriorityList& list, const QuilltonBehaviour& behaviour)
{
    std::erase_if(list, [&](const Entry& entry) { return entry.behaviour.Raw() == &behaviour; });
}

void QuilltonBehaviourService::AddUpdate(QuilltonBehaviour& behaviour, int priority)
{
    if (behaviour.IsDestroyed() || behaviour.IsIn(BehaviourListFlags::Update))
        return;
    behaviour.lists |= int(BehaviourListFlags::Update);
    Insert(behavioursUpdate, behaviour, priority);
}

void QuilltonBehaviourService::RemoveUpdate(QuilltonBehaviour& behaviour)
{
    behaviour.lists &= ~int(BehaviourListFlags::Update);
    Remove(behavioursUpdate, behaviour);
}

void QuilltonBehaviourService::AddFixedUpdate(QuilltonBehaviour& behaviour, int priority)
{
    if (behaviour.IsIn(BehaviourListFlags::FixedUpdate))
        return;
    behaviour.lists |= int(BehaviourListFlags::FixedUpdate);
    Insert(behavioursFixedUpdate, behaviour, priority);
}

void QuilltonBehaviourService::RemoveFixedUpdate(QuilltonBehaviour& behaviour)
{
    behaviour.lists &= ~int(BehaviourListFlags::FixedUpdate);
    Remove(behavioursFixedUpdate, behaviour);
}

// Both walk the list as it stood, from its end; who leaves meanwhile is not called any more.
void QuilltonBehaviourService::OnLateUpdate()
{
    // The copy lets a call add or remove behaviours without upsetting the walk; one added now
    // waits for the next pass.
    const PriorityList pass = behavioursUpdate;
    for (auto entry = pass.rbegin(); entry != pass.rend(); ++entry)
        if (entry->behaviour && entry->behaviour->IsIn(BehaviourListFlags::Update))
            entry->behaviour->UpdateScript();
}

void QuilltonBehaviourService::OnFixedStep()
{
    const PriorityList pass = behavioursFixedUpdate;
    // Inactive objects are skipped here but not in the late update; they keep their place in the
    // list.
    for (auto entry = pass.rbegin(); entry != pass.rend(); ++entry)
        if (entry->behaviour && entry->behaviour->IsIn(BehaviourListFlags::FixedUpdate) &&
            entry->behaviour->GetObject().IsActiveInTree())
            entry->behaviour->FixedUpdateScript();
}
