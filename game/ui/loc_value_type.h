#pragma once

#include "engine/core/value_types.h"
#include "game/ui/loc_id.h"

// Content names a text by its key; the number serves too. A key that no loaded table has is a problem.
template <>
struct ValueTypeFor<LocID> : PlainType<LocID>
{
    std::string Name() const override { return "the key of a text"; }
    Json WriteValue(const LocID& id) const override { return id.locId; }
    bool ReadValue(LocID& id, const Json& json, ValueReader& reader) const override;
};
