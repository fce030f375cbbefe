/*
 * Decides when a component runs. Create must come first, as UpdateRunning lets nothing run before
 * `created` is set. From then on UpdateRunning compares what should hold with `running` and acts
 * only where they differ, so repeated calls are harmless.
 */
#include "engine/scene/component.h"

#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/scene/world.h"

DESCRIBE(Component)
{
    FIELDS(enabled);
}

std::string Component::NameForLog() const
{
    return object ? "'" + object->Path() + "'" : Object::NameForLog();
}

void Component::SetEnabled(bool on)
{
    enabled = on;
    UpdateRunning();
}

void Component::Create()
{
    if (created || !object || !object->IsActiveInTree())
        return;
    // Set before the hook, so that a nested call of Create returns at once.
    created = true;
    RunGuarded("OnCreate", *this, [this] { OnCreate(); });
}

void Component::UpdateRunning()
{
    bool wanted = enabled && created && object && object->IsActiveInTree() && !IsDestroyed();
    if (running == wanted)
        return;
    running = wanted;
    if (running)
    {
        object->GetWorld()->AddToUpdateLists(*this);
        RunGuarded("OnEnable", *this, [this] { OnEnable(); });
    }
    else
    {
        StopTasks();
        RunGuarded("OnDisable", *this, [this] { OnDisable(); });
    }
}

void Component::Run(Task<> task)
{
    std::erase_if(tasks, [](const Task<>& old) { return old.IsDone(); });
    task.SetOwner(*this);
    task.Forget(); // nobody will ask for its error
    if (!running)
        task.Stop();
    else if (!task.IsDone())
        tasks.push_back(std::move(task));
}

void Component::StopTasks()
{
    // The member is emptied first: a task that calls Run while it is being stopped doesn't disturb
    // this loop.
    for (Task<>& task : std::exchange(tasks, {}))
        task.Stop();
}
