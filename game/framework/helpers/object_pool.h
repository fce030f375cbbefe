#pragma once

#include "engine/core/callback.h"
#include "engine/core/class_info.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/templates.h"

#include <span>

// Items that are made when they are first needed, up to a limit, and then handed out again and again. A limit below 0
// is none.
template <class T>
class ObjectPool
{
public:
    using Change = Callback<void(T&)>;

    explicit ObjectPool(Callback<Ref<T>()> _onCreate, int poolLimit = -1, Change onEnabled = {}, Change onDisabled = {},
                        Change onDestroy = {});

    // Of components whose objects are active while they are in use.
    static ObjectPool CreateComponentPool(Callback<Ref<T>()> _onCreate, int poolLimit = -1);

    Ref<T> GetNextItem();            // none, with an error in the log, when all are in use
    bool ReturnItem(const T& _item); // false when it isn't in use here
    // Takes all back, the last one first; or destroys all, the first one first.
    void ResetPool(bool destroy = false);

    std::span<const Ref<T>> AliveObjects() const { return {itemPool.data(), aliveCount}; } // those in use

private:
    bool IsFull() const { return poolLimit >= 0 && itemPool.size() >= size_t(poolLimit); }
    void RemoveMissing();

    std::vector<Ref<T>> itemPool; // first those in use, then the free ones
    size_t aliveCount = 0;
    int poolLimit;
    Callback<Ref<T>()> onCreate;
    Change onEnabled;
    Change onDisabled;
    Change onDestroy;
};

// What designers set for a pool of copies of one component.
template <class T>
struct ComponentPoolConstructor
{
    Ref<T> source;
    Ref<SceneObject> parent;
    int poolSizeLimit = -1;
    std::vector<Ref<SceneObject>> persistentLastSiblings; // children of the parent that stay behind all copies

    static void Describe(Class<ComponentPoolConstructor>& c)
    {
        c.Field("template", &ComponentPoolConstructor::source);
        FIELDS(parent, poolSizeLimit, persistentLastSiblings);
    }

    ObjectPool<T> CreatePool() const;
};

template <class T>
ObjectPool<T>::ObjectPool(Callback<Ref<T>()> _onCreate, int poolLimit, Change onEnabled, Change onDisabled,
                          Change onDestroy)
    : poolLimit(poolLimit), onCreate(std::move(_onCreate)), onEnabled(std::move(onEnabled)),
      onDisabled(std::move(onDisabled)), onDestroy(std::move(onDestroy))
{
    if (!onCreate)
        throw ArgumentError("Value cannot be null. Parameter name: _onCreate");
}

template <class T>
ObjectPool<T> ObjectPool<T>::CreateComponentPool(Callback<Ref<T>()> _onCreate, int poolLimit)
{
    return ObjectPool(
        std::move(_onCreate), poolLimit, [](T& item) { item.GetObject().SetActive(true); },
        [](T& item) { item.GetObject().SetActive(false); }, [](T& item) { item.GetObject().Destroy(); });
}

template <class T>
Ref<T> ObjectPool<T>::GetNextItem()
{
    if (aliveCount == itemPool.size() || !itemPool[aliveCount])
        RemoveMissing();
    if (aliveCount == itemPool.size())
    {
        if (IsFull())
        {
            Log::Error(Format("Unable to create a new pool entry for use. The pool has reached the maximum size of {0}",
                              poolLimit));
            return nullptr;
        }
        Ref<T> made = onCreate();
        if (!made)
            throw InvalidOperationError("Unable to create a new item of type " + TypeName<T>() + " for the pool");
        itemPool.push_back(made);
    }
    Ref<T> item = itemPool[aliveCount++];
    onEnabled(*item);
    return item;
}

template <class T>
bool ObjectPool<T>::ReturnItem(const T& _item)
{
    for (size_t i = 0; i < aliveCount; ++i)
        if (itemPool[i] == &_item)
        {
            // The last one in use takes its place, so that it is the first free one.
            std::swap(itemPool[i], itemPool[--aliveCount]);
            onDisabled(*itemPool[aliveCount]);
            return true;
        }
    return false;
}

template <class T>
void ObjectPool<T>::ResetPool(bool destroy)
{
    RemoveMissing();
    size_t wereAlive = std::exchange(aliveCount, 0);
    if (!destroy)
    {
        const std::vector<Ref<T>> alive(itemPool.begin(), itemPool.begin() + wereAlive);
        for (auto item = alive.rbegin(); item != alive.rend(); ++item)
            onDisabled(**item);
        return;
    }
    const std::vector<Ref<T>> gone = std::exchange(itemPool, {});
    for (size_t i = 0; i < gone.size(); ++i)
    {
        if (i < wereAlive)
            onDisabled(*gone[i]);
        onDestroy(*gone[i]);
    }
}

template <class T>
void ObjectPool<T>::RemoveMissing()
{
    auto isMissing = [](const Ref<T>& item) { return !item; };
    aliveCount -= std::count_if(itemPool.begin(), itemPool.begin() + aliveCount, isMissing);
    std::erase_if(itemPool, isMissing);
}

template <class T>
ObjectPool<T> ComponentPoolConstructor<T>::CreatePool() const
{
    auto copy = [set = *this]() -> Ref<T>
    {
        Ref<T> made = &Instantiate(set.source, set.parent.Get());
        for (const Ref<SceneObject>& sibling : set.persistentLastSiblings)
            if (sibling)
                sibling->SetSiblingIndex(int(set.parent->Children().size()));
        return made;
    };
    return ObjectPool<T>::CreateComponentPool(copy, poolSizeLimit);
}
