#pragma once

#include "game/framework/events/event_manager.h"

// Fires an event that says nothing but that it has come, such as a sound's. So a row of a table can name one.
using Cue = void (*)(const AnyValue& sender);

template <class Event>
void FireCue(const AnyValue& sender)
{
    EventManager::FireGuarded(Event{}, sender);
}

inline void Silence(const AnyValue&) {}
