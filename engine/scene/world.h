#pragma once

#include "engine/core/signal.h"
#include "engine/loop/task.h"
#include "engine/scene/scene_object.h"

#include <array>

// Root objects that were loaded together and go together.
struct Scene
{
    std::string name;
    ObjectList roots;
};

// All live objects: the loaded scene, and the persistent ones, which stay when scenes change. There is one world at a
// time; it hooks itself into the frame loop.
class World
{
public:
    World();
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    static World& Current();
    static bool Exists();

    // Replaces the loaded scene by content/scenes/NAME.json. Done on a later frame at the earliest.
    Task<> LoadScene(std::string name);
    Task<> LoadSceneFile(std::string path); // one outside of the content folder
    const std::string& SceneName() const { return scene.name; }
    Signal<> sceneLoaded;

    SceneObject& NewObject(std::string name, SceneObject* parent = nullptr);
    void AddRoot(Ref<SceneObject> root);      // a tree that was built elsewhere; now it runs
    void MakePersistent(SceneObject& object); // with the whole tree it is in: they survive when scenes change
    const ObjectList& Roots() const { return scene.roots; }

    // Scene first, then the persistent ones, depth first.
    template <class T>
    T* Find(bool inactiveToo = false) const;
    template <class T>
    std::vector<T*> FindAll(bool inactiveToo = false) const;
    SceneObject* FindObject(std::string_view name, bool inactiveToo = false) const;

    void Clear(); // destroys everything now, the persistent ones too

private:
    friend class SceneObject;
    friend class Component;

    using UpdateList = std::vector<Ref<Component>>;

    void Unload(Scene& gone);
    ObjectList& RootsBeside(const SceneObject& root);
    void RemoveRoot(SceneObject& object);
    void AddToUpdateLists(Component& component);
    void RunUpdates(int which);
    void RunFixedSteps() { RunUpdates(0); }
    void RunUpdates() { RunUpdates(1); }
    void RunLateUpdates() { RunUpdates(2); }
    void DestroyQueued();

    Scene scene;
    Scene persistent;
    std::vector<Ref<SceneObject>> destroyQueue;
    std::vector<WeakRef> destroyedComponents; // their references may still hold one another
    size_t destroyedToSweep = 1000;
    std::array<UpdateList, 3> updates;
};

template <class T>
std::vector<T*> World::FindAll(bool inactiveToo) const
{
    std::vector<T*> all;
    for (const Scene* part : {&scene, &persistent})
        for (const Ref<SceneObject>& root : part->roots)
            for (T* found : root->FindAll<T>(inactiveToo))
                all.push_back(found);
    return all;
}

template <class T>
T* World::Find(bool inactiveToo) const
{
    for (const Scene* part : {&scene, &persistent})
        for (const Ref<SceneObject>& root : part->roots)
            if (T* found = root->FindInChildren<T>(inactiveToo))
                return found;
    return nullptr;
}
