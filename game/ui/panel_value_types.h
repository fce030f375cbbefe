/*
 * Turns a panel name into JSON text and back: none is written as null, and reading accepts text or
 * null and reports failure for anything else.
 */
#pragma once

#include "engine/core/value_types.h"
#include "game/ui/panel_id.h"

// Content names panels and tags by their text.
template <class Kind>
struct ValueTypeFor<PanelName<Kind>> : PlainType<PanelName<Kind>>
{
    std::string Name() const override { return "a name"; }
    Json WriteValue(const PanelName<Kind>& name) const override { return name.IsNone() ? Json() : ToText(name); }
    bool ReadValue(PanelName<Kind>& name, const Json& json, ValueReader&) const override
    {
        name = PanelName<Kind>(json.AsText());
        return json.IsText() || json.IsNull();
    }
};
