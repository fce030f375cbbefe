#pragma once

#include "engine/core/object.h"

#include <vector>

class SceneObject;

// Scene objects in their order, read like a vector. One near either end is taken out at once, whatever the length, so
// that a whole row can be destroyed one by one.
class ObjectList
{
public:
    size_t size() const { return objects.size() - unused; }
    bool empty() const { return size() == 0; }
    const Ref<SceneObject>* begin() const { return objects.data() + unused; }
    const Ref<SceneObject>* end() const { return objects.data() + objects.size(); }
    const Ref<SceneObject>& operator[](size_t index) const { return begin()[index]; }
    const Ref<SceneObject>& front() const { return *begin(); }
    const Ref<SceneObject>& back() const { return objects.back(); }

    void reserve(size_t count) { objects.reserve(unused + count); }
    void push_back(Ref<SceneObject> object);

    int IndexOf(const SceneObject& object) const; // -1 where it is missing
    bool Remove(const SceneObject& object);       // false where it is missing
    void Move(int from, int to);

private:
    std::vector<Ref<SceneObject>> objects;
    size_t unused = 0; // places at its front
};
