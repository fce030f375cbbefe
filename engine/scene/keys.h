#pragma once

#include <algorithm>

// Two neighbouring keyframes in a list whose keys are sorted by their `time`, and how far a moment lies between them.
template <class Key>
struct KeySpan
{
    const Key& before;
    const Key& after;
    float part;
};

// Beyond the ends both are the outermost key. There must be one.
template <class Keys>
auto KeysAround(const Keys& keys, float time)
{
    using Key = typename Keys::value_type;
    auto after = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    if (after == keys.begin())
        return KeySpan<Key>{keys.front(), keys.front(), 0};
    if (after == keys.end())
        return KeySpan<Key>{keys.back(), keys.back(), 0};
    const Key& before = after[-1];
    return KeySpan<Key>{before, *after, (time - before.time) / (after->time - before.time)};
}

template <class Keys>
void SortKeys(Keys& keys)
{
    std::stable_sort(keys.begin(), keys.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
}
