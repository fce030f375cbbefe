/*
 * Runs the channels that are named by a text and clears all channels, typed ones included.
 * Listening creates a text channel on demand; removing and firing only look one up, so an unknown
 * id does nothing. Typed channels live in the templates of the header and are reached from here
 * through clearChannels.
 */
#include "game/framework/events/event_manager.h"

#include "engine/core/text.h"

// Each typed channel adds its own clearing function when it is first used. The channels are
// static, so the pointers held here last as long as the program runs.
std::vector<std::function<void()>> EventManager::clearChannels;
OrderedMap<std::string, EventListeners<>> EventManager::textChannels;

static void CheckId(std::string_view eventId)
{
    // An id of nothing but blanks is refused like an empty one.
    if (Trim(eventId).empty())
        throw ArgumentError("Value cannot be null. Parameter name: _eventId");
}

void EventManager::Listen(std::string_view eventId, Callback<void()> callback)
{
    CheckId(eventId);
    textChannels[std::string(eventId)].Add({.plain = std::move(callback)});
}

void EventManager::Listen(std::string_view eventId, Callback<void(const AnyValue&)> callback)
{
    CheckId(eventId);
    textChannels[std::string(eventId)].Add({.withSender = std::move(callback)});
}

void EventManager::RemoveListener(std::string_view eventId, Callback<void()> callback)
{
    // Listeners are compared with all their callbacks, so one is found only in the form in which
    // it was added: with the sender or without.
    Remove(eventId, {.plain = std::move(callback)});
}

void EventManager::RemoveListener(std::string_view eventId, Callback<void(const AnyValue&)> callback)
{
    Remove(eventId, {.withSender = std::move(callback)});
}

void EventManager::Remove(std::string_view eventId, const EventListeners<>::Listener& listener)
{
    CheckId(eventId);
    if (listener == EventListeners<>::Listener())
        throw ArgumentError("Value cannot be null. Parameter name: _callback");
    if (auto channel = textChannels.find(eventId); channel != textChannels.end())
        channel->second.Remove(listener);
}

void EventManager::RemoveAllListeners(std::string_view eventId)
{
    CheckId(eventId);
    if (auto channel = textChannels.find(eventId); channel != textChannels.end())
        channel->second.Clear();
}

void EventManager::Fire(std::string_view eventId, const AnyValue& sender)
{
    CheckId(eventId);
    if (auto channel = textChannels.find(eventId); channel != textChannels.end())
        channel->second.CallUnchanged(sender);
}

void EventManager::FireGuarded(std::string_view eventId, const AnyValue& sender)
{
    CheckId(eventId);
    if (auto channel = textChannels.find(eventId); channel != textChannels.end())
        channel->second.CallGuarded(sender);
}

void EventManager::Init()
{
    // Covers the typed channels used so far; one that hasn't been used has no listeners yet.
    for (auto& clear : clearChannels)
        clear();
    for (auto& [eventId, listeners] : textChannels)
        listeners.Clear(); // the lists stay: one may be in use right now
}
