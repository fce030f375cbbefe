#pragma once

#include "engine/core/class_info.h"
#include "engine/core/value_types.h"

// One row of a list that designers edit: a key and what belongs to it.
template <class TKey, class TValue>
struct GenericMapping
{
    TKey key{};
    TValue value{};

    static void Describe(Class<GenericMapping>& c) { FIELDS(key, value); }
    friend std::string ToText(const GenericMapping& mapping)
    {
        return Format("{0} -> {1}", mapping.key, mapping.value);
    }
};

namespace GenericMappingUtility
{
// The value of the first row with this key.
template <class TKey, class TValue>
TValue Get(const std::vector<GenericMapping<TKey, TValue>>& _mappings, const std::type_identity_t<TKey>& _key,
           std::type_identity_t<TValue> _default = {})
{
    for (const auto& mapping : _mappings)
        if (mapping.key == _key)
            return mapping.value;
    return _default;
}
} // namespace GenericMappingUtility
