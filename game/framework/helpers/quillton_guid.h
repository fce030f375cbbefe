#pragma once

#include "engine/scene/component.h"

// The identity of a scene object. Content stores it with the object, so that a building finds its save again; an object
// without one gets it when it comes to life, and so does a copy whose original is still there.
class QuilltonGUID : public Component
{
public:
    static void Describe(Class<QuilltonGUID>& c);

    int HashCode();   // other components may ask before this one was created
    bool InitGUID();  // false when it has an identity
    bool ResetGUID(); // the next HashCode is a new one; false when it has none

protected:
    void OnCreate() override { Register(); }
    void OnDestroy() override { Unregister(); }

private:
    void Register();
    void Unregister();

    int guidHashCode = 0; // 0: none yet
    bool registered = false;
};
