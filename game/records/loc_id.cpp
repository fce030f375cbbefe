#include "game/records/loc_id.h"

#include "engine/core/text.h"

std::int32_t LocKeyHash(std::string_view key)
{
    LocKeyHasher hasher;
    for (char16_t unit : ToUtf16(key))
    {
        if (unit == 0)
            break;
        hasher.Add(unit);
    }
    return hasher.Result();
}
