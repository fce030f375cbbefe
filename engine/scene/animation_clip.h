#pragma once

#include "engine/core/ordered_map.h"
#include "engine/scene/animated_property.h"
#include "engine/scene/bound_operation.h"
#include "engine/scene/easing.h"

#include <deque>

// Calls an operation of the animated object, or of one above it, when a clip has played so far.
struct AnimationEvent
{
    static void Describe(Class<AnimationEvent>& c);

    float at = 0; // seconds
    BoundOperation call;
};

// The keyframes of one property in a clip.
struct AnimationTrack
{
    struct Key
    {
        float time;
        AnimatedValue value;
        Easing ease; // on the way to this key
    };

    AnimatedValue At(float time) const;

    const AnimatedProperty* property = nullptr;
    std::vector<Key> keys;
};

// An animation. Content lists the keyframes of each property: [seconds, value], or [seconds, value, easing] where the
// way to a key has an easing of its own.
struct AnimationClip
{
    static void Describe(Class<AnimationClip>& c);
    void Prepare(std::deque<AnimatedProperty>& properties, ValueReader& reader);

    float length = 0; // until its last key when it isn't set
    bool loop = false;
    Easing ease = Easing::Linear;
    OrderedMap<std::string, Json> keysJson;
    std::vector<AnimationEvent> events;

    // By the number of the property; there may be fewer, or empty ones, where this clip leaves properties alone.
    std::vector<AnimationTrack> tracks;
};
