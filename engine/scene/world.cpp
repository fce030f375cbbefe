/*
 * Keeps the roots of all live objects, replaces the loaded scene, and runs the components' hooks
 * from the phases of the frame loop. AddToUpdateLists enters a component into the lists of its
 * hooks; RunUpdates walks one list per phase and drops what has stopped. Objects in destroyQueue
 * go at the end of the frame, while Unload and Clear destroy at once. A static pointer names the
 * one world from its constructor to the end of its destructor.
 */
#include "engine/scene/world.h"

#include "engine/core/content.h"
#include "engine/core/errors.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/guard.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"

#include <algorithm>
#include <filesystem>

static World* current = nullptr;

World::World()
{
    if (current)
        throw InvalidOperationError("There is a world already");
    current = this;
    FrameLoop& loop = FrameLoop::Current();
    loop.Add(Phase::FixedStep, {this, &World::RunFixedSteps});
    loop.Add(Phase::Update, {this, &World::RunUpdates});
    loop.Add(Phase::LateUpdate, {this, &World::RunLateUpdates});
    loop.Add(Phase::EndOfFrame, {this, &World::DestroyQueued});
}

World::~World()
{
    // Goes first, while Current still answers: code that runs as objects are destroyed may ask for
    // the world.
    Clear();
    Templates::ClearCache();
    SettingsAssets::ClearCache();
    FrameLoop& loop = FrameLoop::Current();
    loop.Remove(Phase::FixedStep, {this, &World::RunFixedSteps});
    loop.Remove(Phase::Update, {this, &World::RunUpdates});
    loop.Remove(Phase::LateUpdate, {this, &World::RunLateUpdates});
    loop.Remove(Phase::EndOfFrame, {this, &World::DestroyQueued});
    current = nullptr;
}

World& World::Current()
{
    if (!current)
        throw InvalidOperationError("There is no world");
    return *current;
}

bool World::Exists()
{
    return current != nullptr;
}

Task<> World::LoadScene(std::string name)
{
    return LoadSceneFile(Content::Find("scenes/" + name + ".json"));
}

Task<> World::LoadSceneFile(std::string path)
{
    co_await NextFrame();
    std::string name = std::filesystem::path(path).stem().string();
    // The new tree is complete before the old scene is touched. If reading or building throws, the
    // loaded scene stays as it was.
    Ref<SceneObject> built = Templates::Build(Content::ReadJsonFile(path), name);
    co_await EndOfFrame();

    Unload(scene);
    scene.name = name;
    // A copy, since detaching the roots changes the children of built. It also holds them while
    // they have neither parent nor world.
    const ObjectList roots = built->Children();
    for (const Ref<SceneObject>& root : roots)
        root->SetParent(nullptr, false);
    // A second pass, so that no root comes to life while a later one still hangs below built.
    for (const Ref<SceneObject>& root : roots)
        AddRoot(root);
    sceneLoaded();
}

SceneObject& World::NewObject(std::string name, SceneObject* parent)
{
    Ref<SceneObject> object = New<SceneObject>(std::move(name));
    if (parent)
        object->SetParent(parent, false);
    else
        AddRoot(object);
    return *object;
}

void World::AddRoot(Ref<SceneObject> root)
{
    // Listed before it enters, so that code run by EnterWorld already finds it among the roots.
    scene.roots.push_back(root);
    root->EnterWorld(this);
}

void World::MakePersistent(SceneObject& object)
{
    Ref<SceneObject> root(&object.Root());
    // Remove tells whether it was there: a root that is persistent already is not listed twice.
    if (scene.roots.Remove(*root))
        persistent.roots.push_back(root);
}

SceneObject* World::FindObject(std::string_view name, bool inactiveToo) const
{
    // Takes itself as self to recurse. Unless inactiveToo is set, an inactive object hides
    // everything below it as well.
    auto search = [&](auto&& self, SceneObject& object) -> SceneObject*
    {
        if (!inactiveToo && !object.IsActive())
            return nullptr;
        if (object.name == name)
            return &object;
        for (const Ref<SceneObject>& child : object.Children())
            if (SceneObject* found = self(self, *child))
                return found;
        return nullptr;
    };
    for (const Scene* part : {&scene, &persistent})
        for (const Ref<SceneObject>& root : part->roots)
            if (SceneObject* found = search(search, *root))
                return found;
    return nullptr;
}

