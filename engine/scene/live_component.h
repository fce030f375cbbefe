#pragma once

#include "engine/scene/scene_object.h"

// A component that keeps a list of all running ones of its class, for whoever looks at them in every frame.
template <class T>
class LiveComponent : public Component
{
public:
    static const std::vector<T*>& All() { return List(); } // in the order in which they began to run

protected:
    void OnEnable() override { List().push_back(static_cast<T*>(this)); }
    void OnDisable() override { std::erase(List(), static_cast<T*>(this)); }

private:
    static std::vector<T*>& List()
    {
        static std::vector<T*> list;
        return list;
    }
};
