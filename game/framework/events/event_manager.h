#pragma once

#include "engine/core/ordered_map.h"
#include "game/framework/events/event_listeners.h"

#include <functional>
#include <string>
#include <string_view>

// How subsystems talk to each other. An event is fired with a sender and heard at once, in the order of subscription.
class EventManager
{
public:
    // An event is a small record, and its type is the channel:
    //     EventManager::Listen<LoadCityEvent>({this, &AudioService::OnLoadCity});
    //     EventManager::FireGuarded(LoadCityEvent{city}, this);
    // A lambda that needs an object gets it as its owner, and ends with it: {this, [this] { Refresh(); }}
    // Most don't care who sent it, and some not for the event either: they leave it out.
    template <class T>
    static void Listen(Callback<void(const T& event)> callback)
    {
        ChannelOf<T>().Add({.withEvent = std::move(callback)});
    }
    template <class T>
    static void Listen(Callback<void()> callback)
    {
        ChannelOf<T>().Add({.plain = std::move(callback)});
    }
    template <class T>
    static void Listen(Callback<void(const AnyValue& sender, const T& event)> callback)
    {
        ChannelOf<T>().Add({.withSender = std::move(callback)});
    }
    template <class T>
    static void RemoveListener(Callback<void(const T& event)> callback)
    {
        ChannelOf<T>().Remove({.withEvent = std::move(callback)});
    }
    template <class T>
    static void RemoveListener(Callback<void()> callback)
    {
        ChannelOf<T>().Remove({.plain = std::move(callback)});
    }
    template <class T>
    static void RemoveListener(Callback<void(const AnyValue& sender, const T& event)> callback)
    {
        ChannelOf<T>().Remove({.withSender = std::move(callback)});
    }
    // An error thrown by a listener ends the round and reaches the firer: the game itself never wants that.
    template <class T>
        requires(!std::convertible_to<T, std::string_view>)
    static void Fire(const T& event, const AnyValue& sender)
    {
        if (!sender)
            throw ArgumentError("Value cannot be null. Parameter name: _sender");
        ChannelOf<T>().Call(sender, event);
    }

    // A listener's error is logged, the others still hear the event, and the firer goes on.
    template <class T>
        requires(!std::convertible_to<T, std::string_view>)
    static void FireGuarded(const T& event, const AnyValue& sender) { ChannelOf<T>().CallGuarded(sender, event); }

    // An event without a record is a text: EventManager::FireGuarded("OnBuildingPurchased", building);
    static void Listen(std::string_view eventId, Callback<void()> callback);
    static void Listen(std::string_view eventId, Callback<void(const AnyValue& sender)> callback);
    static void RemoveListener(std::string_view eventId, Callback<void()> callback);
    static void RemoveListener(std::string_view eventId, Callback<void(const AnyValue& sender)> callback);
    static void RemoveAllListeners(std::string_view eventId);
    static void Fire(std::string_view eventId, const AnyValue& sender = {}); // its listeners must not change meanwhile
    static void FireGuarded(std::string_view eventId, const AnyValue& sender = {});

    // Before each start of the framework: nobody listens to anything.
    static void Init();

private:
    template <class T>
    struct Channel : EventListeners<T>
    {
        Channel()
        {
            clearChannels.push_back([this] { this->Clear(); });
        }
    };
    template <class T>
    static Channel<T>& ChannelOf()
    {
        static Channel<T> channel;
        return channel;
    }

    static void Remove(std::string_view eventId, const EventListeners<>::Listener& listener);

    static std::vector<std::function<void()>> clearChannels;
    static OrderedMap<std::string, EventListeners<>> textChannels;
};
