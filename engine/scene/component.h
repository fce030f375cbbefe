#pragma once

#include "engine/core/class_info.h"
#include "engine/loop/task.h"

#include <vector>

class SceneObject;
class World;

// A part of a scene object that makes it do something. A component runs while it is enabled and its object is active in
// the tree.
class Component : public Object
{
public:
    static void Describe(Class<Component>& c);

    SceneObject& GetObject() const { return *object; }
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);
    bool IsRunning() const { return running; }
    std::string NameForLog() const override;

    // Lets a task belong to this component: it ends when the component stops running. Its first steps have run already.
    void Run(Task<> task);
    void StopTasks();

    virtual void OnFieldsChanged() {} // an animation has written described fields
    // Something below its object came, went, changed its place or was switched on or off. True: that is enough, nobody
    // further up needs to know.
    virtual bool OnTreeChanged() { return false; }

protected:
    // The hooks, in the order of a component's life; those of every frame stand below. An error in one is logged and
    // ends only that call.
    virtual void OnCreate() {} // once, when it first becomes active; everything else in its tree exists
    virtual void OnEnable() {} // each time it begins to run
    virtual void OnStart() {}  // once, before its first update
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // once, if it was ever created

private:
    friend class SceneObject;
    friend class World;
    friend class TemplateCopy;

    // The hooks of every frame, for classes that override them. The ones here only note that nobody did: the world
    // calls them once and leaves the component out from then on. They are private so that no override can call them.
    virtual void OnFixedStep() { hooksMissing |= 1; }
    virtual void OnUpdate() { hooksMissing |= 2; }
    virtual void OnLateUpdate() { hooksMissing |= 4; }

    void UpdateRunning();
    void Create();

    SceneObject* object = nullptr;
    Ref<Object> destroyedObject; // once destroyed, it keeps its object's memory instead of the other way round
    bool enabled = true;
    bool created = false;
    bool started = false;
    bool running = false;
    unsigned char hooksMissing = 0; // one bit for each list of updates in the world
    unsigned char hooksListed = 0;
    std::vector<Task<>> tasks;
};
