/*
 * Lets content hold panel names, tags and sets of panels as JSON. A name is a text, with null for
 * a blank one, and a set is a list that keeps its order.
 */
#pragma once

#include "engine/core/value_types.h"
#include "game/ui/panels/panel_id.h"

// Content names panels and tags by their text.
template <class Kind>
struct ValueTypeFor<PanelName<Kind>> : PlainType<PanelName<Kind>>
{
    std::string Name() const override { return "a name"; }
    Json WriteValue(const PanelName<Kind>& name) const override { return name.IsNone() ? Json() : ToText(name); }
    bool ReadValue(PanelName<Kind>& name, const Json& json, ValueReader&) const override
    {
        name = PanelName<Kind>(json.AsText());
        // Null is as good as a text, since WriteValue gives null for a blank name. Numbers or
        // lists are refused.
        return json.IsText() || json.IsNull();
    }
};

template <>
struct ValueTypeFor<PanelSet> : PlainType<PanelSet>
{
    std::string Name() const override { return "a list of panels"; }
    Json WriteValue(const PanelSet& set) const override { return ToJson(std::vector(set.begin(), set.end())); }
    bool ReadValue(PanelSet& set, const Json& json, ValueReader& reader) const override
    {
        std::vector<PanelID> ids;
        FromJson(ids, json, reader);
        // Drops what the set held before. Add then skips repeated names: "HUD", "Shop", "HUD"
        // becomes "HUD", "Shop".
        set = {};
        for (PanelID id : ids)
            set.Add(id);
        return true;
    }
};