ObjectList& World::RootsBeside(const SceneObject& root)
{
    return persistent.roots.IndexOf(root) >= 0 ? persistent.roots : scene.roots;
}

void World::RemoveRoot(SceneObject& object)
{
    if (!scene.roots.Remove(object))
        persistent.roots.Remove(object);
}

void World::Unload(Scene& gone)
{
    // Relies on DestroyNow to take the root out of the list. Starting from the front each time
    // also catches roots added meanwhile, and the Ref holds the object until its destruction is
    // through.
    while (!gone.roots.empty())
        Ref<SceneObject>(gone.roots.front())->DestroyNow();
    gone.name.clear();
    // Two that refer to each other would keep each other for ever.
    for (WeakRef& weak : std::exchange(destroyedComponents, {}))
        if (Ref<Object> object{weak.Raw()}; object.Raw())
            object->GetClass().ClearReferences(dynamic_cast<void*>(object.Raw()));
}

void World::Clear()
{
    TaskPromiseBase::StopAll(); // as long as there is what they hold
    Unload(scene);
    Unload(persistent);
    destroyQueue.clear();
    for (UpdateList& list : updates)
        list.clear();
}

void World::AddToUpdateLists(Component& component)
{
    // With hooksMissing 5, bits 0 and 2, a component joins only updates[1], and hooksListed gains
    // 2. A second call then adds nothing.
    for (int which = 0; which < 3; ++which)
        if (int bit = 1 << which; !((component.hooksMissing | component.hooksListed) & bit))
        {
            component.hooksListed |= bit;
            updates[which].push_back(&component);
        }
}

void World::RunUpdates(int which)
{
    UpdateList& list = updates[which];
    const int bit = 1 << which;
    const size_t count = list.size(); // those that begin meanwhile have their turn in the next frame
    bool someLeft = false;
    // The index lives outside the try block: if component 3 throws, the catch steps to 4 and the
    // walk goes on there. An index also stays good when a hook adds components and the vector
    // grows.
    for (size_t i = 0; i < count;)
    {
        // One frame around all of them: a try block each would cost more than the updates.
        try
        {
            for (; i < count; ++i)
            {
                Component* component = list[i].Raw();
                if (!component->running)
                {
                    someLeft = true;
                    continue;
                }
                if (!component->started)
                {
                    // Set before the call, so that an OnStart that throws is not repeated.
                    component->started = true;
                    component->OnStart();
                    // OnStart may have stopped it. It stays listed until the next run finds it not
                    // running.
                    if (!component->running)
                        continue;
                }
                which == 0 ? component->OnFixedStep() : which == 1 ? component->OnUpdate() : component->OnLateUpdate();
                // Read after the call, because the bit can be set during it: what had it before
                // was never listed.
                someLeft |= (component->hooksMissing & bit) != 0;
            }
        }
        catch (...)
        {
            LogUnhandled("an update", list[i].Raw());
            ++i;
        }
    }
    // Erasing waits until the walk is over, so that no index shifts under it.
    if (someLeft)
        std::erase_if(list,
                      [bit](Ref<Component>& component)
                      {
                          bool gone = !component->running || (component->hooksMissing & bit);
                          // Without this, AddToUpdateLists would take it for listed and never
                          // enter it again.
                          if (gone)
                              component->hooksListed &= ~bit;
                          return gone;
                      });
}

void World::DestroyQueued()
{
    // Destroying may queue more objects. Each batch is taken out first, so that the queue can grow
    // meanwhile, and the loop repeats until none is left.
    while (!destroyQueue.empty())
        for (Ref<SceneObject>& object : std::exchange(destroyQueue, {}))
            object->DestroyNow();
    if (destroyedComponents.size() > destroyedToSweep)
    {
        // Only entries whose object is gone are dropped. If 300 remain, the next sweep comes above
        // 1600, so its cost stays small beside the number destroyed.
        std::erase_if(destroyedComponents, [](const WeakRef& weak) { return !weak.Raw(); });
        destroyedToSweep = destroyedComponents.size() * 2 + 1000;
    }
}
