/*
 * Turns the words of a line or a choice into text, from a key of the localisation tables or from
 * words written in the content itself. CanUseLocalisationID picks the source, and both
 * GetStringToDisplay and ShowTextOnComponent go by its answer, so the string that is asked for and
 * the label that is filled use the same source.
 */
#include "game/narrative/narrative_loc_handler.h"

#include "engine/scene/scene_value_types.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_base.h"

void NarrativeLocHandler::Describe(Class<NarrativeLocHandler>& c)
{
    FIELDS(handleType, locIdReference, dialogueLocSubstrings, dialogueLocColours, selfDefinedLocId,
           selfDefinedStringValue);
}

Json ValueTypeFor<NarrativeLocHandler>::WriteValue(const NarrativeLocHandler& value) const
{
    return ClassOf<NarrativeLocHandler>().WriteFields(&value);
}

bool ValueTypeFor<NarrativeLocHandler>::ReadValue(NarrativeLocHandler& value, const Json& json,
                                                  ValueReader& reader) const
{
    if (json.IsText())
    {
        // Starts afresh, so that a bare key clears what the value held before and sets handleType
        // to UseLocId, which isn't the default.
        value = NarrativeLocHandler(LocID());
        FromJson(value.locIdReference, json, reader);
    }
    else if (json.IsObject())
        ClassOf<NarrativeLocHandler>().ReadFields(&value, json, reader);
    return json.IsText() || json.IsObject();
}

bool NarrativeLocHandler::CanUseLocalisationID() const
{
    // UseLocId says yes without a look at the tables; the check below is for the type that may
    // fall back on plain words.
    if (handleType != HandleType::CheckForSelfDefinedLocIdAndString)
        return handleType == HandleType::UseLocId;
    std::string text;
    return !selfDefinedLocId.empty() &&
           LocManager::TryGetTextViaLocHashID(LocID(selfDefinedLocId), text) == LocStatus::Success;
}

LocStruct NarrativeLocHandler::GetLocStruct() const
{
    const LocID id = handleType == HandleType::UseLocId ? locIdReference : LocID(selfDefinedLocId);
    return {id, dialogueLocSubstrings, dialogueLocColours};
}

std::string NarrativeLocHandler::GetStringToDisplay() const
{
    if (!CanUseLocalisationID())
        return selfDefinedStringValue;
    std::string text;
    // With UseLocId the key hasn't been looked up before, so it may fail here. Both dialogue
    // handlers take the empty result for a line without a text.
    return LocManager::TryGetTextViaLocHashID(GetLocStruct(), text) == LocStatus::Success ? text : "";
}

void NarrativeLocHandler::ShowTextOnComponent(UILocLabelBase& label) const
{
    if (CanUseLocalisationID())
        label.Set(GetLocStruct());
    else
        label.SetTextDirectly(selfDefinedStringValue);
}
