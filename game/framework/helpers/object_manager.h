#pragma once

#include "engine/scene/component.h"

#include <functional>

class ObjectManager;

// A component that a manager of its kind drives in place of the frame loop. It starts when its manager does; one
// without a manager starts at once, and is never updated.
class PObject : public Component
{
public:
    static void Describe(Class<PObject>& c);

    bool IsObjectActivated() const { return isObjectActivated; }

protected:
    virtual const ClassInfo* ManagerType() const { return nullptr; }

    virtual void ActivateObject() {} // the other objects may not be ready yet
    virtual void LinkObject() {}     // now they are
    virtual void UpdateObject() {}
    virtual void FixedUpdateObject() {}
    virtual void DestroyObject() {} // if it ever started

    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class ObjectManager;
    void Link();
    void DoUpdate()
    {
        if (IsRunning())
            UpdateObject();
    }
    void DoFixedUpdate()
    {
        if (IsRunning())
            FixedUpdateObject();
    }

    Ref<ObjectManager> owner;
    bool isObjectActivated = false;
};

// Calls its objects in the order in which they came. When one of them fails it stops for good.
class ObjectManager : public Component
{
public:
    static void Describe(Class<ObjectManager>& c);

    void Activate(); // by whoever starts the managers
    bool IsActivated() const { return isActivated; }
    bool IsSystemDown() const { return isSystemDown; }

    void RegisterObject(PObject& object);
    void UnregisterObject(PObject& object) { std::erase(objects, &object); }
    const std::vector<Ref<PObject>>& Objects() const { return objects; }

protected:
    virtual void ActivateManager() {}
    virtual void UpdateManager() {}

    void OnUpdate() override;
    void OnFixedStep() override;
    void OnDestroy() override;

private:
    void Guard(const std::function<void()>& work);
    void ForEach(void (PObject::*call)()) const;

    std::vector<Ref<PObject>> objects;
    bool isActivated = false;
    bool isSystemDown = false;
};
