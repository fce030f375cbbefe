/*
 * Runs groups of objects through their managers. An object looks for its manager when it is
 * created and registers there, or starts alone when it finds none. Starting has two passes,
 * activate and then link, so that linking can rely on the others being activated. After that the
 * manager passes on the frame and fixed steps until some work fails.
 */
#include "game/framework/helpers/object_manager.h"

#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/scene/world.h"

DESCRIBE(PObject)
{
    c.Extends<Component>();
}

DESCRIBE(ObjectManager)
{
    c.Extends<Component>();
}

void PObject::OnCreate()
{
    if (const ClassInfo* type = ManagerType())
        for (ObjectManager* manager : World::Current().FindAll<ObjectManager>())
            if (manager->GetClass().Is(*type))
                return manager->RegisterObject(*this);
    ActivateObject();
    Link();
}

void PObject::Link()
{
    LinkObject();
    isObjectActivated = true;
}

void PObject::OnDestroy()
{
    // Both the manager's end and the object's own can lead here; the exchange lets DestroyObject
    // run only once.
    if (std::exchange(isObjectActivated, false))
        DestroyObject();
    if (owner)
        owner->UnregisterObject(*this);
}

void ObjectManager::RegisterObject(PObject& object)
{
    object.owner = this;
    objects.push_back(&object);
    // Before activation the object just waits in the list; afterwards it has missed both passes
    // and catches up here.
    if (!isActivated)
        return;
    object.ActivateObject();
    object.Link();
}

void ObjectManager::Activate()
{
    Guard(
        [this]
        {
            ActivateManager();
            ForEach(&PObject::ActivateObject);
            ForEach(&PObject::Link);
            // Set last, so a manager that fails while starting is never updated.
            isActivated = true;
        });
}

void ObjectManager::OnUpdate()
{
    if (!isActivated)
        return;
    Guard(
        [this]
        {
            UpdateManager();
            ForEach(&PObject::DoUpdate);
        });
}

void ObjectManager::OnFixedStep()
{
    if (isActivated)
        Guard([this] { ForEach(&PObject::DoFixedUpdate); });
}

void ObjectManager::OnDestroy()
{
    if (isActivated)
        ForEach(&PObject::OnDestroy);
}

void ObjectManager::Guard(const std::function<void()>& work)
{
    // Once work has failed the flag stays set, and later work is skipped without being tried.
    if (!isSystemDown)
        isSystemDown = !RunGuarded(("manager " + GetClass().Name()).c_str(), work);
}

// Objects may come and go meanwhile.
void ObjectManager::ForEach(void (PObject::*call)()) const
{
    // The loop runs over a copy because calls may change the list; the check skips objects
    // destroyed since it was made.
    for (const Ref<PObject>& object : std::vector(objects))
        if (object)
            (object.Get()->*call)();
}
