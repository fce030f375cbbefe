#pragma once

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/world.h"

// The base of a component that there is one of:
//     class StoreManager : public ComponentSingleton<StoreManager>
// It stays when scenes change. A second one is an error and goes, with its object.
template <class T>
class ComponentSingleton : public Component
{
public:
    // Found in the scene when it hasn't come to life yet; none, with an error in the log, when there is none.
    static T* Instance();
    static bool HasInstance() { return bool(instance.Get()); }

    bool Initialised() const { return initialised; }
    virtual bool Initialise(); // false when it was already; an override calls this one first
    virtual void Shutdown();   // from now on it is not the instance any more

protected:
    virtual bool AutoInitialise() const { return true; } // when it comes to life
    void OnCreate() override;
    void OnDestroy() override
    {
        if (initialised)
            Shutdown();
    }

    bool preventDestroyOnLoad = true;

private:
    void Register(bool initialise);

    static inline WeakRef instance;
    bool initialised = false;
};

template <class T>
T* ComponentSingleton<T>::Instance()
{
    if (!HasInstance())
    {
        T* found = World::Current().Find<T>();
        if (!found)
            Log::Error("Found no instance of " + TypeName<T>() + " in scene");
        else
            found->Register(!found->initialised);
    }
    return static_cast<T*>(instance.Get());
}

template <class T>
void ComponentSingleton<T>::OnCreate()
{
    if (!HasInstance())
        Register(AutoInitialise());
    else if (instance.Get() != this)
    {
        Log::Error(Format("Duplicate instance of the singleton class [{0}]. Destroying additional copy...",
                          GetClass().FullName()));
        GetObject().Destroy();
    }
}

template <class T>
void ComponentSingleton<T>::Register(bool initialise)
{
    if (initialise && !Initialise())
        Log::Error(Format("Unable to initialise the singleton object [{0}]", GetObject().Path()));
    else
        instance = WeakRef(this);
}

template <class T>
bool ComponentSingleton<T>::Initialise()
{
    if (initialised)
        return false;
    if (preventDestroyOnLoad)
        World::Current().MakePersistent(GetObject());
    return initialised = true;
}

template <class T>
void ComponentSingleton<T>::Shutdown()
{
    if (instance.Get() == this)
        instance = WeakRef();
    initialised = false;
}
