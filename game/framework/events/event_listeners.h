#pragma once

#include "engine/core/callback.h"
#include "engine/core/errors.h"
#include "engine/loop/guard.h"
#include "game/framework/helpers/any_value.h"

#include <algorithm>
#include <vector>

// Those who hear one event, in the order of their subscription.
template <class... Event>
class EventListeners
{
public:
    // One of them is set: whoever doesn't care for the sender, or for the event either, leaves it out.
    struct Listener
    {
        Callback<void(const AnyValue& sender, const Event&... event)> withSender;
        Callback<void(const Event&... event)> withEvent;
        Callback<void()> plain;

        void operator()(const AnyValue& sender, const Event&... event) const
        {
            // Whichever is called may remove this listener: nothing of it is touched afterwards.
            if (withSender)
                withSender(sender, event...);
            else if (withEvent)
                withEvent(event...);
            else
                plain();
        }
        explicit operator bool() const { return withSender || withEvent || plain; }
        bool operator==(const Listener&) const = default;
    };

    // The same callback is heard once.
    void Add(Listener listener)
    {
        if (listener == Listener())
            throw ArgumentError("Value cannot be null. Parameter name: _callback");
        if (rounds == 0)
            std::erase_if(listeners, [](const Listener& other) { return !other; });
        if (Find(listener) != listeners.end())
            return;
        listeners.push_back(std::move(listener));
        ++changes;
    }

    void Remove(const Listener& listener)
    {
        auto found = Find(listener);
        if (found == listeners.end())
            return;
        listeners.erase(found);
        ++changes;
    }

    void Clear()
    {
        listeners.clear();
        ++changes;
    }

    // Calls all of them; they may add and remove. Who comes during the round is called in it. For each listener that
    // goes the round steps back by one, so that nobody is left out; one that removes a later one hears the event again.
    void Call(const AnyValue& sender, const Event&... event)
    {
        EachOnce([&](const Listener& listener) { listener(sender, event...); });
    }

    // An error of one is logged, and the others still hear the event.
    void CallGuarded(const AnyValue& sender, const Event&... event)
    {
        EachOnce([&](const Listener& listener)
                 { RunGuarded("a listener of an event", [&] { listener(sender, event...); }); });
    }

    // Calls all of them; none may be added or removed meanwhile.
    void CallUnchanged(const AnyValue& sender, const Event&... event)
    {
        Round round(rounds);
        int changesBefore = changes;
        for (size_t next = 0; next < listeners.size(); ++next)
        {
            listeners[next](sender, event...);
            if (changes != changesBefore)
                throw InvalidOperationError("The listeners of an event changed while it was fired");
        }
    }

private:
    template <class F>
    void EachOnce(F call)
    {
        Round round(rounds);
        for (size_t next = 0; next < listeners.size();)
        {
            size_t count = listeners.size();
            call(listeners[next++]);
            if (listeners.size() < count)
                next -= std::min(next, count - listeners.size());
        }
    }

    // While one runs, the places in the list hold.
    struct Round
    {
        explicit Round(int& rounds) : rounds(rounds) { ++rounds; }
        ~Round() { --rounds; }
        int& rounds;
    };

    auto Find(const Listener& listener) { return std::ranges::find(listeners, listener); }

    std::vector<Listener> listeners;
    int changes = 0;
    int rounds = 0;
};
