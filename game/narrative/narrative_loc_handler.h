#pragma once

#include "engine/core/value_types.h"
#include "game/ui/texts/loc_struct.h"

class UILocLabelBase;

// The words of a line or a choice. Content names a text of the tables by its key, or writes plain words:
//     "text": "Tutorial_Cafe"
//     "text": { "handleType": "UseSelfDefinedLocIdAndString", "selfDefinedStringValue": "Ciao." }
struct NarrativeLocHandler
{
    static void Describe(Class<NarrativeLocHandler>& c);
    NarrativeLocHandler() = default;
    explicit NarrativeLocHandler(LocID id) : handleType(HandleType::UseLocId), locIdReference(id) {}

    // The second takes the key's text where the tables have one, and else the plain words.
    MEMBER_ENUM(HandleType, UseLocId, CheckForSelfDefinedLocIdAndString, UseSelfDefinedLocIdAndString);
    HandleType handleType = HandleType::CheckForSelfDefinedLocIdAndString;
    LocID locIdReference;
    std::vector<LocSubstring> dialogueLocSubstrings;
    std::vector<glm::vec4> dialogueLocColours;
    std::string selfDefinedLocId;
    std::string selfDefinedStringValue;

    bool CanUseLocalisationID() const;
    LocStruct GetLocStruct() const;
    std::string GetStringToDisplay() const; // in the current language; empty when a text is missing
    void ShowTextOnComponent(UILocLabelBase& label) const;
};

template <>
struct ValueTypeFor<NarrativeLocHandler> : PlainType<NarrativeLocHandler>
{
    Json WriteValue(const NarrativeLocHandler& value) const override;
    bool ReadValue(NarrativeLocHandler& value, const Json& json, ValueReader& reader) const override;
};
