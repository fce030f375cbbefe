#pragma once

#include "engine/core/callback.h"

#include <algorithm>
#include <memory>
#include <vector>

// An event: an ordered list of listeners. Raising it walks the list as it stood at that moment, so listeners may add
// and remove while it runs. The same callback may stand in it twice. An error thrown by a listener reaches the raiser.
template <class... Args>
class Signal
{
public:
    using Listener = Callback<void(Args...)>;

    void Add(Listener listener)
    {
        auto& list = Edit();
        if (list.size() == list.capacity())
            std::erase_if(list, [](const Listener& other) { return !other; });
        list.push_back(std::move(listener));
    }

    template <class T, class C>
    void Add(T* object, void (C::*method)(Args...))
    {
        Add(Listener(object, method));
    }

    // Removes the last listener that equals this one.
    void Remove(const Listener& listener)
    {
        if (!listeners)
            return;
        auto& list = Edit();
        auto found = std::find(list.rbegin(), list.rend(), listener);
        if (found != list.rend())
            list.erase(std::next(found).base());
    }

    template <class T, class C>
    void Remove(T* object, void (C::*method)(Args...))
    {
        Remove(Listener(object, method));
    }

    void Clear() { listeners.reset(); }

    void operator()(Args... args) const
    {
        ForEach([&](const Listener& listener) { listener(args...); });
    }

    // Gives each listener to a function that calls it in a way of its own, such as with a guard around it.
    template <class F>
    void ForEach(F call) const
    {
        auto snapshot = listeners;
        if (!snapshot)
            return;
        for (const Listener& listener : *snapshot)
            call(listener);
    }

private:
    std::vector<Listener>& Edit()
    {
        if (!listeners)
            listeners = std::make_shared<std::vector<Listener>>();
        else if (listeners.use_count() > 1)
            listeners = std::make_shared<std::vector<Listener>>(*listeners);
        return *listeners;
    }

    std::shared_ptr<std::vector<Listener>> listeners;
};
