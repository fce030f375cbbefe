/*
 * Reads a LocID from JSON, by number or by key, and turns down anything else with false.
 */
#include "game/ui/loc_value_type.h"

#include "game/ui/loc_manager.h"

bool ValueTypeFor<LocID>::ReadValue(LocID& id, const Json& json, ValueReader& reader) const
{
    if (json.IsInteger())
    {
        FromJson(id.locId, json, reader);
        return true;
    }
    if (!json.IsText())
        return false;
    id = json.AsText().empty() ? LocID() : LocID(json.AsText());
    // An unknown key is reported but still read, so the result stays true.
    if (!LocManager::Knows(id))
        reader.Problem(json, Format("no text has the key '{0}'", json.AsText()));
    return true;
}
