/*
 * Reads clips and tells the value of a track at a given time. Prepare turns the JSON of the keys
 * into sorted tracks, numbered by a list of properties that the caller passes to its clips; At
 * works on these tracks afterwards.
 */
#include "engine/scene/animation_clip.h"

#include "engine/core/errors.h"
#include "engine/core/value_types.h"
#include "engine/scene/keys.h"

DESCRIBE(AnimationEvent)
{
    FIELDS(at, call);
}

DESCRIBE(AnimationClip)
{
    FIELDS(length, loop, ease);
    // Kept as JSON until Prepare knows the property that can read it, and afterwards too, since
    // discrete keys point into it.
    c.Field("keys", &AnimationClip::keysJson);
    FIELDS(events);
}

AnimatedValue AnimationTrack::At(float time) const
{
    auto [before, after, part] = KeysAround(keys, time);
    // The easing belongs to the key ahead.
    return property->Interpolate(before.value, after.value, part > 0 ? ApplyEasing(after.ease, part) : 0);
}

// Clips of one controller share their properties, so that each is looked up once in an object.
static size_t NumberOf(const std::string& name, std::deque<AnimatedProperty>& properties)
{
    auto found = std::find_if(properties.begin(), properties.end(), [&](const auto& p) { return p.Name() == name; });
    if (found == properties.end())
        found = properties.emplace(found, name);
    return size_t(found - properties.begin());
}

void AnimationClip::Prepare(std::deque<AnimatedProperty>& properties, ValueReader& reader)
{
    float lastKey = 0;
    for (const auto& [name, list] : keysJson)
    {
        size_t number = 0;
        try
        {
            number = NumberOf(name, properties);
        }
        catch (const Error& error)
        {
            reader.Problem(list, error.what());
            continue;
        }
        // Property 4 needs five tracks; those of properties that this clip doesn't animate stay
        // empty.
        tracks.resize(std::max(tracks.size(), number + 1));
        AnimationTrack& track = tracks[number];
        // Adding at the end of a deque moves no element, so the pointer stays valid while later
        // clips add properties.
        track.property = &properties[number];
        for (const Json& key : list.Elements())
        {
            const Json::Array& parts = key.Elements();
            if (parts.size() < 2 || parts.size() > 3 || !parts[0].IsNumber())
            {
                reader.Problem(key, "expected a key: [seconds, value], and an easing where it has its own");
                continue;
            }
            track.keys.push_back({float(parts[0].AsDouble()), track.property->ReadKey(parts[1], reader), ease});
            if (parts.size() == 3)
                FromJson(track.keys.back().ease, parts[2], reader);
            lastKey = std::max(lastKey, track.keys.back().time);
        }
        SortKeys(track.keys);
    }
    // Settled before the loop and the events, which depend on it: with a last key at 1.5 and no
    // length, an event at 2 moves to 1.5.
    if (length <= 0)
        length = lastKey;
    loop = loop && length > 0;
    for (AnimationEvent& event : events)
        event.at = std::clamp(event.at, 0.0f, length);
}
