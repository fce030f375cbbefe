/*
 * Turns the keys of texts into numbers, and remembers the named keys in one table under a lock, so
 * that a number can be traced back to its key.
 */
#include "game/records/loc_id.h"

#include "engine/core/text.h"

#include <mutex>
#include <unordered_map>

std::int32_t LocKeyHash(std::string_view key)
{
    // For "a" the halves end as 177604 (5381 * 33 ^ 97) and 5381.
    LocKeyHasher hasher;
    for (char16_t unit : ToUtf16(key))
    {
        if (unit == 0)
            break;
        hasher.Add(unit);
    }
    return hasher.Result();
}

static std::mutex keysLock; // work beside the frames names texts, too
static std::unordered_map<std::int32_t, std::string> keys;

std::int32_t RememberText(std::string_view key)
{
    const std::int32_t id = LocKeyHash(key);
    const std::lock_guard lock(keysLock);
    // Of two keys with the same hash, the first one stays.
    if (!keys.contains(id))
        keys.emplace(id, key);
    return id;
}

std::string KeyOfText(std::int32_t id)
{
    const std::lock_guard lock(keysLock);
    const auto known = keys.find(id);
    return known == keys.end() ? std::to_string(id) : known->second;
}
